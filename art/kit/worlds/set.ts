/** All pictures that a world's folder holds, from its theme. */

import { painting } from '../painter/paint';
import { type Backdrop, STAGE } from '../painter/scene';
import { createSheet, type Draw } from '../svg';
import { FRAME, type FramedWorld, frame } from './frame';
import { ISLAND, inDarkness, inMist, type Land, STEP, step } from './islands';
import { type Lettering, LOGO, logo } from './logo';
import { HUD_PANELS, hudPanel, inventoryPanel, lostPanel, missionPanel, wonBanner } from './parts';
import { textPlaces } from './text-places';

/** map: the world as an island; stone: what lies on the edge of its floating stones */
export type Theme = FramedWorld & {
  logo: Lettering;
  backdrop: Backdrop;
  land: Land;
  map: Draw;
  stone?: Draw;
};

/**
 * @param folder under levels/
 * @param options first: the first level needs it; onRoute: the campaign's map also shows it before it is
 * reached
 */
export function worldPictures(
  folder: string,
  theme: Theme,
  { first, onRoute }: { first?: boolean; onRoute?: boolean } = {},
) {
  const onSheet =
    ({ width, height }: { width: number; height: number }, draw: Draw) =>
    () => {
      const sheet = createSheet(width, height);
      sheet.add(draw(sheet));
      return sheet.toString();
    };
  const places = textPlaces(folder);
  const tallPanel = { width: 800, height: 1280, svg: () => missionPanel(theme, places) };
  const table = {
    'background.jpg': { ...STAGE, quality: 82, paint: () => painting(theme.backdrop) },
    'frame.png': { ...FRAME, svg: onSheet(FRAME, (sheet) => frame(sheet, theme)) },
    'logo.png': { ...LOGO, svg: () => logo(theme.logo, theme.edge) },
    ...Object.fromEntries(
      Object.entries(HUD_PANELS).map(([name, [width, height]]) => [
        `${name}.png`,
        { width, height, svg: () => hudPanel(theme, name as keyof typeof HUD_PANELS, places) },
      ]),
    ),
    'missions.png': tallPanel,
    'stats.png': tallPanel,
    'inventory.png': { width: 800, height: 800, svg: () => inventoryPanel(theme, places) },
    'level_completed.png': { width: 1200, height: 900, svg: () => wonBanner(theme) },
    'gameover.png': { width: 1200, height: 1000, svg: () => lostPanel(theme) },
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
