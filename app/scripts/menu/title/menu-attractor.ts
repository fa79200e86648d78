import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { CHILD_SCREENS, findStartScreen, isStartScreenShown } from '../child-screens';
import type { ShowMenuOptions } from '../menu-runtime-shell';

export interface MenuAttractorDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout' | 'requestFrame'> {
  isBootPreloadActive(): boolean;
  isGameplayActive(): boolean;
  /** The banner with the friends who are online. */
  onlineFriendsVisible(): boolean;
  hasBlockingOverlayOpen(): boolean;
  isErrorLogOpen?(): boolean;
  mainIdleMs: number;
  rankingsMs: number;
  /** Where the Hall of Fame has nothing to show, the cycle goes on to the demo. */
  hasRankings(): boolean;
  openRankings(): unknown;
  closeRankings(): unknown;
  stopRankingsAutoScroll?(): void;
  stopRankingsReturnTimer?(): void;
  isAppAudioActive(): boolean;
  /** Keeps a demo that starts in the background silent. */
  pauseInactiveAudio(): void;
  startGameplayDemo(): unknown;
  stopGameplayDemo(options: { showMenu: boolean; playMusic: boolean }): unknown;
  showStartScreen(options: ShowMenuOptions): void;
  isDemoMode(): boolean;
  /** A demo that still loads its level gives up. */
  invalidateDemoStart(): void;
}

/** What the cycle shows next. */
export type AttractorScene = 'rankings' | 'demo';

/** Shows the game by itself when the main menu is left alone: the Hall of Fame, a demo, and again. */
export interface MenuAttractor {
  /** The one step that is waited for. */
  readonly timer: TimerHandle | null;
  /** The cycle opened the Hall of Fame, and the player hasn't taken it over. */
  fromRankings: boolean;
  scene: AttractorScene;
  /** Whether the cycle may go on as the screen is now. */
  eligible(): boolean;
  /** Replaces what was waited for. Other screens pass the idle time and `tick`. */
  schedule(delay: number, callback: () => void): void;
  stop(): void;
  /** Looks at the screen and waits for the step that fits. */
  tick(): void;
  /** The player has done something: the wait begins anew. */
  reset(): void;
  /** Lets any press end the cycle's Hall of Fame. */
  install(): void;
  release(): void;
  /** Leaves whatever the cycle shows for the menu; false when it showed nothing. */
  returnAfterLogin(): boolean;
}

/** The Hall of Fame is part of the cycle. An editor that still loads is also open. */
const BUSY_SCREENS: readonly string[] = [
  'splash',
  ...CHILD_SCREENS.filter((name) => name !== 'rankings-open' && name !== 'editor-loading'),
];

const PRESSES = ['pointerdown', 'touchstart', 'click'];

