/*
 * Gathers the composers of all looping tracks into one table and maps world keys to its entries. A
 * name that comes in as plain text goes through the type guard before it indexes the table, while
 * the world map yields names the compiler has already checked.
 */
import { composeDeathmatch } from './deathmatch';
import { composeDesert } from './desert';
import { composeEnding } from './ending';
import { composeForest } from './forest';
import { composeHero } from './hero';
import { composeIce } from './ice';
import { composeInferno } from './inferno';
import { composeMain } from './main';
import { composeOcean } from './ocean';
import { composeRuins } from './ruins';
import type { Compose } from './score';
import { composeSpace } from './space';
import { composeSteampunk } from './steampunk';
import { composeVolcano } from './volcano';

interface Track {
  compose: Compose;
  /**
   * Length of one pass. It is kept by hand and has to match what `compose` schedules: tracks built
   * with `inHalves` fill 2 * 16 = 32 bars.
   */
  bars: number;
}

/**
 * `TRACKS` is a record over this union, so a new name does not compile until it has an entry
 * there.
 */
export type TrackName =
  | 'main'
  | 'forest'
  | 'desert'
  | 'ice'
  | 'volcano'
  | 'ocean'
  | 'ruins'
  | 'steampunk'
  | 'space'
  | 'hero'
  | 'deathmatch'
  | 'inferno'
  | 'ending';

/** Every looping track, in the order in which they are listed. */
export const TRACKS: Readonly<Record<TrackName, Track>> = {
  main: { compose: composeMain, bars: 16 },
  forest: { compose: composeForest, bars: 32 },
  desert: { compose: composeDesert, bars: 32 },
  ice: { compose: composeIce, bars: 32 },
  volcano: { compose: composeVolcano, bars: 32 },
  ocean: { compose: composeOcean, bars: 32 },
  ruins: { compose: composeRuins, bars: 32 },
  steampunk: { compose: composeSteampunk, bars: 32 },
  space: { compose: composeSpace, bars: 32 },
  hero: { compose: composeHero, bars: 32 },
  deathmatch: { compose: composeDeathmatch, bars: 64 },
  inferno: { compose: composeInferno, bars: 96 },
  ending: { compose: composeEnding, bars: 16 },
};

export function isTrackName(name: string): name is TrackName {
  // Looks at own keys only; with `in`, an inherited name such as `toString` would pass as a track.
  return Object.hasOwn(TRACKS, name);
}

/** The track of a world, by the world's key; every other key has the main theme. */
export const WORLD_TRACK: Readonly<Record<string, TrackName>> = {
  forest: 'forest',
  desert: 'desert',
  ice: 'ice',
  volcano: 'volcano',
  ocean: 'ocean',
  ruins: 'ruins',
  machine: 'steampunk',
  cosmic: 'space',
  hero: 'hero',
  deathmatch: 'deathmatch',
  inferno: 'inferno',
};
