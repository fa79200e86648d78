/** What the notice and the lobby's room draw with. Icons are the `d` of a stroked path on a 24 × 24 grid. */

export const HAND_PATH =
  'M8 13V5.5a1.5 1.5 0 0 1 3 0V11V3.5a1.5 1.5 0 0 1 3 0V11V5a1.5 1.5 0 0 1 3 0v6.5V8a1.5 1.5 0 0 1 3 0v7a7 7 0 0 1-7 7h-.8a6.5 6.5 0 0 1-5.3-2.8L3.6 14.3a1.5 1.5 0 0 1 2.4-1.8L8 15z';

export const CROWN_PATH = 'M5 16 3 6l5.5 4.5L12 4l3.5 6.5L21 6l-2 10zM5 20h14';

/**
 * Keyed by a player's status. A status without an entry has no icon here, so look it up with that
 * in mind.
 */
export const STATUS_ICONS = {
  accepted: HAND_PATH,
  ready: 'M7 11H3v10h4zm0 0 4.5-8c2 0 2.8 1.4 2.4 3.2L13.3 9H19a2 2 0 0 1 2 2.4l-1.5 8a2 2 0 0 1-2 1.6H7',
  declined: 'M7 13H3V3h4zm0 0 4.5 8c2 0 2.8-1.4 2.4-3.2l-.6-2.8H19a2 2 0 0 0 2-2.4l-1.5-8a2 2 0 0 0-2-1.6H7',
  left: 'M10 4H6a2 2 0 0 0-2 2v12a2 2 0 0 0 2 2h4M10 12h11m-4-4 4 4-4 4',
} as const;

export const REPLY_ICONS = { accept: 'm4.5 12.5 5 5 10-11', decline: 'm6 6 12 12M18 6 6 18' } as const;

const SVG = 'http://www.w3.org/2000/svg';

export function lineIcon(document: Document, outline: string): SVGElement {
  // The namespace is needed: an `svg` made with plain `createElement` is an unknown HTML element
  // and draws nothing.
  const icon = document.createElementNS(SVG, 'svg');
  icon.setAttribute('viewBox', '0 0 24 24');
  // Screen readers skip the icon, so its meaning has to stand in text or a label beside it.
  icon.setAttribute('aria-hidden', 'true');
  const path = document.createElementNS(SVG, 'path');
  path.setAttribute('d', outline);
  icon.append(path);
  return icon;
}
