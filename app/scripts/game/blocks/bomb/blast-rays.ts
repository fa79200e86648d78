import type { BoardCell } from '../../board/types';

/** The ways in which a bomb strikes, as [rows down, columns right]. Straight rays reach one slot further. */
export const STRAIGHT_RAYS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;
export const DIAGONAL_RAYS = [
  [-1, -1],
  [-1, 1],
  [1, -1],
  [1, 1],
] as const;

/** What is behind such a cell is safe from the blast. */
export const stopsBlast = (cell: Pick<BoardCell, 'kind'> | null | undefined): boolean =>
  cell?.kind === 'steel' || cell?.kind === 'brick' || cell?.kind === 'anvil' || cell?.kind === 'black_hole';
