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

/** Keeps a drag of files from the page and from the package import beneath; other drags are left alone. */
export function onFileDrag(
  element: HTMLElement,
  type: 'dragenter' | 'dragover' | 'dragleave' | 'drop',
  handle: (transfer: DataTransfer) => void,
): void {
  element.addEventListener(type, (event) => {
    if (!event.dataTransfer?.types.includes('Files')) return;
    if (type !== 'dragleave') event.preventDefault();
    event.stopPropagation();
    handle(event.dataTransfer);
  });
}

export function refuseFiles(transfer: DataTransfer): void {
  transfer.dropEffect = 'none';
}
