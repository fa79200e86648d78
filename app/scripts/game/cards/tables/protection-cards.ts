/*
 * Lists the protective cards by group, each with its shared fields first and then its variants,
 * whose own fields win. There are two kinds. Items, such as crampons, carry no effect here and
 * only name an inventory item and a number of copies. The others raise a counter on the ports when
 * they take effect and lower it when they are over, so two overlapping cards go 0, 1, 2, 1, 0 and
 * the first to end does not cancel the second. Permanent cards have a duration of 0 and a text
 * without {duration}.
 */
import type { CardTable, CardTablePorts } from '../card-table-ports';
import type { CardRarity, LocalizedText } from '../types';
import { cardVariants, counterEffect } from './card-variants';

/** Cards against what lies in wait on the board. */
export const createProtectionCards: CardTable = (ports) => [
  ...cardVariants(
    {
      label: { en: 'Crampons', es: 'Crampones', 'zh-CN': '冰爪' },
      desc: {
        en: 'Adds 1 use of crampons to your inventory. Use them to avoid slipping on ice.',
        es: 'Añade 1 uso de crampones a tu inventario. Úsalos para no resbalar en el hielo.',
        'zh-CN': '库存中增加 1 次冰爪。使用后不会在冰上打滑。',
      },
      asset: 'assets/cards/card_ice.jpg',
      inventory: true,
      inventoryItem: 'ice_boot',
    },
    [
      { id: 'ice_1', rarity: 'comun', probability: 30, inventoryCopies: 1 },
      { id: 'ice_3', rarity: 'rara', probability: 20, inventoryCopies: 2, desc: cramponsDesc(2) },
      { id: 'ice_5', rarity: 'epica', probability: 5, inventoryCopies: 3, desc: cramponsDesc(3) },
      { id: 'ice_perm', rarity: 'legendaria', probability: 1, inventoryCopies: 5, desc: cramponsDesc(5) },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Lava Insulator', es: 'Aislante de lava', 'zh-CN': '熔岩隔热层' },
      desc: {
        en: 'Lava takes 5 extra seconds to destroy a block for {duration}.',
        es: 'La lava tarda 5 segundos más en destruir un bloque durante {duration}.',
        'zh-CN': '{duration}内熔岩烧毁方块的时间延长 5 秒。',
      },
      asset: 'assets/cards/card_lava_delay.jpg',
      ...counterEffect(ports, '_cardLavaResist'),
    },
    [
      { id: 'lava_resist_1', rarity: 'comun', probability: 20, duration: 1, versusDurationSeconds: 60 },
      { id: 'lava_resist_3', rarity: 'rara', probability: 10, duration: 3, versusDurationSeconds: 180 },
      { id: 'lava_resist_5', rarity: 'epica', probability: 5, duration: 5, versusDurationSeconds: 300 },
      {
        id: 'lava_resist_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: 'Lava permanently takes 5 extra seconds to destroy a block.',
          es: 'La lava tarda 5 segundos más en destruir un bloque durante toda la partida.',
          'zh-CN': '熔岩烧毁方块的时间永久延长 5 秒。',
        },
      },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Contained Curse', es: 'Maldición contenida', 'zh-CN': '抑制诅咒' },
      desc: {
        en: 'Cursed Statues take 5 extra seconds to act for {duration}.',
        es: 'Las estatuas malditas tardan 5 segundos más en actuar durante {duration}.',
        'zh-CN': '{duration}内诅咒雕像的行动延后 5 秒。',
      },
      asset: 'assets/cards/card_cursed_statue_delay.jpg',
      ...counterEffect(ports, '_cardCursedStatueDelay'),
    },
    [
      {
        id: 'cursed_statue_delay_1',
        rarity: 'comun',
        probability: 25,
        duration: 3,
        versusDurationSeconds: 60,
      },
      {
        id: 'cursed_statue_delay_3',
        rarity: 'rara',
        probability: 15,
        duration: 6,
        versusDurationSeconds: 180,
      },
      {
        id: 'cursed_statue_delay_5',
        rarity: 'epica',
        probability: 10,
        duration: 9,
        versusDurationSeconds: 300,
      },
      {
        id: 'cursed_statue_delay_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: 'Cursed Statues permanently take 5 extra seconds to act.',
          es: 'Las estatuas malditas tardan 5 segundos más en actuar durante toda la partida.',
          'zh-CN': '诅咒雕像的行动永久延后 5 秒。',
        },
      },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Reinforced Crate', es: 'Caja reforzada', 'zh-CN': '加固木箱' },
      desc: {
        en: 'Wooden crates hold +1 extra block on top for {duration}.',
        es: 'Las cajas de madera aguantan 1 bloque más encima durante {duration}.',
        'zh-CN': '{duration}内木箱上方可多承受 1 个方块。',
      },
      asset: 'assets/cards/card_woodencrate.jpg',
      ...counterEffect(ports, '_cardWoodenCrateResist'),
    },
    [
      {
        id: 'woodencrate_resist_1',
        rarity: 'comun',
        probability: 20,
        duration: 1,
        versusDurationSeconds: 60,
      },
      {
        id: 'woodencrate_resist_3',
        rarity: 'rara',
        probability: 10,
        duration: 3,
        versusDurationSeconds: 180,
      },
      {
        id: 'woodencrate_resist_5',
        rarity: 'epica',
        probability: 5,
        duration: 5,
        versusDurationSeconds: 300,
      },
      {
        id: 'woodencrate_resist_perm',
        rarity: 'legendaria',
        probability: 1,
        duration: 0,
        desc: {
          en: 'Wooden crates permanently hold +1 extra block on top.',
          es: 'Las cajas de madera aguantan 1 bloque más encima durante toda la partida.',
          'zh-CN': '木箱上方永久可多承受 1 个方块。',
        },
      },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Calm Seal', es: 'Sello de calma', 'zh-CN': '安眠封印' },
      desc: {
        en: 'Cursed statues do not wake up for {duration}.',
        es: 'Las estatuas malditas no despiertan durante {duration}.',
        'zh-CN': '{duration}内诅咒雕像不会苏醒。',
      },
      asset: 'assets/cards/card_cursed_statue.jpg',
      ...counterEffect(ports, '_cardCursedStatueShield'),
    },
    [
      {
        id: 'cursed_statue_shield_1',
        rarity: 'comun',
        probability: 20,
        duration: 1,
        versusDurationSeconds: 60,
      },
      {
        id: 'cursed_statue_shield_3',
        rarity: 'rara',
        probability: 10,
        duration: 3,
        versusDurationSeconds: 180,
      },
      {
        id: 'cursed_statue_shield_5',
        rarity: 'epica',
        probability: 5,
        duration: 5,
        versusDurationSeconds: 300,
      },
    ],
  ),
  ...cardVariants(
    {
      label: { en: 'Wrench', es: 'Llave inglesa', 'zh-CN': '扳手' },
      desc: {
        en: 'Steampunk gears do not rotate for {duration}.',
        es: 'Los engranajes steampunk no giran durante {duration}.',
        'zh-CN': '{duration}内蒸汽齿轮不会转动。',
      },
      asset: 'assets/cards/card_steampunk_gear.jpg',
      ...counterEffect(ports, '_cardSteampunkGearBlock'),
    },
    [
      {
        id: 'steampunk_gear_block_1',
        rarity: 'comun',
        probability: 20,
        duration: 1,
        versusDurationSeconds: 60,
      },
      {
        id: 'steampunk_gear_block_3',
        rarity: 'rara',
        probability: 10,
        duration: 3,
        versusDurationSeconds: 180,
      },
      {
        id: 'steampunk_gear_block_5',
        rarity: 'epica',
        probability: 5,
        duration: 5,
        versusDurationSeconds: 300,
      },
    ],
  ),
  ...createHookShieldItems(ports),
  ...createVersusHookShields(ports),
];

