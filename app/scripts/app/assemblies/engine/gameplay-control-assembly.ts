import {
  createFrameRuntimeComposition,
  type FrameRuntimeComposition,
} from '../../../game/engine/frame-runtime';
import {
  createPauseRuntimeComposition,
  type PauseRuntimeComposition,
} from '../../../game/outcome/pause/composition';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import type { GameplayControlAssembly, GameplayControlAssemblyPorts } from '../../ports/gameplay-control';
import {
  createInputRuntimeComposition,
  type InputRuntimeComposition,
} from '../input/input-runtime-composition';

const frameCallsNames = [
  '_completeFinishedMissionsBeforeResume',
  '_hasPendingBoardResolution',
  '_mountGameplayFrameSession',
  '_pauseGameplayLoopForAdmin',
  '_releaseGameplayFrameSession',
  '_boardFlipActive',
  '_requestBoardFlip',
  '_resumeGameplayLoopAfterAdmin',
  'loop',
  'resumeGameplayIfNotPaused',
] as const satisfies readonly (keyof FrameRuntimeComposition)[];

const pauseCallsNames = [
  '_canPauseKeyNavigate',
  '_hideGamepadDisconnectDialog',
  '_pauseCardKeyNavigate',
  '_pauseLevelTitleParts',
  '_pauseSelect',
  '_releasePauseView',
  '_setPauseMenuInputMode',
  'activatePauseItem',
  'hidePauseMenu',
  'showPauseMenu',
] as const satisfies readonly (keyof PauseRuntimeComposition)[];

const inputCallsNames = [
  '_bindGameplayCanvasPointer',
  '_cancelKeyboardGameplayForAdminBot',
  '_cancelMouseGameplayForAdminBot',
  '_finishTouchGameplayGesture',
  '_releaseMouseAimSessionView',
  '_restorePhysicalKeyboardGameplayHolds',
  '_startHeldMove',
  '_stopClickMove',
  '_stopFastDropHold',
  '_stopHeldMove',
  '_stopMouseFastDrop',
  '_syncHeldFastDrop',
  '_syncMouseFastDropForCurrent',
  '_updateMouseAimGuide',
] as const satisfies readonly (keyof InputRuntimeComposition)[];

export type PauseRuntimePorts = GameplayControlAssemblyPorts &
  Pick<
    InputRuntimeComposition,
    | '_appFocusSession'
    | '_finishTouchGameplayGesture'
    | '_stopFastDropHold'
    | '_stopHeldMove'
    | '_stopMouseFastDrop'
  > &
  Pick<FrameRuntimeComposition, 'resumeGameplayIfNotPaused'>;

export type InputRuntimePorts = GameplayControlAssemblyPorts &
  Omit<PauseRuntimeComposition, 'MENU_KEY_NAV_COOLDOWN_MS' | '_pauseLevelTitleParts' | '_releasePauseView'> &
  Pick<
    FrameRuntimeComposition,
    '_boardFlipActive' | '_pauseGameplayLoopForAdmin' | '_requestBoardFlip' | '_resumeGameplayLoopAfterAdmin'
  >;

/**
 * The frame, the pause menu and the player's hands. Each may hold the others' operations before they
 * exist; none calls them while it is being built.
 */
