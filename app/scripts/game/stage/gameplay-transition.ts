import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { mountTransitionView, releaseTransitionView } from './transition-view';

export interface GameplayTransitionDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'> & { performance: { now(): number } };
  translate(key: string): string;
  /** Milliseconds of a steady clock. */
  now?: () => number;
}

export interface TransitionOptions {
  delayMs?: number;
  stage?: string;
  /** Hears the keys while the cover shows: what may never come can be given up. */
  onKey?(event: KeyboardEvent): void;
}

/** Hides slow preparations behind a cover. Each `begin` makes the tokens before it stale. */
export interface GameplayTransitionController {
  /** Shows the cover when the transition isn't over after the delay. */
  begin(title: string, options?: TransitionOptions): number;
  setStage(token: number, text: string): void;
  /** Settles when the cover has gone, or belongs to another transition. */
  finish(token: number, options?: { minVisibleMs?: number; showReady?: boolean }): Promise<void>;
  /** Takes the present cover away at once. */
  cancel(token?: number): void;
  isCurrent(token: number): boolean;
}

const SHOW_DELAY_MS = 500;
const MIN_VISIBLE_MS = 360;
const READY_MS = 110;

export function createGameplayTransitionController(
  deps: GameplayTransitionDeps,
): GameplayTransitionController {
  const { document, window, translate, startTimeout, cancelTimeout } = deps;
  const now = deps.now ?? (() => window.performance.now());
  let current = 0;
  let showTimer: TimerHandle | null = null;
  let cover: HTMLElement | null = null;
  /** 0 while the cover is hidden. */
  let visibleSince = 0;
  let visible = false;
  let onCoverKey: TransitionOptions['onKey'];

  const isCurrent = (token: number): boolean => token === current;

  function cancelShowTimer(): void {
    cancelTimeout(showTimer);
    showTimer = null;
  }

  function write(id: string, text: string): void {
    const line = document.getElementById(id);
    if (line) line.textContent = text;
  }
  const writeStage = (text: string): void => write('gameplay-transition-stage', text);

  /** Nobody can act, pause or leave behind the cover. Keys that go up still pass: what was held must end. */
  function guardKeys(event: KeyboardEvent): void {
    // The sign-in that a preparation asks for stands before the cover.
    const isSigningIn = document.getElementById('auth-modal')?.classList.contains('active');
    if (!visible || isSigningIn) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    onCoverKey?.(event);
  }

  function release(): void {
    cancelShowTimer();
    window.removeEventListener('keydown', guardKeys, true);
    cover?.classList.remove('active');
    cover?.setAttribute('aria-hidden', 'true');
    releaseTransitionView(document);
    cover = null;
    visible = false;
    visibleSince = 0;
  }

  function show(token: number): void {
    if (!isCurrent(token)) return;
    cancelShowTimer();
    if (!cover || visible) return;
    visible = true;
    visibleSince = now();
    cover.classList.add('active');
    cover.setAttribute('aria-hidden', 'false');
  }

  return {
    isCurrent,

    begin(title, { delayMs = SHOW_DELAY_MS, stage = translate('loading.assets'), onKey } = {}) {
      const token = ++current;
      release();
      onCoverKey = onKey;
      cover = mountTransitionView(document);
      write('gameplay-transition-title', title || translate('loading.level'));
      writeStage(stage);
      // From now on, so that it stands before whatever the new stage binds to the keyboard.
      window.addEventListener('keydown', guardKeys, true);
      if (delayMs <= 0) show(token);
      else showTimer = startTimeout(() => show(token), delayMs);
      return token;
    },

    setStage(token, text) {
      if (isCurrent(token)) writeStage(text || '');
    },

    async finish(token, { minVisibleMs = MIN_VISIBLE_MS, showReady = true } = {}) {
      if (!isCurrent(token)) return;
      cancelShowTimer();
      if (visible) {
        if (showReady) writeStage(translate('loading.ready'));
        const wait = Math.max(showReady ? READY_MS : 0, minVisibleMs - (now() - visibleSince));
        if (wait > 0) await new Promise<void>((done) => startTimeout(done, wait));
        if (!isCurrent(token)) return;
      }
      release();
    },

    cancel(token = current) {
      if (!isCurrent(token)) return;
      current++;
      release();
    },
  };
}
