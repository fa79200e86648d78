/*
 * Works out which special pieces may spawn on a survival level, and how often. The configuration
 * of a level starts from the ids unlocked so far, reads one total for bombs and one for all the
 * others off two curves, and shares the second total among the others. Pieces that join on that
 * very level get their part first, and the older ones split the rest by weight. Shares are kept in
 * whole tenths of a percent, so that they add up to their total, and the sum of all percents
 * becomes the spawn chance.
 */
import type { SpecialSpawnWeight } from '../../rules/special-spawn-odds';
import type { SpecialPercents } from '../board/spawn/special-spawn-rules';
import type { SurvivalSpecialLinks } from '../board/spawn/special-spawn-runtime';
import type { SurvivalSpecialRules } from '../piece/spawn/spawn-mode-rules';

/**
 * The same on every level, on top of the two curves below.
 */
const SKULL_PERCENT = 8;

/** The special pieces in the order in which they join, and the level that brings each. */
const UNLOCK_LEVELS = {
  bomb: 2,
  sand: 3,
  brick: 4,
  ice: 5,
  mistery: 6,
  woodencrate: 7,
  joker: 8,
  metal: 9,
  hook: 10,
  anvil: 11,
  lava: 12,
  cursed_statue: 13,
  steel: 14,
  steampunk_gear: 15,
  board_flip: 15,
  black_hole: 17,
};
/**
 * Widened to string keys, so that an id of any origin can be looked up here.
 */
export const SURVIVAL_SPECIAL_UNLOCK_LEVELS: Readonly<Record<string, number>> = UNLOCK_LEVELS;
/**
 * Object.keys keeps the order in which the names are written above, so moving a line there changes
 * this order too.
 */
export const SURVIVAL_UNLOCK_ORDER: readonly string[] = Object.keys(SURVIVAL_SPECIAL_UNLOCK_LEVELS);

// From level 1 on; the last value holds for every later level.
const BOMB_PERCENT_BY_LEVEL = [0, 4, 4.5, 6, 6, 6, 7, 7, 7, 7, 7.5, 7.5, 9, 9, 10];
/**
 * The total for all pieces but skull and bomb together. It stays 0 until level 3, where the first
 * of them joins.
 */
const OTHER_PERCENT_BY_LEVEL = [0, 0, 4, 6, 7, 8, 8.5, 9, 9, 10, 9.5, 10, 10, 10, 11];

/** How the others share their part once everybody knows them. */
const MATURE_PERCENTS: Readonly<Record<Exclude<keyof typeof UNLOCK_LEVELS, 'bomb'>, number>> = {
  sand: 0.3,
  brick: 2.6,
  ice: 2.1,
  mistery: 0.4,
  woodencrate: 1.7,
  joker: 0.4,
  metal: 0.2,
  hook: 0.4,
  anvil: 0.4,
  lava: 0.4,
  cursed_statue: 0.7,
  steel: 0.2,
  steampunk_gear: 0.5,
  board_flip: 0.4,
  black_hole: 0.3,
};

/** A new piece comes often enough on its first level to be met, but the worst of them less often. */
const SPOTLIGHT_PERCENT = 2;
/**
 * An id that isn't listed here gets SPOTLIGHT_PERCENT.
 */
const SPOTLIGHT_CAPS: Readonly<SpecialPercents> = { lava: 1, steel: 0.8, board_flip: 0.8, black_hole: 0.5 };

/**
 * Removes the noise of binary fractions: 0.1 + 0.2 becomes 0.3 again.
 */
const tenths = (value: number): number => Math.round(value * 10) / 10;

/**
 * Level 0 reads the first value and level 40 the last. An empty curve gives 0.
 */
const curvePercent = (values: readonly number[], level: number): number =>
  values[Math.min(values.length, Math.max(1, level)) - 1] ?? 0;

/**
 * The skull is there from the start and has no unlock level. On level 3 the result is skull, bomb,
 * sand.
 */
function unlockedSpecialIds(level: number): string[] {
  const reached = Math.max(1, level);
  return ['skull', ...SURVIVAL_UNLOCK_ORDER.filter((id) => SURVIVAL_SPECIAL_UNLOCK_LEVELS[id]! <= reached)];
}

