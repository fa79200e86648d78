import { METAL_TYPE, SAND_TYPE } from '../../rules/block-table';
import { isHiddenRewardContainerCell } from '../blocks/hidden-reward/containers';
import type { BoardCell } from '../board/types';

/** Whether the player of a survival run earns time by destroying the cell. */
export const givesObstacleTime = (cell: BoardCell): boolean =>
  isHiddenRewardContainerCell(cell) || cell.type === SAND_TYPE || cell.type === METAL_TYPE;
