/*
 * Works out from the elapsed time which special pieces may fall and how often, how many standard
 * types are in play and how fast pieces drop. The configuration method turns seconds into
 * completed steps and derives the rest from them. Nothing is stored between calls, so time may
 * leap and the answer still fits the moment asked for.
 */
import type { SpecialPercents } from '../board/spawn/special-spawn-rules';
import type { DeathmatchProgressionLinks } from '../board/spawn/special-spawn-runtime';
import type { DeathmatchProgression, DeathmatchProgressionTables } from '../piece/spawn/spawn-mode-rules';

const SKULL_SHARE = 0.4;
const BOMB_SHARE = 0.2;

/** What falls in a deathmatch, and how fast, as the minutes pass. */
export function createDeathmatchProgression(
  deps: DeathmatchProgressionTables & DeathmatchProgressionLinks,
): DeathmatchProgression {
  const { spawnWeights, unlockOrder } = deps;
  const weights = Object.fromEntries(spawnWeights.map(({ id, weight }) => [id, weight]));

  // Full intervals so far: at 60 s each, 59 s gives 0 and 60 s gives 1. Negative or NaN time
  // counts as 0.
  const completedMinutes = (elapsedSeconds: number): number =>
    Math.max(0, Math.floor(elapsedSeconds / deps.progressionIntervalSeconds) || 0);

  const unlockedSpecialIds = (elapsedSeconds: number): string[] =>
    unlockOrder.slice(0, deps.initialSpecialTypes + completedMinutes(elapsedSeconds));

  /** Skulls and bombs have fixed shares of the whole; the others divide the rest by their weights. */
  function specialSpawnPercents(totalChance: unknown, unlockedIds: readonly string[]): SpecialPercents {
    // Counts in tenths of a percent, so the fixed shares come out with one decimal: a chance of 20
    // is 200 units, of which the skull takes 80 and the bomb 40, leaving 8% to the others. A
    // locked skull or bomb leaves its share to them too.
    const units = Math.round(deps.clampSpawnChance(totalChance) * 10);
    const unlocked = new Set(unlockedIds);
    const skull = unlocked.has('skull') ? Math.round(units * SKULL_SHARE) : 0;
    const bomb = unlocked.has('bomb') ? Math.round(units * BOMB_SHARE) : 0;
    const others = spawnWeights
      .map(({ id }) => id)
      .filter((id) => id !== 'skull' && id !== 'bomb' && unlocked.has(id));
    const percents: SpecialPercents = {
      skull: skull / 10,
      bomb: bomb / 10,
      ...deps.distributeSpecialPercents(others, (units - skull - bomb) / 10, weights),
    };
    return Object.fromEntries(Object.entries(percents).filter(([, percent]) => percent > 0));
  }

  return {
    unlockedSpecialIds,
    specialSpawnPercents,
    configuration({ elapsedSeconds, specialChance, blockTypes, initialSpeedPercent, maxSpeedPercent }) {
      const minutes = completedMinutes(elapsedSeconds);
      const unlocked = unlockedSpecialIds(elapsedSeconds);
      // The ramp ends at maxSpeedMinutes: with 10 of them, one step on the way from 30 to 90 gives
      // 36, and from the tenth step on it stays at 90.
      const speedShare = Math.min(deps.maxSpeedMinutes, minutes) / deps.maxSpeedMinutes;
      return {
        completedMinutes: minutes,
        maxTypes: Math.min(blockTypes, deps.initialStandardTypes + minutes),
        allowedSpecials: Object.fromEntries(spawnWeights.map(({ id }) => [id, unlocked.includes(id)])),
        specialSpawnPercents: specialSpawnPercents(specialChance, unlocked),
        speedPercent: initialSpeedPercent + (maxSpeedPercent - initialSpeedPercent) * speedShare,
      };
    },
  };
}
