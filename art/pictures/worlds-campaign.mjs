/** The worlds of the campaign, the way between them, and the arenas of the other modes. */
import { routePictures } from '../kit/worlds/route.mjs';
import { worldPictures } from '../kit/worlds/set.mjs';
import { cosmic } from '../kit/worlds/themes/cosmic.mjs';
import { deathmatch } from '../kit/worlds/themes/deathmatch.mjs';
import { desert } from '../kit/worlds/themes/desert.mjs';
import { forest } from '../kit/worlds/themes/forest.mjs';
import { ice } from '../kit/worlds/themes/ice.mjs';
import { inferno } from '../kit/worlds/themes/inferno.mjs';
import { machine } from '../kit/worlds/themes/machine.mjs';
import { ocean } from '../kit/worlds/themes/ocean.mjs';
import { ruins } from '../kit/worlds/themes/ruins.mjs';
import { survival } from '../kit/worlds/themes/survival.mjs';
import { volcano } from '../kit/worlds/themes/volcano.mjs';

/**
 * Each key doubles as the folder name under campaign/, so renaming one moves that world's
 * pictures.
 */
const campaign = { forest, desert, ice, ocean, volcano, ruins, machine, cosmic, inferno };

/**
 * Each theme yields its own map of pictures, and Object.assign folds the nine into one. Only the
 * forest gets first: true, while all nine are marked onRoute; the two arenas pass no options. If
 * two maps shared a key, the later one would win, with routePictures last.
 */
export const pictures = {
  ...Object.assign(
    {},
    ...Object.entries(campaign).map(([name, theme]) =>
      worldPictures(`campaign/${name}`, theme, { first: name === 'forest', onRoute: true }),
    ),
  ),
  ...worldPictures('deathmatch', deathmatch),
  ...worldPictures('survival', survival),
  ...routePictures,
};
