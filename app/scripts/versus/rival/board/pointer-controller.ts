/*
 * Turns pointer events on a rival's miniature into a target column and, for a finger, into a hard
 * drop. The listeners belong to one canvas at a time: binding another, or releasing, also forgets
 * the fingers and the column. A press counts while an invasion can be aimed; depending on its
 * phase the column is stored on the invasion or sent to the stream, and in phase open the piece is
 * also set moving. Pressing and hovering share one remembered column.
 */
import type { VersusOpponentPointerController, VersusOpponentPointerDeps } from '../../opponent-input-types';
import { META } from '../../stream/board-frame';
import { miniatureBoard } from './miniature-geometry';
import { canAim } from './pointer-transfer';

/**
 * Real columns start at 0, so this number can stand for no column.
 */
const NO_COLUMN = -1;

/** A finger on the miniature that may yet become a swipe down. */
interface Press {
  y: number;
  at: number;
}

export function createVersusOpponentPointerController(
  deps: VersusOpponentPointerDeps,
): VersusOpponentPointerController {
  const presses = new Map<number, Press>();
  let pointerCol = NO_COLUMN;
  let unbind: (() => void) | null = null;

  function columnAtClientPoint(canvas: HTMLCanvasElement, clientX: number, clientY: number): number {
    const box = canvas.getBoundingClientRect();
    // A canvas without a size on screen or in pixels would make the divisions below yield Infinity
    // or NaN.
    if (!box.width || !box.height || !canvas.width || !canvas.height) return NO_COLUMN;
    const meta = deps.remoteMeta();
    const cols = Math.max(1, meta?.[META.cols] || deps.cols());
    const rows = Math.max(1, meta?.[META.rows] || deps.rows);
    const shownCols = deps.displayedCols(deps.now(), cols);
    const board = miniatureBoard(canvas, deps.camHeight, { cols, rows, shownCols });
    // From client to canvas pixels, then to the board's own origin: with a canvas 400 wide in a
    // box 200 wide, a point 50 from the left lies at 100, less board.x.
    const x = ((clientX - box.left) * canvas.width) / box.width - board.x;
    const y = ((clientY - box.top) * canvas.height) / box.height - board.y;
    if (x < 0 || x >= board.width || y < 0 || y >= board.height) return NO_COLUMN;
    return Math.min(cols - 1, Math.floor((x / board.width) * cols));
  }

  function aimedInvasion() {
    const outbound = deps.outbound();
    return deps.isRunning() && canAim(outbound) ? outbound : null;
  }

  function press(canvas: HTMLCanvasElement, event: PointerEvent): void {
    const outbound = aimedInvasion();
    if (!outbound || event.button !== 0) return;
    const col = columnAtClientPoint(canvas, event.clientX, event.clientY);
    if (col === NO_COLUMN) return;

    pointerCol = col;
    deps.setPointerInputActive();
    // The controlling phase sends the column at once; open and crossing keep it on the invasion
    // for later.
    if (outbound.phase === 'controlling') deps.sendControl('target_col', { col });
    else outbound.pointerTargetCol = col;
    if (outbound.phase === 'open') deps.moveIntoOpponent(deps.transferPlan(col).side);
    if (deps.isTouchPointer(event)) presses.set(event.pointerId, { y: event.clientY, at: deps.now() });
    event.preventDefault();
  }

  /** A finger's events stay with the element that it came down on, also outside it. */
  function swipe(event: PointerEvent): void {
    const start = presses.get(event.pointerId);
    if (!start || event.clientY - start.y < deps.hardDropMinDistancePx) return;
    // Forgotten even when the swipe was too slow, so one press gives at most one hard drop and a
    // slow drag gives none.
    presses.delete(event.pointerId);
    if (deps.now() - start.at <= deps.hardDropMaxDurationMs) deps.sendControl('hard_drop');
  }

  function move(canvas: HTMLCanvasElement, event: PointerEvent): void {
    if (deps.isTouchPointer(event)) swipe(event);
    else pointerCol = aimedInvasion() ? columnAtClientPoint(canvas, event.clientX, event.clientY) : NO_COLUMN;
  }

  function clearHover(): void {
    pointerCol = NO_COLUMN;
  }

  function release(): void {
    unbind?.();
    unbind = null;
    presses.clear();
    clearHover();
  }

  function bind(canvas: HTMLCanvasElement | null): void {
    // Comes first, so that a second bind leaves no listeners on the earlier canvas; a null canvas
    // merely unbinds.
    release();
    if (!canvas) return;
    const lift = (event: PointerEvent) => presses.delete(event.pointerId);
    const listeners = [
      ['pointerdown', (event: PointerEvent) => press(canvas, event)],
      ['pointermove', (event: PointerEvent) => move(canvas, event)],
      ['pointerleave', (event: PointerEvent) => deps.isTouchPointer(event) || clearHover()],
      ['pointerup', lift],
      ['pointercancel', lift],
    ] as const;
    for (const [type, listener] of listeners) canvas.addEventListener(type, listener);
    unbind = () => {
      for (const [type, listener] of listeners) canvas.removeEventListener(type, listener);
    };
  }

  return {
    bind,
    release,
    columnAtClientPoint,
    clearHover,
    get pointerCol() {
      return pointerCol;
    },
  };
}
