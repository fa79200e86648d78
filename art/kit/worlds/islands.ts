/**
 * The worlds on the campaign's map: floating islands, and the stones of the way between them.
 *
 *   island(sheet, { rock: '#6b5a4c', ground: '#6cb84a' }, (at) => [...])
 *
 * On an island's top, `at(u, v)` gives the place for a thing's foot: u from -1 (left) to 1, v from -1 (back) to 1.
 */
import { mix, shade, tones } from '../colour';
import { blur, surface } from '../light';
import { RECIPES } from '../materials';
import { unfiltered, withFaintInk } from '../painter/ink';
import type { Point } from '../place';
import { circle, smooth, softPolygon } from '../shapes';
import { createSheet, group, path, round, type Sheet, scatter } from '../svg';

export interface Land {
  rock: string;
  /** The colour of its top. */
  ground: string;
  /** What hangs over its edge; as the ground if absent. */
  lip?: string;
  /** A ring of another colour along the edge of the top. */
  shore?: string;
  /** Light in the cracks of the rock. */
  veins?: string;
  /** The air under it: the rock takes on its colour, and its tips are lost in it. */
  air?: string;
}

export const ISLAND = { width: 600, height: 600 };
export const STEP = { width: 256, height: 160 };

const TOP = { x: 300, y: 392, rx: 262, ry: 84 };

/** The rock that hangs below a round top. */
function hanging(
  { x, y, rx, ry }: { x: number; y: number; rx: number; ry: number },
  depth: number,
  seed: number,
  steps = 11,
) {
  const next = scatter(seed + 4);
  const points: Point[] = Array.from({ length: steps + 1 }, (_, i) => {
    const t = i / steps;
    const side = Math.cos(Math.PI * t);
    const hang = Math.sin(Math.PI * t) ** 0.8 * depth;
    const jag = i % 2 ? 0.62 + next() * 0.2 : 0.95 + next() * 0.14;
    return [
      x + side * rx * (0.97 - 0.24 * Math.sin(Math.PI * t)) + (next() - 0.5) * 12,
      y + ry * 0.25 + hang * (i === 0 || i === steps ? 0 : jag),
    ];
  });
  return softPolygon([[x - rx * 0.97, y], ...points.reverse(), [x + rx * 0.97, y]], rx * 0.035);
}

/** The edge of the top, hanging down unevenly. */
function lip(
  { x, y, rx, ry }: { x: number; y: number; rx: number; ry: number },
  thick: number,
  seed: number,
) {
  const next = scatter(seed + 8);
  const n = 22;
  const front = Array.from({ length: n + 1 }, (_, i) => {
    const a = Math.PI * (i / n);
    const over = i === 0 || i === n ? 0.2 : i % 2 ? 0.5 : 0.9 + next() * 0.9;
    return [x + Math.cos(a) * rx * 1.005, y + Math.sin(a) * ry + thick * over];
  });
  const back = Array.from({ length: 9 }, (_, i) => {
    const a = Math.PI * (1 + (i + 1) / 10);
    return [x + Math.cos(a) * rx, y + Math.sin(a) * ry];
  });
  return smooth([...front, ...back], 0.9);
}

/** The haze that drifts before the lowest rock. */
function haze(
  sheet: Sheet,
  air: string,
  { x, y, rx, ry }: { x: number; y: number; rx: number; ry: number },
  depth: number,
  seed: number,
) {
  const next = scatter(seed + 15);
  const puff = sheet.radial([
    [0, mix(air, '#ffffff', 0.16), 0.36],
    [0.5, air, 0.2],
    [1, air, 0],
  ]);
  return Array.from({ length: 9 }, (_, i) => {
    const across = (i / 8) * 2 - 1;
    const sink = 0.78 - 0.4 * across * across - next() * 0.08;
    const size = rx * (0.26 + next() * 0.1);
    return path(circle(x + across * rx * 0.55, y + ry * 0.4 + depth * sink, size * 1.5, size * 0.42), puff);
  }).join('');
}

/** Rock, its edge and its top. */
function body(
  sheet: Sheet,
  land: Land,
  top: { x: number; y: number; rx: number; ry: number },
  depth: number,
  seed: number,
) {
  const { x, y, rx, ry } = top;
  const t = tones(land.ground);
  const rock = hanging(top, depth, seed);
  const stone = sheet.linear(
    [
      [0, shade(land.rock, 0.08)],
      [0.5, land.rock],
      [1, shade(land.rock, -0.2)],
    ],
    { angle: 72 },
  );
  const scale = rx / 262;
  const cracks = land.veins
    ? path(
        [-0.6, -0.25, 0.15, 0.5]
          .map(
            (u, i) =>
              `M${round(x + u * rx)} ${round(y + ry * 0.9)}l${round((8 - i * 5) * scale)} ${round(34 * scale)}l${round(-14 * scale)} ${round(26 * scale)}l${round(12 * scale)} ${round(30 * scale)}`,
          )
          .join(''),
        'none',
        { stroke: land.veins, width: 5 * scale },
      )
    : '';
  return [
    path(rock, stone, {
      filter: surface(sheet, {
        ...RECIPES.rock,
        bevel: 14 * scale + 2,
        frequency: 0.03 / Math.max(scale, 0.45),
        octaves: 4,
        seed,
        margin: 0.04,
      }),
    }),
    cracks &&
      group(
        group(cracks, { filter: blur(sheet, 2.2) }) +
          cracks.replaceAll(/stroke-width="[\d.]+"/g, `stroke-width="${round(2 * scale)}"`),
        { clip: sheet.clip(rock) },
      ),
    land.air &&
      path(
        rock,
        sheet.linear(
          [
            [0, land.air, 0],
            [0.4, land.air, 0.16],
            [0.75, land.air, 0.32],
            [1, land.air, 0.64],
          ],
          { angle: 90 },
        ),
      ) + haze(sheet, land.air, top, depth, seed),
    path(
      lip(top, 24 * scale, seed),
      sheet.linear([shade(land.lip ?? land.ground, -0.04), shade(land.lip ?? land.ground, -0.17)], {
        angle: 90,
      }),
      {
        filter: surface(sheet, {
          ...RECIPES.snow,
          bevel: 9 * scale + 1,
          grain: 0.3,
          frequency: 0.1,
          seed,
          margin: 0.04,
        }),
      },
    ),
    path(
      circle(x, y, rx, ry),
      sheet.radial(
        [
          [0, t.glow],
          [0.4, t.light],
          [0.8, land.ground],
          [1, shade(land.ground, -0.06)],
        ],
        { cx: 0.36, cy: 0.3, r: 0.8 },
      ),
      {
        filter: surface(sheet, {
          bevel: 8 * scale + 2,
          height: 0.7,
          grain: 0.4,
          frequency: [0.03, 0.08],
          mottle: 0.14,
          mottleFrequency: '0.012 0.04',
          seed,
          margin: 0.02,
        }),
      },
    ),
    land.shore
      ? path(circle(x, y, rx, ry), 'none', { stroke: land.shore, width: 12 * scale, opacity: 0.8 })
      : '',
  ].join('');
}

