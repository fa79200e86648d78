/**
 * Things that stand in the worlds' landscapes, on islands and frames. Each is drawn around its foot (0, 0), `size` high,
 * unless it says that it hangs or lies around its middle.
 */
import { mix, shade, tones } from '../colour';
import { outline } from '../light';
import { jewel, METALS, metal } from '../materials';
import { circle, cog, polygon, roundRect, softPolygon, star, starCorners } from '../shapes';
import { group, path, round, type Sheet, scatter } from '../svg';

/** A dark line around a whole thing, so that it reads at any size. */
export const inked = (sheet: Sheet, markup: string, width = 5, colour = '#22150f') =>
  group(markup, { filter: outline(sheet, width, colour) });

/**
 * A gradient from a lighter to a darker shade of one colour, which gives most plain parts below
 * their roundness.
 */
const lit = (sheet: Sheet, colour: string, angle = 0) =>
  sheet.linear([shade(colour, 0.07), colour, shade(colour, -0.14)], { angle });

/**
 * Builds the tree from the back to the front: trunk, rings in the bark, fronds, then the nuts at
 * the crown. Seed affects just the length of the fronds, so the same seed gives the same tree;
 * lean moves the crown sideways by that share of the size.
 */
export function palm(
  sheet: Sheet,
  size: number,
  { leaf = '#3f9a4a', bark = '#a8743c', lean = 0.2, seed = 1 } = {},
) {
  const s = size;
  const next = scatter(seed + 12);
  // The point where trunk, fronds and nuts meet. It lies at 0.72 of the size to leave height for
  // the fronds that rise above it.
  const top = [s * lean, -s * 0.72];
  const t = tones(leaf);
  // A frond is two curves between the crown and its end, bent by different amounts, so that a
  // blade lies between them. The control point is raised by 0.09 and the end lowered by 0.16 of
  // the size, which makes it arch and droop. For size 100, lean 0.2, angle -40 and r 40 the crown
  // is (20, -72), the control point about (38, -102) and the end about (51, -75).
  const fronds = [-168, -140, -108, -72, -40, -12, 14, 196].map((angle, i) => {
    const a = (angle * Math.PI) / 180;
    const r = s * (0.4 + next() * 0.08);
    const [ex, ey] = [top[0] + Math.cos(a) * r, top[1] + Math.sin(a) * r * 0.72 + s * 0.16];
    const [mx, my] = [top[0] + Math.cos(a) * r * 0.6, top[1] + Math.sin(a) * r * 0.8 - s * 0.09];
    const w = s * 0.055;
    return path(
      `M${round(top[0])} ${round(top[1])}Q${round(mx)} ${round(my - w)} ${round(ex)} ${round(ey)}Q${round(mx)} ${round(my + w * 1.4)} ${round(top[0])} ${round(top[1])}Z`,
      i % 2 ? t.light : leaf,
      { stroke: t.deep, width: s * 0.012 },
    );
  });
  // The trunk narrows from 2.6 to 1.4 of this width. The rings follow its bend by k * k sideways
  // while they climb evenly, so that they stay on the bark.
  const w = s * 0.045;
  return (
    path(
      `M${-w * 1.3} 0Q${round(s * lean * 0.2)} ${round(-s * 0.4)} ${round(top[0] - w * 0.7)} ${round(top[1])}H${round(top[0] + w * 0.7)}Q${round(s * lean * 0.2 + w * 1.8)} ${round(-s * 0.36)} ${w * 1.3} 0Z`,
      lit(sheet, bark),
      { stroke: shade(bark, -0.3), width: s * 0.012 },
    ) +
    [0.2, 0.35, 0.5, 0.65, 0.8]
      .map((k) =>
        path(`M${round(s * lean * k * k - w)} ${round(-s * 0.72 * k)}q${w} ${w * 0.7} ${w * 2} 0`, 'none', {
          stroke: shade(bark, -0.2),
          width: s * 0.012,
          opacity: 0.7,
        }),
      )
      .join('') +
    fronds.join('') +
    [-1, 0.6]
      .map((k) =>
        path(circle(top[0] + k * w, top[1] + w * 0.9, w * 0.9), '#7a4a24', {
          stroke: '#3a200e',
          width: s * 0.01,
        }),
      )
      .join('')
  );
}

