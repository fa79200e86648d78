import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { decodeClassicLevels, encodeClassicLevels } from '../../app/scripts/rules/classic/campaign-file.ts';
import { LEVEL_ENTRY_BYTES, LEVELS_HEADER_BYTES } from '../../app/scripts/rules/classic/dos-formats.ts';
import { SHIPPED_LEVELS } from '../bundle.ts';
import { autoplay } from '../game/rules/autoplayer.fixture.ts';
import { levelEntry } from '../game/rules/level.ts';
import { firstCampaign } from './first-campaign.ts';

const TRIES = 40;

test('the shipped file is a campaign', () => {
  expect(decodeClassicLevels(readFileSync(SHIPPED_LEVELS)).worlds).toHaveLength(4);
});

test('a plain player can win each of the 38 levels, and finds each door harder than the last', () => {
  const file = encodeClassicLevels(firstCampaign());
  let at = LEVELS_HEADER_BYTES;
  const shareWon = () => {
    levelEntry.set(file.subarray(at, at + LEVEL_ENTRY_BYTES));
    at += LEVEL_ENTRY_BYTES;
    return Array.from({ length: TRIES }, (_, seed) => autoplay(seed * 7919)).filter(Boolean).length / TRIES;
  };
  const doors = firstCampaign().worlds.map(({ levels }) => levels.map(shareWon));
  const averages = doors.map((shares) => shares.reduce((sum, share) => sum + share) / shares.length);
  expect(doors.map((shares) => shares.length)).toEqual([10, 8, 10, 10]);
  expect(doors[0][0]).toBe(1);
  expect(Math.min(...doors.flat())).toBeGreaterThanOrEqual(0.2);
  expect(averages).toEqual(averages.toSorted((a, b) => b - a));
});
