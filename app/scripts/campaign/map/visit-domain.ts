/*
 * Wires the pieces of one map visit together and offers them as a single object. The cover, the
 * route's motion, the popover and the practice navigation are built first, and the flow and the
 * screen controller take functions from them. Pieces that need the flow earlier reach it through
 * arrow functions, which must not be called before this setup has finished. They work on the
 * session and services that come in through `ports`. The screen controller is made on the first
 * opening and dropped by a completed close or a reset, so its presence stands for the visit.
 */
import { createCampaignFlow } from './campaign-flow';
import type { CampaignFlow } from './campaign-flow-types';
import { levelCoverTitle } from './level-cover-title';
import { isMapOpen } from './map-hooks';
import { createMapLevelTransition } from './map-level-transition';
import { createCampaignMapNavigation } from './map-navigation';
import { type CampaignMapScreenController, createCampaignMapScreenController } from './map-screen-controller';
import { mountCampaignMapView, releaseCampaignMapView } from './map-view';
import { createCampaignPracticeNavigation } from './practice/practice-navigation';
import { createCampaignPracticePopoverView } from './practice/practice-popover-view';
import { createCampaignRouteDrag } from './route/route-drag';
import { createCampaignRouteFocus } from './route/route-focus';
import { campaignRouteCenterX, campaignRouteClampX } from './route/route-geometry';
import { createCampaignRouteMotion } from './route/route-motion';
import type {
  CampaignMapNavigation,
  CampaignMapOpenOptions,
  CampaignPracticeNavigation,
  CampaignPracticePopoverView,
  CampaignRouteFocus,
} from './types';
import type { CampaignMapRuntimePorts } from './visit-ports';
import { createCampaignWorldAdvanceTransition } from './world-advance-transition';

/** One visit to the map, from its opening until it closes or a game takes the screen. */
export interface CampaignMapRuntimeDomain {
  readonly navigation: CampaignMapNavigation;
  readonly flow: CampaignFlow;
  readonly routeFocus: CampaignRouteFocus;
  readonly practiceNavigation: CampaignPracticeNavigation;
  readonly popoverView: CampaignPracticePopoverView;
  /**
   * True from the call of `openScreen`, even while the screen still darkens and the map isn't open
   * yet.
   */
  readonly screenMounted: boolean;
  /** Between two levels the map opens behind a cover; the answer settles when that has lifted. */
  openScreen(options?: CampaignMapOpenOptions): Promise<void> | undefined;
  /** Does nothing while a start or a jump of the pawn is under way. */
  closeScreen(): void;
  /** A level whose start is under way doesn't begin any more. */
  cancelDeparture(): void;
  /** Makes way for a game. The cover of its start stays. */
  resetScreen(): void;
}

/**
 * How long `waitForTransition` keeps the flow waiting, in milliseconds.
 */
const PRACTICE_START_MS = 560;