/**
 * Trunk and arms are strokes along one path rather than outlines, so the size of the plant sets
 * the thickness through the stroke widths.
 */
export function cactus(_sheet: Sheet, size: number, { colour = '#3f9a52', flower = '#ff5f9e' } = {}) {
  const s = size;
  const t = tones(colour);
  // Three lines in one path: the trunk, a left arm that joins it at 0.28 of the size and a right
  // arm that joins higher, at 0.4.
  const arms = `M0 0V${-s * 0.8}M${-s * 0.3} ${-s * 0.62}V${-s * 0.42}Q${-s * 0.3} ${-s * 0.28} 0 ${-s * 0.28}M${s * 0.3} ${-s * 0.74}V${-s * 0.54}Q${s * 0.3} ${-s * 0.4} 0 ${-s * 0.4}`;
  // Three petals that share their lower end at (x, y) and are fanned out by 50 degrees to either
  // side.
  const bloom = (x: number, y: number, r: number) =>
    [-50, 0, 50]
      .map((turn) =>
        group(
          path(circle(0, -r * 0.7, r * 0.42, r * 0.7), flower, {
            stroke: shade(flower, -0.25),
            width: r * 0.1,
          }),
          { x, y, turn },
        ),
      )
      .join('');
  // The same path is laid over itself with ever thinner strokes: the dark one of 0.21 leaves an
  // edge of 0.02 around the one of 0.17. The light streak is moved to the left and the shadow to
  // the right by writing a transform into the finished markup, which needs that markup to contain
  // a path tag.
  return (
    path(arms, 'none', { stroke: t.deep, width: s * 0.21 }) +
    path(arms, 'none', { stroke: colour, width: s * 0.17 }) +
    path(arms, 'none', { stroke: t.light, width: s * 0.05 }).replace(
      '<path',
      `<path transform="translate(${-s * 0.035} 0)"`,
    ) +
    path(arms, 'none', { stroke: t.dark, width: s * 0.02, opacity: 0.8 }).replace(
      '<path',
      `<path transform="translate(${s * 0.035} 0)"`,
    ) +
    bloom(0, -s * 0.87, s * 0.1) +
    bloom(s * 0.3, -s * 0.82, s * 0.07)
  );
}

/** A wheel with teeth and spokes, around its middle. */
export function wheel(
  sheet: Sheet,
  r: number,
  { teeth = 12, colour = METALS.brass, hub = METALS.copper, turn = 0 } = {},
) {
  // The circle inside the cog becomes a hole through the even-odd rule further down, so the spokes
  // can be seen through the rim.
  const d = `${cog(0, 0, teeth, r * 0.82, r * 0.18)}${circle(0, 0, r * 0.56)}`;
  // A bar runs through the middle from side to side, so three of them make six spokes. They reach
  // to 0.6 of r and the hole ends at 0.56, which hides their ends under the rim drawn after them.
  const spokes = [0, 60, 120].map((angle) =>
    group(
      path(roundRect(-r * 0.08, -r * 0.6, r * 0.16, r * 1.2, 2), lit(sheet, shade(colour, -0.05)), {
        stroke: shade(colour, -0.35),
        width: r * 0.025,
      }),
      { turn: angle },
    ),
  );
  // The hub covers the crossing of the spokes, so it has to come after them. The turn applies to
  // the whole group, its shading included.
  return group(
    [
      ...spokes,
      metal(sheet, d, { colour, bevel: r * 0.12, rule: 'evenodd', height: 0.9 }),
      metal(sheet, circle(0, 0, r * 0.26), { colour: hub, bevel: r * 0.1 }),
      path(circle(0, 0, r * 0.09), '#2a1a10'),
    ],
    { turn },
  );
}

