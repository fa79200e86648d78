/** The picker under the pointer: clicks, and dragging the carousel round. */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { dragSteps } from './carousel';
import type { PickerFocus } from './picker-focus';
import { type PickerCommands, runAction } from './picker-keys';
import { worldCards } from './picker-panel';

/**
 * A press that strays no further than this, in pixels of the surface, remains a click.
 */
const DRAG_STARTS_PX = 12;
/**
 * Letting go after a drag can bring a click with it, which would select or start something the
 * player didn't mean.
 */
const CLICKS_IGNORED_MS = 240;
/**
 * Stands in when two neighbouring cards can't be measured, for instance when there is just one.
 */
const FALLBACK_STEP_PX = 300;
const SHORTEST_STEP_PX = 20;

/** Lengths are the window's pixels. */
interface Drag {
  pointerId: number;
  /** The card that it began on. */
  worldId: string | undefined;
  startX: number;
  lastX: number;
  lastAt: number;
  /**
   * Window pixels per millisecond between the last two moves only, negative to the left.
   */
  velocity: number;
  /** Window pixels for each pixel of the surface. */
  scale: number;
  stepWidth: number;
  /**
   * Stays true once set, so a drag that returns to its start doesn't become a click again.
   */
  moved: boolean;
}

const closest = ({ target }: Event, selector: string) => (target as Element).closest<HTMLElement>(selector);

/**
 * The distance between the centres of the selected card and the one to its right. Centres at 400
 * and 640 give 240; 20 or less counts as unmeasurable.
 */
function measureStep(overlay: HTMLElement): number {
  const [selected, next] = ['0', '1'].map((slot) =>
    worldCards(overlay)
      .find(({ style }) => style.getPropertyValue('--world-slot') === slot)
      ?.getBoundingClientRect(),
  );
  const width = selected && next ? Math.abs(next.x + next.width / 2 - selected.x - selected.width / 2) : 0;
  return width > SHORTEST_STEP_PX ? width : FALLBACK_STEP_PX;
}

export function listenToPointer(
  { document, performance }: Pick<RuntimeEnvironment, 'document' | 'performance'>,
  overlay: HTMLElement,
  commands: PickerCommands,
  focus: PickerFocus,
  signal: AbortSignal,
): void {
  let drag: Drag | null = null;
  let clicksIgnoredUntil = 0;

  function onDown(event: PointerEvent): void {
    event.stopPropagation();
    focus.clearHighlight();
    // Only the main button, whose number is 0, begins a drag, and only on the carousel.
    if (!commands.canChoose() || event.button || !closest(event, '.vs-world-carousel')) return;
    const { body } = document;
    drag = {
      pointerId: event.pointerId,
      worldId: closest(event, '[data-world-id]')?.dataset.worldId,
      startX: event.clientX,
      lastX: event.clientX,
      lastAt: performance.now(),
      velocity: 0,
      scale: body.offsetWidth ? body.getBoundingClientRect().width / body.offsetWidth : 1,
      stepWidth: measureStep(overlay),
      moved: false,
    };
  }

  function onMove(event: PointerEvent): void {
    if (!drag || drag.pointerId !== event.pointerId) return;
    const now = performance.now();
    // Two moves may share a timestamp, and the minimum of 1 avoids dividing by zero.
    drag.velocity = (event.clientX - drag.lastX) / Math.max(1, now - drag.lastAt);
    drag.lastX = event.clientX;
    drag.lastAt = now;
    // On a page scaled to 1.5, a move of 30 window pixels is 20 on the surface, so the cards keep
    // up with the pointer.
    const offset = (event.clientX - drag.startX) / drag.scale;
    if (!drag.moved && Math.abs(offset) <= DRAG_STARTS_PX) return;
    // Capturing waits until the drag is certain; taken at the press, it would draw the plain click
    // away from the card.
    if (!drag.moved) overlay.setPointerCapture(event.pointerId);
    drag.moved = true;
    overlay.classList.add('is-carousel-dragging');
    overlay.style.setProperty('--world-drag-x', `${offset}px`);
    event.stopPropagation();
  }

  function onEnd(event: PointerEvent): void {
    if (!drag || drag.pointerId !== event.pointerId) return;
    // A finger is held by the card that it touched, which loses it when the overlay takes over.
    if (event.type === 'lostpointercapture' && event.target !== overlay) return;
    const { moved, startX, lastX, lastAt, velocity, stepWidth, worldId } = drag;
    // Cleared before the capture is released below, which sends `lostpointercapture` back to this
    // function. That event then finds no drag and can't move the carousel twice.
    drag = null;
    overlay.classList.remove('is-carousel-dragging');
    overlay.style.removeProperty('--world-drag-x');
    if (overlay.hasPointerCapture(event.pointerId)) overlay.releasePointerCapture(event.pointerId);
    // A press without a drag is left to `onClick`, and a cancelled drag changes nothing.
    if (!moved || event.type === 'pointercancel') return;
    const now = performance.now();
    clicksIgnoredUntil = now + CLICKS_IGNORED_MS;
    // Both lengths are window pixels, so the scale plays no part. With a step of 240, 260 to the
    // left after a rest gives one step forward; at 1 pixel per millisecond on release, 130 is
    // added and it gives two. A drag too short for a step selects the card it began on.
    const steps = dragSteps(lastX - startX, velocity, now - lastAt, stepWidth);
    if (steps) commands.move(steps);
    else if (worldId) commands.selectWorld(Number(worldId));
  }

  function onClick(event: MouseEvent): void {
    event.stopPropagation();
    const button = closest(event, 'button');
    // The ignored click is still stopped above, so nothing behind the picker gets it.
    if (!button || performance.now() < clicksIgnoredUntil) return;
    const { action, worldId } = button.dataset;
    if (!worldId) runAction(commands, action);
    else if (commands.canChoose()) {
      commands.selectWorld(Number(worldId));
      // Silent, because the click needs no navigation sound on top.
      focus.focusCard({ silent: true });
    }
  }

  overlay.addEventListener('pointerdown', onDown, { signal });
  overlay.addEventListener('pointermove', onMove, { signal });
  // Whichever comes first ends the drag, and the others find none.
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    overlay.addEventListener(type, onEnd, { signal });
  }
  overlay.addEventListener('click', onClick, { signal });
}
