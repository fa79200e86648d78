/*
 * Reorders mission chips by pointer. Starting a drag makes a floating copy, marks the real chip as
 * the gap and listens on the whole document for that pointer. Moves place the copy and shift the
 * chip itself within the list, so the order on the page is already the new one at release and
 * committing merely cleans up and marks the level as changed. The single drag record is the shared
 * state; the exposed methods work on it too, and destroy() clears it from any state.
 */
import type { BodyPoint } from '../../runtime/logical-viewport';
import { consume } from '../events';
import type { MissionDrag, MissionDragOptions } from '../panel/mission-tools';
import { CHIP_SELECTOR, DROP_AFTER, DROP_BEFORE } from './chip-record';

const PLACEHOLDER_MARKS = ['chip-drag-placeholder', 'chip-dragging'];
/**
 * The dragged chip carries the placeholder marks, so it does not count among the neighbours that
 * the gap is measured against.
 */
const RESTING_CHIPS = `${CHIP_SELECTOR}:not(.chip-drag-placeholder):not(.chip-dragging)`;

interface Drag {
  chip: HTMLElement;
  image: HTMLElement;
  /** Where the chip was taken, from its corner, in units of the surface. */
  grab: BodyPoint;
  stopListening(): void;
}

/** A copy follows the pointer while the chip itself moves through the list as the gap. */
export function createEditorMissionDrag(ports: MissionDragOptions): MissionDrag {
  const { document, window } = ports;
  let drag: Drag | null = null;

  function clearDropMarkers(): void {
    for (const marked of document.querySelectorAll(`.${DROP_BEFORE}, .${DROP_AFTER}`)) {
      marked.classList.remove(DROP_BEFORE, DROP_AFTER);
    }
  }

  function floatingCopy(chip: HTMLElement, width: number, height: number): HTMLElement {
    const image = document.importNode(chip, true);
    // The chip may carry marks of a drag or a drop when it is copied; the copy must not look like
    // the gap.
    image.classList.remove(...PLACEHOLDER_MARKS, DROP_BEFORE, DROP_AFTER);
    image.classList.add('chip-drag-image');
    ports.syncMissionChip(image, ports.missionFromChip(chip));
    ports.setDragBoxSize(image, width, height);
    for (const button of image.querySelectorAll('button')) button.disabled = true;
    document.body.append(image);
    return image;
  }

  function moveImage(clientX: number, clientY: number): void {
    // The last event of a native drag reports (0, 0).
    const isPoint = Number.isFinite(clientX) && Number.isFinite(clientY) && (clientX !== 0 || clientY !== 0);
    if (!drag || !isPoint) return;
    const { x, y } = ports.clientToRenderedBodyPoint(clientX, clientY);
    // Subtracting the grab point keeps the same spot of the chip under the pointer: a chip at 100
    // pressed at 112 has a grab of 12, so a pointer at 212 puts the copy at 200.
    drag.image.style.left = `${x - drag.grab.x}px`;
    drag.image.style.top = `${y - drag.grab.y}px`;
  }

  function updatePlaceholder(list: HTMLElement, y: number): void {
    // A chip that a render has replaced meanwhile must not come back into the list.
    if (!drag?.chip.isConnected) return;
    const next = ports.dragInsertBeforeElement(list, RESTING_CHIPS, y, [drag.chip]);
    // The chip is moved only when its place changes, since reinserting it on each move would
    // disturb the page for nothing. A null neighbour puts it at the end.
    if (drag.chip.nextElementSibling !== next) list.insertBefore(drag.chip, next);
  }

  function movePlaceholder(target: HTMLElement, before: boolean): void {
    if (!drag || target === drag.chip) return;
    if (before) target.before(drag.chip);
    else target.after(drag.chip);
  }

  // Can be called at any time: without a drag it still clears drop markers and answers false.
  function destroy(): boolean {
    const wasDragged = drag !== null;
    drag?.stopListening();
    drag?.image.remove();
    drag?.chip.classList.remove(...PLACEHOLDER_MARKS);
    drag = null;
    clearDropMarkers();
    return wasDragged;
  }

  function commit(): boolean {
    // When the level is read-only or the chip has left the page, nothing is marked as changed and
    // the drag is left for destroy() to end.
    if (ports.isReadOnly() || !drag?.chip.isConnected) return false;
    // The marks and the copy are gone before the change is announced, so whatever reacts to it
    // finds the list at rest.
    destroy();
    ports.markDirty();
    return true;
  }

  function follow(pointerId: number, list: HTMLElement): () => void {
    const types = ['pointermove', 'pointerup', 'pointercancel'] as const;
    function onPointer(event: PointerEvent): void {
      if (event.pointerId !== pointerId) return;
      consume(event);
      if (event.type === 'pointermove') {
        moveImage(event.clientX, event.clientY);
        updatePlaceholder(list, event.clientY);
        return;
      }
      if (event.type === 'pointerup') commit();
      // After a successful commit this finds no drag and is harmless; after a refused commit or a
      // pointercancel it does the cleaning up.
      destroy();
    }
    for (const type of types) document.addEventListener(type, onPointer, true);
    window.addEventListener('blur', destroy);
    return () => {
      for (const type of types) document.removeEventListener(type, onPointer, true);
      window.removeEventListener('blur', destroy);
    };
  }

  function start(event: PointerEvent, list: HTMLElement, chip: HTMLElement): void {
    if (drag || event.button !== 0 || ports.isReadOnly()) return;
    consume(event);
    // Box and press are both converted to the surface's units, so their difference can be used
    // directly when the copy is placed.
    const box = ports.rectToRenderedBodyRect(chip.getBoundingClientRect());
    const press = ports.clientToRenderedBodyPoint(event.clientX, event.clientY);
    drag = {
      chip,
      image: floatingCopy(chip, box.width, box.height),
      grab: { x: press.x - box.left, y: press.y - box.top },
      stopListening: follow(event.pointerId, list),
    };
    chip.classList.add(...PLACEHOLDER_MARKS);
    moveImage(event.clientX, event.clientY);
  }

  return {
    start,
    source: () => drag?.chip ?? null,
    clearDropMarkers,
    moveImage,
    updatePlaceholder,
    movePlaceholder,
    commit,
    destroy,
  };
}
