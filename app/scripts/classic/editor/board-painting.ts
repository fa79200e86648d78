/*
 * Turns pointer and key events on the board into painted cells of the draft. A stroke begins with
 * a press, paints along the pointer's way and closes as one undo step; its tile is fixed at the
 * press. A key paints one cell as a step of its own, or moves the focus. The stroke under way is
 * the only state kept here, and `endStroke` may be called with or without one.
 */
import { CLASSIC_COLUMNS, TILE_EMPTY } from '../../rules/classic/dos-formats';
import type { EditorDesk } from './editor-desk';
import { CELL_COUNT } from './editor-drawing';

const PRIMARY_BUTTON = 0;
const SECONDARY_BUTTON = 2;
/** Well below a cell's size in the smallest window. */
const STROKE_STEP_PIXELS = 8;
const CELL_STEPS: Record<string, number> = {
  ArrowLeft: -1,
  ArrowRight: 1,
  ArrowUp: -CLASSIC_COLUMNS,
  ArrowDown: CLASSIC_COLUMNS,
};

function cellOf(target: EventTarget | null): number | null {
  const cell = (target as HTMLElement | null)?.dataset?.cell;
  return cell === undefined ? null : Number(cell);
}

/** Painting by pointer and by key. Gives the way to end a stroke that is under way. */
export function installBoardPainting(desk: EditorDesk): () => void {
  const { document, view, draft, signal } = desk;
  const board = view.find('.ce-board');
  let stroke: { tile: number; pointerId: number; x: number; y: number; endStep(): void } | null = null;

  function paintAt(target: EventTarget | null): void {
    const cell = cellOf(target);
    if (!stroke || cell === null) return;
    draft.paint(cell, stroke.tile);
  }

  function beginStroke({ button, target, pointerId, clientX, clientY }: PointerEvent): void {
    const paints = button === PRIMARY_BUTTON || button === SECONDARY_BUTTON;
    if (!paints || cellOf(target) === null || !desk.isAdmin()) return;
    // A second press closes the stroke before it, else that one's undo step would stay open.
    endStroke();
    stroke = {
      tile: button === PRIMARY_BUTTON ? draft.selection.tile : TILE_EMPTY,
      pointerId,
      x: clientX,
      y: clientY,
      endStep: draft.beginStep(),
    };
    board.dataset.painting = '';
    board.setPointerCapture(pointerId);
    paintAt(target);
    desk.drawing.board();
  }

  /** A fast hand has crossed several cells since the pointer was last heard of. */
  function continueStroke({ pointerId, clientX, clientY }: PointerEvent): void {
    if (stroke?.pointerId !== pointerId) return;
    const { x, y } = stroke;
    // A move of 100 pixels gives ceil(100 / 8) = 13 points, about 7.7 pixels apart. At least one
    // is tried, so a move of no length still paints where it is.
    const steps = Math.max(1, Math.ceil(Math.hypot(clientX - x, clientY - y) / STROKE_STEP_PIXELS));
    for (let step = 1; step <= steps; step++) {
      const way = step / steps;
      // The captured pointer names the board as its target, so the cell has to be found by
      // position.
      paintAt(document.elementFromPoint(x + way * (clientX - x), y + way * (clientY - y)));
    }
    Object.assign(stroke, { x: clientX, y: clientY });
    desk.drawing.board();
  }

  function endStroke(): void {
    // `pointerup` is followed by `lostpointercapture`, and the second call finds nothing left to
    // end.
    if (!stroke) return;
    stroke.endStep();
    stroke = null;
    desk.draw();
  }

  function onKey(event: KeyboardEvent): void {
    const cell = cellOf(event.target);
    if (cell === null || !desk.isAdmin()) return;
    const { key } = event;
    const paint = (tile: number) => {
      // A key pressed during a stroke must not fall into the stroke's undo step.
      endStroke();
      desk.change(() => draft.paint(cell, tile));
    };
    if (key in CELL_STEPS) {
      // Held within the board: the left arrow at cell 0 stays there.
      const next = Math.max(0, Math.min(CELL_COUNT - 1, cell + CELL_STEPS[key]));
      view.find(`[data-cell="${next}"]`).focus({ preventScroll: true });
    } else if (key === ' ' || key === 'Enter') paint(draft.selection.tile);
    else if (key === 'Delete' || key === 'Backspace') paint(TILE_EMPTY);
    else return;
    // Else the arrows and the space bar could scroll as well.
    event.preventDefault();
  }

  // Where a finger was last, it leaves no pointer that could paint.
  board.addEventListener(
    'pointerover',
    ({ pointerType }) => board.toggleAttribute('data-touched', pointerType === 'touch'),
    { signal },
  );
  board.addEventListener('pointerdown', beginStroke, { signal });
  board.addEventListener('pointermove', continueStroke, { signal });
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'])
    board.addEventListener(type, endStroke, { signal });
  board.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
  board.addEventListener('keydown', onKey, { signal });
  return endStroke;
}