export function createGameplayControlAssembly(api: GameplayControlAssemblyPorts): GameplayControlAssembly {
  const frameCalls = createDeferredDomainCalls(() => frame, frameCallsNames);
  const pauseCalls = createDeferredDomainCalls(() => pause, pauseCallsNames);
  const inputCalls = createDeferredDomainCalls(() => input, inputCallsNames);

  const frame: FrameRuntimeComposition = createFrameRuntimeComposition(
    extendPorts(api, {
      get _pauseViewController() {
        return pause._pauseViewController;
      },
      _restorePhysicalKeyboardGameplayHolds: inputCalls._restorePhysicalKeyboardGameplayHolds,
      _updateMouseAimGuide: inputCalls._updateMouseAimGuide,
    }),
  );

  const pause: PauseRuntimeComposition = createPauseRuntimeComposition(
    extendPorts(api, {
      get _appFocusSession() {
        return input._appFocusSession;
      },
      _finishTouchGameplayGesture: inputCalls._finishTouchGameplayGesture,
      _stopFastDropHold: inputCalls._stopFastDropHold,
      _stopHeldMove: inputCalls._stopHeldMove,
      _stopMouseFastDrop: inputCalls._stopMouseFastDrop,
      resumeGameplayIfNotPaused: frameCalls.resumeGameplayIfNotPaused,
    }),
  );

  // The fullscreen shortcut sees a key before every dialog and before the game.
  api._keyboardGuards.bind();

  const input: InputRuntimeComposition = createInputRuntimeComposition(
    extendPorts(api, {
      ROWS: BOARD_ROWS,
      _canPauseKeyNavigate: pauseCalls._canPauseKeyNavigate,
      _hideGamepadDisconnectDialog: pauseCalls._hideGamepadDisconnectDialog,
      _pauseCardKeyNavigate: pauseCalls._pauseCardKeyNavigate,
      _pauseSelect: pauseCalls._pauseSelect,
      _setPauseMenuInputMode: pauseCalls._setPauseMenuInputMode,
      activatePauseItem: pauseCalls.activatePauseItem,
      hidePauseMenu: pauseCalls.hidePauseMenu,
      showPauseMenu: pauseCalls.showPauseMenu,
      _pauseNavigation: pause._pauseNavigation,
      _pauseSessionController: pause._pauseSessionController,
      _pauseViewController: pause._pauseViewController,
      _pauseGameplayLoopForAdmin: frameCalls._pauseGameplayLoopForAdmin,
      _requestBoardFlip: frameCalls._requestBoardFlip,
      _boardFlipActive: frameCalls._boardFlipActive,
      _resumeGameplayLoopAfterAdmin: frameCalls._resumeGameplayLoopAfterAdmin,
    }),
  );

  return {
    _appFrameScheduler: frame._appFrameScheduler,
    _gameplayFrameSlot: frame._gameplayFrameSlot,
    _boardFlipActive: frameCalls._boardFlipActive,
    _completeFinishedMissionsBeforeResume: frameCalls._completeFinishedMissionsBeforeResume,
    _hasPendingBoardResolution: frameCalls._hasPendingBoardResolution,
    _mountGameplayFrameSession: frameCalls._mountGameplayFrameSession,
    _releaseGameplayFrameSession: frameCalls._releaseGameplayFrameSession,
    _requestBoardFlip: frameCalls._requestBoardFlip,
    loop: frameCalls.loop,
    resumeGameplayIfNotPaused: frameCalls.resumeGameplayIfNotPaused,

    MENU_KEY_NAV_COOLDOWN_MS: pause.MENU_KEY_NAV_COOLDOWN_MS,
    _pauseNavigation: pause._pauseNavigation,
    _pauseSessionController: pause._pauseSessionController,
    _pauseViewController: pause._pauseViewController,
    _hideGamepadDisconnectDialog: pauseCalls._hideGamepadDisconnectDialog,
    _pauseLevelTitleParts: pauseCalls._pauseLevelTitleParts,
    _pauseSelect: pauseCalls._pauseSelect,
    _releasePauseView: pauseCalls._releasePauseView,
    _setPauseMenuInputMode: pauseCalls._setPauseMenuInputMode,
    activatePauseItem: pauseCalls.activatePauseItem,
    hidePauseMenu: pauseCalls.hidePauseMenu,
    showPauseMenu: pauseCalls.showPauseMenu,

    _appFocusListeners: input._appFocusListeners,
    _appFocusSession: input._appFocusSession,
    _gameKeyboardRouter: input._gameKeyboardRouter,
    _gameplayCanvasPointer: input._gameplayCanvasPointer,
    _gameplayModeViews: input._gameplayModeViews,
    _heldGameplayInput: input._heldGameplayInput,
    _versusOpponentPointer: input._versusOpponentPointer,
    _bindGameplayCanvasPointer: inputCalls._bindGameplayCanvasPointer,
    _cancelKeyboardGameplayForAdminBot: inputCalls._cancelKeyboardGameplayForAdminBot,
    _cancelMouseGameplayForAdminBot: inputCalls._cancelMouseGameplayForAdminBot,
    _finishTouchGameplayGesture: inputCalls._finishTouchGameplayGesture,
    _releaseMouseAimSessionView: inputCalls._releaseMouseAimSessionView,
    _startHeldMove: inputCalls._startHeldMove,
    _stopClickMove: inputCalls._stopClickMove,
    _stopFastDropHold: inputCalls._stopFastDropHold,
    _stopHeldMove: inputCalls._stopHeldMove,
    _stopMouseFastDrop: inputCalls._stopMouseFastDrop,
    _syncHeldFastDrop: inputCalls._syncHeldFastDrop,
    _syncMouseFastDropForCurrent: inputCalls._syncMouseFastDropForCurrent,
  };
}
