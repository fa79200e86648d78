/** Outlines of what is built or broken, each from its foot. A side away from the light is darker; the painter does the rest. */
import { mix, shade } from '../colour';
import type { Point } from '../place';
import { circle, cog, polygon, wobble } from '../shapes';
import { group, path, round, type Sheet } from '../svg';
import { many, ribbon } from './plants';

/**
 * Placed by its top left corner, unlike most shapes here, so callers subtract the height from the
 * foot. It gives bare path data, which can be joined with other outlines and filled by one `path`.
 */
export const box = (x: number, y: number, w: number, h: number) =>
  `M${round(x)} ${round(y)}h${round(w)}v${round(h)}h${round(-w)}Z`;

/** An opening with a round head, from the middle of its sill. */
export const archway = (x: number, y: number, w: number, h: number) =>
  `M${round(x - w / 2)} ${round(y)}v${round(w / 2 - h)}a${round(w / 2)} ${round(w / 2)} 0 0 1 ${round(w)} 0V${round(y)}Z`;

/**
 * Runs across the shape, a little brighter near the left and darkest at the right, which makes a
 * flat polygon look round. It agrees with the light from the left in the pyramid and the ziggurat.
 */
const cylinder = (sheet: Sheet, colour: string) =>
  sheet.linear([colour, shade(colour, 0.08), shade(colour, -0.05), shade(colour, -0.13)], { angle: 0 });

/** Rolling ground from a height down. */
export const ground = (y: number, swell: number, colour: string) =>
  path(
    polygon([
      ...Array.from({ length: 50 }, (_, i) => [
        i * 40 - 20,
        y + swell * (Math.sin(i * 0.27 + y) + 0.4 * Math.sin(i * 0.71)),
      ]),
      [1940, 1100],
      [-20, 1100],
    ]),
    colour,
  );

/**
 * The seed comes from x: the same place gives the same outline, and a move sideways gives another
 * stone.
 */
export const boulder = (x: number, y: number, r: number, colour: string) =>
  path(wobble(x, y, r, Math.round(x) + 1, { rough: 0.25, squash: 0.7 }), colour);

/** A needle of rock; with a negative size it hangs. */
export const crag = (x: number, y: number, size: number, width: number, colour: string) =>
  path(
    ribbon(
      (t) => [x + Math.sin(t * 3 + x) * width * 0.2, y - size * t],
      (t) => width * (1 - t) ** 0.9 * (1 + 0.14 * Math.sin(t * 17 + x)),
    ),
    colour,
  );

/** Fluted drums under a capital, or broken off. */
export function pillar(
  sheet: Sheet,
  x: number,
  y: number,
  h: number,
  w: number,
  colour: string,
  broken = false,
) {
  const dark = shade(colour, -0.16);
  // Continues the outline from the right foot to the left shoulder, so the points must run from
  // right to left. A broken shaft is lowest at the right, 0.6 of the width below its highest
  // point.
  const top = broken
    ? [
        [x + w / 2, y - h + w * 0.6],
        [x + w * 0.1, y - h + w * 0.4],
        [x - w * 0.2, y - h],
      ]
    : [[x + w * 0.44, y - h]];
  // The flutes start 0.6 of the width below the top, level with the lowest point of a break, so
  // none sticks out into the air. Joints are 1.6 widths apart: a pillar 830 high and 92 wide gets
  // floor(830 / 92 / 1.7) = 5, the last about 721 above the foot. A whole pillar's capital rises a
  // quarter of the width above `h`, which matters to whatever is laid on it.
  return (
    path(
      polygon([[x - w / 2, y], [x + w / 2, y], ...top, [x - w * 0.44, y - h + (broken ? w * 0.2 : 0)]]),
      cylinder(sheet, colour),
    ) +
    many(4, 1, (_, i) =>
      path(box(x + (i - 1.7) * w * 0.2, y - h + w * 0.6, w * 0.07, h - w * 0.6), dark, { opacity: 0.55 }),
    ) +
    many(Math.floor(h / w / 1.7), 1, (_, i) =>
      path(box(x - w * 0.47, y - (i + 0.9) * w * 1.6, w * 0.94, w * 0.05), dark),
    ) +
    path(box(x - w * 0.7, y - w * 0.3, w * 1.4, w * 0.4), colour) +
    (broken
      ? ''
      : path(
          box(x - w * 0.75, y - h - w * 0.25, w * 1.5, w * 0.25) +
            box(x - w * 0.58, y - h, w * 1.16, w * 0.2),
          colour,
        ))
  );
}

