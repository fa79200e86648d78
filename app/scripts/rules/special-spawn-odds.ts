/** A special piece and how often it falls, compared with the others. */
export interface SpecialSpawnWeight {
  readonly id: string;
  readonly weight: number;
}

/** The order is the order of every list made from it. */
export const SPECIAL_SPAWN_WEIGHTS: readonly SpecialSpawnWeight[] = [
  { id: 'skull', weight: 25 },
  { id: 'bomb', weight: 25 },
  { id: 'hook', weight: 15 },
  { id: 'portal', weight: 10 },
  { id: 'ice', weight: 10 },
  { id: 'sand', weight: 5 },
  { id: 'metal', weight: 5 },
  { id: 'anvil', weight: 5 },
  { id: 'mistery', weight: 5 },
  { id: 'joker', weight: 5 },
  { id: 'brick', weight: 8 },
  { id: 'brick_damaged', weight: 4 },
  { id: 'board_flip', weight: 5 },
  { id: 'steel', weight: 4 },
  { id: 'lava', weight: 4 },
  { id: 'woodencrate', weight: 8 },
  { id: 'cursed_statue', weight: 4 },
  { id: 'steampunk_gear', weight: 4 },
  { id: 'black_hole', weight: 4 },
];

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

/** One more with every minute, in the Inferno too. A black hole would end the fight, so it never comes. */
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

/** What the editor gives a special when a designer switches it on. */
export const EDITOR_SPECIAL_INITIAL_PERCENT: Readonly<Record<string, number>> = {
  skull: 6,
  bomb: 4,
  hook: 1,
  portal: 1,
  ice: 5,
  board_flip: 2,
  sand: 2,
  metal: 1.5,
  anvil: 3,
  mistery: 2,
  joker: 1,
  brick: 1,
  brick_damaged: 1,
  steel: 0.5,
  lava: 3,
  woodencrate: 5,
  cursed_statue: 2,
  steampunk_gear: 2,
  black_hole: 2,
};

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
