/** The cabinet around the classic game, 1920 x 1080, clear where the screen is. */
import game from '../../app/data/classic/game.json';
import { metal, wood } from '../kit/materials';
import { createSheet, group, path, type Sheet } from '../kit/svg';
import { bitmapMarkup } from './bitmap';
import { drawGuardian } from './guardians';
import { drawLogo } from './logo';
import { oval } from './relief';
import { drawTile } from './tiles';

const WIDTH = 1920;
const HEIGHT = 1080;
const BRASS = '#c8962e';

/**
 * Starts behind the top left corner and runs clockwise. With 0, 0, 10, 10 and r = 2 the top edge
 * goes from 2 to 8 and a curve leads on to 10, 2. Keep r within half the shorter side, or the
 * straight edges run backwards.
 */
export const roundedBox = (x: number, y: number, width: number, height: number, r: number) =>
  `M${x + r} ${y}H${x + width - r}q${r} 0 ${r} ${r}V${y + height - r}q0 ${r} ${-r} ${r}H${x + r}q${-r} 0 ${-r} ${-r}V${y + r}q0 ${-r} ${r} ${-r}Z`;

/** The screen's box, grown on all sides. */
function aroundScreen(by: number, radius: number): string {
  // Growing by 26 adds 52 to the width and the height; 0 gives the screen itself, which the
  // cut-out at the end relies on.
  const { x, y, width, height } = game.emulatorBounds;
  return roundedBox(x - by, y - by, width + 2 * by, height + 2 * by, radius);
}

/**
 * The dark stroke is 4 wider and painted first, so 2 units of it show on either side of the brass.
 */
const brassLine = (sheet: Sheet, d: string, width: number) =>
  path(d, 'none', { stroke: '#120a02', width: width + 4 }) +
  path(d, 'none', { stroke: sheet.linear(['#ffe9a0', BRASS, '#6b4510', '#e0b24a', '#5a380c']), width });

function room(sheet: Sheet): string {
  const glow = sheet.radial(
    [
      [0, '#4a2a8c'],
      [0.7, '#1c1040'],
      [1, '#07040f'],
    ],
    { r: 0.62 },
  );
  const posters = [0, 1, 2, 3].map((world) => {
    // Worlds 0 and 1 hang on the left, 2 and 3 on the right, odd ones below. World 3 lands at
    // 1738, 520, and its frame of 160 leaves the same 22 to the edge as on the left.
    const [x, y] = [world < 2 ? 22 : WIDTH - 182, world % 2 ? 520 : 250];
    const frame = roundedBox(x, y, 160, 210, 6);
    return (
      path(frame, sheet.radial(['#34206c', '#0c0620'])) +
      group(bitmapMarkup(drawGuardian(world, 72)), { x: x + 8, y: y + 32, scale: 2 }) +
      brassLine(sheet, frame, 5)
    );
  });
  return path(`M0 0H${WIDTH}V${HEIGHT}H0Z`, glow) + group(posters, { opacity: 0.8 });
}

function sidePanel(
  sheet: Sheet,
  button: { x: number; y: number; size: number },
  colour: string,
  tiles: number[],
): string {
  // The panel follows the middle of its button sideways, while the plate's height and the places
  // of slots, tiles and lamp are fixed.
  const [x, y] = [button.x + button.size / 2, button.y + button.size / 2];
  const plate = roundedBox(x - 72, 150, 144, 780, 18);
  // Eight lines from y = 186 to 319. They are painted twice below, first lighter and 2 lower,
  // which leaves a lit lower rim under each dark slot.
  const slots = Array.from({ length: 8 }, (_, slot) => `M${x - 44} ${186 + slot * 19}h88`).join('');
  return [
    path(plate, sheet.linear(['#2a2440', '#120f20'])),
    brassLine(sheet, plate, 3),
    group(path(slots, 'none', { stroke: '#4c4468', width: 9 }), { y: 2 }),
    path(slots, 'none', { stroke: '#040208', width: 9 }),
    ...tiles.map((tile, place) =>
      group(bitmapMarkup(drawTile(1, tile)), {
        x: x - 48 + (place % 2) * 51,
        y: 560 + (place >> 1) * 51,
        scale: 3,
      }),
    ),
    path(oval(x + 3, y + 6, 58), '#000', { opacity: 0.5 }),
    brassLine(sheet, oval(x, y, 51), 9),
    path(oval(x, y, 45), sheet.radial([colour, '#0a0410'], { fx: 0.35, fy: 0.25, r: 0.7 })),
    path(oval(x, 880, 7), sheet.radial(['#fff', colour])),
  ].join('');
}