/**
 * Only for the cards that give several uses; ice_1 keeps the shared text, which is worded for one.
 * The number must match the inventoryCopies written beside it, as nothing links the two. The ids
 * are no guide to it: ice_3 gives 2 uses, ice_5 gives 3 and ice_perm gives 5.
 */
function cramponsDesc(uses: number): LocalizedText {
  return {
    en: `Adds ${uses} uses of crampons to your inventory. Use them to avoid slipping on ice.`,
    es: `Añade ${uses} usos de crampones a tu inventario. Úsalos para no resbalar en el hielo.`,
    'zh-CN': `库存中增加 ${uses} 次冰爪。使用后不会在冰上打滑。`,
  };
}

/**
 * Shared by the stored shields and the timed ones, so both look like the same card to the player.
 * The spread copies only the outer object: all these cards hold the very same label, and a change
 * made to it on one would show on all.
 */
const ANTI_HOOK = {
  label: { en: 'Anti-Hook', es: 'Antigarfio', 'zh-CN': '防钩' },
  asset: 'assets/cards/card_hook.jpg',
};

/**
 * The plural text, as with the crampons: hook_1 keeps the shared wording for a single shield. The
 * number has to be kept equal to inventoryCopies by hand, so hook_5 passes 2 here because it gives
 * 2 copies.
 */
