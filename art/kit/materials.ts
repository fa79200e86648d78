/**
 * Materials. Each takes the sheet, an outline and options, and returns the finished, lit markup:
 *
 *   sheet.add(stone(sheet, wobble(128, 128, 90), { colour: '#7d8794', bevel: 8 }));
 *   sheet.add(metal(sheet, ring(128, 128, 100, 70), { colour: METALS.gold }));
 *   const make = materials[theme.material];   // the same call for all of them
 *
 * Common options: colour, bevel (px), seed, and any of `SurfaceOptions` in light.ts to change the recipe.
 * `jewel`, `glass` and `facets` shine and are for symbols; everything else is matt and stays behind.
 */
import { fade, hueOf, lab, mix, shade, tones } from './colour';
import { type SurfaceOptions, surface } from './light';
import type { Point } from './place';
import { path, round, type Sheet, scatter } from './svg';

export type MaterialOptions = SurfaceOptions & { colour?: string; rule?: string };

export const METALS = {
  gold: '#e9ad1f',
  silver: '#b9c3cf',
  bronze: '#b8703a',
  brass: '#c9973f',
  copper: '#c46a3c',
  iron: '#6c7683',
  steel: '#8eaab8',
  dark: '#3b4350',
};

/** A body of one colour, lighter towards the light, with a relief of your own. */
export function body(sheet: Sheet, d: string, { colour = '#888888', rule, ...options }: MaterialOptions) {
  const fill = sheet.linear([shade(colour, 0.07), colour, shade(colour, -0.07)]);
  return path(d, fill, { rule, filter: surface(sheet, options) });
}

const recipe: (recipe: MaterialOptions) => (sheet: Sheet, d: string, options?: MaterialOptions) => string =
  (defaults) => (sheet, d, options) =>
    body(sheet, d, { ...defaults, ...options });

/** What the plain materials are made of, for whoever lights many pieces at once. */
export const RECIPES = {
  stone: { colour: '#7f8894', bevel: 7, grain: 0.45, frequency: 0.045, octaves: 4, mottle: 0.22 },
  rock: { colour: '#5d5a63', bevel: 9, grain: 0.8, frequency: 0.028, octaves: 5, mottle: 0.3 },
  sandstone: { colour: '#c9a36a', bevel: 6, grain: 0.4, frequency: [0.02, 0.09], octaves: 4, mottle: 0.2 },
  clay: { colour: '#b5633c', bevel: 9, grain: 0.16, frequency: 0.03, mottle: 0.14 },
  wood: {
    colour: '#9a6433',
    bevel: 5,
    grain: 0.5,
    frequency: [0.008, 0.11],
    octaves: 4,
    mottle: 0.3,
    mottleFrequency: '0.006 0.06',
  },
  cloth: { colour: '#9c3b4a', bevel: 8, grain: 0.3, frequency: 0.5, octaves: 1, mottle: 0.1 },
  leather: {
    colour: '#7b4a2a',
    bevel: 8,
    grain: 0.4,
    frequency: 0.16,
    octaves: 2,
    mottle: 0.2,
    shine: 0.15,
    gloss: 10,
  },
  paper: { colour: '#efe3c8', bevel: 2, grain: 0.14, frequency: 0.08, octaves: 4, mottle: 0.08 },
  snow: { colour: '#e6f0fb', bevel: 12, height: 0.7, grain: 0.12, frequency: 0.05 },
  bone: { colour: '#e6dcc4', bevel: 10, grain: 0.16, frequency: 0.06, mottle: 0.12 },
  plastic: { colour: '#e0523c', bevel: 9, shine: 0.5, gloss: 26 },
  slime: { colour: '#6fc32c', bevel: 16, shine: 0.9, gloss: 36 },
} satisfies Record<string, MaterialOptions>;

export const stone = recipe(RECIPES.stone);
export const rock = recipe(RECIPES.rock);
const sandstone = recipe(RECIPES.sandstone);
export const clay = recipe(RECIPES.clay);
export const wood = recipe(RECIPES.wood);
const cloth = recipe(RECIPES.cloth);
export const leather = recipe(RECIPES.leather);
export const paper = recipe(RECIPES.paper);
export const snow = recipe(RECIPES.snow);
export const bone = recipe(RECIPES.bone);
export const plastic = recipe(RECIPES.plastic);
export const slime = recipe(RECIPES.slime);

