/** Dice, cards, boards, machines and tools. */
import { shade, tones } from '../colour';
import { innerShadow } from '../light';
import { body, gleam, jewel, METALS, metal, wood } from '../materials';
import { rivet } from '../motifs';
import { points, put, tube } from '../place';
import { circle, corners, polygon, ring, roundRect, softPolygon, star } from '../shapes';
import { group, path, type Sheet } from '../svg';
import { symbol } from '../symbols';
import { C, GOLD, rimmed, spin } from './rim';

/** A die from a corner. */
export function die(sheet: Sheet, { colour = '#e8243f' }: { colour?: string } = {}) {
  const t = tones(colour);
  // A pip is an ellipse around its own origin, because it has to be turned before it is moved into
  // place; its two radii and the turn fit it to the slant of a face.
  const pip = (x: number, y: number, rx: number, ry: number, turn: number) =>
    group(path(circle(0, 0, rx, ry), '#fffdf4'), { x, y, turn });
  // The outline of the whole die, with softened corners. The faces below are drawn slightly
  // larger, with sharp corners, and the clip cuts them to this shape.
  const all = softPolygon(points('128 8, 236 66, 236 186, 128 248, 20 186, 20 66'), 16);
  // Three faces meet at (128, 126), brightest on top and darkest on the right, which is what makes
  // the flat shapes look solid. The light edges run through the same corner, so it has to change
  // in all of these paths at once. The pips show one on top, three on the left, in even steps of
  // 21 across and 42 down, and two on the right.
  return rimmed(
    sheet,
    group(
      path(polygon(points('128 0, 246 62, 128 126, 10 62')), sheet.linear([t.glow, t.light])) +
        path(
          polygon(points('10 62, 128 126, 128 256, 10 192')),
          sheet.linear([colour, shade(colour, -0.04)], { angle: 90 }),
        ) +
        path(
          polygon(points('246 62, 128 126, 128 256, 246 192')),
          sheet.linear([t.dark, t.deep], { angle: 90 }),
        ) +
        path('M20 66L128 126L236 66M128 126V248', 'none', { stroke: t.glow, width: 6, opacity: 0.8 }),
      { clip: sheet.clip(all) },
    ) +
      pip(128, 66, 20, 12, 0) +
      pip(54, 112, 11, 15, -16) +
      pip(96, 196, 11, 15, -16) +
      pip(75, 154, 11, 15, -16) +
      pip(162, 202, 11, 15, 16) +
      pip(204, 116, 11, 15, 16),
    5,
  );
}

/** A playing card with a sign. */
export function card(
  sheet: Sheet,
  {
    colour = '#7a3ff0',
    sign = (s) => symbol(s, 'star5', '#ffd23a'),
  }: { colour?: string; sign?: (sheet: Sheet) => string } = {},
) {
  const t = tones(colour);
  // The coloured field is inset by 14 on each side of the golden card: 168 by 240 becomes 140 by
  // 212. The two bars on the dark panel stand for writing. The sign comes last and lies above that
  // panel.
  return rimmed(
    sheet,
    metal(sheet, roundRect(44, 8, 168, 240, 20), { colour: GOLD, bevel: 8 }) +
      path(roundRect(58, 22, 140, 212, 11), sheet.radial([t.glow, colour, t.deep], { cy: 0.42, r: 0.75 })) +
      path(roundRect(70, 176, 116, 44, 8), t.deep, { opacity: 0.65 }) +
      path('M84 190H172M96 206H160', 'none', { stroke: t.pale, width: 7, opacity: 0.75 }) +
      put(sheet, sign, { x: C, y: 104, size: 112 }),
    5,
  );
}

/** Cards like a hand of them. */
export function hand(sheet: Sheet, { colours }: { colours: string[] }) {
  // A fifth card starts again with the first sign.
  const signs = ['heart', 'clover', 'drop', 'crown'];
  const n = colours.length;
  return colours
    .map((colour, i) => {
      // The place counted from the middle of the hand, so that it is symmetrical for any number:
      // -1, 0, 1 for three cards, -1.5 to 1.5 for four, and 0 for a single one, which stands
      // upright.
      const at = i - (n - 1) / 2;
      // Turn and sideways shift grow evenly with the distance from the middle, but the drop grows
      // with its square, which makes an arch. The outer two of three cards are turned by 18
      // degrees, moved by 42 and lowered by 12. Later cards overlap earlier ones, and no colours
      // give an empty string.
      return spin(
        card(sheet, { colour, sign: (s) => symbol(s, signs[i % 4]) }),
        at * 18,
        0.62,
        C + at * 42,
        126 + at * at * 12,
      );
    })
    .join('');
}

