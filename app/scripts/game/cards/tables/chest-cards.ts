/*
 * Builds the chest cards, four kinds that differ in points, name and picture. Each kind is
 * expanded into its cards by duration, which alone decides the text, the modes and whether the
 * reward is paid once. All cards of a kind share one level start effect that pays the kind's
 * points through the score port.
 */
import type { CardTable, CardTablePorts } from '../card-table-ports';
import type { CardDefinition, LocalizedText } from '../types';
import { cardVariants } from './card-variants';

interface Chest {
  /**
   * Both the sum paid and the number written in the texts, so the two cannot drift apart.
   */
  points: number;
  label: LocalizedText;
  asset: string;
}

/** The descriptions of a chest that pays once, at several level starts, and at every one. */
function chestDescs(points: number) {
  // The locale is fixed so that the text does not depend on the player's system: 2500 gives
  // "2,500".
  const en = points.toLocaleString('en-US');
  // Replaces the first comma only, which is enough below a million: "25,000" becomes "25.000".
  const es = en.replace(',', '.');
  return {
    once: {
      desc: {
        en: `Adds ${en} points to your score.`,
        es: `Suma ${es} puntos a tu puntuación.`,
        'zh-CN': `获得 ${en} 分。`,
      },
      deathmatchDesc: {
        en: `Adds ${en} points and deals ${en} damage to the opponent.`,
        es: `Suma ${es} puntos e inflige ${es} de daño al rival.`,
        'zh-CN': `获得 ${en} 分，并对对手造成 ${en} 点伤害。`,
      },
    },
    perLevel: {
      en: `Adds ${en} points per level for {duration}.`,
      es: `Suma ${es} puntos por nivel durante {duration}.`,
      'zh-CN': `{duration}内每关获得 ${en} 分。`,
    },
    always: {
      en: `Permanently adds ${en} points to your score at the start of every level.`,
      es: `Suma ${es} puntos a tu puntuación al empezar cada nivel, durante toda la partida.`,
      'zh-CN': `每关开始时都会获得 ${en} 分，永久有效。`,
    },
  };
}

function chestCards(
  ports: CardTablePorts,
  { points, label, asset }: Chest,
  variants: readonly (Pick<CardDefinition, 'id' | 'rarity' | 'probability'> & { duration: number })[],
): CardDefinition[] {
  const { ALL, CAMPAIGN, CAMPAIGN_DUEL } = ports.CARD_MODE_PRESETS;
  const { once, perLevel, always } = chestDescs(points);
  // A duration of 1 is a single payment, 0 is permanent, and any other number is a count of
  // levels. So chest_silver_3 says "per level", chest_silver_perm "Permanently", and
  // chest_silver_1 names just the sum.
  const termsOf = (levels: number): Partial<CardDefinition> => {
    if (levels === 1) return { ...once, modes: ALL, oneShotReward: true };
    // The boss encounter has no further levels: there, every chest pays once.
    const infernoDesc = once.desc;
    // A permanent chest is left out of the duel modes, which the chests of several levels do have.
    return levels === 0
      ? { desc: always, infernoDesc, modes: CAMPAIGN }
      : { desc: perLevel, infernoDesc, modes: CAMPAIGN_DUEL };
  };
  // Later spreads win: the terms replace the shared description, so a variant's own desc or modes
  // would be lost here as well.
  return cardVariants(
    {
      label,
      desc: perLevel,
      asset,
      // Pays the full sum each time it runs and keeps no count; how often that happens rests with
      // whoever runs the card's levels.
      levelStartEffect() {
        ports._applyTreasureChestScore(points);
      },
    },
    variants.map((variant) => ({ ...variant, ...termsOf(variant.duration) })),
  );
}

/** Points, at once or at the start of levels. */
export const createChestCards: CardTable = (ports) => [
  ...chestCards(
    ports,
    {
      points: 2500,
      label: { en: 'Bronze Chest', es: 'Cofre de bronce', 'zh-CN': '青铜宝箱' },
      asset: 'assets/cards/chest_bronze.jpg',
    },
    [
      { id: 'chest_bronze_1', rarity: 'comun', probability: 30, duration: 1 },
      { id: 'chest_bronze_2', rarity: 'rara', probability: 20, duration: 3 },
      { id: 'chest_bronze_3', rarity: 'epica', probability: 10, duration: 5 },
      { id: 'chest_bronze_perm', rarity: 'legendaria', probability: 2, duration: 0 },
    ],
  ),
  ...chestCards(
    ports,
    {
      points: 5000,
      label: { en: 'Silver Chest', es: 'Cofre de plata', 'zh-CN': '白银宝箱' },
      asset: 'assets/cards/chest_silver.jpg',
    },
    [
      { id: 'chest_silver_1', rarity: 'comun', probability: 20, duration: 1 },
      { id: 'chest_silver_3', rarity: 'rara', probability: 10, duration: 3 },
      { id: 'chest_silver_legendary', rarity: 'epica', probability: 5, duration: 5 },
      { id: 'chest_silver_perm', rarity: 'legendaria', probability: 1, duration: 0 },
    ],
  ),
  ...chestCards(
    ports,
    {
      points: 10000,
      label: { en: 'Gold Chest', es: 'Cofre de oro', 'zh-CN': '黄金宝箱' },
      asset: 'assets/cards/chest_gold.jpg',
    },
    [
      { id: 'chest_gold_1', rarity: 'rara', probability: 10, duration: 1 },
      { id: 'chest_gold_2', rarity: 'epica', probability: 5, duration: 3 },
      { id: 'chest_gold_5', rarity: 'legendaria', probability: 1, duration: 5 },
    ],
  ),
  ...chestCards(
    ports,
    {
      points: 25000,
      label: { en: 'Jewel Chest', es: 'Cofre de joyas', 'zh-CN': '珠宝宝箱' },
      asset: 'assets/cards/chest_jewels.jpg',
    },
    [{ id: 'chest_jewels_1', rarity: 'legendaria', probability: 1, duration: 1 }],
  ),
];
