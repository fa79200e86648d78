import { ICE_TYPE, SKULL_TYPE } from '../../rules/block-table';
import { isSkullLethalVictim } from '../blocks/skull/lethality';
import type { BoardCell, Grid } from '../board/types';
import { slotAt } from './imagined-board';

/** Whether a block that lands there may be carried onto a skull that kills it. Ice takes it to either side. */
export function maySlideOntoSkull(board: Grid, row: number, col: number, block: BoardCell): boolean {
  if (slotAt(board, row + 1, col)?.type !== ICE_TYPE) return false;
  return [-1, 1].some((dir) => {
    let r = row;
    let c = col;
    while (slotAt(board, r + 1, c)?.type === ICE_TYPE && slotAt(board, r, c + dir) === null) {
      c += dir;
      while (slotAt(board, r + 1, c) === null) r++;
    }
    const below = slotAt(board, r + 1, c);
    return below?.type === SKULL_TYPE && isSkullLethalVictim(block, below);
  });
}