/**
 * Metal: bright and dark bands, a hard rim, soft highlights. `brushed` (0 to 1) gives it a grain along x.
 */
export function metal(
  sheet: Sheet,
  d: string,
  {
    colour = METALS.iron,
    brushed = 0,
    angle = 62,
    rule,
    ...options
  }: MaterialOptions & { brushed?: number; angle?: number } = {},
) {
  const t = tones(colour);
  const fill = sheet.linear(
    [
      [0, t.glow],
      [0.22, t.light],
      [0.46, colour],
      [0.54, t.dark],
      [0.72, colour],
      [0.86, t.light],
      [1, t.dark],
    ],
    { angle },
  );
  const hue = hueOf(colour) ?? 0;
  const warmth = hue > 45 && hue < 112 ? 0.32 : 0;
  const grain = brushed > 0 ? { grain: brushed * 0.8, frequency: [0.008, 0.35], octaves: 2 } : {};
  return path(d, fill, {
    rule,
    filter: surface(sheet, {
      bevel: 5,
      height: 1.1,
      shine: 0.55,
      gloss: 22,
      sheen: t.pale,
      warmth,
      ...grain,
      ...options,
    }),
  });
}

/** Ice: clear and cold, pale rim, inner cracks of light. Its middle stays quiet. */
export function ice(sheet: Sheet, d: string, { colour = '#82daf5', rule, ...options }: MaterialOptions = {}) {
  const fill = sheet.linear([
    mix(colour, '#ffffff', 0.7),
    colour,
    shade(colour, -0.14, 1.1),
    mix(colour, '#ffffff', 0.25),
  ]);
  return path(d, fill, {
    rule,
    filter: surface(sheet, {
      bevel: 9,
      grain: 0.22,
      frequency: 0.02,
      octaves: 3,
      shine: 0.7,
      gloss: 30,
      ...options,
    }),
  });
}

/**
 * A polished stone, the look of the round symbols: rich colour, a deep lower edge with light bouncing in
 * it,
 * and a clean highlight along the upper left.
 */
export function jewel(
  sheet: Sheet,
  d: string,
  {
    colour,
    bevel = 24,
    shine = 0.9,
    rule,
  }: { colour: string; bevel?: number; shine?: number; rule?: string },
) {
  const t = tones(colour);
  // Light enters at the upper left and gathers at the far side, so the brightest colour lies there.
  const fill = sheet.radial(
    [
      [0, mix(t.rich, t.glow, 0.25)],
      [0.26, t.rich],
      [0.6, colour],
      [1, t.dark],
    ],
    { cx: 0.6, cy: 0.64, r: 0.78, fx: 0.68, fy: 0.74 },
  );
  const step = round(bevel * 0.3);
  // A light stone has little room for lights: its shadows carry the form.
  const lift = 1.4 - lab(colour)[0];
  /** Where the relief faces the light (or, turned round, away from it), as a mask. */
  const facing = (to: string, from: string, strength: number) =>
    `<feComposite in="${to}" in2="${from}" operator="arithmetic" k1="0" k2="${strength}" k3="${-strength}" k4="0"/>`;
  const tint = (colour: string, result: string) =>
    `<feComposite in2="SourceAlpha" operator="in" result="m"/><feFlood flood-color="${colour}"/><feComposite in2="m" operator="in" result="${result}"/>`;
  const polish = sheet.filter(
    [
      `<feGaussianBlur in="SourceAlpha" stdDeviation="${round(bevel * 0.42)}" result="h"/>`,
      `<feOffset in="h" dx="${step}" dy="${step}" result="up"/><feOffset in="h" dx="${-step}" dy="${-step}" result="down"/>`,
      facing('up', 'down', 1.9) + tint(t.deep, 'shadow'),
      facing('down', 'up', round(1.4 * lift)) + tint(mix(t.rich, t.glow, 0.65), 'lit'),
      // Light that has gone through the stone gathers just inside the far edge.
      `<feGaussianBlur in="SourceAlpha" stdDeviation="${round(bevel * 0.2)}" result="r"/>`,
      `<feOffset in="r" dx="${-step * 0.9}" dy="${-step * 0.9}" result="r1"/><feOffset in="r" dx="${-step * 1.9}" dy="${-step * 1.9}" result="r2"/>`,
      facing('r1', 'r2', round(0.95 * lift)) + tint(mix(t.rich, t.glow, 0.5), 'bounce'),
      `<feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="shadow"/><feMergeNode in="lit"/><feMergeNode in="bounce"/></feMerge>`,
      `<feComposite in2="SourceAlpha" operator="in"/>`,
    ].join(''),
    { margin: 0.15 },
  );
  return (
    path(d, fill, { rule, filter: polish }) +
    gleam(sheet, d, { inset: bevel * 0.5, width: bevel * 0.5, strength: shine, rule })
  );
}

