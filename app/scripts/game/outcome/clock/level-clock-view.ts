/*
 * Draws the level clock as hourglass, text and panel classes, and decides when the last seconds
 * beep and the music hurries. Drawing works from the reading alone, whereas the alarm remembers
 * the last beeped second and the hurry flag between calls. These two values are what a saved game
 * carries over, and a reset clears them.
 */
import { isUnlimitedTimeMs } from '../../launch/unlimited-time';
import { formatTime, UNLIMITED_TIME_TEXT } from './level-clock-time';

/** What a saved game keeps of the clock's alarm. */
export interface GameTimerWarningState {
  /** The last second that was beeped. */
  lastWarningSecond: number | null;
  /** Whether the music hurries. */
  hurryActive: boolean;
}

export interface LevelClockReading {
  running: boolean;
  timeMs: number | null;
  timeLeftMs: number;
}

export interface LevelClockWarningReading extends LevelClockReading {
  timerFrozen: boolean;
  paused: boolean;
  demoMode: boolean;
}

export interface GameTimerViewDeps {
  document: Document;
  setHurry(active: boolean): void;
  playWarningSound(secondsLeft: number): void;
}

export interface GameTimerView {
  render(reading: LevelClockReading): void;
  updateWarning(reading: LevelClockWarningReading): void;
  reset(): void;
  /** Stops the hourglass where it stands. */
  freeze(): void;
  state(): GameTimerWarningState;
  restore(state: GameTimerWarningState): void;
}

const WARNING_SECONDS = 20;

/** The hourglass drawing's own units. */
const BULB_HEIGHT = 50;
/**
 * The y of each bulb's lower edge, from which the sand is measured upwards: a half-full upper bulb
 * is 25 high and starts at y 57.
 */
const UPPER_FLOOR = 82;
const LOWER_FLOOR = 138;
const SAND_STEPS = 10;

/**
 * Exactly 20 seconds is low already, but 0 is not, so the alarm ends when the time is up.
 */
const isLow = (timeLeftMs: number): boolean => timeLeftMs > 0 && timeLeftMs <= WARNING_SECONDS * 1000;

/** The HUD's hourglass, its text, and the alarm of the last seconds. */
export function createGameTimerView({
  document,
  setHurry,
  playWarningSound,
}: GameTimerViewDeps): GameTimerView {
  let lastWarningSecond: number | null = null;
  let hurryActive = false;

  const panel = () => document.getElementById('timer-panel');

  function hurry(active: boolean): void {
    // The alarm asks for its state at every reading; only a change is passed on to the music.
    if (hurryActive === active) return;
    hurryActive = active;
    setHurry(active);
  }

  /** Each change lays the page out anew, so that the sand moves in steps that are just too small to be seen. */
  function fillBulb(id: string, floor: number, share: number): void {
    const sand = document.getElementById(id);
    const level = Math.round(BULB_HEIGHT * share * SAND_STEPS) / SAND_STEPS;
    const height = String(level);
    if (!sand || sand.getAttribute('height') === height) return;
    sand.setAttribute('y', String(floor - level));
    sand.setAttribute('height', height);
  }

  function showGrains(visible: boolean): void {
    const display = visible ? '' : 'none';
    // A live collection: the page keeps it from one frame to the next.
    const grains = document.getElementsByClassName('grain') as HTMLCollectionOf<SVGElement>;
    for (let i = 0; i < grains.length; i++) {
      if (grains[i].style.display !== display) grains[i].style.display = display;
    }
  }

  return {
    render({ running, timeMs, timeLeftMs }) {
      const unlimited = isUnlimitedTimeMs(timeMs);
      // Won time can exceed the level's limit, as 79.4 s of 60 do; the share then stays at 1.
      const share = unlimited ? 0 : Math.min(1, Math.max(0, timeLeftMs / Number(timeMs)));
      fillBulb('top-sand', UPPER_FLOOR, share);
      fillBulb('bottom-sand', LOWER_FLOOR, unlimited ? 0 : 1 - share);
      showGrains(running && share > 0);

      const text = unlimited ? UNLIMITED_TIME_TEXT : formatTime(timeLeftMs);
      const display = document.getElementById('time-display')!;
      if (display.textContent !== text) display.textContent = text;
      const classes = panel()?.classList;
      classes?.toggle('time-unlimited', unlimited);
      classes?.toggle('time-low', running && !unlimited && isLow(timeLeftMs));
    },
    updateWarning({ running, timerFrozen, paused, demoMode, timeMs, timeLeftMs }) {
      // The last beeped second is kept here, so that going on after a pause does not beep the same
      // second twice.
      if (!running || timerFrozen || paused || demoMode || isUnlimitedTimeMs(timeMs)) {
        hurry(false);
        return;
      }
      if (!isLow(timeLeftMs)) {
        hurry(false);
        // Forgotten, so that falling back to 20 seconds after a gain beeps from the top again.
        lastWarningSecond = null;
        return;
      }
      hurry(true);
      const secondsLeft = Math.ceil(timeLeftMs / 1000);
      if (secondsLeft === lastWarningSecond) return;
      lastWarningSecond = secondsLeft;
      playWarningSound(secondsLeft);
    },
    reset() {
      lastWarningSecond = null;
      hurryActive = false;
      // Sent even if the flag was false already, so the music is told to calm down whatever was
      // remembered here.
      setHurry(false);
      panel()?.classList.remove('time-stopped');
    },
    freeze() {
      panel()?.classList.add('time-stopped');
    },
    state: () => ({ lastWarningSecond, hurryActive }),
    restore(state) {
      lastWarningSecond = state.lastWarningSecond;
      // Goes through the change check, so the music hears of it only if the saved flag differs
      // from the present one.
      hurry(state.hurryActive);
    },
  };
}
