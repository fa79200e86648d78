/*
 * Adds up linked cells over a run and turns each full pointsPerLevel of them into a level, calling
 * onLevel for every step. The economy session is carried along, so that reset, snapshot and
 * restore treat both as one state.
 */
import type { SurvivalEconomyCounters, SurvivalEconomySession } from './survival-economy';

export interface SurvivalProgressSnapshot {
  level: number;
  matchPoints: number;
  economy: Partial<SurvivalEconomyCounters>;
}

export interface SurvivalProgressDeps {
  pointsPerLevel: number;
  economy: SurvivalEconomySession;
  /** For every level reached, in order. */
  onLevel(level: number): void;
}

/** How far a survival run has come. */
export interface SurvivalProgressSession {
  readonly level: number;
  readonly matchPoints: number;
  readonly economy: SurvivalEconomySession;
  /** Counts the cells of a link. True when they raise the level. */
  addMatch(size: number): boolean;
  advanceLevel(): boolean;
  reset(): void;
  snapshot(): SurvivalProgressSnapshot;
  /** Puts no level into force: the restored game brings its own. */
  restore(saved: Partial<SurvivalProgressSnapshot> | null | undefined): void;
}

const SMALLEST_LINK = 2;

const wholeNumber = (value: unknown): number => Math.floor(Number(value)) || 0;

export function createSurvivalProgressSession(deps: SurvivalProgressDeps): SurvivalProgressSession {
  const { pointsPerLevel, economy } = deps;
  let level = 1;
  let matchPoints = 0;

  function addMatch(size: number): boolean {
    const points = wholeNumber(size);
    if (points < SMALLEST_LINK) return false;
    matchPoints += points;
    const target = Math.floor(matchPoints / pointsPerLevel) + 1;
    if (level >= target) return false;
    while (level < target) {
      // Raised before the call, because the listener reads the level back from this session. At 25
      // points per level, 24 + 31 = 55 points give a target of 3, so onLevel gets 2 and then 3.
      level += 1;
      deps.onLevel(level);
    }
    return true;
  }

  return {
    get level() {
      return level;
    },
    get matchPoints() {
      return matchPoints;
    },
    economy,
    addMatch,
    advanceLevel: () => addMatch(pointsPerLevel),
    reset() {
      level = 1;
      matchPoints = 0;
      economy.reset();
    },
    snapshot: () => ({ level, matchPoints, economy: economy.snapshot() }),
    restore(saved) {
      economy.restore(saved?.economy);
      level = Math.max(1, wholeNumber(saved?.level));
      // Without this floor the next level would come too late: level 5 saved with 3 points comes
      // back with 4 * 25 = 100.
      matchPoints = Math.max((level - 1) * pointsPerLevel, wholeNumber(saved?.matchPoints));
    },
  };
}
