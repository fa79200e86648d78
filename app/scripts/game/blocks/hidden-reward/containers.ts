/*
 * Decides which cells and block types can hide something, and names the artwork that shows the
 * content. Cells are recognised by `kind`, except ice, which is known by its type; bare types have
 * a set of their own.
 */
import {
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  MISTERY_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../../rules/block-table';
import { brickRewardContainerId } from '../../../rules/brick-colors';
import type { BlockType, BoardCell } from '../../board/types';

const CONTAINER_KINDS: ReadonlySet<unknown> = new Set([
  'brick',
  'lava',
  'woodencrate',
  'cursed_statue',
  'steampunk_gear',
]);

/**
 * Keep in step with the kinds above. A damaged brick has its own type but shares the kind `brick`.
 */
const CONTAINER_TYPES: ReadonlySet<unknown> = new Set([
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
]);

/** Whether something can lie hidden in this cell. */
export const isHiddenRewardContainerCell = (cell: BoardCell | null | undefined): boolean =>
  Boolean(cell) && (CONTAINER_KINDS.has(cell?.kind) || cell?.type === ICE_TYPE);

export const isHiddenRewardContainerType = (type: BlockType | null | undefined): boolean =>
  CONTAINER_TYPES.has(type);

/** Names the artwork in which a hidden object is shown, empty for a cell that hides nothing. */
export function hiddenRewardContainerIdForCell(cell: BoardCell | null | undefined): string {
  if (!cell) return '';
  if (cell.type === MISTERY_TYPE) return 'mistery';
  if (cell.type === ICE_TYPE) return 'ice';
  switch (cell.kind) {
    case 'lava':
    case 'woodencrate':
    case 'steampunk_gear':
      return cell.kind;
    case 'cursed_statue':
      return cell._curseActive ? 'cursed_statue_awakened' : 'cursed_statue';
    case 'brick':
      // A resistance of 1 means damaged; 0 or none falls back to 2 and names the whole brick.
      return brickRewardContainerId(cell.brickColor, (cell.resistance || 2) <= 1);
    default:
      return '';
  }
}
