/*
 * Draws a small SVG island for each world out of a few polygon, circle, bar and stroke helpers.
 * Each helper returns a piece of markup, and a drawing joins the pieces from back to front, since
 * SVG paints later shapes over earlier ones. The drawings take most colours from the world's
 * definition. worldIconSvg picks the definition and its drawing, then wraps the result with a
 * translated label.
 */
import type { WorldDefinition } from '../rules/worlds/world-defs';

/** An island seen from above at an angle: a diamond top with the two sides that face the viewer. */
function slab(top: number, thickness: number, color: string): string {
  // The outline runs clockwise from the back corner. For top 28 and thickness 4 it is 60 28, 110
  // 48, 110 52, 60 72, 10 52, 10 48.
  const left = `10 ${top + 20}`;
  const right = `110 ${top + 20}`;
  const rim = `${right} 110 ${top + 20 + thickness} 60 ${top + 40 + thickness} 10 ${top + 20 + thickness}`;
  return `<polygon points="60 ${top} ${rim} ${left}" fill="${color}"/>`;
}

/**
 * The slabs meet without a gap: the upper one's side ends at 28 + 20 + 4 = 52, where the lower
 * one's begins at 32 + 20. The lower front corner reaches 32 + 40 + 8 = 80, the bottom of the view
 * box.
 */
const island = (lower: string, upper: string) => slab(32, 8, lower) + slab(28, 4, upper);
const shape = (points: string, fill: string) => `<polygon points="${points}" fill="${fill}"/>`;
/**
 * The extra attributes are appended directly after a quote, so they must begin with a space.
 */
const dot = (x: number, y: number, r: number, fill: string, extra = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"${extra}/>`;
const bar = (x: number, y: number, width: number, height: number, fill: string, rounding = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${rounding}" fill="${fill}"/>`;
const stroke = (path: string, color: string, width: number) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`;

type Drawing = (world: WorldDefinition) => string;

/**
 * Each layer is drawn for all trees before the next, so no trunk covers a neighbour's crown. The
 * tree at 38 44 gets a trunk from y 36 to 48 and a crown centred at y 30.
 */
const drawForest: Drawing = ({ near, mid, accent }) => {
  const trees: [number, number][] = [
    [38, 44],
    [80, 44],
    [59, 52],
  ];
  return (
    island('#6B4423', near) +
    trees.map(([x, y]) => bar(x - 2, y - 8, 4, 12, '#7A4A22')).join('') +
    trees.map(([x, y]) => dot(x, y - 14, 11, mid)).join('') +
    trees.map(([x, y]) => dot(x - 3, y - 18, 6, '#7BED9F')).join('') +
    dot(92, 50, 2.5, accent)
  );
};

/**
 * Keyed by the definition's key, not by world number.
 */
const DRAWINGS: Readonly<Record<string, Drawing>> = {
  forest: drawForest,
  desert: ({ near, mid }) =>
    island('#B5561A', near) +
    shape('56 12 82 48 34 50', mid) +
    shape('56 12 82 48 62 53', '#E08E2B') +
    ['M92 50V34', 'M92 44H97V38', 'M24 48V38', 'M24 45H29V41']
      .map((path) => stroke(path, '#2E9E5B', 4))
      .join(''),
  ice: ({ far, mid, near }) =>
    island(far, mid) +
    shape('42 50 50 18 58 52', near) +
    shape('56 54 68 8 78 52', near) +
    shape('78 50 86 28 92 48', near),
  ocean: ({ far, near, accent }) =>
    island('#04505A', far) +
    stroke('M32 50C32 22 58 22 58 52', accent, 6) +
    stroke('M62 52C62 32 84 32 84 48', accent, 6) +
    dot(74, 54, 5, near),
  volcano: ({ far, near, ground }) =>
    slab(31, 8, ground) +
    shape('26 52 52 18 68 18 94 52 60 62', far) +
    shape('54 18 66 18 64 34 70 57 60 61 58 38', near) +
    dot(58, 11, 6, '#8A8F98') +
    dot(67, 6, 4, '#8A8F98', ' opacity="0.6"'),
  // The crossbar comes last and spans y 15 to 24, so it covers the column tops at 22.
  ruins: ({ mid, near, ground }) =>
    island('#4A5560', ground) +
    bar(36, 22, 11, 32, near, 4) +
    bar(74, 22, 11, 32, mid, 4) +
    bar(30, 15, 61, 9, near),
  machine: ({ mid, near, ground }) =>
    island(ground, '#7A5C43') +
    dot(46, 38, 15, mid) +
    dot(46, 38, 5, ground) +
    dot(75, 42, 11, near) +
    dot(75, 42, 4, ground) +
    bar(34, 15, 52, 6, '#3B4650', 2),
  cosmic: ({ far, near, accent }) =>
    island(far, '#5B4FC2') +
    shape('40 50 52 10 62 52', near) +
    shape('62 53 74 24 82 50', near) +
    dot(90, 20, 5, accent) +
    dot(28, 26, 3, '#FFD166'),
};

/** The small island that stands for a world beside its number. Markup: the label is escaped here. */
export function worldIconSvg(
  world: unknown,
  worldDefs: readonly WorldDefinition[],
  localizedWorldText: (world: WorldDefinition, field: string) => string,
  escHtml: (text: string) => string,
): string {
  // World numbers start at 1, so world 4 reads index 3. A string, 0 or a number past the list
  // takes the first definition, which must exist.
  const definition = (typeof world === 'number' && worldDefs[world - 1]) || worldDefs[0]!;
  const label = escHtml(localizedWorldText(definition, 'short'));
  // A key with no drawing of its own gets the forest shapes in its own colours.
  const drawing = (DRAWINGS[definition.key] ?? drawForest)(definition);
  return `<svg viewBox="0 0 120 80" role="img" aria-label="${label}" xmlns="http://www.w3.org/2000/svg">${drawing}</svg>`;
}
