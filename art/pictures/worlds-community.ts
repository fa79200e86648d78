/** The worlds that players build their levels in. */

import { packTheme } from '../kit/worlds/pack';
import { culture } from '../kit/worlds/packs/culture';
import { materialPacks } from '../kit/worlds/packs/materials';
import { nature } from '../kit/worlds/packs/nature';
import { places } from '../kit/worlds/packs/places';
import { play } from '../kit/worlds/packs/play';
import { worldPictures } from '../kit/worlds/set';

/**
 * The groups merge into one map by pack name; a name used twice keeps only the pack from the later
 * group.
 */
const packs = { ...nature, ...materialPacks, ...places, ...culture, ...play };

/**
 * packTheme turns each pack into the theme that worldPictures takes, and the pack's key completes
 * the path after community/.
 */
export const pictures = Object.assign(
  {},
  ...Object.entries(packs).map(([name, pack]) => worldPictures(`community/${name}`, packTheme(pack))),
);