/** A dial with a needle, around its middle. */
export function gauge(sheet: Sheet, r: number, { rim = METALS.brass, needle = 40 } = {}) {
  // Nine marks from -120 to 120 degrees in steps of 30, with 0 straight up. The last two, at 90
  // and 120, are red.
  const marks = Array.from({ length: 9 }, (_, i) =>
    group(
      path(`M0 ${-r * 0.72}V${-r * 0.56}`, 'none', {
        stroke: i > 6 ? '#c8321f' : '#4a3620',
        width: r * 0.07,
      }),
      { turn: -120 + i * 30 },
    ),
  );
  // The needle uses the same degrees as the marks and isn't limited to their range; the default of
  // 40 stands between the marks at 30 and 60. The cap over its pivot and the gleam on the glass
  // come last.
  return (
    metal(sheet, circle(0, 0, r), { colour: rim, bevel: r * 0.2 }) +
    path(circle(0, 0, r * 0.8), sheet.radial(['#fff8e0', '#f0dcae', '#c9a870'], { fx: 0.35, fy: 0.3 }), {
      stroke: '#4a3015',
      width: r * 0.06,
    }) +
    marks.join('') +
    group(
      path(
        polygon([
          [-r * 0.06, r * 0.14],
          [0, -r * 0.64],
          [r * 0.06, r * 0.14],
        ]),
        '#b8281c',
      ),
      { turn: needle },
    ) +
    path(circle(0, 0, r * 0.11), '#4a3015') +
    path(circle(-r * 0.3, -r * 0.34, r * 0.24, r * 0.14), '#ffffff', { opacity: 0.55 })
  );
}

/** A fluted column; broken: its upper part is gone. */
export function column(sheet: Sheet, size: number, { colour = '#cbbd9a', broken = false, width = 0.2 } = {}) {
  const s = size;
  const w = s * width;
  // Size stays the height of the whole column: a broken one of size 100 reaches up to 62, with a
  // base as large as that of its unbroken neighbour.
  const h = broken ? s * 0.62 : s;
  // The line never gets thinner than 1.5, so that small columns keep an outline.
  const edge = { stroke: shade(colour, -0.38), width: Math.max(1.5, s * 0.014) };
  // The broken shaft ends in a jagged line between 0.8 and 1 of h. The whole one stops at 0.88 of
  // the size, where the two blocks of the capital begin.
  const shaft = broken
    ? polygon([
        [-w * 0.42, -s * 0.08],
        [-w * 0.38, -h * 0.9],
        [-w * 0.16, -h],
        [0, -h * 0.88],
        [w * 0.2, -h * 0.97],
        [w * 0.38, -h * 0.8],
        [w * 0.42, -s * 0.08],
      ])
    : polygon([
        [-w * 0.42, -s * 0.08],
        [-w * 0.36, -s * 0.88],
        [w * 0.36, -s * 0.88],
        [w * 0.42, -s * 0.08],
      ]);
  // The grooves end at 0.82 of h when the column is broken, which is below the jagged edge at all
  // four places, so none of them runs out into the air.
  const flutes = [-0.24, -0.08, 0.08, 0.24].map((k) =>
    path(`M${k * w} ${-s * 0.1}V${-(broken ? h * 0.82 : s * 0.86)}`, 'none', {
      stroke: shade(colour, -0.2),
      width: w * 0.06,
      opacity: 0.7,
    }),
  );
  // Here y is the upper edge. The base therefore starts at -0.09 of the size and ends at the foot
  // line, 0.
  const block = (y: number, width2: number, height: number) =>
    path(roundRect(-width2 / 2, y, width2, height, height * 0.25), lit(sheet, colour), edge);
  return (
    path(
      shaft,
      sheet.linear(
        [
          [0, shade(colour, 0.02)],
          [0.25, shade(colour, 0.08)],
          [0.6, colour],
          [1, shade(colour, -0.2)],
        ],
        { angle: 0 },
      ),
      edge,
    ) +
    flutes.join('') +
    block(-s * 0.09, w * 1.16, s * 0.09) +
    (broken ? '' : block(-s * 0.94, w * 0.96, s * 0.06) + block(-s, w * 1.2, s * 0.07))
  );
}

