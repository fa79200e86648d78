/** On the page's root and body while nobody uses the mouse. */
export const HIDDEN_POINTER_CLASS = 'cursor-hidden';

export const isPointerHidden = ({ documentElement, body }: Document): boolean =>
  [documentElement, body].some(({ classList }) => classList.contains(HIDDEN_POINTER_CLASS));

/** Hears a pointer that moves over the element. One that is hidden, and only nudged, takes nothing from the keys. */
export function onPointed(
  element: HTMLElement,
  point: (event: PointerEvent) => unknown,
  signal?: AbortSignal,
): void {
  element.addEventListener(
    'pointermove',
    (event) => {
      if (!isPointerHidden(element.ownerDocument)) point(event);
    },
    { signal },
  );
}