function marquee(sheet: Sheet): string {
  const glass = roundedBox(420, 8, 1080, 108, 14);
  // Three tiles on each side of the logo: places 0 to 2 start at 456, 518 and 580, places 3 to 5
  // at 1298, 1360 and 1422.
  const tiles = [1, 2, 3, 4, 5, 6].map((tile, place) =>
    group(bitmapMarkup(drawTile(1, tile)), { x: (place < 3 ? 456 : 1112) + place * 62, y: 40, scale: 3 }),
  );
  // Painted in this order, the faint white strip lies over logo and tiles like a reflection, and
  // the brass covers the edge of the glass.
  return [
    path(glass, sheet.radial(['#7a34c8', '#2c1070', '#100630'], { r: 0.65 })),
    group(bitmapMarkup(drawLogo()), { x: 664, y: 10, scale: 2 }),
    ...tiles,
    path(roundedBox(426, 12, 1068, 38, 10), '#fff', { opacity: 0.06 }),
    brassLine(sheet, glass, 5),
  ].join('');
}

function deck(sheet: Sheet): string {
  // Widens towards the viewer and ends at 1084, below the picture, so the front edge is cut off.
  const top = 'M226 972H1694L1780 1084H140Z';
  // The same oval in black at 0.45 darkens the side of the button, and the lit top sits 7 higher,
  // which gives it its height.
  const button = (x: number, colour: string) =>
    path(oval(x, 1036, 38, 22), '#05030a') +
    path(oval(x, 1031, 31, 18), colour) +
    path(oval(x, 1031, 31, 18), '#000', { opacity: 0.45 }) +
    path(oval(x, 1024, 31, 17), sheet.radial(['#fff', [0.35, colour], [1, colour]], { fx: 0.3, fy: 0.2 }));
  // The ball comes last, because it has to cover the top of the shaft: it reaches down to 1011 and
  // the shaft begins at 990.
  const stick = (x: number, colour: string) =>
    path(oval(x, 1048, 52, 22), '#05030a') +
    path(`M${x - 7} 990h14v58q-7 6-14 0z`, sheet.linear(['#eee', '#555'], { angle: 0 })) +
    path(
      oval(x, 980, 31),
      sheet.radial(
        [
          [0, '#fff'],
          [0.3, colour],
          [1, '#14040c'],
        ],
        { fx: 0.32, fy: 0.25, r: 0.7 },
      ),
    );
  // The two sets mirror each other around x = 960: the sticks stand 520 away, the buttons 390 and
  // 295. Moving one means moving its counterpart.
  return [
    path(top, sheet.linear(['#100c20', '#352a60'], { angle: 90 })),
    brassLine(sheet, top, 5),
    ...[stick(440, '#e8283c'), button(570, '#e8283c'), button(665, '#f0bc20')],
    ...[stick(1480, '#3868f0'), button(1350, '#3868f0'), button(1255, '#f0bc20')],
  ].join('');
}

export function drawCabinet(): string {
  const sheet = createSheet(WIDTH, HEIGHT);
  // Runs from -10 to 1090, past the picture at top and bottom, so that its brass outline shows at
  // the sides and the upper corners.
  const body = 'M206 1090V70Q206 -10 286 -10H1634Q1714 -10 1714 70V1090Z';
  // Back to front: each entry covers those before it, so the dark frame around the screen has to
  // follow the metal plate it lies on.
  const all = [
    room(sheet),
    path(body, 'none', { stroke: '#000', width: 30, opacity: 0.4 }),
    wood(sheet, body, { colour: '#4a2616' }),
    path(
      body,
      sheet.linear(
        [
          [0, '#000', 0],
          [1, '#08020f', 0.55],
        ],
        { angle: 90 },
      ),
    ),
    brassLine(sheet, body, 7),
    metal(sheet, aroundScreen(26, 26), { colour: '#2c2a3a' }),
    path(aroundScreen(8, 16), '#030206'),
    brassLine(sheet, aroundScreen(26, 26), 3),
    marquee(sheet),
    sidePanel(sheet, game.controls.exit, '#d02438', [1, 2, 3, 4]),
    sidePanel(sheet, game.controls.reset, '#2c68e0', [5, 6, 7, 8]),
    deck(sheet),
  ];
  // With evenodd, a point inside the screen's box lies within both outlines and is left out, which
  // cuts the hole through all layers at once. Both outlines run clockwise, so the nonzero rule
  // would fill the screen instead.
  sheet.add(group(all, { clip: sheet.clip(`M0 0H${WIDTH}V${HEIGHT}H0Z${aroundScreen(0, 10)}`, 'evenodd') }));
  return sheet.toString();
}
