/*
 * Drags a special tile between the zones with pointer events and a floating copy. A press records
 * a drag and listens on the document. The first move past the threshold lifts the ghost, further
 * moves place it and highlight the zone below, and the pointerup hands the tile to moveTile. There
 * is one drag at a time, held in a shared variable. Drop, cancel, blur and a new press all end it
 * through release, which itself never moves the tile.
 */
import type { LogicalViewport } from '../../../runtime/logical-viewport';
import { capturePointer, consume, enclosing } from '../../events';
import { PERCENT_BUTTON, percentButtons, specialIdOf } from './tiles';

const DRAG_THRESHOLD_PX = 7;
const GHOST_SCALE = 1.04;

export interface SpecialTilePointerDragPorts {
  document: Document;
  window: Pick<Window, 'addEventListener'>;
  isReadOnly(): boolean;
  isRequired(specialId: string): boolean;
  hideTooltip(options: { immediate: boolean }): void;
  rectToBodyRect: LogicalViewport['rectToRenderedBodyRect'];
  clientToBodyPoint: LogicalViewport['clientToRenderedBodyPoint'];
  setDragActive(active: boolean): void;
}

export interface TileZones {
  activeZone: HTMLElement;
  inactiveZone: HTMLElement;
  findZone(clientX: number, clientY: number): HTMLElement | null;
  /** Answers whether it moved. */
  moveTile(tile: HTMLElement | undefined, zone: HTMLElement | null): boolean;
}

export interface SpecialTilePointerDrag {
  bind(tile: HTMLElement, zones: TileZones): void;
  /** Ends a drag without moving its tile. Answers whether there was one. */
  release(): boolean;
}

interface Drag {
  tile: HTMLElement;
  zones: TileZones;
  /**
   * Kept for its pointer id and for its position, from which the distance is measured.
   */
  press: PointerEvent;
  listeners: AbortController;
  /** Null until the pointer has gone far enough. */
  ghost: HTMLElement | null;
  /**
   * The zone that carries the highlight, or null when the pointer was over neither at the last
   * move.
   */
  zone: HTMLElement | null;
}

export function createSpecialTilePointerDrag(ports: SpecialTilePointerDragPorts): SpecialTilePointerDrag {
  const { document } = ports;
  let current: Drag | null = null;

  function release(): boolean {
    if (!current) return false;
    const { listeners, tile, press, zone, ghost } = current;
    // Emptied before the cleanup, so a call that arrives in the middle of it finds nothing to end.
    current = null;
    listeners.abort();
    capturePointer(tile, press.pointerId, false);
    tile.classList.remove('is-pointer-dragging');
    zone?.classList.remove('dragover');
    ghost?.remove();
    // Also runs for a press that never lifted its tile, so it may come without a matching true.
    ports.setDragActive(false);
    // A press that stayed below the threshold doesn't count as a drag.
    return ghost !== null;
  }

  function lift({ tile, zones }: Drag): HTMLElement {
    ports.setDragActive(true);
    ports.hideTooltip({ immediate: true });
    // Measured before the dragging class goes on, so its styles can't affect the size of the
    // ghost.
    const { left, right, top, bottom } = ports.rectToBodyRect(tile.getBoundingClientRect());
    const ghost = tile.cloneNode(true) as HTMLElement;
    tile.classList.add('is-pointer-dragging');
    // The copy is in the document together with its original, and an id must be unique there.
    ghost.removeAttribute('id');
    ghost.classList.add('cfg-special-drag-ghost');
    // On the body the ghost no longer stands in a zone, so a class has to tell which one it came
    // from.
    ghost.classList.toggle('is-inactive', tile.parentElement === zones.inactiveZone);
    for (const button of percentButtons(ghost)) button.disabled = true;
    ghost.style.width = `${right - left}px`;
    ghost.style.height = `${bottom - top}px`;
    return document.body.appendChild(ghost);
  }

  function follow(drag: Drag, event: PointerEvent): void {
    const { clientX, clientY } = event;
    const distance = Math.hypot(clientX - drag.press.clientX, clientY - drag.press.clientY);
    // Applies until the tile is lifted. After that the pointer may come back near its start
    // without losing the ghost.
    if (!drag.ghost && distance < DRAG_THRESHOLD_PX) return;
    drag.ghost ??= lift(drag);
    consume(event);

    const { x, y } = ports.clientToBodyPoint(clientX, clientY);
    // Transforms apply from right to left: the ghost is scaled, shifted back by half its size and
    // then moved to the point, which centres it under the pointer.
    drag.ghost.style.transform = `translate(${x}px, ${y}px) translate(-50%, -50%) scale(${GHOST_SCALE})`;
    const zone = drag.zones.findZone(clientX, clientY);
    if (zone === drag.zone) return;
    drag.zone?.classList.remove('dragover');
    zone?.classList.add('dragover');
    drag.zone = zone;
  }

  function drop({ ghost, tile, zone, zones }: Drag, event: PointerEvent): void {
    // The parameters already hold the fields of the drag, so it can be ended first. The ghost and
    // the highlight are gone before the tile moves.
    release();
    // Without a ghost this was a plain press, and its event is left alone for a click or double
    // click.
    if (!ghost) return;
    consume(event);
    zones.moveTile(tile, zone);
  }

  function begin(press: PointerEvent, tile: HTMLElement, zones: TileZones): void {
    // Takes the primary button alone, and leaves a press on − or + to the binding that repeats it.
    if (ports.isReadOnly() || press.button !== 0 || enclosing(press.target, PERCENT_BUTTON)) return;
    // A required special can't leave the active zone, but an inactive one may still be dragged
    // into it.
    if (tile.parentElement === zones.activeZone && ports.isRequired(specialIdOf(tile))) return;
    release();
    const drag: Drag = { tile, zones, press, listeners: new AbortController(), ghost: null, zone: null };
    const { signal } = drag.listeners;
    current = drag;
    capturePointer(tile, press.pointerId);

    const steps = [
      ['pointermove', follow],
      ['pointerup', drop],
      ['pointercancel', release],
    ] as const;
    for (const [type, step] of steps) {
      // Ignores other pointers, such as a second finger, which would otherwise move or drop the
      // tile.
      const listener = (event: PointerEvent) => event.pointerId === press.pointerId && step(drag, event);
      // Capturing on the document gets the event before a handler further in can stop it, and a
      // listener that isn't passive may cancel it.
      document.addEventListener(type, listener, { capture: true, passive: false, signal });
    }
    ports.window.addEventListener('blur', release, { signal });
  }

  return {
    bind(tile, zones) {
      // Keeps the browser's own drag from starting on the same press and cancelling the pointer
      // events.
      tile.draggable = false;
      tile.addEventListener('pointerdown', (press) => begin(press, tile, zones));
    },
    release,
  };
}
