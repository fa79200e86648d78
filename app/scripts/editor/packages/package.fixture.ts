/*
 * Builds packages that the parser accepts as they stand. Fields passed in replace the defaults, so
 * a test names only what it is about, and the specials helper keeps its two tables in step.
 */
import { SPECIAL_SPAWN_WEIGHTS } from '../../rules/special-spawn-odds';

/**
 * Keeps one decimal within 0 to 100: 33.34 gives 33.3 and 100.1 gives 100.
 */
export const roundSpecialSpawnPercent = (value: number) =>
  Math.min(100, Math.max(0, Math.round(value * 10) / 10));

/** The named specials are allowed, with these percentages. */
export const specials = (percents: Record<string, unknown> = {}, specialSpawnChance: unknown = 0) => {
  const each = (value: (id: string) => unknown) =>
    Object.fromEntries(SPECIAL_SPAWN_WEIGHTS.map(({ id }) => [id, value(id)]));
  return {
    allowedSpecials: each((id) => id in percents),
    specialSpawnPercents: { ...each(() => 0), ...percents },
    specialSpawnChance,
  };
};

export const packageLevel = (fields: object = {}) => ({
  id: 'L',
  cols: 8,
  fallMs: 300,
  timeMs: 0,
  maxTypes: 5,
  missions: [{ kind: 'any', count: 3 }],
  ...specials(),
  ...fields,
});

export const worldPackage = (fields: object = {}) => ({
  schema: 'quorravel-world-package-v1',
  levels: [packageLevel()],
  ...fields,
});
