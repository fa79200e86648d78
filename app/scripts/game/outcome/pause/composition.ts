/*
 * Builds the parts of the pause menu from the game's ports and joins them. Pointer events from the
 * view choose an entry in the navigation and activate it in the session controller, which in turn
 * drives view, navigation and badge and calls back into the game. The parts refer to each other in
 * a circle, so the view receives callbacks that name the badge and the session before these exist.
 * Those callbacks must not run until this function has built everything.
 */
import type { GameplayControlPorts } from '../../../app/assemblies/engine/gameplay-control-assembly';
import { publishedLobby } from '../../../runtime/lobby-window';
import { type PauseLevelTitle, pauseLevelTitleParts } from './level-title';
import { createPauseNavigation, MENU_KEY_NAV_COOLDOWN_MS, type PauseNavigation } from './navigation';
import { createPauseSessionController, type PauseSessionController } from './session-controller';
import { createPauseSuccessBadge } from './success-badge';
import { createPauseViewController, type PauseViewController } from './view-controller';

/** The pause menu and the notice of a lost controller. */
export interface PauseRuntimeComposition {
  MENU_KEY_NAV_COOLDOWN_MS: number;
  /**
   * Handed out whole because selectedIndex and inputMode are getters; copied into this object,
   * they would stay at their first values.
   */
  _pauseNavigation: PauseNavigation;
  _pauseSessionController: PauseSessionController;
  _pauseViewController: PauseViewController;
  /**
   * This and the members below are taken from their controllers as bare functions, so the methods
   * behind them must work without a bound this.
   */
  showPauseMenu: PauseSessionController['show'];
  hidePauseMenu: PauseSessionController['hide'];
  activatePauseItem: PauseSessionController['activate'];
  _hideGamepadDisconnectDialog: PauseSessionController['hideGamepadDisconnect'];
  _pauseSelect: PauseNavigation['select'];
  _setPauseMenuInputMode: PauseNavigation['setInputMode'];
  _canPauseKeyNavigate: PauseNavigation['canKeyNavigate'];
  _pauseCardKeyNavigate: PauseNavigation['cardKeyNavigate'];
  _pauseLevelTitleParts(): PauseLevelTitle;
  _releasePauseView(): void;
}

export function createPauseRuntimeComposition(api: GameplayControlPorts): PauseRuntimeComposition {
  const { document, window, t: translate } = api;

  const navigation = createPauseNavigation({
    document,
    now: () => api.performance.now(),
    scrollCards: (direction) => api.scrollPauseActiveCards(direction),
  });
  // Shared by pointing and clicking, so both leave the menu in mouse mode with the entry under the
  // pointer selected.
  const point = (index: number) => {
    navigation.setInputMode('mouse');
    navigation.select(index);
  };
  const view = createPauseViewController({
    document,
    window,
    translate,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    cards: {
      // The card calls look up their method on api at the moment of the event, so a method that is
      // set or replaced after this composition is still the one used. requestFrame and
      // cancelFrame, by contrast, are read once, here.
      updateArrows: () => api.updatePauseActiveScrollArrows(),
      scroll: (direction) => api.scrollPauseActiveCards(direction),
      startDrag: (event) => api._startPauseActiveDrag(event),
      moveDrag: (event) => api._movePauseActiveDrag(event),
      endDrag: (event) => api._endPauseActiveDrag(event),
    },
    visibleItems: navigation.visibleItems,
    onPoint: point,
    // Selection has to come first: activate takes no index and acts on the entry the navigation
    // has selected.
    onActivate(index) {
      point(index);
      session.activate();
    },
    hideNotice: () => session.hideGamepadDisconnect(),
    refill: () => session.refill(),
    // Releasing the view also releases the card row, the navigation and the badge, so
    // _releasePauseView is enough for the four of them.
    onRelease() {
      api._pauseUpgradesView.release();
      navigation.release();
      badge.release();
    },
  });
  const badge = createPauseSuccessBadge({
    document,
    fetch: api.fetch,
    // Address, level key and locale are functions, so the badge can ask for the current values at
    // each update instead of keeping those from the start.
    statsApi: () => api.STATS_API,
    levelKey: () => api._currentLevelKey({ includeEditor: true, includePractice: true }),
    locale: () => api.localeForLang(),
    AbortSource: window.AbortController,
    isOpen: view.isActive,
  });

  // Reads the run's state at each call, so the title follows a change of level or mode. The
  // session and _pauseLevelTitleParts share this one function.
  const titleParts = () =>
    pauseLevelTitleParts({
      config: api._runProgress.activeLevelConfig,
      survival: api._runMode.survival,
      survivalLevel: api._survivalProgress.level,
      level: api._runProgress.level,
      translate,
    });

  const session: PauseSessionController = createPauseSessionController({
    document,
    runMode: api._runMode,
    completion: api._levelCompletionState,
    jackpot: api._jackpotRuntimeState,
    editorMode: api._editorMode,
    view,
    navigation,
    badge,
    titleParts,
    renderActiveCards: () => api.renderPauseActiveCards(),
    resetControllerRepeat: () => api._controllerInputState.resetRepeat(),
    // Ends held moves, held drops, the touch gesture and the buffered move together, so that no
    // input begun before the pause carries on behind the menu or after it.
    stopGameplayInput() {
      api._closeVersusQuickMessageWheel();
      api._stopHeldMove();
      api._stopFastDropHold();
      api._stopMouseFastDrop();
      api._finishTouchGameplayGesture();
      api._clearBufferedMove();
    },
    pauseMusic: () => api.ZUZeziz.pause(),
    resumeMusic: () => api.ZUZeziz.resume(),
    clearFocusPause: () => api._appFocusSession.clearPausedFlag(),
    playDisconnectSound: () => api.playGamepadDisconnectSound(),
    playReconnectSound: () => api.playGamepadReconnectSound(),
    pauseJackpot: () => api._pauseJackpotForMenu(),
    resumeJackpot: () => api._resumeJackpotAfterPause(),
    cancelJackpot: () => api._cancelJackpotSequenceForExit(),
    resumeGameplay: () => api.resumeGameplayIfNotPaused(),
    saveSoloRun: () => api._saveSoloRunBeforeAbandon(),
    resetCampaignMap: () => api.resetCampaignWorldsScreenState(),
    returnToEditor: () => api._returnToEditor(),
    returnFromPractice: (reason) => api.returnFromPractice(reason),
    // goOn is what the session wants done once the match is left; it is passed along so that
    // _leaveMatch decides when it runs.
    leaveMatch: (goOn) => api._leaveMatch(goOn),
    showStartScreen: (options) => api.showStartScreen(options),
    playMenuMusic: () => api.playMainMenuMusic(),
    openSettings: (returnTarget) => api.openSettings(returnTarget),
    // Looked up at each call, so a lobby published after the composition is found too.
    lobby: () => publishedLobby(window),
  });

  return {
    MENU_KEY_NAV_COOLDOWN_MS,
    _pauseNavigation: navigation,
    _pauseSessionController: session,
    _pauseViewController: view,
    showPauseMenu: session.show,
    hidePauseMenu: session.hide,
    activatePauseItem: session.activate,
    _hideGamepadDisconnectDialog: session.hideGamepadDisconnect,
    _pauseSelect: navigation.select,
    _setPauseMenuInputMode: navigation.setInputMode,
    _canPauseKeyNavigate: navigation.canKeyNavigate,
    _pauseCardKeyNavigate: navigation.cardKeyNavigate,
    _pauseLevelTitleParts: titleParts,
    _releasePauseView: view.release,
  };
}
