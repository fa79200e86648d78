/*
 * Checks the two records that hold board dimensions and level state, plus the mapping from a cell
 * to its numeric type. The level state is tested by writing awkward values through its setters and
 * reading back what was kept. The reset test holds on to the set and the array from before the
 * reset, because one survives as the same object and the other is replaced.
 */
import { describe, expect, it } from 'vitest';
import { LAVA_HEAT_INTERVAL_MS } from '../../rules/board-tuning';
import { drawnCell } from './board-drawing.fixture';
import { typeOfCell } from './cell-type';
import { createBoardDimensionsState, createBoardLevelState } from './game-board';

const levelState = () => createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS });

describe('board records', () => {
  it('keeps half the width in step with the columns', () => {
    const dimensions = createBoardDimensionsState();
    expect([dimensions.cols, dimensions.halfWidth]).toEqual([8, 4]);
    // Nothing writes halfWidth here: the getter divides the current cols on reading, so 10 gives
    // 5.
    dimensions.cols = 10;
    expect(dimensions.halfWidth).toBe(5);
  });

  it('normalises what is written to the level state', () => {
    const state = levelState();
    expect([state.nextPortalSeq(), state.nextPortalSeq()]).toEqual([0, 1]);
    // A negative counter is stored as 0, so the sequence starts over instead of handing out -4.
    state.portalSeq = -4;
    expect(state.nextPortalSeq()).toBe(0);
    // Times wrap at the heat interval: 6000 leaves 1000 and 5000 leaves nothing. Negative or
    // unreadable input becomes 0, and 1234 lies below the interval and stays.
    const lavaTimes = [6000, 5000, -20, 'abc' as never, 1234].map((ms) => {
      state.lavaHeatElapsedMs = ms;
      return state.lavaHeatElapsedMs;
    });
    expect(lavaTimes).toEqual([1000, 0, 0, 0, 1234]);
    state.lastPlacedCol = 2.5;
    expect(state.lastPlacedCol).toBe(-1);
    state.secretState = null as never;
    expect(state.secretState).toEqual({ unlocked: false, pendingRewards: [] });
  });

  it('resets every value, and keeps the set of gear matches that others hold', () => {
    const state = levelState();
    const gearMatches = state.pendingGearMatchResolutions;
    const rewards = state.pendingDeathmatchTripleRewards;
    gearMatches.add('match');
    rewards.push({ col: 1, type: 27 });
    Object.assign(state, {
      portalSeq: 3,
      lastPlacedCol: 4,
      hookShieldActive: true,
      iceBootActive: true,
      iceAsyncResolution: true,
      lavaHeatElapsedMs: 9,
      gearLandingMatchBypassCell: drawnCell('a'),
      resolvingCombo: {},
    });
    state.secretState.unlocked = true;
    state.reset();
    // Spreading a fresh state reads its getters into plain values to compare with. The two methods
    // are new closures in each state and would never be equal, so any function passes for them.
    expect(state).toMatchObject({
      ...levelState(),
      nextPortalSeq: expect.anything(),
      reset: expect.anything(),
    });
    expect(state.pendingGearMatchResolutions).toBe(gearMatches);
    expect(gearMatches.size).toBe(0);
    // Reset swaps in a new array, so whoever took the old one still has its reward.
    expect(rewards).toHaveLength(1);
    expect(state.pendingDeathmatchTripleRewards).toEqual([]);
  });

  it('derives the type of an obstacle from its kind and damage', () => {
    expect(
      ['#', '%', '=', '~', 'W', '&', '*', '@', 'An', 'c'].map((token) => typeOfCell(drawnCell(token))),
    ).toEqual([-1, -3, -2, -4, -5, -6, -7, -12, 35, 2]);
  });
});
