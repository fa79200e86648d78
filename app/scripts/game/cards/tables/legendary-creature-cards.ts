/*
 * Keeps the collectible creatures as plain data and turns each into a card definition. The name
 * yields three things at once: "ent" becomes the id legendary_ent, the picture
 * assets/cards/card_ent.jpg and the achievement LEGENDARY_ENT. The other fields of a creature are
 * copied as they stand, and the fixed ones are written after them, so a creature cannot set its
 * own rarity, probability, modes or collectible flag. The collectible flag and the world key are
 * what the search for a world's guide goes by later.
 */
import type { CardTablePorts } from '../card-table-ports';
import type { CardDefinition, LocalizedText } from '../types';

/**
 * Whatever is added here, apart from the name, ends up on the card definition through the spread,
 * so a field has to exist there with the same meaning.
 */
interface Creature {
  /** Its id is `legendary_` and this; its picture has the same name. */
  name: string;
  /**
   * Compared for strict equality with the key of the world being played, so a misspelt key leaves
   * that world without its guide. Two creatures may share a world: the ent and the minotaur both
   * belong to the forest.
   */
  worldKey: string;
  /**
   * Needed in all three languages even where the name hardly changes, as with Ziraroz, because the
   * catalogue's test looks for each of them.
   */
  label: LocalizedText;
  /** The pieces that its world's secrets ask for. Its words stand in the description. */
  secretHint?: LocalizedText;
  /**
   * Has to contain the secretHint word for word in each language, upper and lower case aside.
   * "Skulls" is found in "Skulls often point the way", but a reworded clue must be changed in both
   * places.
   */
  desc: LocalizedText;
  /**
   * Set for Ziraroz alone and simply absent from the others, so a reader of the card must take
   * undefined as no.
   */
  victoryOnly?: boolean;
}

/**
 * The order counts. The guide of a world is the first match in the catalogue, so as long as the
 * catalogue keeps this order, a player who owns both forest creatures is guided by the ent. Owned
 * creatures are looked up by id, so a changed name would part players from the card they hold,
 * besides moving its picture and achievement. The catalogue's test expects nine clues in all.
 */
