/** What a pack's monument stands on, and what lies between it and the eye. */
import { mix, shade } from '../colour';
import { type Layer, massif, things, vapour, water } from '../painter/scene';
import { softPolygon } from '../shapes';
import { path, type Sheet } from '../svg';
import { grass, many } from './plants';
import type { Terrain } from './skylines';
import { boulder, box, ground, lamp } from './structures';

/** The monument's place: its middle, the height of its foot, and that of the floor below it. */
export const SITE = { x: 440, top: 790, floor: 880 };

interface Soil {
  colour: string;
  rock: string;
  light: string;
  dusk: string;
  seed: number;
}

/** Layers behind the figures and before them, and the last one before the eye. */
export interface Floor {
  under: Layer[];
  over: Layer[];
  front: Layer[];
}

/** A flat-topped rock, sunk into the ground among smaller ones. */
const outcrop = (sheet: Sheet, { rock, dusk }: Soil) => {
  const face = (by: number) =>
    sheet.linear([shade(rock, by + 0.06), shade(rock, by - 0.1), mix(shade(rock, -0.28), dusk, 0.4)], {
      angle: 65,
    });
  // The outline is in shares of half the width and of the height, with y upwards negative. The
  // main block has its foot at 900 and is 114 high, so its flat top lies at about 785, a little
  // above SITE.top: the monument has rock under its whole foot.
  const block = (dx: number, foot: number, half: number, height: number) =>
    softPolygon(
      [
        [-1, 0],
        [-0.84, -0.6],
        [-0.62, -1],
        [0.56, -1.02],
        [0.8, -0.5],
        [1, 0],
      ].map(([u, v]) => [SITE.x + dx + u * half, foot + v * height]),
      8,
    );
  // The lamp has the colour of dusk and comes first, so it lies as a dark patch behind the blocks.
  // The smaller ones follow with lower feet, in front of the main one.
  return things(
    { depth: 0.08, rough: 4, bevel: 12, grain: 0.4, rim: 0.5 },
    lamp(sheet, SITE.x + 60, 914, 330, 50, dusk, 0.9),
    path(block(0, 900, 180, 114), face(0)),
    path(block(-140, 912, 76, 62), face(0.02)),
    path(block(130, 916, 90, 54), face(-0.04)),
    path(block(-30, 924, 56, 34), face(0)),
  );
};

/**
 * Widths, distances down from SITE.top and heights. The shaft comes first so that the cap and the
 * base cover its ends. The lowest slab ends at 882, two below SITE.floor, where the water of the
 * mirror floor begins.
 */
const pedestal = (sheet: Sheet, rock: string) =>
  things(
    { depth: 0.08, rough: 1, bevel: 6, grain: 0.3, rim: 0.5 },
    [
      [220, 18, 50],
      [264, 0, 20],
      [280, 56, 18],
      [340, 72, 22],
    ].map(([width, down, height]) =>
      path(
        box(SITE.x - width / 2, SITE.top + down - 2, width, height),
        sheet.linear([shade(rock, 0.06), shade(rock, -0.08), shade(rock, -0.2)], { angle: 75 }),
      ),
    ),
  );

/**
 * Nine places 230 apart, each moved right by up to 120, span the width without regular gaps.
 */
const stones = (colour: string, seed: number) =>
  many(9, seed + 1, (next, i) =>
    boulder(i * 230 + next() * 120, 1060 + next() * 30, 40 + next() * 60, colour),
  );

/**
 * The first swell has its summit under the monument, at about 882, so the outcrop's feet at 900
 * and lower are set into it.
 */
const swells = (form: 'hills' | 'dunes', { colour, rock, light, seed }: Soil) =>
  massif(form, {
    foot: 942,
    summits: [
      [SITE.x, 60, 520],
      [1420, 50, 460],
    ],
    lit: mix(shade(colour, 0, 1.3), light, 0.12),
    shade: mix(shade(colour, -0.26, 1.4), shade(rock, -0.2, 1.3), 0.4),
    depth: 0.06,
    seed: seed + 7,
  });

/**
 * With satisfies, each entry keeps its own parameters. A plain Record type would make floorOf pass
 * a sheet to cloud as well.
 */
const FLOORS = {
  meadow: (soil, sheet) => {
    // Ground, stones and grass share this one colour, so the front reads as a single dark edge.
    const dark = mix(shade(soil.colour, -0.26), soil.dusk, 0.45);
    return {
      under: [swells('hills', soil), outcrop(sheet, soil)],
      over: [],
      front: [
        things(
          { depth: 0, rough: 3, grain: 0.5, rim: 0.45 },
          ground(1050, 16, dark),
          stones(dark, soil.seed),
          grass(1050, 76, dark),
        ),
      ],
    };
  },
  sand: (soil, sheet) => ({
    under: [
      things({ depth: 0, grain: 0.2 }, ground(1000, 0, shade(soil.colour, -0.2, 1.3))),
      swells('dunes', soil),
      outcrop(sheet, soil),
    ],
    over: [],
    front: [
      things(
        { depth: 0, rough: 6, bevel: 14, grain: 0.7, rim: 0.45 },
        stones(mix(shade(soil.rock, -0.24), soil.dusk, 0.4), soil.seed),
      ),
    ],
  }),
  /** Still water or polished stone. */
  mirror: ({ colour, rock, dusk, seed }, sheet) => ({
    under: [pedestal(sheet, rock)],
    over: [water(SITE.floor, mix(shade(colour, -0.2), dusk, 0.4))],
    front: [
      things(
        { depth: 0, rough: 4, bevel: 14, grain: 0.5, rim: 0.4 },
        stones(mix(shade(rock, -0.24), dusk, 0.6), seed),
      ),
    ],
  }),
  cloud: ({ colour, rock, light, seed }) => {
    const look = {
      lit: mix(colour, light, 0.4),
      shade: mix(shade(colour, -0.2), rock, 0.4),
      stretch: 1.4,
      size: 80,
    };
    // Nothing carries the monument here: the cloud in over, around 850, drifts before its foot
    // instead. The front bank takes the same look, but its own shade after the spread replaces the
    // first.
    return {
      under: [],
      over: [vapour({ ...look, seed: seed + 5 }, [SITE.x, 850, 330, 130], [1400, 920, 330, 110])],
      front: [vapour({ ...look, shade: shade(look.shade, -0.1), seed: seed + 6 }, [960, 1110, 1500, 170])],
    };
  },
} satisfies Record<string, (soil: Soil, sheet: Sheet) => Floor>;

const BUILT: Terrain[] = ['towers', 'spires', 'shelves', 'columns', 'arches', 'spikes', 'waves'];

/** The floor that suits these lines of land, given from the farthest. */
export function floorOf(sheet: Sheet, land: Terrain[], soil: Soil): Floor {
  const nearest = land[land.length - 1];
  if (nearest === 'clouds') return FLOORS.cloud(soil);
  if (nearest === 'dunes') return FLOORS.sand(soil, sheet);
  // Only the nearest and the farthest line count, and clouds or dunes nearest have already won:
  // towers behind dunes still get sand. An empty list ends at the meadow.
  return BUILT.includes(nearest) || BUILT.includes(land[0])
    ? FLOORS.mirror(soil, sheet)
    : FLOORS.meadow(soil, sheet);
}
