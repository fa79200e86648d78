import type { FallingPiece, HorizontalInputState, MoveDirection } from '../types';
import { createHorizontalInputState } from './horizontal-input-state';

/** How long a blocked move waits for its opening. */
export const BUFFERED_MOVE_DURATION_MS = 300;

export interface HorizontalInputRuntimeDeps {
  now(): number;
  current(): FallingPiece | null;
  columns(): number;
  running(): boolean;
  /** Whether the controls can be reversed in this mode. */
  versusOrInferno(): boolean;
  reverseControlsActive(): boolean;
  /** The direction that the keyboard holds. */
  heldDirection(): MoveDirection;
  gamepadDirection(): MoveDirection;
  stopHeldMove(): void;
  stopClickMove(): void;
  resetGamepadHorizontal(): void;
}

export interface HorizontalInputRuntime {
  state: HorizontalInputState;
  clearBufferedMove(): void;
  queueBufferedMove(dir: MoveDirection): void;
  bufferedMoveExpired(): boolean;
  isHorizontalDirectionHeld(dir: MoveDirection): boolean;
  /** The blocked direction that the player still holds; forgotten once it is let go. */
  activeHeldBlockedMoveDir(): MoveDirection;
  /** Lets the player choose the side on which a piece leaves a portal. True when it travels through one. */
  setPortalSlideDirFromInput(dir: MoveDirection): boolean;
  /** The direction that an input means, 0 for none. */
  versusHorizontalInputDirection(dir: number): MoveDirection;
  /** The column that a pointer or a finger means, −1 for none. */
  versusHorizontalInputTargetCol(col: number): number;
  resetVersusHorizontalControlInput(): void;
}

export function createHorizontalInputRuntime(deps: HorizontalInputRuntimeDeps): HorizontalInputRuntime {
  const state = createHorizontalInputState(deps.now);

  const isReversed = (): boolean => deps.versusOrInferno() && deps.reverseControlsActive();

  const isHorizontalDirectionHeld = (dir: MoveDirection): boolean =>
    dir !== 0 && (deps.heldDirection() === dir || deps.gamepadDirection() === dir);

  return {
    state,
    clearBufferedMove: state.clearBuffer,
    queueBufferedMove: (dir) => state.queueBuffer(dir, BUFFERED_MOVE_DURATION_MS),
    bufferedMoveExpired: () => state.bufferExpired(Boolean(deps.current())),
    isHorizontalDirectionHeld,
    activeHeldBlockedMoveDir() {
      if (!isHorizontalDirectionHeld(state.heldBlockedMoveDir)) state.heldBlockedMoveDir = 0;
      return state.heldBlockedMoveDir;
    },
    setPortalSlideDirFromInput(dir) {
      const piece = deps.current();
      if (dir === 0 || !deps.running() || !piece?.portalAnim || piece.boardPortalDrop) return false;
      (piece.portalAnim as { slideDir: MoveDirection }).slideDir = dir;
      return true;
    },
    versusHorizontalInputDirection(dir) {
      if (dir !== -1 && dir !== 1) return 0;
      return isReversed() ? (-dir as MoveDirection) : dir;
    },
    versusHorizontalInputTargetCol(col) {
      const last = deps.columns() - 1;
      if (!Number.isFinite(col) || col < 0 || col > last) return -1;
      const target = Math.round(col);
      return isReversed() ? last - target : target;
    },
    resetVersusHorizontalControlInput() {
      deps.stopHeldMove();
      deps.stopClickMove();
      deps.resetGamepadHorizontal();
      state.resetTransient();
    },
  };
}