function hookShieldsDesc(shields: number): LocalizedText {
  return {
    en: `Adds ${shields} Anti-Hook Shields to the inventory. Each use protects for the rest of the level.`,
    es: `Añade ${shields} escudos antigarfio al inventario. Cada uso te protege durante el resto del nivel.`,
    'zh-CN': `库存中增加 ${shields} 个防钩护盾。每次使用可在本关剩余时间内提供保护。`,
  };
}

/** Where there are levels, the shield is an item for the rest of one. */
function createHookShieldItems({ CARD_MODE_PRESETS }: CardTablePorts) {
  // These cards put shields into the inventory and touch no counter here, unlike the timed ones
  // below. Despite its id, hook_perm is not permanent: it gives 3 shields, each for the rest of
  // one level. requiresCampaignRulesInVersus is the counterpart of excludesVersusCampaign on the
  // timed cards. The two groups divide the matches between them, so a change to the modes or flags
  // of one should be weighed against the other.
  return cardVariants(
    {
      ...ANTI_HOOK,
      desc: {
        en: 'Adds 1 Anti-Hook Shield to the inventory. When activated, it blocks thefts for the rest of the level.',
        es: 'Añade 1 escudo antigarfio al inventario. Al activarlo, bloquea los robos durante el resto del nivel.',
        'zh-CN': '库存中增加 1 个防钩护盾。启动后，本关剩余时间内可挡下偷窃。',
      },
      modes: CARD_MODE_PRESETS.CAMPAIGN_DUEL,
      requiresCampaignRulesInVersus: true,
      inventory: true,
      inventoryItem: 'hook_shield',
    },
    [
      { id: 'hook_1', rarity: 'comun', probability: 30, inventoryCopies: 1 },
      { id: 'hook_5', rarity: 'rara', probability: 15, inventoryCopies: 2, desc: hookShieldsDesc(2) },
      { id: 'hook_perm', rarity: 'epica', probability: 5, inventoryCopies: 3, desc: hookShieldsDesc(3) },
      {
        id: 'hook_legendary',
        rarity: 'legendaria',
        probability: 1,
        inventoryCopies: 5,
        desc: hookShieldsDesc(5),
      },
    ],
  );
}

/**
 * The position in the list matters, because it also becomes the card's duration: 30 seconds gets
 * 1, 60 gets 2 and 90 gets 3. A new entry in the middle would therefore lengthen those after it.
 * The seconds go into the id, the text and the versus duration alike, so changing 60 to 45 would
 * also turn hook_vs_60 into hook_vs_45.
 */
const TIMED_HOOK_SHIELDS: readonly { seconds: number; rarity: CardRarity; probability: number }[] = [
  { seconds: 30, rarity: 'comun', probability: 30 },
  { seconds: 60, rarity: 'rara', probability: 15 },
  { seconds: 90, rarity: 'epica', probability: 5 },
];

/** In all other matches it works by itself, for a while. */
function createVersusHookShields(ports: CardTablePorts) {
  // These cards take effect through a counter. With the 30 and the 60 second card running together
  // it stands at 2, and the end of the first leaves 1. The visuals are brought up to date after
  // the counter has changed, both when a card starts and when it ends, so they can read the new
  // value. The permanent card gives no text of its own and keeps the shared one, while each timed
  // card replaces it with its seconds.
  return cardVariants(
    {
      ...ANTI_HOOK,
      desc: {
        en: 'Permanently blocks Hook thefts.',
        es: 'Bloquea los robos del garfio durante toda la partida.',
        'zh-CN': '永久挡下钩子的偷窃。',
      },
      modes: ports.CARD_MODE_PRESETS.VERSUS,
      excludesVersusCampaign: true,
      ...counterEffect(ports, '_cardHookShieldCount', {
        // A game without a view has none to bring up to date.
        changed: () => ports._syncEnvironmentalProtectionVisuals?.(),
      }),
    },
    [
      ...TIMED_HOOK_SHIELDS.map(({ seconds, rarity, probability }, index) => ({
        id: `hook_vs_${seconds}`,
        rarity,
        probability,
        duration: index + 1,
        versusDurationSeconds: seconds,
        desc: {
          en: `Blocks Hook thefts for ${seconds}s.`,
          es: `Bloquea los robos del garfio durante ${seconds} s.`,
          'zh-CN': `${seconds} 秒内挡下钩子的偷窃。`,
        },
      })),
      { id: 'hook_vs_permanent', rarity: 'legendaria', probability: 1, duration: 0 },
    ],
  );
}
