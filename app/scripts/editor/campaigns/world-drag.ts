/*
 * Turns a pointer press on a world's row into a drag, with a copy of the row under the pointer and
 * a marker at the place of the drop. A press on a row that may be dragged creates the Drag record;
 * move lifts the ghost once the pointer has gone far enough, and locate keeps the target up to
 * date. Release, loss of the pointer, blur and cancel go through end, which clears up and reports
 * a drop just for a lifted row over a list. At most one drag exists at a time.
 */
import type { BodyPoint } from '../../runtime/logical-viewport';
import { buildElement } from '../build-element';
import { closestOf, partsOf, windowOf } from './elements';
import type { CampaignListSide, EditorCampaignsDeps } from './types';
import { listAround, rowAround, rowId, rowsOf } from './world-rows';

export interface CampaignWorldDragDeps extends Pick<EditorCampaignsDeps, 'document' | 'clientToBodyPoint'> {
  root: HTMLElement;
  isBusy(): boolean;
  /** The index counts the list's rows without the dragged one. */
  drop(id: string, side: CampaignListSide, index: number): void;
}

/** Carries a world's row with the pointer, and says where it was dropped. */
export interface CampaignWorldDrag {
  /** Ends a drag without a drop. True when it had begun to move. */
  cancel(): boolean;
  isCarrying(): boolean;
  release(): void;
}

interface Drag {
  row: HTMLElement;
  pointerId: number;
  /** On the screen. */
  start: BodyPoint;
  last: BodyPoint;
  /** On the surface. */
  offset: BodyPoint;
  width: number;
  height: number;
  /**
   * Null until the row is lifted; this is what tells a mere press from a drag.
   */
  ghost: HTMLElement | null;
  /**
   * Null while the pointer is over neither list, and a release there drops nothing.
   */
  target: { list: HTMLElement; side: CampaignListSide; index: number } | null;
  frame: number;
  input: AbortController;
}

/**
 * A movement of 3 across and 4 down has length 5 and lifts the row; anything shorter remains a
 * click.
 */
const THRESHOLD = 5;
const EDGE_ZONE = 44;
const EDGE_STEP = 10;
/** Elsewhere on a row, a finger scrolls the list. */
const TOUCH_HANDLES = '.campaign-world-icon, .campaign-world-number';

