/*
 * Builds the helper cards: chests, added time, Sentinel, Auto Potion, Slow Down, jackpot aids and
 * aids for choosing cards. They work in three ways: some act through ports once, some change a
 * value or refresh a display and do the reverse or the same again on removal, and the jackpot and
 * choice families are written as data without an effect. Slow Down keeps a running total on ports,
 * so its effect and removeEffect must be called in equal numbers. The jackpot and choice helpers
 * stand below the table that uses them, which works because function declarations are hoisted.
 */
import type { CardTable, CardTablePorts } from '../card-table-ports';
import type { CardDefinition, CardRarity } from '../types';
import { cardVariants, counterEffect } from './card-variants';
import { createChestCards } from './chest-cards';

/** Off the falling speed, on its scale of 1 to 100. */
const SLOW_DOWN_POINTS = 25;

/**
 * Makes one time card from a number of seconds, which also forms the id, the label, the text and
 * the image path. Calling it with 30 gives the id time_30_1 and the image time_30.jpg. Two calls
 * with the same seconds would therefore produce the same id, and a new value needs an image of the
 * matching name.
 */
function timeCard(
  ports: CardTablePorts,
  seconds: number,
  rarity: CardRarity,
  probability: number,
): CardDefinition {
  // One object serves as both desc and deathmatchDesc, so the wording is the same in either case
  // and a change made in place would show in both.
  const desc = {
    en: `Adds ${seconds} seconds to the timer.`,
    es: `Suma ${seconds} segundos al reloj.`,
    'zh-CN': `时间增加 ${seconds} 秒。`,
  };
  // duration is 1 for both time cards and has nothing to do with the seconds granted: the 60
  // second card also has duration 1, while its 60 goes to the effect. requiresFiniteTime is set
  // because adding seconds means something only where the clock can run out.
  return {
    id: `time_${seconds}_1`,
    label: { en: `Time +${seconds}s`, es: `Tiempo +${seconds}s`, 'zh-CN': `时间 +${seconds}秒` },
    desc,
    deathmatchDesc: desc,
    rarity,
    probability,
    duration: 1,
    asset: `assets/cards/time_${seconds}.jpg`,
    modes: ports.CARD_MODE_PRESETS.ALL,
    requiresFiniteTime: true,
    instant: true,
    // Uses the seconds captured from the call of timeCard. There is no removeEffect, so this
    // definition does not take the time back when the card ends.
    effect() {
      ports._addTimeSeconds(seconds);
    },
  };
}

