/*
 * Moves the player to another level in the middle of a run and, for levels played back, returns
 * through them one by one. Each move animates the stage out, installs the level, animates it in
 * and resumes play. The variable active holds the current chain and its phase, which decide what
 * may start next. Every transition takes a new token, and frames holding an older one stop without
 * effect.
 */
import type { WorldShift } from '../../../game/outcome/missions/mission-completion-coordinator';
import { clamp } from '../../../rules/numbers';
import type { VersusWorldShiftSession } from '../../card-attack-types';

export const BACK_EXIT_MS = 520;
export const BACK_ENTRY_MS = 680;
export const WARP_ACCEL_MS = 2000;
export const WARP_BRAKE_MS = 1000;

/**
 * Keeps the lift long enough when the canvas is low or reports no height.
 */
const LEAST_FLIGHT_PX = 700;
/**
 * The way out ends at this scale and the way in begins with it, so the level is exchanged without
 * a visible jump.
 */
const FARTHEST_SCALE = 0.035;

const SHIFT_CLASS = 'versus-level-shift-active';
const HYPERSPACE_CLASS = 'versus-hyperspace-active';
const OFFSET = '--versus-shift-y';
const SCALE = '--versus-shift-scale';

export interface ActiveWorldShift extends WorldShift {
  /** Where the first shift of a chain began. */
  origin: number;
  target: number;
  /** To be played again on the way back, the last one first. */
  returnLevels: number[];
}

export interface VersusWorldShiftSessionDeps {
  level(): number;
  levelCount(): number;
  random(): number;
  canStart(): boolean;
  /** False once the match is over for this player. */
  mayPlay(): boolean;
  canvas(): HTMLElement | null;
  stage(): HTMLElement | null;
  requestFrame(callback: (timestamp: number) => void): unknown;
  setRunning(running: boolean): void;
  installLevel(level: number): void;
  resumeLevel(): void;
  reportError(error: unknown): void;
}

/** One half of a transition: what the stage's property is as it goes from 0 to 1. */
interface Leg {
  ms: number;
  value(progress: number): string;
}

interface Journey {
  property: string;
  classes: string[];
  leave: Leg;
  arrive: Leg;
}

const WARP: Journey = {
  property: SCALE,
  classes: [SHIFT_CLASS, HYPERSPACE_CLASS],
  leave: {
    ms: WARP_ACCEL_MS,
    value: (p) => `${Math.max(FARTHEST_SCALE, 1 - p ** 1.8 * (1 - FARTHEST_SCALE))}`,
  },
  arrive: {
    ms: WARP_BRAKE_MS,
    value: (p) => `${FARTHEST_SCALE + (1 - FARTHEST_SCALE) * (1 - (1 - p) ** 3)}`,
  },
};

/**
 * Leaves upwards with growing speed and comes back from above, slowing down. For 700 px, halfway
 * out is -175 px and halfway in is -87.5 px.
 */
const lift = (height: number): Journey => ({
  property: OFFSET,
  classes: [SHIFT_CLASS],
  leave: { ms: BACK_EXIT_MS, value: (p) => `${-height * p ** 2}px` },
  arrive: { ms: BACK_ENTRY_MS, value: (p) => `${-height * (1 - p) ** 3}px` },
});

/** Any level but the current one, each as likely as the others. */
export function teleportTarget(level: number, levelCount: number, random: number): number {
  // Picks among levelCount - 1 places, then steps over the current level. From level 3 of 5, 0.3
  // gives index 1 and level 2, while 0.5 gives index 2 and level 4. NaN counts as 0.
  const index = Math.min(levelCount - 2, Math.floor(clamp(random || 0, 0, 0.999999) * (levelCount - 1)));
  return index >= level - 1 ? index + 2 : index + 1;
}