export function createSurvivalSpecialRules({
  spawnWeights,
  weightForId,
}: { spawnWeights: readonly SpecialSpawnWeight[] } & SurvivalSpecialLinks): SurvivalSpecialRules {
  /** Whole tenths first; what is left over goes to the largest remainders. */
  function distribute(
    ids: readonly string[],
    totalPercent: number,
    configuredWeights: Readonly<SpecialPercents> | null = null,
  ): SpecialPercents {
    // Written as "not greater than" so that NaN ends here as well.
    if (ids.length === 0 || !(totalPercent > 0)) return {};
    // A configured weight that is missing, zero or no number gives way to weightForId; a negative
    // one counts as 0.
    const weights = ids.map((id) => Math.max(0, Number(configuredWeights?.[id]) || weightForId(id)));
    const totalWeight = weights.reduce((sum, weight) => sum + weight, 0);
    // One unit is a tenth of a percent, so 4% is 40 units.
    const units = Math.round(totalPercent * 10);
    // If all weights are 0, everybody gets an equal part, which also avoids a division by zero.
    const exact = weights.map((weight) =>
      totalWeight > 0 ? (units * weight) / totalWeight : units / ids.length,
    );
    const shares = exact.map(Math.floor);
    // Rounding down leaves a few units over. Three equal weights and 10 units give 3.33 each, so 3
    // + 3 + 3 are dealt and 1 is left.
    const left = units - shares.reduce((sum, share) => sum + share, 0);
    // Largest remainder first. The sort is stable, so on a tie the earlier id wins: the example
    // above ends as 0.4, 0.3 and 0.3.
    const byRemainder = ids
      .map((_, index) => index)
      .sort((a, b) => exact[b]! - shares[b]! - (exact[a]! - shares[a]!));
    for (const index of byRemainder.slice(0, left)) shares[index]! += 1;
    // An id whose share came to nothing stays in the result with 0.
    return Object.fromEntries(ids.map((id, index) => [id, shares[index]! / 10]));
  }

  // Level 15 has 11 to share: steampunk_gear takes 2 and board_flip 0.8, and the older pieces
  // split the 8.2 that remain.
  function otherPercents(ids: readonly string[], totalPercent: number, level: number): SpecialPercents {
    const fresh = ids.filter((id) => SURVIVAL_SPECIAL_UNLOCK_LEVELS[id] === level);
    // A piece without company takes the whole total, or part of it would go to nobody: on level 3
    // sand gets 4 and not 2.
    if (fresh.length === 0 || ids.length === 1) return distribute(ids, totalPercent, MATURE_PERCENTS);
    const percents: SpecialPercents = {};
    let left = totalPercent;
    for (const id of fresh) {
      // No more than what is left, so the fresh pieces together can't pass the total.
      percents[id] = Math.min(left, SPOTLIGHT_CAPS[id] ?? SPOTLIGHT_PERCENT);
      left = tenths(left - percents[id]);
    }
    const established = ids.filter((id) => !fresh.includes(id));
    return { ...distribute(established, left, MATURE_PERCENTS), ...percents };
  }

  return {
    unlockedSpecialIds,
    distribute,
    // On level 5 the skull has 8, bombs 6 and the others 7 together, so the spawn chance is 21. On
    // level 1 only the skull's 8 remain.
    configuration(level) {
      const unlocked = unlockedSpecialIds(level);
      const bombPercent = curvePercent(BOMB_PERCENT_BY_LEVEL, level);
      const others = unlocked.filter((id) => id !== 'skull' && id !== 'bomb');
      // Before bombs have a percent, the spread of false adds no key, so the bomb is absent and
      // not listed with 0.
      const specialSpawnPercents: SpecialPercents = {
        skull: SKULL_PERCENT,
        ...(bombPercent > 0 && { bomb: bombPercent }),
        ...otherPercents(others, curvePercent(OTHER_PERCENT_BY_LEVEL, level), level),
      };
      // Of two entries with the same id the later one wins, so the ids start as forbidden and the
      // unlocked ones then turn to true.
      return {
        allowedSpecials: Object.fromEntries([
          ...spawnWeights.map(({ id }) => [id, false]),
          ...unlocked.map((id) => [id, true]),
        ]),
        specialSpawnChance: tenths(Object.values(specialSpawnPercents).reduce((sum, one) => sum + one, 0)),
        specialSpawnPercents,
      };
    },
  };
}
