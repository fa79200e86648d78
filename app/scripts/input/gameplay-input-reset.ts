/*
 * Builds one function that clears the input state of keyboard, mouse, touch and controller
 * together. It keeps no state of its own and calls the stop or reset of each owner in a fixed
 * order, synchronously. An exception in one step skips the steps after it.
 */
import type { HorizontalInputState } from '../game/piece/types';
import type { GamepadGameplaySession } from './gamepad/gamepad-gameplay';

export interface GameplayInputResetDeps {
  isQuickMessageWheelOpen(): boolean;
  /** Sends nothing. */
  closeQuickMessageWheel(): void;
  stopHeldMove(): void;
  stopClickMove(): void;
  stopFastDropHold(): void;
  stopMouseFastDrop(): void;
  finishTouchGesture(): void;
  clearBufferedMove(): void;
  gamepadGameplay: Pick<GamepadGameplaySession, 'reset'>;
  resetGamepadRouter(): void;
  clearGamepadMenuRepeat(): void;
  horizontalMotion: Pick<HorizontalInputState, 'resetTransient'>;
  /** Takes the buttons that are down now for old presses. */
  syncGamepadButtons(): void;
}

/** Lets go of everything that any device holds. */
export type ResetGameplayInput = (options?: { syncGamepadButtons?: boolean }) => void;

export function createGameplayInputReset(deps: GameplayInputResetDeps): ResetGameplayInput {
  // The default object lets callers pass nothing at all; the buttons are then not synced.
  return ({ syncGamepadButtons = false } = {}) => {
    if (deps.isQuickMessageWheelOpen()) deps.closeQuickMessageWheel();
    deps.stopHeldMove();
    deps.stopClickMove();
    deps.stopFastDropHold();
    deps.stopMouseFastDrop();
    deps.finishTouchGesture();
    deps.clearBufferedMove();
    deps.gamepadGameplay.reset();
    deps.resetGamepadRouter();
    deps.clearGamepadMenuRepeat();
    deps.horizontalMotion.resetTransient();
    // Runs after all resets. A button that stays down through the reset then counts as an old
    // press instead of firing as a new one.
    if (syncGamepadButtons) deps.syncGamepadButtons();
  };
}
