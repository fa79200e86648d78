/** The whole screens of the DOS game, in the order of `art-layout.ts`. */
import {
  BLUE,
  BOARD_WIDTH,
  BOARD_Y,
  BONE,
  CELL,
  DUEL_BOARD_STEP,
  DUEL_BOARD_X,
  GOLD,
  GREY,
  LANE_Y,
  MAGIC,
  PLAQUE_STEP,
  PLAQUE_Y,
  RED,
  SCREEN_HEIGHT,
  SCREEN_WIDTH,
  SLATE,
  SOLO_BOARD_X,
  SOLO_LEFT_X,
  SOLO_RIGHT_X,
  VIOLET,
} from '../../dos/game/art-layout';
import { type Bitmap, type Box, createBitmap, noise } from './bitmap';
import { drawGuardian } from './guardians';
import { drawLogo } from './logo';
import { drawDoor, drawRecess, drawTorch, drawWall, STONEWORK, whirl } from './masonry';
import { drawRelief, oval } from './relief';
import { drawTile } from './tiles';

const WHOLE: Box = [0, 0, SCREEN_WIDTH, SCREEN_HEIGHT];
const WORLDS = [0, 1, 2, 3];
/**
 * Portals and duels are laid out around this line.
 */
const MIDDLE = SCREEN_WIDTH / 2;

/**
 * Draws one column at a time from the skyline down. The far ridge has to be drawn before the near
 * one, which covers its foot.
 */
function drawRidge(screen: Bitmap, base: number, height: number, seed: number, shade: number): void {
  for (let x = 0; x < SCREEN_WIDTH; x++) {
    // Swings evenly between 1 and 0 and back over twice the length.
    const zigzag = (length: number) => Math.abs((((x + seed) / length) % 2) - 1);
    // The three weights add up to 1, so the skyline stays between the base and the height above
    // it.
    const top = Math.round(base - height * (0.6 * zigzag(47) + 0.3 * zigzag(19) + 0.1 * zigzag(6)));
    // The column is as tall as the screen wherever it starts, so its lower end lies outside. Its
    // first row is 2 lighter, and below that it loses a shade every 14 rows.
    screen.fill([x, top, 1, SCREEN_HEIGHT], SLATE, (_, y) =>
      y === 0 ? shade + 2 : Math.max(1, shade - y / 14),
    );
  }
}

/**
 * Painted from back to front: sky, stars, moon, two ridges and a parapet, each hiding part of what
 * came before.
 */
function night(): Bitmap {
  const screen = createBitmap(SCREEN_WIDTH, SCREEN_HEIGHT);
  screen.fill([0, 0, SCREEN_WIDTH, 60], BLUE, (_, y) => 1 - y / 60);
  // The power keeps the glow low at first: it reaches only 1 after 42 rows, but about 5 after 89,
  // near the foot of the ridges.
  screen.fill([0, 60, SCREEN_WIDTH, 140], VIOLET, (_, y) => (y / 42) ** 2.2);
  for (let star = 0; star < 110; star++) {
    // The position comes from the star's own number, so the sky does not depend on the order of
    // drawing.
    const [x, y] = [noise(star, 1), noise(star, 2)].map(Math.abs);
    // Every ninth star is in MAGIC, one of the ramps that turn, so 13 of the 110 change colour.
    screen.plot(Math.floor(x * SCREEN_WIDTH), Math.floor(y * 125), star % 9 ? SLATE : MAGIC, 4 + (star % 8));
  }
  drawRelief(screen, { d: oval(268, 118, 20), ramp: BONE, shade: 12, round: 9, edge: false, grain: 0.5 });
  drawRidge(screen, 150, 42, 11, 4);
  drawRidge(screen, 166, 24, 150, 2);
  drawWall(screen, [0, 165, SCREEN_WIDTH, 35], { wall: SLATE, trim: SLATE, width: 30, height: 9 }, 5);
  // Works on the wall that is already there, so it has to follow drawWall: a bright top row, then
  // darker towards the ground.
  screen.relight([0, 165, SCREEN_WIDTH, 35], (_, y) => (y === 0 ? 1.4 : 1 - y / 30));
  return screen;
}

function title(): Bitmap {
  const screen = night();
  screen.stamp(drawLogo(), 12, 18);
  // Two doors on each side of the menu's recess. At this scale a door is 47 wide, so a guardian of
  // 34 stands 6 in from its left.
  for (const [world, x] of [4, 52, 222, 270].entries()) {
    screen.stamp(drawDoor(STONEWORK[world], 0.385), x, 116);
    screen.stamp(drawGuardian(world, 34), x + 6, 130);
  }
  for (const [place, tile] of [1, 2, 3, 4, 5, 6, 7, 8].entries())
    screen.stamp(drawTile(1, tile), 83 + place * 20, 78);
  // With its moulding of 3 this reaches from x 105 to 215, clear of the doors.
  drawRecess(screen, [108, 106, 104, 67], GOLD, 3);
  return screen;
}

