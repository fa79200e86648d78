/*
 * Builds the cards that strengthen the player: score, XP, luck, pushing, skull protection, preview
 * and bombs. Each family passes cardVariants one shared part and a list of variants that differ in
 * id, rarity, probability and length. Most families name a counter field on ports and leave its
 * handling to counterEffect, adding a limit or start and end hooks where the count alone is not
 * enough. Oracle is the exception and calls its own add and remove methods. Limits are given as
 * functions, so the value on ports is read when it is needed and not when the table is built.
 */
import type { CardTable } from '../card-table-ports';
import { cardVariants, counterEffect } from './card-variants';

/** Neither a deathmatch nor the boss encounter has jackpots. */
const LUCK_WITHOUT_JACKPOTS = {
  en: 'More useful blocks for {duration}.',
  es: 'Más bloques útiles durante {duration}.',
  'zh-CN': '{duration}内更常出现有用的方块。',
};

/** Cards that make the player's blocks and links worth more. */
export const createStrengthCards: CardTable = (ports) => [
  ...cardVariants(
    {
      label: { en: 'Score x2', es: 'Puntos x2', 'zh-CN': '得分 x2' },
      desc: {
        en: 'Doubles score gained for {duration}.',
        es: 'Duplica los puntos que ganes durante {duration}.',
        'zh-CN': '{duration}内获得的分数翻倍。',
      },
      asset: 'assets/cards/card_score_x2.jpg',
      ...counterEffect(ports, '_cardScoreX2Count', { limit: () => ports.CARD_STACK_LIMITS.score_x2 }),
    },
    [
      { id: 'score_x2_1', rarity: 'comun', probability: 25, duration: 3, versusDurationSeconds: 60 },
      { id: 'score_x2_5', rarity: 'rara', probability: 10, duration: 6, versusDurationSeconds: 300 },
      { id: 'score_x2_perm', rarity: 'epica', probability: 5, duration: 9, versusDurationSeconds: 600 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'XP x2', es: 'XP x2', 'zh-CN': 'XP x2' },
      desc: {
        en: 'Doubles XP gained for {duration}. Does not stack.',
        es: 'Duplica la XP que ganes durante {duration}. No se acumula.',
        'zh-CN': '{duration}内获得的 XP 翻倍。不可叠加。',
      },
      asset: 'assets/cards/card_xp_plus.jpg',
      ...counterEffect(ports, '_cardXpPlusCount'),
    },
    [
      { id: 'xp_plus_1', rarity: 'comun', probability: 20, duration: 2, versusDurationSeconds: 60 },
      { id: 'xp_plus_3', rarity: 'rara', probability: 10, duration: 4, versusDurationSeconds: 180 },
      { id: 'xp_plus_5', rarity: 'epica', probability: 5, duration: 6, versusDurationSeconds: 300 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Luck', es: 'Suerte', 'zh-CN': '好运' },
      desc: {
        en: 'More useful blocks for {duration} and +10% Jackpot precision per card (max 30%).',
        es: 'Más bloques útiles durante {duration} y +10% de precisión en el Jackpot por carta (máx. 30%).',
        'zh-CN': '{duration}内更常出现有用的方块，每张卡大奖精准度 +10%（最多 30%）。',
      },
      deathmatchDesc: LUCK_WITHOUT_JACKPOTS,
      infernoDesc: LUCK_WITHOUT_JACKPOTS,
      asset: 'assets/cards/card_luck.jpg',
      ...counterEffect(ports, '_cardLuckCount', { limit: () => ports.LUCK_MAX_STACKS }),
    },
    [
      { id: 'luck_1', rarity: 'comun', probability: 15, duration: 2, versusDurationSeconds: 60 },
      { id: 'luck_3', rarity: 'rara', probability: 8, duration: 4, versusDurationSeconds: 180 },
      { id: 'luck_5', rarity: 'epica', probability: 3, duration: 6, versusDurationSeconds: 300 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Bull', es: 'Toro', 'zh-CN': '蛮牛' },
      desc: {
        en: 'Allows sideways pushing of 1 block for {duration}.',
        es: 'Te deja empujar 1 bloque hacia los lados durante {duration}.',
        'zh-CN': '{duration}内可以横向推动 1 个方块。',
      },
      asset: 'assets/cards/card_bull.jpg',
      ...counterEffect(ports, '_cardBullPushCount'),
    },
    [
      { id: 'bull_1', rarity: 'comun', probability: 10, duration: 1, versusDurationSeconds: 180 },
      { id: 'bull_2', rarity: 'rara', probability: 5, duration: 3, versusDurationSeconds: 300 },
      { id: 'bull_3', rarity: 'legendaria', probability: 1, duration: 5, versusDurationSeconds: 600 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Skull Shield', es: 'Escudo calavera', 'zh-CN': '骷髅护盾' },
      desc: {
        en: 'Skulls do not kill and can support blocks for {duration}.',
        es: 'Las calaveras no matan y aguantan bloques encima durante {duration}.',
        'zh-CN': '{duration}内骷髅不再致命，还能托住方块。',
      },
      asset: 'assets/cards/card_skull_shield.jpg',
      ...counterEffect(ports, '_cardSkullShieldCount', {
        // Skull protection needs work on the game besides the count in _cardSkullShieldCount, so
        // this family passes hooks along with the counter's name. The hook is an arrow, so the
        // method is looked up on ports when it fires and may be assigned after the table is built.
        started: () => ports._activateSkullShield(),
        // Counterpart of the started hook. Anything new that activation switches on has to be
        // undone on this path too, or it would outlast the shield. The three variants share both
        // hooks and differ just in their terms.
        ended: () => ports._expireSkullShield(),
      }),
    },
    [
      { id: 'skull_shield_1', rarity: 'comun', probability: 15, duration: 1, versusDurationSeconds: 60 },
      { id: 'skull_shield_3', rarity: 'rara', probability: 10, duration: 3, versusDurationSeconds: 180 },
      { id: 'skull_shield_5', rarity: 'legendaria', probability: 1, duration: 5, versusDurationSeconds: 300 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Oracle', es: 'Oráculo', 'zh-CN': '先知' },
      desc: {
        en: 'Reveals one additional upcoming block for {duration}.',
        es: 'Muestra un bloque más de los que vienen durante {duration}.',
        'zh-CN': '{duration}内多预览一个即将出现的方块。',
      },
      asset: 'assets/cards/card_oracle.jpg',
      // Oracle does not use counterEffect: one run of the effect makes one add call, and the
      // matching removeEffect makes one remove call. With two Oracle cards running there have been
      // two adds, and the end of the first must bring exactly one remove so that the second keeps
      // its extra block. void drops the method's result, so the effect returns undefined whatever
      // the method gives back.
      effect: () => void ports._oracleLookaheadAdd(),
      // Must stay the exact opposite of the effect above, one call for one call. oracle_peek_perm
      // shares this pair but has duration 0 and its own desc, because the shared text contains
      // {duration} and a permanent card has no length to put there.
      removeEffect: () => void ports._oracleLookaheadRemove(),
    },
    [
      { id: 'oracle_peek_3', rarity: 'comun', probability: 35, duration: 4, versusDurationSeconds: 120 },
      { id: 'oracle_peek_5', rarity: 'rara', probability: 20, duration: 8, versusDurationSeconds: 300 },
      {
        id: 'oracle_peek_perm',
        rarity: 'epica',
        probability: 10,
        duration: 0,
        desc: {
          en: 'Permanently reveals one additional upcoming block.',
          es: 'Muestra un bloque más de los que vienen durante toda la partida.',
          'zh-CN': '永久多预览一个即将出现的方块。',
        },
      },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Powered Bomb', es: 'Bomba potenciada', 'zh-CN': '强力炸弹' },
      desc: {
        en: 'Increases bomb blast power by +1 for {duration}.',
        es: 'Aumenta en +1 la potencia de las bombas durante {duration}.',
        'zh-CN': '{duration}内炸弹威力 +1。',
      },
      asset: 'assets/cards/card_bomb_power.jpg',
      ...counterEffect(ports, '_cardBombRadiusBonus', {
        // The texture is read from ports inside the hook, not while the table is built, so it may
        // be created or replaced later and the bomb still gets the current one. Passing the
        // texture itself from outside the arrow would freeze whatever value ports held at build
        // time.
        started: () => ports._applyBombTexture(ports._bombPowerTexture),
        // Puts the normal texture back through the same method, so the bomb's look follows the
        // bonus. Without this hook the powered look would remain after the bonus had ended.
        ended: () => ports._applyBombTexture(ports._bombNormalTexture),
      }),
    },
    [
      { id: 'bomb_power_1', rarity: 'comun', probability: 30, duration: 1, versusDurationSeconds: 60 },
      { id: 'bomb_power_5', rarity: 'rara', probability: 20, duration: 3, versusDurationSeconds: 180 },
      { id: 'bomb_power_perm', rarity: 'epica', probability: 5, duration: 5, versusDurationSeconds: 300 },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Expanded Explosion', es: 'Explosión ampliada', 'zh-CN': '爆炸扩散' },
      desc: {
        en: 'Expands blasts in all directions for {duration}. Stacks up to 2 times.',
        es: 'Amplía las explosiones en todas direcciones durante {duration}. Se acumula hasta 2 veces.',
        'zh-CN': '{duration}内爆炸向所有方向扩大。最多叠加 2 次。',
      },
      asset: 'assets/cards/card_bomb_expand.jpg',
      ...counterEffect(ports, '_cardBombExpandBonus', { limit: () => ports.CARD_STACK_LIMITS.bomb_expand }),
    },
    [
      { id: 'bomb_expand_1', rarity: 'comun', probability: 30, duration: 1, versusDurationSeconds: 60 },
      { id: 'bomb_expand_5', rarity: 'rara', probability: 20, duration: 3, versusDurationSeconds: 180 },
      { id: 'bomb_expand_perm', rarity: 'epica', probability: 5, duration: 5, versusDurationSeconds: 300 },
    ],
  ),
];
