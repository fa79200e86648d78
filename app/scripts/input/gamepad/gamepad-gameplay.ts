import type { MoveDirection } from '../../game/piece/types';

export interface GamepadGameplayDeps {
  /** The direction that an input means while the controls may be reversed; 0 for anything but left and right. */
  horizontalDirection(direction: number): MoveDirection;
  /** Forgets the direction in which a held move was blocked. */
  clearBlockedHorizontal(): void;
  setPortalSlideDir(direction: MoveDirection): void;
  /** With `fromBuffer`, a blocked move isn't remembered. */
  moveLeft(fromBuffer: boolean): void;
  moveRight(fromBuffer: boolean): void;
  /** Ends the way to a column that was clicked: the player steers now. */
  stopClickMove(): void;
  horizontalRepeatMs: number;
  setDropHeld(held: boolean): void;
  startFastDrop(): void;
  stopFastDrop(): void;
  syncHeldFastDrop(): void;
  moveItemSelection(dx: number, dy: number): void;
}

/** What a controller holds down while it plays. Every `now` is the frame's time in ms. */
export interface GamepadGameplaySession {
  readonly moveDir: MoveDirection;
  readonly dropHeld: boolean;
  readonly brakeHeld: boolean;
  /** Once per frame: what is held now, 0 for nothing. */
  handleHorizontal(direction: number, now: number): void;
  handleDrop(held: boolean): void;
  handleBrake(held: boolean): void;
  handleItemStick(dx: number, dy: number, now: number): void;
  resetHorizontal(): void;
  resetItemSelection(): void;
  /** Forgets everything; the piece keeps its fast drop. */
  reset(): void;
}

const ITEM_REPEAT_MS = 260;

export function createGamepadGameplaySession(deps: GamepadGameplayDeps): GamepadGameplaySession {
  let moveDir: MoveDirection = 0;
  let nextMoveAt = 0;
  let dropHeld = false;
  let brakeHeld = false;
  let itemDirection = '';
  let nextItemAt = 0;

  function resetHorizontal(): void {
    moveDir = 0;
    nextMoveAt = 0;
  }

  function resetItemSelection(): void {
    itemDirection = '';
    nextItemAt = 0;
  }

  return {
    get moveDir() {
      return moveDir;
    },
    get dropHeld() {
      return dropHeld;
    },
    get brakeHeld() {
      return brakeHeld;
    },
    handleHorizontal(direction, now) {
      const dir = deps.horizontalDirection(direction);
      if (dir === 0) {
        // A controller at rest must not let go of what the keyboard holds.
        if (moveDir !== 0) deps.clearBlockedHorizontal();
        resetHorizontal();
        return;
      }
      const isRepeat = dir === moveDir;
      if (isRepeat && now < nextMoveAt) return;
      if (!isRepeat) deps.stopClickMove();
      deps.setPortalSlideDir(dir);
      moveDir = dir;
      if (dir < 0) deps.moveLeft(isRepeat);
      else deps.moveRight(isRepeat);
      nextMoveAt = now + deps.horizontalRepeatMs;
    },
    handleDrop(held) {
      if (held) {
        deps.setDropHeld(true);
        // The piece may be a new one.
        if (dropHeld) deps.syncHeldFastDrop();
        else deps.startFastDrop();
      } else if (dropHeld) {
        deps.stopFastDrop();
      }
      dropHeld = held;
    },
    handleBrake(held) {
      brakeHeld = Boolean(held);
    },
    handleItemStick(dx, dy, now) {
      if (dx === 0 && dy === 0) {
        resetItemSelection();
        return;
      }
      const direction = `${dx},${dy}`;
      if (direction === itemDirection && now < nextItemAt) return;
      deps.moveItemSelection(dx, dy);
      itemDirection = direction;
      nextItemAt = now + ITEM_REPEAT_MS;
    },
    resetHorizontal,
    resetItemSelection,
    reset() {
      resetHorizontal();
      resetItemSelection();
      dropHeld = false;
      brakeHeld = false;
    },
  };
}
