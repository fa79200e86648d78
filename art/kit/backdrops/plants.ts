/** Outlines of what grows, each from its foot. The painter gives them their light, so they are plain. */
import { shade } from '../colour';
import type { Point } from '../place';
import { circle, polygon } from '../shapes';
import { path, round, scatter } from '../svg';

/** So many of something; each may draw chance numbers from 0 to 1. */
export function many(count: number, seed: number, draw: (next: () => number, i: number) => string) {
  // All items draw from one stream, in order. One more call of `next` in `draw` changes every item
  // after it.
  const next = scatter(seed);
  return Array.from({ length: count }, (_, i) => draw(next, i)).join('');
}

/** A line whose width follows `width` over its course, 0 to 1. */
export function ribbon(course: (t: number) => Point, width: (t: number) => number, steps = 24) {
  // Walks the course and steps half the width to one side of it; `sign` picks the side.
  const side = (sign: number) =>
    Array.from({ length: steps + 1 }, (_, i) => {
      const [x, y] = course(i / steps);
      // The direction comes from a point slightly further on, so the course is also asked at 1.01.
      const [nx, ny] = course(i / steps + 0.01);
      // Dividing by the distance makes the offset independent of speed. Where the course stands
      // still the distance is 0, and 1 takes its place.
      const reach = (sign * width(i / steps)) / 2 / (Math.hypot(nx - x, ny - y) || 1);
      return [x + (ny - y) * reach, y - (nx - x) * reach];
    });
  // The second side runs backwards, so the outline goes up one edge and down the other without
  // crossing itself.
  return polygon([...side(1), ...side(-1).reverse()]);
}

/** A pointed leaf; `turn` in radians, 0 to the right. */
function blade(x: number, y: number, size: number, turn: number, slim = 0.3) {
  const [dx, dy] = [Math.cos(turn) * size, Math.sin(turn) * size];
  // With `s` at 1 the curve runs to the tip, with -1 it returns on the other side. A curve reaches
  // half way to its control point, so a leaf of 40 with `slim` 0.3 is 12 wide.
  const half = (s: number) =>
    [s * (dx / 2 - dy * slim), s * (dy / 2 + dx * slim), s * dx, s * dy].map(round).join(' ');
  return `M${round(x)} ${round(y)}q${half(1)}q${half(-1)}Z`;
}

/** A cloud of leaves, lighter on top. */
export function foliage(x: number, y: number, rx: number, ry: number, colour: string, leaf = 26) {
  const tones = [-0.06, -0.02, 0.03, 0.09].map((by) => shade(colour, by));
  // The count grows with the area and falls with the square of the leaf, so the cover stays
  // equally dense. Adding 1 keeps the seed above zero.
  return many(Math.round((rx * ry * 9) / leaf ** 2), Math.round(Math.abs(x * 3 + y)) + 1, (next) => {
    // The root spreads the leaves evenly; without it they would crowd in the middle.
    const [a, r] = [next() * 2 * Math.PI, Math.sqrt(next())];
    // y grows downwards, so a negative sine is the top and picks a lighter tone. The sum stays
    // between 0.1 and 3.9, so the index is always 0 to 3.
    const tone = tones[Math.floor(1.5 - Math.sin(a) * r * 1.4 + next())];
    return path(
      blade(
        x + Math.cos(a) * r * rx,
        y + Math.sin(a) * r * ry,
        leaf * (0.7 + next() * 0.7),
        next() * 3.6 - 0.2,
        0.45,
      ),
      tone,
    );
  });
}

