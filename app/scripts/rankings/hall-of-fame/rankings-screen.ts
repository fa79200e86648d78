/*
 * Runs a visit to the rankings, from opening the section in the menu to closing it. The visit
 * object holds the mode, the community world and the flags for loading and switching; the board
 * loader, the controls and the scroll share it. Input changes the visit, redraws the tabs and
 * starts a load, and a finished load schedules the automatic tour, which can ask for the next
 * board at its end. Closing has to end everything that opening or switching has started:
 * listeners, load, fades, timers and menu classes.
 */
import { followLanguage } from '../../i18n/follow-language';
import { findStartScreen } from '../../menu/child-screens';
import type { MenuAttractor } from '../../menu/title/menu-attractor';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import type {
  CommunityRankingWorld,
  OpenRankingsOptions,
  RankingsMode,
  RankingsScreen,
  SwitchRankingsOptions,
} from './hall-of-fame-types';
import { createRankingsBoardLoader, type RankingsBoardDeps } from './rankings-board-loader';
import { createRankingsControls, type RankingsControllerDeps } from './rankings-controls';
import { isRankingsMode, rankingsModeBeside } from './rankings-modes';
import type { RankingsRenderer } from './rankings-renderer';
import { createRankingsScroll } from './rankings-scroll';
import type { RankingsView } from './rankings-view';
import { createRankingsVisit, showsCommunityWorld } from './rankings-visit';

export interface RankingsScreenDeps
  extends Omit<RankingsBoardDeps, 'renderer'>,
    RankingsControllerDeps,
    Pick<RuntimeEnvironment, 'window' | 'startTimeout' | 'cancelTimeout' | 'requestFrame' | 'cancelFrame'> {
  renderer: RankingsRenderer;
  view: RankingsView;
  localizedContentText(text: unknown): string;
  applyI18n(): void;
  playMenuConfirmSound(): void;
  closeInventoryScreen(): void;
  /** The cycle that may have opened this screen. */
  attractor: Pick<MenuAttractor, 'fromRankings' | 'stop' | 'schedule' | 'tick'>;
  /**
   * How long the screen stays before it returns by itself, unless the caller names another delay.
   */
  attractorRankingsMs: number;
  /**
   * How long the menu waits for its cycle after a visit that the cycle did not start.
   */
  attractorMainIdleMs: number;
  /**
   * Called on closing when the visit was opened directly on the board of a community world.
   */
  returnToCommunity(worldId: string): void;
  /** The visit is over: the next one has a screen of its own. */
  onClosed(): void;
}

/** The screen of one visit. */
export type RankingsScreenController = Omit<RankingsScreen, 'openRankingsAfterRecord'>;

/**
 * A little longer than the 0.25 s of the transition below, so that the board is exchanged only
 * when it has faded out completely.
 */
const FADE_MS = 260;
const FADE = 'opacity 0.25s ease-in-out';
/** The tour waits longer where there is a message to read. */
const BOARD_DELAY_MS = 3000;
const MESSAGE_DELAY_MS = 8000;