/** Upgrades that help the player and leave the board's rules alone. */
export const createUtilityCardDefs: CardTable = (ports) => [
  ...createChestCards(ports),
  timeCard(ports, 30, 'comun', 20),
  timeCard(ports, 60, 'rara', 10),
  ...cardVariants(
    {
      label: { en: 'Sentinel', es: 'Centinela', 'zh-CN': '哨兵' },
      desc: {
        en: 'Reveals hidden block rewards for {duration}.',
        es: 'Revela las recompensas ocultas en los bloques durante {duration}.',
        'zh-CN': '{duration}内显示方块中隐藏的奖励。',
      },
      asset: 'assets/cards/card_centinel.jpg',
      ...counterEffect(ports, '_cardCentinelCount', {
        // Sentinel passes one changed hook in place of a started and ended pair, since the same
        // redraw suits a rising and a falling count: the displays are simply brought up to date.
        changed() {
          // The board's bricks and the display of what comes next are refreshed separately, so
          // both calls are needed to keep the two in agreement about revealed rewards.
          ports.refreshBrickRewardOverlays();
          ports.refreshNextDisplay();
        },
      }),
    },
    [
      { id: 'centinel_1', rarity: 'comun', probability: 20, duration: 3, versusDurationSeconds: 60 },
      { id: 'centinel_3', rarity: 'rara', probability: 10, duration: 6, versusDurationSeconds: 120 },
      { id: 'centinel_5', rarity: 'epica', probability: 5, duration: 9, versusDurationSeconds: 180 },
      {
        id: 'centinel_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: 'Permanently reveals hidden block rewards.',
          es: 'Revela las recompensas ocultas en los bloques durante toda la partida.',
          'zh-CN': '永久显示方块中隐藏的奖励。',
        },
      },
    ],
  ),
  {
    id: 'auto_potion',
    label: { en: 'Auto Potion', es: 'Poción automática', 'zh-CN': '自动药水' },
    desc: {
      en: 'Automatically uses an available potion when you die and completes the level.',
      es: 'Cuando mueres, usa por ti una poción disponible y completa el nivel.',
      'zh-CN': '失败时自动使用一瓶可用的药水，并完成本关。',
    },
    rarity: 'comun',
    probability: 25,
    duration: 0,
    asset: 'assets/cards/auto_potion.jpg',
    modes: ports.CARD_MODE_PRESETS.CAMPAIGN_DUEL,
    versusCampaignOnly: true,
    excludesSurvival: true,
    consumableActive: true,
    // The potions' slots glow while the card stands ready.
    effect: () => void ports._updateItemsPanel(),
    // The same refresh as in the effect, so the glow can go out once the card is gone. Neither
    // function sets a flag here; they only ask the panel to draw itself again.
    removeEffect: () => void ports._updateItemsPanel(),
  },
  ...cardVariants(
    {
      label: { en: 'Slow Down', es: 'Freno', 'zh-CN': '减速' },
      desc: {
        en: 'Reduces falling speed by 25 points, down to the minimum, for {duration}.',
        es: 'Reduce la velocidad de caída en 25 puntos, hasta el mínimo, durante {duration}.',
        'zh-CN': '{duration}内下落速度降低 25 点，直至最低速度。',
      },
      asset: 'assets/cards/card_speed.jpg',
      // Adds to a shared total instead of setting it, so overlapping cards pile up: two running
      // cards give 50, and when one ends 25 remains.
      effect() {
        // The total is deliberately not capped at this point. Five cards make 125, beyond the
        // scale, and five removals bring it back to 0. If it were held at 99 here, the same five
        // removals would end at -26. The limit on the speed belongs where the total is applied.
        ports._cardSpeedReduction += SLOW_DOWN_POINTS;
      },
      // Takes off exactly what one effect added. It must run once for each effect that ran: a
      // missed call leaves the blocks slowed, and an extra one pushes the total below where it
      // started.
      removeEffect() {
        ports._cardSpeedReduction -= SLOW_DOWN_POINTS;
      },
    },
    [
      { id: 'speed_reduce_1', rarity: 'comun', probability: 25, duration: 1, versusDurationSeconds: 30 },
      { id: 'speed_reduce_5', rarity: 'rara', probability: 15, duration: 2, versusDurationSeconds: 60 },
      { id: 'speed_reduce_perm', rarity: 'epica', probability: 5, duration: 3, versusDurationSeconds: 120 },
    ],
  ),
  ...createJackpotCards(ports),
  ...createChoiceCards(),
];

/** The jackpot counts these while they are in effect. */
function createJackpotCards({ CARD_MODE_PRESETS }: CardTablePorts): CardDefinition[] {
  // Both jackpot families spread this object, so their mode rules stay the same and are changed in
  // one place.
  const rules = { modes: CARD_MODE_PRESETS.CAMPAIGN_DUEL, versusCampaignOnly: true };
  // These entries hold no effect of their own and, unlike most timed cards here, no
  // versusDurationSeconds. The numbers in the ids are not the durations: jackpot_brake_3 has
  // duration 9. The perm variants use duration 0 and bring their own desc, since the shared text
  // contains {duration}.
  return [
    ...cardVariants(
      {
        label: { en: 'Jackpot Brake', es: 'Freno de Jackpot', 'zh-CN': '大奖刹车' },
        desc: {
          en: 'Slows the Jackpot reels for {duration}.',
          es: 'Frena los rodillos del Jackpot durante {duration}.',
          'zh-CN': '{duration}内大奖转轮变慢。',
        },
        asset: 'assets/cards/card_jackpot_brake.jpg',
        ...rules,
      },
      [
        { id: 'jackpot_brake_1', rarity: 'comun', probability: 20, duration: 6 },
        { id: 'jackpot_brake_3', rarity: 'rara', probability: 10, duration: 9 },
        { id: 'jackpot_brake_5', rarity: 'epica', probability: 5, duration: 12 },
        {
          id: 'jackpot_brake_perm',
          rarity: 'legendaria',
          probability: 1,
          duration: 0,
          desc: {
            en: 'Permanently slows the Jackpot reels.',
            es: 'Frena los rodillos del Jackpot durante toda la partida.',
            'zh-CN': '大奖转轮永久变慢。',
          },
        },
      ],
    ),
    ...cardVariants(
      {
        label: { en: 'Jackpot Time', es: 'Tiempo de Jackpot', 'zh-CN': '大奖加时' },
        desc: {
          en: 'Gives more time to stop each Jackpot reel for {duration}.',
          es: 'Te da más tiempo para parar cada rodillo del Jackpot durante {duration}.',
          'zh-CN': '{duration}内有更多时间停下每个大奖转轮。',
        },
        asset: 'assets/cards/card_jackpot_time.jpg',
        ...rules,
      },
      [
        { id: 'jackpot_time_1', rarity: 'comun', probability: 20, duration: 6 },
        { id: 'jackpot_time_3', rarity: 'rara', probability: 10, duration: 9 },
        { id: 'jackpot_time_5', rarity: 'epica', probability: 5, duration: 12 },
        {
          id: 'jackpot_time_perm',
          rarity: 'legendaria',
          probability: 1,
          duration: 0,
          desc: {
            en: 'Permanently gives more time to stop each Jackpot reel.',
            es: 'Te da más tiempo para parar cada rodillo del Jackpot durante toda la partida.',
            'zh-CN': '永久获得更多时间停下每个大奖转轮。',
          },
        },
      ],
    ),
  ];
}

