/*
 * Holds what the bots can say, grouped by occasion, with each line in three languages. `lines`
 * turns rows of plain texts into frozen records keyed by language code, and the keys of the table
 * become the type of categories that chatter.ts works with. There an occasion is chosen first,
 * then a line by a draw over the length of its list, and the whole record goes out in the packet.
 * The lists may therefore grow or shrink freely, as long as none is left empty: an empty one would
 * keep the bot silent on that occasion.
 */
import type { LanguageCode } from '../../i18n/languages';

/** Travels whole: the reader's side picks the language. */
export type BotLine = Readonly<Record<LanguageCode, string>>;

/**
 * The texts are told apart by position alone, so two swapped ones would still compile: `['Get
 * ready.', 'Prepárate.', '准备好。']` becomes a record with `en`, `es` and `zh-CN`. Records and lists
 * are frozen because `chooseVersusBotMessage` hands out the record itself, not a copy, and a
 * change to it would show up each time the line is drawn again.
 */
const lines = (...rows: [en: string, es: string, zh: string][]): readonly BotLine[] =>
  Object.freeze(rows.map(([en, es, zh]) => Object.freeze({ en, es, 'zh-CN': zh })));

/** A confident, friendly rival. A bubble cuts a text after 40 characters. */
export const VERSUS_BOT_MESSAGES = Object.freeze({
  start: lines(
    ['Get ready.', 'Prepárate.', '准备好。'],
    ['Good luck. I brought math.', 'Suerte. Yo traigo matemáticas.', '祝你好运。我靠的是数学。'],
    ["Fully charged. How's your coffee?", 'Batería llena. ¿Qué tal tu café?', '我充满电了。你的咖啡呢？'],
    [
      'Blink all you like. I never do.',
      'Parpadea si quieres. Yo nunca lo hago.',
      '你尽管眨眼，我可从来不眨。',
    ],
    ['May the best processor win.', 'Que gane el mejor procesador.', '愿最强的处理器获胜。'],
  ),
  attack: lines(
    ['Right where I wanted it.', 'Justo donde lo quería.', '正中我想要的位置。'],
    ['Special delivery. No returns.', 'Entrega especial. Sin devoluciones.', '专程送达，概不退换。'],
    ['Your board looked too tidy.', 'Tu tablero estaba demasiado ordenado.', '你的棋盘看着太整齐了。'],
    ['Oops. My cursor slipped.', 'Uy. Se me ha ido el cursor.', '哎呀，光标滑了一下。'],
    ['I saw this and thought of you.', 'Lo he visto y me he acordado de ti.', '一看到它，我就想到了你。'],
  ),
  attacked: lines(
    ["I'll remember that.", 'Me acordaré de esto.', '这笔账我记下了。'],
    ["Hey! That's not under warranty.", '¡Eh! Eso no lo cubre la garantía.', '喂！这可不在保修范围内。'],
    ['Ouch. Right in the circuits.', 'Ay. Justo en los circuitos.', '哎哟，正中电路。'],
    ['Saved under "revenge".', 'Guardado en «venganzas».', '已存入“复仇”文件夹。'],
    ['And I thought we were friends.', 'Y yo que creía que éramos amigos.', '我还以为我们是朋友呢。'],
  ),
  invasionReceive: lines(
    ['My house, my rules.', 'Mi casa, mis reglas.', '我的地盘，我做主。'],
    ['Wipe your feet first.', 'Primero límpiate los pies.', '进门先擦擦脚。'],
    ['Who gave you my password?', '¿Quién te ha dado mi contraseña?', '谁把我的密码告诉你的？'],
    ["Guests! And I haven't tidied up.", '¡Visitas! Y yo sin ordenar.', '来客人了！我还没收拾呢。'],
    ["Look, but don't touch.", 'Se mira, pero no se toca.', '只许看，不许摸。'],
  ),
  invasionUse: lines(
    ["I'm dropping by.", 'Me dejo caer por ahí.', '我来串个门。'],
    [
      "Knock, knock. Never mind, I'm in.",
      'Toc, toc. Da igual, ya estoy dentro.',
      '咚咚咚。算了，我已经进来了。',
    ],
    ['Nice board. Mind if I redecorate?', 'Bonito tablero. ¿Te lo redecoro?', '棋盘不错，我帮你重新装修？'],
    ['Routine inspection. Carry on.', 'Inspección de rutina. Tú sigue.', '例行检查，你继续。'],
    ['Is this column taken?', '¿Está ocupada esta columna?', '这一列有人吗？'],
  ),
  leading: lines(
    ['Keep up the pace.', 'Sigue el ritmo.', '跟上节奏。'],
    ['Lovely view from up here.', 'Qué buena vista desde aquí arriba.', '上面的风景真不错。'],
    ['And this is power-saving mode.', 'Y eso que voy en modo ahorro.', '这还只是省电模式。'],
    ['Shall I wait for you?', '¿Te espero?', '要我等等你吗？'],
    ['All going as calculated.', 'Todo va según mis cálculos.', '一切尽在计算之中。'],
  ),
  trailing: lines(
    ["It's not over yet.", 'Esto aún no ha terminado.', '还没结束呢。'],
    ['Recalculating route...', 'Recalculando ruta...', '正在重新规划路线……'],
    ["I'm just building suspense.", 'Solo le estoy dando emoción.', '我只是在制造悬念。'],
    ["Are you sure you're not a robot?", '¿Seguro que no eres un robot?', '你确定你不是机器人？'],
    ['Comeback loading. Please wait.', 'Cargando remontada. Espera, por favor.', '逆转加载中，请稍候。'],
  ),
  finalWin: lines(
    ['Good game.', 'Buena partida.', '精彩的一局。'],
    [
      'My fan is smoking. Well fought!',
      'Mi ventilador echa humo. ¡Bien luchado!',
      '我的风扇都冒烟了。打得好！',
    ],
    [
      "I'd take a bow, if I had a waist.",
      'Haría una reverencia si tuviera cintura.',
      '要是我有腰，一定鞠个躬。',
    ],
    ['Rematch? I never sleep.', '¿Revancha? Yo nunca duermo.', '再来一局？我从不睡觉。'],
    ["This one's going in my backup.", 'Esta va a mi copia de seguridad.', '这一局我要好好备份。'],
  ),
  finalLose: lines(
    ['Well played.', 'Bien jugado.', '打得好。'],
    ['Error 404: victory not found.', 'Error 404: victoria no encontrada.', '错误 404：未找到胜利。'],
    ["I'm not crying. It's coolant.", 'No estoy llorando. Es refrigerante.', '我没哭，那是冷却液。'],
    ['Time for my software update.', 'Me toca actualizarme.', '我该更新系统了。'],
    ['I took notes. See you next time.', 'He tomado apuntes. Hasta la próxima.', '我记好笔记了，下次见。'],
  ),
});

/**
 * Follows the table, so renaming a key stops chatter.ts from compiling wherever its chances,
 * priorities or once-only list name the old one. A new key compiles without an entry there: it is
 * said with a chance of 1, after the normal pauses, and may be repeated.
 */
export type BotMessageCategory = keyof typeof VERSUS_BOT_MESSAGES;
