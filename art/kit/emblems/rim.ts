/** What all emblems share: the firm dark line around them, and their gold. */
import { outline } from '../light';
import { group, type Sheet } from '../svg';

export const EDGE = '#1c1238';

export const GOLD = '#f2b21c';

/** The middle of a thing's box. */
export const C = 128;

export const rimmed = (sheet: Sheet, markup: string, width = 5) =>
  group(markup, { filter: outline(sheet, width, EDGE) });

/** Markup of a 256 box turned about its middle and scaled. */
export const spin = (markup: string, turn: number, scale = 1, x = C, y = C) =>
  group(group(markup, { x: -C, y: -C }), { x, y, turn, scale });
