import {
  BLACK_HOLE_BLOCK_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import type { BlockType, BoardCell, ObstacleKind } from './types';

const TYPE_BY_OBSTACLE_KIND: Readonly<Record<ObstacleKind, BlockType>> = {
  brick: BRICK_BLOCK_TYPE,
  steel: STEEL_BLOCK_TYPE,
  lava: LAVA_BLOCK_TYPE,
  woodencrate: WOODEN_CRATE_BLOCK_TYPE,
  cursed_statue: CURSED_STATUE_BLOCK_TYPE,
  steampunk_gear: STEAMPUNK_GEAR_BLOCK_TYPE,
  black_hole: BLACK_HOLE_BLOCK_TYPE,
};

export const isObstacleKind = (kind: unknown): kind is ObstacleKind =>
  typeof kind === 'string' && Object.hasOwn(TYPE_BY_OBSTACLE_KIND, kind);

/** The block type of a cell. Fixed obstacles have none of their own: it follows from kind and damage. */
export function typeOfCell(cell: Pick<BoardCell, 'type' | 'kind' | 'resistance'>): BlockType | undefined {
  if (!isObstacleKind(cell.kind)) return cell.type;
  if (cell.kind === 'brick' && (cell.resistance ?? 2) <= 1) return BRICK_DAMAGED_BLOCK_TYPE;
  return TYPE_BY_OBSTACLE_KIND[cell.kind];
}

/** Ice and the obstacles: what carries a board instead of being played with. */
export function isRuntimeStructuralObstacleCell(
  cell: BoardCell | null | undefined,
  iceType: BlockType = ICE_TYPE,
): boolean {
  if (!cell) return false;
  return cell.type === iceType || Boolean(cell._editorStructuralObstacle) || isObstacleKind(cell.kind);
}