const CREATURES: readonly Creature[] = [
  {
    name: 'leviathan',
    worldKey: 'cosmic',
    label: { en: 'Legendary Leviathan', es: 'Leviatán legendario', 'zh-CN': '传奇利维坦' },
    secretHint: { en: 'Horizontal ovals', es: 'Óvalos horizontales', 'zh-CN': '横椭圆' },
    desc: {
      en: 'The Leviathan follows invisible orbits. Horizontal ovals point to secrets among the stars.',
      es: 'El Leviatán sigue órbitas invisibles. Los óvalos horizontales señalan secretos entre las estrellas.',
      'zh-CN': '利维坦沿着看不见的轨道游弋。横椭圆指向群星之间的秘密。',
    },
  },
  {
    name: 'ent',
    worldKey: 'forest',
    label: { en: 'Legendary Ent', es: 'Ent legendario', 'zh-CN': '传奇树人' },
    secretHint: { en: 'diamonds', es: 'diamantes', 'zh-CN': '钻石' },
    desc: {
      en: 'Beneath its ancient roots, the gleam of diamonds awakens forgotten secrets.',
      es: 'Bajo sus raíces milenarias, el brillo de los diamantes despierta secretos olvidados.',
      'zh-CN': '在它古老的树根之下，钻石的光芒唤醒被遗忘的秘密。',
    },
  },
  {
    name: 'golem',
    worldKey: 'machine',
    label: { en: 'Legendary Golem', es: 'Gólem legendario', 'zh-CN': '传奇魔像' },
    secretHint: { en: 'Squares', es: 'Cuadrados', 'zh-CN': '正方形' },
    desc: {
      en: 'The Golem recognizes perfect foundations. Squares can conceal forgotten mechanisms.',
      es: 'El Gólem reconoce los cimientos perfectos. Los cuadrados pueden ocultar mecanismos olvidados.',
      'zh-CN': '魔像认得完美的根基。正方形可能藏着被遗忘的机关。',
    },
  },
  {
    name: 'medusa',
    worldKey: 'ruins',
    label: { en: 'Legendary Medusa', es: 'Medusa legendaria', 'zh-CN': '传奇美杜莎' },
    secretHint: { en: 'emeralds', es: 'esmeraldas', 'zh-CN': '祖母绿' },
    desc: {
      en: "Medusa's gaze is reflected in emeralds. Their green glow guards ancient secrets.",
      es: 'La mirada de Medusa se refleja en las esmeraldas. Su brillo verde guarda secretos antiguos.',
      'zh-CN': '美杜莎的目光映在祖母绿之中。那抹绿光守护着古老的秘密。',
    },
  },
  {
    name: 'phoenix',
    worldKey: 'volcano',
    label: { en: 'Legendary Phoenix', es: 'Fénix legendario', 'zh-CN': '传奇凤凰' },
    secretHint: { en: 'Red rhombuses', es: 'Rombos rojos', 'zh-CN': '红色菱形' },
    desc: {
      en: 'The Phoenix rises among the embers. Red rhombuses can ignite secrets buried in ash.',
      es: 'El Fénix renace entre las brasas. Los rombos rojos pueden encender secretos enterrados en ceniza.',
      'zh-CN': '凤凰在余烬中重生。红色菱形能点燃埋在灰烬里的秘密。',
    },
  },
  {
    name: 'anubis',
    worldKey: 'desert',
    label: { en: 'Legendary Anubis', es: 'Anubis legendario', 'zh-CN': '传奇阿努比斯' },
    secretHint: { en: 'crosses', es: 'cruces', 'zh-CN': '十字' },
    desc: {
      en: 'Anubis knows the marks of the tombs. Where crosses appear, something remains hidden.',
      es: 'Anubis conoce las marcas de las tumbas. Donde aparecen cruces, algo sigue oculto.',
      'zh-CN': '阿努比斯认得墓穴上的记号。十字出现的地方，总有东西还藏着。',
    },
  },
  {
    name: 'kraken',
    worldKey: 'ocean',
    label: { en: 'Legendary Kraken', es: 'Kraken legendario', 'zh-CN': '传奇海妖' },
    secretHint: { en: 'Vertical ovals', es: 'Óvalos verticales', 'zh-CN': '竖椭圆' },
    desc: {
      en: 'The Kraken senses the deep currents. Vertical ovals point to sunken treasures.',
      es: 'El Kraken siente las corrientes profundas. Los óvalos verticales señalan tesoros hundidos.',
      'zh-CN': '海妖能感知深处的暗流。竖椭圆指向沉没的宝藏。',
    },
  },
  {
    name: 'minotaur',
    worldKey: 'forest',
    label: { en: 'Legendary Minotaur', es: 'Minotauro legendario', 'zh-CN': '传奇牛头怪' },
    secretHint: { en: 'Skulls', es: 'Calaveras', 'zh-CN': '骷髅' },
    desc: {
      en: 'He knows paths no one else can see. Skulls often point the way to what is hidden.',
      es: 'Conoce caminos que nadie más puede ver. Las calaveras suelen señalar lo que está oculto.',
      'zh-CN': '他知道别人看不见的路。骷髅常常指向隐藏之物。',
    },
  },
  {
    name: 'yeti',
    worldKey: 'ice',
    label: { en: 'Legendary Yeti', es: 'Yeti legendario', 'zh-CN': '传奇雪人' },
    secretHint: { en: 'Circles', es: 'Círculos', 'zh-CN': '圆形' },
    desc: {
      en: 'The Yeti leaves tracks in the snow. Circles can reveal shelters hidden beneath the ice.',
      es: 'El Yeti deja huellas en la nieve. Los círculos pueden revelar refugios ocultos bajo el hielo.',
      'zh-CN': '雪人在雪地上留下足迹。圆形能显露藏在冰下的庇护所。',
    },
  },
  {
    name: 'ziraroz',
    worldKey: 'inferno',
    label: { en: 'Ziraroz', es: 'Ziraroz', 'zh-CN': '齐拉罗兹' },
    desc: {
      en: 'You defeated Ziraroz, the devourer of worlds.',
      es: 'Derrotaste a Ziraroz, el devorador de mundos.',
      'zh-CN': '你击败了世界吞噬者齐拉罗兹。',
    },
    victoryOnly: true,
  },
];

/** The creatures that a player collects. The usual draw never offers one. */
export const createLegendaryCreatureCards = ({ CARD_MODE_PRESETS }: CardTablePorts): CardDefinition[] =>
  CREATURES.map(({ name, ...creature }) => ({
    id: `legendary_${name}`,
    ...creature,
    rarity: 'legendaria',
    probability: 0,
    collectible: true,
    modes: CARD_MODE_PRESETS.CAMPAIGN,
    achievementId: `LEGENDARY_${name.toUpperCase()}`,
    asset: `assets/cards/card_${name}.jpg`,
  }));
