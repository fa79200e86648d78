/** The four guardians, each in a box of 100 x 100. Their eyes are fire, which the program makes flicker. */
import {
  BLUE,
  BONE,
  CLAY,
  FIRE,
  GOLD,
  GREEN,
  GREY,
  ICE,
  RED,
  SAND,
  SLATE,
  TEAL,
  VIOLET,
} from '../../dos/game/art-layout';
import { type Bitmap, createBitmap } from './bitmap';
import { drawReliefs, oval, type Relief } from './relief';

/** One of a pair: the other is its mirror image. */
const pair = (ramp: number, shade: number, round: number, d: string, more: Partial<Relief> = {}): Relief => ({
  d,
  ramp,
  shade,
  round,
  mirror: 50,
  ...more,
});
/**
 * With no rounding there is also no dark edge and no slope, so the line has exactly this shade on
 * both sides of the face.
 */
const line = (ramp: number, shade: number, stroke: number, d: string) => pair(ramp, shade, 0, d, { stroke });
/**
 * Adds 1 to the shade at y 23, nothing at 45, and takes 1 away at 67, so a face is lit on the brow
 * and dim at the chin.
 */
const darkerBelow = (_: number, y: number) => (45 - y) / 22;

/**
 * Sixteen rays, a long one and a shorter one by turns. The path has no closing Z, which a fill
 * does not need.
 */
const SUN_RAYS = Array.from({ length: 32 }, (_, point) => {
  // Odd points are the notches at radius 33. Of the even ones, each fourth point reaches 49 and
  // the others 43. Point 0 is straight up, at 50, 1.
  const [angle, radius] = [(point * Math.PI) / 16, point % 2 ? 33 : point % 4 ? 43 : 49];
  return `${point ? 'L' : 'M'}${50 + radius * Math.sin(angle)} ${50 - radius * Math.cos(angle)}`;
}).join('');

/**
 * Later reliefs paint over earlier ones, here and in the lists below: first what lies behind the
 * head, then the face, then the eyes on their dark hollows. The nose and lips switch off the edge,
 * or a dark line would cut them out of the face.
 */
const AURUN: Relief[] = [
  { d: SUN_RAYS, ramp: GOLD, shade: 8, round: 3 },
  { d: 'M50 14C28 14 21 30 15 72L32 90H68L85 72C79 30 72 14 50 14Z', ramp: BLUE, shade: 6, round: 6 },
  line(GOLD, 10, 3, 'M27 30L33 34M23 41H31M21 51H31M19 61H32M18 71H35M26 80H40'),
  {
    d: 'M44 76H56L58 95Q50 100 42 95Z',
    ramp: TEAL,
    shade: 7,
    round: 3,
    // Grooves across the beard, 1.5 units wide in each 5.
    texture: (_, y) => (y % 5 < 1.5 ? -3 : 0),
  },
  {
    d: 'M30 32Q50 20 70 32V56Q68 76 50 83Q32 76 30 56Z',
    ramp: GOLD,
    shade: 10,
    round: 9,
    texture: darkerBelow,
  },
  { d: 'M28 29Q50 16 72 29V36Q50 25 28 36Z', ramp: GOLD, shade: 12, round: 2 },
  { d: 'M50 13L57 24L50 35L43 24Z', ramp: RED, shade: 9, round: 3 },
  line(BLUE, 3, 2.4, 'M33 41Q39 38 46 43'),
  pair(GREY, 1, 0, 'M31 47Q39 42 47 50Q38 55 31 47Z'),
  pair(FIRE, 6, 0, oval(40, 48.5, 2.8, 2.2)),
  { d: 'M48 46H52L56 62L50 65L44 62Z', ramp: GOLD, shade: 10, round: 3, edge: false },
  line(GOLD, 4, 1.5, 'M44 63L50 65M35 56Q37 62 40 66'),
  { d: 'M41 71Q46 67 50 69Q54 67 59 71Q50 78 41 71Z', ramp: GOLD, shade: 7, round: 2, edge: false },
  line(GOLD, 1, 1.5, 'M41 71H50'),
];

const MORVATH: Relief[] = [
  {
    d: 'M50 6C26 12 18 40 18 62L6 96Q50 102 94 96L82 62C82 40 74 12 50 6Z',
    ramp: VIOLET,
    shade: 5,
    round: 7,
    // Upright folds in the cloak, one about every 14 units, a shade lighter or darker.
    texture: (x) => Math.sin(x / 2.2),
  },
  { d: oval(50, 57, 26, 37), ramp: VIOLET, shade: 0 },
  pair(SAND, 9, 4, 'M34 38C12 40 0 24 8 2C12 18 22 22 38 24Z', {
    // The texture sees the position on the canvas and not the mirrored one, so these slanting
    // bands run in the same direction on both horns.
    texture: (x, y) => ((x + y) % 6 < 1.5 ? -2 : 0),
  }),
  { d: 'M34 66H66L64 85Q50 96 36 85Z', ramp: BONE, shade: 9, round: 4 },
  { d: 'M37 68H63V81H37Z', ramp: GREY, shade: 1 },
  {
    d: 'M50 19C28 19 23 36 27 52Q23 63 36 66V72H64V66Q77 63 73 52C77 36 72 19 50 19Z',
    ramp: BONE,
    shade: 11,
    round: 8,
    grain: 0.6,
    texture: darkerBelow,
  },
  pair(BONE, 13, 1, 'M37 70h4l-2 11zM42 70h3.4v6h-3.4zM46.4 70h3v6h-3zM42 79h3.4v4h-3.4zM46.4 79h3v4h-3z'),
  pair(GREY, 1, 0, 'M30 40L47 48Q46 58 37 57Q29 55 30 40Z'),
  pair(FIRE, 2, 0, oval(39, 50.5, 3.2), { texture: (x, y) => x + y }),
  { d: 'M50 54L55 65L50 63L45 65Z', ramp: GREY, shade: 1 },
  { d: 'M56 20L53 27L58 31L55 38', ramp: BONE, shade: 3, stroke: 1.4 },
  { d: oval(50, 95, 5, 4), ramp: GREEN, shade: 9, round: 2 },
];

