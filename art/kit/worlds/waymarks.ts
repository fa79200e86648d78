/** What stands on the stones of the campaign's way: four things for each world, and the flag of a won level. */
import { METALS } from '../materials';
import { crystals, flame, gemstone, pine, sparkle, treasure, tree } from '../motifs';
import { circle } from '../shapes';
import { createSheet, type Draw, group, path, type Sheet } from '../svg';
import { coral, flower, mushroom, spray } from './dressing';
import { aura, cactus, column, gauge, palm, planet, shell, starfish, tower, wheel } from './props';

/** The map's style sheet cuts the strip into these. A thing's foot is its origin. */
const CELL = { width: 220, height: 240, foot: 220 };

/**
 * The three greens of the ivy on the ruins. The palm of that world takes the middle one for its
 * leaves, so change both together.
 */
const IVY = ['#2c5e2e', '#4a8a3c', '#7ab84e'];
const WEATHERED = '#c4b68e';

/**
 * Things are drawn about their own origin, and this group moves them. Within a picture it lifts a
 * wheel onto its post; in strip it carries a whole thing to its cell.
 */
const at = (x: number, y: number, markup: string) => group(markup, { x, y });
const ivy = (s: Sheet, x: number, y: number) => spray(s, x, y, 26, IVY, { count: 9, from: 180, to: 360 });
/**
 * Grows upwards from y = 0, because y runs downwards in SVG: post(90) ends at -90. What sits on it
 * is added after it and so lies in front.
 */
const post = (height: number) =>
  path(`M-6 0V${-height}H6V0Z`, METALS.copper, { stroke: '#2a170c', width: 3 });
const fir = (s: Sheet, x: number, size: number) => pine(s, x, 0, size, { colour: '#3f8ea8', snow: 0.8 });

/**
 * The tuple type makes the compiler insist on four things for a world. Their order is the order
 * from left to right in the strip, and the key becomes the folder of the file. Within one thing,
 * markup that is added later covers what came before, which is why auras stand first and gems
 * last.
 */
const WAYMARKS: Record<string, [Draw, Draw, Draw, Draw]> = {
  forest: [
    (s) => tree(s, 0, 0, 185, { colour: '#3f9a45', seed: 3 }),
    (s) => mushroom(s, -4, 0, 112, { colour: '#ef4a34', turn: -6 }) + flower(s, 30, -2, 10, '#fff1c9'),
    (s) => pine(s, -6, -4, 195, { colour: '#2c8050' }) + pine(s, 30, 2, 105, { colour: '#3f9a52' }),
    (s) =>
      mushroom(s, -8, 0, 96, { colour: '#23c4c0', glow: '#5cfff0', turn: -8 }) +
      mushroom(s, 34, 4, 56, { colour: '#23c4c0', turn: 10 }),
  ],
  desert: [
    (s) => palm(s, 165, { lean: -0.08 }),
    (s) => cactus(s, 125),
    (s) => column(s, 150, { colour: '#e8b870', broken: true }),
    (s) => treasure(s, 6, 2, 104),
  ],
  ice: [
    (s) => fir(s, -6, 195) + fir(s, 32, 100),
    (s) => crystals(s, 0, 0, 125, '#6fd6ff', 3),
    (s) => tower(s, 170, { flag: '#ff5f8e' }),
    (s) => crystals(s, 0, 0, 100, '#a29bfe', 5),
  ],
  ocean: [
    (s) => coral(s, 0, 0, 150, '#ff7a5c', 2),
    (s) => at(4, -36, shell(s, 48, '#ff9ab4')),
    (s) => palm(s, 160, { lean: -0.08, seed: 4 }),
    (s) => coral(s, 0, 0, 125, '#c45cff', 5) + at(26, -6, starfish(s, 18, '#ffb03c', 14)),
  ],
  volcano: [
    (s) => crystals(s, 0, 0, 155, '#6a4468', 3),
    (s) => flame(s, 0, -4, 62) + crystals(s, 0, 4, 46, '#4a3050', 6),
    (s) => column(s, 104, { colour: '#6a5058', width: 0.3 }) + flame(s, 0, -102, 42),
    (s) => at(0, -56, aura(s, 70, '#ff7a2a')) + crystals(s, 0, 0, 110, '#ff6a2a', 8),
  ],
  ruins: [
    (s) => column(s, 180, { colour: WEATHERED }) + ivy(s, 0, 0) + ivy(s, -8, -174),
    (s) => column(s, 104, { colour: WEATHERED, broken: true, width: 0.3 }) + ivy(s, 22, 2),
    (s) => palm(s, 160, { leaf: '#4a8a3c', lean: -0.08 }),
    (s) =>
      column(s, 76, { colour: WEATHERED, width: 0.42 }) +
      at(0, -104, aura(s, 56, '#3cffc8')) +
      gemstone(s, 0, -104, 22, '#00b894'),
  ],
  machine: [
    (s) => at(-6, -58, wheel(s, 60, { colour: '#b8733a' })) + at(42, -26, wheel(s, 30, { teeth: 9 })),
    (s) => post(90) + at(0, -108, gauge(s, 36)),
    (s) => tower(s, 175, { wall: '#b8733a', roof: '#3c8a80' }),
    (s) => post(110) + at(0, -118, wheel(s, 42, { teeth: 10 })),
  ],
  cosmic: [
    (s) => crystals(s, 0, 0, 160, '#9a6cff', 4),
    (s) => crystals(s, 0, 0, 46, '#5ce0ff', 3, 3) + at(0, -112, planet(s, 36, { colour: '#4c9cff' })),
    (s) => crystals(s, 0, 0, 125, '#ff7ad8', 5),
    (s) => crystals(s, 0, 0, 100, '#5ce0ff', 8) + sparkle(-24, -132, 18) + sparkle(30, -150, 11),
  ],
};