/** Marks a pool or a light among an island's things: it has no body, and throws no shadow. */
export const flat = (markup: string) => ({ flat: markup });

/** @param things from back to front */
export function island(
  sheet: Sheet,
  land: Land,
  things: (at: (u: number, v: number) => { x: number; y: number }) => (string | { flat: string })[],
  { seed = 1, depth = 170 }: { seed?: number; depth?: number } = {},
) {
  const at = (u: number, v: number) => ({
    x: TOP.x + u * TOP.rx * Math.sqrt(Math.max(0, 1 - v * v * 0.9)),
    y: TOP.y + v * TOP.ry,
  });
  const all = things(at).filter(Boolean);
  const standing = all.filter((thing) => typeof thing === 'string');
  const relief = surface(sheet, {
    bevel: 12,
    grain: 0.18,
    frequency: 0.05,
    octaves: 2,
    warmth: 0.2,
    margin: 0.03,
  });
  const shadow = sheet.filter(
    `<feOffset in="SourceAlpha" dx="14" dy="9"/><feGaussianBlur stdDeviation="7"/>`,
    { margin: 0.1 },
  );
  return [
    body(sheet, land, TOP, depth, seed),
    group(group(unfiltered(standing.join('')), { filter: shadow, opacity: 0.5 }), {
      clip: sheet.clip(circle(TOP.x, TOP.y, TOP.rx, TOP.ry)),
    }),
    ...all.map((thing) =>
      typeof thing === 'string' ? group(withFaintInk(thing), { filter: relief }) : thing.flat,
    ),
  ].join('');
}

/** The same island before anyone has brought light to it. */
export function inDarkness(sheet: Sheet, markup: string) {
  return group(markup, {
    filter: sheet.filter(
      `<feColorMatrix values="0.1 0.12 0.05 0 0.012  0.08 0.13 0.06 0 0.014  0.11 0.17 0.12 0 0.06  0 0 0 1 0"/>`,
      { margin: 0.02 },
    ),
  });
}

/** Something floats there, but nobody can say what: rock under a bank of mist with lights in it. */
export function inMist(sheet: Sheet, seed: number) {
  const next = scatter(seed + 2);
  const bank = (count: number, colour: string, top: number, spread: number, size: number) =>
    Array.from({ length: count }, (_, i) => {
      const t = (i + 0.5) / count;
      const x = 300 + (t * 2 - 1) * spread;
      const y = 392 - top * Math.sin(Math.PI * t) * (0.45 + next() * 0.55);
      const r = size * (0.6 + next() * 0.5);
      return path(
        circle(x, y, r * 1.35, r),
        sheet.radial([
          [0, colour, 0.95],
          [0.6, colour, 0.75],
          [1, colour, 0],
        ]),
      );
    }).join('');
  // Many and small: two large ones would be eyes.
  const lights = Array.from({ length: 17 }, (_, i) =>
    path(
      circle(
        300 + Math.cos(i * 2.4) * (26 + i * 10),
        280 + Math.sin(i * 2.4) * (10 + i * 6),
        12 + next() * 16,
      ),
      sheet.radial([
        [0, '#ffffff'],
        [0.16, '#d8c8ff', 0.8],
        [1, '#8a6cff', 0],
      ]),
    ),
  );
  return (
    body(sheet, { rock: '#2a1f52', ground: '#35286a', lip: '#2f2360' }, TOP, 170, 3) +
    bank(16, '#1d1242', 250, 176, 92) +
    bank(15, '#3b2a7c', 200, 196, 70) +
    bank(13, '#5a45a8', 110, 226, 50) +
    bank(9, '#7a64c8', 60, 236, 34) +
    lights.join('')
  );
}

const STONE = { x: 128, y: 56, rx: 116, ry: 36 };

/** A stone of the way. All have the same outline; a pawn stands on its middle. */
export function step(land: Land, dressing?: (sheet: Sheet) => string) {
  const sheet = createSheet(STEP.width, STEP.height);
  sheet.add(
    body(sheet, land, STONE, 84, 3),
    path(circle(STONE.x, STONE.y, 74, 20), mix(land.ground, '#ffffff', 0.5), { opacity: 0.22 }),
    dressing?.(sheet) ?? '',
  );
  return sheet.toString();
}
