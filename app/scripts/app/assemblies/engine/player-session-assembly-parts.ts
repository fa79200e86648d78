import type {
  InventoryGameplayParts,
  InventoryGameplayRuntimeComposition,
} from '../../../inventory/gameplay-composition-types';
import type { PlayerSessionAssembly, PlayerSessionAssemblyPorts } from '../../ports/player-session';
import type { SessionStateRuntimeComposition } from './session-state-composition';
import type { SessionStateParts } from './session-state-composition-parts';

/** What the controller's layer gives to the inventory alone. */
export interface ControllerCalls {
  /** What happens to the game when its controller is gone. */
  _gamepadDisconnect: PlayerSessionAssembly['_gamepadDisconnect'] & {
    handle(now: number, pad?: unknown, options?: object): unknown;
  };
  /** The on-screen keyboard. */
  _virtualKeyboard: { getSuppressFocusOpenUntil(): number };
  /** Whether the on-screen keyboard serves this element. */
  _isVirtualKeyboardTextTarget(element: Element | null): boolean;
}

export type GamepadRuntimePorts = PlayerSessionAssemblyPorts &
  SessionStateRuntimeComposition &
  InventoryGameplayRuntimeComposition;

/** Everything that a controller does, in the game and on every screen. Listens from the start. */
export interface GamepadRuntimeComposition
  extends ControllerCalls,
    Pick<
      PlayerSessionAssembly,
      | 'GAMEPAD_DEAD_ZONE'
      | 'HORIZONTAL_REPEAT_INTERVAL_MS'
      | '_clearPhysicalKeyboardGameplayHolds'
      | '_closeControllerFileBrowser'
      | '_closeVirtualKeyboard'
      | '_controllerFileBrowserBack'
      | '_dispatchGamepadKey'
      | '_editorExtraControllers'
      | '_editorGamepadIsUsable'
      | '_editorGamepadModal'
      | '_editorGamepadModalDeps'
      | '_editorGamepadModalSetFocus'
      | '_editorGamepadPanelDeps'
      | '_gamepadAxisDir'
      | '_gamepadButtonEdge'
      | '_gamepadButtonPressed'
      | '_gamepadGameplay'
      | '_gamepadPresence'
      | '_gamepadPrimaryAxis'
      | '_gameplayKeyboardHolds'
      | '_hideCwWebControllerTooltip'
      | '_latestPhysicalKeyboardGameplayHold'
      | '_markGamepadGameplayInput'
      | '_markKeyboardGameplayInput'
      | '_openControllerFriendlyFile'
      | '_openVirtualKeyboard'
      | '_releaseEditorGamepadPanelNavigation'
      | '_resetGameplayInputState'
      | '_virtualKeyboardState'
      | 'updateGamepadInput'
    > {}

/** What the player's session takes from other rooms. */
export type PlayerSessionParts = SessionStateParts & InventoryGameplayParts;
