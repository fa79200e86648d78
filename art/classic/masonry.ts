/** What the scenes are built of. */
import { BONE, CLAY, FIRE, GOLD, ICE, MAGIC, SAND, SLATE, VIOLET } from '../../dos/game/art-layout';
import { type Bitmap, type Box, createBitmap, noise } from './bitmap';
import { drawReliefs } from './relief';

export interface Stonework {
  /**
   * The ramp of the stones. ICE also changes their surface in drawWall.
   */
  wall: number;
  /**
   * The ramp of mouldings, door arches and torch bowls.
   */
  trim: number;
  /** Of one stone of the wall. */
  width: number;
  height: number;
}

/**
 * By world, in the order of the guardians.
 */
export const STONEWORK: Stonework[] = [
  { wall: SAND, trim: GOLD, width: 32, height: 16 },
  { wall: VIOLET, trim: BONE, width: 22, height: 13 },
  { wall: ICE, trim: ICE, width: 26, height: 25 },
  { wall: CLAY, trim: SLATE, width: 18, height: 8 },
];

/**
 * Positions count from the corner of the box, so the pattern of stones starts there and not at the
 * corner of the screen.
 */
export function drawWall(bitmap: Bitmap, box: Box, { wall, width, height }: Stonework, shade: number): void {
  bitmap.fill(box, wall, (x, y) => {
    const course = Math.floor(y / height);
    // Each course is shifted by half a stone more than the one above, so the upright joints never
    // line up from one course to the next.
    const along = x + course * (width >> 1);
    const [inX, inY] = [along % width, y % height];
    // The last column and row of a stone are its joint. For SAND, x 40 and y 20 lie in course 1 at
    // 56 along, which is 24, 4 within the stone: no joint.
    if (inX === width - 1 || inY === height - 1) return shade - 3;
    const bevel = inX === 0 || inY === 0 ? 1.6 : inX === width - 2 || inY === height - 2 ? -1.2 : 0;
    // Ice gets slanting glints; other stone gets a grain two pixels wide.
    const face = wall === ICE ? ((inX + inY) % 19 < 3 ? 1 : 0) : 0.6 * noise(x >> 1, y);
    // This noise depends on the stone and not the pixel, so the whole stone shares one tone.
    return Math.round(shade + bevel + face + 0.9 * noise(Math.floor(along / width), course));
  });
}

/** A dark hollow, with a moulding of this thickness around the box. */
export function drawRecess(
  bitmap: Bitmap,
  [x, y, width, height]: Box,
  trim: number,
  thickness: number,
): void {
  // From the outside in: each smaller fill covers all but a frame one pixel wide of the last.
  for (let ring = thickness; ring > 0; ring--) {
    const [across, down] = [width + 2 * ring, height + 2 * ring];
    // The outermost ring is light above and dark below, the innermost the reverse, so the moulding
    // stands out and the hollow sinks in.
    const [lit, unlit] = ring === thickness ? [12, 4] : ring === 1 ? [4, 10] : [8, 8];
    bitmap.fill([x - ring, y - ring, across, down], trim, (u, v) =>
      u < across - 1 && v < down - 1 ? lit : unlit,
    );
  }
  bitmap.fill([x, y, width, height], SLATE, 0);
}

/** Rings that flow inwards as the program turns the palette. */
export const whirl = (x: number, y: number) =>
  64 + Math.hypot(x, y) / 2.2 + (Math.atan2(y, x) * 16) / Math.PI;

/** An arch with its magic, 120 x 140 at a scale of 1. */
export function drawDoor({ trim }: Stonework, scale: number): Bitmap {
  // Round the arch the joints follow the angle, 17 units apart at a radius of 50; on the posts
  // they follow the height. Dividing by the scale keeps them about 1.2 pixels wide at any size.
  const joints = (x: number, y: number) =>
    (y < 60 ? (Math.atan2(60 - y, x - 60) * 50 + 6) % 17 : y % 16) < 1.2 / scale ? -4 : 0;
  return drawReliefs(
    createBitmap(Math.ceil(120 * scale), Math.ceil(140 * scale)),
    [
      { d: 'M2 140V60A58 58 0 0 1 118 60V140Z', ramp: trim, shade: 8, round: 3, grain: 0.7, texture: joints },
      {
        d: 'M14 140V60A46 46 0 0 1 106 60V140Z',
        ramp: MAGIC,
        shade: 0,
        edge: true,
        // The centre of the rings is the middle of the opening, a little below the centre of the
        // arch.
        texture: (x, y) => whirl(x - 60, y - 72),
      },
      { d: 'M52 1H68L65 18H55Z', ramp: trim, shade: 11, round: 2 },
    ],
    { scale },
  );
}

/** 24 x 52. */
export const drawTorch = ({ trim }: Stonework): Bitmap =>
  drawReliefs(createBitmap(24, 52), [
    {
      d: 'M13 0C13 8 20 10 20 18Q19 26 12 26T4 18Q4 12 8 8L9 13Q9 5 13 0Z',
      ramp: FIRE,
      shade: 0,
      // The bands bend into tongues that point upwards at x 12. Adding 16 keeps the sum above 0 at
      // the upper corners.
      texture: (x, y) => y * 0.7 + Math.abs(x - 12) * -0.9 + 16,
    },
    { d: 'M10 30H14L13 51H11Z', ramp: SLATE, shade: 7, round: 1 },
    { d: 'M2 24H22L17 33H7Z', ramp: trim, shade: 9, round: 2 },
  ]);