/** A wall of arches on piers. */
export function arcade(x: number, y: number, bays: number, bay: number, h: number, colour: string) {
  // An opening takes 0.66 of its bay and leaves 0.17 as wall on either side. Its sides are
  // straight up to the round head, so 0.8 of the height must be at least 0.33 of a bay.
  const holes = many(bays, 1, (_, i) => archway(x + (i + 0.5) * bay, y, bay * 0.66, h * 0.8));
  // The wall and its openings run in the same direction, so without `evenodd` the openings would
  // be filled.
  return (
    path(box(x, y - h, bays * bay, h) + holes, colour, { rule: 'evenodd' }) +
    path(box(x - 6, y - h - 4, bays * bay + 12, h * 0.07), shade(colour, 0.05))
  );
}

/** Terraces with a stair up their front and a shrine on top. */
export function ziggurat(x: number, y: number, w: number, h: number, colour: string) {
  // Six tiers are terraces and one and a half are the shrine. Its crest ends 0.2 of a tier above
  // `h`.
  const tier = h / 8;
  return (
    many(6, 1, (_, i) => {
      // Each terrace loses 0.135 of the bottom width: at a width of 460 the half goes from 230
      // down to about 75 on the sixth, still wider than the shrine's roof.
      const half = (w / 2) * (1 - i * 0.135);
      const top = y - (i + 1) * tier;
      // One unit more than a tier, so that no gap shows between terraces. The bright ledge juts
      // out 4 on the left, and the right quarter is dark.
      return (
        path(box(x - half, top, half * 2, tier + 1), colour) +
        path(
          box(x + half * 0.5, top, half / 2, tier) + box(x - half, top + tier * 0.2, half * 2, tier * 0.16),
          shade(colour, -0.13),
        ) +
        path(box(x - half - 4, top, half * 1.5, tier * 0.2), shade(colour, 0.14))
      );
    }) +
    path(
      polygon([
        [x - w * 0.17, y],
        [x - w * 0.07, y - tier * 6],
        [x + w * 0.02, y - tier * 6],
        [x + w * 0.02, y],
      ]),
      shade(colour, 0.09),
    ) +
    path(
      box(x - w * 0.11, y - tier * 7.5, w * 0.22, tier * 1.5) +
        box(x - w * 0.13, y - tier * 7.7, w * 0.26, tier * 0.3) +
        box(x - w * 0.06, y - h - tier * 0.2, w * 0.12, tier * 0.6),
      colour,
    )
  );
}

/**
 * The whole triangle is filled dark, then the lit face is laid over its left part. The front
 * corner lies 10 below the foot, which gives the base its depth.
 */
export const pyramid = (x: number, y: number, w: number, h: number, lit: string, dark: string) =>
  path(
    polygon([
      [x - w / 2, y],
      [x, y - h],
      [x + w / 2, y],
    ]),
    dark,
  ) +
  path(
    polygon([
      [x - w / 2, y],
      [x, y - h],
      [x - w * 0.08, y + 10],
    ]),
    lit,
  );

/** A tower with a gallery and a needle of a roof. */
export const spire = (sheet: Sheet, x: number, y: number, h: number, w: number, colour: string) =>
  path(
    polygon([
      [x - w * 0.7, y],
      [x - w * 0.42, y - h * 0.62],
      [x - w * 0.66, y - h * 0.66],
      [x - w * 0.7, y - h * 0.78],
      [x - w * 0.42, y - h * 0.7],
      [x - w * 0.16, y - h * 0.8],
      [x, y - h],
      [x + w * 0.16, y - h * 0.8],
      [x + w * 0.42, y - h * 0.7],
      [x + w * 0.7, y - h * 0.78],
      [x + w * 0.66, y - h * 0.66],
      [x + w * 0.42, y - h * 0.62],
      [x + w * 0.7, y],
    ]),
    cylinder(sheet, colour),
  );

