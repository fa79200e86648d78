/** An element that the dialog's own markup is known to hold. */
export function partOf<Part extends HTMLElement = HTMLElement>(root: ParentNode, selector: string): Part {
  const part = root.querySelector<Part>(selector);
  if (!part) throw new Error(`The campaign dialog has no ${selector}`);
  return part;
}

/**
 * An absent root gives an empty array, as does a selector that matches nothing, where partOf would
 * throw.
 */
export const partsOf = <Part extends HTMLElement = HTMLElement>(
  root: ParentNode | null | undefined,
  selector: string,
): Part[] => [...(root?.querySelectorAll<Part>(selector) ?? [])];

export const actionButton = (root: ParentNode, action: string) =>
  partOf<HTMLButtonElement>(root, `[data-action="${action}"]`);

/**
 * An event target need not be an element: the window, for one, has no closest, and the optional
 * call then ends in null.
 */
export const closestOf = (target: EventTarget | null | undefined, selector: string): HTMLElement | null =>
  (target as Partial<Element> | null | undefined)?.closest?.<HTMLElement>(selector) ?? null;

/**
 * Without preventScroll the browser would jump to the element at once, ahead of a caller that
 * scrolls by itself.
 */
export const focusInPlace = (element: HTMLElement | null | undefined): void =>
  element?.focus({ preventScroll: true });

export function windowOf(document: Document): Window & typeof globalThis {
  if (!document.defaultView) throw new Error('The campaign dialog needs a document in a window');
  return document.defaultView;
}
