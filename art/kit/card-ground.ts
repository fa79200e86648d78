/**
 * What lies behind a card's motif: light in the card's colour, something of its world, and the calm dark below on
 * which the texts stand.
 *
 *   const sheet = createSheet(CARD.width, CARD.height);
 *   sheet.add(ground(sheet, { colour: '#7a3ff0', kind: 'rays' }), motif, foot(sheet, '#7a3ff0'));
 */
import { fade, mix, shade, tones } from './colour';
import { blur } from './light';
import { cloud, crystal, rays, sparkle } from './motifs';
import { points } from './place';
import { circle, cog, polygon, roundRect } from './shapes';
import { group, path, type Sheet, scatter } from './svg';

/**
 * The scenes and the dark foot have 512 and 768 written into their paths and ranges, so a change
 * here alone does not resize them.
 */
export const CARD = { width: 512, height: 768 };

/** The middle of the motif. */
export const FOCUS = { x: 256, y: 254 };

/**
 * Scenes by the name given as `kind`. Each returns markup to lie over the base light, in card
 * units. `next` is one shared sequence, so an added or reordered draw changes the rest of that
 * scene for every seed.
 */
const SCENES: Record<string, (sheet: Sheet, t: ReturnType<typeof tones>, next: () => number) => string> = {
  rays: (sheet, t) => rays(sheet, FOCUS.x, FOCUS.y, 520, t.glow, { count: 16, opacity: 0.55 }),

  // Four crystals are mirrored to the left and right by `side`. From the first to the fourth they
  // go from the light tone towards the base one, and the lean moves from -12 to 15 degrees, with
  // its sign turned on the left.
  crystals: (sheet, t, next) =>
    rays(sheet, FOCUS.x, FOCUS.y, 420, t.glow, { count: 12, opacity: 0.3 }) +
    [-1, 1]
      .flatMap((side) =>
        points('250 260 92, 214 330 76, 236 190 84, 186 210 62').map(([x, height, width], i) =>
          group(
            crystal(
              sheet,
              256 + side * x,
              520,
              width,
              height + next() * 40,
              mix(t.light, t.base, i * 0.3),
              side * (i * 9 - 12),
            ),
            { opacity: 0.7 },
          ),
        ),
      )
      .join(''),

  // The two patches of haze fade to nothing at their rims, so no outline shows. Stars and sparkles
  // come after them and stay crisp.
  stars: (sheet, t, next) =>
    path(
      circle(140, 150, 230, 120),
      sheet.radial([
        [0, t.light, 0.5],
        [1, t.light, 0],
      ]),
    ) +
    path(
      circle(400, 330, 220, 150),
      sheet.radial([
        [0, '#ff5fd0', 0.3],
        [1, '#ff5fd0', 0],
      ]),
    ) +
    Array.from({ length: 70 }, () =>
      path(circle(next() * 512, next() * 520, 0.8 + next() * 2.2), '#ffffff', {
        opacity: 0.35 + next() * 0.6,
      }),
    ).join('') +
    [0, 1, 2, 3, 4]
      .map(() => sparkle(40 + next() * 432, 30 + next() * 420, 10 + next() * 12, '#ffffff', 0.85))
      .join(''),

  gears: (sheet, t, next) =>
    points('70 110 118, 450 90 92, 430 390 130, 70 420 96')
      .map(([x, y, r], i) =>
        path(
          cog(x, y, 12, r, r * 0.16) + circle(x, y, r * 0.58),
          sheet.linear([fade(t.light, 0.5), fade(t.dark, 0.5)]),
          { rule: 'evenodd', opacity: 0.55 + next() * 0.2 + i * 0 },
        ),
      )
      .join(''),

  // Two rows share the same five places. The rear one is larger, shifted by 50 and leans the other
  // way, so its tongues show between those in front.
  flames: (sheet, t, next) => {
    // The foot is at the origin and the shape is 244 high, so size and lean work from the foot at
    // y 540. At a scale of 1.26, the outer front flames rise about 307.
    const tongue = (x: number, size: number, lean: number, colours: string[], opacity: number) =>
      group(
        path(
          'M0 0C-66 0 -102 -44 -94 -98C-88 -134 -62 -146 -58 -184C-36 -170 -28 -154 -26 -134C-10 -162 -6 -206 -24 -244C40 -220 50 -172 48 -138C58 -146 62 -158 60 -172C90 -146 98 -118 96 -90C94 -38 60 0 0 0Z',
          sheet.linear(colours, { angle: 90 }),
        ),
        { x, y: 540, turn: lean, scale: size, opacity },
      );
    // Place, size and lean. The outer flames are the largest and the middle one the smallest,
    // which leaves room for the motif.
    const row = points('10 1.5 -6, 128 1.12 5, 256 0.95 -4, 384 1.12 -5, 502 1.5 6');
    return (
      row.map(([x, size, lean]) => tongue(x + 50, size * 1.12, -lean, [t.light, t.base], 0.5)).join('') +
      row.map(([x, size, lean]) => tongue(x, size * 0.84, lean, ['#ffd23a', t.light], 0.6)).join('') +
      Array.from({ length: 26 }, () =>
        path(circle(next() * 512, next() * 480, 1.5 + next() * 4), '#ffe27a', { opacity: 0.8 }),
      ).join('')
    );
  },

  storm: (_sheet, t, next) =>
    Array.from({ length: 34 }, () => {
      // Streaks start up to 60 above the card and as far right as 580, since each one drifts left
      // by 0.32 of its length on the way down.
      const [x, y, l] = [next() * 620 - 40, next() * 560 - 60, 60 + next() * 150];
      return path(`M${x} ${y}l${-l * 0.32} ${l}`, 'none', {
        stroke: t.pale,
        width: 1.5 + next() * 5,
        opacity: 0.12 + next() * 0.3,
      });
    }).join(''),

  // Largest first, so the smaller circles lie on top. Their opacities add up towards the middle,
  // where five layers of 0.34 cover about 0.87.
  rings: (_sheet, t) =>
    [440, 370, 300, 232, 168]
      .map((r, i) => path(circle(FOCUS.x, FOCUS.y, r), i % 2 ? t.dark : t.light, { opacity: 0.34 }))
      .join(''),

  blocks: (sheet, t, next) =>
    Array.from({ length: 13 }, (_, i) => {
      const size = 46 + next() * 62;
      // Steps of 197 taken modulo 512 give 0, 197, 394, 79 and so on, which spreads the blocks
      // across the width better than pure chance; up to 40 is then added.
      const [x, y] = [((i * 197) % 512) - size / 2 + next() * 40, next() * 470 - 30];
      // Drawn around its own middle so that it turns in place; adding half the size puts it back
      // where the corner was reckoned from.
      return group(
        path(
          roundRect(-size / 2, -size / 2, size, size, size * 0.14),
          sheet.linear([fade(t.glow, 0.42), fade(t.dark, 0.3)]),
        ) +
          path(roundRect(-size / 2, -size / 2, size, size, size * 0.14), 'none', {
            stroke: t.glow,
            width: 2.5,
            opacity: 0.35,
          }),
        { x: x + size / 2, y: y + size / 2, turn: next() * 50 - 25 },
      );
    }).join(''),

  clouds: (sheet, t, next) =>
    rays(sheet, FOCUS.x, FOCUS.y, 480, '#ffffff', { count: 14, opacity: 0.3 }) +
    points('60 130, 440 90, 460 330, 40 380, 250 470')
      .map(([x, y]) => cloud(sheet, x, y, 210 + next() * 90, { colour: t.pale, opacity: 0.42 }))
      .join(''),

  leaves: (sheet, t, next) =>
    rays(sheet, 120, -40, 700, '#f4ffb0', { count: 18, opacity: 0.35 }) +
    Array.from({ length: 26 }, (_, i) => {
      // Leaves alternate between the edges. They root 246 to 286 from the middle, and the turn has
      // the opposite sign to the side, so they point inwards and the centre stays free.
      const side = i % 2 ? 1 : -1;
      return group(path('M0 0C-34 -34 -30 -92 0 -128C30 -92 34 -34 0 0Z', sheet.linear([t.light, t.dark])), {
        x: 256 + side * (286 - next() * 40),
        y: 30 + next() * 480,
        turn: -side * (40 + next() * 90),
        scale: 0.8 + next() * 0.6,
        opacity: 0.6,
      });
    }).join(''),

  // The ridge runs past both edges and down to 600, where the foot's darkness hides its lower
  // line. The flakes come after it.
  snow: (sheet, t, next) =>
    path(
      polygon(points('-20 420, 70 180, 150 350, 250 120, 340 330, 430 150, 540 400, 540 600, -20 600')),
      sheet.linear([fade('#ffffff', 0.55), fade(t.base, 0.2)], { angle: 90 }),
    ) +
    Array.from({ length: 60 }, () =>
      path(circle(next() * 512, next() * 560, 1.5 + next() * 5), '#ffffff', { opacity: 0.3 + next() * 0.6 }),
    ).join(''),

  sea: (sheet, _t, next) =>
    rays(sheet, 190, -60, 640, '#d8ffff', { count: 16, opacity: 0.4 }) +
    Array.from({ length: 24 }, () => {
      const r = 4 + next() * 17;
      const [x, y] = [next() * 512, next() * 500];
      // A faint fill and a clearer rim on the same circle make a bubble.
      return (
        path(circle(x, y, r), '#ffffff', { opacity: 0.12 }) +
        path(circle(x, y, r), 'none', { stroke: '#d8ffff', width: 2, opacity: 0.6 })
      );
    }).join(''),

  // The sun comes first, so the two pyramids cut into it. Nothing here is drawn by chance: the
  // seed has no effect.
  sands: (sheet, t) =>
    path(
      circle(256, 200, 190),
      sheet.radial([
        [0, '#fff6c0'],
        [0.8, '#ffd35a'],
        [1, '#ffb02e'],
      ]),
      { opacity: 0.7 },
    ) +
    path(polygon(points('-30 520, 96 250, 222 520')), sheet.linear([t.light, t.deep], { angle: 20 }), {
      opacity: 0.75,
    }) +
    path(polygon(points('300 520, 432 220, 560 520')), sheet.linear([t.light, t.deep], { angle: 20 }), {
      opacity: 0.75,
    }),

  // The places mirror each other about x 256: 14 with 446 and 92 with 368, for shafts 52 wide.
  // Between 144 and 368 the shafts leave the motif free.
  columns: (sheet, t) =>
    rays(sheet, FOCUS.x, FOCUS.y, 420, t.glow, { count: 12, opacity: 0.35 }) +
    [14, 92, 368, 446]
      .map(
        (x) =>
          path(
            roundRect(x, 70, 52, 520, 4) + roundRect(x - 10, 50, 72, 26, 6),
            sheet.linear([t.light, t.dark, t.deep], { angle: 0 }),
            { opacity: 0.6 },
          ) +
          path(`M${x + 14} 80V560M${x + 27} 80V560M${x + 40} 80V560`, 'none', {
            stroke: t.deep,
            width: 4,
            opacity: 0.4,
          }),
      )
      .join(''),
};