/**
 * The four hoops get wider on the way down, as the shaft does, from 1.12 to 1.36 of `w`, and so
 * stand out on both sides.
 */
export const chimney = (sheet: Sheet, x: number, y: number, h: number, w: number, colour: string) =>
  path(
    polygon([
      [x - w * 0.66, y],
      [x - w * 0.42, y - h],
      [x + w * 0.42, y - h],
      [x + w * 0.66, y],
    ]),
    cylinder(sheet, colour),
  ) +
  many(4, 1, (_, i) =>
    path(
      box(x - w * (0.56 + i * 0.04), y - h + i * h * 0.19, w * (1.12 + i * 0.08), w * 0.2),
      shade(colour, 0.04),
    ),
  );

/** Halls, domes and chimneys across the stage. */
export const works = (sheet: Sheet, y: number, h: number, count: number, colour: string) =>
  many(count, y, (next, i) => {
    const w = 1920 / count;
    // Roof lines lie between 0.25 and 0.7 of `h` above the foot. The seed is `y`, so moving the
    // works up or down also rearranges them.
    const [x, top] = [i * w, y - h * (0.25 + next() * 0.45)];
    // Either a dome with a mast or a slanted roof; neither branch draws a number, so the choice
    // leaves the later draws in step.
    const roof =
      next() < 0.5
        ? circle(x + w / 2, top, w * 0.4) + box(x + w / 2 - 3, top - w * 0.7, 6, w)
        : polygon([
            [x, top],
            [x + w * 0.7, top - w * 0.4],
            [x + w * 0.7, top],
          ]);
    // The chimney comes first and stands behind its hall. The hall is 2 wider than its share, to
    // cover the seam, and 1080 deep, to run on below the foot.
    return (
      chimney(sheet, x + next() * w, y, h * (0.6 + next() * 0.4), w * 0.22, colour) +
      path(roof, colour) +
      path(box(x, top, w + 2, 1080), shade(colour, next() * 0.06 - 0.03))
    );
  });

/**
 * `evenodd` cuts the hole of 0.66 r out of the disc. Three bars through the middle make six
 * spokes, and their reach of 0.7 r joins them to the rim. A radius of 90 gives 13 teeth. Adding x
 * to the turn keeps gears in different places from standing alike.
 */
export const gear = (x: number, y: number, r: number, colour: string) =>
  path(cog(x, y, Math.round(8 + r / 18), r * 0.87, r * 0.13) + circle(x, y, r * 0.66), colour, {
    rule: 'evenodd',
  }) +
  many(3, 1, (_, i) =>
    group(path(box(-r * 0.7, -r * 0.06, r * 1.4, r * 0.12), colour), { x, y, turn: i * 60 + x }),
  ) +
  path(circle(x, y, r * 0.22), shade(colour, 0.05)) +
  path(circle(x, y, r * 0.09), shade(colour, -0.15));

/** A chain that sags between two points. */
export const chain = ([ax, ay]: Point, [bx, by]: Point, sag: number, link: number, colour: string) => {
  // The length is taken as the straight distance plus the sag, with 1.4 link sizes per link: 300
  // apart with a sag of 40 and links of 10 gives 24 steps and 25 links. It must come to at least
  // 1, as the places are divided by it.
  const count = Math.round((Math.hypot(bx - ax, by - ay) + sag) / link / 1.4);
  // The term 4t(1 - t) is 0 at both ends and 1 in the middle, so `sag` is the exact depth at half
  // way.
  const at = (t: number) => [ax + (bx - ax) * t, ay + (by - ay) * t + sag * 4 * t * (1 - t)];
  return many(count + 1, 1, (_, i) => {
    // A second point slightly further on gives the direction. For the last link it lies past the
    // end, where the curve simply continues.
    const [[x, y], [nx, ny]] = [at(i / count), at(i / count + 0.01)];
    const turn = (Math.atan2(ny - y, nx - x) * 180) / Math.PI;
    // Links alternate between open and nearly edge on, as in a real chain.
    return group(
      path(circle(0, 0, link, link * (i % 2 ? 0.1 : 0.55)), 'none', { stroke: colour, width: link * 0.4 }),
      { x, y, turn },
    );
  });
};

