/*
 * Checks how played seconds are counted, estimated and written, and how often a survivor's rank is
 * shown. Frame times are passed in by hand, so no test waits for a real clock, and the state
 * object lets a test pause the run.
 */
import { expect, test, vi } from 'vitest';
import type { CampaignData } from '../campaign/campaign-data-types';
import { createRankDisplayCadence, createRankingDuration } from './ranking-duration';

function createClock(campaign: CampaignData | null = null) {
  const state = { isActive: true };
  const duration = createRankingDuration({
    performance: { now: () => 0 },
    isActive: () => state.isActive,
    levelsPerWorld: 8,
    campaignData: () => campaign,
  });
  return { state, duration };
}

test('counts played time only, and a slow frame as one second', () => {
  const { state, duration } = createClock();
  expect(duration.currentSeconds()).toBe(1);
  // The first frame only marks the start. Then come 0.5 s and 0.5 s, and the gap of 5 s counts as
  // 1: together 2.
  for (const time of [1000, 1500, 2000, 7000]) duration.accumulate(time);
  expect(duration.elapsedSeconds).toBe(2);
  state.isActive = false;
  duration.accumulate(8000);
  state.isActive = true;
  // The paused frame made the counter forget its last frame, so 600,000 only marks a new start and
  // 601,000 adds one second.
  for (const time of [600_000, 601_000]) duration.accumulate(time);
  expect(duration.currentSeconds()).toBe(3);
  duration.restore(90.5);
  expect(duration.elapsedSeconds).toBe(90.5);
});

const levels = (count: number, timeMs = 0) => Array.from({ length: count }, () => ({ timeMs }));

test.each([
  [
    'unlimited levels',
    { worlds: [{ levels: levels(8) }, { levels: levels(8) }] },
    { world: 2, level: 3 },
    1287,
  ],
  ['no campaign', null, { world: 2, level: 3 }, 1287],
  ['time limits', { worlds: [{ levels: levels(2, 100_000) }] }, { world: 1, level: 2 }, 130],
  [
    'another game’s record',
    { worlds: [{ levels: levels(2, 9e6) }] },
    { world: 1, level: 1, gameId: 'Old' },
    117,
  ],
  ['a record without a place', null, { world: 0, level: 3 }, 0],
  ['a recorded time', null, { world: 1, level: 1, durationSeconds: 42.8 }, 42],
])('estimates by %s', (_, campaign, row, seconds) => {
  expect(createClock(campaign).duration.rankingSeconds(row)).toBe(seconds);
});

test('writes minutes for most and seconds for survivors', () => {
  const { formatMinutes, formatSurvival } = createClock().duration;
  // 90 s are 1.5 minutes and round up to 2; 29 s would round to 0 but are raised to 1.
  expect([90, 29, 0, Number.NaN].map(formatMinutes)).toEqual(['2 min', '1 min', '', '']);
  expect([125, 3660.9, 0].map(formatSurvival)).toEqual(['2:05', '61:00', '']);
});

test('a survivor’s rank is told anew each second', () => {
  const { duration } = createClock();
  const updateRankDisplay = vi.fn();
  const run = { isSurvival: true, score: 5 };
  const cadence = createRankDisplayCadence({
    duration,
    isSurvival: () => run.isSurvival,
    score: () => run.score,
    updateRankDisplay,
  });
  // The displayed second is rounded, so it changes at 0, 1.5 and 2.5 played seconds: three calls.
  for (let time = 1000; time <= 4000; time += 250) cadence.accumulate(time);
  expect(updateRankDisplay).toHaveBeenCalledTimes(3);
  run.isSurvival = false;
  // The duration goes on counting here; only the display stays still.
  for (let time = 5000; time <= 9000; time += 250) cadence.accumulate(time);
  expect(updateRankDisplay).toHaveBeenCalledTimes(3);
});
