/*
 * Sets the contract between input, pause and frame-loop control and the rest of the game, in both
 * directions. The interface is what goes out; most members index the supplier's type, so a changed
 * signature there carries through to readers of the ports. One list names the members that may be
 * held early and the other names what is read in; `satisfies` rejects a misspelt name in either
 * but does not report one left out. The ports type omits the assembly's own keys, so it cannot
 * read its outputs back as inputs. The gameplay engine and this assembly list each other's
 * members, so whichever is built first must reach the other later.
 */
import type { AppFocusSession } from '../../audio/app-focus-session';
import type { FrameRuntimeComposition } from '../../game/engine/frame-runtime';
import type { GameplayModeViewSession } from '../../game/engine/gameplay-mode-views';
import type { PauseRuntimeComposition } from '../../game/outcome/pause/composition';
import type { AppFocusListeners } from '../../input/app-focus-listeners';
import type { GameKeyboardRouter } from '../../input/game-keyboard-router';
import type { GameplayHoldRuntime } from '../../input/gameplay-hold-runtime';
import type { GameplayCanvasPointerController } from '../../input/pointer/gameplay-canvas-pointer';
import type { MouseAimController } from '../../input/pointer/mouse-aim-controller';
import type { MouseGameplaySession } from '../../input/pointer/mouse-gameplay';
import type { VersusOpponentPointerController } from '../../versus/opponent-input-types';
import type { GamePorts } from './game-ports';

/** What the gameplay control gives to the rest of the game. */
export interface GameplayControlAssembly {
  activatePauseItem: PauseRuntimeComposition['activatePauseItem'];
  /**
   * A whole object, not a single operation. Like the router, pointer controllers and view session
   * below, it is absent from `controlCallsNames`, so that list gives no licence to hold it before
   * the assembly exists.
   */
  _appFocusListeners: AppFocusListeners;
  _appFocusSession: AppFocusSession;
  _appFrameScheduler: FrameRuntimeComposition['_appFrameScheduler'];
  /**
   * The signature is written out here, not indexed from the pointer controller, so a change there
   * does not carry over. It returns nothing, so the caller gets no handle for undoing the binding.
   */
  _bindGameplayCanvasPointer: () => void;
  /**
   * Reads like a flag but is listed in `controlCallsNames` among the operations, as is
   * `_boardFlipPending`. Testing a function without calling it is always truthy, so call it to get
   * the answer.
   */
  _boardFlipActive: FrameRuntimeComposition['_boardFlipActive'];
  _boardFlipPending: FrameRuntimeComposition['_boardFlipPending'];
  /**
   * Both this and the mouse counterpart below are called `cancelForAdminBot` at their source. The
   * flat namespace needs one key for each, so the input device goes into the name.
   */
  _cancelKeyboardGameplayForAdminBot: GameplayHoldRuntime['cancelForAdminBot'];
  _cancelMouseGameplayForAdminBot: MouseGameplaySession['cancelForAdminBot'];
  /**
   * One of the members the gameplay engine reads back from here; renaming it means changing that
   * engine's list of shared ports as well.
   */
  _completeFinishedMissionsBeforeResume: FrameRuntimeComposition['_completeFinishedMissionsBeforeResume'];
  _finishTouchGameplayGesture: MouseGameplaySession['finishTouchGesture'];
  _gameKeyboardRouter: GameKeyboardRouter;
  _gameplayCanvasPointer: GameplayCanvasPointerController;
  _gameplayFrameSlot: FrameRuntimeComposition['_gameplayFrameSlot'];
  _gameplayModeViews: GameplayModeViewSession;
  _hasPendingBoardResolution: FrameRuntimeComposition['_hasPendingBoardResolution'];
  /**
   * Exposes just the `input` member of the hold runtime. Starting, stopping and syncing holds go
   * through separate names such as `_startHeldMove` and `_syncHeldFastDrop`, and the gameplay
   * engine lists this member beside two of those.
   */
  _heldGameplayInput: GameplayHoldRuntime['input'];
  _hideGamepadDisconnectDialog: PauseRuntimeComposition['_hideGamepadDisconnectDialog'];
  hidePauseMenu: PauseRuntimeComposition['hidePauseMenu'];
  loop: FrameRuntimeComposition['loop'];
  /**
   * Takes its type from the pause composition and is not in `controlCallsNames`, so read it from
   * the finished assembly, not through an early-held call.
   */
  MENU_KEY_NAV_COOLDOWN_MS: PauseRuntimeComposition['MENU_KEY_NAV_COOLDOWN_MS'];
  _mountGameplayFrameSession: FrameRuntimeComposition['_mountGameplayFrameSession'];
  _pauseLevelTitleParts: PauseRuntimeComposition['_pauseLevelTitleParts'];
  _pauseNavigation: PauseRuntimeComposition['_pauseNavigation'];
  _pauseSelect: PauseRuntimeComposition['_pauseSelect'];
  _pauseSessionController: PauseRuntimeComposition['_pauseSessionController'];
  _pauseViewController: PauseRuntimeComposition['_pauseViewController'];
  _releaseGameplayFrameSession: FrameRuntimeComposition['_releaseGameplayFrameSession'];
  /**
   * Just the controller's `release` goes out under this name; this interface exposes nothing else
   * of `MouseAimController`.
   */
  _releaseMouseAimSessionView: MouseAimController['release'];
  _releasePauseView: PauseRuntimeComposition['_releasePauseView'];
  _requestBoardFlip: FrameRuntimeComposition['_requestBoardFlip'];
  _restorePhysicalKeyboardGameplayHolds: GameplayHoldRuntime['restorePhysical'];
  resumeGameplayIfNotPaused: FrameRuntimeComposition['resumeGameplayIfNotPaused'];
  _setPauseMenuInputMode: PauseRuntimeComposition['_setPauseMenuInputMode'];
  showPauseMenu: PauseRuntimeComposition['showPauseMenu'];
  _startHeldMove: GameplayHoldRuntime['startMove'];
  _stopClickMove: MouseGameplaySession['stopClickMove'];
  /**
   * Fast drop has two stop members: this one from the keyboard-side hold runtime and
   * `_stopMouseFastDrop` from the mouse session. Movement is split the same way between
   * `_stopHeldMove` and `_stopClickMove`, so choose by the source of the input.
   */
  _stopFastDropHold: GameplayHoldRuntime['stopFastDrop'];
  _stopHeldMove: GameplayHoldRuntime['stopMove'];
  _stopMouseFastDrop: MouseGameplaySession['stopFastDrop'];
  _syncHeldFastDrop: GameplayHoldRuntime['syncFastDrop'];
  /**
   * The mouse session's version of fast-drop syncing; `_syncHeldFastDrop` has the hold runtime's
   * signature, and the two need not take the same arguments.
   */
  _syncMouseFastDropForCurrent: MouseGameplaySession['syncFastDropForCurrent'];
  _versusOpponentPointer: VersusOpponentPointerController;
}

