type Weights = ReadonlyMap<string, number>;

/** How much a cell of the starting board is in the way. What isn't listed weighs nothing. */
export const INITIAL_OBSTACLE_WEIGHT: Weights = new Map([
  ['brick', 0.62],
  ['brick_damaged', 0.42],
  ['steel', 1.22],
  ['lava', 1.08],
  ['woodencrate', 0.76],
  ['cursed_statue', 1.3],
  ['steampunk_gear', 1.02],
  ['ice', 0.72],
  ['sand', 0.4],
  ['metal', 0.52],
  ['anvil', 0.82],
  ['skull', 0.24],
  ['portal', 0.12],
]);

/** The same for a piece that falls. */
export const FALLING_OBSTACLE_WEIGHT: Weights = new Map([
  ['brick', 1],
  ['brick_damaged', 0.76],
  ['steel', 1.32],
  ['lava', 1.18],
  ['woodencrate', 0.92],
  ['cursed_statue', 1.38],
  ['steampunk_gear', 1.1],
  ['ice', 0.78],
  ['sand', 0.5],
  ['metal', 0.62],
  ['anvil', 0.9],
]);
