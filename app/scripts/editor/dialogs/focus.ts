export const focusedElement = (document: Document): HTMLElement | null =>
  document.activeElement as HTMLElement | null;

/** Focuses without scrolling; an element that has left the page is passed over. */
export function focusInPlace(element: HTMLElement | null | undefined): void {
  if (element?.isConnected) element.focus({ preventScroll: true });
}

/** Moves the focus one place round a ring. A focus outside it counts as standing before the first. */
export function stepFocus(document: Document, ring: readonly HTMLElement[], step: number): void {
  const focused = focusedElement(document);
  const position = focused ? ring.indexOf(focused) : -1;
  focusInPlace(ring[(position + step + ring.length) % ring.length]);
}

/** For dialogs without a text field, where Backspace has nothing else to do. */
export const isDismissKey = ({ key }: KeyboardEvent): boolean => ['Escape', 'Esc', 'Backspace'].includes(key);
