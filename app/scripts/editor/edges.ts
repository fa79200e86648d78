export type Edges = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom'>;

export interface Size {
  width: number;
  height: number;
}

/** The lower limit wins where there is no room. */
export const clamp = (value: number, low: number, high: number): number =>
  Math.max(low, Math.min(value, high));

export const sizeOf = (element: HTMLElement): Size => ({
  width: element.offsetWidth,
  height: element.offsetHeight,
});

/** The window shows the page scaled; this is a box of the window in an element's unscaled pixels. */
export function edgesWithin(frame: HTMLElement, box: Edges): Edges {
  const origin = frame.getBoundingClientRect();
  const scaleX = (frame.offsetWidth && origin.width / frame.offsetWidth) || 1;
  const scaleY = (frame.offsetHeight && origin.height / frame.offsetHeight) || 1;
  return {
    left: (box.left - origin.left) / scaleX,
    right: (box.right - origin.left) / scaleX,
    top: (box.top - origin.top) / scaleY,
    bottom: (box.bottom - origin.top) / scaleY,
  };
}
