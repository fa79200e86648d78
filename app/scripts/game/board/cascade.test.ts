/*
 * Checks how a cascade is priced and how a matching turn hands over to the next piece. The first
 * group drives the score controller alone: partial cascade states go in, and spies record the
 * points, experience, damage and effects that come out. The second group plays drawn boards on a
 * bench frame by frame and reads the score and the recorded turn ends.
 */
import { describe, expect, it, vi } from 'vitest';
import { drawnBench } from './drawn.fixture';
import { type CascadeScoreDeps, createCascadeScoreController } from './matching/cascade-score';
import type { CascadeState } from './types';

function scoring(deps: Partial<CascadeScoreDeps> = {}) {
  // The gain is doubled on purpose, so a test can tell the raw points of the cascade from the
  // points that the player is shown.
  const spies = {
    applyScoreGain: vi.fn((points: number) => points * 2),
    showXPGain: vi.fn(),
    showFloatingText: vi.fn(),
    showScoreGain: vi.fn(),
    sendDeathmatchDamage: vi.fn(),
    applyInfernoLinkScore: vi.fn(),
    creditInfernoMissionDamage: vi.fn(),
    showScoreLoss: vi.fn(),
    finishInvasionPiece: vi.fn(),
    deliverInvasionAwards: vi.fn(),
  };
  const nothing = () => {};
  const controller = createCascadeScoreController({
    ...spies,
    isInferno: () => false,
    scoreGainAmount: (points) => points * 2,
    registerComboMission: nothing,
    recordCombo: nothing,
    activeInvasionPiece: () => ({ pieceId: 'invader' }),
    revealScoreAtFlightArrival: nothing,
    missionComboLabel: (combo) => `COMBO ${combo}`,
    translate: () => 'x{n}',
    playComboSequenceSound: nothing,
    ...deps,
  });
  // The given fields are laid over a fresh state, so each case names only what matters to it.
  const finalize = (cascade: Partial<CascadeState>) =>
    controller.finalize({ ...controller.newState(), ...cascade });
  return { ...spies, finalize };
}

describe('the score of a cascade', () => {
  // Columns are the rule, the cascade, its points and its experience. A chain of n links
  // multiplies by 2n from two links on: 100 gives 400 for two and 600 for three. Bonuses come
  // after that, so 10 * 4 + 5 + 7 = 52, while experience counts just the 40.
  it.each([
    ['one link scores its price', { score: 120, comboCount: 1 }, 120, 120],
    ['a chain of two counts four times', { score: 100, comboCount: 2 }, 400, 400],
    ['a chain of three counts six times', { score: 100, comboCount: 3 }, 600, 600],
    [
      'bonuses are not multiplied',
      { score: 10, comboCount: 2, jackpotBonus: 5, secretMatchBonus: 7 },
      52,
      40,
    ],
    ['a lone secret match gives no experience', { comboCount: 1, secretMatchBonus: 1000 }, 1000, 0],
    ['nothing is worth nothing', { comboCount: 2 }, 0, 0],
  ])('%s', (_rule, cascade, points, experience) => {
    const { finalize, applyScoreGain, showXPGain, sendDeathmatchDamage } = scoring();
    expect(finalize(cascade)).toBe(points);
    // For a worthless cascade the expected lists are empty: the effects must not be called at all,
    // not even with zero.
    expect(applyScoreGain.mock.calls.map(([gained]) => gained)).toEqual(points ? [points] : []);
    expect(showXPGain.mock.calls.map(([gained]) => gained)).toEqual(experience ? [experience] : []);
    expect(sendDeathmatchDamage.mock.calls).toEqual(points ? [[points]] : []);
  });

  // The score of 100 is doubled to 200 by the gain; 150 have flown already, which leaves 50.
  it('flies only the points that have not flown yet', () => {
    const { finalize, showScoreGain } = scoring();
    finalize({ score: 100, comboCount: 1, scoreFlightPoints: 150 });
    expect(showScoreGain.mock.calls[0].slice(0, 4)).toEqual([50, 0, -1.8, '#FFD166']);
  });

  it('announces a combo, and only a combo', () => {
    const { finalize, showFloatingText } = scoring();
    finalize({ score: 10, comboCount: 1 });
    expect(showFloatingText).not.toHaveBeenCalled();
    finalize({ score: 10, comboCount: 2 });
    const details = { priority: true, reward: 'x2' };
    expect(showFloatingText).toHaveBeenCalledWith('COMBO 2', 0, 1.25, 'combo link-bronze', 0, 1200, details);
  });

  // Both sides get the chain factor of 4 and the doubling of `scoreGainAmount`: 100 becomes 800,
  // the penalty of 200 becomes 1600, and the mission's 20 become 160. The gain spy returns its
  // input here because the amount of -800 is already final.
  it('takes the price of skulls from the score in the boss mode', () => {
    const spies = scoring({ isInferno: () => true });
    spies.applyScoreGain.mockImplementation((points) => points);
    const infernoMissionBasePoints = new Map([[3, 20]]);
    const cascade = { score: 100, comboCount: 2, infernoSkullPenalty: 200, infernoMissionBasePoints };
    expect(spies.finalize(cascade)).toBe(800 - 1600);
    expect(spies.applyScoreGain).toHaveBeenCalledWith(-800, { ignoreMultiplier: true, deferDisplay: false });
    expect(spies.applyInfernoLinkScore).toHaveBeenCalledWith({ skullHeal: 1600 });
    expect(spies.creditInfernoMissionDamage).toHaveBeenCalledWith(3, 160);
    expect(spies.showScoreLoss).toHaveBeenCalledWith(1600, 0, 0.9);
    expect(spies.sendDeathmatchDamage).not.toHaveBeenCalled();
  });

  // The active piece is `invader`. A cascade that carries another id must leave it alone, and the
  // matching one finishes it without any score.
  it('finishes the invading piece it belongs to, even when it is worth nothing', () => {
    const { finalize, finishInvasionPiece } = scoring();
    finalize({ versusInvasionPieceId: 'another' });
    expect(finishInvasionPiece).not.toHaveBeenCalled();
    finalize({ versusInvasionPieceId: 'invader' });
    expect(finishInvasionPiece).toHaveBeenCalledWith('landed');
  });
});

