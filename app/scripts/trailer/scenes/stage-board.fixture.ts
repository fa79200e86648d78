/*
 * Gives tests a stage board over an empty in-memory grid, with stub dependencies in place of the
 * game's own. The board, the returned grid and the scene share state: a placed piece appears in
 * the grid and becomes a child of the scene. The author helper goes through the board first and
 * may then overwrite the cell.
 */
import { Group } from 'three';
import { createObstacleCells } from '../../game/blocks/obstacle-cells';
import type { BlockType, Grid } from '../../game/board/types';
import { isStructuralObstacleType } from '../../rules/authored-cell-rules';
import { ICE_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { createStageBoard, type StageBoardDeps } from './stage-board';

const { createFixedObstacleCell } = createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell });

/** A board to stage on, with a scene that nobody draws. */
export function emptyStage(cols: number) {
  // The callback makes a new array for each row; with one shared row, a write to row 3 would show
  // in all of them.
  const grid: Grid = Array.from({ length: BOARD_ROWS }, () => Array(cols).fill(null));
  const scene = new Group();
  const deps: StageBoardDeps = {
    getGrid: () => grid,
    scene,
    createBlockGroup: () => new Group(),
    removeSceneObject: (obj) => scene.remove(obj),
    // Rows count downwards and y upwards, so row 2, column 3 lies at x 3, y -2.
    cellPos: (row, col) => ({ x: col, y: -row }),
    applyPosTilt() {},
    clearLavaHeatBeforeCellRemoval() {},
  };
  const board = createStageBoard(deps);

  /** As a level lays it: an obstacle has a kind, and no type. */
  function author(row: number, col: number, type: BlockType): void {
    const { obj } = board.place(row, col, type);
    // The fixed cell reuses the object that place() has just added to the scene, so a later
    // remove() still finds it.
    if (type !== ICE_TYPE && isStructuralObstacleType(type))
      grid[row]![col] = createFixedObstacleCell(type, obj);
  }
  return { board, grid, scene, deps, author };
}