/** Prisms that fan out from one foot, bright towards their tips. */
export const shards = (sheet: Sheet, x: number, y: number, size: number, colour: string) =>
  many(7, Math.round(Math.abs(x)) + 1, (next, i) => {
    // From the outside in, so that the middle prism is drawn last and stands in front. The list
    // needs one entry for each of the seven.
    const side = [-3, 3, -2, 2, -1, 1, 0][i];
    // The outermost have 0.43 of the size and the middle one all of it, before a chance factor of
    // 0.8 to 1.05.
    const h = size * (1 - Math.abs(side) * 0.19) * (0.8 + next() * 0.25);
    const w = h * 0.085 + size * 0.02;
    // `from` and `to` are parts of the half width, from -1 to 1. Neighbouring faces share the
    // edges at -0.35 and 0.4 and meet at the tip, so they close without gaps.
    const face = (from: number, to: number, tone: string) =>
      path(
        polygon([
          [from * w * 0.7, 0],
          [from * w, -h * 0.82],
          [0, -h],
          [to * w, -h * 0.82],
          [to * w * 0.7, 0],
        ]),
        sheet.linear([tone, shade(tone, -0.34)], { angle: 90 }),
      );
    // Drawn with its foot at the origin and then placed, so it leans about its foot: 13 degrees
    // per step from the middle, give or take 5.
    return group(
      [
        face(-1, -0.35, mix(colour, '#ffffff', 0.55)),
        face(-0.35, 0.4, colour),
        face(0.4, 1, shade(colour, -0.2)),
      ],
      { x: x + side * size * 0.05, y, turn: round(side * 13 + next() * 10 - 5) },
    );
  });

/** Tongues of fire, for a glow. */
export const fire = (sheet: Sheet, x: number, y: number, size: number) =>
  many(6, Math.round(x), (next, i) => {
    // 2.5 is the middle of the indices 0 to 5. The outer tongues get half the size and the two
    // inner ones slightly over all of it, before chance.
    const [h, from] = [
      size * (1.15 - Math.abs(i - 2.5) * 0.26) * (0.8 + next() * 0.3),
      x + (i - 2.5) * size * 0.09,
    ];
    // The sway is multiplied by t, so the foot stays put while the tip moves. The width starts at
    // about 0.64 of its maximum, is fullest a third of the way up and closes at the tip, where the
    // sine's angle reaches 3.14.
    return path(
      ribbon(
        (t) => [from + Math.sin(t * 5 + i) * size * 0.09 * t, y - h * t],
        (t) => size * 0.22 * Math.sin(0.7 + t * 2.44),
      ),
      sheet.linear(['#b8280a', '#e86414', '#ffc050'], { angle: 90 }),
      { opacity: 0.8 },
    );
  });

/** A pool of light, for a glow. */
export const lamp = (
  sheet: Sheet,
  x: number,
  y: number,
  rx: number,
  ry: number,
  colour: string,
  strength = 0.6,
) =>
  path(
    circle(x, y, rx, ry),
    sheet.radial([
      [0, colour, strength],
      [0.4, colour, strength * 0.35],
      [1, colour, 0],
    ]),
  );

/**
 * The flock spreads up to 200 to the right of the point and 110 below it. The seed is x, so its
 * arrangement changes with its place.
 */
export const birds = (x: number, y: number, count: number, colour: string) =>
  many(count, x, (next) =>
    group(path('M-20 -8Q-8 -12 0 0Q8 -14 22 -10Q8 -4 0 7Q-8 -4 -20 -8Z', colour), {
      x: x + next() * 200,
      y: y + next() * 110,
      scale: round(0.6 + next() * 0.6),
      turn: next() * 40 - 20,
    }),
  );