/** Forks again and again: a bough, a dead tree, a coral. */
export function branches(
  x: number,
  y: number,
  size: number,
  width: number,
  colour: string,
  { turn = -1.57, forks = 5, spread = 0.5, thinning = 0.68 } = {},
) {
  // The foot is the seed: the same foot gives the same forks, and moving a plant reshapes it.
  const next = scatter(Math.round(Math.abs(x + y * 7)) + 1);
  // Each call draws one stroke and then two smaller ones from its end until `left` is 0. Five
  // forks make 63 strokes, and every further fork about doubles that.
  const grow = ([fx, fy]: Point, a: number, reach: number, thick: number, left: number): string => {
    const to = [fx + Math.cos(a) * reach, fy + Math.sin(a) * reach];
    // The control point lies up to half a radian off the heading, which bends the stroke while its
    // end stays put.
    const bow = a + next() - 0.5;
    const d = `M${[fx, fy].map(round)}Q${[fx + (Math.cos(bow) * reach) / 2, fy + (Math.sin(bow) * reach) / 2, ...to].map(round)}`;
    const twigs = left
      ? [-1, 1].map((s) =>
          grow(to, a + s * spread * (0.3 + next()), reach * (0.6 + next() * 0.3), thick * thinning, left - 1),
        )
      : [];
    return path(d, 'none', { stroke: colour, width: round(thick) }) + twigs.join('');
  };
  // The first stroke is 0.32 of the size. With an average shrink to 0.75, five forks add up to
  // about 1.05 of it, before bends.
  return grow([x, y], turn, size * 0.32, width, forks);
}

/** An old tree whose crown is above the picture: roots, a bent trunk, boughs. */
export function giant(x: number, y: number, width: number, colour: string, lean = 0) {
  // At t 1 the trunk is at y -60 whatever its foot, so the top never shows.
  const course = (t: number) => [x + lean * t + Math.sin(t * 6 + x) * width * 0.24, y - t * (y + 60)];
  const roots = [-1.9, -1, 0.9, 1.8].map((side) =>
    ribbon(
      (t) => [course(0.1)[0] + side * width * t * t, y - width * 1.5 * (1 - t) ** 1.6 + 14 * t],
      (t) => width * 0.6 * (1.1 - t),
    ),
  );
  const boughs = [0.52, 0.7].map((t, i) => {
    const [bx, by] = course(t);
    // `i` flips the parity, so the two boughs leave on opposite sides, and x decides which side
    // comes first.
    return branches(bx, by, width * 5, width * 0.3, colour, {
      turn: (i + Math.round(x)) % 2 ? -0.7 : -2.4,
      forks: 3,
    });
  });
  // The foot is 1.7 times the width, but the flare is gone by about a quarter of the height; the
  // top narrows to 0.7.
  const trunk = ribbon(course, (t) => width * (1 - 0.3 * t + 0.7 * Math.exp(-t * 12)));
  return [trunk, ...roots].map((d) => path(d, colour)).join('') + boughs.join('');
}

export function fir(x: number, y: number, size: number, colour: string, snow?: string) {
  const tiers = Math.round(6 + size / 34);
  return (
    path(
      polygon([
        [x - size * 0.02, y],
        [x, y - size],
        [x + size * 0.02, y],
      ]),
      colour,
    ) +
    many(tiers * 2, Math.round(Math.abs(x)) + 1, (next, i) => {
      // Two branches share a tier, one for each side. `t` falls from 1 at the lowest, so the upper
      // tiers are laid over the lower.
      const t = 1 - Math.floor(i / 2) / tiers;
      const reach = size * (0.03 + t * 0.22) * (0.7 + next() * 0.5);
      // A quarter turn is straight down; the offset swings the branch outwards to either side.
      const turn = Math.PI / 2 + (i % 2 ? 1 : -1) * (0.8 + next() * 0.3);
      const top = y - size * (0.98 - t * 0.74);
      // The second blade points half way between the branch and straight down and fills the gap by
      // the trunk. The snow is slimmer and 8 higher, so the dark branch shows below it.
      return (
        path(blade(x, top, reach * 1.2, turn) + blade(x, top, reach, (turn + 1.57) / 2), colour) +
        (snow ? path(blade(x, top - 8, reach * 1.1, turn, 0.2), snow) : '')
      );
    })
  );
}

