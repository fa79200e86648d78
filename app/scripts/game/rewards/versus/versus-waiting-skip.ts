import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';

const COUNTDOWN_SECONDS = 30;
/** The entrance of the cards doesn't cost the player any time. */
const ENTRANCE_MS = 600;
const TICK_MS = 100;

export interface VersusXPSkipCountdownDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startInterval' | 'cancelInterval'> {
  now(): number;
  /** Changes with every dialog. */
  getCycle(): number;
  isVersus(): boolean;
  /** Until the match ends for the others; infinite when no clock ends it. */
  timeLeftMs(): number;
  isOpen(): boolean;
  isClosing(): boolean;
  isRerolling(): boolean;
  closeDialog(): void;
  translate(key: string): string;
  pulse(element: Element, className: string): void;
}

/** The others wait: a choice of cards in a match skips itself after a while. */
export interface VersusXPSkipCountdown {
  /** False outside a match. */
  start(dialogCycle?: number): boolean;
  cancel(): void;
}

export function createVersusXPSkipCountdown(deps: VersusXPSkipCountdownDeps): VersusXPSkipCountdown {
  let timer: TimerHandle | null = null;
  let deadline = 0;
  let shownSeconds = -1;

  const findRoot = () => deps.document.getElementById('xp-modal');
  const findButton = () => findRoot()?.querySelector<HTMLElement>('.xp-skip');

  function render(seconds: number): void {
    shownSeconds = seconds;
    findRoot()?.classList.add('versus-skip-countdown');
    const button = findButton();
    if (!button) return;
    button.dataset.countdown = String(seconds);
    button.setAttribute('aria-label', `${deps.translate('xp.skip')} ${seconds}`);
    deps.pulse(button, 'countdown-tick');
  }

  function cancel(): void {
    if (timer !== null) deps.cancelInterval(timer);
    timer = null;
    deadline = 0;
    shownSeconds = -1;
    findRoot()?.classList.remove('versus-skip-countdown');
    const button = findButton();
    if (!button) return;
    button.classList.remove('countdown-tick');
    delete button.dataset.countdown;
    // Its text names it, in whatever language.
    button.removeAttribute('aria-label');
  }

  function tick(dialogCycle: number): void {
    if (!deps.isVersus() || !deps.isOpen() || deps.getCycle() !== dialogCycle) {
      cancel();
      return;
    }
    const left = Math.ceil((deadline - deps.now()) / 1000);
    const seconds = Math.min(COUNTDOWN_SECONDS, Math.max(0, left));
    if (seconds !== shownSeconds) render(seconds);
    if (seconds === 0 && !deps.isClosing() && !deps.isRerolling()) deps.closeDialog();
  }

  return {
    start(dialogCycle = deps.getCycle()) {
      cancel();
      if (!deps.isVersus() || !deps.isOpen()) return false;
      deadline = deps.now() + Math.min(COUNTDOWN_SECONDS * 1000 + ENTRANCE_MS, deps.timeLeftMs());
      tick(dialogCycle);
      timer = deps.startInterval(() => tick(dialogCycle), TICK_MS);
      return true;
    },
    cancel,
  };
}
