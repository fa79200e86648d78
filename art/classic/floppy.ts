/** The disk from the drawer, 1218 x 1292: a label on squared paper, written by hand. */
import { metal, paper, plastic } from '../kit/materials';
import { createSheet, group, path, scatter } from '../kit/svg';
import { bitmapMarkup } from './bitmap';
import { roundedBox } from './cabinet';
import { LOGO_LINE } from './logo';
import { oval } from './relief';
import { drawTile } from './tiles';

/**
 * The added box is a hole, because drawFloppy fills this path by the even-odd rule. Its mirror
 * image at x 1102 has the same size but is painted dark, not cut out.
 */
const SHELL = `M60 20H1110L1198 108V1232Q1198 1272 1158 1272H60Q20 1272 20 1232V60Q20 20 60 20Z${roundedBox(58, 1130, 58, 52, 4)}`;
/**
 * The dark rim, the paper, the clip and the browned edge all use this one path, so they stay
 * aligned when it moves.
 */
const LABEL = roundedBox(150, 540, 918, 716, 26);
/** "QX3  1993" */
const SECOND_LINE =
  `${oval(26, 36, 25, 35)}M30 52l26 28M76 2l46 70M122 0l-48 72M146 8q44-20 38 12q-4 12-22 14q34 2 24 26q-12 20-42 4` +
  `M330 18l20-18v72${oval(398, 20, 19)}M417 20q2 40-26 52${oval(460, 21, 19)}M479 21q2 40-26 52M504 8q44-20 38 12q-4 12-22 14q34 2 24 26q-12 20-42 4`;

export function drawFloppy(): string {
  const sheet = createSheet(1218, 1292);
  // Scratches and tile angles draw on this one sequence, four draws for each scratch and then one
  // for each tile, so changing the number of scratches also turns the tiles.
  const next = scatter(93);
  // A scale of 16 moves a point by at most 8 units either way, and the fixed seed keeps the wobble
  // the same each time.
  const shaky = sheet.filter(
    '<feTurbulence type="fractalNoise" baseFrequency="0.014" numOctaves="2" seed="4"/><feDisplacementMap in="SourceGraphic" scale="16" xChannelSelector="R" yChannelSelector="G"/>',
  );
  // The upright lines end at x 1060, inside the label. The level ones run on to y 1450, past its
  // lower edge at 1256, and the clip cuts off the last five.
  const squares = Array.from(
    { length: 21 },
    (_, line) => `M${160 + line * 45} 540v716M150 ${550 + line * 45}h918`,
  );
  const scratches = Array.from(
    { length: 36 },
    () => `M${40 + next() * 1100} ${40 + next() * 480}l${next() * 120 - 60} ${next() * 40 - 20}`,
  );
  // Painted from first to last: the print, the ring, the writing, the tiles, then the browning
  // that darkens them all towards the edge.
  const onLabel = [
    path(squares.join(''), 'none', { stroke: '#6c98b8', opacity: 0.35 }),
    path('M150 540h918v84h-918z', '#c8402c', { opacity: 0.85 }),
    path(oval(960, 1170, 150), 'none', { stroke: '#7a4a14', width: 14, opacity: 0.2, filter: shaky }),
    group(
      [
        group(path(LOGO_LINE, 'none', { stroke: '#1c2a78', width: 4 }), {
          x: 215,
          y: 705,
          scale: [2.85, 3.6],
          turn: -1.5,
        }),
        group(path(SECOND_LINE, 'none', { stroke: '#1c2a78', width: 8 }), { x: 340, y: 915, turn: -2 }),
      ],
      { filter: shaky },
    ),
    ...[1, 4, 5, 5].map((tile, place) =>
      group(bitmapMarkup(drawTile(0, tile)), {
        x: 330 + place * 146,
        y: 1070,
        scale: 8,
        turn: next() * 14 - 7,
        opacity: 0.92,
      }),
    ),
    path(
      LABEL,
      sheet.radial(
        [
          [0.55, '#8a5a14', 0],
          [1, '#8a5a14', 0.4],
        ],
        { r: 0.75 },
      ),
    ),
  ];
  // The order matters: the dark recess shows through the window in the metal, and the paper covers
  // the inner half of the 22 wide outline, which leaves a rim of 11.
  sheet.add(
    plastic(sheet, SHELL, { colour: '#27346e', rule: 'evenodd' }),
    path(roundedBox(220, 22, 740, 440, 22), '#141c44', { stroke: '#3c4c94', width: 4 }),
    metal(sheet, roundedBox(330, 16, 620, 432, 20) + roundedBox(720, 76, 140, 316, 10), {
      colour: '#b4bac6',
      brushed: 1,
      rule: 'evenodd',
    }),
    path('M86 70l34 56h-20v50h-28v-50h-20z', '#141c44'),
    path(roundedBox(1102, 1130, 58, 52, 4), '#080a1c'),
    path(scratches.join(''), 'none', { stroke: '#fff', opacity: 0.12 }),
    path(LABEL, 'none', { stroke: '#141c44', width: 22 }),
    paper(sheet, LABEL, { colour: '#efe4c4' }),
    group(onLabel, { clip: sheet.clip(LABEL) }),
  );
  return sheet.toString();
}
