/*
 * Defines the cards that protect a player, show a rival's secrets or win back room on the board.
 * They work in three ways. Guards and reveals are timed families made by `cardVariants`, whose
 * effect is undone when the card ends. `wallsOut` is kept in the inventory and acts once through
 * its port. `magicMirror` has no effect of its own and just stays active until an attack uses it
 * up.
 */
import type { CardTablePorts } from '../card-table-ports';
import type { CardDefinition } from '../types';
import { cardVariants, counterEffect, STORED } from './card-variants';

/** Each is spent on the first theft that it stops. */
export const theftGuards = (ports: CardTablePorts): CardDefinition[] =>
  cardVariants(
    {
      label: { en: 'Theft Guard', es: 'Antirrobo', 'zh-CN': '防盗护卫' },
      desc: {
        en: 'Blocks one theft attempt during {duration}. Consumed when it intercepts one.',
        es: 'Bloquea un intento de robo durante {duration}. Se gasta al interceptarlo.',
        'zh-CN': '{duration}内挡下一次偷窃。挡下后即消耗。',
      },
      asset: 'assets/cards/card_vs_stealguard.jpg',
      modes: ports.CARD_MODE_PRESETS.VERSUS,
      ...counterEffect(ports, '_cardVersusStealGuardCount'),
    },
    [
      { id: 'vs_stealguard_1', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 30 },
      { id: 'vs_stealguard_2', rarity: 'rara', probability: 10, duration: 2, versusDurationSeconds: 60 },
      { id: 'vs_stealguard_3', rarity: 'epica', probability: 5, duration: 3, versusDurationSeconds: 180 },
    ],
  );

/** The panel with the rival's secrets looks up by itself what it may show. */
const revealEffect = (ports: CardTablePorts): Pick<CardDefinition, 'effect' | 'removeEffect'> => ({
  // `void` drops the port's result, so the effect gives `undefined` and can't be mistaken for the
  // `false` that means nothing happened.
  effect: () => void ports._queueVersusOpponentIntelRender(),
  // The same call as above, because there is no value to restore: the panel is drawn again and
  // looks up what is still allowed. If two reveal cards overlap and one ends, the other can thus
  // keep its part in view.
  removeEffect: () => void ports._queueVersusOpponentIntelRender(),
});

/**
 * The effect is the same as that of `revealItems`, so the id is what separates the two. Every id
 * here begins with `vs_reveal_cards`, the first being exactly that, and a new strength must keep
 * this beginning to belong to the family. The weights 20, 10, 5 and 1 add up to 36, which makes
 * the permanent one 1 in 36 within the family.
 */
export const revealCards = (ports: CardTablePorts): CardDefinition[] =>
  cardVariants(
    {
      label: { en: 'Reveal Cards', es: 'Revelar cartas', 'zh-CN': '窥视卡牌' },
      desc: {
        en: "Shows the selected opponent's active cards in real time during {duration}.",
        es: 'Muestra en tiempo real las cartas activas del rival elegido durante {duration}.',
        'zh-CN': '{duration}内实时显示所选对手生效中的卡牌。',
      },
      asset: 'assets/cards/card_vs_reveal_cards.jpg',
      modes: ports.CARD_MODE_PRESETS.VERSUS,
      ...revealEffect(ports),
    },
    [
      { id: 'vs_reveal_cards', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 30 },
      { id: 'vs_reveal_cards_2', rarity: 'rara', probability: 10, duration: 2, versusDurationSeconds: 60 },
      { id: 'vs_reveal_cards_3', rarity: 'epica', probability: 5, duration: 3, versusDurationSeconds: 180 },
      {
        id: 'vs_reveal_cards_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: "Permanently shows the selected opponent's active cards in real time.",
          es: 'Muestra en tiempo real las cartas activas del rival elegido durante toda la partida.',
          'zh-CN': '永久实时显示所选对手生效中的卡牌。',
        },
      },
    ],
  );

/**
 * The permanent strength has `duration` 0, which means the whole game and not an instant end. It
 * brings its own `desc` because the shared one contains `{duration}`, for which it has no span to
 * fill in, and it leaves out `versusDurationSeconds`.
 */