/** @param look dim: how much darker than usual, 0 to 1 */
export function ground(
  sheet: Sheet,
  {
    colour,
    kind = 'rays',
    seed = 5,
    dim = 0,
  }: { colour: string; kind?: string; seed?: number; dim?: number },
) {
  const t = tones(colour);
  // The same seed and kind give the same ground again.
  const next = scatter(seed);
  const all = 'M0 0H512V768H0Z';
  // Defined in card units, so that its centre is exactly FOCUS and its radius 430 whatever shape
  // is filled with it.
  const light = sheet.def(
    'radialGradient',
    `gradientUnits="userSpaceOnUse" cx="${FOCUS.x}" cy="${FOCUS.y}" r="430"`,
    `<stop offset="0" stop-color="${mix(t.light, t.glow, 0.5)}"/><stop offset="0.36" stop-color="${t.base}"/><stop offset="0.72" stop-color="${t.dark}"/><stop offset="1" stop-color="${t.deep}"/>`,
  );
  // The order matters: base light, scene, a glow that pushes the scene back behind the motif, then
  // darkened edges, then the optional dimming over everything. An unknown `kind` falls back to
  // rays, and a `dim` of 0 adds no path.
  return (
    path(all, light) +
    (SCENES[kind] ?? SCENES.rays)(sheet, t, next) +
    path(
      circle(FOCUS.x, FOCUS.y, 236),
      sheet.radial([
        [0, '#ffffff', 0.62],
        [0.45, t.glow, 0.42],
        [1, t.glow, 0],
      ]),
    ) +
    path(
      all,
      sheet.radial(
        [
          [0, '#07020f', 0],
          [0.62, '#07020f', 0],
          [1, '#07020f', 0.72],
        ],
        { cy: 0.36, r: 0.72 },
      ),
    ) +
    (dim ? path(all, '#05020c', { opacity: dim }) : '')
  );
}

/** The calm below, drawn over the motif's foot. */
export function foot(sheet: Sheet, colour: string) {
  // Half the card's deep tone and half near black, so the dark keeps a hint of the colour before
  // it ends in near black at the bottom.
  const dark = mix(shade(tones(colour).deep, -0.08), '#05020c', 0.5);
  // It starts fully clear at y 400, so no edge shows across the motif. Over a height of 368 the
  // stops fall at about 481 with 0.62 and 555 with 0.96, so text needs to stand below roughly 555
  // to have the full calm behind it.
  return path(
    'M0 400H512V768H0Z',
    sheet.linear(
      [
        [0, dark, 0],
        [0.22, dark, 0.62],
        [0.42, dark, 0.96],
        [1, '#05020c', 1],
      ],
      { angle: 90 },
    ),
  );
}

/** Where a thing stands. */
export const standing = (sheet: Sheet, { width = 150, y = 428 } = {}) =>
  path(circle(FOCUS.x, y, width, 17), '#05020c', { opacity: 0.55, filter: blur(sheet, 8) });
