/*
 * Holds what attacks are doing to the player at the moment and wears it down as time or turns
 * pass. `applyTimed` and `applySurvivalTimed` begin an effect, the two tick methods shorten it and
 * report what has just ended, and the resets clear it. All of them change one shared object, whose
 * fields are also open to direct reading and writing. Each reset raises the counter of its kind,
 * which is how `applyTimed` recognises an attack raised before the reset and refuses it. Faster
 * falls and time rushes add up hit by hit, whereas reversed controls and covered pieces keep only
 * the longest time.
 */
import type { AttackBonuses, AttackFeedback } from '../effect-ticker';
import { ATTACK_DURATIONS } from './attack-packets';
import type { MessState } from './board-mess';
import type { WallRiseState } from './wall-rise';
import type { ZoneChangeState } from './zone-columns';

/** Attacks that last for a while instead of acting once. */
export type TimedAttackKind = 'fall_speed' | 'reverse' | 'time_speed' | 'hide_next';
/** Attacks that only count on the level on which they arrived, or in a match for as long as they last. */
export type LevelBoundAttackKind = TimedAttackKind | 'shrink_zone' | 'mess';

export interface TimedAttackOptions extends Partial<AttackBonuses> {
  /** Whether the run knows such attacks. */
  active: boolean;
}

type GenerationField =
  | 'fallSpeedLevelGeneration'
  | 'reverseLevelGeneration'
  | 'timeSpeedLevelGeneration'
  | 'hideNextLevelGeneration'
  | 'shrinkZoneLevelGeneration'
  | 'messLevelGeneration';

/** The counter of each kind: an attack that was raised under an older count is void. */
export const LEVEL_GENERATION_FIELDS: Readonly<Record<LevelBoundAttackKind, GenerationField>> = {
  fall_speed: 'fallSpeedLevelGeneration',
  reverse: 'reverseLevelGeneration',
  time_speed: 'timeSpeedLevelGeneration',
  hide_next: 'hideNextLevelGeneration',
  shrink_zone: 'shrinkZoneLevelGeneration',
  mess: 'messLevelGeneration',
};

/** What rivals, hazards and the boss are doing to the player now. Fields are read and written in place. */
export interface VersusAttackRuntimeState extends Record<GenerationField, number> {
  /**
   * Starts as null, like the two below; no method of this state changes them, not even `release`.
   */
  wallRise: WallRiseState | null;
  shrinkZone: ZoneChangeState | null;
  mess: MessState | null;
  /** Share by which the piece falls faster. */
  fallSpeedAttackBonus: number;
  /** Seconds left of each hit. */
  readonly timedFallSpeed: number[];
  /**
   * One timer for survival, apart from the list of hits above: a new effect replaces the time left
   * instead of adding an entry.
   */
  survivalFallSpeedSeconds: number;
  survivalFallSpeedBonus: number;
  /** Left and right are swapped. */
  reverseControlsActive: boolean;
  reverseSecondsRemaining: number;
  /** Share by which the level clock runs faster. */
  timeSpeedAttackBonus: number;
  readonly timedTimeSpeed: number[];
  /** The coming pieces are covered. */
  hideNextActive: boolean;
  hideNextSecondsRemaining: number;
  /** Survival counts pieces, not seconds. */
  hideNextTurnsRemaining: number;

  /** False when the run, the duration or the generation doesn't fit. */
  applyTimed(
    kind: TimedAttackKind,
    generation: number,
    seconds: number,
    options: TimedAttackOptions,
  ): boolean;
  applySurvivalTimed(kind: 'fall_speed' | 'reverse', seconds: number, bonus?: number): void;
  tickSeconds(deltaSeconds: number, bonuses: AttackBonuses): AttackFeedback;
  tickDeathmatchTurns(): AttackFeedback & { changed: boolean };
  resetFallSpeed(): void;
  /** True when the controls were reversed. */
  resetReverse(): boolean;
  resetTimeSpeed(): void;
  /** True when the coming pieces were covered. */
  resetHideNext(): boolean;
  /** Ends every timed attack and voids all that wait. */
  release(): void;
}

