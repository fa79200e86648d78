/*
 * Pins the numbers of the fight's block mix, fall speed and starting level. Times are in seconds,
 * and several cases lie just before or right on a full minute, because only completed minutes
 * change anything.
 */
import { expect, it } from 'vitest';
import { infernoLevelConfiguration } from './encounter-level';
import { infernoFallMs, infernoSpeedPercent } from './speed-curve';
import { infernoKoVarietyConfiguration, infernoVarietyConfiguration } from './variety';

const FIXED = { skull: 8, bomb: 4 };
/**
 * Each share is rounded to whole tenths before adding, so 2.3 counts as 23 and floating-point
 * remainders can't spoil the sum.
 */
const tenths = (percents: Record<string, number>) =>
  Object.values(percents).reduce((sum, percent) => sum + Math.round(percent * 10), 0);

it.each([
  ['first minute', infernoVarietyConfiguration, 59.9, 8, { ice: 3.2, sand: 1.6, mistery: 1.6, joker: 1.6 }],
  [
    'second minute',
    infernoVarietyConfiguration,
    60,
    9,
    { portal: 2.3, ice: 2.3, sand: 1.2, mistery: 1.1, joker: 1.1 },
  ],
  [
    'knock-out at once',
    infernoKoVarietyConfiguration,
    0,
    8,
    { portal: 30, ice: 3.2, sand: 1.6, mistery: 1.6, joker: 1.6 },
  ],
])('deals the specials of the %s', (_, configuration, seconds, maxTypes, percents) => {
  const variety = configuration(seconds);
  expect(variety).toMatchObject({ maxTypes, specialSpawnPercents: { ...FIXED, ...percents } });
  // `toMatchObject` lets extra keys pass, so the count rules out a special nobody expected; the 2
  // stands for the skull and the bomb.
  expect(Object.keys(variety.specialSpawnPercents)).toHaveLength(2 + Object.keys(percents).length);
});

it('brings everything but the black hole in the end, and keeps the odds whole', () => {
  const { allowedSpecials, specialSpawnPercents } = infernoVarietyConfiguration(6000);
  expect(Object.entries(allowedSpecials).filter(([, allowed]) => !allowed)).toEqual([['black_hole', false]]);
  expect(specialSpawnPercents).toMatchObject({ portal: 1, ice: 0.9, sand: 0.5, brick: 0.8, lava: 0.4 });
  for (let minute = 0; minute <= 11; minute++) {
    // In tenths: 80 for the skull, 40 for the bomb and 80 shared by the rest. The knock-out adds
    // 300 for portals.
    expect(tenths(infernoVarietyConfiguration(minute * 60).specialSpawnPercents)).toBe(200);
    expect(tenths(infernoKoVarietyConfiguration(minute * 60).specialSpawnPercents)).toBe(500);
  }
});

it.each([
  [59.9, 30, 208],
  [60, 36, 174],
  [300, 60, 104],
  [600, 90, 69],
  [5000, 90, 69],
])('after %s s the piece falls at %s percent, %s ms a cell', (seconds, percent, fallMs) => {
  // At 59.9 s no minute is complete, so it stays at 30 percent: 4.8 cells a second, or 1000 / 4.8
  // = 208 ms.
  expect(infernoSpeedPercent(seconds)).toBe(percent);
  expect(infernoFallMs(percent)).toBe(fallMs);
});

it('starts on its own board, whatever the base level says', () => {
  // Of these values only `author` comes through; the level sets the others itself.
  const base = { boardCols: 12, hint: 'psst', secret: {}, timeMs: 1, author: 'kept' };
  const config = infernoLevelConfiguration(base as never, 81, 208);
  expect(config).toMatchObject({
    ...{ id: 'inferno', globalLevel: 81, world: 9, fallMs: 208, boardCols: 8, timeMs: 900_000 },
    ...{ maxTypes: 8, hint: '', secret: null, inferno: true, author: 'kept' },
  });
});
