import { consumeKey, hasModifier } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { findStartScreen, isStartScreenShown } from '../child-screens';
import { flyLogo } from './logo-flight';

export interface SplashControllerDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout' | 'cancelTimeout'> {
  /** The loading screen still stands. */
  isBootPreloadActive(): boolean;
  isDesktopApp(): boolean;
  getControlInputSource(): string;
  setCursorHidden(isHidden: boolean): void;
  loadSettings(): { displayMode?: string };
  getAudioCtx(): unknown;
  playMainMenuMusic(): void;
  refreshHighscoresInBackground(): unknown;
  scheduleAttractor(): void;
  releaseSplashPrompt(): void;
  releaseGameplayRenderer(): void;
  onMainMenuReady?(): void;
}

export interface SplashController {
  /** With `removeEntry` the page loses its way into the menu, too. */
  release(options?: { removeEntry?: boolean }): void;
}

/** The key that brings the player back to the window isn't meant for the game. */
const FOCUS_GUARD_MS = 400;
const SETTLE_MS = 120;
const FULLSCREEN_WAIT_MS = 700;
const FULLSCREEN_SETTLE_MS = 260;
const FULLSCREEN_EVENTS = ['fullscreenchange', 'webkitfullscreenchange'];
/** They belong to the browser and to the screens above. */
const IGNORED_KEYS: ReadonlySet<string> = new Set(['F5', 'Tab', 'Escape']);

/** Older Safaris know full screen under these names only. */
type PrefixedDocument = Document & { webkitFullscreenElement?: Element | null };
type PrefixedElement = HTMLElement & { webkitRequestFullscreen?(): unknown };

/** Takes the player from the title to the main menu with the first key, click or button. */
export function installSplashController(deps: SplashControllerDeps): SplashController {
  const { window, startTimeout, cancelTimeout } = deps;
  const document: PrefixedDocument = deps.document;
  const startScreen = findStartScreen(document);
  let isFocusGuarded = false;
  let focusGuardTimer: TimerHandle | null = null;
  let isLeaving = false;

  const isSplashShown = () =>
    isStartScreenShown(startScreen) && !startScreen.hidden && startScreen.classList.contains('splash');

  const wait = (ms: number) => new Promise<void>((resolve) => void startTimeout(resolve, ms));

  function endFocusGuard(): void {
    cancelTimeout(focusGuardTimer);
    focusGuardTimer = null;
    isFocusGuarded = false;
  }

  function guardFocus(): void {
    cancelTimeout(focusGuardTimer);
    isFocusGuarded = true;
    focusGuardTimer = startTimeout(endFocusGuard, FOCUS_GUARD_MS);
  }

  function release({ removeEntry = false } = {}): void {
    window.removeEventListener('focus', guardFocus);
    document.removeEventListener('keydown', takeKey, true);
    startScreen?.removeEventListener('click', leaveOn, true);
    endFocusGuard();
    if (removeEntry && window.enterMainMenuFromSplash === enterMainMenuFromSplash) {
      delete (window as Partial<Record<string, unknown>>).enterMainMenuFromSplash;
    }
  }

  /** True when the page was asked for; it is over once the page has answered, or has had its time. */
  async function goFullscreen(): Promise<boolean> {
    if (deps.loadSettings().displayMode === 'window') return false;
    if (document.fullscreenElement || document.webkitFullscreenElement) return false;
    const root: PrefixedElement = document.documentElement;
    let answer: Promise<unknown> | undefined;
    if (root.requestFullscreen) answer = root.requestFullscreen();
    else if (root.webkitRequestFullscreen) root.webkitRequestFullscreen();
    else return false;
    await new Promise<void>((resolve) => {
      const timer = startTimeout(settle, FULLSCREEN_WAIT_MS);
      function settle(): void {
        cancelTimeout(timer);
        for (const name of FULLSCREEN_EVENTS) document.removeEventListener(name, settle);
        resolve();
      }
      for (const name of FULLSCREEN_EVENTS) document.addEventListener(name, settle);
      answer?.then(settle, settle);
    });
    return true;
  }

  function reveal(withFlight: boolean): void {
    const logo = document.querySelector<HTMLElement>('.start-logo-motion');
    const isCalm = window.matchMedia?.('(prefers-reduced-motion: reduce)').matches;
    const from = withFlight && !isCalm ? logo?.getBoundingClientRect() : undefined;
    release();
    startScreen?.classList.remove('splash');
    deps.releaseSplashPrompt();
    deps.releaseGameplayRenderer();
    deps.onMainMenuReady?.();
    deps.setCursorHidden(deps.getControlInputSource() === 'gamepad');
    if (logo && from) flyLogo(logo, from, document.body);
  }

  function startMenu(): void {
    deps.playMainMenuMusic();
    deps.refreshHighscoresInBackground();
    deps.scheduleAttractor();
  }

  async function leave(): Promise<void> {
    isLeaving = true;
    try {
      await wait((await goFullscreen()) ? FULLSCREEN_SETTLE_MS : SETTLE_MS);
      reveal(!deps.isDesktopApp());
      startMenu();
    } finally {
      isLeaving = false;
    }
  }

  function leaveOn(event: Event): void {
    if (!isSplashShown()) return;
    if (deps.isBootPreloadActive()) consumeKey(event);
    else if (!isLeaving) {
      consumeKey(event);
      void leave();
    }
  }

  function takeKey(event: KeyboardEvent): void {
    const isForOthers = isFocusGuarded || hasModifier(event) || IGNORED_KEYS.has(event.key);
    if (!isForOthers || deps.isBootPreloadActive()) leaveOn(event);
  }

  function enterMainMenuFromSplash(source = 'splash'): boolean {
    if (deps.isBootPreloadActive() || !startScreen?.classList.contains('splash')) return false;
    reveal(source === 'splash' && !deps.isDesktopApp());
    try {
      deps.getAudioCtx();
    } catch {
      // The menu is silent then.
    }
    startMenu();
    return true;
  }

  window.addEventListener('focus', guardFocus);
  Object.assign(window, { enterMainMenuFromSplash });
  document.addEventListener('keydown', takeKey, true);
  startScreen?.addEventListener('click', leaveOn, true);

  return { release };
}