/** A round tower with a pointed roof. */
export function tower(
  sheet: Sheet,
  size: number,
  { wall = '#a9dcf4', roof = '#3f7fd8', width = 0.28, window = '#fff0b0', flag = '' } = {},
) {
  const s = size;
  // Half the width at the foot; the measures across below count from the middle line.
  const w = (s * width) / 2;
  const edge = { stroke: shade(wall, -0.42), width: Math.max(1.5, s * 0.012) };
  // Battlements for a tower without a roof. The ledge is drawn later and covers their lower ends.
  const notches = Array.from({ length: 4 }, (_, i) =>
    path(roundRect(-w * 1.2 + i * w * 0.64, -s * 0.72, w * 0.42, s * 0.05, 2), lit(sheet, wall), edge),
  );
  // An empty roof colour chooses the battlements, an empty flag colour leaves the flag out. The
  // pole rises to 1.12 of the size, so a tower with a flag needs room above its stated height.
  return (
    path(
      polygon([
        [-w, 0],
        [-w * 0.88, -s * 0.64],
        [w * 0.88, -s * 0.64],
        [w, 0],
      ]),
      sheet.linear(
        [
          [0, shade(wall, 0.04)],
          [0.3, mix(wall, '#ffffff', 0.45)],
          [0.65, wall],
          [1, shade(wall, -0.2)],
        ],
        { angle: 0 },
      ),
      edge,
    ) +
    (roof
      ? path(
          polygon([
            [-w * 1.3, -s * 0.66],
            [0, -s],
            [w * 1.3, -s * 0.66],
          ]),
          sheet.linear([shade(roof, 0.12), roof, shade(roof, -0.18)], { angle: 0 }),
          edge,
        )
      : notches.join('')) +
    path(roundRect(-w * 1.16, -s * 0.68, w * 2.32, s * 0.06, 3), lit(sheet, wall), edge) +
    path(
      `M${-w * 0.26} ${-s * 0.36}v${-s * 0.09}a${w * 0.26} ${w * 0.26} 0 0 1 ${w * 0.52} 0v${s * 0.09}Z`,
      window,
      edge,
    ) +
    (flag
      ? path(`M0 ${-s}V${-s * 1.12}`, 'none', { stroke: '#4a3a30', width: s * 0.014 }) +
        path(`M0 ${-s * 1.12}L${w * 1.3} ${-s * 1.08}L0 ${-s * 1.04}Z`, flag, edge)
      : '')
  );
}

/**
 * Drawn around its middle. The three dots are set on the upward arm and repeated in steps of 72
 * degrees, which puts a row on each of the five arms.
 */
export function starfish(sheet: Sheet, r: number, colour = '#ff8a4a', turn = 0) {
  const t = tones(colour);
  return group(
    path(
      softPolygon(starCorners(0, 0, 5, r, r * 0.42), r * 0.22),
      sheet.radial([t.glow, colour, t.dark], { fx: 0.4, fy: 0.36, r: 0.6 }),
      { stroke: t.deep, width: r * 0.07 },
    ) +
      Array.from({ length: 5 }, (_, i) =>
        group([0.26, 0.46, 0.64].map((k) => path(circle(0, -k * r, r * 0.055), t.pale)).join(''), {
          turn: i * 72,
        }),
      ).join(''),
    { turn },
  );
}

