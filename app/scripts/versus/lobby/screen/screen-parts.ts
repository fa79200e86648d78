/** An element that the screen's own markup always has. */
export function part<Part extends HTMLElement = HTMLElement>(scope: Element, selector: string): Part {
  const found = scope.querySelector<Part>(selector);
  if (!found) throw new Error(`The lobby has no ${selector}`);
  return found;
}

export const all = <Part extends HTMLElement = HTMLElement>(scope: Element, selector: string): Part[] => [
  ...scope.querySelectorAll<Part>(selector),
];

export function setText(scope: Element | null | undefined, selector: string, text: string): void {
  if (scope) part(scope, selector).textContent = text;
}

export const setLabel = (node: Element, label: string): void => node.setAttribute('aria-label', label);
export const setPressed = (node: Element, pressed: boolean): void =>
  node.setAttribute('aria-pressed', String(pressed));

/** Null for the window and the document. */
export const elementOf = (target: EventTarget | null): HTMLElement | null =>
  target && 'closest' in target ? (target as HTMLElement) : null;

export const targetOf = (event: Event): HTMLElement | null => elementOf(event.target);

/** Pixels on screen for each of the surface's. */
export const scaleOf = (node: HTMLElement): number =>
  node.getBoundingClientRect().width / node.offsetWidth || 1;

/** Where a node lies within a frame, in the surface's pixels. */
export function logicalBox(node: Element, frame: HTMLElement): { left: number; top: number; width: number } {
  const box = node.getBoundingClientRect();
  const origin = frame.getBoundingClientRect();
  const scale = scaleOf(frame);
  return {
    left: (box.left - origin.left) / scale,
    top: (box.top - origin.top) / scale,
    width: box.width / scale,
  };
}
