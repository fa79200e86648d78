/** The worlds of the campaign, the way between them, and the arenas of the other modes. */
import { routePictures } from '../kit/worlds/route';
import { worldPictures } from '../kit/worlds/set';
import { cosmic } from '../kit/worlds/themes/cosmic';
import { deathmatch } from '../kit/worlds/themes/deathmatch';
import { desert } from '../kit/worlds/themes/desert';
import { forest } from '../kit/worlds/themes/forest';
import { ice } from '../kit/worlds/themes/ice';
import { inferno } from '../kit/worlds/themes/inferno';
import { machine } from '../kit/worlds/themes/machine';
import { ocean } from '../kit/worlds/themes/ocean';
import { ruins } from '../kit/worlds/themes/ruins';
import { survival } from '../kit/worlds/themes/survival';
import { volcano } from '../kit/worlds/themes/volcano';
import { waymarkPictures } from '../kit/worlds/waymarks';

/**
 * The shorthand keys become path parts, as in campaign/ice, so a theme's variable name here
 * decides where its pictures belong.
 */
const campaign = { forest, desert, ice, ocean, volcano, ruins, machine, cosmic, inferno };

/**
 * The nine campaign maps are merged first, then the arenas, the route and the waymarks; on an
 * equal key the later entry replaces the earlier. The test on the name gives first: true to the
 * forest alone, so renaming that key would leave no world with it.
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
  ...waymarkPictures,
};
