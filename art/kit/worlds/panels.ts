/**
 * Panels of a world: a rim of its masonry around a calm dark field, with its ornaments on the corners and its emblem
 * on top. Texts are laid over the field, so it stays empty.
 */
import { fade, mix, shade, tones } from '../colour';
import { roundRect } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { type Box, course, type Look } from './course';

/** One world's way to look; ornaments are drawn around their own origin. */
export interface World {
  /** What stands: pillars, the sides of panels. */
  walls: Look;
  /** What lies; as the walls if absent. */
  beams?: Look;
  /** The thin line around every opening. */
  trim: string;
  /** The colour of the panels' calm middle; dark. */
  field: string;
  /** The dark line around everything. */
  edge: string;
  accent: string;
  /**
   * The upper left corner of things: its outer point is the origin, it lies between -16 and 100 both ways.
   */
  corner: (sheet: Sheet, seed: number) => string;
  /** The world's sign, 200 wide and high. */
  emblem: (sheet: Sheet) => string;
  /** What lies on an upper edge, or hangs from it. */
  ledge?: (sheet: Sheet, box: Box, seed: number) => string;
  /** Radius of the panels' corners, for a panel of the HUD. */
  round?: number;
}

/** The corner ornament on the corners of a box: turned to the side, but never upside down. */
export function cornered(
  sheet: Sheet,
  world: World,
  { x, y, w, h }: Box,
  scale: number,
  which = [0, 1, 2, 3],
) {
  return which
    .map((i) =>
      group(world.corner(sheet, i + 1), {
        x: i % 2 === 0 ? x : x + w,
        y: i < 2 ? y : y + h - 84 * scale,
        scale: [i % 2 === 0 ? scale : -scale, scale],
      }),
    )
    .join('');
}

/** Lines around an opening: a groove, the bright trim, a dark step down. */
export function trimLine(sheet: Sheet, world: World, d: string, width: number) {
  const t = tones(world.trim);
  const bright = sheet.linear([
    [0, t.glow],
    [0.3, t.light],
    [0.55, world.trim],
    [1, t.dark],
  ]);
  return (
    path(d, 'none', { stroke: world.edge, width: width * 2.1 }) +
    path(d, 'none', { stroke: bright, width }) +
    path(d, 'none', { stroke: t.pale, width: width * 0.18, opacity: 0.6 })
  );
}

/** The calm middle, deeper than its rim: shadow falls in from the upper left. */
export function field(sheet: Sheet, world: World, { x, y, w, h }: Box, r = 18) {
  const d = roundRect(x, y, w, h, r);
  const glow = sheet.radial(
    [
      [0, mix(shade(world.field, 0.09), world.accent, 0.07)],
      [0.7, world.field],
      [1, shade(world.field, -0.05)],
    ],
    { cx: 0.5, cy: 0.42, r: 0.75 },
  );
  const depth = [22, 14, 7].map((width, i) =>
    path(`M${x} ${y + h}V${y + r}Q${x} ${y} ${x + r} ${y}H${x + w}`, 'none', {
      stroke: '#000000',
      width: width * 2,
      opacity: 0.14 + i * 0.05,
    }),
  );
  return (
    path(d, glow) +
    group([...depth, path(d, 'none', { stroke: fade(world.accent, 0.22), width: 3 })], {
      clip: sheet.clip(d),
    })
  );
}

/** Only its rim shows beside a panel: a few faint lines do, where a blur of the whole would cost by the pixel. */
const softShadow = (d: string) =>
  [20, 14, 9, 4].map((width) => path(d, 'none', { stroke: '#05030c', width, opacity: 0.07 })).join('') +
  path(d, '#05030c', { opacity: 0.3 });

/** A plate for a title: dark, with the trim around it. */
export function nameplate(sheet: Sheet, world: World, { x, y, w, h }: Box) {
  const cut = h * 0.34;
  const d = `M${x + cut} ${y}H${x + w - cut}L${x + w} ${y + h / 2}L${x + w - cut} ${y + h}H${x + cut}L${x} ${y + h / 2}Z`;
  const dark = shade(world.field, 0.03);
  return (
    trimLine(sheet, world, d, 7) +
    path(d, sheet.linear([shade(dark, -0.05), dark, shade(dark, 0.05)], { angle: 90 }))
  );
}

/**
 * @param box of the rim's outer edge
 * @param options rim: its width above, to the right, below, to the left; emblem: the height of the sign
 * on top; corner: the size of the corners' ornaments; corners: which have one, from the upper left by
 * rows
 */
export function panel(
  sheet: Sheet,
  world: World,
  box: Box,
  {
    rim: [top, right, bottom, left],
    r = world.round ?? 22,
    corner = 0.6,
    emblem = 82,
    seed = 1,
    trim = 7,
    corners,
  }: {
    rim: [number, number, number, number];
    r?: number;
    corner?: number;
    emblem?: number;
    seed?: number;
    trim?: number;
    corners?: number[];
  },
) {
  const { x, y, w, h } = box;
  const beams = world.beams ?? world.walls;
  const outer = roundRect(x, y, w, h, r);
  const unit = Math.max(left, top);
  // The sign ends where texts may begin, and doesn't leave the picture above.
  const hem = y + top + 8;
  const sign = Math.min(emblem, hem - 5);
  const sides = [
    course(
      sheet,
      world.walls,
      { x, y: y + top - 4, w: left, h: h - top - bottom + 8 },
      { seed: seed + 1, standing: true, unit },
    ),
    course(
      sheet,
      world.walls,
      { x: x + w - right, y: y + top - 4, w: right, h: h - top - bottom + 8 },
      { seed: seed + 2, standing: true, unit },
    ),
    course(sheet, beams, { x, y, w, h: top }, { seed: seed + 3, standing: false, unit }),
    course(sheet, beams, { x, y: y + h - bottom, w, h: bottom }, { seed: seed + 4, standing: false, unit }),
  ];
  const inner = { x: x + left, y: y + top, w: w - left - right, h: h - top - bottom };
  const opening = roundRect(inner.x, inner.y, inner.w, inner.h, r * 0.6);
  return [
    softShadow(roundRect(x + 5, y + 8, w - 2, h - 2, r)),
    path(outer, world.edge, { stroke: world.edge, width: 9 }),
    group(sides, { clip: sheet.clip(outer) }),
    path(outer, 'none', { stroke: fade(tones(beams.colour).pale, 0.35), width: 2 }),
    trimLine(sheet, world, opening, trim),
    field(sheet, world, inner, r * 0.6),
    world.ledge?.(sheet, { x: x + r * 0.5, y: y + 3, w: w - r, h: top }, seed) ?? '',
    corner > 0 ? cornered(sheet, world, { x: x + 4, y: y + 4, w: w - 8, h: h - 8 }, corner, corners) : '',
    sign > 0 ? group(world.emblem(sheet), { x: x + w / 2, y: hem - sign / 2, scale: sign / 200 }) : '',
  ].join('');
}
