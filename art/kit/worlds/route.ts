/** What the campaign's map shares between the worlds: stones without a world, and the book's last pages. */

import { dawnBackdrop } from '../backdrops/dawn';
import { METALS } from '../materials';
import { gemstone, sparkle } from '../motifs';
import { painting } from '../painter/paint';
import { STAGE } from '../painter/scene';
import { roundRect } from '../shapes';
import { createSheet, group, type Sheet } from '../svg';
import { STEP, step } from './islands';
import { cornered, panel, trimLine } from './panels';
import { aura, cornerPlate } from './props';

/**
 * The colour is given first and the sheet later, because step() gets no sheet from its caller,
 * only a function that needs one.
 */
const veil = (colour: string) => (sheet: Sheet) =>
  group(aura(sheet, 60, colour, 0.5), { x: 128, y: 56, scale: [1.5, 0.6] }) +
  [
    [62, 50, 9],
    [186, 46, 7],
    [150, 74, 6],
  ]
    .map(([x, y, r]) => sparkle(x, y, r, '#d8c8ff', 0.8))
    .join('');

/** In the order of the worlds. */
const STONES = ['#2ed573', '#ffb84d', '#74dfff', '#ff6b81', '#ee5a24', '#00b894', '#b87333', '#6c5ce7'];

/** A window: each page of the ending has another land behind it. */
function endgamePanel() {
  const sheet = createSheet(1500, 940);
  const royal = {
    walls: {
      material: 'stone' as const,
      colour: '#3a3438',
      joint: 'solid' as const,
      surface: { grain: 0.2, shine: 0.3, gloss: 16 },
    },
    trim: METALS.gold,
    field: '#150a30',
    edge: '#0c0808',
    accent: '#a878ff',
    emblem: (s: Sheet) => gemstone(s, 0, 0, 62, '#e31b3d'),
    corner: (s: Sheet) => cornerPlate(s, { size: 84, gem: '#a12bd4' }),
  };
  // This outline serves below both as the hole in the clip and as the course of the trim line, so
  // the two move together. It spans x 74 to 1426 and y 80 to 870.
  const opening = roundRect(74, 80, 1352, 790, 28);
  const rim = panel(
    sheet,
    royal,
    { x: 22, y: 34, w: 1456, h: 884 },
    { rim: [46, 52, 48, 52], r: 46, corner: 0, emblem: 0, trim: 12, seed: 2 },
  );
  // Drawn from back to front. Only the rim is translucent; trim, corners, emblem and stones lie
  // outside its group and stay solid. Under the evenodd rule the opening lies inside two outlines,
  // so the clip cuts it out. The upper stones skip the middle for the emblem: x runs from 238 to
  // 622, then from 878 to 1262. The lower row has no gap and runs evenly from 302 to 1198.
  sheet.add(
    // Smoked stone, through which each land's colour shows.
    group(rim, { opacity: 0.74, clip: sheet.clip(`M0 0H1500V940H0Z${opening}`, 'evenodd') }),
    trimLine(sheet, royal, opening, 9),
    cornered(sheet, royal, { x: 26, y: 38, w: 1448, h: 876 }, 1.25),
    group(royal.emblem(sheet), { x: 750, y: 46, scale: 0.42 }),
    ...STONES.map((colour, i) => gemstone(sheet, 750 + (i < 4 ? i - 4 : i - 3) * 128, 57, 13, colour)),
    ...STONES.map((colour, i) => gemstone(sheet, 750 + (i - 3.5) * 128, 894, 13, colour)),
  );
  return sheet.toString();
}

/**
 * Keys are the paths of the pictures. Each svg or paint is a function, so loading this table draws
 * nothing; the size stands beside it and can be read without drawing.
 */
export const routePictures = {
  'levels/campaign/step_mistery.png': {
    ...STEP,
    palette: true,
    svg: () => step({ rock: '#35255f', ground: '#5a45a4', lip: '#463488', air: '#5a45a8' }, veil('#b49cff')),
  },
  'levels/campaign/step_dark.png': {
    ...STEP,
    palette: true,
    svg: () => step({ rock: '#1c1a2e', ground: '#2e2c48', lip: '#25233c' }),
  },
  'levels/campaign/step_placeholder.png': {
    ...STEP,
    palette: true,
    svg: () => step({ rock: '#6a6a7c', ground: '#9c9cb0', lip: '#83839a' }),
  },
  'levels/campaign/endgame_panel.png': { width: 1500, height: 940, palette: true, svg: endgamePanel },
  'levels/campaign/endgame_dawn.jpg': { ...STAGE, quality: 82, paint: () => painting(dawnBackdrop) },
};
