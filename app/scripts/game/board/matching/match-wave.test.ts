/*
 * Runs whole waves on small drawn boards and checks score, cascade, grid and service calls
 * together. Each letter is a block and a dot an empty slot; the drawing's last line lands in row
 * 13, which is why the tests address that row. Services are replaced only where a test needs to
 * steer or observe them. Expected grids show the board after gravity.
 */
import { describe, expect, it, vi } from 'vitest';
import { expectBoard } from '../board-drawing.fixture';
import { drawnBench } from '../drawn.fixture';
import type { BenchServices, RulesBenchOptions } from '../rules.fixture';

// The points of the symbols used here: a circle 30, b diamond 50, h cross 40, i drop 40.

function wave(
  drawing: string,
  services: Partial<BenchServices> = {},
  { withCascade = true, state }: { withCascade?: boolean; state?: RulesBenchOptions['state'] } = {},
) {
  // Builds a fresh bench on every call, so only services passed in by the test carry counts from
  // one wave to the next. Without a cascade, points that would be held or kept as a bonus come
  // back in the score.
  const bench = drawnBench(drawing, { services, state });
  const cascade = bench.cascades.newState();
  const score = bench.processMatchWave({ cascadeState: withCascade ? cascade : null });
  return { bench, cascade, score, grid: bench.gameBoard.grid };
}

