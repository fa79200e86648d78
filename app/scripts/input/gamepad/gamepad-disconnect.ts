import type { ControllerInputState } from './controller-input-state';
import type { GamepadDeviceSession } from './gamepad-device-session';
import type { GamepadGameplaySession } from './gamepad-gameplay';

export interface GamepadDisconnectDeps
  extends Pick<GamepadGameplaySession, 'handleHorizontal' | 'handleDrop'> {
  inputState: Pick<ControllerInputState, 'replacedIndex'>;
  devices: Pick<GamepadDeviceSession, 'activeIndex' | 'setActiveIndex' | 'release'>;
  firstConnected: GamepadDeviceSession['firstConnected'];
  setGamepadActive(active: boolean): void;
  /** With the sound of a controller that is back. */
  hideDisconnectDialog(): void;
  /** The device that opened the wheel of quick messages. */
  quickMessageSource(): string | null | undefined;
  closeQuickMessageWheel(): void;
  /** The device that opened the view of the rival's items. */
  opponentItemsViewSource(): string | null | undefined;
  closeOpponentItemsView(): void;
  /** A game runs that the loss would interrupt. */
  isPlayingWithGamepad(): boolean;
  /** No key and no mouse has taken the controller's place. */
  isGamepadExpected(): boolean;
  /** Of menus and of the items. */
  resetNavigationRepeat(): void;
  versusMode(): boolean;
  showPauseMenu(options: { gamepadDisconnected: true }): void;
}

export interface GamepadLossOptions {
  /** Nobody needs to look for another controller. */
  forceNoRemaining?: boolean;
}

/** What happens to the game when its controller is gone. */
export interface GamepadDisconnectController {
  /** Without a controller, the one that plays is meant. */
  handle(now: number, disconnectedPad?: Pick<Gamepad, 'index'> | null, options?: GamepadLossOptions): void;
  /** True, once, when the controller went while the game stood still, and the player still waits for it. */
  takeMissed(): boolean;
}

export function createGamepadDisconnectController(deps: GamepadDisconnectDeps): GamepadDisconnectController {
  const { devices } = deps;
  let missed = false;

  function letGo(now: number): void {
    if (deps.quickMessageSource() === 'gamepad') deps.closeQuickMessageWheel();
    if (deps.opponentItemsViewSource() === 'gamepad') deps.closeOpponentItemsView();
    deps.setGamepadActive(false);
    devices.release();
    deps.resetNavigationRepeat();
    deps.handleHorizontal(0, now);
    deps.handleDrop(false);
  }

  return {
    handle(now, disconnectedPad = null, { forceNoRemaining = false } = {}) {
      const lost = Number.isInteger(disconnectedPad?.index) ? disconnectedPad!.index : null;
      const active = devices.activeIndex();
      const wasActive = lost === null || active === null || lost === active;
      if (!wasActive) return;
      const remaining = forceNoRemaining ? null : deps.firstConnected(lost);
      if (remaining) {
        // Perhaps nobody holds it: until it has played, the lost one may come back to the game.
        deps.inputState.replacedIndex ??= lost ?? active;
        devices.setActiveIndex(remaining.index);
        deps.setGamepadActive(true);
        deps.hideDisconnectDialog();
        return;
      }

      // The desktop knows of a controller before the browser lists it: until it has been read, none can be lost.
      const isGameInterrupted = active !== null && deps.isPlayingWithGamepad();
      if (active !== null) missed = !isGameInterrupted;
      letGo(now);
      if (isGameInterrupted && !deps.versusMode()) deps.showPauseMenu({ gamepadDisconnected: true });
    },
    takeMissed() {
      const isMissed = missed && devices.activeIndex() === null && deps.isGamepadExpected();
      missed = false;
      return isMissed;
    },
  };
}