export function createVersusWorldShiftSession(api: VersusWorldShiftSessionDeps): VersusWorldShiftSession {
  let active: ActiveWorldShift | null = null;
  let token = 0;

  const playsLevelBack = (): boolean => active?.kind === 'back' && active.phase === 'playing';

  function resetStage(): void {
    const stage = api.stage();
    stage?.style.removeProperty(OFFSET);
    stage?.style.removeProperty(SCALE);
    stage?.classList.remove(SHIFT_CLASS, HYPERSPACE_CLASS);
  }

  function clear(): void {
    // Frames already requested can't be taken back, but they find a different token and do
    // nothing.
    token++;
    active = null;
    resetStage();
  }

  /** A failed shift must not leave the player before a board that stands still. */
  function recover(levelWaits: boolean): void {
    clear();
    if (!api.mayPlay()) return;
    api.setRunning(true);
    try {
      // Once the exchange has begun, play must be resumed in full; before that, the old level just
      // runs on.
      if (levelWaits) api.resumeLevel();
    } catch (error) {
      api.reportError(error);
    }
  }

  /** Frame by frame: out, the level is installed, in. `onArrival` runs just before play goes on. */
  function transition(kind: WorldShift['kind'], destination: number, onArrival: () => void): void {
    const own = ++token;
    const canvas = api.canvas();
    const stage = api.stage();
    if (!canvas || !stage) {
      clear();
      return;
    }
    const journey = kind === 'teleport' ? WARP : lift(Math.max(LEAST_FLIGHT_PX, canvas.offsetHeight || 0));
    let levelWaits = false;

    const show = (leg: Leg, progress: number) =>
      stage.style.setProperty(journey.property, leg.value(progress));

    function fly(leg: Leg, then: () => void): void {
      let start: number | undefined;
      function step(timestamp: number): void {
        if (own !== token) return;
        try {
          // Time counts from the first frame's own timestamp, so a late first frame doesn't
          // shorten the flight.
          start ??= timestamp;
          const progress = clamp((timestamp - start) / leg.ms, 0, 1);
          show(leg, progress);
          if (progress < 1) api.requestFrame(step);
          else if (api.mayPlay()) then();
          else clear();
        } catch (error) {
          api.reportError(error);
          // If the session was cleared or another transition began in the meantime, that newer
          // state is left alone.
          if (own === token) recover(levelWaits);
        }
      }
      show(leg, 0);
      api.requestFrame(step);
    }

    stage.classList.add(...journey.classes);
    api.setRunning(false);
    fly(journey.leave, () => {
      // Set before the install, so that a failure inside it also ends in resumeLevel.
      levelWaits = true;
      api.installLevel(destination);
      fly(journey.arrive, () => {
        // Cleared before resumeLevel, so that a failure there isn't answered by calling it again.
        levelWaits = false;
        resetStage();
        onArrival();
        api.resumeLevel();
      });
    });
  }

  function begin(kind: WorldShift['kind'], target: number): boolean {
    // Only a level reached by going back, and already in play, can be left for one further back. A
    // teleport stays active after its arrival and blocks new shifts until clear.
    if (active && !(kind === 'back' && playsLevelBack())) return false;
    const level = api.level();
    const exists = Number.isInteger(target) && target >= 1 && target <= api.levelCount();
    if (!api.canStart() || !exists || target === level) return false;

    // Going from 10 to 9 to 8 keeps origin 10 and collects returnLevels [10, 9], so the way back
    // leads to 9 and then 10.
    const shift: ActiveWorldShift = {
      kind,
      origin: active?.origin ?? level,
      target,
      returnLevels: [...(active?.returnLevels ?? []), level],
      phase: 'transition',
    };
    // Must precede the transition, which clears it again when the canvas or stage is missing.
    active = shift;
    transition(kind, target, () => {
      shift.phase = 'playing';
    });
    return true;
  }

  return Object.freeze<VersusWorldShiftSession>({
    clear,
    state: () => active,
    canonicalLevel: () => active?.origin ?? api.level(),
    back: () => begin('back', api.level() - 1),

    teleport() {
      const count = api.levelCount();
      return count >= 2 && begin('teleport', teleportTarget(api.level(), count, api.random()));
    },

    replayBackLevel() {
      const shift = playsLevelBack() ? active : null;
      const destination = shift?.returnLevels.pop();
      if (!shift || destination === undefined) return false;
      shift.phase = 'replaying';
      transition('back', destination, () => {
        // After the last return level the chain is over and new shifts are possible; until then
        // the level just reached counts as played back.
        active = shift.returnLevels.length > 0 ? { ...shift, target: destination, phase: 'playing' } : null;
      });
      return true;
    },
  });
}
