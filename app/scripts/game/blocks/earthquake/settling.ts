import { ANVIL_TYPE, MISTERY_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { keepOrientation, landedCell } from '../../board/landing-cell';
import type { BlockType, BoardCell, Grid, GridPosition, SceneObject, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { placedAnvilCell } from '../anvil/cell';
import { type AnvilImpact, releaseAnvilImpact } from '../anvil/impact-view';

export interface PieceSettlingDeps {
  grid(): Grid;
  cols(): number;
  current(): FallingPiece | null;
  setCurrent(value: FallingPiece | null): void;
  /** Takes the piece and all that belongs to it out of the game. */
  clearCurrent(): void;
  ghostObj(): SceneObject | null;
  setGhostObj(value: SceneObject | null): void;
  removeSceneObject(obj: SceneObject): void;
  visualCurrentRow(): number;
  currentTouchedRows(): readonly number[];
  createFixedObstacleCell(type: BlockType, obj: SceneObject, details: Record<string, unknown>): BoardCell;
  syncBrickRewardOverlay(cell: BoardCell): void;
  normalizedBlockRotation(piece: FallingPiece): number;
  isGearOrientableCell(cell: BoardCell): boolean;
  clearCurrentPushBlockedTilt(): void;
  detachLuckyHalo(obj: SceneObject): void;
  applyPosTilt(obj: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  setLastPlacedCol(col: number): void;
}

export interface SettledPiece extends GridPosition {
  cell: BoardCell;
}

const clamp = (value: number, last: number): number => Math.min(last, Math.max(0, value));

/** The free slot nearest to where the piece is, -1 in a full column. */
function freeRowFor(piece: FallingPiece, col: number, deps: PieceSettlingDeps): number {
  const grid = deps.grid();
  const isFree = (row: number) => !grid[row][col];
  const covered = [deps.visualCurrentRow(), piece.row, ...deps.currentTouchedRows()];
  const near = covered.map((row) => clamp(row, BOARD_ROWS - 1)).find(isFree);
  if (near !== undefined) return near;
  for (let row = clamp(piece.row, BOARD_ROWS - 1); row >= 0; row--) if (isFree(row)) return row;
  return grid.findIndex((slots) => !slots[col]);
}

/**
 * Sets the falling piece into the board where it is. Nothing of a landing follows.
 * In a full column the piece is lost.
 */
export function settlePieceIntoGrid(deps: PieceSettlingDeps): SettledPiece | null {
  const piece = deps.current();
  if (!piece) return null;
  // A blow in progress ends with the piece; its support must be free to fall.
  releaseAnvilImpact(piece._anvilResistanceImpactFx as AnvilImpact | null | undefined);

  const col = clamp(piece.col, deps.cols() - 1);
  const row = freeRowFor(piece, col, deps);
  if (row < 0) {
    deps.clearCurrent();
    return null;
  }

  const { obj } = piece;
  deps.clearCurrentPushBlockedTilt();
  deps.detachLuckyHalo(obj);
  obj.scale.setScalar(1);
  const { x, y, z = 0 } = deps.cellPos(row, col);
  obj.position.set(x, y, z);
  deps.applyPosTilt(obj);

  const cell = piece.type === ANVIL_TYPE ? placedAnvilCell(piece) : landedCell(piece, deps);
  keepOrientation(piece, cell, deps.normalizedBlockRotation(piece), deps.isGearOrientableCell);
  deps.grid()[row][col] = cell;
  if (cell.type === MISTERY_TYPE || cell.hiddenRewardType !== undefined) deps.syncBrickRewardOverlay(cell);

  deps.setLastPlacedCol(col);
  deps.setCurrent(null);
  const ghost = deps.ghostObj();
  if (ghost) deps.removeSceneObject(ghost);
  deps.setGhostObj(null);
  return { row, col, cell };
}
