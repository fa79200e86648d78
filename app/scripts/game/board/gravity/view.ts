/*
 * Moves the objects of board cells toward the slots their cells hold in the grid, a little each
 * frame. `update` fills the shared frame record, walks the rows and hands each cell to
 * `updateCell`, which eases x, steps y at a set speed and then reports rewards and landing contact
 * through the deps. Cells marked `_boardFlipFall` fall through the flip contact instead, and their
 * presence reverses the row order. A landing that takes over ends the walk, so the remaining cells
 * wait for the next frame.
 */
import { PORTAL_ROT_SPEED, portalPulseScale } from '../../../rules/block-catalog';
import { PORTAL_TYPE } from '../../../rules/block-table';
import {
  BOARD_HORIZONTAL_LERP,
  BOARD_PUSH_FALL_MIN_CELLS_PER_SECOND,
  BOARD_ROWS,
} from '../../../rules/board-tuning';
import { slotX, slotY } from '../../../rules/slot-center';
import type { FallingPiece } from '../../piece/types';
import type { BoardCell, Grid, GridPosition, GridSlot, SceneObject, ScenePoint } from '../types';
import type { GravityOptions } from './runtime';
import { createFlipFallContact } from './view-flip';

/**
 * The easing covers only a share of the remaining gap each frame, so arrival needs a margin
 * instead of equality.
 */
const ARRIVAL_TOLERANCE = 0.025;
const FROST_TRAIL_END = 0.018;
const PUSHED_LAND_SOUND_GAP_MS = 45;

export interface BoardGravityViewDeps {
  getGrid(): Grid;
  cols(): number;
  current(): FallingPiece | null;
  /** The co-op partner's piece. */
  peer?(): GridPosition | null;
  cellPassesCurrent(cell: GridSlot | undefined): boolean;
  applyGravity(options: GravityOptions): boolean;
  boardGravityCellsPerSecond(): number;
  applyPosTilt(obj: SceneObject): void;
  emitIceFrostTrail(owner: BoardCell, obj: SceneObject): void;
  finishIceFrostTrail(owner: BoardCell): void;
  collectFallingSecretReward(row: number, col: number, cell: BoardCell, from: ScenePoint): boolean;
  resolveLandingContact(row: number, col: number, cell: BoardCell): boolean;
  playLandSound(): void;
  updatePortalGlow(obj: SceneObject): void;
  now(): number;
}

export interface BoardGravityView {
  /** Brings every cell nearer to its slot. Once per frame; `delta` in seconds. */
  update(delta: number): void;
  reset(): void;
}

function hasTurningCell(grid: Grid): boolean {
  for (let row = 0; row < grid.length; row++) {
    const cells = grid[row];
    for (let col = 0; col < cells.length; col++) {
      if (cells[col]?._boardFlipFall) return true;
    }
  }
  return false;
}

function clearPushMotion(cell: BoardCell): void {
  cell._watchPushedLanding = false;
  cell._pushedFastFall = false;
  cell._pushFromX = undefined;
  cell._pushDir = undefined;
  cell._pushReleaseDistance = undefined;
  cell._pushHadBlockSupport = undefined;
}