export function createRankingsScreen(deps: RankingsScreenDeps): RankingsScreenController {
  const { window, document, view, attractor, renderer } = deps;
  const visit = createRankingsVisit();
  let listeners: AbortController | null = null;
  let returnTimer: TimerHandle | null = null;
  // Goes up with each switch and each cancelling. A fade that finds a number other than its own
  // belongs to a switch that has been given up.
  let switchToken = 0;
  /** The halves of a switch that are waited for, with what ends them early. */
  const fades = new Map<TimerHandle, () => void>();

  const menu = () => findStartScreen(document);
  // The class on the start screen is what decides; without a start screen the rankings count as
  // closed.
  const isOpen = () => menu()?.classList.contains('rankings-open') ?? false;

  const scroll = createRankingsScroll({
    document,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    requestFrame: deps.requestFrame,
    cancelFrame: deps.cancelFrame,
    visit,
    body: view.body,
    isOpen,
    // Without arguments the switch goes one board further and is not taken for the player's doing.
    showNextBoard: () => void switchRankingsMode(),
    postponeReturn,
  });
  const board = createRankingsBoardLoader({
    ...deps,
    visit,
    body: view.body,
    isOpen,
    // During a switch the load may finish before the fade does. The tour is then left to
    // switchRankingsMode, which schedules it after fading in. A player in control keeps the place
    // they have scrolled to.
    onLoaded(body) {
      if (!scroll.isUserInControl) scroll.toTop();
      if (visit.isSwitching) return;
      scroll.schedule(body.querySelector('.rankings-sections') ? BOARD_DELAY_MS : MESSAGE_DELAY_MS);
    },
  });
  const controls = createRankingsControls({ ...deps, visit, view, scroll, isOpen });

  const showTabs = () =>
    view.showTabs({
      mode: visit.mode,
      isCommunityWorld: showsCommunityWorld(visit),
      isSwitching: visit.isSwitching,
      isOpen: isOpen(),
    });

  function stopReturnTimer(): void {
    deps.cancelTimeout(returnTimer);
    // Null is how postponeReturn can tell that no return is pending.
    returnTimer = null;
  }

  function scheduleReturn(delay = deps.attractorRankingsMs): void {
    stopReturnTimer();
    returnTimer = deps.startTimeout(() => {
      returnTimer = null;
      if (isOpen()) closeRankings();
    }, delay);
  }

  function postponeReturn(): void {
    // Waits the default time again, even if the pending return had a delay of its own. Where none
    // is pending, none is created.
    if (returnTimer !== null) scheduleReturn();
  }

  /** Ends a switch wherever it is. */
  function cancelSwitch(): void {
    switchToken++;
    visit.isSwitching = false;
    // Cancelling the timer alone would leave the switch waiting for good. Giving up answers its
    // promise with false, and the switch returns.
    for (const [timer, giveUp] of fades) {
      deps.cancelTimeout(timer);
      giveUp();
    }
    fades.clear();
  }

  /** True when the switch may go on. */
  function fade(token: number): Promise<boolean> {
    // Token and screen are checked when the time is over, so a switch cancelled or a screen closed
    // within the 260 ms is noticed.
    return new Promise((resolve) => {
      const timer = deps.startTimeout(() => {
        fades.delete(timer);
        resolve(token === switchToken && isOpen());
      }, FADE_MS);
      fades.set(timer, () => resolve(false));
    });
  }

  async function switchRankingsMode({ manual = false, mode = null }: SwitchRankingsOptions = {}) {
    const body = view.body();
    // Without a valid mode the next board follows. After classic at index 5, (5 + 1 + 6) % 6 is 0,
    // and scores comes again.
    const target = isRankingsMode(mode) ? mode : rankingsModeBeside(visit.mode, 1);
    if (!body || !isOpen() || visit.isSwitching || target === visit.mode) return;
    // Has to come before the fade is set up, because stopping the tour also clears the body's
    // transition and opacity.
    scroll.reset();
    // A player who picks a board takes the screen over from the cycle, and a pending return starts
    // waiting anew. An automatic switch leaves both as they are.
    if (manual) {
      if (attractor.fromRankings) {
        attractor.fromRankings = false;
        attractor.stop();
      }
      postponeReturn();
    }
    const token = ++switchToken;
    board.cancel();
    visit.isLoading = false;
    // Set before the first wait, so that a second call is turned away and input does not set the
    // board moving.
    visit.isSwitching = true;
    showTabs();

    body.style.transition = FADE;
    body.style.opacity = '0';
    // After cancelSwitch the flags may already belong to another opening, so nothing more is
    // touched here.
    if (!(await fade(token))) return;
    // Until the old board has faded out, visit.mode still names it. The new mode has to be set
    // before the load below.
    Object.assign(visit, { mode: target, communityWorld: null, isFromGrid: false });
    menu()?.classList.remove('rankings-community');
    showTabs();
    // Not awaited: the board fades in whether or not its records have arrived.
    void board.load({ highlightLast: false });
    scroll.toTop();
    body.style.opacity = '1';
    if (!(await fade(token))) return;
    // Has to be cleared before the tour is scheduled, as schedule refuses while a switch is under
    // way.
    visit.isSwitching = false;
    body.style.transition = '';
    showTabs();
    scroll.schedule();
  }

  function openWorldFromGrid(world: CommunityRankingWorld | undefined): void {
    if (!world || visit.isLoading || visit.isSwitching) return;
    deps.playMenuConfirmSound();
    scroll.stop();
    scroll.stopMomentum();
    // Makes the next closeRankings lead back to the grid instead of out of the screen.
    visit.isFromGrid = true;
    visit.communityWorld = {
      worldId: String(world.worldId),
      name: deps.localizedContentText(world.name) || deps.translate('community.unnamed'),
    };
    menu()?.classList.add('rankings-community');
    showTabs();
    scroll.toTop();
    // Loading replaces the cards, and the focus would go with the one that was pressed. The
    // section also counts as untouched when focusInGrid checks later.
    view.section()?.focus({ preventScroll: true });
    void board.load({ highlightLast: false });
  }

  /** Unless the player has gone on meanwhile. */
  function focusInGrid(worldId: string | undefined): void {
    const focused = document.activeElement;
    // The body has the focus when the focused element was removed. Any other element than these
    // two was chosen by the player and keeps it.
    if (!isOpen() || (focused !== view.section() && focused !== document.body)) return;
    const cards = [...(view.body()?.querySelectorAll<HTMLElement>('.rankings-world-option') ?? [])];
    const card = cards.find((option) => option.dataset.worldId === worldId);
    card?.focus({ preventScroll: true });
    card?.scrollIntoView({ block: 'nearest' });
  }

  async function returnToGrid(): Promise<void> {
    // Remembered before it is cleared, since the card can be found only by this id.
    const left = visit.communityWorld?.worldId;
    visit.communityWorld = null;
    visit.isFromGrid = false;
    scroll.stop();
    scroll.stopMomentum();
    menu()?.classList.remove('rankings-community');
    showTabs();
    scroll.toTop();
    // The cards exist again only after this, so the focus has to wait for it.
    await board.load({ highlightLast: false });
    focusInGrid(left);
  }

  function closeRankings(): void {
    // From a world entered through the grid, closing is one step back: the listeners stay and the
    // visit goes on. Closing once more leaves the screen.
    if (visit.isFromGrid && showsCommunityWorld(visit)) {
      void returnToGrid();
      return;
    }
    // Read before the visit is emptied below. Worlds from the grid have returned above, so this is
    // one the visit was opened with.
    const communityWorld = showsCommunityWorld(visit) ? visit.communityWorld : null;
    listeners?.abort();
    listeners = null;
    board.cancel();
    cancelSwitch();
    visit.isLoading = false;
    scroll.reset();
    stopReturnTimer();

    const { fromRankings } = attractor;
    attractor.fromRankings = false;
    menu()?.classList.remove('rankings-open', 'rankings-community');
    Object.assign(visit, { communityWorld: null, isFromGrid: false, grid: [] });
    showTabs();
    view.release();
    // The cycle itself knows what follows its own visit.
    if (!fromRankings) attractor.schedule(deps.attractorMainIdleMs, attractor.tick);
    // Lets the owner drop this controller before the way back to the community begins.
    deps.onClosed();
    if (communityWorld) deps.returnToCommunity(communityWorld.worldId);
  }

  function pressTab(mode: RankingsMode): void {
    if (mode === visit.mode) return;
    deps.playMenuConfirmSound();
    void switchRankingsMode({ manual: true, mode });
  }

  function bindInput(): void {
    // The rankings can be opened while they are already open. Without this the earlier listeners
    // would stay, and each key would be handled twice.
    listeners?.abort();
    listeners = new AbortController();
    const { signal } = listeners;
    // A change of language loads the board again, and scrolls to the last record only if it is on
    // show now.
    followLanguage(
      deps,
      () => void board.load({ highlightLast: Boolean(view.body()?.querySelector('.last-record')) }),
      signal,
    );
    document.addEventListener('keydown', controls.handleKey, { capture: true, signal });
    // Listened for on the window, because a drag may leave the board before it ends.
    window.addEventListener('pointermove', scroll.pointerMove, { signal });
    window.addEventListener('pointerup', scroll.pointerUp, { signal });
    window.addEventListener('pointercancel', scroll.pointerUp, { signal });
    view.mount({
      onBack: closeRankings,
      onMode: pressTab,
      onWheel: scroll.wheel,
      onPointerDown: scroll.pointerDown,
      onUserActivity: scroll.noteUser,
      onExitHint(event) {
        event.preventDefault();
        event.stopPropagation();
        closeRankings();
      },
      onAvatarError: renderer.replaceAvatarWithInitials,
      // Ids are compared as strings. One that is not in the current grid gives undefined, which
      // openWorldFromGrid ignores.
      onCommunityWorld: (worldId) =>
        openWorldFromGrid(visit.grid.find((world) => String(world.worldId) === worldId)),
    });
  }

  async function openRankings({ initialMode = 'scores', communityWorld }: OpenRankingsOptions = {}) {
    attractor.stop();
    board.cancel();
    cancelSwitch();
    bindInput();
    deps.applyI18n();

    const screen = menu();
    screen?.classList.remove('splash');
    deps.closeInventoryScreen();
    screen?.classList.remove('settings-open', 'campaign-worlds-open');
    screen?.classList.add('rankings-open');
    screen?.style.removeProperty('display');
    // By the time the frame comes, the screen may have been closed again, hence the check.
    deps.requestFrame(() => {
      if (isOpen()) view.section()?.focus({ preventScroll: true });
    });

    scroll.reset();
    const world = communityWorld?.worldId
      ? { worldId: String(communityWorld.worldId), name: String(communityWorld.name) }
      : null;
    // Changed in place, because the loader, the controls and the scroll hold this same object. An
    // unknown mode falls back to scores, and with isFromGrid false, closing leaves the screen at
    // once.
    Object.assign(visit, {
      mode: isRankingsMode(initialMode) ? initialMode : 'scores',
      communityWorld: world,
      isFromGrid: false,
      grid: [],
    });
    screen?.classList.toggle('rankings-community', showsCommunityWorld(visit));
    showTabs();
    scroll.toTop();
    await board.load();
  }

  return {
    get mode() {
      return visit.mode;
    },
    get switching() {
      return visit.isSwitching;
    },
    get loading() {
      return visit.isLoading;
    },
    get returnTimer() {
      return returnTimer;
    },
    openRankings,
    closeRankings,
    scheduleRankingsReturnToMenu: scheduleReturn,
    stopRankingsReturnTimer: stopReturnTimer,
    stopRankingsAutoScroll: scroll.stop,
    handleGamepad: controls.handleGamepad,
  };
}
