import { describe, expect, it, vi } from 'vitest';
import { comboTextKind, groupScore, linkMultiplier, matchKind } from '../../rules/link-scoring';
import { createScoreAccounting, type ScoreAccountingDeps } from './matching/score-accounting';

describe('link scoring', () => {
  it('prices links by size', () => {
    // With 30 points a block, the products are 30 times 1, 4 and 9: the price grows with the
    // square of the size less one.
    expect([2, 3, 4].map((size) => groupScore(size, 30) * linkMultiplier(size))).toEqual([30, 120, 270]);
    // map also passes the index and the array, so these functions must not take a meaning from
    // further arguments.
    expect([1, 2, 5].map(linkMultiplier)).toEqual([1, 1, 4]);
    expect([2, 3, 4, 7].map(matchKind)).toEqual(['simple', 'double', 'triple', 'triple']);
    expect(['x', 1, 2, 3, 9].map(comboTextKind).join()).toBe(
      'combo link-bronze,combo link-bronze,combo link-bronze,combo link-silver,combo link-gold',
    );
  });
});

/**
 * The score parameter itself is the store: setScore overwrites it and the returned getter reads it
 * back.
 */
function account(score: number, overrides: Partial<ScoreAccountingDeps> = {}) {
  const calls: string[] = [];
  const log =
    (name: string) =>
    (...args: unknown[]) => {
      // Objects and functions are left out of the record, which keeps the entries comparable as
      // plain strings.
      calls.push(
        [name, ...args.filter((arg) => typeof arg !== 'object' && typeof arg !== 'function')].join(' '),
      );
    };
  const accounting = createScoreAccounting({
    score: () => score,
    setScore: (value) => {
      score = value;
    },
    scoreStackLimit: 3,
    scoreX2Count: () => 0,
    isDemoMode: () => false,
    isPracticeMode: () => false,
    isDeathmatchMode: () => false,
    updateUI: log('ui'),
    updateRankDisplay: log('rank'),
    flushScoreArrivalPoints: log('flush'),
    triggerScoreCounter: log('counter'),
    steamAchievement: log('award'),
    sendDeathmatchDamage: log('damage'),
    playBonusTick: log('tick'),
    treasureChestCenter: () => ({ x: 1, y: 2 }),
    showScoreGain: (points, x, y, color, onArrive) => {
      log('flight')(points, x, y, color);
      // Arrival follows at once, so the tests need no timers.
      onArrive();
    },
    revealScoreAtFlightArrival: log('reveal'),
    ...overrides,
  });
  return { accounting, calls, score: () => score };
}

describe('score accounting', () => {
  it('doubles with each card, up to three', () => {
    // Three cards give 15 × 2 × 2 × 2 = 120; five give no more, and NaN counts as no card.
    for (const [cards, added] of [
      [0, 15],
      [3, 120],
      [5, 120],
      [Number.NaN, 15],
    ] as const) {
      const run = account(0, { scoreX2Count: () => cards });
      expect([run.accounting.applyGain(15), run.score()]).toEqual([added, added]);
    }
  });

  it('shows a gain at once, or leaves it to the flights', () => {
    const run = account(10, { scoreX2Count: () => 2 });
    run.accounting.applyGain(5);
    expect(run.accounting.applyGain(-7, { deferDisplay: true, ignoreMultiplier: true })).toBe(-7);
    // 10 + 5 × 4 = 30, and the undoubled −7 leaves 23.
    expect(run.score()).toBe(23);
    expect(run.calls).toEqual(['ui', 'rank', 'counter', 'ui', 'rank', 'flush']);
  });

  it('awards a score once, on the gain that reaches it', () => {
    const run = account(99990);
    // Reaches exactly 100000, so the threshold itself counts.
    run.accounting.applyGain(10);
    run.accounting.applyGain(500000);
    expect(run.calls.filter((call) => call.startsWith('award'))).toEqual([
      'award SCORE_100K',
      'award SCORE_500K',
    ]);
    const practice = account(99990, { isPracticeMode: () => true });
    practice.accounting.applyGain(10);
    expect(practice.calls.join()).not.toContain('award');
  });

  it('pays a chest undoubled, even in silence', () => {
    const playBonusTick = vi.fn(() => {
      throw new Error('no audio');
    });
    // The sound throws, yet the flight must still follow. The total is 99000 + 5000; the payout of
    // −3 changes nothing and makes no second sound.
    const run = account(99000, { scoreX2Count: () => 2, isDeathmatchMode: () => true, playBonusTick });
    run.accounting.applyTreasureChestScore(5000);
    run.accounting.applyTreasureChestScore(-3);
    expect(run.score()).toBe(104000);
    expect(run.calls).toEqual([
      'damage 5000',
      'ui',
      'rank',
      'flight 5000 1 2 #FFD166',
      'reveal 5000',
      'flush',
    ]);
    expect(playBonusTick).toHaveBeenCalledOnce();
  });
});