/** A scallop shell, around its middle. */
export function shell(sheet: Sheet, r: number, colour = '#ff9ab0', { pearl = true } = {}) {
  const t = tones(colour);
  const n = 7;
  // The middles of the seven lobes lie on a flattened arc from -160 to -20 degrees, whose centre
  // is 0.35 of r below the shell's own middle.
  const rim = Array.from({ length: n }, (_, i) => {
    const a = ((-160 + (i / (n - 1)) * 140) * Math.PI) / 180;
    return [Math.cos(a) * r, Math.sin(a) * r * 0.95 + r * 0.35];
  });
  // A lobe is a wedge from the hinge at (0, 0.72 r) with a bulging end. (nx, ny) stands at right
  // angles to the line from the middle and gives the wedge its width; the control point is pushed
  // out by 1.13 from the arc's centre. The lobe at the top has x 0 and y -0.6 r, so it is 0.192 r
  // wide.
  const lobes = rim.map(([x, y]) => {
    const nx = -y * 0.16;
    const ny = x * 0.16;
    return path(
      `M0 ${r * 0.72}L${round(x - nx)} ${round(y - ny)}Q${round(x * 1.13)} ${round((y - r * 0.35) * 1.13 + r * 0.35)} ${round(x + nx)} ${round(y + ny)}Z`,
      sheet.linear([t.pale, t.light, colour, t.dark], { angle: 80 }),
      { stroke: t.deep, width: r * 0.045 },
    );
  });
  // The hinge is drawn over the lobes because it hides the point where they all meet; the pearl
  // lies in front of both.
  return (
    lobes.join('') +
    path(
      `M${-r * 0.36} ${r * 0.6}L${-r * 0.5} ${r * 0.86}H${r * 0.5}L${r * 0.36} ${r * 0.6}Q0 ${r * 0.8} ${-r * 0.36} ${r * 0.6}Z`,
      lit(sheet, colour),
      { stroke: t.deep, width: r * 0.045 },
    ) +
    (pearl
      ? path(
          circle(0, r * 0.42, r * 0.25),
          sheet.radial(['#ffffff', '#fff2f8', '#c9b4d8'], { fx: 0.34, fy: 0.3 }),
          { stroke: t.deep, width: r * 0.04 },
        )
      : '')
  );
}

/** A planet with a ring, around its middle. */
export function planet(
  sheet: Sheet,
  r: number,
  { colour = '#8a6cff', ringColour = '#ffd27a', turn = -18 } = {},
) {
  const t = tones(colour);
  // Half of the ring, from its left end to its right one. Sweep 1 takes the way over the top, 0
  // the way below.
  const half = (sweep: number) => `M${-r * 1.55} 0A${r * 1.55} ${r * 0.42} 0 0 ${sweep} ${r * 1.55} 0`;
  const band = (sweep: number) =>
    path(half(sweep), 'none', { stroke: shade(ringColour, -0.3), width: r * 0.26 }) +
    path(half(sweep), 'none', { stroke: ringColour, width: r * 0.18 }) +
    path(half(sweep), 'none', { stroke: tones(ringColour).pale, width: r * 0.05, opacity: 0.8 });
  const globe = circle(0, 0, r);
  // The stripes are as wide as the globe at its middle, so they stick out above and below it and
  // need the clip. They get thicker downwards: 0.16, 0.21 and 0.26 of r.
  const belts = [-0.45, -0.05, 0.4].map((k, i) =>
    path(
      `M${-r} ${k * r}q${r} ${r * 0.22} ${r * 2} 0v${r * (0.16 + i * 0.05)}q${-r} ${r * 0.22} ${-r * 2} 0Z`,
      i % 2 ? t.light : t.dark,
      { opacity: 0.5 },
    ),
  );
  // The upper half of the ring is drawn before the globe and the lower half after it; that order
  // alone makes the ring pass around the planet.
  return group(
    band(1) +
      path(
        globe,
        sheet.radial(
          [
            [0, t.glow],
            [0.4, colour],
            [1, t.deep],
          ],
          { cx: 0.36, cy: 0.32, r: 0.75 },
        ),
      ) +
      group(belts, { clip: sheet.clip(globe) }) +
      path(globe, 'none', { stroke: t.deep, width: r * 0.05 }) +
      band(0),
    { turn },
  );
}

