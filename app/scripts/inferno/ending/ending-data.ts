/*
 * Gathers what the ending pages show into one EndingData object, reading card definitions,
 * legendary cards, worlds and play times through the functions in deps. collectEndingData takes a
 * single snapshot of the run's statistics and hands it to both the item and the card collector, so
 * their counts belong to the same moment. Ranking figures come in from the caller and may be
 * partly missing. sampleEndingData works on a finished object and replaces its numbers with random
 * ones.
 */
import { cardFamilyId } from '../../game/cards/card-families';
import type { PlainItemKind } from '../../inventory/types';
import { BOSS_CARD_ID } from '../boss-card';
import type { CampaignRunRecord } from './campaign-endgame-stats';
import type { EndingCard, EndingData, EndingItem, EndingLegend, EndingRanking } from './ending-types';
import type { InfernoVictoryDeps } from './victory-types';

/** The items that an ending lists, in its order. */
export const CAMPAIGN_ITEM_IDS = [
  'chest_gold',
  'chest_silver',
  'chest_bronze',
  'chest_jewels',
  'hourglass_gold',
  'hourglass_silver',
  'hourglass_bronze',
  'potion',
  'card_upgrade',
  'earthquake',
  'board_clear',
  'secret_goggles',
  'goldbag',
  'ice_boot',
  'hook_shield',
] as const;

/**
 * Constant because the boss is listed as captured without asking which cards are owned.
 */
const BOSS_LEGEND: EndingLegend = {
  id: BOSS_CARD_ID,
  label: 'Ziraroz',
  src: 'assets/cards/card_ziraroz.jpg',
  mysterySrc: 'assets/cards/card_ziraroz_mystery.jpg',
  captured: true,
  inferno: true,
};

/**
 * Answers one entry for each listed id; an item the run never acquired stays in the list with 0.
 */
export function collectItems(
  deps: Pick<InfernoVictoryDeps, 'blockMeta' | 'itemMeta'>,
  { items }: CampaignRunRecord,
): EndingItem[] {
  return CAMPAIGN_ITEM_IDS.map((id) => {
    const block = deps.blockMeta(id);
    // Block metadata wins; an id that blockMeta doesn't know is looked up as a plain item. A block
    // without a picture gets an empty src.
    const { label, src } = block
      ? { label: block.label, src: block.asset ?? '' }
      : deps.itemMeta(id as PlainItemKind);
    return { id, label, src, acquired: items[id]?.acquired ?? 0 };
  });
}

/** A family stands under its first card, and counts all of them. */
export function collectCards(
  deps: Pick<InfernoVictoryDeps, 'cardDefinitions' | 'cardText'>,
  { cards }: CampaignRunRecord,
): EndingCard[] {
  const families = new Map<string, EndingCard>();
  for (const card of deps.cardDefinitions) {
    // A card without a modes list is skipped too, since undefined is not true here.
    if (!card.asset || card.collectible || !card.modes?.includes('campaign')) continue;
    const id = cardFamilyId(card);
    // Only the first accepted card of a family sets label and picture; later ones just add. Two
    // cards with counts 2 and 3 give one entry with 5.
    const family = families.get(id) ?? { id, label: deps.cardText(card.label), src: card.asset, count: 0 };
    family.count += cards[card.id] ?? 0;
    // Setting a key again keeps its place in the Map, so families stay in the order of their first
    // accepted cards.
    families.set(id, family);
  }
  return [...families.values()];
}

function collectLegends(deps: InfernoVictoryDeps): EndingLegend[] {
  const owned = deps.ownedLegendaryCards();
  // The boss is taken out here because his own entry is appended last; otherwise he could be
  // listed twice.
  const creatures = deps.legendaryDefinitions().filter(({ id }) => id !== BOSS_CARD_ID);
  return [
    ...creatures.map((card) => ({
      id: card.id,
      label: deps.legendaryTrophyName(card),
      src: card.asset ?? '',
      mysterySrc: deps.legendaryMysteryAsset(card),
      captured: owned.includes(card.id),
      inferno: false,
    })),
    BOSS_LEGEND,
  ];
}

/** All that the ending pages tell of the campaign. */
export function collectEndingData(deps: InfernoVictoryDeps, ranking: Partial<EndingRanking>): EndingData {
  const stats = deps.stats.snapshot();
  // Both null and undefined fall back to the live rank. A rank of 0 doesn't, but the check below
  // turns it into null.
  const liveRank = ranking.rank ?? deps.liveRank();
  return {
    score: deps.score(),
    stats,
    items: collectItems(deps, stats),
    cards: collectCards(deps, stats),
    legends: collectLegends(deps),
    worldMaps: deps.getCampaignWorlds().map((world) => ({
      name: world.name,
      src: deps.worldUiAsset(world, 'map.png'),
    })),
    runDurationSeconds: deps.durationSeconds(),
    totalPlaySeconds: deps.totalPlaySeconds(),
    locale: deps.locale(),
    rank: liveRank !== null && Number.isFinite(liveRank) && liveRank > 0 ? liveRank : null,
    completionPercent: ranking.completionPercent ?? null,
  };
}

/**
 * Both ends are included: for 1 and 14, a random 0.99 gives 1 + floor(13.86) = 14.
 */
const randomFrom = (least: number, most: number): number =>
  least + Math.floor(Math.random() * (most - least + 1));

/** Numbers as a long run would bring them, to look at the pages without one. */
export function sampleEndingData(data: EndingData): EndingData {
  const { stats } = data;
  // The spreads copy each level that changes, so the data passed in stays as it was. Legends, maps
  // and locale are carried over.
  return {
    ...data,
    score: randomFrom(800_000, 2_400_000),
    stats: {
      ...stats,
      xpEarned: randomFrom(25_000, 80_000),
      links: {
        ...stats.links,
        pairs: randomFrom(800, 1600),
        triples: randomFrom(300, 700),
        quadruples: randomFrom(90, 250),
        combos: randomFrom(70, 190),
      },
    },
    items: data.items.map((item) => ({ ...item, acquired: randomFrom(1, 14) })),
    cards: data.cards.map((card) => ({ ...card, count: randomFrom(0, 7) })),
    rank: randomFrom(1, 250),
    completionPercent: randomFrom(12, 32),
    runDurationSeconds: randomFrom(7200, 36_000),
    totalPlaySeconds: randomFrom(80_000, 900_000),
  };
}
