/**
 * The ten legendary creatures as busts of 256 × 256 that look out of the picture, each with a firm dark line:
 *
 *   put(sheet, creatures.kraken, { x: 256, y: 250, size: 380 })
 */
import { kraken, leviathan, minotaur, phoenix, yeti } from './creatures/beasts.mjs';
import { anubis, ent, golem, medusa, ziraroz } from './creatures/beings.mjs';

/** @typedef {import('./svg.mjs').Sheet} Sheet */

/** @type {Record<string, (sheet: Sheet) => string>} */
export const creatures = { minotaur, ent, anubis, yeti, kraken, phoenix, medusa, golem, leviathan, ziraroz };