export function createCampaignWorldDrag(deps: CampaignWorldDragDeps): CampaignWorldDrag {
  const { document, root, clientToBodyPoint } = deps;
  const window = windowOf(document);
  const listeners = new window.AbortController();
  const marker = buildElement(document, 'div', { class: 'campaign-drop-marker' });
  let current: Drag | null = null;
  let swallowsClick = false;

  function markList(target: HTMLElement | null): void {
    // The marker goes before locate measures the rows, so the space it takes can't shift their
    // middles.
    marker.remove();
    for (const list of partsOf(root, '[data-campaign-list]'))
      list.classList.toggle('is-drop-target', list === target);
  }

  function locate(drag: Drag): void {
    const list = listAround(document.elementFromPoint(drag.last.x, drag.last.y));
    markList(list);
    drag.target = null;
    if (!list || !root.contains(list)) return;
    // By id: a catalogue page that arrives during the drag replaces every row.
    const rows = rowsOf(list).filter((row) => rowId(row) !== rowId(drag.row));
    // The first row whose middle lies below the pointer. With rows 40 high at 100, 140 and 180, a
    // pointer at 165 is past the middles 120 and 160 but not 200, so the index is 2.
    const below = rows.find((row) => {
      const { top, height } = row.getBoundingClientRect();
      return drag.last.y < top + height / 2;
    });
    const side = list.dataset.campaignList === 'selected' ? 'selected' : 'available';
    drag.target = { list, side, index: below ? rows.indexOf(below) : rows.length };
    // The marker is shown in the chosen list alone, where the index decides the order.
    if (side === 'selected') list.insertBefore(marker, below ?? null);
  }

  // Runs even while the pointer rests, because the list may scroll or be redrawn beneath it. Each
  // round stores its new frame number, so end can cancel the one that is pending.
  function followEachFrame(drag: Drag): void {
    drag.frame = window.requestAnimationFrame(() => {
      locate(drag);
      const list = drag.target?.list;
      if (list) {
        const { top, bottom, height } = list.getBoundingClientRect();
        // On a short list the zones shrink: at a height of 120 each is 30, which leaves a middle
        // half where nothing scrolls.
        const zone = Math.min(EDGE_ZONE, height / 4);
        if (drag.last.y < top + zone) list.scrollTop -= EDGE_STEP;
        else if (drag.last.y > bottom - zone) list.scrollTop += EDGE_STEP;
      }
      followEachFrame(drag);
    });
  }

  function lift(drag: Drag): HTMLElement {
    const ghost = drag.row.cloneNode(true) as HTMLElement;
    ghost.classList.add('campaign-world-ghost');
    // The copy has the row's buttons too; inert keeps them from taking focus or pointer input.
    ghost.inert = true;
    ghost.setAttribute('aria-hidden', 'true');
    Object.assign(ghost.style, { width: `${drag.width}px`, height: `${drag.height}px` });
    document.body.append(ghost);
    drag.row.classList.add('is-dragging');
    root.classList.add('is-dragging-world');
    followEachFrame(drag);
    return ghost;
  }

  function move(drag: Drag, event: PointerEvent): void {
    if (event.pointerId !== drag.pointerId || !clientToBodyPoint) return;
    const { clientX: x, clientY: y } = event;
    drag.last = { x, y };
    // The threshold holds just until the lift; afterwards the row follows even back to its
    // starting point.
    if (!drag.ghost && Math.hypot(x - drag.start.x, y - drag.start.y) < THRESHOLD) return;
    event.preventDefault();
    drag.ghost ??= lift(drag);
    const point = clientToBodyPoint(x, y);
    // Taking off the offset keeps the ghost under the pointer at the point where the row was
    // gripped.
    drag.ghost.style.left = `${point.x - drag.offset.x}px`;
    drag.ghost.style.top = `${point.y - drag.offset.y}px`;
    locate(drag);
  }

  function end(drops: boolean): boolean {
    if (!current) return false;
    const { row, pointerId, ghost, target, frame, input } = current;
    // Emptied first, so that a further call to end during the clean-up or the drop finds nothing
    // to do.
    current = null;
    input.abort();
    window.cancelAnimationFrame(frame);
    row.classList.remove('is-dragging');
    root.classList.remove('is-dragging-world');
    markList(null);
    if (row.hasPointerCapture(pointerId)) row.releasePointerCapture(pointerId);
    // A press that never lifted the row ends here, and its click goes through as usual.
    if (!ghost) return false;
    ghost.remove();
    swallowsClick = true;
    // Comes last because the callback may redraw the lists; by then the marker, classes and
    // listeners of the drag are gone.
    if (drops && target) deps.drop(rowId(row), target.side, target.index);
    return true;
  }

  const cancel = () => end(false);

  function press(event: PointerEvent): void {
    // A new press means that no click of the last drag is still to come.
    swallowsClick = false;
    const row = rowAround(event.target);
    if (!row || event.button || deps.isBusy() || closestOf(event.target, 'button') || !clientToBodyPoint)
      return;
    if (event.pointerType === 'touch' && !closestOf(event.target, TOUCH_HANDLES)) return;
    // A press by a second pointer drops the first drag without effect.
    cancel();

    const { pointerId, clientX: x, clientY: y } = event;
    const box = row.getBoundingClientRect();
    // Both corners are converted, not just the position, so that the ghost's width and height are
    // in the same units as its left and top.
    const corner = clientToBodyPoint(box.left, box.top);
    const opposite = clientToBodyPoint(box.right, box.bottom);
    const point = clientToBodyPoint(x, y);
    const drag: Drag = {
      row,
      pointerId,
      start: { x, y },
      last: { x, y },
      offset: { x: point.x - corner.x, y: point.y - corner.y },
      width: opposite.x - corner.x,
      height: opposite.y - corner.y,
      ghost: null,
      target: null,
      frame: 0,
      input: new window.AbortController(),
    };
    current = drag;
    row.setPointerCapture(pointerId);
    const { signal } = drag.input;
    // Listens on the window because a redraw can take the pressed row out of the document, and the
    // drag must still get its events.
    window.addEventListener('pointermove', (moved) => move(drag, moved), { signal });
    window.addEventListener('pointerup', (up) => up.pointerId === pointerId && end(true), { signal });
    window.addEventListener('pointercancel', (lost) => lost.pointerId === pointerId && cancel(), { signal });
    window.addEventListener('blur', cancel, { signal });
  }

  function swallowClick(event: MouseEvent): void {
    if (!swallowsClick) return;
    swallowsClick = false;
    // A drop that replaces the rows is followed by no click: the next key's or controller's press must count.
    if (!event.detail) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  root.addEventListener('pointerdown', press, { signal: listeners.signal });
  // The capture phase puts this ahead of bubbling click listeners on the same root, which
  // stopImmediatePropagation then keeps from running.
  root.addEventListener('click', swallowClick, { signal: listeners.signal, capture: true });

  return {
    cancel,
    isCarrying: () => Boolean(current?.ghost),
    release() {
      cancel();
      listeners.abort();
    },
  };
}