function panel(): Bitmap {
  const screen = createBitmap(SCREEN_WIDTH, SCREEN_HEIGHT);
  drawWall(screen, WHOLE, { ...STONEWORK[1], wall: SLATE }, 5);
  drawRecess(screen, [14, 10, 292, 180], GOLD, 3);
  // Replaces the black that drawRecess leaves in the hollow; only the moulding remains of it.
  screen.fill([14, 10, 292, 180], BLUE, (_, y) => 1.5 - y / 60);
  return screen;
}

function portal(world: number): Bitmap {
  const screen = createBitmap(SCREEN_WIDTH, SCREEN_HEIGHT);
  const stonework = STONEWORK[world];
  const torches = [52, SCREEN_WIDTH - 52];
  drawWall(screen, WHOLE, stonework, 6);
  // The nearer torch decides: 1.5 at the flame, 1 at a distance of 35 and never less than 0.3.
  // This comes before the stamps below, so torches, door and guardian keep their own shades.
  screen.relight(WHOLE, (x, y) =>
    Math.max(0.3, ...torches.map((at) => 1.5 - Math.hypot(x - at, y - 76) / 70)),
  );
  for (const x of torches) screen.stamp(drawTorch(stonework), x - 12, 60);
  // At 1.04 the door is 125 x 146 and ends at row 170, where the lower band covers its foot.
  screen.stamp(drawDoor(stonework, 1.04), MIDDLE - 62, 24);
  screen.stamp(drawGuardian(world, 100), MIDDLE - 50, 56);
  // Both bands start left of the screen and end right of it, so only their level mouldings show.
  drawRecess(screen, [-2, -2, SCREEN_WIDTH + 4, 23], stonework.trim, 2);
  drawRecess(screen, [-2, 170, SCREEN_WIDTH + 4, 32], stonework.trim, 3);
  return screen;
}

/** A board's well: the lane above a dotted line, and faint lines between the columns. */
function drawWell(screen: Bitmap, world: number, left: number): void {
  drawRecess(screen, [left, LANE_Y, BOARD_WIDTH, 11 * CELL + 1], STONEWORK[world].trim, 3);
  // Goes over the lower part of the hollow: shade 4 where the cells meet, 1 along the columns and
  // black elsewhere.
  screen.fill([left, BOARD_Y, BOARD_WIDTH, 10 * CELL + 1], SLATE, (x, y) =>
    x % CELL === 0 && y % CELL === 0 ? 4 : x % CELL === 0 ? 1 : 0,
  );
  // Two pixels on and two off; the last dash is cut short so that it stays within the board.
  for (let x = 0; x < BOARD_WIDTH; x += 4)
    screen.fill([left + x, BOARD_Y, Math.min(2, BOARD_WIDTH - x), 1], RED, 6);
}

/**
 * The guardian is as wide as the box, so the box must be at least as high as it is wide. In 42 x
 * 48 it stands 3 below the top.
 */
function drawNiche(screen: Bitmap, world: number, box: Box): void {
  const [x, y, width, height] = box;
  drawRecess(screen, box, STONEWORK[world].trim, 2);
  screen.fill(box, MAGIC, (u, v) => whirl(u - width / 2, v - height / 2));
  screen.stamp(drawGuardian(world, width), x, y + ((height - width) >> 1));
}

function hall(world: number): Bitmap {
  const screen = createBitmap(SCREEN_WIDTH, SCREEN_HEIGHT);
  drawWall(screen, WHOLE, STONEWORK[world], 5);
  screen.fill([0, 0, SCREEN_WIDTH, 13], GREY, 1);
  return screen;
}

/**
 * On the right the niche takes up rows 0 and 1 as one tall box, which is why only rows 2 and 3 get
 * a plaque there.
 */
function solo(world: number): Bitmap {
  const screen = hall(world);
  const plaque = (middle: number, row: number, height = 37): Box => [
    middle - 35,
    PLAQUE_Y + row * PLAQUE_STEP,
    70,
    height,
  ];
  drawWell(screen, world, SOLO_BOARD_X);
  for (const row of [0, 1, 2, 3]) drawRecess(screen, plaque(SOLO_LEFT_X, row), STONEWORK[world].trim, 2);
  for (const row of [2, 3]) drawRecess(screen, plaque(SOLO_RIGHT_X, row), STONEWORK[world].trim, 2);
  drawNiche(screen, world, plaque(SOLO_RIGHT_X, 0, 37 + PLAQUE_STEP));
  return screen;
}

function duel(world: number): Bitmap {
  const screen = hall(world);
  for (const player of [0, 1]) drawWell(screen, world, DUEL_BOARD_X + player * DUEL_BOARD_STEP);
  drawNiche(screen, world, [MIDDLE - 21, LANE_Y, 42, 48]);
  // The same width as the niche above it, so the two form one column between the boards.
  drawRecess(screen, [MIDDLE - 21, 73, 42, 102], STONEWORK[world].trim, 2);
  return screen;
}

/**
 * A screen is found by its place: 0 to 2 are the shared ones, then four portals from 3, four solo
 * screens from 7 and four duels from 11.
 */
export const drawScenes = (): Bitmap[] => [
  night(),
  title(),
  panel(),
  ...[portal, solo, duel].flatMap((draw) => WORLDS.map(draw)),
];
