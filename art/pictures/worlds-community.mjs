/** The worlds that players build their levels in. */

import { packTheme } from '../kit/worlds/pack.mjs';
import { culture } from '../kit/worlds/packs/culture.mjs';
import { materialPacks } from '../kit/worlds/packs/materials.mjs';
import { nature } from '../kit/worlds/packs/nature.mjs';
import { places } from '../kit/worlds/packs/places.mjs';
import { play } from '../kit/worlds/packs/play.mjs';
import { worldPictures } from '../kit/worlds/set.mjs';

/**
 * Pack names must differ across the five groups, since a later group replaces an equal name from
 * an earlier one.
 */
const packs = { ...nature, ...materialPacks, ...places, ...culture, ...play };

/**
 * The empty object receives the merged entries; without it they would be written into the first
 * world's map.
 */
export const pictures = Object.assign(
  {},
  ...Object.entries(packs).map(([name, pack]) => worldPictures(`community/${name}`, packTheme(pack))),
);