/** Operations that others may hold before this assembly exists. */
export const controlCallsNames = [
  '_boardFlipActive',
  '_boardFlipPending',
  '_requestBoardFlip',
  '_bindGameplayCanvasPointer',
  '_cancelKeyboardGameplayForAdminBot',
  '_cancelMouseGameplayForAdminBot',
  '_completeFinishedMissionsBeforeResume',
  '_finishTouchGameplayGesture',
  '_hasPendingBoardResolution',
  '_hideGamepadDisconnectDialog',
  '_mountGameplayFrameSession',
  '_pauseLevelTitleParts',
  '_pauseSelect',
  '_releaseGameplayFrameSession',
  '_releaseMouseAimSessionView',
  '_releasePauseView',
  '_restorePhysicalKeyboardGameplayHolds',
  '_setPauseMenuInputMode',
  '_startHeldMove',
  '_stopClickMove',
  '_stopFastDropHold',
  '_stopHeldMove',
  '_stopMouseFastDrop',
  '_syncHeldFastDrop',
  '_syncMouseFastDropForCurrent',
  'activatePauseItem',
  'hidePauseMenu',
  'loop',
  'resumeGameplayIfNotPaused',
  'showPauseMenu',
] as const satisfies readonly (keyof GameplayControlAssembly)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForGameplayControlAssembly = [
  'CAM_H',
  'HH',
  'STATS_API',
  'ZUZeziz',
  'ROWS',
  '_anvilChains',
  '_appAudio',
  '_applyPendingSurvivalHazard',
  '_boardDimensions',
  '_boardLevelState',
  '_markBoardGravityMotion',
  '_bombEarthquakeQueue',
  '_botRunnerMode',
  '_canUseTestingShortcuts',
  '_cancelJackpotSequenceForExit',
  '_cancelLevelIntro',
  '_cardState',
  '_clearBufferedMove',
  '_controllerInputState',
  '_controlsIntro',
  '_earthquakeSession',
  '_editorMode',
  '_gameBoard',
  '_gameplayCamera',
  '_gameplayViewLifecycle',
  '_holdLevelCompletionForXPRewardIfNeeded',
  '_horizontalMotionState',
  '_inferno',
  '_isBackActionKey',
  '_isDeathmatchMode',
  '_jackpotRuntimeState',
  '_jokerTransformSession',
  '_levelCompletionState',
  '_missionState',
  '_mysteryRevealSession',
  '_pendingGearMatchResolutions',
  '_portalCloseView',
  '_potionLevelCompletion',
  '_presentLevelCompletion',
  '_pushedBoardState',
  '_returnToEditor',
  '_runMode',
  '_runProgress',
  '_sendVersusInvasionControl',
  '_setPortalSlideDirFromInput',
  '_setVersusOpponentItemsView',
  '_settingsSlot',
  '_skullShieldRetention',
  '_specialIntroSession',
  '_startNextVersusMessAttack',
  '_startNextVersusShrinkZoneAttack',
  '_startNextVersusWallAttack',
  '_stopGameplayDemo',
  '_survivalProgress',
  '_survivalRun',
  '_syncEnvironmentalProtectionVisuals',
  '_transformResolution',
  '_updateRankDisplay',
  '_versusAttackState',
  '_versusBoardExchangeSession',
  '_versusHallucinations',
  '_versusHorizontalInputDirection',
  '_worldRunContent',
  '_versusInvasionState',
  '_versusOpponentUiSession',
  '_webglRecovery',
  '_xpState',
  'advanceLevelFromMissions',
  'applyI18n',
  'applyGravity',
  'boardGravitySettledReady',
  'cancelFrame',
  'cellPos',
  'cancelInterval',
  'cancelTimeout',
  'clientToBodyPoint',
  'currentFallCellsPerSecond',
  'currentY',
  'document',
  'escHtml',
  'fetch',
  'getAudioCtx',
  'isAppAudioActive',
  'localeForLang',
  'missionsComplete',
  'onResize',
  'performance',
  'playActiveLevelMusicTheme',
  'playMainMenuMusic',
  'rectToBodyRect',
  'requestFrame',
  'returnFromPractice',
  'scene',
  'startInterval',
  'startTimeout',
  'showStartScreen',
  'spawnBlock',
  'stagePointFromWorld',
  'startFastDrop',
  't',
  'triggerScoreCounter',
  'updateMissionUI',
  'updateUI',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type GameplayControlAssemblyPorts = Omit<GamePorts, keyof GameplayControlAssembly>;
