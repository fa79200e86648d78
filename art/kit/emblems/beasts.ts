/** Animals, and a mushroom that is one of them. */
import { mix, shade, tones } from '../colour';
import { glow } from '../light';
import { bone, jewel, metal } from '../materials';
import { flip, points, put, sym } from '../place';
import { circle, polygon, ring, smooth } from '../shapes';
import { path, type Sheet } from '../svg';
import { C, EDGE, GOLD, rimmed } from './rim';

/** An owl that misses nothing. */
export function owl(sheet: Sheet) {
  const brown = '#8a4a2a';
  // Rim, iris, pupil and glint, from large to small, each covering the middle of the one before.
  // With a radius of 44, the eyes at 84 and 172 touch at x 128, where the beak then covers the
  // seam.
  const eyeOf = (x: number) =>
    metal(sheet, circle(x, 100, 44), { colour: GOLD, bevel: 8 }) +
    path(circle(x, 100, 33), sheet.radial(['#fffbd0', '#ffe45a', '#ff9a12'])) +
    path(circle(x, 100, 19), '#140824') +
    path(circle(x - 8, 91, 7), '#ffffff');
  // Rows of three, two and one feathers, narrowing downwards. Each is a shallow bow 24 wide, whose
  // lowest point is 4 below the given y.
  const breast = points('128 176, 100 176, 156 176, 114 200, 142 200, 128 222').map(([x, y]) =>
    path(`M${x - 12} ${y - 8}Q${x} ${y + 16} ${x + 12} ${y - 8}`, 'none', { stroke: '#a8622c', width: 6 }),
  );
  // The outlines start and end on x 128 and give one half, to which sym adds the other. Both
  // folded wings go into a single path, so they are shaded as one piece. They come after the
  // breast to overlap its sides, and before the eyes.
  return rimmed(
    sheet,
    jewel(
      sheet,
      smooth(sym(points('128 42, 168 30, 214 6, 214 68, 222 130, 206 214, 164 248, 128 250')), 0.85),
      { colour: brown, bevel: 26, shine: 0.4 },
    ) +
      path(
        smooth(sym(points('128 136, 170 148, 174 200, 150 236, 128 240'))),
        sheet.linear(['#ffe9bf', '#e0ab68'], { angle: 80 }),
      ) +
      breast.join('') +
      jewel(
        sheet,
        smooth(points('216 112, 238 156, 218 218, 188 232, 192 170')) +
          smooth(flip(points('216 112, 238 156, 218 218, 188 232, 192 170'))),
        { colour: shade(brown, -0.06), bevel: 14, shine: 0.4 },
      ) +
      eyeOf(84) +
      eyeOf(172) +
      jewel(sheet, 'M110 112H146L128 152Z', { colour: '#ff9a1f', bevel: 9 }),
    5,
  );
}

/** A bull's head from the front. */
export function bull(
  sheet: Sheet,
  { colour = '#a3402a', eyes = '#ffd23a' }: { colour?: string; eyes?: string } = {},
) {
  // Horn and ear are given for the right side only; flip makes the left ones.
  const horn = points('164 74, 206 70, 222 34, 214 6, 248 34, 250 82, 220 112, 176 112');
  const ear = points('176 100, 222 112, 234 138, 198 140, 172 124');
  // Side 1 keeps the points and -1 mirrors them at x 128: 146 becomes 110. The order of the points
  // stays the same, and so does the shape.
  const eyeAt = (side: number) =>
    path(
      polygon(points('146 118, 184 100, 180 126, 156 132').map(([x, y]) => [side > 0 ? x : 256 - x, y])),
      eyes,
      { filter: glow(sheet, '#ff6a1f', 4) },
    );
  const dark = tones(colour).deep;
  // Ears and horns come before the head, which hides their roots. The muzzle covers the lower
  // head, and nostrils, eyes and the ring go on top. The ring hangs over the muzzle's lower edge,
  // down to y 251, just inside the box.
  return rimmed(
    sheet,
    [ear, flip(ear)]
      .map((p) => jewel(sheet, smooth(p), { colour: shade(colour, -0.05), bevel: 10, shine: 0.3 }))
      .join('') +
      [horn, flip(horn)]
        .map((p) => bone(sheet, smooth(p, 0.9), { colour: '#fff0cf', bevel: 12, grain: 0 }))
        .join('') +
      jewel(sheet, smooth(sym(points('128 56, 172 66, 190 104, 176 154, 166 196, 128 214')), 0.9), {
        colour,
        bevel: 24,
        shine: 0.4,
      }) +
      path(smooth(sym(points('128 48, 150 54, 152 84, 128 108'))), dark) +
      jewel(sheet, smooth(sym(points('128 168, 166 170, 184 200, 164 236, 128 244'))), {
        colour: mix(colour, '#ffd9c0', 0.5),
        bevel: 16,
        shine: 0.4,
      }) +
      path(circle(106, 200, 10, 13) + circle(150, 200, 10, 13), dark) +
      eyeAt(1) +
      eyeAt(-1) +
      metal(sheet, ring(C, 226, 25, 16), { colour: GOLD, bevel: 5 }),
    5,
  );
}

