/** All pictures that a world's folder holds, from its theme. */
import { createSheet } from '../svg.mjs';
import { FRAME, frame } from './frame.mjs';
import { ISLAND, inDarkness, inMist, STEP, step } from './islands.mjs';
import { LOGO, logo } from './logo.mjs';
import { HUD_PANELS, hudPanel, inventoryPanel, lostPanel, missionPanel, wonBanner } from './parts.mjs';
import { SCENE } from './scenery.mjs';
import { textPlaces } from './text-places.mjs';

/**
 * @typedef {import('./frame.mjs').FramedWorld & {
 *   logo: import('./logo.mjs').Lettering,
 *   background: (sheet: import('../svg.mjs').Sheet) => void,
 *   land: import('./islands.mjs').Land,
 *   map: (sheet: import('../svg.mjs').Sheet) => string,
 *   stone?: (sheet: import('../svg.mjs').Sheet) => string,
 * }} Theme  map: the world as an island; stone: what lies on the edge of its floating stones
 */

/**
 * @param {string} folder under levels/
 * @param {Theme} theme
 * @param {{ first?: boolean, onRoute?: boolean }} [options]  first: the first level needs it; onRoute: the campaign's map
 *   also shows it before it is reached
 */
export function worldPictures(folder, theme, { first, onRoute } = {}) {
  const onSheet =
    ({ width, height }, draw) =>
    () => {
      const sheet = createSheet(width, height);
      const markup = draw(sheet);
      if (markup) sheet.add(markup);
      return sheet.toString();
    };
  const inferno = folder.endsWith('inferno');
  const places = textPlaces(folder);
  const table = {
    // The game blurs it: drawn smaller, it comes sooner and nobody sees it.
    'background.jpg': { ...SCENE, oversample: 0.6, quality: 82, svg: onSheet(SCENE, theme.background) },
    'frame.png': { ...FRAME, svg: onSheet(FRAME, (sheet) => frame(sheet, theme)) },
    'logo.png': { ...LOGO, svg: () => logo(theme.logo, theme.edge) },
    ...Object.fromEntries(
      Object.entries(HUD_PANELS).map(([name, [width, height]]) => [
        `${name}.png`,
        { width, height, svg: () => hudPanel(theme, /** @type {keyof typeof HUD_PANELS} */ (name), places) },
      ]),
    ),
    ...Object.fromEntries(
      ['missions.png', 'stats.png'].map((name) => [
        name,
        { width: 800, height: 1280, svg: () => missionPanel(theme, places) },
      ]),
    ),
    'inventory.png': { width: 800, height: 800, svg: () => inventoryPanel(theme, places) },
    'level_completed.png': { width: 1200, height: 900, svg: () => wonBanner(theme) },
    'gameover.png': { width: 1200, height: 1000, svg: () => lostPanel(theme, { text: !inferno }) },
    'map.png': { ...ISLAND, svg: onSheet(ISLAND, theme.map) },
    ...(onRoute && {
      'map_dark.png': { ...ISLAND, svg: onSheet(ISLAND, (sheet) => inDarkness(sheet, theme.map(sheet))) },
      'map_mistery.png': { ...ISLAND, svg: onSheet(ISLAND, (sheet) => inMist(sheet, folder.length)) },
      'step.png': { ...STEP, svg: () => step(theme.land, theme.stone) },
    }),
  };
  // Nobody sees that a PNG has 256 colours, and there are hundreds of them.
  return Object.fromEntries(
    Object.entries(table).map(([name, picture]) => [
      `levels/${folder}/${name}`,
      { palette: name.endsWith('.png'), ...picture, ...(first && { first }) },
    ]),
  );
}
