/*
 * Checks that the shipped levels can be decoded, and has autoplay try the first campaign to
 * measure how hard it is. The campaign is encoded first and then read entry by entry into
 * levelEntry, which the rules play from.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { decodeClassicLevels, encodeClassicLevels } from '../../app/scripts/rules/classic/campaign-file.ts';
import { LEVEL_ENTRY_BYTES, LEVELS_HEADER_BYTES } from '../../app/scripts/rules/classic/dos-formats.ts';
import { SHIPPED_LEVELS } from '../bundle.ts';
import { autoplay } from '../game/rules/autoplayer.fixture.ts';
import { levelEntry, levelSeconds } from '../game/rules/level.ts';
import { secondsLeft } from '../game/rules/play.ts';
import { firstCampaign } from './first-campaign.ts';

const TRIES = 40;
/**
 * With no starting value, reduce throws on an empty list, so a world without levels fails the
 * test.
 */
const average = (values: number[]) => values.reduce((sum, value) => sum + value) / values.length;

test('the shipped file is a campaign', () => {
  expect(decodeClassicLevels(readFileSync(SHIPPED_LEVELS)).worlds).toHaveLength(4);
});

test('a plain player can win each of the 38 levels, with less of the clock to spare at each door', () => {
  const file = encodeClassicLevels(firstCampaign());
  let at = LEVELS_HEADER_BYTES;
  const tryNextLevel = () => {
    levelEntry.set(file.subarray(at, at + LEVEL_ENTRY_BYTES));
    at += LEVEL_ENTRY_BYTES;
    // Each level gets the same 40 seeds, so the result can be repeated. A lost try counts as 0 and
    // lowers the average.
    const spare = Array.from({ length: TRIES }, (_, seed) =>
      autoplay(seed * 7919) ? secondsLeft(0) / levelSeconds() : 0,
    );
    return { won: spare.filter(Boolean).length / TRIES, spare: average(spare) };
  };
  // The levels must be visited in the order of the file, because each call moves on by one entry.
  const doors = firstCampaign().worlds.map(({ levels }) => levels.map(tryNextLevel));
  const spare = doors.map((levels) => average(levels.map((level) => level.spare)));
  expect(doors.map((levels) => levels.length)).toEqual([10, 8, 10, 10]);
  expect(doors[0][0].won).toBe(1);
  expect(Math.min(...doors.flat().map(({ won }) => won))).toBeGreaterThan(0.5);
  // Equal averages at neighbouring doors would pass; only a rise fails.
  expect(spare).toEqual(spare.toSorted((a, b) => b - a));
});
