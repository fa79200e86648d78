/** The same hint in every language that the game speaks. */
export interface SecretHint {
  /**
   * All three languages are required, so a hint that lacks one doesn't compile. An empty text
   * still passes the type check.
   */
  readonly en: string;
  readonly es: string;
  /**
   * The hyphen makes the quotes necessary, and a reader has to write hint['zh-CN'] with brackets.
   */
  readonly 'zh-CN': string;
}

/**
 * Freezes the entry itself, because the freeze around the list is shallow: it stops the list from
 * changing but not the objects in it. The texts must come in the order English, Spanish, Chinese.
 * All three are plain strings, so the compiler doesn't notice when two of them are swapped.
 */
const hint = (en: string, es: string, zhCN: string): SecretHint => Object.freeze({ en, es, 'zh-CN': zhCN });

/** What the game keeps to itself until the Secret Hint card gives one away. */
export const SECRET_HINTS: readonly SecretHint[] = Object.freeze([
  hint(
    'Place four equal blocks in a diamond around another block. The one in the middle is then worth many times its points.',
    'Coloca cuatro bloques iguales en rombo alrededor de otro. El del centro multiplicará su valor.',
    '用四个相同的方块围成菱形，中间那个方块的分值就会翻上许多倍。',
  ),
  hint(
    'Link four Skulls at once. Do it three times, and the first Potion is yours.',
    'Enlaza cuatro calaveras de una vez. Cuando lo hagas tres veces, conseguirás la primera poción.',
    '一次连接四个骷髅。做到三次，就能得到第一瓶药水。',
  ),
  hint(
    'Collecting legendary creatures unlocks the Secret Goggles. Follow their flashes, and place pieces over the shadows.',
    'Coleccionar criaturas legendarias desbloquea las gafas secretas. Sigue sus destellos y coloca piezas sobre las sombras.',
    '收集传奇生物可以解锁秘密护目镜。跟着它的闪光，把方块放到影子上。',
  ),
  hint(
    'Link four Bombs at once, and the earth will shake.',
    'Enlaza cuatro bombas de una vez y la tierra temblará.',
    '一次连接四个炸弹，就会引发地震。',
  ),
  hint(
    'Legendary creatures dislike earthquakes. Every tremor raises your chance of catching one.',
    'A las criaturas legendarias no les gustan los terremotos. Cada temblor aumenta tu probabilidad de atrapar una.',
    '传奇生物不喜欢地震。每一次震动，都会让你更有机会捉住它们。',
  ),
  hint(
    'A Portal can land on top of a Skull, and nothing bad will happen.',
    'Un portal puede posarse sobre una calavera sin que pase nada malo.',
    '传送门可以安全地落在骷髅上面，什么坏事都不会发生。',
  ),
  hint(
    'Playing against someone? Link four standard blocks at once, and gifts will fall from the sky.',
    '¿Juegas contra alguien? Enlaza cuatro bloques estándar de una vez y lloverán regalos del cielo.',
    '正在和对手较量？一次连接四个普通方块，礼物就会从天而降。',
  ),
  hint(
    'In the Jackpot, bet on Skulls only when you are certain. You may win a fortune, or lose everything.',
    'En el Jackpot, apuesta por las calaveras solo si estás seguro. Puedes ganar una fortuna o perderlo todo.',
    '在大奖中，只有十拿九稳时才押骷髅。你可能大赚一笔，也可能输得精光。',
  ),
]);
