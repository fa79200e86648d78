import { BLOCK_DEFS } from '../../rules/block-data';
import {
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  blockIdToIndex,
  CURSED_STATUE_BLOCK_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';

const OBSTACLE_COLORS = new Map<number, string>([
  [BRICK_BLOCK_TYPE, '#9EA8B4'],
  [BRICK_DAMAGED_BLOCK_TYPE, '#7A8289'],
  [STEEL_BLOCK_TYPE, '#B8C2CC'],
  [LAVA_BLOCK_TYPE, '#FF5A24'],
  [WOODEN_CRATE_BLOCK_TYPE, '#B9783C'],
  [CURSED_STATUE_BLOCK_TYPE, '#7A3AAA'],
  [STEAMPUNK_GEAR_BLOCK_TYPE, '#9A8A60'],
]);

/** The colour of an authored cell in a level's thumbnail; none for black holes and for what is left to chance. */
export function onlineCellColor(cell: unknown): string | null {
  const type = blockIdToIndex(cell && typeof cell === 'object' && 'type' in cell ? cell.type : cell);
  const color = BLOCK_DEFS[type]?.color;
  return (
    OBSTACLE_COLORS.get(type) ?? (color === undefined ? null : `#${color.toString(16).padStart(6, '0')}`)
  );
}