export function createMenuAttractor(deps: MenuAttractorDeps): MenuAttractor {
  const { document, mainIdleMs, rankingsMs } = deps;
  let timer: TimerHandle | null = null;
  let fromRankings = false;
  let scene: AttractorScene = 'rankings';
  let listening: AbortController | null = null;
  /** The press under way has closed the Hall of Fame. Its touch and its click aren't for the menu either. */
  let isPressSpent = false;

  const isPlayLayerOpen = () =>
    document.getElementById('start-menu')?.classList.contains('play-modes-open') ?? false;
  const isErrorLogOpen = () => deps.isErrorLogOpen?.() ?? false;

  function shownMenu(): HTMLElement | null {
    const startScreen = findStartScreen(document);
    return isStartScreenShown(startScreen) ? startScreen : null;
  }

  function showsOwnRankings(): boolean {
    return fromRankings && (shownMenu()?.classList.contains('rankings-open') ?? false);
  }

  function eligible(): boolean {
    const menu = shownMenu();
    return (
      menu !== null &&
      !BUSY_SCREENS.some((name) => menu.classList.contains(name)) &&
      !isPlayLayerOpen() &&
      !deps.isBootPreloadActive() &&
      !deps.isGameplayActive() &&
      !deps.onlineFriendsVisible() &&
      !deps.hasBlockingOverlayOpen() &&
      !isErrorLogOpen()
    );
  }

  function stop(): void {
    if (timer !== null) deps.cancelTimeout(timer);
    timer = null;
  }

  function schedule(delay: number, callback: () => void): void {
    stop();
    if (
      deps.isBootPreloadActive() ||
      deps.hasBlockingOverlayOpen() ||
      isErrorLogOpen() ||
      isPlayLayerOpen()
    ) {
      return;
    }
    timer = deps.startTimeout(() => {
      timer = null;
      callback();
    }, delay);
  }

  function leaveRankings(): void {
    deps.closeRankings();
    scene = 'demo';
    tick();
  }

  function showScene(): void {
    if (!eligible()) return;
    if (scene === 'demo' || !deps.hasRankings()) {
      scene = 'rankings';
      if (!deps.isAppAudioActive()) deps.pauseInactiveAudio();
      deps.startGameplayDemo();
      return;
    }
    fromRankings = true;
    deps.openRankings();
    tick();
  }

  function tick(): void {
    const menu = shownMenu();
    if (deps.isBootPreloadActive() || !menu || menu.classList.contains('splash')) return;
    if (menu.classList.contains('rankings-open')) {
      if (fromRankings) schedule(rankingsMs, leaveRankings);
    } else if (eligible()) schedule(mainIdleMs, showScene);
  }

  function takePress(event: Event): void {
    if (event.type === 'pointerdown') isPressSpent = false;
    // A click that no pointer made belongs to no press.
    const isSameGesture = event.type !== 'click' || (event as MouseEvent).detail > 0;
    if (isPressSpent && isSameGesture) {
      if (event.type === 'click') isPressSpent = false;
      consumeKey(event);
      return;
    }
    const target = event.target as Element | null;
    // An invitation is answered with the first press.
    if (!showsOwnRankings() || target?.closest?.('#versus-challenge-notice')) return;
    if (target?.closest?.('.rankings-mode-option')) {
      fromRankings = false;
      stop();
      return;
    }
    isPressSpent = event.type !== 'click';
    consumeKey(event);
    stop();
    deps.closeRankings();
    schedule(mainIdleMs, tick);
  }

  return {
    get timer() {
      return timer;
    },
    get fromRankings() {
      return fromRankings;
    },
    set fromRankings(value) {
      fromRankings = Boolean(value);
    },
    get scene() {
      return scene;
    },
    set scene(value) {
      scene = value;
    },
    eligible,
    schedule,
    stop,
    tick,

    reset() {
      stop();
      if (deps.isBootPreloadActive()) return;
      if (!deps.isDemoMode()) deps.invalidateDemoStart();
      if (eligible()) schedule(mainIdleMs, tick);
    },

    install() {
      if (listening) return;
      listening = new AbortController();
      const { signal } = listening;
      for (const type of PRESSES) {
        document.addEventListener(type, takePress, { capture: true, passive: false, signal });
      }
    },

    release() {
      stop();
      listening?.abort();
      listening = null;
    },

    returnAfterLogin() {
      const isOnRankings = showsOwnRankings();
      const isOnDemo = deps.isDemoMode();
      if (!isOnRankings && !isOnDemo) return false;
      stop();
      if (isOnRankings) {
        fromRankings = false;
        deps.stopRankingsAutoScroll?.();
        deps.stopRankingsReturnTimer?.();
      }
      if (isOnDemo) deps.stopGameplayDemo({ showMenu: false, playMusic: false });
      deps.showStartScreen({ playMusic: true });
      deps.requestFrame(() => {
        try {
          findStartScreen(document)?.focus({ preventScroll: true });
        } catch {} // The menu works without.
      });
      return true;
    },
  };
}