describe('a turn that matches', () => {
  // The limit of 600 frames makes a board that does not come to rest fail an expectation instead
  // of hanging the run.
  const run = (bench: ReturnType<typeof drawnBench>, done: () => boolean) => {
    for (let frame = 0; frame < 600 && !done(); frame++) bench.frame();
  };

  it('goes on wave by wave while the next piece already falls', () => {
    const bench = drawnBench('b .\na .\nb h', { piece: 'a', col: 1 });
    bench.dropPiece();
    // The landing took the pair of circles; what fell still has to come together.
    expect([bench.turnEnds, bench.gameBoard.current]).toEqual([[], null]);
    // One frame is enough to hand over the turn, while the flag below shows that the cascade is
    // still being resolved.
    bench.frame();
    expect(bench.turnEnds).toEqual(['next piece']);
    expect(bench.boardLevelState.iceAsyncResolution).toBe(true);
    run(bench, bench.atRest);
    // The two waves belong to one chain: their prices of 30 and 50 are added first and then
    // counted four times, which makes 320.
    expect(bench.score).toBe((30 + 50) * 4);
    expect(bench.turnEnds).toEqual(['next piece']);
  });

  it('adds the landings of that time to the same cascade', () => {
    const bench = drawnBench('h .\na .\ni h', { piece: 'a', col: 1, nextPiece: () => ({ type: 1, col: 1 }) });
    bench.gameBoard.grid[13].push(null);
    bench.dropPiece();
    bench.frame();
    const cascade = bench.boardLevelState.resolvingCombo;
    bench.dropPiece();
    expect(bench.turnEnds).toEqual(['next piece', 'next piece']);
    // Compared by identity: the second landing must extend the same state object, not start an
    // equal new one.
    expect(bench.boardLevelState.resolvingCombo).toBe(cascade);
  });

  it('waits with the next piece while the jackpot plays', () => {
    const bench = drawnBench('a a a . b', { piece: 'a', col: 3 });
    bench.dropPiece();
    // Stops at the first turn end, so the 270 points must already be paid when the next piece is
    // asked for.
    run(bench, () => bench.turnEnds.length > 0);
    expect([bench.score, bench.turnEnds]).toEqual([270, ['next piece']]);
  });
});