/**
 * A board with blocks on it.
 * @param options ids: from the lower left, three a row
 */
export function board(
  sheet: Sheet,
  {
    colour = '#2f6fe8',
    ids = ['heart', 'star8', 'clover', 'crown', 'drop', 'octagon'],
  }: { colour?: string; ids?: string[] } = {},
) {
  // Three to a row, 48 apart, and upwards from y 178, as y grows downwards: the fifth id, i = 4,
  // goes to (108, 130). Four rows fit, with the last at y 34; a thirteenth id would go to y -14,
  // above the board.
  const cells = ids.map((id, i) =>
    group(symbol(sheet, id), { x: 60 + (i % 3) * 48, y: 178 - Math.floor(i / 3) * 48, scale: 0.17 }),
  );
  return rimmed(
    sheet,
    metal(sheet, roundRect(38, 6, 180, 244, 18), { colour, bevel: 10 }) +
      path(roundRect(54, 22, 148, 212, 8), sheet.linear(['#201648', '#0f0a28'], { angle: 90 }), {
        filter: innerShadow(sheet, { distance: 5, soft: 4 }),
      }) +
      cells.join(''),
    5,
  );
}

/** A slot machine. */
export function machine(sheet: Sheet) {
  // Dark at both ends and white in the middle, the gradient makes the strip look like a curved
  // reel. The name hides the browser's global `window` within this function.
  const window = (x: number, id: string) =>
    path(roundRect(x, 90, 54, 76, 7), sheet.linear(['#b9a8ec', '#ffffff', '#b9a8ec'], { angle: 90 }), {
      filter: innerShadow(sheet, { distance: 3, soft: 3 }),
    }) + group(symbol(sheet, id), { x: x + 5, y: 106, scale: 0.172 });
  // The lever comes first, so that the case covers where it is fixed. The case is centred on x 117
  // rather than 128, which leaves room for the lever, and the star, the slot and the row of lamps
  // keep to that middle. Three windows of 54, starting 60 apart, leave gaps of 6, the same as at
  // both ends of the violet panel.
  return rimmed(
    sheet,
    metal(sheet, 'M218 150H236V70H246V160C246 168 240 172 232 172H218Z', {
      colour: METALS.silver,
      bevel: 5,
    }) +
      jewel(sheet, circle(240, 56, 16), { colour: '#ff2d4e', bevel: 10 }) +
      metal(
        sheet,
        'M12 100C12 66 40 60 72 56C84 4 148 4 160 56C192 60 222 66 222 100V232C222 244 214 250 202 250H32C20 250 12 244 12 232Z',
        { colour: GOLD, bevel: 11 },
      ) +
      body(sheet, roundRect(24, 78, 186, 100, 13), { colour: '#6a2bd0', bevel: 6 }) +
      window(30, 'crown') +
      window(90, 'crown') +
      window(150, 'crown') +
      jewel(sheet, star(116, 44, 5, 24, 11), { colour: '#ff2d4e', bevel: 6 }) +
      path(roundRect(44, 194, 146, 36, 9), '#3a1078', {
        filter: innerShadow(sheet, { distance: 3, soft: 3 }),
      }) +
      [66, 92, 117, 142, 168].map((x) => path(circle(x, 212, 6), '#ffe9a0')).join(''),
    5,
  );
}

