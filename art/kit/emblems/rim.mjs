/** What all emblems share: the firm dark line around them, and their gold. */
import { outline } from '../light.mjs';
import { group } from '../svg.mjs';

export const EDGE = '#1c1238';

export const GOLD = '#f2b21c';

/** The middle of a thing's box. */
export const C = 128;

/** @param {import('../svg.mjs').Sheet} sheet @param {string} markup @param {number} [width] */
export const rimmed = (sheet, markup, width = 5) => group(markup, { filter: outline(sheet, width, EDGE) });

/** Markup of a 256 box turned about its middle and scaled. */
export const spin = (markup, turn, scale = 1, x = C, y = C) =>
  group(group(markup, { x: -C, y: -C }), { x, y, turn, scale });
