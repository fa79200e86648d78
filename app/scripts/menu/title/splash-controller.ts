/*
 * Leads from the title to the main menu. A key or click that counts begins a departure, and once
 * that has settled the title is taken down, the logo may fly to its new place, and music, scores
 * and the attractor start. The function put on the window takes the same steps without a
 * departure. Presses during the game's start are swallowed, and the listeners go as soon as the
 * menu is revealed.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { findStartScreen, isStartScreenShown } from '../child-screens';
import { flyLogo } from './logo-flight';
import { beginDeparture } from './title-departure';
import { watchTitleKeys } from './title-keys';

export interface SplashControllerDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout' | 'cancelTimeout'> {
  /** The game hasn't finished its start. */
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
  /** Goes on to the menu once a departure that is under way has settled. */
  leave(departure: Promise<void>): Promise<void>;
  /** With `removeEntry` the page loses its way into the menu, too. */
  release(options?: { removeEntry?: boolean }): void;
}

/** Takes the player from the title to the main menu with the first key, click or button. */
export function installSplashController(deps: SplashControllerDeps): SplashController {
  const { window, document } = deps;
  const startScreen = findStartScreen(document);
  const keys = watchTitleKeys(deps);
  let isLeaving = false;

  const isSplashShown = () =>
    isStartScreenShown(startScreen) && !startScreen.hidden && startScreen.classList.contains('splash');

  function release({ removeEntry = false } = {}): void {
    document.removeEventListener('keydown', takeKey, true);
    startScreen?.removeEventListener('click', leaveOn, true);
    keys.release();
    // Removes the entry only if it is still this controller's own; a function put there later
    // stays.
    if (removeEntry && window.enterMainMenuFromSplash === enterMainMenuFromSplash) {
      delete window.enterMainMenuFromSplash;
    }
  }

  function reveal(withFlight: boolean): void {
    const logo = document.querySelector<HTMLElement>('.start-logo-motion');
    const isCalm = window.matchMedia?.('(prefers-reduced-motion: reduce)').matches;
    // Measured while the title's class is still on, since removing it can move the logo. flyLogo
    // measures the new place afterwards and needs this one as its start.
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

  async function leave(departure: Promise<void>): Promise<void> {
    // Set before the first wait, so a second press can't begin another departure.
    isLeaving = true;
    try {
      await departure;
      reveal(!deps.isDesktopApp());
      startMenu();
    } finally {
      // If the departure fails, reveal hasn't run: the title and its listeners are still there,
      // and the next press can try again.
      isLeaving = false;
    }
  }

  /** At the player's own hand only: some browsers let no sound start after the key's event is over. */
  function wakeAudio(): void {
    try {
      deps.getAudioCtx();
    } catch {
      // The menu is silent then.
    }
  }

  function leaveOn(event: Event): void {
    if (!isSplashShown()) return;
    // While the game still starts, the press is consumed without effect, so nothing else on the
    // page reacts to it.
    if (deps.isBootPreloadActive()) consumeKey(event);
    else if (!isLeaving) {
      consumeKey(event);
      // Has to come before leave, which waits for the departure and would go on outside the event.
      wakeAudio();
      void leave(beginDeparture(deps, deps.loadSettings().displayMode));
    }
  }

  function takeKey(event: KeyboardEvent): void {
    // During the start any key is passed on to be swallowed; afterwards only those that leave the
    // title are.
    if (keys.leavesTitle(event) || deps.isBootPreloadActive()) leaveOn(event);
  }

  function enterMainMenuFromSplash(source = 'splash'): boolean {
    // The class is gone after the first reveal, so a repeated call returns false and starts
    // nothing twice.
    if (deps.isBootPreloadActive() || !startScreen?.classList.contains('splash')) return false;
    reveal(source === 'splash' && !deps.isDesktopApp());
    wakeAudio();
    startMenu();
    return true;
  }

  window.enterMainMenuFromSplash = enterMainMenuFromSplash;
  // Capturing lets the title take the press before handlers further down the page.
  document.addEventListener('keydown', takeKey, true);
  startScreen?.addEventListener('click', leaveOn, true);

  return { leave, release };
}
