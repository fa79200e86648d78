/*
 * Wires the keyboard, pointer, aim and focus controllers of a game together and hands back the few
 * methods and objects other code calls. Key events enter through one router and go on to the key
 * actions or the hold runtime; pointer events enter through the two canvas controllers, and those
 * on the game canvas go to the mouse session, which asks the aim controller for routes. The
 * controllers depend on one another in circles, so many ports are closures that look up their
 * partner when called, not when built. Such a closure must not run before the factory has passed
 * the partner's declaration. Run mode, current piece and board size are shared by reference and
 * read afresh.
 */
import type { AppFocusSession } from '../../../audio/app-focus-session';
import {
  createGameplayModeViewSession,
  type GameplayModeViewSession,
} from '../../../game/engine/gameplay-mode-views';
import type { MoveDirection } from '../../../game/piece/types';
import type { AppFocusListeners } from '../../../input/app-focus-listeners';
import { createCrossDialogKeyboardRouter } from '../../../input/cross-dialog-keyboard';
import { createGameKeyboardRouter, type GameKeyboardRouter } from '../../../input/game-keyboard-router';
import { createGameplayHoldRuntime, type GameplayHoldRuntime } from '../../../input/gameplay-hold-runtime';
import { createGameplayKeyActionRuntime } from '../../../input/gameplay-key-action-runtime';
import {
  createGameplayCanvasPointerController,
  type GameplayCanvasPointerController,
  isTouchPointer,
} from '../../../input/pointer/gameplay-canvas-pointer';
import {
  createMouseAimController,
  type MouseAimController,
} from '../../../input/pointer/mouse-aim-controller';
import { mountMouseAimView, releaseMouseAimView } from '../../../input/pointer/mouse-aim-markup';
import {
  createMouseGameplaySession,
  type MouseGameplaySession,
  TOUCH_HARD_DROP_MAX_DURATION_MS,
  TOUCH_HARD_DROP_MIN_DISTANCE_PX,
} from '../../../input/pointer/mouse-gameplay';
import { ANVIL_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { extendPorts } from '../../../runtime/extend-ports';
import { activeChallenge } from '../../../runtime/lobby-window';
import type { VersusOpponentPointerController } from '../../../versus/opponent-input-types';
import {
  latestLiveOpponentInvader,
  opponentCanvasPointToStage,
} from '../../../versus/rival/board/aim-geometry';
import { createVersusOpponentAimRoute } from '../../../versus/rival/board/aim-route';
import {
  findOpponentCanvas,
  mountVersusOpponentView,
  releaseVersusOpponentView,
} from '../../../versus/rival/board/opponent-view';
import { createVersusOpponentPointerController } from '../../../versus/rival/board/pointer-controller';
import {
  mountVersusQuickWheelView,
  releaseVersusQuickWheelView,
} from '../../../versus/rival/people/quick-wheel-view';
import type { GameplayControlPorts } from '../engine/gameplay-control-assembly';
import { wireAppFocus } from './app-focus-wiring';
import { createOpponentTransfer } from './opponent-transfer';

/** One column of a piece that walks to the place that was clicked. */
export const CLICK_MOVE_INTERVAL_MS = 80;

/** Everything through which keyboard, mouse and touch reach a running game. */
export interface InputRuntimeComposition {
  _appFocusListeners: AppFocusListeners;
  _appFocusSession: AppFocusSession;
  _gameKeyboardRouter: GameKeyboardRouter;
  _gameplayCanvasPointer: GameplayCanvasPointerController;
  _gameplayModeViews: GameplayModeViewSession;
  /**
   * One object handed out once, while the factory's own closures read hold.input at each call.
   * Both see the same keys only as long as the hold runtime changes this object in place and does
   * not replace it.
   */
  _heldGameplayInput: GameplayHoldRuntime['input'];
  _versusOpponentPointer: VersusOpponentPointerController;
  /** Whenever there is a new canvas. */
  _bindGameplayCanvasPointer(): void;
  _cancelKeyboardGameplayForAdminBot: GameplayHoldRuntime['cancelForAdminBot'];
  _cancelMouseGameplayForAdminBot: MouseGameplaySession['cancelForAdminBot'];
  _finishTouchGameplayGesture: MouseGameplaySession['finishTouchGesture'];
  _releaseMouseAimSessionView: MouseAimController['release'];
  _restorePhysicalKeyboardGameplayHolds: GameplayHoldRuntime['restorePhysical'];
  _startHeldMove: GameplayHoldRuntime['startMove'];
  _stopClickMove: MouseGameplaySession['stopClickMove'];
  _stopFastDropHold: GameplayHoldRuntime['stopFastDrop'];
  _stopHeldMove: GameplayHoldRuntime['stopMove'];
  _stopMouseFastDrop: MouseGameplaySession['stopFastDrop'];
  _syncHeldFastDrop: GameplayHoldRuntime['syncFastDrop'];
  _syncMouseFastDropForCurrent: MouseGameplaySession['syncFastDropForCurrent'];
  /**
   * Takes the caller's time, and moves the canvas pointer on before it updates the guide.
   */
  _updateMouseAimGuide: MouseAimController['update'];
}

/** Listeners are bound in the order in which they may take a key: the open dialog's first, then the game's. */
export function createInputRuntimeComposition(api: GameplayControlPorts): InputRuntimeComposition {
  // These holders are kept as objects because their fields change during play. Destructuring a
  // level deeper, to running or cols, would freeze the value found at composition.
  const {
    document,
    _runMode: runMode,
    _gameBoard: gameBoard,
    _boardDimensions: dimensions,
    _pauseSessionController: pauseSession,
  } = api;
  // Wrapped because performance.now fails when it is called without its owner. Key actions, mouse
  // session and opponent pointer take this same clock, so their times can be compared.
  const now = () => api.performance.now();
  const showPauseMenu = () => api.showPauseMenu();
  const isRunning = () => runMode.running;
  const isPaused = () => runMode.paused;
  const isDemo = () => runMode.demo;
  const isAdminBot = () => runMode.adminBot;
  // A function, so that a board of another width is picked up without building the controllers
  // again.
  const cols = () => dimensions.cols;
  const halfWidth = () => dimensions.halfWidth;
  // There may be no piece at the moment, so users of this must allow for a missing value, as
  // pointerDrops does below.
  const current = () => gameBoard.current;
  // Names hold before its declaration. That works because the body runs later; a call made before
  // hold is assigned would throw a ReferenceError.
  const isDropHeld = () => hold.input.downHeld;

  // Built ahead of the game router, which takes it as a plain value and not through a closure.
  const crossDialogKeyboard = createCrossDialogKeyboardRouter({
    document,
    isBackActionKey: api._isBackActionKey,
    isPublicNameEditing: () => api._publicNameController.isEditing(),
    cancelPublicNameEdit: () => api._cancelPublicNameEdit(),
    closeSettings: () => api.closeSettings(),
    closeWorldScores: () => api.closeWorldScoresModal(),
    adminRerollXp: () => api._adminRerollLegendaryExperienceCards(),
    // With void the callback returns nothing, so the router can neither wait for the result nor
    // branch on it. The same holds for the other void ports.
    rerollXp: () => void api._rerollExperienceCards(),
    actionFocus: () => api._xpState.actionFocus,
    moveExperienceActionFocus: (step) => api._moveExperienceActionFocus(step),
    experienceKbIndex: () => api._xpState.kbIdx,
    setExperienceKbIndex: (index) => api._setExperienceKbIdx(index),
    experienceActionButtons: () => api._experienceActionButtons(),
    setExperienceActionFocus: (name) => api._setExperienceActionFocus(name),
    // Gives null both when no roll is pending and when the index lies past its end: with three
    // cards, index 3 reads undefined and becomes null.
    pendingCard: (index) => api._cardState.pendingCardRoll?.[index] ?? null,
    selectXpCard: (index, card) => api._selectXPCard(index, card),
    closeExperienceDialog: () => api._closeExperienceDialog(),
    closeHighscore: (reason) => api.closeHsModal(reason),
    overlayAction: () => api._resultOverlays.primaryAction(),
    secondaryOverlayAction: () => api._resultOverlays.secondaryAction(),
  });

  // Adds to the api what key actions need from this factory. The hold runtime does not exist yet,
  // so its input is given as a function; writing hold.input as a value here would throw at once.
  const keyActionPorts = extendPorts(api, {
    now,
    pause: showPauseMenu,
    cycleBot: () => void api._cycleAdminBotMode(),
    heldInput: () => hold.input,
    startHeldMove: (direction: MoveDirection) => hold.startMove(direction),
    random: Math.random,
  });
  const keyActions = createGameplayKeyActionRuntime(keyActionPorts);

  /** The start screen covers a game that nobody has ended. */
  function stopSessionAtStartScreen(): void {
    // Flags are cleared before the calls below, so whatever those calls trigger already finds a
    // game that is neither running nor paused. Demo mode goes through its setter instead of a
    // direct write to runMode.
    runMode.running = false;
    runMode.paused = false;
    api._setDemoMode(false);
    api._resetAdminBotState();
    api._setDemoPromptVisible(false);
    api._cancelLevelIntro();
    api._pauseViewController.deactivate();
  }

  // Ports given as bare references, such as consume, are read from the api once, here. Those
  // wrapped in arrows look the member up at each call and so follow a later change of it.
  const keyboard = createGameKeyboardRouter({
    document,
    consume: api._consumeGameplayKey,
    isBackKey: api._isBackKey,
    isBackActionKey: api._isBackActionKey,
    isGameplayPauseKey: api._isGameplayPauseKey,
    isAdminSilentPauseKey: api._isAdminSilentPauseKey,
    isAdminBotGameplayKey: api._isAdminBotGameplayKey,
    isRunning,
    isPaused,
    isDemo,
    isCoop: () => runMode.coop,
    isEditorPlayMode: () => api._editorMode.playtest,
    isAdminBotMode: isAdminBot,
    isSpecialIntroActive: () => api._specialIntroSession.active,
    handleFullscreenShortcut: api._handleFullscreenShortcut,
    crossDialogKeyboard,
    handleOpponentItemsKeyDown: (event) => api._handleVersusOpponentItemsKeyDown(event),
    handleOpponentItemsKeyUp: (event) => api._handleVersusOpponentItemsKeyUp(event),
    handleOpponentShortcut: (event) => api._handleVersusOpponentKeyboardShortcut(event),
    handleQuickMessageKeyDown: (event) => api._handleVersusQuickMessageKeyDown(event),
    handleQuickMessageKeyUp: (event) => api._handleVersusQuickMessageKeyUp(event),
    // Browsers hold sound back until the user has acted, and a key press counts as such an act, so
    // the router is given a way to ask for the audio context.
    unlockAudio: () => void api.getAudioCtx(),
    pauseForAdmin: () => void api._pauseGameplayLoopForAdmin(),
    resumeAfterAdmin: () => void api._resumeGameplayLoopAfterAdmin(),
    stopDemo: () => api._stopGameplayDemo({ showMenu: true, playMusic: true }),
    stopSessionAtStartScreen,
    isVersusPauseOpen: () => pauseSession.versusPauseOpen,
    isGamepadDisconnectDialogOpen: () => pauseSession.gamepadDisconnectOpen,
    hideGamepadDisconnectDialog: () => void api._hideGamepadDisconnectDialog(),
    showPauseMenu,
    hidePauseMenu: () => api.hidePauseMenu(),
    setPauseMenuInputMode: (mode) => api._setPauseMenuInputMode(mode),
    canPauseKeyNavigate: (direction) => api._canPauseKeyNavigate(direction),
    pauseSelect: (index) => void api._pauseSelect(index),
    pauseSelectedIndex: () => api._pauseNavigation.selectedIndex,
    pauseCardKeyNavigate: (event, direction) => void api._pauseCardKeyNavigate(event, direction),
    activatePauseItem: () => api.activatePauseItem(),
    // The router learns only whether a key is pending, not which one.
    hasPendingCoopLevelAdvanceKey: () => Boolean(api._pendingCoopLevelAdvanceKey()),
    bonusPhase: () => api._bonusSequence.phase,
    isLevelCompleteWaitingForSpace: () => api._levelCompletionState.waitingForSpace,
    handleLevelCompleteAdvanceInput: () => void api._handleLevelCompleteAdvanceInput(),
    gameplayKeyActions: keyActions,
    stopHeldMove: () => hold.stopMove(),
    stopFastDropHold: () => hold.stopFastDrop(),
    restorePhysicalKeyboardGameplayHolds: () => void hold.restorePhysical(),
  });

  // Listeners on one target and phase run in the order of their registration. Swapping this with
  // the next line could let the game act on a key before an open dialog has had its chance to take
  // it.
  api._globalDialogRuntime.install();
  // Bound although hold and mouse are still unassigned: the factory runs to its end without a
  // pause, so no key event can arrive in between. An await placed below this line would break
  // that.
  keyboard.bindKeyDown();

  // Keyboard counterpart of the mouse session. Both get the same interval functions and step the
  // same piece, which is why each is given a view of what the other is doing.
  const hold = createGameplayHoldRuntime({
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    repeatMs: api.HORIZONTAL_REPEAT_INTERVAL_MS,
    runMode,
    gameBoard,
    horizontalMotion: api._horizontalMotionState,
    gamepadGameplay: api._gamepadGameplay,
    invasionState: api._versusInvasionState,
    earthquakeSession: api._earthquakeSession,
    bombEarthquakeQueue: api._bombEarthquakeQueue,
    latestPhysicalHold: api._latestPhysicalKeyboardGameplayHold,
    // Outside versus and coop the answer is false and the control key is not even asked about. In
    // versus with control held it is true.
    choosesMessage: () => (runMode.versus || runMode.coop) && api._gameplayKeyboardHolds.control(),
    horizontalDirection: (direction) => api._versusHorizontalInputDirection(direction),
    setPortalSlideDir: (direction) => void api._setPortalSlideDirFromInput(direction),
    moveLeft: (fromBuffer) => void api.moveLeft(fromBuffer),
    moveRight: (fromBuffer) => void api.moveRight(fromBuffer),
    // Lets the hold runtime end a walk begun by a click, so that two timers need not pull one
    // piece in different directions.
    stopClickMove: () => mouse.stopClickMove(),
    startFastDrop: () => api.startFastDrop(),
    markKeyboardInput: () => api._markKeyboardGameplayInput(),
    sendInvasionControl: (action) => api._sendVersusInvasionControl(action),
    clearBufferedMove: () => api._clearBufferedMove(),
    // True while a pointer holds the fast drop and the piece is still in the column where that
    // began: drop column 4 and piece column 4 give true, and after a step to 5 it is false. The
    // test is against null because 0 is a valid pointer id. A missing piece yields undefined,
    // which equals no column number.
    pointerDrops: () => mouse.fastDropPointerId !== null && mouse.fastDropCol === current()?.col,
  });

  // Gets the same click interval as the mouse session, so a predicted route and the real walk
  // count with one speed: three steps at 80 ms span 240 ms. Giving only one of them another value
  // would make the guide disagree with the piece.
  const aim = createMouseAimController({
    document,
    rows: BOARD_ROWS,
    cols,
    halfWidth,
    halfHeight: api.HH,
    portalType: PORTAL_TYPE,
    anvilType: ANVIL_TYPE,
    bufferedMoveDurationMs: api.BUFFERED_MOVE_DURATION_MS,
    clickMoveIntervalMs: CLICK_MOVE_INTERVAL_MS,
    getCamera: () => api._gameplayCamera.camera,
    getCurrent: current,
    getGrid: () => gameBoard.grid,
    currentY: () => api.currentY(),
    cellBlocksCurrentAt: (row, col) => api.cellBlocksCurrentAt(row, col),
    canMoveCurrentToAtY: (col, y) => api.canMoveCurrentToAtY(col, y),
    blockRowsAtY: (y) => api.blockRowsAtY(y),
    cellPos: api.cellPos,
    stagePointFromWorld: api.stagePointFromWorld,
    clientToBodyPoint: api.clientToBodyPoint,
    rectToBodyRect: api.rectToBodyRect,
    isPushEffectEnabled: () => api._isPushEffectEnabled(),
    downHeld: isDropHeld,
    // Closes a circle: the mouse session below takes predictRoute and setVisible from this
    // controller, while this one reads the session's pointer and hover column. Only the closures
    // make it possible to build one before the other.
    fastDropPointerId: () => mouse.fastDropPointerId,
    hoverCol: () => mouse.hoverCol,
    currentFallCellsPerSecond: () => api.currentFallCellsPerSecond(),
    normalFallCellsPerSecond: () => api.normalFallCellsPerSecond(),
    isRunning,
    isPaused,
    isDemo,
    isAdminBot,
    earthquakeActive: () => Boolean(api._earthquakeSession.state),
    // Here state is a method, whereas the earthquake session above has it as a property. Without
    // the call, Boolean would see the function itself and be true at all times.
    bombEarthquakeActive: () => Boolean(api._bombEarthquakeQueue.state()),
    predictOpponentRoute: (time) => opponentRoute.predict(time),
    mountView: mountMouseAimView,
    releaseView: releaseMouseAimView,
  });

  // Shared by the aim route and the opponent pointer, so what is predicted and what is carried out
  // rest on the same plan and the same outbound piece.
  const transfer = createOpponentTransfer(api);
  // Also used by both: the shown width of the rival's board may depend on the time, and route and
  // pointer should convert columns by the same number.
  const displayedOpponentCols = (time: number, logicalCols: number): number =>
    api._versusOpponentDisplayedCols(time, logicalCols);
  const opponentRoute = createVersusOpponentAimRoute({
    document,
    getOutbound: transfer.outbound,
    getOpponentSample: () => api._versusOpponentUiSession.sample(),
    // The pointer controller is declared further down, hence the closure.
    getPointerCol: () => opponentPointer.pointerCol,
    isRunning,
    getCurrent: current,
    currentY: () => api.currentY(),
    normalFallCellsPerSecond: () => api.normalFallCellsPerSecond(),
    // Picks the invader by the id of the outbound piece; with nothing outbound the id is
    // undefined.
    latestInvader: (board) => latestLiveOpponentInvader(board, transfer.outbound()?.activePieceId),
    transferPlan: transfer.plan,
    displayedCols: displayedOpponentCols,
    landingRow: (...place) => api._versusOpponentAimLandingRow(...place),
    cellBlocked: (...place) => api._versusOpponentAimCellBlocked(...place),
    // Looks the stage element up at each conversion, so a replaced stage is found; if there is
    // none, null is passed on.
    canvasPointToStage: (canvas, canvasX, canvasY) =>
      opponentCanvasPointToStage({
        canvas,
        canvasX,
        canvasY,
        stage: document.getElementById('stage'),
        clientToBodyPoint: api.clientToBodyPoint,
        rectToBodyRect: api.rectToBodyRect,
      }),
    stagePointFromWorld: api.stagePointFromWorld,
    rowsFallback: BOARD_ROWS,
    camHeight: api.CAM_H,
    colsFallback: cols,
    halfWidth,
  });

  // Every mount is paired with a release, and a new view that holds listeners or render state
  // needs both.
  const modeViews = createGameplayModeViewSession({
    document,
    mountMouseAim: aim.mount,
    releaseMouseAim: aim.release,
    mountOpponent: mountVersusOpponentView,
    releaseOpponent: releaseVersusOpponentView,
    renderOpponentPanel: () => api._renderVersusOpponentAvatars(activeChallenge(api.window)),
    // Searches for the canvas when binding, since the opponent view is mounted on demand. A canvas
    // looked up here could be missing or belong to a view already released.
    bindOpponentPointer: () => opponentPointer.bind(findOpponentCanvas(document)),
    releaseOpponentPointer: () => opponentPointer.release(),
    releaseOpponentRenderState: () => api._releaseVersusOpponentRenderState(),
    mountQuickWheel: mountVersusQuickWheelView,
    releaseQuickWheel: releaseVersusQuickWheelView,
    applyI18n: () => api.applyI18n(),
  });

  // Takes the aim methods as direct references, which works only because aim is assigned by now.
  const mouse = createMouseGameplaySession({
    document,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    cols,
    clickMoveIntervalMs: CLICK_MOVE_INTERVAL_MS,
    now,
    current,
    isRunning,
    isAdminBot,
    downHeld: isDropHeld,
    startFastDrop: () => api.startFastDrop(),
    hardDrop: () => void api.hardDrop(),
    moveLeft: () => void api.moveLeft(),
    moveRight: () => void api.moveRight(),
    setPortalSlideDirFromInput: (direction) => void api._setPortalSlideDirFromInput(direction),
    predictMouseAimRoute: aim.predictRoute,
    setMouseAimGuideVisible: aim.setVisible,
  });

  // Sits in front of the mouse session and gets its column from aim, so a click and the guide
  // translate the same client position in the same way.
  const canvasPointer = createGameplayCanvasPointerController({
    mouse,
    isRunning,
    isDemoMode: isDemo,
    isAdminBot,
    cols,
    clientToBodyPoint: api.clientToBodyPoint,
    colFromClientX: aim.colFromClientX,
    // Passes the column under the pointer through a versus function before use, as
    // horizontalDirection does for keys. A change to one of these mappings should be checked
    // against the other.
    horizontalTargetCol: (col) => api._versusHorizontalInputTargetCol(col),
    canRotateCurrentBlock: () => api._canRotateCurrentBlock(),
    rotateCurrentBlockClockwise: () => void api._rotateCurrentBlockClockwise(),
    setPointerInputActive: () => api._setPointerInputActive(),
    showPauseMenu,
  });

  // Uses the distance and duration limits exported beside the mouse session, so a hard-drop swipe
  // is measured alike on both boards.
  const opponentPointer = createVersusOpponentPointerController({
    cols,
    rows: BOARD_ROWS,
    camHeight: api.CAM_H,
    hardDropMinDistancePx: TOUCH_HARD_DROP_MIN_DISTANCE_PX,
    hardDropMaxDurationMs: TOUCH_HARD_DROP_MAX_DURATION_MS,
    now,
    // Undefined as long as there is no sample of the rival's board.
    remoteMeta: () => transfer.opponentBoard()?.meta,
    displayedCols: displayedOpponentCols,
    outbound: transfer.outbound,
    isRunning,
    isTouchPointer,
    setPointerInputActive: () => api._setPointerInputActive(),
    sendControl: (action, extras) => api._sendVersusInvasionControl(action, extras),
    transferPlan: transfer.plan,
    moveIntoOpponent: transfer.moveInto,
  });

  // Comes after every controller is built; listeners for key releases registered by a step above
  // would run before this one.
  keyboard.bindKeyUp();

  // Needs keyActions, hold and mouse as finished values, not closures, so it cannot move above
  // their declarations.
  const focus = wireAppFocus(api, { keyActions, hold, mouse });

  // Methods are handed out detached from their controllers: called as a member of this result,
  // hold.stopMove gets the result as its this. Controllers listed here therefore must not rely on
  // this.
  return {
    _appFocusListeners: focus.listeners,
    _appFocusSession: focus.session,
    _gameKeyboardRouter: keyboard,
    _gameplayCanvasPointer: canvasPointer,
    _gameplayModeViews: modeViews,
    _heldGameplayInput: hold.input,
    _versusOpponentPointer: opponentPointer,
    // Fetches the element anew at each call, which is what lets a replaced canvas be bound; null
    // goes through if the page has none.
    _bindGameplayCanvasPointer: () => canvasPointer.bind(document.getElementById('game-canvas')),
    _cancelKeyboardGameplayForAdminBot: hold.cancelForAdminBot,
    _cancelMouseGameplayForAdminBot: mouse.cancelForAdminBot,
    _finishTouchGameplayGesture: mouse.finishTouchGesture,
    _releaseMouseAimSessionView: aim.release,
    _restorePhysicalKeyboardGameplayHolds: hold.restorePhysical,
    _startHeldMove: hold.startMove,
    _stopClickMove: mouse.stopClickMove,
    _stopFastDropHold: hold.stopFastDrop,
    _stopHeldMove: hold.stopMove,
    _stopMouseFastDrop: mouse.stopFastDrop,
    _syncHeldFastDrop: hold.syncFastDrop,
    _syncMouseFastDropForCurrent: mouse.syncFastDropForCurrent,
    // The pointer follows first, so that aim reads the hover column and drop pointer after any
    // change this makes to them. The parameter hides the clock above: the caller's time counts
    // here.
    _updateMouseAimGuide(now) {
      canvasPointer.follow();
      aim.update(now);
    },
  };
}
