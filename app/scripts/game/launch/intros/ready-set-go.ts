import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import { mountLevelIntroView, releaseLevelIntroView } from './ready-set-go-view';

/** From one word to the next. */
const LEVEL_INTRO_BEAT_MS = 600;
/** After READY, so that the eye has read the word before the clock moves. */
const TIME_BONUS_DELAY_MS = 120;
/** GO has faded by then, even where no animation tells its end. */
const GO_FADE_LIMIT_MS = 900;

/** Shows a help and goes on after it, or declines with false. */
export type LevelStartHelp = (goOn: () => void) => unknown;

export interface LevelIntroSequenceDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  translate(key: string): string;
  applyI18n(): void;
  levelTitleParts(): { level: string };
  playCue(cue: 'ready' | 'go'): void;
  /** Takes the seconds that wait for this intro. */
  consumeTimeBonus(): number;
  startTimeBonus(seconds: number): void;
  showXPIntro: LevelStartHelp;
  showMissionIntro: LevelStartHelp;
  showFixedObstacleIntros: LevelStartHelp;
  showGearRotationHelp: LevelStartHelp;
  showLegendarySecretsTip: LevelStartHelp;
  revealSecretClues(): void;
  clueStartDelayMs: number;
}

export interface LevelIntroPlayOptions {
  /** False leaves the waiting seconds for another intro. */
  timeBonus?: boolean;
  /** Called when the play is cancelled before GO. */
  onCancel?: (() => void) | null;
}

export interface LevelIntroSequence {
  /** Says READY, SET, GO, and calls back at GO. Cancel one play before the next. */
  play(callback: () => void, options?: LevelIntroPlayOptions): void;
  /** Shows the helps that are due, one after the other, then starts the level and hints at its secret. */
  startAfterHelpers(afterStart: () => void): void;
  /** A timeout that `cancel` drops. */
  schedule(callback: () => void, delayMs: number): TimerHandle;
  cancel(): void;
  /** From READY to GO, which still fades while the game runs. */
  readonly counting: boolean;
}

/** The countdown to a level's first piece. It runs on the wall clock: a paused game doesn't hold it. */
export function createLevelIntroSequence(deps: LevelIntroSequenceDeps): LevelIntroSequence {
  const { document } = deps;
  const timers = new Set<TimerHandle>();
  let releaseTimer: TimerHandle | null = null;
  let cancelCallback: (() => void) | null = null;
  let counting = false;

  function schedule(callback: () => void, delayMs: number): TimerHandle {
    const timer = deps.startTimeout(() => {
      timers.delete(timer);
      callback();
    }, delayMs);
    timers.add(timer);
    return timer;
  }

  function cancel(): void {
    for (const timer of timers) deps.cancelTimeout(timer);
    timers.clear();
    counting = false;
    deps.cancelTimeout(releaseTimer);
    releaseLevelIntroView(document);
    const cancelled = cancelCallback;
    cancelCallback = null;
    cancelled?.();
  }

  function say(word: HTMLElement, key: string, animation: string, cue: 'ready' | 'go'): void {
    word.textContent = deps.translate(key);
    // An animation of the same name begins anew only after a layout without it.
    word.className = '';
    void word.offsetWidth;
    word.className = `li-text ${animation}`;
    deps.playCue(cue);
  }

  /** Lets GO fade on its own while the game already runs. */
  function releaseAfterFade(word: HTMLElement): void {
    // The game may have ended the intro at once.
    if (!word.isConnected) return;
    const release = () => {
      deps.cancelTimeout(releaseTimer);
      if (word.isConnected) releaseLevelIntroView(document);
    };
    word.addEventListener('animationend', release, { once: true });
    releaseTimer = deps.startTimeout(release, GO_FADE_LIMIT_MS);
  }

  return {
    schedule,
    cancel,
    get counting() {
      return counting;
    },

    play(callback, { timeBonus = true, onCancel = null } = {}) {
      const { overlay, fresh } = mountLevelIntroView(document);
      if (fresh) deps.applyI18n();
      const word = overlay.querySelector<HTMLElement>('.li-text');
      const title = overlay.querySelector('.li-level-title');
      const pauseHint = overlay.querySelector('.li-pause-hint');
      if (!word) {
        callback();
        return;
      }
      counting = true;
      cancelCallback = onCancel;
      pauseHint?.classList.add('visible');
      if (title) {
        title.textContent = deps.levelTitleParts().level;
        title.className = 'li-level-title visible';
      }

      say(word, 'intro.ready', 'li-enter', 'ready');
      const seconds = timeBonus ? deps.consumeTimeBonus() : 0;
      if (seconds > 0) schedule(() => deps.startTimeBonus(seconds), TIME_BONUS_DELAY_MS);

      schedule(() => say(word, 'intro.set', 'li-enter', 'ready'), LEVEL_INTRO_BEAT_MS);

      schedule(() => {
        say(word, 'intro.go', 'li-go', 'go');
        if (title) title.className = 'li-level-title out';
        pauseHint?.classList.remove('visible');
        cancelCallback = null;
        counting = false;
        callback();
        releaseAfterFade(word);
      }, 2 * LEVEL_INTRO_BEAT_MS);
    },

    startAfterHelpers(afterStart) {
      const helps = [
        deps.showXPIntro,
        deps.showMissionIntro,
        deps.showFixedObstacleIntros,
        deps.showGearRotationHelp,
        deps.showLegendarySecretsTip,
      ];
      const goOn = (next: number): void => {
        const help = helps[next];
        if (help) {
          if (!help(() => goOn(next + 1))) goOn(next + 1);
          return;
        }
        afterStart();
        schedule(deps.revealSecretClues, deps.clueStartDelayMs);
      };
      goOn(0);
    },
  };
}
