/** Parasites: fat little leeches that sit on a block and drink its points. */
import { mix, shade, tones } from '../kit/colour';
import { dropShadow, glow, outline } from '../kit/light';
import { jewel, slime } from '../kit/materials';
import { circle, smooth } from '../kit/shapes';
import { createSheet, group, path, type Sheet } from '../kit/svg';

const SIZE = 256;
const MIDDLE = 128;

/** A leg from the body to its claw, mirrored for the other side. */
const LEGS = [
  [
    [78, 116],
    [40, 84],
    [22, 112],
    [14, 146],
  ],
  [
    [70, 142],
    [32, 128],
    [16, 160],
    [20, 196],
  ],
  [
    [80, 168],
    [50, 176],
    [40, 204],
    [52, 230],
  ],
];

function legs(colour: string) {
  // The first point starts the curve, the next two only pull at it and the claw ends it. The first
  // leg becomes M78 116C40 84 22 112 14 146, so it bends towards the knee without touching it. A
  // thin light stroke over the thick dark one makes it look round.
  const half = LEGS.map(([from, knee, shin, claw]) => {
    const d = `M${from.join(' ')}C${[...knee, ...shin, ...claw].join(' ')}`;
    return (
      path(d, 'none', { stroke: shade(colour, -0.24), width: 17, cap: 'round' }) +
      path(d, 'none', { stroke: mix(colour, '#ffffff', 0.18), width: 6, cap: 'round', opacity: 0.75 })
    );
  }).join('');
  // Mirrors the left legs about the middle of the picture: a claw at x 14 appears again at 256 -
  // 14 = 242.
  return half + group(half, { x: SIZE, scale: [-1, 1] });
}

function eye(sheet: Sheet, x: number, y: number, r: number, colour: string, isDrinking: boolean) {
  // The share of the eye's height the lid covers before its curved edge. For a radius of 21 that
  // is 42 * 0.42, about 17.6 pixels, while drinking and about 6.7 otherwise. The lid is painted
  // last so that it hides the pupil as well.
  const lid = isDrinking ? 0.42 : 0.16;
  return (
    path(circle(x, y, r), sheet.radial(['#ffffff', '#fdf4d8', '#b99a86'], { cx: 0.42, cy: 0.38, r: 0.7 })) +
    path(circle(x, y + r * 0.16, r * 0.55), colour) +
    path(circle(x, y + r * 0.16, r * 0.3), '#12060f') +
    path(circle(x - r * 0.3, y - r * 0.26, r * 0.2), '#ffffff') +
    path(
      `M${x - r * 1.08} ${y - r}h${r * 2.16}v${r * 2 * lid}q${-r * 1.08} ${r * 0.36} ${-r * 2.16} 0Z`,
      '#2a0d2c',
      {
        opacity: 0.92,
      },
    )
  );
}

/**
 * Returns markup without adding it, so the caller must add it to the same sheet that was passed
 * in. The glowing colour has to be written with six hex digits: the belly appends 00 to make it
 * fully transparent, as in #ff3d6e00.
 */
export function parasite(
  sheet: Sheet,
  {
    skin,
    glowing,
    drinking = false,
    boosted = false,
  }: { skin: string; glowing: string; drinking?: boolean; boosted?: boolean },
) {
  const t = tones(skin);
  // Half the body's width at its widest point, y 128. The body is 144 across when drinking and 122
  // otherwise, and the rings are measured from the same value.
  const width = drinking ? 72 : 61;
  const body = smooth([
    [MIDDLE, 44],
    [MIDDLE + width * 0.72, 66],
    [MIDDLE + width, 128],
    [MIDDLE + width * 0.78, 190],
    [MIDDLE, 218],
    [MIDDLE - width * 0.78, 190],
    [MIDDLE - width, 128],
    [MIDDLE - width * 0.72, 66],
  ]);
  // Each ring reaches less far than the one above it, as the body narrows: 0.86 of the half width
  // at first, 0.58 at the third, which gives about 52 and 35 pixels for a thin body.
  const rings = [148, 170, 191].map((y, index) => {
    const reach = width * (0.86 - index * 0.14);
    return path(`M${MIDDLE - reach} ${y}Q${MIDDLE} ${y + 17} ${MIDDLE + reach} ${y}`, 'none', {
      stroke: t.deep,
      width: 5,
      opacity: 0.5,
      cap: 'round',
    });
  });
  /** What it has drunk shines through its belly. */
  const belly = path(
    circle(MIDDLE, 172, drinking ? 42 : 20, drinking ? 34 : 14),
    sheet.radial([mix(glowing, '#ffffff', 0.65), glowing, `${glowing}00`], { cx: 0.5, cy: 0.45, r: 0.5 }),
    { opacity: drinking ? 1 : 0.6 },
  );
  // Every spike is drawn pointing up from the origin and then turned about a point inside the
  // body. The upright one stands from y 58 to 22 while the body's top is at 44, so its base
  // disappears once the body is painted over it.
  const spikes = boosted
    ? [-44, -22, 0, 22, 44].map((turn) =>
        group(jewel(sheet, 'M-10 -64L0 -100L10 -64Z', { colour: '#ffb21c', bevel: 6 }), {
          x: MIDDLE,
          y: 122,
          turn,
        }),
      )
    : [];
  const mouth =
    path(circle(MIDDLE, 128, drinking ? 22 : 15, drinking ? 19 : 9), '#2a0614') +
    [-13, -4.5, 4.5, 13]
      .map((dx) => path(`M${MIDDLE + dx - 4} ${drinking ? 112 : 121}h8l-4 ${drinking ? 15 : 9}Z`, '#fff6dc'))
      .join('');

  // Legs and spikes come before the body, which hides where they join it. The belly's glow, the
  // rings, the mouth and the eyes lie on top of the skin.
  const creature =
    legs(skin) +
    spikes.join('') +
    slime(sheet, body, { colour: skin }) +
    belly +
    rings.join('') +
    mouth +
    eye(sheet, MIDDLE - 27, 90, 21, glowing, drinking) +
    eye(sheet, MIDDLE + 27, 90, 21, glowing, drinking);
  // Smaller, so that the glow has room.
  const rimmed = group(group(creature, { x: 14, y: 10, scale: 0.89 }), {
    filter: outline(sheet, 5, '#1d0a22'),
  });
  // The outline is already part of the group here, so the glow or shadow falls around the dark rim
  // and not between rim and skin.
  return group(rimmed, {
    filter: drinking
      ? glow(sheet, glowing, 9, { strength: 0.9 })
      : dropShadow(sheet, { distance: 4, soft: 4 }),
  });
}

export const PLAIN = { skin: '#8d3fc4', glowing: '#ff3d6e' };
export const BOOSTED = { skin: '#b3202e', glowing: '#ffb21c', boosted: true };

const picture = (look: { skin: string; glowing: string; drinking?: boolean; boosted?: boolean }) => ({
  width: SIZE,
  height: SIZE,
  svg: () => {
    const sheet = createSheet(SIZE, SIZE);
    sheet.add(parasite(sheet, look));
    return sheet.toString();
  },
});

export const pictures = {
  'parasite_wait.png': picture(PLAIN),
  'parasite_drain.png': picture({ ...PLAIN, drinking: true }),
  'parasite_wait_boost.png': picture(BOOSTED),
  'parasite_drain_boost.png': picture({ ...BOOSTED, drinking: true }),
};