describe('a match wave', () => {
  it('prices its links, takes them off and lets the rest fall', () => {
    const { score, cascade, grid } = wave(`
      h i h
      a a a
      i b b`);
    // Three circles give 2 × 30 doubled, which is 120, and the pair of diamonds adds 50, so 170 in
    // all.
    expect(score).toBe(2 * 30 * 2 + 50);
    expect(cascade).toMatchObject({ comboCount: 2, lastWaveHadMatches: true, scoreFlightPoints: score });
    expectBoard(grid, 'h . .\ni i h');
  });

  it('leaves the board alone when it finds nothing', () => {
    const applyGravity = vi.fn(() => false);
    const { score, cascade } = wave('a b a', { applyGravity });
    expect([score, cascade.lastWaveHadMatches]).toEqual([0, false]);
    // Gravity must not run here, since a wave that finds nothing returns before it changes the
    // board.
    expect(applyGravity).not.toHaveBeenCalled();
  });

  it('resolves a secret diamond first; links that touch it wait', () => {
    // Four circles ring the h, and the circle on the far right pairs with one of them. That pair
    // touches the diamond and is left out, so its outer circle survives and falls, while the b
    // pair scores its 50 at once.
    const drawing = `
      . a . .
      a h a a
      i a b b`;
    const { score, cascade, grid } = wave(drawing);
    expect(score).toBe(50);
    expect(cascade).toMatchObject({ comboCount: 2, secretMatchBonus: 1000 });
    expectBoard(grid, 'i . . a');
    expect(wave(drawing, {}, { withCascade: false }).score).toBe(1050);
  });

  it('holds the price of a large link for the jackpot, unless the mode has none', () => {
    const { score, cascade, grid } = wave('a a a a');
    expect(score).toBe(0);
    expect(cascade.jackpotTargets).toEqual([{ targetType: 0, heldLinkScore: 270 }]);
    expectBoard(grid, '. . . .');
    // The next three calls each remove one condition for a jackpot: the ordinary mode twice, then
    // the chain. The 270 points are scored directly each time.
    expect(wave('a a a a', { _isDeathmatchMode: () => true }).score).toBe(270);
    expect(wave('a a a a', {}, { state: { infernoMode: true } }).score).toBe(270);
    expect(wave('a a a a', {}, { withCascade: false }).score).toBe(270);
    // Skulls are not a standard type, so even four of them start no jackpot.
    expect(wave('S S S S').cascade.jackpotTargets).toEqual([]);
  });

  it('shows a multiplier from three cells on', () => {
    const showFloatingText = vi.fn();
    wave('a a . b b b', { showFloatingText });
    // Exactly one call: the pair has a multiplier of 1 and shows nothing.
    expect(showFloatingText.mock.calls).toEqual([['x2', 1.5, -5.75, 'link link-silver']]);
  });

  it('pays a potion for every third large link of skulls', () => {
    // Starting at 2 makes the first wave the third link, which reaches the target straight away.
    let links = 2;
    let target = 3;
    const _awardPotion = vi.fn();
    const services: Partial<BenchServices> = {
      _awardPotion,
      isPotionAvailable: () => true,
      incrementSkullTripleLinkCount: () => ++links,
      skullTriplePotionTarget: () => target,
      advanceSkullTriplePotionTarget: () => {
        target += 3;
      },
    };
    // The counter passes 3, 4, 5 and 6. Potions fall due at 3 and 6, and the target moves from 3
    // to 6 to 9.
    for (let link = 3; link <= 6; link++) wave('S S S S', services);
    expect([_awardPotion.mock.calls.length, target]).toEqual([2, 9]);
    wave('S S S S', services, { state: { infernoMode: true } });
    expect(links).toBe(6);
  });

  it('leaves a link that holds a piece of a rival to that rival', () => {
    const _registerVersusInvasionAward = vi.fn(() => true);
    const registerMissionMatch = vi.fn(() => true);
    const _steamAchievement = vi.fn();
    const bench = drawnBench('a a a a', {
      services: { _registerVersusInvasionAward, registerMissionMatch, _steamAchievement },
      state: { demoMode: false },
    });
    // One rival cell among the four is enough to hand over the full 270.
    const invader = bench.gameBoard.grid[13][2]!;
    Object.assign(invader, { _versusInvasionOwnerId: 'rival', _versusInvasionPortalId: 'portal' });
    const cascadeState = bench.cascades.newState();
    expect(bench.processMatchWave({ cascadeState })).toBe(0);
    expect(_registerVersusInvasionAward).toHaveBeenCalledWith(cascadeState, invader, 270);
    expect(cascadeState).toMatchObject({ comboCount: 1, jackpotTargets: [] });
    expect(registerMissionMatch).not.toHaveBeenCalled();
    expect(_steamAchievement).not.toHaveBeenCalled();
  });

  it('counts, but does not score, skulls in the boss mode', () => {
    const { score, cascade } = wave('S S S . a a', {}, { state: { infernoMode: true } });
    // Only the pair of circles scores; the skulls raise the combo and go into the penalty.
    expect(score).toBe(30);
    expect(cascade).toMatchObject({ comboCount: 2, infernoMissionComboCount: 1 });
    expect(cascade.infernoSkullPenalty).toBeGreaterThan(0);
  });

  it('scores a link that a bomb of the same wave has blasted away', () => {
    const registerMissionMatch = vi.fn((_size: number, _type: number) => true);
    const killBlock = vi.fn();
    // The circle link has three cells, two in the upper row and one below, and the bombs' blast
    // hits the first of them at row 12, column 4.
    const { grid, cascade } = wave('B B B . a a .\nh i h i a h i', {
      registerMissionMatch,
      killBlock,
      // The circle link also began with three cells, but only its two survivors are passed in, so
      // it gets no blast of its own.
      bombBlastCellsForGroup: (group) => (group.length === 3 ? [[12, 4]] : []),
      resolveBombBlastCells({ grid: board, blastCells, killBlock: kill }) {
        for (const [row, col] of blastCells) {
          kill(board[row][col]!.obj);
          board[row][col] = null;
        }
      },
    });
    expect(registerMissionMatch.mock.calls.map(([size, type]) => [size, type])).toEqual([
      [3, 22],
      [3, 0],
    ]);
    // Three bombs, one blasted circle and the two circles left over make six, with no block killed
    // twice.
    expect(killBlock).toHaveBeenCalledTimes(6);
    expect(cascade.comboCount).toBe(2);
    expectBoard(grid, 'h i h i . h i');
  });

  it('shakes the board after four bombs, unless it shakes already', () => {
    const triggerEarthquake = vi.fn();
    // The bombs still go off; only the second quake is held back.
    wave('B B B B', { triggerEarthquake, earthquakeActive: () => true });
    expect(triggerEarthquake).not.toHaveBeenCalled();
    wave('B B B B', { triggerEarthquake });
    expect(triggerEarthquake).toHaveBeenCalledWith({ legendaryResonanceSteps: 1 });
  });

  it('leaves a hidden reward where its container was', () => {
    const { grid } = wave('a a', {
      // Changes the type of the left cell in place and answers true, so that slot stays filled
      // while the right one is emptied.
      revealBrickHiddenReward(_row, col, cell) {
        if (col === 0) cell.type = 27;
        return col === 0;
      },
    });
    expect([grid[13][0]?.type, grid[13][1]]).toEqual([27, null]);
  });

  it('tells the co-op partner which of the shared cells went', () => {
    const _coopSend = vi.fn();
    const bench = drawnBench('a a . b b', { services: { _coopSend }, state: { coopMode: true } });
    // Only this cell gets an id, so it alone is listed for the partner, yet the wave score of 80
    // covers both pairs: 30 and 50.
    Object.assign(bench.gameBoard.grid[13][0]!, { _coopCellId: 'piece:7', _coopOwnerIndex: 1 });
    const cascadeState = { ...bench.cascades.newState(), _coopResolutionId: 'r' };
    bench.processMatchWave({ cascadeState });
    expect(_coopSend).toHaveBeenCalledWith(
      'coop_match_wave',
      expect.objectContaining({ eventId: 'coop-match:r:1', cells: [['piece:7', 13, 0, 0]], waveScore: 80 }),
    );
    expect(_coopSend.mock.calls[0][1].coopOwnerIndexes).toEqual([1]);
    _coopSend.mockClear();
    // Here no cell was given an id, so the list of removed cells stays empty and no message is
    // due.
    wave('a a', { _coopSend }, { state: { coopMode: true } });
    expect(_coopSend).not.toHaveBeenCalled();
  });
});
