import type { HeldGameplayInput, MoveDirection } from '../game/piece/types';
import type { GameplayHoldKey, GameplayHoldKind } from '../runtime/gameplay-keys';
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';

/** How keys that are still down act again after an interruption. */
export interface HeldInputRestore {
  canRestore(): boolean;
  latest(kind: GameplayHoldKind): Pick<GameplayHoldKey, 'direction'> | null;
  /** The direction that a key means now. */
  inputDirection(direction: MoveDirection): MoveDirection;
  setPortalSlideDirection(direction: MoveDirection): void;
  startFastDrop(): void;
  markKeyboardInput(): void;
}

export interface HeldGameplayInputDeps extends Pick<RuntimeEnvironment, 'startInterval' | 'cancelInterval'> {
  isRunning(): boolean;
  /** With `fromBuffer`, a blocked move isn't remembered. */
  moveLeft(fromBuffer: boolean): void;
  moveRight(fromBuffer: boolean): void;
  /** Ends the way to a column that was clicked: the player steers now. */
  stopClickMove(): void;
  /** Time between two moves of a held key, in ms. */
  repeatMs: number;
  restore?: HeldInputRestore;
}

export interface HeldGameplayInputSession extends HeldGameplayInput {
  /** Repeats the move for as long as the direction is held. The caller makes the first move. */
  startMove(direction: MoveDirection): void;
  stopMove(): void;
  release(): void;
  /** True when a key that is still down took effect again. */
  restorePhysical(): boolean;
}

export function createHeldGameplayInputSession(deps: HeldGameplayInputDeps): HeldGameplayInputSession {
  let direction: MoveDirection = 0;
  let downHeld = false;
  let timer: TimerHandle | null = null;

  function cancelTimer(): void {
    if (timer !== null) deps.cancelInterval(timer);
    timer = null;
  }

  function move(dir: MoveDirection, fromBuffer: boolean): void {
    if (dir < 0) deps.moveLeft(fromBuffer);
    else deps.moveRight(fromBuffer);
  }

  function repeat(dir: MoveDirection): void {
    if (direction !== dir) cancelTimer();
    // A short interruption doesn't lose a key that is still down.
    else if (deps.isRunning()) move(dir, true);
  }

  const session: HeldGameplayInputSession = {
    get direction() {
      return direction;
    },
    set direction(value) {
      direction = value;
    },
    get downHeld() {
      return downHeld;
    },
    set downHeld(value) {
      downHeld = Boolean(value);
    },
    get moveTimerActive() {
      return timer !== null;
    },
    repeating: (value) => timer !== null && direction === value,
    startMove(next) {
      deps.stopClickMove();
      direction = next;
      cancelTimer();
      timer = deps.startInterval(() => repeat(next), deps.repeatMs);
    },
    stopMove() {
      direction = 0;
      cancelTimer();
    },
    release() {
      session.stopMove();
      downHeld = false;
    },
    restorePhysical() {
      const { restore } = deps;
      if (!restore?.canRestore()) return false;
      const side = restore.latest('horizontal');
      if (side) {
        const dir = restore.inputDirection(side.direction);
        restore.setPortalSlideDirection(dir);
        if (!session.repeating(dir)) {
          session.startMove(dir);
          move(dir, false);
        }
      }
      const drop = restore.latest('drop');
      if (drop) {
        downHeld = true;
        restore.startFastDrop();
      }
      if (side || drop) restore.markKeyboardInput();
      return Boolean(side || drop);
    },
  };
  return session;
}