/** Every choice of cards counts these. */
function createChoiceCards(): CardDefinition[] {
  // Takes no ports because neither family has an effect or a mode preset to set. Both use the same
  // ladder: duration 6, 9 and 12, or 300, 600 and 900 seconds in versus, and then a permanent card
  // with duration 0. Ids do not show the length, as reroll_15 has duration 12.
  return [
    ...cardVariants(
      {
        label: { en: 'Reroll', es: 'Cambio extra', 'zh-CN': '换牌' },
        desc: {
          en: 'Adds one reroll to every upgrade choice for {duration}.',
          es: 'Suma un cambio a cada elección de mejora durante {duration}.',
          'zh-CN': '{duration}内每次选择升级时可多换一次牌。',
        },
        asset: 'assets/cards/card_reroll.jpg',
      },
      [
        { id: 'reroll_3', rarity: 'comun', probability: 20, duration: 6, versusDurationSeconds: 300 },
        { id: 'reroll_5', rarity: 'rara', probability: 10, duration: 9, versusDurationSeconds: 600 },
        { id: 'reroll_15', rarity: 'epica', probability: 5, duration: 12, versusDurationSeconds: 900 },
        {
          id: 'reroll_perm',
          rarity: 'legendaria',
          probability: 1,
          duration: 0,
          desc: {
            en: 'Permanently adds one reroll to every upgrade choice.',
            es: 'Suma un cambio a cada elección de mejora durante toda la partida.',
            'zh-CN': '每次选择升级时都可多换一次牌，永久有效。',
          },
        },
      ],
    ),
    ...cardVariants(
      {
        label: { en: 'Extra Choice', es: 'Elección extra', 'zh-CN': '额外选择' },
        desc: {
          en: 'Offers 4 cards instead of 3 when choosing upgrades for {duration}.',
          es: 'Te ofrece 4 cartas en vez de 3 al elegir mejoras durante {duration}.',
          'zh-CN': '{duration}内选择升级时提供 4 张卡，而不是 3 张。',
        },
        asset: 'assets/cards/card_extra_choice.jpg',
      },
      [
        { id: 'extra_choice_3', rarity: 'comun', probability: 20, duration: 6, versusDurationSeconds: 300 },
        { id: 'extra_choice_5', rarity: 'rara', probability: 10, duration: 9, versusDurationSeconds: 600 },
        { id: 'extra_choice_10', rarity: 'epica', probability: 5, duration: 12, versusDurationSeconds: 900 },
        {
          id: 'extra_choice_perm',
          rarity: 'legendaria',
          probability: 1,
          duration: 0,
          desc: {
            en: 'Offers 4 cards instead of 3 when choosing upgrades for the rest of the game.',
            es: 'Te ofrece 4 cartas en vez de 3 al elegir mejoras durante el resto de la partida.',
            'zh-CN': '本局剩余时间内选择升级时提供 4 张卡，而不是 3 张。',
          },
        },
      ],
    ),
  ];
}
