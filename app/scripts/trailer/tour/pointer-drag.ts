/*
 * Acts out a mouse drag between the centres of two elements with synthetic pointer events. The
 * press goes to the source, while the moves and the end go to the document. Both centres are
 * measured once, before the press, so neither element should move during the drag.
 */
import { glide } from '../pacing';
import type { TourContext } from '../trailer-types';
import type { TourPagePorts } from './tour-ports';

/**
 * The pointer id stays the same from press to release; `buttons` is added per event, 1 while held
 * and 0 at the end.
 */
const POINTER = {
  pointerId: 71,
  pointerType: 'mouse',
  isPrimary: true,
  button: 0,
  bubbles: true,
  cancelable: true,
};

function centreOf(element: Element): { x: number; y: number } {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Drags with a mouse of the tour's own. */
export async function drag(
  { document, now }: TourPagePorts,
  context: TourContext,
  source: Element | null | undefined,
  target: Element | null | undefined,
  durationMs: number,
): Promise<void> {
  // Thrown before the press, so no half-begun drag is left behind.
  if (!source || !target) throw new Error('Trailer editor drag target missing');
  const from = centreOf(source);
  const to = centreOf(target);
  const send = (receiver: EventTarget, type: string, { x, y }: typeof from, buttons: number) =>
    receiver.dispatchEvent(new PointerEvent(type, { ...POINTER, buttons, clientX: x, clientY: y }));

  send(source, 'pointerdown', from, 1);
  const hasArrived = await glide(context, now, durationMs, (t) => {
    // Sideways first: the palette takes a move up or down for a scroll.
    const x = from.x + (to.x - from.x) * Math.min(1, 1.3 * t);
    // At half time the pointer is 65% of the way across but 25% of the way down; it is fully
    // across at about t = 0.77.
    send(document, 'pointermove', { x, y: from.y + (to.y - from.y) * t * t }, 1);
  });
  // A glide that was cut short ends in a cancel, so that the block isn't dropped.
  send(document, hasArrived ? 'pointerup' : 'pointercancel', to, 0);
}
