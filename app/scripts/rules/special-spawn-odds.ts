/** A special piece and how often it falls, compared with the others. */
export interface SpecialSpawnWeight {
  readonly id: string;
  readonly weight: number;
}

interface SpecialOdds extends SpecialSpawnWeight {
  /** What the editor gives the special when a designer switches it on. */
  readonly editorPercent: number;
}

/** Each special that may fall. The order is the order of every list made from it. */
const SPECIAL_ODDS: readonly SpecialOdds[] = [
  { id: 'skull', weight: 25, editorPercent: 6 },
  { id: 'bomb', weight: 25, editorPercent: 4 },
  { id: 'hook', weight: 15, editorPercent: 1 },
  { id: 'portal', weight: 10, editorPercent: 1 },
  { id: 'ice', weight: 10, editorPercent: 5 },
  { id: 'sand', weight: 5, editorPercent: 2 },
  { id: 'metal', weight: 5, editorPercent: 1.5 },
  { id: 'anvil', weight: 5, editorPercent: 3 },
  { id: 'mistery', weight: 5, editorPercent: 2 },
  { id: 'joker', weight: 5, editorPercent: 1 },
  { id: 'brick', weight: 8, editorPercent: 1 },
  { id: 'brick_damaged', weight: 4, editorPercent: 1 },
  { id: 'board_flip', weight: 5, editorPercent: 2 },
  { id: 'steel', weight: 4, editorPercent: 0.5 },
  { id: 'lava', weight: 4, editorPercent: 3 },
  { id: 'woodencrate', weight: 8, editorPercent: 5 },
  { id: 'cursed_statue', weight: 4, editorPercent: 2 },
  { id: 'steampunk_gear', weight: 4, editorPercent: 2 },
  { id: 'black_hole', weight: 4, editorPercent: 2 },
];

export const SPECIAL_SPAWN_WEIGHTS: readonly SpecialSpawnWeight[] = SPECIAL_ODDS.map(({ id, weight }) => ({
  id,
  weight,
}));

export const EDITOR_SPECIAL_INITIAL_PERCENT: Readonly<Record<string, number>> = Object.fromEntries(
  SPECIAL_ODDS.map(({ id, editorPercent }) => [id, editorPercent]),
);

/** Active in the editor until the designer says otherwise. */
export const EDITOR_ACTIVE_SPECIALS: readonly string[] = ['skull', 'bomb'];

interface LevelSpecials {
  allowedSpecials?: Record<string, boolean> | null;
  specialSpawnPercents?: Record<string, number> | null;
  specialSpawnChance?: number | null;
}

/** The specials that the editor shows for a level without its own, which would fall by the rules of its place. */
export function untouchedSpecials(level: LevelSpecials) {
  if ((level.allowedSpecials ?? level.specialSpawnPercents ?? level.specialSpawnChance) != null) return {};
  const percents = EDITOR_ACTIVE_SPECIALS.map((id) => [id, EDITOR_SPECIAL_INITIAL_PERCENT[id]]);
  return {
    allowedSpecials: Object.fromEntries(EDITOR_ACTIVE_SPECIALS.map((id) => [id, true])),
    specialSpawnPercents: Object.fromEntries(percents),
  };
}

/** Never fall as pieces, whatever a level says. */
export const NON_DROPPABLE_SPECIAL_IDS: ReadonlySet<string> = new Set([
  'ice_boot',
  'potion',
  'earthquake',
  'goldbag',
  'chest_bronze',
  'chest_silver',
  'chest_gold',
  'chest_jewels',
  'hourglass',
  'hourglass_bronze',
  'hourglass_silver',
  'hourglass_gold',
  'board_clear',
  'card_upgrade',
]);

export const DEATHMATCH_SPECIAL_SPAWN_WEIGHTS = SPECIAL_SPAWN_WEIGHTS.filter(
  ({ id }) => id !== 'hook' && !NON_DROPPABLE_SPECIAL_IDS.has(id),
);

/** One more with every minute, in the Inferno too. Hook, board flip and black hole never come. */
export const DEATHMATCH_SPECIAL_UNLOCK_ORDER: readonly string[] = [
  'skull',
  'bomb',
  'ice',
  'sand',
  'mistery',
  'joker',
  'portal',
  'metal',
  'anvil',
  'woodencrate',
  'brick',
  'brick_damaged',
  'cursed_statue',
  'steampunk_gear',
  'steel',
  'lava',
];

/**
 * Deals tenths of a percent by weight, and answers each id's percentage. What is left after rounding down goes to
 * the largest remainders; the order of the weights breaks ties.
 */
export function dealTenths(weights: readonly SpecialSpawnWeight[], tenths: number): Record<string, number> {
  const totalWeight = weights.reduce((sum, { weight }) => sum + weight, 0);
  // Remainders aren't divided, so that equal ones are equal.
  const shares = weights.map(({ id, weight }) => {
    const weighted = tenths * weight;
    return { id, units: Math.floor(weighted / totalWeight), remainder: weighted % totalWeight };
  });
  const leftOver = shares.reduce((left, { units }) => left - units, tenths);
  const byRemainder = shares.toSorted((one, other) => other.remainder - one.remainder);
  for (const share of byRemainder.slice(0, leftOver)) share.units++;
  return Object.fromEntries(shares.map(({ id, units }) => [id, units / 10]));
}
