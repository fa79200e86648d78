/** The player's system asks for less movement. */
export const prefersReducedMotion = ({ defaultView }: Document): boolean =>
  defaultView?.matchMedia?.('(prefers-reduced-motion: reduce)').matches ?? false;
