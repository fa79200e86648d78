import { CLASSIC_COLUMNS, TILE_EMPTY } from '../../rules/classic/dos-formats';
import type { EditorDesk } from './editor-desk';
import { CELL_COUNT } from './editor-drawing';

const PRIMARY_BUTTON = 0;
const SECONDARY_BUTTON = 2;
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
  let stroke: { tile: number; endStep(): void } | null = null;

  function paintAt(target: EventTarget | null): void {
    const cell = cellOf(target);
    if (!stroke || cell === null) return;
    draft.paint(cell, stroke.tile);
    desk.drawing.board();
  }

  function beginStroke({ button, target, pointerId }: PointerEvent): void {
    const paints = button === PRIMARY_BUTTON || button === SECONDARY_BUTTON;
    if (!paints || cellOf(target) === null || !desk.isAdmin()) return;
    endStroke();
    stroke = {
      tile: button === PRIMARY_BUTTON ? draft.selection.tile : TILE_EMPTY,
      endStep: draft.beginStep(),
    };
    board.dataset.painting = '';
    board.setPointerCapture(pointerId);
    paintAt(target);
  }

  function continueStroke({ clientX, clientY }: PointerEvent): void {
    if (stroke) paintAt(document.elementFromPoint(clientX, clientY));
  }

  function endStroke(): void {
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
      endStroke();
      desk.change(() => draft.paint(cell, tile));
    };
    if (key in CELL_STEPS) {
      const next = Math.max(0, Math.min(CELL_COUNT - 1, cell + CELL_STEPS[key]));
      view.find(`[data-cell="${next}"]`).focus({ preventScroll: true });
    } else if (key === ' ' || key === 'Enter') paint(draft.selection.tile);
    else if (key === 'Delete' || key === 'Backspace') paint(TILE_EMPTY);
    else return;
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
