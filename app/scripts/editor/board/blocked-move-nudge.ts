import { cellKey, editorGrid, gridCells, isFilled } from '../grid/cells';

const NUDGE_PX = 7;
/** The name of both the class and its animation. */
const NUDGE = 'editor-move-blocked';

export interface BlockedMoveNudge {
  /** Shakes the blocks at these positions, or all of them, towards where they couldn't go. */
  nudgeBlockedMove(dr: number, dc: number, positions?: readonly string[]): void;
  stop(): void;
}

export function createBlockedMoveNudge(document: Document): BlockedMoveNudge {
  const shaking = new Map<HTMLElement, (event: AnimationEvent) => void>();

  function rest(cell: HTMLElement): void {
    const listener = shaking.get(cell);
    if (listener) cell.removeEventListener('animationend', listener);
    shaking.delete(cell);
    cell.classList.remove(NUDGE);
    cell.style.removeProperty('--ed-nudge-x');
    cell.style.removeProperty('--ed-nudge-y');
  }

  function shake(cell: HTMLElement, dr: number, dc: number): void {
    const onEnd = (event: AnimationEvent) => {
      if (event.animationName === NUDGE) rest(cell);
    };
    shaking.set(cell, onEnd);
    cell.addEventListener('animationend', onEnd);
    cell.style.setProperty('--ed-nudge-x', `${NUDGE_PX * Math.sign(dc)}px`);
    cell.style.setProperty('--ed-nudge-y', `${NUDGE_PX * Math.sign(dr)}px`);
    cell.classList.add(NUDGE);
  }

  function stop(): void {
    for (const cell of shaking.keys()) rest(cell);
  }

  return {
    stop,
    nudgeBlockedMove(dr, dc, positions) {
      stop();
      const grid = editorGrid(document);
      // Measuring lets the page see the class gone, so that the animation starts again.
      grid?.getBoundingClientRect();
      for (const cell of gridCells(grid)) {
        if (isFilled(cell) && (positions?.includes(cellKey(cell)) ?? true)) shake(cell, dr, dc);
      }
    },
  };
}
