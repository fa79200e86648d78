/*
 * Pins which world achievement a finished level earns, and which ones can be derived from saved
 * progress.
 */
import { expect, it } from 'vitest';
import type { LevelProgressEntry } from '../rules/profile-progress';
import { campaignAchievementsFromProgress, completedCampaignWorld } from './world-achievements';

/**
 * World 1 has two levels, world 2 has no list and needs the fallback of 8, and world 3 has ten, so
 * its level 8 earns nothing.
 */
const worlds = [{ levels: [{}, {}] }, {}, { levels: Array(10).fill({}) }];

it.each([
  [{ world: 3, level: 10 }, 'campaign', 'WORLD_3'],
  [{ world: 3, level: 8 }, 'campaign', null],
  [{ world: 2, level: 8 }, 'coop', 'COOP_WORLD_2'],
  [{ world: '1', level: 2 }, 'versus', 'VERSUS_WORLD_1'],
  [{ world: 9, level: 8 }, 'campaign', null],
  [{ world: 'deathmatch', level: 1 }, 'versus', null],
] as const)('%o in mode %s earns %s', (config, mode, award) => {
  expect(completedCampaignWorld(config, worlds, 8, mode)).toBe(award);
});

it('finds in saved progress what it proves', () => {
  const earned = (entry: LevelProgressEntry, known: typeof worlds | null = worlds) =>
    campaignAchievementsFromProgress({ levels: { a: { type: 'campaign', ...entry } } }, known);
  // Having played in world 4 proves worlds 1 to 3, not world 4 itself.
  expect(earned({ worldNumber: 4, timesPlayed: 1 })).toEqual(['WORLD_1', 'WORLD_2', 'WORLD_3']);
  expect(earned({ worldNumber: 1, levelNumber: 2, timesCompleted: 1 })).toEqual(['FIRST_LEVEL', 'WORLD_1']);
  // Without world data the last level is unknown, so only FIRST_LEVEL remains.
  expect(earned({ worldNumber: 1, levelNumber: 2, timesCompleted: 1 }, null)).toEqual(['FIRST_LEVEL']);
  expect(earned({ worldNumber: 4, timesPlayed: 1, mode: 'practice_campaign' })).toEqual([]);
});
