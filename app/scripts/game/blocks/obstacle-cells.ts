import {
  BLACK_HOLE_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import type { BlockType, BoardCell, SceneObject } from '../board/types';

/**
 * Fields that the new cell takes over. Some are read only: `gravity` true makes an obstacle that falls,
 * and the reward keys (`hiddenReward`, `hiddenRewardType`, `reward`, `suppressAutomaticHiddenReward`) say
 * what it hides. Without them a container may hide something by chance.
 */
export type ObstacleExtras = object;

export interface ObstacleCells {
  /** A brick with this many hits left, 2 when left out. Its mobility comes from `extras` alone. */
  createBrickCell(obj: SceneObject, resistance?: number, extras?: ObstacleExtras): BoardCell;
  /** The cell of any obstacle type. The caller places `obj`. */
  createFixedObstacleCell(type: BlockType, obj: SceneObject, extras?: ObstacleExtras): BoardCell;
}

export interface ObstacleCellsDeps {
  /** Settles what a container hides and leaves every other cell alone. */
  applyHiddenRewardToBlockCell(cell: BoardCell, extras: ObstacleExtras): BoardCell;
}

function ownFields(type: BlockType): Omit<BoardCell, 'obj'> {
  switch (type) {
    case STEEL_BLOCK_TYPE:
      return { kind: 'steel' };
    case LAVA_BLOCK_TYPE:
      return { kind: 'lava' };
    case WOODEN_CRATE_BLOCK_TYPE:
      return { kind: 'woodencrate' };
    case CURSED_STATUE_BLOCK_TYPE:
      return { kind: 'cursed_statue', _curseElapsedMs: 0, _curseActive: false };
    case STEAMPUNK_GEAR_BLOCK_TYPE:
      return { kind: 'steampunk_gear', _gearTurnCount: 0 };
    case BRICK_DAMAGED_BLOCK_TYPE:
      return { kind: 'brick', resistance: 1 };
    default:
      return { kind: 'brick', resistance: 2 };
  }
}

/** The only makers of obstacle cells: everything that puts an obstacle on the board goes through them. */
export function createObstacleCells({ applyHiddenRewardToBlockCell }: ObstacleCellsDeps): ObstacleCells {
  return {
    createBrickCell: (obj, resistance = 2, extras = {}) =>
      applyHiddenRewardToBlockCell({ ...extras, kind: 'brick', obj, resistance }, extras),
    createFixedObstacleCell(type, obj, extras = {}) {
      if (type === BLACK_HOLE_BLOCK_TYPE) return { kind: 'black_hole', fixed: true, obj };
      const cell: BoardCell = { ...extras, ...ownFields(type), obj };
      applyHiddenRewardToBlockCell(cell, extras);
      const falls = cell.gravity === true;
      cell.fixed = !falls;
      if (!falls) delete cell.gravity;
      return cell;
    },
  };
}
