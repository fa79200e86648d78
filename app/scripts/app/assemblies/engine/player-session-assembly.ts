/*
 * Builds the player's session in three layers, state, inventory and controller, and returns their
 * members as one object. Each layer receives the shared ports together with the layers built
 * before it. Where an earlier layer needs a later one, it gets a getter or a deferred call that
 * looks the layer up when used. Such a link works only once the later layer has been assigned, so
 * no layer may follow one while it is being built.
 */
import type { InventoryGameplayRuntimeComposition } from '../../../inventory/gameplay-composition-types';
import { createInventoryGameplayRuntimeComposition } from '../../../inventory/inventory-gameplay-composition';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import { pickMembers } from '../../../runtime/pick-members';
import {
  type PlayerSessionAssembly,
  type PlayerSessionAssemblyPorts,
  playerCallsNames,
} from '../../ports/player-session';
import { createGamepadRuntimeComposition } from '../input/gamepad-runtime-composition';
import type { GamepadRuntimeComposition, PlayerSessionParts } from './player-session-assembly-parts';
import { createSessionStateRuntimeComposition } from './session-state-composition';

/** What the session's state holds of the inventory, which is built after it. */
const inventoryCallsOfTheState = [
  '_activateHookShieldEffect',
  '_activateIceBootEffect',
  '_completeLevelWithPotion',
  '_environmentalInventoryItemUnavailable',
  '_inventoryStackIndex',
  '_isPotionAvailable',
  '_itemSlotImageAt',
  '_potionUseSource',
  '_shakeSlot',
  '_steamAchievement',
  '_syncItemAvailability',
  '_updateItemsPanel',
] as const satisfies readonly (keyof InventoryGameplayRuntimeComposition)[];

/** What the inventory holds of the controller's layer, which is built last. */
const gamepadCallsOfTheInventory = [
  '_isVirtualKeyboardTextTarget',
  '_openVirtualKeyboard',
] as const satisfies readonly (keyof GamepadRuntimeComposition)[];

/** The player's session: the records of the game, what the player has collected, and the controller. */
export function createPlayerSessionAssembly(
  api: PlayerSessionAssemblyPorts,
  parts: PlayerSessionParts,
): PlayerSessionAssembly {
  // The order of the three layers is fixed. `inventory` and `gamepad` are constants declared
  // further down, and reading one before its declaration has finished throws a ReferenceError.
  const state = createSessionStateRuntimeComposition(
    extendPorts(api, {
      // An object needs a getter here, since a plain property would read `inventory` at once,
      // before it exists. Functions are listed by name and go through `createDeferredDomainCalls`
      // instead.
      get _potionLevelCompletion() {
        return inventory._potionLevelCompletion;
      },
      get _versusInventoryAttackFlightView() {
        return inventory._versusInventoryAttackFlightView;
      },
      ...createDeferredDomainCalls(() => inventory, inventoryCallsOfTheState),
    }),
    parts,
  );

  // The state is complete by now and can be spread in directly. Only what comes from the
  // controller's layer still has to wait.
  const inventory: InventoryGameplayRuntimeComposition = createInventoryGameplayRuntimeComposition(
    extendPorts(api, {
      // `gamepad` is assigned last, so this and the two getters below may be read only after the
      // whole assembly is built, for example when a controller is lost.
      get _gamepadDisconnect() {
        return gamepad._gamepadDisconnect;
      },
      get _virtualKeyboard() {
        return gamepad._virtualKeyboard;
      },
      get _virtualKeyboardState() {
        return gamepad._virtualKeyboardState;
      },
      ...state,
      ...createDeferredDomainCalls(() => gamepad, gamepadCallsOfTheInventory),
    }),
    parts,
  );

  // Both other layers exist here, so nothing is deferred. If they shared a name, the inventory's
  // member would win, as it is spread last.
  const gamepad: GamepadRuntimeComposition = createGamepadRuntimeComposition(
    extendPorts(api, { ...state, ...inventory }),
  );

  // The members named in `playerCallsNames` are picked from all three layers, and the rest are
  // listed one by one. A listed member replaces a picked one of the same name. A new member of a
  // layer stays hidden from the game until it is added in one of the two places.
  return {
    ...pickMembers({ ...state, ...inventory, ...gamepad }, playerCallsNames),

    _boardArrival: state._boardArrival,
    _boardGravitySession: state._boardGravitySession,
    _bombDrought: state._bombDrought,
    _controllerInputState: state._controllerInputState,
    _gameBoard: state._gameBoard,
    _gameplayLeaderboard: state._gameplayLeaderboard,
    _gameplayTiming: state._gameplayTiming,
    _inventoryState: state._inventoryState,
    _jackpotRuntimeState: state._jackpotRuntimeState,
    _levelActivation: state._levelActivation,
    _levelCompletionState: state._levelCompletionState,
    _runProgress: state._runProgress,
    _skullPotionProgress: state._skullPotionProgress,
    _survivalHazards: state._survivalHazards,
    _survivalProgress: state._survivalProgress,
    _survivalRun: state._survivalRun,

    _inputModeSession: inventory._inputModeSession,
    _potionLevelCompletion: inventory._potionLevelCompletion,
    _treasureRewards: inventory._treasureRewards,
    _versusInventoryExchangeModel: inventory._versusInventoryExchangeModel,

    GAMEPAD_DEAD_ZONE: gamepad.GAMEPAD_DEAD_ZONE,
    HORIZONTAL_REPEAT_INTERVAL_MS: gamepad.HORIZONTAL_REPEAT_INTERVAL_MS,
    _closeControllerFileBrowser: gamepad._closeControllerFileBrowser,
    _closeVirtualKeyboard: gamepad._closeVirtualKeyboard,
    _controllerFileBrowserBack: gamepad._controllerFileBrowserBack,
    _editorExtraControllers: gamepad._editorExtraControllers,
    _editorGamepadModal: gamepad._editorGamepadModal,
    _editorGamepadModalDeps: gamepad._editorGamepadModalDeps,
    _editorGamepadPanelDeps: gamepad._editorGamepadPanelDeps,
    _gamepadDisconnect: gamepad._gamepadDisconnect,
    _gamepadGameplay: gamepad._gamepadGameplay,
    _gamepadPresence: gamepad._gamepadPresence,
    _gameplayKeyboardHolds: gamepad._gameplayKeyboardHolds,
    _hideCwWebControllerTooltip: gamepad._hideCwWebControllerTooltip,
    _resetGameplayInputState: gamepad._resetGameplayInputState,
    _virtualKeyboardState: gamepad._virtualKeyboardState,
  };
}
