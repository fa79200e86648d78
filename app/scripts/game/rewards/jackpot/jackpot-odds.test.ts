/*
 * Checks the jackpot's odds in three parts: what the held cards do to the policy, how a seed lays
 * out the symbol strip, and how a draw picks from weighted variants. The first two go through a
 * fresh bench whose stacks, level and run mode are changed before the policy is asked. The last
 * calls its function directly with a fixed draw, so nothing here depends on chance.
 */
import { describe, expect, it } from 'vitest';
import { seededRandom } from '../../../rules/seeded-random';
import { createJackpotBench, typeOf } from './jackpot.fixture';
import { jackpotWeightedVariantType } from './jackpot-symbol-pool';

const strip = (seed: number, target: string, bench = createJackpotBench()): string[] =>
  bench._jackpotPolicy.symbolPool(typeOf(target), seededRandom(seed)).map(({ key }) => key);

describe('the cards that the player has', () => {
  // The window is the speed times 0.2, plus 0.02 for each luck card: 5.92 × 0.26 = 1.5392 in the
  // last row. That row also holds the caps, as five brakes slow no more than two and five time
  // cards stop at 15 seconds.
  it.each([
    // brake, time, luck: speed, limit, window, chance against skulls
    [0, 0, 0, 7.4, 5000, 1.48, 0],
    [1, 1, 1, 6.66, 10_000, 1.4652, 0.25],
    [2, 0, 0, 5.92, 5000, 1.184, 0],
    [5, 5, 3, 5.92, 15_000, 1.5392, 0.75],
  ])('%i brakes, %i times and %i lucks', (brakes, times, luck, speed, limit, window, save) => {
    const { _jackpotPolicy: policy, stacks, cards } = createJackpotBench();
    Object.assign(stacks, { jackpot_brake: brakes, jackpot_time: times });
    cards.luckCount = luck;
    expect(policy.reelSpeed()).toBeCloseTo(speed);
    expect(policy.reelTimeLimitMs()).toBe(limit);
    expect(policy.assistWindow(0)).toBeCloseTo(window);
    expect(policy.skullLuckSaveChance()).toBeCloseTo(save);
  });

  it('a triple is worth a link of four', () => {
    const { _jackpotPolicy: policy } = createJackpotBench();
    expect(policy.tripleLinkScore({ points: 50 })).toBe(450);
  });
});

describe('the strip', () => {
  it('is the same on every machine', () => {
    // Pins the exact order for a seed, so a change to the pool or to the sequence of its draws
    // shows up here.
    expect(strip(1, 'diamond')).toMatchInlineSnapshot(`
      [
        "octagon",
        "triangle",
        "oval_v",
        "circle",
        "crown",
        "potion",
        "skull",
        "goldbag",
        "board_clear",
        "clover",
        "heart",
        "hourglass_bronze",
        "diamond",
        "pacman",
        "card_upgrade",
        "earthquake",
        "doughnut",
        "chest_bronze",
      ]
    `);
    expect(strip(20_26, 'heart')).toMatchInlineSnapshot(`
      [
        "potion",
        "skull",
        "goldbag",
        "ghost",
        "clover",
        "earthquake",
        "star5",
        "crown",
        "rhombus",
        "hourglass_silver",
        "chest_bronze",
        "triangle_invert",
        "board_clear",
        "card_upgrade",
        "circle",
        "heart",
        "oval_v",
        "cross",
      ]
    `);
  });

  it.each<[string, { timeMs?: number; survival?: boolean }, number, string[]]>([
    ['with a clock', {}, 18, ['potion', 'skull', 'goldbag']],
    ['without a clock', { timeMs: 0 }, 17, ['potion', 'skull', 'goldbag']],
    ['in survival', { survival: true }, 17, ['skull', 'goldbag']],
  ])('%s', (_, { timeMs = 60_000, survival = false }, length, run) => {
    const bench = createJackpotBench();
    bench.progress.activeLevelConfig.timeMs = timeMs;
    bench.runMode.survival = survival;
    // Forty seeds, because the length and the run must hold for every shuffle and not just a lucky
    // one.
    for (let seed = 1; seed <= 40; seed += 1) {
      const keys = strip(seed, 'star5', bench);
      expect(new Set(keys).size).toBe(length);
      expect(keys).toHaveLength(length);
      expect(keys).toContain('star5');
      // The slice doesn't wrap round, so a run split over the end of the strip fails too.
      const start = keys.indexOf(run[0]);
      expect(keys.slice(start, start + run.length)).toEqual(run);
    }
  });
});

it.each([
  [0, 1],
  [0.49, 1],
  [0.5, 2],
  [0.999, 3],
  [1, 3],
  [Number.NaN, 1],
])('a draw of %d picks variant %i', (draw, type) => {
  // Only types 1, 2 and 3 count, with 100 in total: the negative type is passed over despite its
  // 500. A draw of 0.5 lands on 50, where the share of type 2 begins.
  const weights = [
    [1, 50],
    [-1, 500],
    [2, 30],
    [4, 0],
    [3, 20],
  ] as const;
  expect(jackpotWeightedVariantType(weights, draw)).toBe(type);
  // With no usable type in the list the answer is -1, whatever the draw.
  expect(jackpotWeightedVariantType([[-1, 50]], draw)).toBe(-1);
});