export function createBoardGravityView(deps: BoardGravityViewDeps): BoardGravityView {
  const flip = createFlipFallContact(deps);
  // Shared by all cells, so that blocks landing together give one sound.
  let lastPushedLandSoundAt = 0;
  /** The numbers of this frame in one record: passed one by one, each would be allocated for every cell. */
  const frame = { delta: 0, easing: 0, gravitySpeed: 0 };

  function trailFrost(cell: BoardCell, targetX: number): void {
    deps.emitIceFrostTrail(cell, cell.obj);
    if (Math.abs(cell.obj.position.x - targetX) > FROST_TRAIL_END) return;
    deps.finishIceFrostTrail(cell);
    cell._boardIceFrostActive = false;
  }

  // A reward's own speed goes first, then an anvil's; a speed of 0 counts as unset. A pushed block
  // falls at least at the minimum, but stronger gravity still wins.
  function fallSpeed(cell: BoardCell): number {
    if (cell._secretRewardFallCellsPerSecond) return cell._secretRewardFallCellsPerSecond;
    if (cell._anvilVisualFallCellsPerSecond) return cell._anvilVisualFallCellsPerSecond;
    if (cell._pushedFastFall) return Math.max(frame.gravitySpeed, BOARD_PUSH_FALL_MIN_CELLS_PER_SECOND);
    return frame.gravitySpeed;
  }

  // Steps at constant speed in either direction without overshooting: with 0.3 left and a step of
  // 0.5 it lands exactly on the target, with 2 left it moves 0.5.
  function fallToward(cell: BoardCell, targetY: number): void {
    const { position } = cell.obj;
    const left = targetY - position.y;
    if (left === 0) return;
    const step = fallSpeed(cell) * frame.delta;
    position.y = Math.abs(left) <= step ? targetY : position.y + Math.sign(left) * step;
  }

  function finishPushedLanding(cell: BoardCell): void {
    if (cell._pushedLandSoundPending) {
      const now = deps.now();
      if (now - lastPushedLandSoundAt > PUSHED_LAND_SOUND_GAP_MS) {
        deps.playLandSound();
        lastPushedLandSoundAt = now;
      }
      // Cleared even when the gap swallowed the sound: a block landing 20 ms after another stays
      // silent and does not play late.
      cell._pushedLandSoundPending = false;
      clearPushMotion(cell);
    } else if (cell._pushedFastFall) {
      clearPushMotion(cell);
    }
  }

  function spinPortal(obj: SceneObject): void {
    obj.rotation.z += frame.delta * PORTAL_ROT_SPEED;
    obj.scale.setScalar(portalPulseScale(obj.rotation.z));
    deps.updatePortalGlow(obj);
  }

  /** True when a landing took over and the frame's update ends. */
  function updateCell(cell: BoardCell, row: number, col: number): boolean {
    const { position } = cell.obj;
    const targetX = slotX(col, deps.cols());
    const targetY = slotY(row);
    if (position.x !== targetX) position.x += (targetX - position.x) * frame.easing;
    // During its impact effect a cell still eases sideways but neither falls nor checks for
    // contact, unless a board turn is moving it.
    if (cell._anvilImpactFxActive && !cell._boardFlipFall) {
      deps.applyPosTilt(cell.obj);
      return false;
    }
    if (cell._boardIceFrostActive) trailFrost(cell, targetX);

    // A copy, because the fall below changes `position` in place; the reward check needs the point
    // from which this step started.
    const rewardFrom = cell._secretRewardFallCellsPerSecond ? { x: position.x, y: position.y } : null;
    if (cell._boardFlipFall) flip.fall(cell, targetY);
    else fallToward(cell, targetY);

    if (rewardFrom && deps.collectFallingSecretReward(row, col, cell, rewardFrom)) return false;
    const landed = Math.abs(position.y - targetY) <= ARRIVAL_TOLERANCE;
    if (rewardFrom && landed) {
      cell._secretRewardFallCellsPerSecond = undefined;
      cell._secretRewardPlayerSample = undefined;
    }
    if (deps.resolveLandingContact(row, col, cell)) return true;
    if (landed && cell.kind === 'anvil') cell._anvilVisualFallCellsPerSecond = undefined;
    // A pushed block may reach its height while still sliding, so both axes must have arrived.
    if (landed && Math.abs(position.x - targetX) <= ARRIVAL_TOLERANCE) finishPushedLanding(cell);
    if (cell.type === PORTAL_TYPE && !cell.portalClosing) spinPortal(cell.obj);
    deps.applyPosTilt(cell.obj);
    return false;
  }

  return {
    update(delta) {
      const grid = deps.getGrid();
      frame.delta = delta;
      // Frame-rate independent: two steps of half the length leave the same gap as one whole step,
      // and a delta of 0 moves nothing.
      frame.easing = 1 - Math.exp(-BOARD_HORIZONTAL_LERP * delta);
      frame.gravitySpeed = deps.boardGravityCellsPerSecond();
      // Turning cells push the piece down onto what lies below, which must have moved before them.
      const fromBelow = hasTurningCell(grid);
      flip.beginFrame(fromBelow);
      for (let step = 0; step < BOARD_ROWS; step++) {
        const row = fromBelow ? BOARD_ROWS - 1 - step : step;
        for (let col = 0; col < grid[row].length; col++) {
          const cell = grid[row][col];
          if (!cell?.obj || !updateCell(cell, row, col)) continue;
          flip.settleAroundPiece();
          return;
        }
      }
      flip.freePieceSlot();
      flip.settleAroundPiece();
      // Asked again, since the walk may have ended the last turning fall; the contact is kept
      // while one goes on.
      if (!fromBelow || !hasTurningCell(grid)) flip.release();
    },
    reset() {
      lastPushedLandSoundAt = 0;
    },
  };
}
