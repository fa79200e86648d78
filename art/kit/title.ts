/**
 * The word Quorravel, always at the same place of a canvas of 1200 × 500, so that logos can fade into each other.
 * Its lowest part stays empty: the logo stands over the top of the board.
 *
 *   const sheet = createSheet(TITLE.width, TITLE.height);
 *   sheet.add(title(sheet, { face: (d) => ice(sheet, d, { bevel: 9 }), side: '#1d5d86', edge: '#0a2438', gem: '#22cfe1' }));
 *
 * `behind` and `front` take ornaments around the letters: leaves, icicles, flames.
 */
import { fade, shade } from './colour';
import { lettering } from './lettering';
import { dropShadow } from './light';
import { jewel } from './materials';
import { circle, ring } from './shapes';
import { group, path, round, type Sheet } from './svg';

export const TITLE = { width: 1200, height: 500 };

/** How the word lies on its canvas. */
export interface Layout {
  size: number;
  /** Its middle. */
  x: number;
  baseline: number;
  arch: number;
  stretch: number;
  /** Of the outer letters, the O, the others. */
  sizes: [number, number, number];
  /** The O: radius, radius of its hole, height of its middle. */
  ring: [number, number, number];
  depth: number;
  /** Width of the dark line. */
  rim: number;
  /** How far the Q's tail hangs, as a part of what the font has. */
  tail?: number;
}

const TALL: Layout = {
  size: 228,
  x: 604,
  baseline: 340,
  arch: 30,
  stretch: 1.32,
  sizes: [0.82, 0.78, 0.68],
  ring: [88, 55, 92],
  depth: 18,
  rim: 26,
};

/** The letters; the O is a ring that holds a stone. */
function letters({
  size,
  x,
  baseline,
  arch,
  stretch,
  sizes,
  ring: [radius, hole, height],
  tail = 1,
}: Layout) {
  const word = lettering('QUORRAVEL', {
    font: 'cinzel-900',
    size,
    x,
    y: baseline,
    align: 'middle',
    tracking: -1,
    arch,
    stretch,
    sizes: (_, i) => sizes[i === 0 || i === 8 ? 0 : i === 2 ? 1 : 2],
  });
  const o = word.letters[2];
  const eye = { x: o.x + o.width / 2 + 1, y: baseline - height };
  const lifted = (d: string) =>
    d.replace(
      /(\S+) ([\d.]+)/g,
      (_, px, py) => `${px} ${round(py > baseline ? baseline + (py - baseline) * tail : Number(py))}`,
    );
  const parts = word.letters.map((letter, i) =>
    i === 2 ? ring(eye.x, eye.y, radius, hole) : i === 0 && tail < 1 ? lifted(letter.d) : letter.d,
  );
  return { d: parts.join(''), eye };
}

/**
 * Letters that stand out of the picture: a dark line around all, their depth, their front.
 * @param look face: the finished front; inlay: what shows through the letters' holes
 */
export function blockLetters(
  sheet: Sheet,
  d: string,
  {
    face,
    side,
    edge,
    depth,
    rim: line,
    inlay = '',
  }: { face: string; side: string; edge: string; depth: number; rim: number; inlay?: string },
) {
  const layers = Array.from({ length: 12 }, (_, i) => depth * (1 - i / 12));
  const rim = [depth, depth / 2, 0].map((i) =>
    group(path(d, edge, { stroke: edge, width: line }), { x: i * 0.4, y: i }),
  );
  const block = layers.map((i, n) =>
    group(
      path(d, 'none', { stroke: shade(side, n * 0.012 - 0.08), width: 6 }) +
        path(d, shade(side, n * 0.012 - 0.08)),
      { x: i * 0.4, y: i },
    ),
  );
  return (
    group(rim, { filter: dropShadow(sheet, { distance: 14, soft: 8, opacity: 0.5, margin: 0.14 }) }) +
    block.join('') +
    inlay +
    face +
    path(d, 'none', { stroke: fade('#ffffff', 0.4), width: 1.6 })
  );
}

export function title(
  sheet: Sheet,
  {
    face,
    side,
    edge,
    gem,
    behind = '',
    front = '',
  }: {
    /** The material of the letters' fronts. */
    face: (d: string) => string;
    /** The colour of their depth. */
    side: string;
    /** The dark line around everything. */
    edge: string;
    /** The stone in the O. */
    gem: string;
    behind?: string;
    front?: string;
  },
  layout: Layout = TALL,
) {
  const { d, eye } = letters(layout);
  const hole = layout.ring[1];
  const inlay =
    path(circle(eye.x, eye.y, hole + 5), edge) +
    jewel(sheet, circle(eye.x, eye.y, hole + 2), { colour: gem, bevel: hole > 50 ? 24 : 16 });
  return (
    behind +
    blockLetters(sheet, d, { face: face(d), side, edge, depth: layout.depth, rim: layout.rim, inlay }) +
    front
  );
}
