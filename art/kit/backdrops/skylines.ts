/** One line of land across the stage, of any kind and colour. */
import { mix, shade, turnHue } from '../colour';
import { type Layer, type Massif, massif, things, vapour, water } from '../painter/scene';
import { circle } from '../shapes';
import { path, type Sheet, scatter } from '../svg';
import { fir, foliage, giant, many } from './plants';
import { arcade, archway, box, crag, ground, pillar, pyramid, spire } from './structures';

/**
 * The measures a caller gives for any terrain. A terrain reads just those it needs: waves take the
 * foot and the colour alone, and clouds pay no heed to depth.
 */
interface Line {
  /** Of its foot. */
  y: number;
  /**
   * A base that terrains scale, not the final height. Peaks multiply it by 1.15 and then by 0.65
   * to 1.15, while arches put a second storey of 0.4 on top of it.
   */
  height: number;
  depth: number;
  colour: string;
  /**
   * Mixed into the lit side of mountains and clouds, and the colour of the windows in towers and
   * spires.
   */
  light: string;
  seed: number;
}

type Skyline = (line: Line, sheet: Sheet) => Layer;

/**
 * Binds a form and its proportions and leaves the line for later. Five summits keep fixed places,
 * moved by up to 60 either way so that two seeds differ. With a height of 300, hills reach 300 *
 * 0.62 * (0.65 to 1.15), so about 121 to 214.
 */
const relief =
  (form: Massif['form'], tall: number, wide: number): Skyline =>
  ({ y, height, depth, colour, light, seed }) => {
    // Drawn from twice per summit, first for the place and then for the height. Another draw in
    // between would change the later summits of every seed.
    const next = scatter(seed + 1);
    return massif(form, {
      foot: y,
      summits: [90, 480, 940, 1400, 1820].map((x) => [
        x + next() * 120 - 60,
        height * tall * (0.65 + next() * 0.5),
        wide,
      ]),
      lit: mix(shade(colour, 0.12), light, 0.25),
      shade: mix(shade(colour, -0.2), '#242858', 0.2),
      depth,
      mist: [y - 60, y + 240],
      seed,
    });
  };

/** So many of one thing in a row; `draw` gets the place and the height of each. */
const row =
  (
    count: number,
    rough: number,
    draw: (x: number, h: number, line: Line, next: () => number, sheet: Sheet) => string,
  ): Skyline =>
  (line, sheet) => {
    // There is one more thing than `count`, so that the row ends on the right edge: a count of 3
    // gives 0, 640, 1280 and 1920. Heights come out at 0.5 to 1.1 of the line's.
    const { y, height, depth, seed } = line;
    // This tone replaces the line's colour in what `draw` receives, so the things and the strip of
    // ground at their feet match.
    const colour = shade(line.colour, -0.08);
    return things(
      { depth, mist: [y - height * 0.4, y + 200], rough, bevel: 8, grain: 0.15 + rough * 0.07, rim: 0.5 },
      many(count + 1, seed + 1, (next, i) =>
        draw((i * 1920) / count, height * (0.5 + next() * 0.6), { ...line, colour }, next, sheet),
      ),
      ground(y, 4, colour),
    );
  };

/** What stands on a shelf, 40 wide at most: books, a jar, a bottle, a ball, or nothing. */
const WARES: ((x: number, y: number, h: number) => string)[] = [
  (x, y, h) => box(x, y - h, 17, h) + box(x + 20, y - h * 0.84, 17, h * 0.84),
  (x, y, h) => archway(x + 20, y, 38, h * 0.8) + box(x + 9, y - h * 0.86, 22, 10),
  (x, y, h) => archway(x + 20, y, 28, h * 0.7) + box(x + 15, y - h * 1.05, 10, h / 2),
  (x, y) => circle(x + 20, y - 19, 19),
  () => 'M0 0',
];

/**
 * `satisfies` checks each entry against Skyline yet keeps the exact keys, from which Terrain is
 * made. In columns, a drawn height of 0.7 or less of the line's gives a broken pillar, and
 * anything above gives a whole one of full height, so the whole ones line up. In arches, a bay of
 * 193 on a spacing of 192 lets neighbours overlap by one and leaves no seam.
 */
