/**
 * The ten legendary creatures as busts of 256 × 256 that look out of the picture, each with a firm dark line:
 *
 *   put(sheet, creatures.kraken, { x: 256, y: 250, size: 380 })
 */
import { kraken, leviathan, minotaur, phoenix, yeti } from './creatures/beasts';
import { anubis, ent, golem, medusa, ziraroz } from './creatures/beings';
import type { Sheet } from './svg';

export const creatures: Record<string, (sheet: Sheet) => string> = {
  minotaur,
  ent,
  anubis,
  yeti,
  kraken,
  phoenix,
  medusa,
  golem,
  leviathan,
  ziraroz,
};
