/** From where a pawn stood to where it stands, in the surface's own pixels. */
export interface PawnDisplacement {
  dx: number;
  dy: number;
}

export interface PawnHopOptions extends PawnDisplacement {
  duration: number;
  height: number;
  /** The hop's highest point: when it is reached, and how much of the way back is left there. */
  peak: { at: number; left: number };
}

/** Moves the pawn and answers how far it went on the screen. */
export function displacementOf(pawn: HTMLElement, move: () => void): PawnDisplacement {
  const { body } = pawn.ownerDocument;
  const scale = (body.offsetWidth && body.getBoundingClientRect().width / body.offsetWidth) || 1;
  const before = pawn.getBoundingClientRect();
  move();
  const after = pawn.getBoundingClientRect();
  return {
    dx: (before.left + before.width / 2 - after.left - after.width / 2) / scale,
    dy: (before.top + before.height / 2 - after.top - after.height / 2) / scale,
  };
}

/**
 * An arc that ends where the element rests. `translate` adds to the resting transform, so the style sheet alone
 * says where that is. Nothing on a page without animations.
 */
export function animateHop(element: HTMLElement, hop: PawnHopOptions): Animation | undefined {
  const { dx, dy, duration, height, peak } = hop;
  return element.animate?.(
    [
      { translate: `${dx}px ${dy}px`, easing: 'ease-out' },
      { translate: `${dx * peak.left}px ${dy * peak.left - height}px`, offset: peak.at, easing: 'ease-in' },
      { translate: '0px 0px' },
    ],
    { duration, fill: 'both' },
  );
}
