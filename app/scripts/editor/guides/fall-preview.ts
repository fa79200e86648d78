/*
 * Lets one translucent block at a time fall over the editor grid while the preview is active. The
 * loop alternates between a running animation and a timer: the end of a fall sets the timer, and
 * the timer attempts the next drop. An attempt that finds no place is repeated later, so a full
 * board only delays the ghosts. Stopping therefore has to end whichever of the two is pending.
 */
import { fallSpeedValueToFallMs } from '../../game/piece/fall/fall-speed';
import type { BlockDef } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { configSlider } from '../config/controls';
import { cellPlace, editorGrid, gridCellAt, gridCells, isCovered } from '../grid/cells';
import type { GuideTimers } from './tooltip-view';

/**
 * Floor for the whole fall, not for one cell: 40 ms per cell and landing row 1 still give 90 ms.
 */
const SHORTEST_FALL_MS = 90;
const PAUSE_MS = 180;
const RETRY_MS = 500;
const GHOST_OPACITY = 0.4;

export interface FallPreviewOptions extends GuideTimers {
  document: Document;
  visibleCols(): number;
  /** What the n-th ghost shows. */
  blockDefinition(sequence: number): BlockDef;
  blockMarkup(definition: BlockDef, alt: string): string;
}

/** Translucent blocks that fall down the board, column after column. Values are those of the speed slider. */
export interface EditorFallPreviewView {
  start(value: unknown): void;
  stop(): void;
  /** The ghost under way goes on at the new speed. */
  updateSpeed(value: unknown): void;
}

/** The columns that have room, each with the row where a piece would come to rest. */
function openLanes(grid: HTMLElement, columns: number): { col: number; landingRow: number }[] {
  const cells = gridCells(grid);
  return Array.from({ length: columns }, (_, col) => {
    const column = cells.filter((cell) => cellPlace(cell).c === col);
    // BOARD_ROWS is in the list so that a column with nothing covered lands on the last row. With
    // rows 5 and 9 covered, the top is 5 and the piece rests in row 4.
    const topRow = Math.min(BOARD_ROWS, ...column.filter(isCovered).map((cell) => cellPlace(cell).r));
    return column.length > 0 && topRow > 0 ? [{ col, landingRow: topRow - 1 }] : [];
  }).flat();
}

/**
 * The two middle frames name no transform, so the movement runs evenly from first to last frame
 * while only the opacity fades in and out.
 */
const fallKeyframes = (distance: number): Keyframe[] => [
  { offset: 0, opacity: 0, transform: 'translateY(0) scale(0.96)' },
  { offset: 0.06, opacity: GHOST_OPACITY },
  { offset: 0.88, opacity: GHOST_OPACITY },
  { offset: 1, opacity: 0, transform: `translateY(${distance}px) scale(1)` },
];

export function createEditorFallPreviewView(options: FallPreviewOptions): EditorFallPreviewView {
  const { document } = options;
  let active = false;
  // Picks both the block and the lane. Stopping does not reset it, so a restart goes on with the
  // next block.
  let sequence = 0;
  // Here msPerCell stays the pace the animation was created with, since playback rates are
  // relative to it.
  let falling: { ghost: HTMLElement; animation: Animation; msPerCell: number } | null = null;
  let timer: TimerHandle | null = null;

  function ghostOver(cell: HTMLElement): HTMLElement {
    const ghost = document.createElement('div');
    ghost.className = 'editor-board-fall-ghost';
    ghost.style.left = `${cell.offsetLeft}px`;
    ghost.style.top = `${cell.offsetTop}px`;
    ghost.style.width = `${cell.offsetWidth}px`;
    ghost.style.height = `${cell.offsetHeight}px`;
    ghost.innerHTML = options.blockMarkup(options.blockDefinition(sequence), '');
    for (const image of ghost.querySelectorAll('img')) Object.assign(image, { alt: '', draggable: false });
    return ghost;
  }

  // False means that nothing was dropped and no timer was set, so the caller has to arrange the
  // retry.
  function spawn(value: unknown): boolean {
    const grid = editorGrid(document);
    if (!grid?.animate || !document.querySelector('.level-open > #editor-screen')) return false;
    const lanes = openLanes(grid, options.visibleCols());
    if (lanes.length === 0) return false;
    const { col, landingRow } = lanes[sequence % lanes.length];
    const start = gridCellAt(grid, 0, col);
    const landing = gridCellAt(grid, landingRow, col);
    if (!start || !landing) return false;

    const ghost = grid.appendChild(ghostOver(start));
    // Counted only once the ghost exists, so failed attempts skip no block.
    sequence += 1;
    const msPerCell = fallSpeedValueToFallMs(value);
    const animation = ghost.animate(fallKeyframes(landing.offsetTop - start.offsetTop), {
      duration: Math.max(SHORTEST_FALL_MS, msPerCell * Math.max(1, landingRow)),
      easing: 'linear',
      fill: 'forwards',
    });
    falling = { ghost, animation, msPerCell };
    // Stopping clears `falling` before it cancels, so the late cancel event fails this check and
    // cannot start another round.
    animation.onfinish = animation.oncancel = () => {
      if (falling?.animation !== animation) return;
      falling = null;
      ghost.remove();
      dropLater(PAUSE_MS, value);
    };
    return true;
  }

  function drop(value: unknown): void {
    if (!spawn(value)) dropLater(RETRY_MS, value);
  }

  // The slider is read when the timer fires, so a change made during the pause counts. The last
  // value serves only if there is no slider value to read.
  function dropLater(delayMs: number, lastValue: unknown): void {
    timer = options.setTimer(() => drop(configSlider(document, 'speed')?.value ?? lastValue), delayMs);
  }

  // A ghost created at 250 ms per cell plays at rate 2 when the new speed means 125 ms, without
  // jumping.
  function updateSpeed(value: unknown): void {
    if (falling) falling.animation.playbackRate = falling.msPerCell / fallSpeedValueToFallMs(value);
  }

  return {
    updateSpeed,
    start(value) {
      const wasActive = active;
      active = true;
      if (wasActive) updateSpeed(value);
      else drop(value);
    },
    stop() {
      const stopped = falling;
      if (timer !== null) options.clearTimer(timer);
      active = false;
      falling = timer = null;
      stopped?.animation.cancel();
      stopped?.ghost.remove();
    },
  };
}