const SKYLINES = {
  peaks: relief('peaks', 1.15, 380),
  mesas: relief('mesas', 0.9, 340),
  dunes: relief('dunes', 0.3, 480),
  hills: relief('hills', 0.62, 400),
  clouds: ({ y, height, colour, light, seed }) =>
    vapour(
      {
        lit: mix(shade(colour, 0.1), light, 0.4),
        shade: shade(colour, -0.14),
        stretch: 1.5,
        size: 100,
        seed,
      },
      [400, y, 620, height * 0.7],
      [1450, y, 620, height * 0.8],
      [960, y + 120, 1400, 160],
    ),
  waves: ({ y, colour }) => water(y, shade(colour, -0.14)),
  pines: row(54, 2, (x, h, { y, colour }) => fir(x, y + 20, h * 1.1, colour)),
  trunks: row(
    11,
    4,
    (x, h, { y, colour }, next) =>
      giant(x + next() * 90, y + 10, h * 0.16, colour, next() * 100 - 50) +
      foliage(x, next() * 110, 140, 70, colour, 30),
  ),
  spikes: row(22, 8, (x, h, { y, colour }, next) => crag(x + next() * 60, y + 20, h * 1.2, h * 0.42, colour)),
  columns: row(13, 3, (x, h, { y, height, colour }, _, sheet) =>
    pillar(sheet, x, y, h > height * 0.7 ? height : h, height * 0.15, colour, h <= height * 0.7),
  ),
  arches: row(
    10,
    3,
    (x, _, { y, height, colour }) =>
      arcade(x - 96, y, 1, 193, height, colour) + arcade(x - 96, y - height, 2, 96.5, height * 0.4, colour),
  ),
  towers: row(21, 0, (x, h, { y, colour, light }, next) => {
    // Between 62 and 98 wide on a spacing of about 91, so the widest towers overlap the next.
    const w = 62 + next() * 36;
    // A block with a mast, a gable or a flat top. The 3 in the index has to equal the number of
    // roofs.
    const roof = [
      box(x + w * 0.2, y - h - 26, w * 0.6, 28) + box(x + w / 2 - 2, y - h - 70, 5, 50),
      `M${x} ${y - h}l${w / 2} ${-w * 0.7}l${w / 2} ${w * 0.7}Z`,
      '',
    ][Math.floor(next() * 3)];
    // Three panes to a row, rows 28 apart: a height of 200 gives 6 rows. Whether a pane is lit
    // comes from the row's own `next`, since the inner `many` has the fixed seed 1 and would light
    // every tower alike.
    const panes = many(Math.floor(h / 30) * 3, 1, (_, i) =>
      next() < 0.4 ? box(x + 8 + (i % 3) * w * 0.22, y - h + 16 + Math.floor(i / 3) * 28, 8, 13) : '',
    );
    // The darker strip starts at 0.72 of the width; the third pane ends just short of it even on
    // the narrowest tower.
    return (
      path(box(x, y - h, w, h + 10) + roof, colour) +
      path(box(x + w * 0.72, y - h, w * 0.28, h), shade(colour, -0.08)) +
      path(panes, light, { opacity: 0.75 })
    );
  }),
  spires: row(17, 1, (x, h, { y, colour, light }, next, sheet) => {
    const [middle, w] = [x + next() * 70, 22 + h * 0.12];
    return (
      path(box(middle, y - h * 0.34, 130, h), shade(colour, -0.04)) +
      spire(sheet, middle, y + 10, h * 1.35, w, colour) +
      path(archway(middle, y - h * 0.62, w * 0.22, w * 0.5), light, { opacity: 0.8 })
    );
  }),
  pyramids: row(3, 1, (x, h, { y, colour }) =>
    pyramid(x + 110, y, h * 2.2, h * 1.15, shade(colour, 0.1), shade(colour, -0.16)),
  ),
  shelves: row(6, 1, (x, _, { y, height, colour }, next) => {
    const gap = 46 + height * 0.2;
    // A height of 300 gives round(5.77) - 1 = 5 boards with a gap of 106.
    const boards = Math.round(height / 52) - 1;
    const wood = shade(colour, -0.12, 1.3);
    // The seed is drawn from the row, so that cases side by side hold different wares.
    const wares = many(boards * 5, Math.round(next() * 99) + 1, (chance, i) => {
      // Five places per board, 45 apart. The last starts at x + 68 and is at most 40 wide, so it
      // ends before the right post at x + 116.
      const [left, foot] = [x - 112 + (i % 5) * 45, y - Math.floor(i / 5) * gap - 12];
      const tone = turnHue(shade(colour, chance() * 0.16 - 0.12, 2), chance() * 120 - 60);
      return path(
        WARES[Math.floor(chance() * WARES.length)](left, foot, gap * (0.4 + chance() * 0.36)),
        tone,
      );
    });
    // One board more than there are rows of wares, to close the case at the top.
    const frame = many(boards + 1, 1, (_, i) => box(x - 136, y - i * gap - 12, 272, 13));
    // The wood comes after the wares and so covers their edges.
    return (
      wares + path(frame + [-128, 116].map((dx) => box(x + dx, y - boards * gap, 12, 900)).join(''), wood)
    );
  }),
} satisfies Record<string, Skyline>;

export type Terrain = keyof typeof SKYLINES;

export const skyline = (sheet: Sheet, terrain: Terrain, line: Line) => SKYLINES[terrain](line, sheet);
