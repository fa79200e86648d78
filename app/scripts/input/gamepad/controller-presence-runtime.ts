/*
 * Turns what the browser, the desktop, the keys and the mouse report into who plays now. The
 * handlers are passed to a presence session, which is started before it is returned to the caller.
 * Arrivals choose a controller and make it active; departures, the desktop's bad news and the
 * connection check all end in `handleDisconnected`. `inputState` and `runMode` are only read here,
 * and changes go through the callbacks in `deps`.
 */
import type { RunMode } from '../../game/engine/types';
import { isControllerKeyEvent } from '../../runtime/gameplay-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { isGameShown } from '../../runtime/start-screen';
import type { ControllerInputState } from './controller-input-state';
import type { GamepadDeviceSession } from './gamepad-device-session';
import type { GamepadLossOptions } from './gamepad-disconnect';
import {
  createGamepadPresenceSession,
  type GamepadPresenceSession,
  type GamepadPresenceSessionDeps,
  type NativeGamepadPresence,
} from './gamepad-presence-session';

export interface ControllerPresenceRuntimeDeps
  extends Pick<
      GamepadPresenceSessionDeps,
      'window' | 'document' | 'startInterval' | 'cancelInterval' | 'intervalMs'
    >,
    Pick<RuntimeEnvironment, 'performance'> {
  inputState: Pick<ControllerInputState, 'connected' | 'gameplayInUse' | 'replacedIndex'>;
  runMode: Pick<RunMode, 'running' | 'paused' | 'demo'>;
  devices: Pick<GamepadDeviceSession, 'setActiveIndex'>;
  firstConnectedGamepad: GamepadDeviceSession['firstConnected'];
  activeOrFirstGamepad: GamepadDeviceSession['activeOrFirst'];
  setGamepadActive(active: boolean): void;
  /** With the sound of a controller that is back. */
  hideDisconnectDialog(): void;
  handleDisconnected(now: number, pad?: Gamepad | null, options?: GamepadLossOptions): void;
  showPauseMenu(): void;
  setControlInputMode(mode: 'keyboard'): void;
  rememberPointer(event: PointerEvent): void;
  setPointerInputActive(): void;
  handlePointerMove(event: PointerEvent): void;
  /** Hears of the desktop's controllers first. */
  onNativePresence(presence: NativeGamepadPresence): void;
}

/** Knows which device is in use, also while no frame runs. Listens from the start. */
export function createControllerPresenceRuntime(deps: ControllerPresenceRuntimeDeps): GamepadPresenceSession {
  const { inputState, runMode } = deps;
  const now = (): number => deps.performance.now();

  /** Steam's overlay opens with this shortcut and covers the game. */
  const opensSteamOverlay = (event: KeyboardEvent): boolean =>
    event.key === 'Tab' && event.shiftKey && !event.repeat;

  /** Who plays on when this one has come. Another one that wakes up doesn't take the game out of a player's hands. */
  function playing(arrived: Gamepad): Gamepad | null {
    // This has to come before the test of who is active. When slot 0 is lost and slot 1 has taken
    // over, `replacedIndex` is 0, so slot 0 gets the game back. Once `markPlaying` has set it to
    // null, slot 1 keeps the game.
    if (arrived.index === inputState.replacedIndex) return arrived;
    return inputState.gameplayInUse ? deps.activeOrFirstGamepad({ lockActive: true }) : null;
  }

  const session = createGamepadPresenceSession({
    window: deps.window,
    document: deps.document,
    startInterval: deps.startInterval,
    cancelInterval: deps.cancelInterval,
    intervalMs: deps.intervalMs,
    connected({ gamepad }) {
      // The list's first controller takes a menu, and also the game when `playing` names nobody.
      // The one from the event comes last, for when the browser's list has none.
      const pad = (isGameShown(deps.document) && playing(gamepad)) || deps.firstConnectedGamepad() || gamepad;
      if (pad?.connected) deps.devices.setActiveIndex(pad.index);
      deps.setGamepadActive(Boolean(pad?.connected));
      deps.hideDisconnectDialog();
    },
    disconnected: ({ gamepad }) => deps.handleDisconnected(now(), gamepad),
    keyboard(event) {
      const isPlaying = runMode.running && !runMode.paused && !runMode.demo;
      // One press can do both: Shift+Tab in a running game pauses it and then also counts as
      // keyboard input.
      if (isPlaying && opensSteamOverlay(event)) deps.showPauseMenu();
      if (!isControllerKeyEvent(event)) deps.setControlInputMode('keyboard');
    },
    pointerDown(event) {
      // A finger or a pen says nothing about the mouse.
      if (event.pointerType && event.pointerType !== 'mouse') return;
      deps.rememberPointer(event);
      deps.setPointerInputActive();
    },
    pointerMove: deps.handlePointerMove,
    nativePresence(presence) {
      deps.onNativePresence(presence);
      if (presence.connected) {
        // The report names no slot, so the active index stays as it is.
        deps.setGamepadActive(true);
        deps.hideDisconnectDialog();
      } else if (inputState.connected) {
        deps.handleDisconnected(now(), null, { forceNoRemaining: true });
      }
    },
    checkConnection() {
      if (!inputState.connected) return;
      // Once the controller is in use, a round, even a paused one, belongs to it, so its absence
      // counts as a loss although another is there. Elsewhere `activeOrFirst` may quietly move on
      // to another.
      const lockActive = inputState.gameplayInUse && (runMode.running || runMode.paused);
      if (!deps.activeOrFirstGamepad({ lockActive })) deps.handleDisconnected(now());
    },
  });
  session.start();
  return session;
}