/** The shape drawn in by a distance, with soft corners, as filter steps. */
const shrink = (distance: number, result: string) =>
  `<feGaussianBlur in="SourceAlpha" stdDeviation="${round(distance / 1.08)}"/><feComponentTransfer result="${result}"><feFuncA type="linear" slope="14" intercept="-12"/></feComponentTransfer>`;

/**
 * A crisp white highlight that follows the sides towards the light, thick in the middle and thin at its
 * ends.
 */
export function gleam(
  sheet: Sheet,
  d: string,
  {
    inset = 12,
    width = 12,
    strength = 0.9,
    rule,
  }: { inset?: number; width?: number; strength?: number; rule?: string } = {},
) {
  const shift = round(width * Math.SQRT1_2);
  const filter = sheet.filter(
    `${shrink(inset, 'in')}<feOffset dx="${shift}" dy="${shift}" result="off"/><feComposite in="in" in2="off" operator="out" result="arc"/><feFlood flood-color="#fff" flood-opacity="${strength}"/><feComposite in2="arc" operator="in"/><feGaussianBlur stdDeviation="0.7"/>`,
    { margin: 0.05 },
  );
  return path(d, '#fff', { rule, filter });
}

/**
 * The reflection of a bright sky in a polished thing: the shape, drawn in, white towards the upper left.
 * @param options reach: how far down, 0 to 1
 */
export function reflect(
  sheet: Sheet,
  d: string,
  {
    inset = 9,
    strength = 0.6,
    reach = 0.46,
    rule,
  }: { inset?: number; strength?: number; reach?: number; rule?: string } = {},
) {
  const white = sheet.linear(
    [
      [0, '#ffffff', strength],
      [reach, '#ffffff', strength * 0.15],
      [reach + 0.02, '#ffffff', 0],
    ],
    { angle: 58 },
  );
  const filter = sheet.filter(
    `${shrink(inset, 'in')}<feComposite in="SourceGraphic" in2="in" operator="in"/>`,
    { margin: 0.05 },
  );
  return path(d, white, { rule, filter });
}

/**
 * A cut stone with straight edges: every side of the outline gets a sloping facet, lit by the way it
 * faces,
 * around a flat table.
 * @param outline corners in order, clockwise
 * @param options width: of the facets; inner: the table's corners, if they don't follow the outline
 */
export function facets(
  sheet: Sheet,
  outline: Point[],
  {
    colour,
    width = 26,
    inner,
    contrast = 1,
    table = true,
  }: { colour: string; width?: number; inner?: Point[]; centre?: Point; contrast?: number; table?: boolean },
) {
  const t = tones(colour);
  const ramp = [t.deep, t.dark, colour, t.light, t.glow, t.pale];
  const n = outline.length;
  const top = inner ?? inset(outline, width);
  const tone = (level: number) => {
    const at = Math.min(1, Math.max(0, level)) * (ramp.length - 1);
    const i = Math.min(ramp.length - 2, Math.floor(at));
    return mix(ramp[i], ramp[i + 1], at - i);
  };
  const sides = outline.map((a, i) => {
    const b = outline[(i + 1) % n];
    const length = Math.hypot(b[0] - a[0], b[1] - a[1]);
    const facing = ((b[1] - a[1]) * -0.62 + (b[0] - a[0]) * 0.78) / length;
    const level = 0.42 + 0.36 * facing * contrast;
    const quad = [a, b, top[(i + 1) % n], top[i]];
    const d = `M${quad.map((p) => p.map(round).join(' ')).join('L')}Z`;
    const fill = sheet.linear([tone(level + 0.08), tone(level - 0.06)], { angle: 70 });
    return path(d, fill, { stroke: tone(level), width: 0.8 });
  });
  if (!table) return sides.join('');
  const d = `M${top.map((p) => p.map(round).join(' ')).join('L')}Z`;
  const face = sheet.linear([
    [0, tone(0.6)],
    [0.3, tone(0.5)],
    [0.31, tone(0.68)],
    [0.43, tone(0.6)],
    [0.44, tone(0.4)],
    [0.7, tone(0.34)],
    [1, tone(0.56)],
  ]);
  return sides.join('') + path(d, face, { stroke: fade(t.pale, 0.75), width: 1.6 });
}