/** A snow crystal, around its middle. */
export function snowflake(sheet: Sheet, r: number, { colour = '#e8fbff', heart = '#54c8ff' } = {}) {
  // One arm pointing up, with a pair of longer twigs at 0.52 of r and a shorter pair at 0.76.
  const arm = `M0 0V${-r}M0 ${-r * 0.52}L${-r * 0.27} ${-r * 0.76}M0 ${-r * 0.52}L${r * 0.27} ${-r * 0.76}M0 ${-r * 0.76}L${-r * 0.15} ${-r * 0.92}M0 ${-r * 0.76}L${r * 0.15} ${-r * 0.92}`;
  const arms = (stroke: string, width: number) =>
    [0, 60, 120, 180, 240, 300].map((turn) => group(path(arm, 'none', { stroke, width }), { turn })).join('');
  // The wide dark arms lie under the narrower light ones and show as an edge of 0.045 r on either
  // side. The dark star does the same for the stone in the middle.
  return (
    arms('#1d5f9a', r * 0.21) +
    arms(sheet.linear([colour, '#9fe4ff']), r * 0.12).replaceAll(
      /stroke="url\([^)]*\)"/g,
      `stroke="${colour}"`,
    ) +
    path(star(0, 0, 6, r * 0.42, r * 0.24), '#1d5f9a') +
    jewel(sheet, polygon(starCorners(0, 0, 6, r * 0.34, r * 0.2)), { colour: heart, bevel: r * 0.12 })
  );
}

/** Two blades crossed, around their middle. */
export function swords(
  sheet: Sheet,
  r: number,
  { blade = '#cfd9e6', grip = '#8a2432', guard = METALS.gold } = {},
) {
  // One upright sword, whose markup is used twice. The blade's colour jumps between 0.5 and 0.51,
  // which draws a sharp ridge down its middle.
  const one =
    path(
      polygon([
        [0, -r],
        [r * 0.1, -r * 0.84],
        [r * 0.1, r * 0.42],
        [-r * 0.1, r * 0.42],
        [-r * 0.1, -r * 0.84],
      ]),
      sheet.linear(
        [
          [0, '#ffffff'],
          [0.5, blade],
          [0.51, shade(blade, -0.2)],
          [1, shade(blade, -0.08)],
        ],
        { angle: 0 },
      ),
      { stroke: '#27303e', width: r * 0.035 },
    ) +
    path(roundRect(-r * 0.07, r * 0.44, r * 0.14, r * 0.34, 4), grip, {
      stroke: '#27303e',
      width: r * 0.03,
    }) +
    metal(sheet, roundRect(-r * 0.3, r * 0.38, r * 0.6, r * 0.13, r * 0.06), {
      colour: guard,
      bevel: r * 0.05,
    }) +
    metal(sheet, circle(0, r * 0.84, r * 0.1), { colour: guard, bevel: r * 0.05 });
  // The swords turn around (0, 0), which lies within the blade, so they cross there. The second
  // one lies on top.
  return group(one, { turn: 42 }) + group(one, { turn: -42 });
}

/** A banner that hangs from its upper edge, with a swallow's tail. */
export function banner(sheet: Sheet, w: number, h: number, colour: string, sign = '') {
  const t = tones(colour);
  // The cut in the tail is 0.32 of w deep, and the gold line's own point lies at h - 0.46 w, so h
  // should be well above half of w. The sign is drawn around its own middle line and scaled with
  // the cloth: w 130 halves it.
  return (
    path(
      `M${-w / 2} 0H${w / 2}V${h}L0 ${h - w * 0.32}L${-w / 2} ${h}Z`,
      sheet.linear(
        [
          [0, t.light],
          [0.3, colour],
          [0.55, t.dark],
          [0.75, colour],
          [1, t.dark],
        ],
        { angle: 0 },
      ),
      { stroke: t.deep, width: w * 0.05 },
    ) +
    path(`M${-w * 0.4} 0V${h - w * 0.16}L0 ${h - w * 0.46}L${w * 0.4} ${h - w * 0.16}V0`, 'none', {
      stroke: '#ffd36b',
      width: w * 0.04,
      opacity: 0.9,
    }) +
    group(sign, { y: h * 0.4, scale: w / 260 })
  );
}

