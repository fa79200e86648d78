/**
 * Things beyond the board, for menus, cards and medals; like `items`, each drawn into a box of 256 × 256 with a firm
 * dark line around it:
 *
 *   sheet.add(emblems.trophy(sheet));
 *   put(sheet, (s) => emblems.shield(s, { colour: '#2686ff' }), { x: 256, y: 250, size: 320 });
 */

import { bull, mushroom, owl, snail } from './emblems/beasts.mjs';
import {
  bolt,
  clock,
  crystalBall,
  eye,
  fire,
  flag,
  key,
  magnifier,
  mirror,
  padlock,
  shield,
  wings,
} from './emblems/charms.mjs';
import {
  board,
  card,
  claw,
  die,
  flail,
  hand,
  hole,
  machine,
  parachute,
  pixelHeart,
  wrench,
} from './emblems/games.mjs';
import {
  backpack,
  campaignEditor,
  credits,
  globe,
  joystick,
  levelEditor,
  map,
  medal,
  pencil,
  settings,
  sword,
  swords,
  target,
  together,
  trophy,
} from './emblems/menu.mjs';
import { arrowSign, back, play, swap } from './emblems/signs.mjs';
import { cogs, oak, planet, pyramid, shell, snowflake, temple, volcano } from './emblems/worlds.mjs';

export { wing } from './emblems/charms.mjs';
export { EDGE, rimmed } from './emblems/rim.mjs';
export { figures } from './emblems/signs.mjs';

export const emblems = {
  play,
  back,
  arrow: arrowSign,
  swap,
  map,
  target,
  sword,
  swords,
  together,
  globe,
  joystick,
  backpack,
  medal,
  trophy,
  settings,
  pencil,
  levelEditor,
  campaignEditor,
  credits,
  shield,
  eye,
  clock,
  crystalBall,
  die,
  key,
  padlock,
  magnifier,
  mirror,
  bolt,
  wings,
  mushroom,
  flail,
  wrench,
  claw,
  owl,
  bull,
  parachute,
  card,
  hand,
  board,
  machine,
  snail,
  oak,
  pyramid,
  snowflake,
  shell,
  volcano,
  temple,
  cogs,
  planet,
  fire,
  flag,
  hole,
  pixelHeart,
};