/** A bent stalk with leaflets on both sides. */
function frond(x: number, y: number, size: number, turn: number, droop: number, colour: string) {
  // The droop grows with the square of `t`, so the stalk leaves straight and bends towards its
  // tip.
  const at = (t: number) => [
    x + Math.cos(turn) * size * t,
    y + Math.sin(turn) * size * t + droop * size * t * t,
  ];
  // No chance numbers are used here; the variety comes from what the callers pass.
  return many(36, 1, (_, i) => {
    const t = 0.08 + i / 38;
    const [[px, py], [nx, ny]] = [at(t), at(t + 0.01)];
    return path(
      blade(
        px,
        py,
        size * 0.24 * Math.sin(0.6 + t * 2.3),
        Math.atan2(ny - py, nx - px) + (i % 2 ? 0.8 : -0.8),
        0.2,
      ),
      colour,
    );
  });
}

/**
 * Seven fronds fan from -2.5 to -0.64, evenly about straight up.
 */
export const fern = (x: number, y: number, size: number, colour: string) =>
  many(7, Math.round(x) + 1, (next, i) =>
    frond(x, y, size * (0.8 + next() * 0.4), -2.5 + i * 0.31, 0.36, shade(colour, next() * 0.08 - 0.04)),
  );

/**
 * The fronds start at `x + lean`, `y - size`, which is where the trunk ends at t 1; change both
 * together.
 */
export const palm = (x: number, y: number, size: number, lean: number, bark: string, leaf: string) =>
  path(
    ribbon(
      (t) => [x + lean * t * t, y - size * t],
      (t) => size * (0.055 - 0.025 * t),
    ),
    bark,
  ) +
  many(11, Math.round(x), (next, i) =>
    frond(
      x + lean,
      y - size,
      size * (0.3 + next() * 0.12),
      -3.5 + i * 0.385,
      0.5,
      shade(leaf, next() * 0.08 - 0.04),
    ),
  );

/** Kelp, or with a negative size a creeper that hangs. */
export function strand(x: number, y: number, size: number, colour: string, leaf = 40) {
  // A negative size makes y grow, so the strand hangs. Sway and count use the absolute size, and
  // the leaves take the sign to point along the growth.
  const course = (t: number) => [x + Math.sin(t * 7 + x) * Math.abs(size) * 0.035, y - size * t];
  const count = Math.round((Math.abs(size) / leaf) * 2.6);
  return (
    path(
      ribbon(course, () => leaf * 0.13),
      colour,
    ) +
    many(count, Math.round(Math.abs(x)) + 1, (next, i) => {
      const [px, py] = course(i / count);
      return path(
        blade(
          px,
          py,
          leaf * (0.7 + next() * 0.7),
          -Math.sign(size) * 1.57 + (i % 2 ? 1 : -1) * (0.4 + next() * 0.5),
        ),
        colour,
      );
    })
  );
}

/**
 * Squaring the chance number makes short blades common and long ones rare, from 0.3 to 1.3 of the
 * size.
 */
export const grass = (y: number, size: number, colour: string) =>
  many(420, y, (next) =>
    path(blade(next() * 1920, y + next() * 30, size * (0.3 + next() ** 2), -2 + next() * 0.9, 0.09), colour),
  );

/** The cap of a toadstool on a stalk of this height. */
export const cap = (x: number, y: number, size: number) =>
  `M${x - size * 0.55} ${y - size * 0.8}c0 ${-size * 0.6} ${size * 1.1} ${-size * 0.6} ${size * 1.1} 0q${-size * 0.55} ${size * 0.12} ${-size * 1.1} 0Z`;

/** Sparks, fireflies, snow or stars between two heights: many small ones, a few large. */
export const specks = (count: number, colour: string, size: number, top = 0, bottom = 1080) =>
  many(count, count + top, (next) =>
    path(circle(next() * 1920, top + next() * (bottom - top), size * (0.4 + next() ** 4)), colour, {
      opacity: 0.3 + next() * 0.7,
    }),
  );

/** The same plants at the size of a pack's things. */
export const wildPalm = (leaf: string) => () => palm(0, 0, 170, -22, '#8a6238', leaf);
export const wildFern = (colour: string) => () => fern(0, 0, 130, colour);
/**
 * The foot is at 10, not 0, so the trunk sinks into the ground, and further when a pack scales it
 * up.
 */
export const wildFir = (colour: string, snow: string) => () => fir(0, 10, 200, colour, snow);
