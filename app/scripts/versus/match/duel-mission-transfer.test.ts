/*
 * Checks how duel progress moves between rivals without being undone by the next score sync. The
 * score is fixed at 1200 and only the baseline moves, so each sync recomputes the progress from
 * what the transfer left behind.
 */
import { expect, test, vi } from 'vitest';
import { syncDuelScoreMission } from '../../game/deathmatch/duel-mission-progress';
import type { Mission } from '../../game/outcome/types';
import { createDuelMissionTransferController, type ParasiteCredit } from './duel-mission-transfer';

/** 1000 of 1500 points are made. */
function duel() {
  const mission: Mission = { kind: 'score', count: 1500, completed: 0, _uid: 1 };
  // With a baseline of 200 the first sync gives 1200 - 200 = 1000.
  const run = { baseline: 200 };
  const finishLevel = vi.fn();
  const animateParasite = vi.fn<(credit: ParasiteCredit) => void>();
  const transfer = createDuelMissionTransferController({
    active: () => true,
    missions: () => [mission],
    syncScore: () => syncDuelScoreMission([mission], 1200 - run.baseline),
    scoreBaseline: () => run.baseline,
    setScoreBaseline: (baseline) => Object.assign(run, { baseline }),
    updateUI() {},
    animate() {},
    animateParasite,
    missionsComplete: () => mission.completed === mission.count,
    finishLevel,
  });
  return { transfer, finishLevel, animateParasite };
}

// Losing 800 raises the baseline to 1000, so the sync finds 200 done and room for 1300. Gaining
// 300.9 moves 300 and lowers the baseline to -100: 1300 done, 200 left.
test.each([
  ['lost', 800, 800, 1300],
  ['lost', 5000, 1000, 1500],
  ['gained', 300.9, 300, 200],
  ['gained', 5000, 500, 0],
] as const)('%s %d moves %i, and the next sync leaves room for %i', (direction, amount, moved, room) => {
  const { transfer, finishLevel } = duel();
  expect(transfer.change('score', amount, direction)).toBe(moved);
  expect(transfer.capacity('score', 9999)).toBe(room);
  expect(finishLevel).toHaveBeenCalledTimes(room === 0 ? 1 : 0);
});

test('what a parasite brings wins the level only when it lands', () => {
  const { transfer, finishLevel, animateParasite } = duel();
  transfer.creditParasite(700);
  const [[credit]] = animateParasite.mock.calls;
  // Of the 700 offered only 500 fit below 1500; before is the progress ahead of the credit.
  expect(credit).toMatchObject({ amount: 500, before: 1000 });
  expect(finishLevel).not.toHaveBeenCalled();
  credit.onImpact();
  expect(finishLevel).toHaveBeenCalledOnce();
});