/** A snail that carries whatever it is given. */
export const snail = (sheet: Sheet, { shell }: { shell: (sheet: Sheet) => string }) => {
  const skin = '#7fc93a';
  // The body gets its dark line first, and the shell is put on it afterwards, outside that call.
  // So the shell covers the back, and has to bring its own line if it needs one. The eyeballs sit
  // on the ends of the two stalks, with pupils shifted left and down, the way the snail is
  // heading.
  return (
    rimmed(
      sheet,
      path('M44 150C36 118 24 102 18 90M66 148C68 116 70 104 66 84', 'none', { stroke: skin, width: 13 }) +
        points('17 82, 66 76')
          .map(([x, y]) => path(circle(x, y, 15), '#ffffff') + path(circle(x - 4, y + 2, 7), EDGE))
          .join('') +
        jewel(
          sheet,
          'M22 168C22 136 84 128 92 168C96 196 112 206 140 206H216C236 206 250 222 250 240C190 250 100 252 72 246C40 240 22 204 22 168Z',
          { colour: skin, bevel: 18, shine: 0.6 },
        ) +
        path('M34 190C44 200 58 200 66 192', 'none', { stroke: '#2c5a12', width: 6 }),
      5,
    ) + put(sheet, shell, { x: 160, y: 116, size: 188 })
  );
};

/** A round cap on a stalk, with eyes that turn. */
export const mushroom = (sheet: Sheet) => {
  const cap = 'M14 132C14 60 66 14 128 14S242 60 242 132C242 156 188 164 128 164S14 156 14 132Z';
  // A spiral of 40 points, each 0.42 radians further and a fortieth of r further out, makes about
  // 2.6 turns. With r 27 it ends 26.3 from the middle, well inside the pale disc of 34. Way is 1
  // or -1 and sets the direction, so the two eyes turn against each other. The local `points`
  // hides the imported function in here.
  const whirl = (x: number, y: number, r: number, way: number) => {
    const points = Array.from({ length: 40 }, (_, i) => {
      const a = way * i * 0.42;
      const k = (r * i) / 40;
      return `${(x + k * Math.cos(a)).toFixed(1)} ${(y + k * Math.sin(a)).toFixed(1)}`;
    });
    return (
      path(circle(x, y, r + 7), '#fffdf2') +
      path(`M${points.join('L')}`, 'none', { stroke: '#5a12b8', width: 6 })
    );
  };
  // The stalk starts at y 140, above the cap's lower edge, and the cap drawn over it hides the
  // join. The third number of each spot is its radius; the height is 0.85 of that, which flattens
  // the spots a little.
  return rimmed(
    sheet,
    bone(sheet, 'M92 140H164C160 182 172 214 184 238C160 252 96 252 72 238C84 214 96 182 92 140Z', {
      colour: '#ffedc9',
      bevel: 13,
      grain: 0,
    }) +
      jewel(sheet, cap, { colour: '#e822a4', bevel: 26 }) +
      points('128 46 17, 30 122 13, 226 122 13')
        .map(([x, y, r]) => path(circle(x, y, r, r * 0.85), '#ffe45a'))
        .join('') +
      whirl(82, 98, 27, 1) +
      whirl(174, 98, 27, -1) +
      path('M104 192C116 204 140 204 152 192', 'none', { stroke: '#7a3a1c', width: 8 }),
    5,
  );
};