/** The claw of a fairground machine. */
export function claw(sheet: Sheet, { holds }: { holds?: (sheet: Sheet) => string } = {}) {
  // The right prong from its joint to its tip. The five widths given to tube further down belong
  // to these five points, so add or remove them in pairs.
  const prong = points('146 72, 204 88, 222 146, 196 196, 166 214');
  const left = prong.map(([x, y]) => [256 - x, y]);
  // Three layers: the bar from above, then what is held, then the claw, whose prongs so close in
  // front of the thing. That is why there are two calls to rimmed, and why the thing gets no line
  // from either. The bar starts at y -30, outside the box, so that it seems to come from further
  // up. The two rivets sit on the prongs' second points, 204 and its mirror image 52.
  return (
    rimmed(
      sheet,
      metal(sheet, roundRect(118, -30, 20, 80, 4), { colour: METALS.silver, bevel: 5, angle: 0 }),
      5,
    ) +
    (holds ? put(sheet, holds, { x: C, y: 168, size: 142 }) : '') +
    rimmed(
      sheet,
      [prong, left]
        .map((l) => metal(sheet, tube(l, [12, 14, 13, 11, 4]), { colour: '#c9d6e6', bevel: 9 }))
        .join('') +
        metal(sheet, 'M80 76C80 36 104 26 128 26S176 36 176 76C160 92 96 92 80 76Z', {
          colour: '#e8243f',
          bevel: 12,
        }) +
        metal(sheet, roundRect(76, 66, 104, 22, 11), { colour: GOLD, bevel: 7 }) +
        points('204 88, 52 88')
          .map(([x, y]) => rivet(sheet, x, y, 9, GOLD))
          .join(''),
      5,
    )
  );
}

/** A cracked globe of night that swallows light. */
export const hole = (sheet: Sheet) =>
  rimmed(
    sheet,
    path(
      circle(C, C, 120),
      sheet.radial([
        [0, '#08021a'],
        [0.42, '#08021a'],
        [0.5, '#fff3c0'],
        [0.58, '#ff9a2e'],
        [0.74, '#c41e8c'],
        [0.92, '#3b0f8f'],
        [1, '#1c0850'],
      ]),
    ) +
      group(
        [0, 72, 144, 216, 288].map((a) =>
          group(path('M60 0C92 6 112 34 110 66C98 38 84 22 58 14Z', '#ffd9ff', { opacity: 0.75 }), {
            turn: a,
          }),
        ),
        { x: C, y: C },
      ) +
      path(circle(C, C, 52), '#05010f') +
      path(circle(C, C, 54), 'none', { stroke: '#fffbe0', width: 5 }),
    4,
  );

/** A blocky heart of old pictures. */
export const pixelHeart = (sheet: Sheet) => {
  // One character for each cell, # for a filled one.
  const rows = ['.##.##.', '#######', '#######', '.#####.', '..###..', '...#...'];
  // An empty array makes flatMap leave a cell out. The cells are 34 apart but 34.5 wide; the small
  // overlap keeps fine gaps from showing between them. Seven columns reach from x 9 to just past
  // 247, so the heart is centred in the box.
  const cells = rows
    .flatMap((row, y) =>
      [...row].flatMap((c, x) => (c === '#' ? [roundRect(9 + x * 34, 24 + y * 34, 34.5, 34.5)] : [])),
    )
    .join('');
  // All cells form one path, so the gradient runs over the whole heart and not over each cell. The
  // white block and the shadow keep to the same grid: 43 is 9 + 34 and 58 is 24 + 34. The shadow
  // covers four cells down the right edge.
  return rimmed(
    sheet,
    path(cells, sheet.linear(['#ff6d7d', '#e01240'], { angle: 80 })) +
      path(roundRect(43, 58, 34, 34), '#ffffff') +
      path('M179 92h68v34h-34v34h-34v34h-34v-34h34v-34h0Z', '#8f0a34', { opacity: 0.4 }),
    5,
  );
};