/**
 * The things of a world share one sheet, 880 × 240 for four of them. Each draw gets that same
 * sheet, so what it defines there is at hand when the sheet is turned into text.
 */
function strip(things: Draw[]) {
  const sheet = createSheet(CELL.width * things.length, CELL.height);
  // One string serves for every cell. It stands before the thing's markup and so lies under its
  // foot, a little to the right.
  const shadow = path(circle(8, 0, 32, 8), '#0a0618', { opacity: 0.3 });
  // Half a cell is added to set the origin in the middle: the four things stand at x = 110, 330,
  // 550 and 770, with 20 pixels left under the foot.
  sheet.add(...things.map((draw, i) => at((i + 0.5) * CELL.width, CELL.foot, shadow + draw(sheet))));
  return sheet.toString();
}

function flag() {
  const sheet = createSheet(128, 192);
  const edge = { stroke: '#3a1606', width: 4 };
  const gold = sheet.linear(['#fff6c8', '#ffcf4a', '#c47c14'], { angle: 0 });
  // Ten points, 36 degrees apart, on radii of 22 and 9.5 by turns, make the five tips. Because y
  // runs downwards, the cosine is subtracted and the first tip points up: point 0 is 58.0 40.0,
  // point 1 is 63.6 54.3.
  const star = Array.from({ length: 10 }, (_, i) => {
    const [angle, r] = [(i * Math.PI) / 5, i % 2 ? 9.5 : 22];
    return `${(58 + Math.sin(angle) * r).toFixed(1)} ${(62 - Math.cos(angle) * r).toFixed(1)}`;
  });
  // The cloth begins at x = 22 and the pole covers 15 to 25, so the pole must come after the cloth
  // to hide its edge. The knob comes last and covers the pole's upper end.
  sheet.add(
    path(circle(24, 182, 18, 6), '#0a0618', { opacity: 0.35 }),
    path(
      'M22 28Q48 18 72 30T122 36L104 66L120 98Q96 106 72 94T22 92Z',
      sheet.linear(['#c4183f', '#ff5470', '#d42a55', '#8f1238'], { angle: 0 }),
      { stroke: '#ffd36b', width: 5 },
    ),
    path(`M${star.join('L')}Z`, gold, { ...edge, width: 2.5 }),
    path('M15 18H25V182H15Z', gold, edge),
    path(circle(20, 15, 10), gold, edge),
  );
  return sheet.toString();
}

/**
 * Maps file paths to pictures. Here svg is a function, so nothing is drawn until it is called. The
 * flag's size is written both here and in its sheet, and the two must agree.
 */
export const waymarkPictures = {
  ...Object.fromEntries(
    Object.entries(WAYMARKS).map(([world, things]) => [
      `levels/campaign/${world}/waymarks.png`,
      { width: CELL.width * things.length, height: CELL.height, palette: true, svg: () => strip(things) },
    ]),
  ),
  'levels/campaign/step_flag.png': { width: 128, height: 192, palette: true, svg: flag },
};
