/**
 * Things beyond the board, for menus, cards and medals; like `items`, each drawn into a box of 256 × 256 with a firm
 * dark line around it:
 *
 *   sheet.add(emblems.trophy(sheet));
 *   put(sheet, (s) => emblems.shield(s, { colour: '#2686ff' }), { x: 256, y: 250, size: 320 });
 */

import { bull, mushroom, owl, snail } from './emblems/beasts';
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
} from './emblems/charms';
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
} from './emblems/games';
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
} from './emblems/menu';
import { arrowSign, back, play, swap } from './emblems/signs';
import { cogs, oak, planet, pyramid, shell, snowflake, temple, volcano } from './emblems/worlds';

export { wing } from './emblems/charms';
export { EDGE, rimmed } from './emblems/rim';
export { figures } from './emblems/signs';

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