/**
 * Frozen because ticks in which nothing ends share this one object.
 */
const NOTHING_ENDED: AttackFeedback = Object.freeze({
  resetHorizontalInput: false,
  refreshNextDisplay: false,
});

/**
 * Missing, non-numeric and negative values all become 0.
 */
const atLeastZero = (value: unknown): number => Math.max(0, Number(value) || 0);

/** Takes the time off every entry and drops those that are over, in place. */
function countDown(secondsLeft: number[], seconds: number): void {
  // `kept` never runs ahead of the entry being read, so no entry is overwritten before its turn.
  // Taking 10 seconds off [30, 5, 60] writes 20 and 50 to the first two places, and the cut to
  // length 2 removes the rest.
  let kept = 0;
  for (const left of secondsLeft) {
    if (left - seconds > 0) secondsLeft[kept++] = left - seconds;
  }
  secondsLeft.length = kept;
}

export function createVersusAttackRuntimeState(): VersusAttackRuntimeState {
  // The methods work on `state` rather than `this`, so they also work when passed around on their
  // own.
  const state: VersusAttackRuntimeState = {
    wallRise: null,
    shrinkZone: null,
    mess: null,
    fallSpeedAttackBonus: 0,
    timedFallSpeed: [],
    survivalFallSpeedSeconds: 0,
    survivalFallSpeedBonus: 0,
    reverseControlsActive: false,
    reverseSecondsRemaining: 0,
    timeSpeedAttackBonus: 0,
    timedTimeSpeed: [],
    hideNextActive: false,
    hideNextSecondsRemaining: 0,
    hideNextTurnsRemaining: 0,
    fallSpeedLevelGeneration: 0,
    reverseLevelGeneration: 0,
    timeSpeedLevelGeneration: 0,
    hideNextLevelGeneration: 0,
    shrinkZoneLevelGeneration: 0,
    messLevelGeneration: 0,

    applyTimed(kind, generation, seconds, { active, fallBonus = 0, timeBonus = 0 }) {
      // Only the lengths listed for the kind count: `reverse` accepts 30, 60 and 90 seconds, and
      // 45 is refused.
      if (!active || !ATTACK_DURATIONS[kind]?.includes(Number(seconds))) return false;
      // If a reset has raised the count from 2 to 3, an attack raised under 2 ends here without
      // changing anything.
      if (Number(generation) !== state[LEVEL_GENERATION_FIELDS[kind]]) return false;
      switch (kind) {
        case 'fall_speed':
          state.timedFallSpeed.push(seconds);
          // Worked out from the number of hits, so that it falls again as entries run out: two
          // hits at a share of 0.5 give 1.
          state.fallSpeedAttackBonus = state.timedFallSpeed.length * fallBonus;
          break;
        case 'reverse':
          state.reverseControlsActive = true;
          // A shorter hit can't cut the time: with 60 seconds left, one of 30 leaves 60, but with
          // 20 left it gives 30.
          state.reverseSecondsRemaining = Math.max(state.reverseSecondsRemaining, seconds);
          break;
        case 'time_speed':
          state.timedTimeSpeed.push(seconds);
          state.timeSpeedAttackBonus = state.timedTimeSpeed.length * timeBonus;
          break;
        case 'hide_next':
          state.hideNextActive = true;
          state.hideNextSecondsRemaining = Math.max(state.hideNextSecondsRemaining, seconds);
          break;
        default:
          // Fails to compile when a timed kind is added without a case of its own.
          kind satisfies never;
      }
      return true;
    },

    // Checks neither generation nor listed length, and sets the time outright, so a new effect can
    // also shorten the one that runs.
    applySurvivalTimed(kind, seconds, bonus = 0) {
      if (kind === 'fall_speed') {
        state.survivalFallSpeedSeconds = atLeastZero(seconds);
        state.survivalFallSpeedBonus = atLeastZero(bonus);
        state.fallSpeedAttackBonus = state.survivalFallSpeedBonus;
      } else if (kind === 'reverse') {
        state.reverseControlsActive = true;
        state.reverseSecondsRemaining = atLeastZero(seconds);
      }
    },

    tickSeconds(deltaSeconds, { fallBonus, timeBonus }) {
      const seconds = atLeastZero(deltaSeconds);
      if (seconds === 0) return NOTHING_ENDED;
      countDown(state.timedFallSpeed, seconds);
      state.survivalFallSpeedSeconds = Math.max(0, state.survivalFallSpeedSeconds - seconds);
      if (state.survivalFallSpeedSeconds === 0) state.survivalFallSpeedBonus = 0;
      // Has to follow both countdowns, so that hits that have just ended no longer count. Two hits
      // left at 0.5 and a survival bonus of 0.25 give 1.25.
      state.fallSpeedAttackBonus = state.timedFallSpeed.length * fallBonus + state.survivalFallSpeedBonus;
      countDown(state.timedTimeSpeed, seconds);
      state.timeSpeedAttackBonus = state.timedTimeSpeed.length * timeBonus;

      let resetHorizontalInput = false;
      // The check for time left makes the end reported once, in the tick that reaches 0; later
      // ticks skip the block.
      if (state.reverseSecondsRemaining > 0) {
        state.reverseSecondsRemaining = Math.max(0, state.reverseSecondsRemaining - seconds);
        resetHorizontalInput = state.reverseSecondsRemaining === 0;
        if (resetHorizontalInput) state.reverseControlsActive = false;
      }
      let refreshNextDisplay = false;
      // A cover that is counted in pieces has no seconds left, so it isn't lifted here.
      if (state.hideNextSecondsRemaining > 0) {
        state.hideNextSecondsRemaining = Math.max(0, state.hideNextSecondsRemaining - seconds);
        refreshNextDisplay = state.hideNextSecondsRemaining === 0;
        if (refreshNextDisplay) state.hideNextActive = false;
      }
      return resetHorizontalInput || refreshNextDisplay
        ? { resetHorizontalInput, refreshNextDisplay }
        : NOTHING_ENDED;
    },

    tickDeathmatchTurns() {
      if (state.hideNextTurnsRemaining <= 0) return { changed: false, ...NOTHING_ENDED };
      // `changed` reports every turn used up, `refreshNextDisplay` only the last: going from 2 to
      // 1 changes the count, going from 1 to 0 also uncovers the pieces.
      state.hideNextTurnsRemaining -= 1;
      const refreshNextDisplay = state.hideNextTurnsRemaining === 0;
      if (refreshNextDisplay) state.hideNextActive = false;
      return { changed: true, resetHorizontalInput: false, refreshNextDisplay };
    },

    resetFallSpeed() {
      state.fallSpeedAttackBonus = 0;
      // Emptied in place, because the field is readonly and the array stays the same one.
      state.timedFallSpeed.length = 0;
      state.survivalFallSpeedSeconds = 0;
      state.survivalFallSpeedBonus = 0;
      state.fallSpeedLevelGeneration += 1;
    },
    resetReverse() {
      // Read before the flag is cleared, or the answer would always be false.
      const wasActive = state.reverseControlsActive;
      state.reverseControlsActive = false;
      state.reverseSecondsRemaining = 0;
      state.reverseLevelGeneration += 1;
      return wasActive;
    },
    resetTimeSpeed() {
      state.timeSpeedAttackBonus = 0;
      state.timedTimeSpeed.length = 0;
      state.timeSpeedLevelGeneration += 1;
    },
    resetHideNext() {
      const wasActive = state.hideNextActive;
      state.hideNextActive = false;
      state.hideNextSecondsRemaining = 0;
      state.hideNextTurnsRemaining = 0;
      state.hideNextLevelGeneration += 1;
      return wasActive;
    },
    release() {
      state.resetFallSpeed();
      state.resetReverse();
      state.resetTimeSpeed();
      state.resetHideNext();
      // These two kinds have no reset of their own here; raising the counters is enough to void
      // attacks that carry the old count.
      state.shrinkZoneLevelGeneration += 1;
      state.messLevelGeneration += 1;
    },
  };
  return state;
}
