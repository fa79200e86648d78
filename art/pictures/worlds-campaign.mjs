/** The worlds of the campaign and the arenas of the other modes. */
import { worldPictures } from '../kit/worlds/set.mjs';
import { forest } from '../kit/worlds/themes/forest.mjs';

export const pictures = { ...worldPictures('campaign/forest', forest, { first: true, onRoute: true }) };