/** The outline, drawn in by a distance. */
export function inset(points: Point[], distance: number): Point[] {
  const n = points.length;
  return points.map((p, i) => {
    const a = points[(i + n - 1) % n];
    const b = points[(i + 1) % n];
    const unit = (from: Point, to: Point) => {
      const l = Math.hypot(to[0] - from[0], to[1] - from[1]);
      return [(to[0] - from[0]) / l, (to[1] - from[1]) / l];
    };
    const [ux, uy] = unit(a, p);
    const [vx, vy] = unit(p, b);
    // Both sides moved inwards meet on the corner's bisector.
    const k = distance / (1 + ux * vx + uy * vy);
    return [p[0] + (-uy - vy) * k, p[1] + (ux + vx) * k];
  });
}

/** Clear glass over whatever lies beneath: rim, tint and reflection. */
export function glass(
  sheet: Sheet,
  d: string,
  { colour = '#bfe9ff', tint = 0.16, rim = 4 }: { colour?: string; tint?: number; rim?: number } = {},
) {
  const hollow = sheet.radial([
    [0, colour, tint * 0.3],
    [0.7, colour, tint],
    [0.93, colour, Math.min(1, tint * 3)],
    [1, '#ffffff', 0.85],
  ]);
  return (
    path(d, hollow) +
    path(d, 'none', { stroke: fade(mix(colour, '#ffffff', 0.5), 0.85), width: rim }) +
    reflect(sheet, d, { inset: rim * 2, strength: 0.75, reach: 0.34 })
  );
}

/** Molten rock: dark crust with light in its cracks. */
export function lava(
  sheet: Sheet,
  d: string,
  {
    seed = 3,
    colour = '#ff7a1a',
    crust = '#3a1410',
  }: { seed?: number; colour?: string; crust?: string } = {},
) {
  const t = tones(colour);
  const flow = sheet.filter(
    [
      `<feTurbulence type="turbulence" baseFrequency="0.016" numOctaves="3" seed="${seed}" result="n"/>`,
      `<feColorMatrix in="n" values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  -7 0 0 0 1.15" result="veins"/>`,
      `<feGaussianBlur in="veins" stdDeviation="5" result="halo"/>`,
      `<feFlood flood-color="${colour}"/><feComposite in2="halo" operator="in" result="warm"/>`,
      `<feFlood flood-color="${mix(colour, '#fff3a0', 0.75)}"/><feComposite in2="veins" operator="in" result="hot"/>`,
      `<feMerge result="m"><feMergeNode in="SourceGraphic"/><feMergeNode in="warm"/><feMergeNode in="hot"/></feMerge>`,
      `<feComposite in="m" in2="SourceAlpha" operator="in"/>`,
    ].join(''),
    { margin: 0.05 },
  );
  return path(d, sheet.linear([mix(crust, t.dark, 0.25), crust]), { filter: flow });
}

/** Loose grains over a surface: sand, sparks, dust, snow. */
export function grains({
  x,
  y,
  w,
  h,
  count,
  size = 2,
  colours,
  seed = 1,
  opacity = 1,
}: {
  x: number;
  y: number;
  w: number;
  h: number;
  count: number;
  size?: number;
  colours: string[];
  seed?: number;
  opacity?: number;
}) {
  const next = scatter(seed);
  return Array.from({ length: count }, () => {
    const r = round(size * (0.5 + next()));
    const colour = colours[Math.floor(next() * colours.length)];
    return `<circle cx="${round(x + next() * w)}" cy="${round(y + next() * h)}" r="${r}" fill="${colour}" opacity="${opacity}"/>`;
  }).join('');
}

/** By name, for tables of themes: `materials[theme.material](sheet, d, { colour })`. */
export const materials = {
  stone,
  rock,
  sandstone,
  clay,
  wood,
  cloth,
  leather,
  paper,
  snow,
  bone,
  plastic,
  slime,
  metal,
  ice,
  jewel,
  glass,
  lava,
};