export const revealItems = (ports: CardTablePorts): CardDefinition[] =>
  cardVariants(
    {
      label: { en: 'Reveal Items', es: 'Revelar objetos', 'zh-CN': '窥视道具' },
      desc: {
        en: "Lets you hold F or L1 to view the selected opponent's inventory in real time during {duration}.",
        es: 'Mantén pulsado F o L1 para ver en tiempo real el inventario del rival elegido durante {duration}.',
        'zh-CN': '{duration}内按住 F 或 L1，可实时查看所选对手的库存。',
      },
      asset: 'assets/cards/card_vs_reveal_objects.jpg',
      modes: ports.CARD_MODE_PRESETS.VERSUS,
      ...revealEffect(ports),
    },
    [
      { id: 'vs_reveal_items', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 30 },
      { id: 'vs_reveal_items_2', rarity: 'rara', probability: 10, duration: 2, versusDurationSeconds: 60 },
      { id: 'vs_reveal_items_3', rarity: 'epica', probability: 5, duration: 3, versusDurationSeconds: 180 },
      {
        id: 'vs_reveal_items_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: "Permanently lets you hold F or L1 to view the selected opponent's inventory in real time.",
          es: 'Mantén pulsado F o L1 para ver en tiempo real el inventario del rival elegido, durante toda la partida.',
          'zh-CN': '永久可按住 F 或 L1，实时查看所选对手的库存。',
        },
      },
    ],
  );

/**
 * One definition serves three rules, each with its own text: versus play gives back a lost column
 * up to the original width, while Survival and inferno add a new one up to 12. A change to either
 * limit must be made in all three languages.
 */
export const wallsOut = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_expandzone',
  label: { en: 'Walls Out', es: 'Muros afuera', 'zh-CN': '围墙扩张' },
  desc: {
    en: 'Restores one lost edge column without exceeding the original width.',
    es: 'Recupera una columna perdida del borde, sin superar el ancho original.',
    'zh-CN': '恢复一列失去的边缘，但不会超过原来的宽度。',
  },
  survivalDesc: {
    en: 'Adds one empty edge column to your play area. Maximum: 12 columns.',
    es: 'Añade una columna vacía al borde de tu zona de juego. Máximo: 12 columnas.',
    'zh-CN': '在你的游戏区域边缘增加一列空位。最多 12 列。',
  },
  infernoDesc: {
    en: 'Adds one empty edge column to your board. Maximum: 12 columns.',
    es: 'Añade una columna vacía al borde de tu tablero. Máximo: 12 columnas.',
    'zh-CN': '在你的棋盘边缘增加一列空位。最多 12 列。',
  },
  rarity: 'comun',
  probability: 20,
  asset: 'assets/cards/card_vs_expandzone.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  supportsSurvival: true,
  ...STORED,
  // Passes no mode and no limit, so which of the three rules holds is decided behind the port. Its
  // answer is returned, since a `false` leaves the card unspent.
  effect: () => ports._applyVersusExpandZoneCard(),
});

/**
 * Neither `STORED` nor an `effect` appears here: `consumableActive` makes it an active card that
 * waits for its situation. `duration` 0 keeps it from running out before then. Every copy is a
 * charge of its own, so two mirrors answer two attacks.
 */
export const magicMirror = (ports: CardTablePorts): CardDefinition => ({
  id: 'vs_magic_mirror',
  label: { en: 'Magic Mirror', es: 'Espejo mágico', 'zh-CN': '魔镜' },
  desc: {
    en: 'Automatically protects you and reflects the next attack. Each copy grants one stackable use.',
    es: 'Te protege por sí solo y refleja el próximo ataque. Cada copia da un uso, y se acumulan.',
    'zh-CN': '自动保护你，并反弹下一次攻击。每张提供一次使用，可叠加。',
  },
  survivalDesc: {
    en: 'Automatically blocks the next Survival hazard. Each copy grants one stackable use.',
    es: 'Bloquea por sí solo el próximo peligro de Supervivencia. Cada copia da un uso, y se acumulan.',
    'zh-CN': '自动挡下生存模式的下一次危险。每张提供一次使用，可叠加。',
  },
  infernoDesc: {
    en: 'Reflects Ziraroz’s next attack. Each mirror has one use.',
    es: 'Refleja el próximo ataque de Ziraroz. Cada espejo tiene un uso.',
    'zh-CN': '反弹齐拉罗兹的下一次攻击。每面镜子可用一次。',
  },
  rarity: 'rara',
  probability: 15,
  duration: 0,
  asset: 'assets/cards/card_vs_magic_mirror.jpg',
  modes: ports.CARD_MODE_PRESETS.VERSUS,
  supportsSurvival: true,
  consumableActive: true,
});
