/*
 * Follows a pointer on a column handle and turns the distance moved into a column count for the
 * open level. A press records the starting point, count and level in one drag record; moves are
 * measured against that record, and any other end of the gesture goes through finish. The history
 * group opened by the press is closed there, so the two calls stay paired. Just one drag runs at a
 * time, and bind must have run for the handles to react.
 */
import { sameEditorLevelId } from '../../rules/authored-cell-rules';
import type { LogicalViewport } from '../../runtime/logical-viewport';
import { focusedElement } from '../dialogs/focus';
import type { EditorId, EditorLevel } from '../document/types';
import { DEFAULT_CELL_GAP, DEFAULT_CELL_SIZE } from './cells';
import type { ColumnSide, EditorColumnResizeController } from './column-resize';

/**
 * Floor for the divisor in follow: with cells of 12px and a gap of 2px the sum is 14, and 20 is
 * used, so small cells don't make the count jump at a slight movement.
 */
const MIN_STEP_PX = 20;
const DRAG_EVENTS = [
  'pointerdown',
  'pointermove',
  'pointerup',
  'pointercancel',
  'lostpointercapture',
] as const;

export interface EditorColumnHandlesDeps extends Pick<LogicalViewport, 'clientToRenderedBodyPoint'> {
  document: Document;
  getComputedStyle(element: Element): CSSStyleDeclaration;
  isReadOnly(): boolean;
  currentLevel(): EditorLevel | null;
  visibleCols(): number;
  setColsFromUI: EditorColumnResizeController['setFromUI'];
  beginHistoryGroup(): void;
  endHistoryGroup(): void;
}

/** Turns a drag of either handle into column counts, as one undo step. */
export interface EditorColumnHandlesController {
  bind(): void;
  /** Lets go of a handle that the pointer still holds, and answers whether it did. The columns stay as they are. */
  cancel(): boolean;
  release(): void;
}

interface HandleDrag {
  handle: HTMLElement;
  pointerId: number;
  side: ColumnSide;
  levelId: EditorId;
  startX: number;
  startCols: number;
  /** The way for one column. */
  step: number;
}

export function createEditorColumnHandlesController(
  deps: EditorColumnHandlesDeps,
): EditorColumnHandlesController {
  let bound: { handle: HTMLElement; listener(event: PointerEvent): void }[] = [];
  let drag: HandleDrag | null = null;

  const logicalX = (event: PointerEvent) => deps.clientToRenderedBodyPoint(event.clientX, event.clientY).x;

  function columnStep(handle: HTMLElement): number {
    const style = deps.getComputedStyle(handle);
    // A property that is missing parses to NaN, and both NaN and 0 fall back to the default.
    const pixels = (name: string, unset: number) => Number.parseFloat(style.getPropertyValue(name)) || unset;
    return Math.max(MIN_STEP_PX, pixels('--ed-cs', DEFAULT_CELL_SIZE) + pixels('--ed-gap', DEFAULT_CELL_GAP));
  }

  function begin(event: PointerEvent, handle: HTMLElement): void {
    const level = deps.currentLevel();
    // A second pointer is ignored while a drag runs; otherwise it would overwrite the record and
    // leave the first history group open.
    if (drag || deps.isReadOnly() || !level) return;
    event.preventDefault();
    // Which also keeps the focus in place: a level's name would go on taking the keys, and Ctrl+Z with them.
    focusedElement(deps.document)?.blur();
    drag = {
      handle,
      pointerId: event.pointerId,
      side: handle.dataset.colsSide === 'left' ? 'left' : 'right',
      levelId: level.id,
      startX: logicalX(event),
      startCols: deps.visibleCols(),
      step: columnStep(handle),
    };
    deps.beginHistoryGroup();
    handle.classList.add('dragging');
    // With capture, moves that leave the narrow handle still reach its listeners.
    handle.setPointerCapture(event.pointerId);
  }

  const isStillOpen = ({ levelId }: HandleDrag) => sameEditorLevelId(levelId, deps.currentLevel()?.id);

  function follow(event: PointerEvent, { side, startX, startCols, step }: HandleDrag): void {
    event.preventDefault();
    // Measured from the start of the drag, so rounding never adds up. With a step of 54, a move of
    // 100px to the right gives 2 steps: from 8 columns the right handle asks for 10 and the left
    // one for 6.
    const steps = Math.round((logicalX(event) - startX) / step);
    deps.setColsFromUI(startCols + (side === 'left' ? -steps : steps), { side });
  }

  function finish(): boolean {
    if (!drag) return false;
    const { handle, pointerId } = drag;
    // Cleared before the capture is let go, because that fires lostpointercapture: onPointer then
    // finds no drag, and the history group isn't ended twice.
    drag = null;
    handle.classList.remove('dragging');
    if (handle.hasPointerCapture(pointerId)) handle.releasePointerCapture(pointerId);
    deps.endHistoryGroup();
    return true;
  }

  function onPointer(event: PointerEvent, handle: HTMLElement): void {
    if (event.type === 'pointerdown') begin(event, handle);
    else if (drag?.handle !== handle || drag.pointerId !== event.pointerId) return;
    // A key may open another level on the way: that one keeps its columns.
    else if (event.type === 'pointermove' && isStillOpen(drag)) follow(event, drag);
    else finish();
  }

  function release(): void {
    for (const { handle, listener } of bound) {
      for (const type of DRAG_EVENTS) handle.removeEventListener(type, listener);
    }
    finish();
    bound = [];
  }

  return {
    cancel: finish,
    release,
    bind() {
      const handles = [...deps.document.querySelectorAll<HTMLElement>('.editor-cols-handle')];
      // The same handles in the same order keep their listeners, so binding again in mid-drag
      // doesn't end the drag.
      if (handles.length === bound.length && handles.every((handle, i) => handle === bound[i]?.handle))
        return;
      release();
      bound = handles.map((handle) => {
        const listener = (event: PointerEvent) => onPointer(event, handle);
        for (const type of DRAG_EVENTS) handle.addEventListener(type, listener);
        return { handle, listener };
      });
    },
  };
}
