/**
 * The word Quorravel, always at the same place of a canvas of 1200 × 500, so that logos can fade into each other.
 * Its lowest part stays empty: the logo stands over the top of the board.
 *
 *   const sheet = createSheet(TITLE.width, TITLE.height);
 *   sheet.add(title(sheet, { face: (d) => ice(sheet, d, { bevel: 9 }), side: '#1d5d86', edge: '#0a2438', gem: '#22cfe1' }));
 *
 * `behind` and `front` take ornaments around the letters: leaves, icicles, flames.
 */
import { fade, shade } from './colour.mjs';
import { lettering } from './lettering.mjs';
import { dropShadow } from './light.mjs';
import { jewel } from './materials.mjs';
import { circle, ring } from './shapes.mjs';
import { group, path } from './svg.mjs';

export const TITLE = { width: 1200, height: 500 };

const BASELINE = 340;
const RING = 88;

/** The letters; the O is a ring that holds a stone. */
function letters() {
  const word = lettering('QUORRAVEL', {
    font: 'cinzel-900',
    size: 228,
    x: 604,
    y: BASELINE,
    align: 'middle',
    tracking: -1,
    arch: 30,
    stretch: 1.32,
    sizes: (_, i) => (i === 0 || i === 8 ? 0.82 : i === 2 ? 0.78 : 0.68),
  });
  const o = word.letters[2];
  const eye = { x: o.x + o.width / 2 + 1, y: BASELINE - 92 };
  const parts = word.letters.map((letter, i) => (i === 2 ? ring(eye.x, eye.y, RING, 55) : letter.d));
  return { d: parts.join(''), eye };
}

/**
 * @param {import('./svg.mjs').Sheet} sheet
 * @param {object} look
 * @param {(d: string) => string} look.face  the material of the letters' fronts
 * @param {string} look.side   the colour of their depth
 * @param {string} look.edge   the dark line around everything
 * @param {string} look.gem    the stone in the O
 * @param {string} [look.behind]
 * @param {string} [look.front]
 */
export function title(sheet, { face, side, edge, gem, behind = '', front = '' }) {
  const { d, eye } = letters();
  const depth = 18;
  const layers = Array.from({ length: 12 }, (_, i) => depth * (1 - i / 12));
  const rim = [depth, depth / 2, 0].map((i) => group(path(d, edge, { stroke: edge, width: 26 }), { x: i * 0.4, y: i }));
  const block = layers.map((i, n) => group(path(d, 'none', { stroke: shade(side, n * 0.012 - 0.08), width: 6 }) + path(d, shade(side, n * 0.012 - 0.08)), { x: i * 0.4, y: i }));
  return (
    behind +
    group(rim, { filter: dropShadow(sheet, { distance: 14, soft: 8, opacity: 0.5, margin: 0.14 }) }) +
    block.join('') +
    path(circle(eye.x, eye.y, 60), edge) +
    jewel(sheet, circle(eye.x, eye.y, 57), { colour: gem, bevel: 24 }) +
    face(d) +
    path(d, 'none', { stroke: fade('#ffffff', 0.4), width: 1.6 }) +
    front
  );
}
