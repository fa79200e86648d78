import { MAP_CLASS } from '../map-hooks';

/*
 * The route is one strip that moves sideways inside the map. Its only position is an offset in logical
 * pixels, positive to the right, in its own transform.
 */

type Box = HTMLElement | null | undefined;

/** Where the first step rests at the route's left end, left of the middle. */
export const FIRST_STEP_SHIFT = 96;

/** The offset within a computed transform, which during an animation is the one on screen. */
export function campaignTranslateXFromTransform(transform: string | null | undefined): number {
  const text = transform ?? '';
  const values = text.slice(text.indexOf('(') + 1).split(',');
  return Number.parseFloat(values[text.startsWith('matrix3d(') ? 12 : 4] ?? '') || 0;
}

/** The middle of an element, measured from the route's left edge. */
export function campaignElementCenterInRoute(route: Box, element: Box): number {
  if (!route || !element) return 0;
  let center = element.offsetWidth / 2;
  for (let at: Box = element; at && at !== route; at = at.offsetParent as Box) center += at.offsetLeft;
  return center;
}

/** The offset that brings an element to the middle of the map. */
export function campaignRouteCenterX(map: Box, element: Box): number {
  const route = element?.closest<HTMLElement>(`.${MAP_CLASS.route}`);
  if (!map || !route) return 0;
  return map.clientWidth / 2 - campaignElementCenterInRoute(route, element);
}

/** Keeps the route from leaving the map: at either end its last thing may still stand in the middle. */
export function campaignRouteClampX(map: Box, route: Box, x: number): number {
  if (!map || !route) return x;
  const style = route.ownerDocument.defaultView?.getComputedStyle(route);
  const paddingLeft = Number.parseFloat(style?.paddingLeft ?? '') || 0;
  const paddingRight = Number.parseFloat(style?.paddingRight ?? '') || 0;
  const middle = map.clientWidth / 2;
  const min = Math.min(0, middle - (route.scrollWidth - paddingRight));

  const firstStep = route.querySelector<HTMLElement>(`.${MAP_CLASS.step}`);
  const firstThing = firstStep ?? route.querySelector<HTMLElement>(`.${MAP_CLASS.card}`);
  const firstView = firstThing
    ? campaignRouteCenterX(map, firstThing) - (firstStep ? FIRST_STEP_SHIFT : 0)
    : middle - paddingLeft;
  const max = Math.max(min, Math.min(middle - paddingLeft, firstView));
  return Math.min(max, Math.max(min, x));
}

/** A pointer's movement over the screen in the route's own pixels. */
export function campaignPointerDeltaToRoute(map: Box, deltaX: number): number {
  const scale = map ? map.getBoundingClientRect().width / map.offsetWidth : 1;
  return scale > 0 && Number.isFinite(scale) ? deltaX / scale : deltaX;
}

export function campaignSetRouteX(route: Box, x: number): void {
  if (route) route.style.transform = `translateX(${x}px)`;
}

/** Ends whatever animates the element itself, what its style sheet animates included. */
export function cancelAnimationsOf(element: Box): void {
  for (const animation of element?.getAnimations?.() ?? []) animation.cancel();
}
