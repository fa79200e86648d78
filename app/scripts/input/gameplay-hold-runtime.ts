/*
 * Joins the session of held inputs to the piece that falls now. The runtime passes `input` the
 * conditions for restoring physical holds, and wraps its stops so that they also clear the marks
 * on the piece and on the horizontal motion. `input.downHeld` is the shared state for the drop:
 * `syncFastDrop` acts on it and `stopFastDrop` clears it. While the outbound invasion is in its
 * 'controlling' phase, both send an action for the rival's board as well as, or instead of,
 * touching the piece here.
 */
import type { GameBoard } from '../game/board/types';
import type { RunMode } from '../game/engine/types';
import type { HorizontalInputState, MoveDirection } from '../game/piece/types';
import type { GamepadGameplaySession } from './gamepad/gamepad-gameplay';
import {
  createHeldGameplayInputSession,
  type HeldGameplayInputDeps,
  type HeldGameplayInputSession,
  type HeldInputRestore,
} from './held-gameplay-input';

export interface GameplayHoldOptions
  extends Pick<
    HeldGameplayInputDeps,
    'startInterval' | 'cancelInterval' | 'repeatMs' | 'moveLeft' | 'moveRight' | 'stopClickMove'
  > {
  runMode: Pick<RunMode, 'running' | 'paused' | 'adminBot' | 'demo'>;
  /**
   * Read anew on each call, because the piece is replaced during a game and can be missing between
   * two pieces.
   */
  gameBoard: Pick<GameBoard, 'current'>;
  horizontalMotion: Pick<HorizontalInputState, 'heldBlockedMoveDir' | 'pushBlockedTiltHeldDir'>;
  gamepadGameplay: Pick<GamepadGameplaySession, 'moveDir' | 'reset'>;
  /** `outbound` is the player's own piece on a rival's board. */
  invasionState: { readonly outbound?: { phase?: string } | null };
  earthquakeSession: { readonly state: unknown };
  bombEarthquakeQueue: { state(): unknown };
  latestPhysicalHold: HeldInputRestore['latest'];
  /** The keys that are down choose a message to the other players. */
  choosesMessage(): boolean;
  /** The direction that an input means while the controls may be reversed. */
  horizontalDirection(direction: MoveDirection): MoveDirection;
  setPortalSlideDir(direction: MoveDirection): void;
  startFastDrop(): void;
  markKeyboardInput(): void;
  sendInvasionControl(action: string): void;
  clearBufferedMove(): void;
  /** Whether a press of the pointer makes the piece fall fast where it is. */
  pointerDrops(): boolean;
}

/** What the player holds, and what that does to the piece that falls now. */
export interface GameplayHoldRuntime {
  input: HeldGameplayInputSession;
  startMove: HeldGameplayInputSession['startMove'];
  stopMove(): void;
  restorePhysical: HeldGameplayInputSession['restorePhysical'];
  /** Lets a held drop act on a new piece, or on one that has just moved. */
  syncFastDrop(): void;
  stopFastDrop(): void;
  cancelForAdminBot(): void;
}

export function createGameplayHoldRuntime(options: GameplayHoldOptions): GameplayHoldRuntime {
  const { runMode, gameBoard, horizontalMotion, gamepadGameplay } = options;

  const input = createHeldGameplayInputSession({
    startInterval: options.startInterval,
    cancelInterval: options.cancelInterval,
    repeatMs: options.repeatMs,
    isRunning: () => runMode.running,
    moveLeft: options.moveLeft,
    moveRight: options.moveRight,
    stopClickMove: options.stopClickMove,
    restore: {
      // A function rather than a value, so that the mode and the message keys are judged at the
      // moment of restoring and not when the runtime was made.
      canRestore: () =>
        runMode.running && !runMode.paused && !runMode.adminBot && !runMode.demo && !options.choosesMessage(),
      latest: options.latestPhysicalHold,
      inputDirection: options.horizontalDirection,
      setPortalSlideDirection: options.setPortalSlideDir,
      startFastDrop: options.startFastDrop,
      markKeyboardInput: options.markKeyboardInput,
    },
  });

  // A missing or null `outbound` gives undefined here, which counts as not steering.
  const steersAbroad = (): boolean => options.invasionState.outbound?.phase === 'controlling';

  // The blocked direction is shared with the controller, so it survives while `moveDir` isn't 0.
  // With `moveDir` 1 a blocked direction of 1 stays 1; with `moveDir` 0 it becomes 0. The
  // push-blocked tilt is cleared in both cases.
  function stopMove(): void {
    input.stopMove();
    horizontalMotion.pushBlockedTiltHeldDir = 0;
    if (!gamepadGameplay.moveDir) horizontalMotion.heldBlockedMoveDir = 0;
  }

  // Ends the hold even if there is no piece. `fastDrop` stays on while the pointer still drops the
  // piece, and `forceDrop` isn't touched, so a hard drop goes on.
  function stopFastDrop(): void {
    input.downHeld = false;
    if (steersAbroad()) options.sendInvasionControl('fast_off');
    if (gameBoard.current && !options.pointerDrops()) gameBoard.current.fastDrop = false;
  }

  return {
    input,
    startMove: input.startMove,
    stopMove,
    restorePhysical: input.restorePhysical,
    syncFastDrop() {
      if (!input.downHeld || !runMode.running) return;
      // Comes before the checks on the piece here, since neither an ice slide nor an earthquake on
      // this board holds back the steering abroad.
      if (steersAbroad()) {
        options.sendInvasionControl('fast_on');
        return;
      }
      const piece = gameBoard.current;
      if (!piece || piece.iceSlide) return;
      // Returning leaves `downHeld` set, so a later call can still start the drop once the
      // earthquake is over.
      if (options.earthquakeSession.state || options.bombEarthquakeQueue.state()) return;
      piece.fastDrop = true;
    },
    stopFastDrop,
    cancelForAdminBot() {
      stopMove();
      stopFastDrop();
      options.clearBufferedMove();
      gamepadGameplay.reset();
      horizontalMotion.pushBlockedTiltHeldDir = 0;
      // `stopMove` keeps this direction while the controller pushes; the bot needs it gone in any
      // case, so it is cleared without that condition.
      horizontalMotion.heldBlockedMoveDir = 0;
      if (gameBoard.current) gameBoard.current.forceDrop = false;
    },
  };
}
