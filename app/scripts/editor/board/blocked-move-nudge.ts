import { cellKey, editorGrid, gridCells, isFilled } from '../grid/cells';

const NUDGE_PX = 7;
const SHAKE_MS = 180;

export interface BlockedMoveNudge {
  /** Shakes the blocks at these positions, or all of them, towards where they couldn't go. */
  nudgeBlockedMove(dr: number, dc: number, positions?: readonly string[]): void;
  stop(): void;
}

export function createBlockedMoveNudge(document: Document): BlockedMoveNudge {
  let shakes: (Animation | undefined)[] = [];

  function stop(): void {
    for (const shake of shakes) shake?.finish();
    shakes = [];
  }

  return {
    stop,
    nudgeBlockedMove(dr, dc, positions) {
      stop();
      const aside = `${NUDGE_PX * Math.sign(dc)}px ${NUDGE_PX * Math.sign(dr)}px`;
      const motion = { translate: ['none', aside, 'none'], offset: [0, 0.45, 1], easing: 'ease-out' };
      for (const cell of gridCells(editorGrid(document))) {
        if (!isFilled(cell) || !(positions?.includes(cellKey(cell)) ?? true)) continue;
        // The pictures shake, not their cell: what the next command draws there stands still.
        for (const picture of cell.children) shakes.push(picture.animate?.(motion, SHAKE_MS));
      }
    },
  };
}
