import type { GamePorts } from '../../app/ports/game-ports';
import { ANVIL_TYPE, isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';
import {
  BOARD_ROWS,
  PUSH_BLOCKED_TILT_COOLDOWN_MS,
  PUSH_BLOCKED_TILT_MS,
  PUSH_BLOCKED_TILT_RAD,
  PUSH_SUPPORT_RELEASE_DISTANCE,
} from '../../rules/board-tuning';
import { slotX, slotY } from '../../rules/slot-center';
import type { FallingPiece, HorizontalInputState, MoveDirection } from '../piece/types';
import { findCellRef } from './board-interaction';
import { isHeld } from './gravity/gravity';
import type { GravityOptions } from './gravity/runtime';
import type { PushedBoardState } from './pushed-board';
import type { BoardCell, GravityBlocker, Grid, GridSlot, SceneObject } from './types';

const MAX_PUSHED_CELLS = 1;
const HOLD_RELEASE_TOLERANCE = 0.04;
const NO_BLOCKERS: readonly GravityBlocker[] = [];

type PushDirection = -1 | 1;

interface BlockedTilt {
  dir: PushDirection;
  startMs: number;
  duration: number;
}

export interface PushedBoardControllerDeps {
  state: PushedBoardState;
  grid(): Grid;
  cols(): number;
  current(): FallingPiece | null;
  /** What the player wants sideways. */
  horizontal: Pick<HorizontalInputState, 'pushBlockedTiltHeldDir'>;
  hasWallRise(): boolean;
  isPushEffectEnabled(): boolean;
  isIceInputLocked(): boolean;
  cellPassesCurrent(cell: GridSlot | undefined): boolean;
  blockRowsAtY(y: number): number[];
  currentY(): number;
  /** Moves the piece one column. */
  applyHorizontalMove(dir: MoveDirection, y: number, options: { animateX: boolean }): void;
  applyGravity(options: GravityOptions): boolean;
  coolLavaHeat(cell: BoardCell, pulses: number): void;
  applyPosTilt(obj: SceneObject): void;
  playPushDragSound(): void;
  removeSceneObject(obj: SceneObject): void;
  /** False in co-op: what lies on a piece must come down on both partners' boards alike. */
  mayCarryBoard(): boolean;
  /** What the piece carried may lie beside its like once it is down: the end of the turn looks at the board. */
  noteCarriedBoard(): void;
  /** Gives the player an item that a pushed cell has driven out of its slot. */
  awardDisplacedItem(item: BoardCell, row: number, col: number): void;
  now(): number;
}

export interface PushedBoardController {
  /** True when the piece pushed a cell aside and took its place. */
  tryHorizontalMove(dir: PushDirection, y?: number): boolean;
  /** Slots of pushed cells that still hold up gravity. */
  gravityHoldBlockers(): readonly GravityBlocker[];
  /** Slots that the falling piece covers. */
  currentGravityBlockers(y?: number): readonly GravityBlocker[];
  /** Lets the board follow a piece that pushed or collected. Once per frame. */
  refreshGravity(): void;
  /** Shows that a push was refused, once for each press. */
  triggerBlockedTilt(dir: PushDirection): void;
  updateBlockedTilt(): void;
  clearBlockedTilt(): void;
}

/** Whether what lies on the piece follows it down. */
export const carriesBoard = ({ pushDirty, pickupGravityActive, boardPortalDrop }: FallingPiece): boolean =>
  Boolean(pushDirty || pickupGravityActive || boardPortalDrop);

/**
 * What stays up on a co-op board that changes beside the own piece: what that piece carries, and what waits for a
 * pushed block. Another piece holds nothing up: it would leave hanging what has come down on the partner's board.
 */
export function coopGravityBlockers(
  api: Pick<GamePorts, '_gameBoard' | '_currentGravityBlockers' | '_pushedGravityHoldBlockers'>,
): readonly GravityBlocker[] {
  const { current } = api._gameBoard;
  const carried = current && carriesBoard(current) ? api._currentGravityBlockers() : NO_BLOCKERS;
  return [...carried, ...api._pushedGravityHoldBlockers()];
}

export function createPushedBoardController(deps: PushedBoardControllerDeps): PushedBoardController {
  const { state } = deps;
  const isTravelling = (piece: FallingPiece) => Boolean(piece.iceSlide || piece.portalAnim);

  function isPushable(cell: BoardCell): boolean {
    if (cell.fixed || cell.gravity === false || cell.kind === 'anvil') return false;
    const { type } = cell;
    if (type === undefined || type < 0 || type === ANVIL_TYPE || type === PORTAL_TYPE) return false;
    return !isBoardCollectibleType(type);
  }

  /** How many cells a push from this slot would move; Infinity when they can't be moved. */
  function chainLength(row: number, fromCol: number, dir: PushDirection): number {
    const cells = deps.grid()[row];
    for (let col = fromCol; col >= 0 && col < deps.cols(); col += dir) {
      const cell = cells[col];
      if (!cell || deps.cellPassesCurrent(cell)) return Math.abs(col - fromCol);
      if (!isPushable(cell)) return Infinity;
    }
    return Infinity;
  }

  /** The row at which the piece touches the column beside it: the one nearest its height. */
  function contactRow(col: number, y: number): number | null {
    const grid = deps.grid();
    let nearest: number | null = null;
    for (const row of deps.blockRowsAtY(y)) {
      if (deps.cellPassesCurrent(grid[row][col])) continue;
      if (nearest === null || Math.abs(slotY(row) - y) < Math.abs(slotY(nearest) - y)) nearest = row;
    }
    return nearest;
  }

  function moveCellAside(cell: BoardCell, row: number, col: number, dir: PushDirection): void {
    const grid = deps.grid();
    if (cell.obj) {
      const below = grid[row + 1]?.[col];
      cell._pushHadBlockSupport = row === BOARD_ROWS - 1 || !deps.cellPassesCurrent(below);
      cell._pushFromX = cell.obj.position.x;
      cell._pushDir = dir;
      cell._pushReleaseDistance = PUSH_SUPPORT_RELEASE_DISTANCE;
    }
    if (cell._lavaHeat) deps.coolLavaHeat(cell, 1);
    grid[row][col + dir] = cell;
    grid[row][col] = null;
    if (!cell.obj) return;
    if (cell._lavaHeat) {
      cell._lavaHeatRow = row;
      cell._lavaHeatCol = col + dir;
    }
    deps.applyPosTilt(cell.obj);
  }

  function holdUpGravity(cell: BoardCell): void {
    if (!cell.obj || state.gravityHoldCells.includes(cell)) return;
    cell._watchPushedLanding = true;
    state.gravityHoldCells.push(cell);
  }

  /** Whether the cell still stands in its old column, as far as what lies on it is concerned. */
  function stillHolds(cell: BoardCell, col: number): boolean {
    const { x } = cell.obj.position;
    const travelled = cell._pushDir ? Math.max(0, (x - (cell._pushFromX ?? x)) * cell._pushDir) : 0;
    return (
      travelled < (cell._pushReleaseDistance ?? PUSH_SUPPORT_RELEASE_DISTANCE) &&
      Math.abs(x - slotX(col, deps.cols())) > HOLD_RELEASE_TOLERANCE
    );
  }

  function gravityHoldBlockers(): readonly GravityBlocker[] {
    if (state.gravityHoldCells.length === 0) return NO_BLOCKERS;
    const blockers: GravityBlocker[] = [];
    for (const cell of state.gravityHoldCells) {
      const slot = cell.obj && findCellRef(deps.grid(), cell);
      if (!slot) continue;
      if (stillHolds(cell, slot.col)) blockers.push(slot);
      else cell._pushedFastFall = true;
    }
    return blockers;
  }

  function currentGravityBlockers(y = deps.currentY()): readonly GravityBlocker[] {
    const piece = deps.current();
    return piece ? deps.blockRowsAtY(y).map((row) => ({ row, col: piece.col })) : NO_BLOCKERS;
  }

  function applyGravityAround(y: number): void {
    const held = gravityHoldBlockers();
    // Cells leave the list only here, where gravity follows: a landing that just asks for the blockers
    // would otherwise leave them in the air.
    if (state.gravityHoldCells.length > held.length) {
      const grid = deps.grid();
      state.gravityHoldCells = held.map(({ row, col }) => grid[row][col] as BoardCell);
    }
    deps.applyGravity({ blockers: [...currentGravityBlockers(y), ...held] });
  }

  /**
   * A loose cell right above the piece has nothing else to rest on, whatever became of its support: a broken wall,
   * a closed portal, a turn of the board. It follows the piece like what stood on an item.
   */
  function takeUpLoad(piece: FallingPiece): void {
    const load = deps.grid()[piece.row - 1]?.[piece.col];
    if (!load || isHeld(load)) return;
    if (!deps.mayCarryBoard()) return;
    piece.pickupGravityActive = true;
    deps.noteCarriedBoard();
  }

  function triggerBlockedTilt(dir: PushDirection): void {
    const piece = deps.current();
    if (!piece?.obj || isTravelling(piece) || piece.type === PORTAL_TYPE) return;
    if (deps.horizontal.pushBlockedTiltHeldDir === dir || piece.pushBlockedTilt) return;
    const now = deps.now();
    if (now - (piece.pushBlockedTiltLastMs ?? -Infinity) < PUSH_BLOCKED_TILT_COOLDOWN_MS) return;
    deps.horizontal.pushBlockedTiltHeldDir = dir;
    piece.pushBlockedTiltLastMs = now;
    piece.pushBlockedTilt = { dir, startMs: now, duration: PUSH_BLOCKED_TILT_MS } satisfies BlockedTilt;
  }

  return {
    tryHorizontalMove(dir, y = deps.currentY()) {
      const piece = deps.current();
      if (!piece || deps.hasWallRise() || !deps.isPushEffectEnabled()) return false;
      if (isTravelling(piece) || deps.isIceInputLocked()) return false;
      const col = piece.col + dir;
      if (col < 0 || col >= deps.cols()) return false;
      const row = contactRow(col, y);
      if (row === null) return false;
      if (chainLength(row, col, dir) > MAX_PUSHED_CELLS) {
        triggerBlockedTilt(dir);
        return false;
      }

      const grid = deps.grid();
      const pushed = grid[row][col]!;
      // Items and open portals let a block through, so the pushed cell drives them out of their slot.
      const displaced = grid[row][col + dir];
      if (displaced) {
        grid[row][col + dir] = null;
        deps.removeSceneObject(displaced.obj);
      }
      moveCellAside(pushed, row, col, dir);
      if (pushed._pushHadBlockSupport) deps.playPushDragSound();

      deps.horizontal.pushBlockedTiltHeldDir = 0;
      deps.applyHorizontalMove(dir, y, { animateX: true });
      piece.pushDirty = true;
      holdUpGravity(pushed);
      applyGravityAround(y);

      if (!state.pendingSkullCells.includes(pushed)) state.pendingSkullCells.push(pushed);
      state.pendingBoardMatch = true;
      state.settleReadyAt = 0;
      if (displaced && isBoardCollectibleType(displaced.type)) {
        deps.awardDisplacedItem(displaced, row, col + dir);
      }
      return true;
    },
    gravityHoldBlockers,
    currentGravityBlockers,
    refreshGravity() {
      if (deps.hasWallRise()) return;
      const piece = deps.current();
      // A turn of the board keeps a slot free below the piece until everything has come down.
      if (piece && (isTravelling(piece) || Number.isInteger(piece._boardFlipReservedFloorRow))) return;
      if (piece) takeUpLoad(piece);
      if (!(piece && carriesBoard(piece)) && state.gravityHoldCells.length === 0) return;
      applyGravityAround(deps.currentY());
    },
    triggerBlockedTilt,
    updateBlockedTilt() {
      const piece = deps.current();
      const tilt = piece?.pushBlockedTilt as BlockedTilt | null | undefined;
      if (!piece || !tilt || piece.type === PORTAL_TYPE) return;
      const progress = Math.min(1, (deps.now() - tilt.startMs) / tilt.duration);
      piece.obj.rotation.z =
        progress < 1 ? -tilt.dir * PUSH_BLOCKED_TILT_RAD * Math.sin(Math.PI * progress) : 0;
      if (progress === 1) piece.pushBlockedTilt = null;
    },
    clearBlockedTilt() {
      deps.horizontal.pushBlockedTiltHeldDir = 0;
      const piece = deps.current();
      if (!piece) return;
      piece.pushBlockedTilt = null;
      if (piece.obj && piece.type !== PORTAL_TYPE) piece.obj.rotation.z = 0;
    },
  };
}