const ISKRA: Relief[] = [
  {
    d: 'M50 22C22 22 22 56 10 92L26 84L28 98H72L74 84L90 92C78 56 78 22 50 22Z',
    ramp: BLUE,
    shade: 10,
    round: 5,
    // Strands about 8 units apart. The distance from the middle makes both sides alike, and taking
    // off a fifth of y lets the strands spread outwards by 1 unit for every 5 they fall.
    texture: (x, y) => 2 * Math.sin((Math.abs(x - 50) - y / 5) / 1.3),
  },
  { d: 'M43 72H57L59 90L50 99L41 90Z', ramp: ICE, shade: 8, round: 3 },
  pair(ICE, 10, 3, 'M50 99L20 98L14 76L30 87L30 74Z'),
  { d: 'M32 34H68L69 54Q65 72 50 83Q35 72 31 54Z', ramp: ICE, shade: 12, round: 8, texture: darkerBelow },
  pair(ICE, 9, 3, 'M30 42L16 34L7 14L28 25L36 36Z'),
  pair(ICE, 11, 3, 'M34 38L26 22L27 3L41 19L46 36Z'),
  { d: 'M50 0L59 20L55 38H45L41 20Z', ramp: ICE, shade: 12, round: 4 },
  { d: 'M28 34L50 32L72 34L70 40L50 38L30 40Z', ramp: GREY, shade: 12, round: 2 },
  { d: 'M50 28L55 36L50 45L45 36Z', ramp: TEAL, shade: 10, round: 2 },
  line(BLUE, 5, 1.6, 'M34 44L46 49'),
  pair(BLUE, 2, 0, 'M32 49Q41 48 47 55Q37 59 32 49Z'),
  pair(TEAL, 14, 0, oval(40.5, 53.4, 2.4, 2)),
  { d: 'M52 55L53 65L49 66', ramp: ICE, shade: 7, stroke: 1.5 },
  { d: 'M43 72L48 69.5L50 71L52 69.5L57 72Q50 78 43 72Z', ramp: VIOLET, shade: 7, round: 1, edge: false },
];

/**
 * Bricks of 18 x 9 units, with each course shifted by half a brick. The joints lie along the top
 * and left of a brick and are 1.6 wide, so at a small size, where a pixel spans almost 3 units,
 * some of them fall between the pixels.
 */
function brickwork(x: number, y: number): number {
  const course = Math.floor(y / 9);
  // Bricks take one of three tones, 0, 0.7 or 1.4. At 20, 20 the course is 2 and the shifted x is
  // 38, which is brick 2, so the tone is 4 % 3 = 1, or 0.7.
  return y % 9 < 1.6 || (x + course * 9) % 18 < 1.6
    ? -4
    : ((course + Math.floor((x + course * 9) / 18)) % 3) * 0.7;
}

/**
 * The slanting brows come after the eyes and hide their inner upper corners. The mouth asks for an
 * edge although it is flat; as its ramp is FIRE, drawRelief draws that edge in ramp 0, outside the
 * turning colours.
 */
const GROM: Relief[] = [
  { d: 'M2 99V80L14 68H86L98 80V99Z', ramp: CLAY, shade: 5, round: 4, texture: brickwork, grain: 0.8 },
  pair(SLATE, 7, 3, 'M10 36H22V60H10Z', { grain: 1 }),
  {
    d: 'M19 4H32V14H43V4H57V14H68V4H81V72H19Z',
    ramp: CLAY,
    shade: 8,
    round: 4,
    texture: brickwork,
    grain: 0.8,
  },
  pair(GREY, 1, 0, 'M25 36H46V52H27Z'),
  pair(FIRE, 0, 0, 'M31 42H42V49H31Z', { texture: (_, y) => y }),
  pair(SLATE, 9, 3, 'M19 26L49 35V45L19 37Z', { grain: 1.2 }),
  { d: 'M45 42H55L60 59H40Z', ramp: CLAY, shade: 10, round: 3, grain: 0.8 },
  { d: 'M15 62H85V84L73 95H27L15 84Z', ramp: SLATE, shade: 8, round: 4, grain: 1.2 },
  { d: 'M26 64H74V79H26Z', ramp: FIRE, shade: 0, edge: true, texture: (x, y) => y + 2 * Math.sin(x / 2) },
  pair(BONE, 11, 2, 'M23 81L25 58L33 69V81ZM38 73H46V81H38Z'),
  {
    d: 'M19 14Q24 9 32 15Q30 22 26 19Q22 26 19 21ZM66 88Q74 82 82 86L73 95Z',
    ramp: GREEN,
    shade: 5,
    grain: 2,
  },
];

/**
 * The world is an index from 0 to 3, and any other number fails, as there is no list to draw. The
 * order has to agree with STONEWORK and SLAB_RAMPS, because the scenes use the same number for all
 * three. The outlines are drawn anew at each size, not shrunk from a large picture.
 */
export const drawGuardian = (world: number, size: number): Bitmap =>
  drawReliefs(createBitmap(size, size), [AURUN, MORVATH, ISKRA, GROM][world], { scale: size / 100 });
