/** Keeps the event from the page and from the elements further along its way. */
export function consume(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** An event's target may be the document or the window, which lie in nothing. */
export const enclosing = (target: EventTarget | null, selector: string): HTMLElement | null =>
  (target as Partial<Element> | null)?.closest?.<HTMLElement>(selector) ?? null;

/** Capturing throws for a pointer that is gone already, or was never a real one; a gesture does without it. */
export function capturePointer(element: Element, pointerId: number, captured = true): void {
  try {
    if (captured) element.setPointerCapture(pointerId);
    else element.releasePointerCapture(pointerId);
  } catch {
    // Nothing to hold or to give back.
  }
}