/** A thing that sinks slowly under a canopy. */
export function parachute(
  sheet: Sheet,
  { holds = (s) => symbol(s, 'square') }: { holds?: (sheet: Sheet) => string } = {},
) {
  const dome =
    'M10 118C10 50 62 8 128 8S246 50 246 118Q226 96 207 118Q180 94 154 118Q128 94 102 118Q76 94 49 118Q30 96 10 118Z';
  // The cords come first, and the canopy covers their upper ends. The pale panels are clipped to
  // the dome, so they can't stand out beyond its scalloped hem. What hangs below is put over the
  // lower ends of the cords, and within the call to rimmed, so thing and canopy are treated as one
  // drawing.
  return rimmed(
    sheet,
    path('M12 116L100 196M50 116L112 190M206 116L144 190M244 116L156 196', 'none', {
      stroke: '#f4e6c8',
      width: 6,
    }) +
      jewel(sheet, dome, { colour: '#ff4d5e', bevel: 20, shine: 0.5 }) +
      group(
        path(
          'M102 118C84 60 104 20 128 8C152 20 172 60 154 118ZM10 118C10 50 62 8 128 8C74 22 44 70 49 118ZM246 118C246 50 194 8 128 8C182 22 212 70 207 118Z',
          '#fff4dc',
          { opacity: 0.92 },
        ),
        { clip: sheet.clip(dome) },
      ) +
      gleam(sheet, dome, { inset: 10, width: 9, strength: 0.5 }) +
      put(sheet, holds, { x: C, y: 206, size: 92 }),
    5,
  );
}

/** A ball with spikes on a chain. */
export function flail(sheet: Sheet) {
  const [cx, cy, r] = [92, 164, 58];
  // With a radius of 1, each corner minus the middle is a direction of length 1. The tip goes 84
  // along it, and the base lies at 48, 16 to either side at a right angle. The base corners are
  // thus about 50.6 from the middle, inside the ball's radius of 58, and 26 of each spike stick
  // out.
  const spikes = corners(cx, cy, 10, 1, -80).map(([x, y]) => {
    const [ux, uy] = [x - cx, y - cy];
    return metal(
      sheet,
      polygon([
        [cx + ux * 84, cy + uy * 84],
        [cx + ux * 48 - uy * 16, cy + uy * 48 + ux * 16],
        [cx + ux * 48 + uy * 16, cy + uy * 48 - ux * 16],
      ]),
      { colour: '#dbe6f2', bevel: 5 },
    );
  });
  // The rings are 15 in radius and 22 to 23 apart, so neighbours overlap and read as a chain from
  // the ball to the handle.
  const links = points('124 98, 136 78, 150 60, 168 48').map(([x, y]) =>
    metal(sheet, ring(x, y, 15, 7), { colour: METALS.silver, bevel: 4 }),
  );
  // The ball must follow the spikes and the chain, because it hides their inner ends. The handle
  // is drawn upright around its own origin, then turned by -12 degrees and moved to where the
  // chain ends.
  return rimmed(
    sheet,
    group(
      wood(sheet, roundRect(-13, -14, 26, 176, 10), { colour: '#a3562a', bevel: 7, grain: 0.2 }) +
        metal(sheet, roundRect(-17, -18, 34, 28, 8) + roundRect(-17, 134, 34, 28, 8), {
          colour: GOLD,
          bevel: 6,
        }),
      { x: 186, y: 46, turn: -12 },
    ) +
      links.join('') +
      spikes.join('') +
      jewel(sheet, circle(cx, cy, r), { colour: '#c3173a', bevel: 26 }) +
      metal(sheet, spinBand(cx, cy, r), { colour: GOLD, bevel: 5 }),
    5,
  );
}

/**
 * A band that sags as if it ran around the front of a ball. In the middle its upper edge is 7
 * below y and its lower edge 25, so it stays 18 high throughout. As a constant it exists only once
 * the module has run past this line, which is early enough for flail as long as nobody calls that
 * while the module loads.
 */
const spinBand = (x: number, y: number, r: number) =>
  `M${x - r} ${y - 8}Q${x} ${y + 22} ${x + r} ${y - 8}V${y + 10}Q${x} ${y + 40} ${x - r} ${y + 10}Z`;

/** A spanner, its jaw up. */
export const wrench = (sheet: Sheet) =>
  rimmed(
    sheet,
    metal(
      sheet,
      'M92 8L92 62L128 82L164 62V8C204 26 216 78 186 112C176 122 166 128 156 132V206C156 250 100 250 100 206V132C90 128 80 122 70 112C40 78 52 26 92 8Z',
      { colour: '#c9d6e6', bevel: 12 },
    ) +
      path(roundRect(116, 144, 24, 66, 12), '#7d90ab', {
        filter: innerShadow(sheet, { distance: 3, soft: 3 }),
      }),
    5,
  );
