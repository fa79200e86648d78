/*
 * Sets up a rain of ordinary blocks by handing an obstacle rain the callbacks that tie it to the
 * board. A block gets its object when it is created, and enters the grid only when it lands.
 * Before that write, a falling piece in the way is lifted one row above the slot. Grid and piece
 * are asked for on each call, so a replaced board or a new piece is picked up.
 */
import { SKULL_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { BlockType, Grid, SceneObject, ScenePoint } from '../board/types';
import type { ObstacleRain, ObstacleRainSettings } from './obstacle-rain-types';
import { liftCurrentAboveRainCell } from './rain-lift';
import type { FallingPiece } from './types';

const MIN_BLOCKS = 6;
const MAX_BLOCKS = 12;
const SECONDS_BETWEEN_BLOCKS = 0.15;

export interface PieceRainDeps {
  createObstacleRain(settings: ObstacleRainSettings): ObstacleRain;
  grid(): Grid;
  cols(): number;
  current(): FallingPiece | null;
  currentTouchedCols(): readonly number[];
  /** The standard symbols of the level. */
  obstacleTypes(): readonly BlockType[];
  createBlockGroup(type: BlockType): SceneObject;
  addToScene(obj: SceneObject): void;
  removeSceneObject(obj: SceneObject): void;
  cellPos(row: number, col: number): ScenePoint;
  applyPosTilt(obj: SceneObject): void;
  setPortalTravelerForeground(obj: SceneObject, active: boolean): void;
  /** A bot has to think again. */
  invalidateBotPlan(): void;
  random?: () => number;
}

/** Ordinary blocks that rain into the player's board, away from the falling piece. */
export function createPieceRainRuntime(deps: PieceRainDeps): ObstacleRain {
  function cancelPortalApproach(piece: FallingPiece): void {
    // The state, the scale and the foreground flag go back together; clearing only the state would
    // leave the piece drawn as a portal traveler.
    piece.portalAnim = null;
    piece.obj.scale.setScalar(1);
    deps.setPortalTravelerForeground(piece.obj, false);
  }

  return deps.createObstacleRain({
    random: deps.random,
    grid: deps.grid,
    rows: BOARD_ROWS,
    cols: deps.cols,
    skullType: SKULL_TYPE,
    obstacleTypes: deps.obstacleTypes,
    // Without a falling piece there is nothing to keep clear, so no column is blocked.
    blockedCols: () => (deps.current() ? deps.currentTouchedCols() : []),
    createVisual(type) {
      const obj = deps.createBlockGroup(type);
      obj.userData.typeIdx = type;
      deps.addToScene(obj);
      return obj;
    },
    removeVisual: (obj) => deps.removeSceneObject(obj),
    landVisual(type, obj, row, col) {
      // The lift comes first, so that the piece has left the slot by the time the grid holds the
      // block.
      liftCurrentAboveRainCell({
        current: deps.current(),
        col,
        row,
        touchedCols: deps.currentTouchedCols,
        applyPosTilt: deps.applyPosTilt,
        cancelPortalApproach,
      });
      deps.grid()[row][col] = { type, kind: 'block', obj, gravity: true, _dropped: true };
      // Told last, so that a plan made from here on finds the new block in the grid.
      deps.invalidateBotPlan();
    },
    cellPos: deps.cellPos,
    applyPosTilt: deps.applyPosTilt,
    minCount: MIN_BLOCKS,
    maxCount: MAX_BLOCKS,
    intervalMinSeconds: SECONDS_BETWEEN_BLOCKS,
    intervalMaxSeconds: SECONDS_BETWEEN_BLOCKS,
    reserveInFlightColumns: false,
  });
}