export function createCampaignMapRuntimeDomain(ports: CampaignMapRuntimePorts): CampaignMapRuntimeDomain {
  const { document, session, journey, progress, sounds } = ports;
  const { requestFrame, startTimeout, cancelTimeout } = ports;
  const { setCampaignWorldAccent, updateCampaignWorldHint } = ports.presentation;
  // Taken off their object, here and in the lines above, so these functions have to work without
  // `this`.
  const { isPracticeMode, worldForLevel, worlds: getWorlds } = journey;

  // Evaluated on each call, so a change of the session's flag or of the permission counts at once.
  // The flag alone isn't enough.
  const isPreview = () => session.unlockAllPreview && ports.canUseUnlockPreview();
  // Wider than `isPracticeMode`: levels can also be chosen in the preview. Which of the two a
  // piece receives decides whether it treats the preview like practice.
  const selectsLevels = () => isPracticeMode() || isPreview();

  const cover = createMapLevelTransition({
    document,
    requestFrame,
    startTimeout,
    cancelTimeout,
    levelTitle: (globalLevel) => levelCoverTitle(globalLevel, { t: ports.t, worldForLevel }),
    paintGameplayFrame: ports.paintGameplayFrame,
  });
  // Gets `selectsLevels` under the name `isPracticeMode`, so the preview counts as practice for
  // the route's motion. The popover below gets the strict test.
  const routeMotion = createCampaignRouteMotion({ ...ports, isPracticeMode: selectsLevels });
  const popoverView = createCampaignPracticePopoverView({ ...ports, isPracticeMode });
  const routeFocus = createCampaignRouteFocus({
    ...ports,
    routeMotion,
    isCampaignPracticeMode: isPracticeMode,
    getCampaignJourneyWorlds: getWorlds,
  });
  const { freezeCampaignRouteTransform, focusCampaignRouteOnSelected } = routeFocus;

  const runWorldAdvance = createCampaignWorldAdvanceTransition({
    document,
    session,
    routeMotion,
    requestFrame,
    renderMap: ports.renderMap,
    campaignWorldForGlobalLevel: worldForLevel,
    setCampaignWorldAccent,
    updateCampaignWorldHint,
    campaignRouteCenterX,
    campaignRouteClampX,
    freezeCampaignRouteTransform,
    playCampaignWorldUnlockSound: sounds.playCampaignWorldUnlockSound,
    playInfernoRevealSound: sounds.playCampaignInfernoRevealSound,
    playCampaignWorldSelectSound: sounds.playCampaignWorldSelectSound,
    playPawnJump: sounds.playCampaignPracticeAdvanceSound,
  });
  const practiceNavigation = createCampaignPracticeNavigation({
    document,
    session,
    popoverView,
    requestFrame,
    levelsPerWorld: ports.levelsPerWorld,
    getCampaignMapWorlds: getWorlds,
    isCampaignPracticeMode: isPracticeMode,
    campaignMaxUnlockedGlobalLevel: progress.maxUnlockedGlobalLevel,
    campaignWorldForGlobalLevel: worldForLevel,
    campaignWorldStartGlobalLevel: progress.worldStartGlobalLevel,
    campaignTotalLevels: progress.totalLevels,
    canUseCampaignUnlockPreview: ports.canUseUnlockPreview,
    setCampaignPracticeInputMode: popoverView.setInputMode,
    setCampaignWorldAccent,
    updateCampaignWorldHint,
    focusCampaignRouteOnSelected,
    playCampaignPracticeAdvanceSound: sounds.playCampaignPracticeAdvanceSound,
    playMenuConfirmSound: sounds.playMenuConfirmSound,
    // `flow` is a constant declared further down. The arrow function reads it when called; passing
    // `flow.startWorld` itself would throw while the domain is being built.
    startPracticeWorld: (worldId, options) => flow.startWorld(worldId, options),
    startPracticeLevel: (globalLevel, options) => flow.startLevelAt(globalLevel, options),
  });
  const routeDrag = createCampaignRouteDrag({
    ...practiceNavigation,
    document,
    // Called on its object, because the browser's `now` fails when it is detached from
    // `performance`.
    now: () => ports.window.performance.now(),
    canNavigateLevels: selectsLevels,
    setCampaignPracticeInputMode: popoverView.setInputMode,
    freezeCampaignRouteTransform,
  });
  const navigation = createCampaignMapNavigation({
    ...practiceNavigation,
    document,
    session,
    isCampaignPracticeMode: isPracticeMode,
    isAutoRaceMap: () => Boolean(session.autoContinue),
    // The preview outside practice. In practice this is false even with the preview on.
    isAdminCampaignSelection: () => !isPracticeMode() && isPreview(),
    _canUseTestingShortcuts: ports.canUseTestingShortcuts,
    setCampaignPracticeInputMode: popoverView.setInputMode,
    _attractorReset: ports.resetAttractor,
    toggleCampaignUnlockAllPreview: journey.toggleUnlockAllPreview,
    startPracticeWorld: (worldId, options) => flow.startWorld(worldId, options),
    startPracticeLevel: (globalLevel, options) => flow.startLevelAt(globalLevel, options),
    startSelectedCampaignWorld: () => flow.startSelectedWorld(),
    closeCampaignWorldsScreen: closeScreen,
    // Read when asked, since the session can change after this wiring.
    canGoBack: () => session.allowBack,
    _isBackActionKey: ports.isBackActionKey,
    isCampaignWorldStartKey: ports.isWorldStartKey,
    getAudioCtx: ports.getAudioCtx,
  });
  // Has to come after the practice navigation, whose functions it takes directly and not through
  // arrow functions.
  const flow: CampaignFlow = createCampaignFlow({
    ...ports,
    isPracticeMode,
    getWorlds,
    worldStartGlobalLevel: progress.worldStartGlobalLevel,
    totalLevels: progress.totalLevels,
    // In the preview the last level of the campaign counts as reached, whatever the player's
    // progress says.
    maxUnlockedGlobalLevel: () => (isPreview() ? progress.totalLevels() : progress.maxUnlockedGlobalLevel()),
    // The timer's handle is dropped, so nothing here can cut the wait short: it settles after 560
    // ms even if the map has closed in the meantime.
    waitForTransition: () => new Promise<void>((resolve) => void startTimeout(resolve, PRACTICE_START_MS)),
    nudgeDenied: practiceNavigation.nudgeCampaignPracticeDenied,
    showKeyboardPopover: practiceNavigation.showCampaignPracticeKeyboardPopover,
    clearPopover: popoverView.clear,
    getAudioContext: ports.getAudioCtx,
    playConfirmSound: sounds.playMenuConfirmSound,
    departToLevel: cover.run,
    setWorldAccent: setCampaignWorldAccent,
    freezeRoute: freezeCampaignRouteTransform,
  });

  // Null means that no visit is under way. `openScreen` fills it, `closeScreen` and `resetScreen`
  // empty it.
  let screen: CampaignMapScreenController | null = null;
  /** The screen darkens, and the map isn't open yet. */
  let isEntering = false;

  const createScreen = () =>
    createCampaignMapScreenController({
      ...ports,
      routeDrag,
      routeMotion,
      mountView: mountCampaignMapView,
      releaseView: releaseCampaignMapView,
      onKeydown: navigation.handleCampaignWorldScreenKeydown,
      onClick: navigation.handleCampaignWorldScreenClick,
      isPracticeMode,
      maxUnlockedLevel: progress.maxUnlockedGlobalLevel,
      worldStartLevel: progress.worldStartGlobalLevel,
      worldForGlobalLevel: worldForLevel,
      getWorlds,
      scheduleRouteLayout: routeFocus.scheduleCampaignRouteLayout,
      runWorldAdvance,
      showPracticePopover: practiceNavigation.showCampaignPracticeKeyboardPopover,
      clearPracticePopover: popoverView.clear,
      cancelPracticeStart: flow.cancelPracticeStart,
      departToLevel: cover.run,
    });

  // A function declaration, so the navigation above can already take it. It can also run while the
  // map is still being entered: no map is open then, and the cover is cancelled.
  function closeScreen(): void {
    practiceNavigation.cancelPawnJump();
    screen?.close();
    // The page decides whether closing worked. If the map is still open the visit goes on, and
    // cover, screen and `onClosed` are left alone.
    if (isMapOpen(document)) return;
    cover.cancel();
    isEntering = false;
    screen = null;
    ports.onClosed();
  }

  return {
    navigation,
    flow,
    routeFocus,
    practiceNavigation,
    popoverView,
    // A getter, because a plain property would keep the value from the moment this object was
    // built.
    get screenMounted() {
      return screen !== null;
    },

    openScreen(options = {}) {
      // A second opening during the same visit uses the controller that is already there.
      screen ??= createScreen();
      const { open } = screen;
      // Undefined, null and NaN open the map at once and answer undefined. A number such as 7
      // sends the opening through the cover.
      if (!Number.isFinite(options.transitionToGlobalLevel)) {
        open(options);
        return undefined;
      }
      // Set before the cover starts, so that a reset in the meantime knows there is an entry to
      // call off.
      isEntering = true;
      return cover.enterMap(() => {
        // Cleared before `open`: from here on a reset leaves the cover alone.
        isEntering = false;
        open(options);
      });
    },

    closeScreen,
    cancelDeparture: cover.cancel,

    // Unlike `closeScreen` it doesn't check whether the map is still open, and it doesn't report
    // through `onClosed`.
    resetScreen() {
      practiceNavigation.cancelPawnJump();
      // The map would open over whatever comes now.
      if (isEntering) cover.cancel();
      isEntering = false;
      screen?.reset();
      // The next opening builds a new controller.
      screen = null;
    },
  };
}
