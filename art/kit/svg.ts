/**
 * The sheet: one picture in the making.
 *
 *   import { createSheet } from '../kit/svg';
 *   const sheet = createSheet(256, 256);
 *   const sky = sheet.linear(['#fff', '#39f'], { angle: 90 });   // 'url(#a0)', use it as a fill
 *   sheet.add(`<path d="${circle(128, 128, 90)}" fill="${sky}"/>`);
 *   return sheet.toString();                                     // the SVG text
 *
 * Everything in the kit takes the sheet first, puts its gradients and filters there (equal ones once),
 * and returns markup. Coordinates are the picture's own pixels.
 */
import type { Point } from './place';

/** Offset 0 to 1, colour, opacity. */
export type Stop = [number, string, number?];

export interface Sheet {
  width: number;
  height: number;
  /** The picture is drawn at this multiple and scaled down. */
  oversample: number;
  /** Appends markup to the picture. */
  add: (...markup: string[]) => void;
  /** Defines an element, gives its url(#id). */
  def: (tag: string, attributes: string, inner: string) => string;
  /** Gradient over the shape's box; 0 runs to the right, 90 down, 45 with the light (the default). */
  linear: (stops: (string | Stop)[], options?: { angle?: number }) => string;
  radial: (
    stops: (string | Stop)[],
    options?: { cx?: number; cy?: number; r?: number; fx?: number; fy?: number },
  ) => string;
  /** margin: room around the shape's box, as a fraction of it */
  filter: (primitives: string, options?: { margin?: number }) => string;
  clip: (d: string, rule?: 'evenodd' | 'nonzero') => string;
  /** White shows, black hides. */
  mask: (markup: string) => string;
  toString: () => string;
}

export const round = (n: number) => Math.round(n * 100) / 100;

function stopMarkup(stops: (string | Stop)[]) {
  return stops
    .map((stop, i) => {
      const [offset, colour, opacity = 1] =
        typeof stop === 'string' ? [i / Math.max(1, stops.length - 1), stop] : stop;
      return `<stop offset="${round(offset)}" stop-color="${colour}"${opacity === 1 ? '' : ` stop-opacity="${opacity}"`}/>`;
    })
    .join('');
}

export function createSheet(
  width: number,
  height: number,
  { oversample = 1 }: { oversample?: number } = {},
): Sheet {
  const defs: Map<string, string> = new Map();
  const body: string[] = [];

  const def: Sheet['def'] = (tag, attributes, inner) => {
    const key = `${tag} ${attributes}>${inner}</${tag}>`;
    let id = defs.get(key);
    if (!id) {
      id = `a${defs.size}`;
      defs.set(key, id);
    }
    return `url(#${id})`;
  };

  return {
    width,
    height,
    oversample,
    def,
    add: (...markup) => void body.push(...markup),
    linear(stops, { angle = 45 } = {}) {
      const a = (angle * Math.PI) / 180;
      const reach = Math.abs(Math.cos(a)) + Math.abs(Math.sin(a));
      const dx = (Math.cos(a) * reach) / 2;
      const dy = (Math.sin(a) * reach) / 2;
      const ends = `x1="${round(0.5 - dx)}" y1="${round(0.5 - dy)}" x2="${round(0.5 + dx)}" y2="${round(0.5 + dy)}"`;
      return def('linearGradient', ends, stopMarkup(stops));
    },
    radial(stops, { cx = 0.5, cy = 0.5, r = 0.5, fx = cx, fy = cy } = {}) {
      return def('radialGradient', `cx="${cx}" cy="${cy}" r="${r}" fx="${fx}" fy="${fy}"`, stopMarkup(stops));
    },
    filter(primitives, { margin = 0.2 } = {}) {
      // The renderer gives up on nested filters whose edges fall on whole pixels: an odd margin avoids them.
      const room = margin + 0.00137;
      const size = 1 + 2 * room;
      return def(
        'filter',
        `x="${-room}" y="${-room}" width="${size}" height="${size}" color-interpolation-filters="sRGB"`,
        primitives,
      );
    },
    clip: (d, rule = 'nonzero') => def('clipPath', '', `<path d="${d}" clip-rule="${rule}"/>`),
    mask: (markup) =>
      def('mask', `maskUnits="userSpaceOnUse" x="0" y="0" width="${width}" height="${height}"`, markup),
    toString() {
      const list = [...defs].map(([key, id]) => key.replace(/^(\w+)/, `<$1 id="${id}"`)).join('');
      return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}"><defs>${list}</defs>${body.join('')}</svg>`;
    },
  };
}

/** A group of markup, moved, turned and scaled about its own origin. */
export function group(
  markup: string | string[],
  {
    x = 0,
    y = 0,
    turn = 0,
    scale = 1,
    opacity = 1,
    filter,
    clip,
    mask,
  }: {
    x?: number;
    y?: number;
    turn?: number;
    scale?: number | Point;
    opacity?: number;
    filter?: string;
    clip?: string;
    mask?: string;
  } = {},
) {
  const steps = [];
  if (x || y) steps.push(`translate(${round(x)} ${round(y)})`);
  if (turn) steps.push(`rotate(${round(turn)})`);
  if (scale !== 1) steps.push(`scale(${Array.isArray(scale) ? scale.join(' ') : scale})`);
  const attributes = [
    steps.length > 0 && `transform="${steps.join(' ')}"`,
    opacity !== 1 && `opacity="${round(opacity)}"`,
    filter && `filter="${filter}"`,
    clip && `clip-path="${clip}"`,
    mask && `mask="${mask}"`,
  ].filter(Boolean);
  return `<g ${attributes.join(' ')}>${Array.isArray(markup) ? markup.join('') : markup}</g>`;
}

/** A filled (or stroked) path. */
export function path(
  d: string,
  fill: string,
  {
    stroke,
    width = 2,
    opacity = 1,
    filter,
    clip,
    rule,
    cap = 'round',
  }: {
    stroke?: string;
    width?: number;
    opacity?: number;
    filter?: string;
    clip?: string;
    rule?: string;
    cap?: string;
  } = {},
) {
  const attributes = [
    `d="${d}" fill="${fill}"`,
    stroke && `stroke="${stroke}" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="${cap}"`,
    opacity !== 1 && `opacity="${round(opacity)}"`,
    filter && `filter="${filter}"`,
    clip && `clip-path="${clip}"`,
    rule && `fill-rule="${rule}"`,
  ].filter(Boolean);
  return `<path ${attributes.join(' ')}/>`;
}

/** A small repeatable random source for scattered things: `const next = scatter(7); next()` is 0 to 1. */
export function scatter(seed: number) {
  let state = (seed * 2654435761) % 2147483647 || 1;
  const next = () => {
    state = (state * 16807) % 2147483647;
    return state / 2147483647;
  };
  next();
  next();
  return next;
}

/** Something that can be drawn on any sheet. */
export type Draw = (sheet: Sheet) => string;