/** Things on a string that hangs down: beads, shells, charms. */
export function beads(x: number, y: number, length: number, colours: string[], r = 7, seed = 1) {
  const next = scatter(seed + 3);
  // The beads sit 2.3 r apart, and just as many are made as fit whole steps: length 100 with r 7
  // gives 6, with the last middle at about 90. A length below one step leaves a bare string.
  const count = Math.floor(length / (r * 2.3));
  return (
    path(`M${x} ${y}V${y + length}`, 'none', { stroke: '#3a2818', width: 2.5 }) +
    Array.from({ length: count }, (_, i) => {
      // The fourth of every four beads is larger and draws no random number; the others vary a
      // little in size.
      const size = r * (i % 4 === 3 ? 1.35 : 0.8 + next() * 0.2);
      // The colours repeat in order. An empty list would give undefined here, so at least one is
      // needed as soon as a bead fits.
      const colour = colours[i % colours.length];
      const cy = y + (i + 0.6) * r * 2.3;
      return (
        path(circle(x, cy, size), colour, { stroke: shade(colour, -0.35), width: 2 }) +
        path(circle(x - size * 0.3, cy - size * 0.3, size * 0.26), '#ffffff', { opacity: 0.8 })
      );
    }).join('')
  );
}

/** A hoop of metal around a pillar, between x and x + w. */
export function clasp(sheet: Sheet, x: number, y: number, w: number, h: number, colour = METALS.brass) {
  const t = tones(colour);
  // The uneven stops from left to right, with the gleam at 0.2, make the flat band look bent
  // around the pillar. The two lines stop 3 before the ends to stay inside the outline.
  return (
    path(
      roundRect(x, y, w, h, h * 0.3),
      sheet.linear(
        [
          [0, t.dark],
          [0.2, t.glow],
          [0.4, t.light],
          [0.65, colour],
          [1, t.deep],
        ],
        { angle: 0 },
      ),
      { stroke: t.deep, width: 3 },
    ) +
    path(`M${x + 3} ${y + h * 0.2}H${x + w - 3}`, 'none', { stroke: t.pale, width: 2, opacity: 0.5 }) +
    path(`M${x + 3} ${y + h * 0.82}H${x + w - 3}`, 'none', { stroke: t.deep, width: 2, opacity: 0.6 })
  );
}

/** A flat plate for a corner, with a stone in it. */
export function cornerPlate(
  sheet: Sheet,
  { colour = METALS.gold, gem = '#e31b3d', size = 78, cut = 0.42 } = {},
) {
  const s = size;
  // The shape is for an upper left corner and is symmetrical about the diagonal; other corners
  // need it mirrored or turned. It starts at -6, so it reaches a little beyond the corner it
  // covers.
  const d = softPolygon(
    [
      [-6, -6],
      [s, -6],
      [s * 0.86, s * cut],
      [s * cut, s * 0.86],
      [-6, s],
    ],
    9,
  );
  // The dark copy with its stroke shows as an edge around the metal. The dark circle of 0.21 of
  // the size is the setting, which leaves a rim of 0.04 around the stone.
  return (
    path(d, shade(colour, -0.45), { stroke: shade(colour, -0.45), width: 6 }) +
    metal(sheet, d, { colour, bevel: 7 }) +
    path(circle(s * 0.3, s * 0.3, s * 0.21), shade(colour, -0.45)) +
    jewel(sheet, circle(s * 0.3, s * 0.3, s * 0.17), { colour: gem, bevel: s * 0.1 })
  );
}

/** A ring of light, as around magic things. */
export const aura = (sheet: Sheet, r: number, colour: string, strength = 0.6) =>
  path(
    circle(0, 0, r),
    sheet.radial([
      [0, colour, strength],
      [0.5, colour, strength * 0.4],
      [1, colour, 0],
    ]),
  );
