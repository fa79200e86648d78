import type { RandomSource } from '../../rules/seeded-random';
import type { ContainerEconomy } from '../blocks/hidden-reward/rolls';
import type { BoardCell } from '../board/types';

/** What the run remembers of its own generosity. */
export interface SurvivalEconomyCounters {
  /** Containers in a row that hid nothing. */
  emptyContainers: number;
  /** Containers in a row without an hourglass. */
  containersWithoutClock: number;
  /** Containers until another may hide an earthquake. */
  earthquakeCooldown: number;
  /** Card offers in a row without a time card. */
  offersWithoutTime: number;
  /** Seconds that this turn has earned. */
  skillSeconds: number;
}

/** Keeps time and rewards coming: for good play, and for those whom luck has forgotten. */
export interface SurvivalEconomySession extends ContainerEconomy {
  reset(): void;
  containerGuarantee(): 'clock' | 'object' | '';
  /** Whether the next card offer keeps a place for a time card. */
  reserveTimeOffer(timeLeftMs: number, random: RandomSource): boolean;
  recordOffer(hasTime: boolean): void;
  beginTurn(): void;
  /** Both answer the seconds granted. */
  awardMatch(size: number): number;
  awardObstacle(cell: BoardCell): number;
  snapshot(): SurvivalEconomyCounters;
  restore(saved: Partial<SurvivalEconomyCounters> | null | undefined): void;
}

/** The most that each counter reaches: what it must reach for help to come, or to be due again. */
const LIMITS: Readonly<SurvivalEconomyCounters> = {
  emptyContainers: 3,
  containersWithoutClock: 6,
  earthquakeCooldown: 12,
  offersWithoutTime: 2,
  skillSeconds: 8,
};
const COUNTERS = Object.keys(LIMITS) as (keyof SurvivalEconomyCounters)[];
const OBSTACLE_SECONDS = 2;

function linkSeconds(size: number): number {
  if (size >= 5) return 5;
  if (size >= 4) return 3;
  return size >= 3 ? 1 : 0;
}

/** How likely a card offer keeps a place for a time card. */
export function timeOfferChance(timeLeftMs: number): number {
  if (timeLeftMs < 120000) return 1;
  return timeLeftMs <= 240000 ? 0.6 : 0.4;
}

export function createSurvivalEconomySession({
  addTime,
}: {
  addTime(seconds: number): void;
}): SurvivalEconomySession {
  const state: SurvivalEconomyCounters = {
    emptyContainers: 0,
    containersWithoutClock: 0,
    earthquakeCooldown: 0,
    offersWithoutTime: 0,
    skillSeconds: 0,
  };

  const countUp = (counter: keyof SurvivalEconomyCounters): void => {
    state[counter] = Math.min(LIMITS[counter], state[counter] + 1);
  };
  const isAtLimit = (counter: keyof SurvivalEconomyCounters): boolean => state[counter] >= LIMITS[counter];

  function grant(requested: number): number {
    const seconds = Math.min(requested, LIMITS.skillSeconds - state.skillSeconds);
    if (seconds <= 0) return 0;
    state.skillSeconds += seconds;
    addTime(seconds);
    return seconds;
  }

  function restore(saved: Partial<SurvivalEconomyCounters> | null | undefined): void {
    for (const counter of COUNTERS) {
      const count = Math.floor(Number(saved?.[counter])) || 0;
      state[counter] = Math.min(LIMITS[counter], Math.max(0, count));
    }
  }

  return {
    reset: () => restore(null),
    containerGuarantee() {
      if (isAtLimit('containersWithoutClock')) return 'clock';
      return isAtLimit('emptyContainers') ? 'object' : '';
    },
    canGenerateEarthquake: () => state.earthquakeCooldown === 0,
    recordContainer({ hasObject, clock, earthquake }) {
      if (hasObject) state.emptyContainers = 0;
      else countUp('emptyContainers');
      if (clock) state.containersWithoutClock = 0;
      else countUp('containersWithoutClock');
      state.earthquakeCooldown = earthquake
        ? LIMITS.earthquakeCooldown
        : Math.max(0, state.earthquakeCooldown - 1);
    },
    reserveTimeOffer: (timeLeftMs, random) =>
      isAtLimit('offersWithoutTime') || random() < timeOfferChance(timeLeftMs),
    recordOffer(hasTime) {
      if (hasTime) state.offersWithoutTime = 0;
      else countUp('offersWithoutTime');
    },
    beginTurn() {
      state.skillSeconds = 0;
    },
    awardMatch: (size) => grant(linkSeconds(size)),
    awardObstacle(cell) {
      if (cell._survivalTimeClaimed || cell._survivalNoSkillReward) return 0;
      cell._survivalTimeClaimed = true;
      return grant(OBSTACLE_SECONDS);
    },
    snapshot: () => ({ ...state }),
    restore,
  };
}
