/*
 * Pins down how the hidden reward session fills containers: the odds of a chance draw, the limits
 * that a level's authored cells put on it, the promises of survival, and the fields of new
 * obstacle cells. `session` supplies stubs that a test overrides where it needs to. Its gameplay
 * draws are 0, so a container that may draw by chance gets the gold bag, and a null in the cell
 * tests means that the draw was held back.
 */
import { Object3D } from 'three';
import { describe, expect, it, vi } from 'vitest';
import {
  blockIdToIndex,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  POTION_TYPE,
} from '../../../rules/block-table';
import { createHiddenRewardCellSession, type HiddenRewardCellDeps } from './cells';

/**
 * Just inside the end of [0, 1) and beyond the ordinary shares: what it still yields comes from a
 * promise.
 */
const LAST_DRAW = 0.999999;

function session(overrides: Partial<HiddenRewardCellDeps> = {}) {
  return createHiddenRewardCellSession({
    isDeathmatchMode: () => false,
    isSurvival: () => false,
    luckCount: () => 0,
    levelTimeMs: () => 60000,
    // Null and 0 both stand for no time limit.
    isUnlimitedTimeMs: (timeMs) => !timeMs,
    rewardContext: () => ({ counts: {}, urgency: 0, crowding: 0, pressure: 0, iceBootActive: false }),
    survivalHiddenRewardChances: () => [
      [HOURGLASS_BRONZE_TYPE, 0.1],
      [EARTHQUAKE_TYPE, 0.1],
      [GOLDBAG_TYPE, 0.1],
    ],
    economy: () => null,
    randomEditorItemType: () => GOLDBAG_TYPE,
    nextGameplayRandom: () => 0,
    syncBrickRewardOverlay: () => {},
    ...overrides,
  });
}

/** The chance that a new container hides something, found by halving. */
function totalChance(overrides: Partial<HiddenRewardCellDeps>, held: number[] = []): number {
  // Halving works because a draw below the total hides something and one above it doesn't. For a
  // total of 0.11 the middles 0.5, 0.25 and 0.125 give null and lower `high`, then 0.0625 raises
  // `low`.
  let low = 0;
  let high = 1;
  for (let step = 0; step < 30; step++) {
    const middle = (low + high) / 2;
    // A fresh session for each step: a roll can reserve a potion or an earthquake, which would
    // change the odds of the next one.
    const cells = session(overrides);
    held.forEach(cells.reserveUniqueHiddenRewardType);
    if (cells.chooseBrickHiddenRewardType(middle) === null) high = middle;
    else low = middle;
  }
  return Math.round(low * 1e6) / 1e6;
}

describe('the chance of a hidden reward', () => {
  const timeless = { levelTimeMs: () => null };
  // Luck adds 0.01 a card and stops at three: 0.11 + 0.03 = 0.14, and 0.02 + 0.03 = 0.05 in a
  // deathmatch. Survival sums its own table, 3 × 0.1, plus 0.01 for one card.
  it.each<[string, Partial<HiddenRewardCellDeps>, number[], number]>([
    ['is 11 %', {}, [], 0.11],
    ['grows with luck, up to three cards', { luckCount: () => 5 }, [], 0.14],
    ['loses the share of a potion that the level holds', {}, [POTION_TYPE], 0.1],
    ['loses the hourglasses without a time limit', timeless, [], 0.08],
    ['is 2 % in a deathmatch', { isDeathmatchMode: () => true }, [], 0.02],
    ['is 5 % in a lucky deathmatch', { isDeathmatchMode: () => true, luckCount: () => 3 }, [], 0.05],
    ['is the sum of the table in survival', { isSurvival: () => true, luckCount: () => 1 }, [], 0.31],
  ])('%s', (_, overrides, held, chance) => {
    expect(totalChance(overrides, held)).toBeCloseTo(chance, 5);
  });

  it('is gone in a level with three placed items, hidden ones included', () => {
    const cells = session();
    const chests = { '1,1': 'chest_gold', '1,2': 'chest_gold' };
    cells.prepareForLevel(chests);
    expect(cells.chooseBrickHiddenRewardType(0)).toBe(GOLDBAG_TYPE);
    // The two chests stay below the limit of three, the potion in the brick reaches it. The potion
    // is reserved even though chance is now switched off.
    cells.prepareForLevel({ ...chests, '2,2': { type: 'brick', hiddenReward: 'potion' } });
    expect(cells.chooseBrickHiddenRewardType(0)).toBeNull();
    expect([...cells.uniqueHiddenRewards]).toEqual([POTION_TYPE]);
    cells.release();
    expect([cells.automaticDisabled, cells.uniqueHiddenRewards.size]).toEqual([false, 0]);
  });

  it('keeps what survival has promised, and reports every container', () => {
    const recordContainer = vi.fn();
    const owing = (guarantee: string, overrides: Partial<HiddenRewardCellDeps> = {}) =>
      session({
        isSurvival: () => true,
        economy: () => ({
          containerGuarantee: () => guarantee,
          canGenerateEarthquake: () => false,
          recordContainer,
        }),
        ...overrides,
      }).chooseBrickHiddenRewardType(LAST_DRAW);
    expect(owing('clock')).toBe(HOURGLASS_BRONZE_TYPE);
    expect(recordContainer).toHaveBeenLastCalledWith({ hasObject: true, clock: true, earthquake: false });
    expect(owing('object')).toBe(GOLDBAG_TYPE);
    // Without a time limit an hourglass is no use, so the promised clock becomes another object.
    expect(owing('clock', timeless)).toBe(GOLDBAG_TYPE);
    expect(owing('')).toBeNull();
    expect(recordContainer).toHaveBeenLastCalledWith({ hasObject: false, clock: false, earthquake: false });
  });
});

describe('an obstacle cell', () => {
  const obj = new Object3D();
  const cellOf = (id: string, extras?: object, overrides?: Partial<HiddenRewardCellDeps>) =>
    session(overrides).createFixedObstacleCell(blockIdToIndex(id), obj, extras);

  // Steel and the black hole are no containers, so they carry no `hiddenRewardType` at all, not
  // even null.
  it.each([
    ['steel', { kind: 'steel', fixed: true, obj }],
    ['black_hole', { kind: 'black_hole', fixed: true, obj }],
    ['brick', { kind: 'brick', fixed: true, obj, resistance: 2, hiddenRewardType: GOLDBAG_TYPE }],
    ['brick_damaged', { kind: 'brick', fixed: true, obj, resistance: 1, hiddenRewardType: GOLDBAG_TYPE }],
    ['lava', { kind: 'lava', fixed: true, obj, hiddenRewardType: GOLDBAG_TYPE }],
  ])('of %s has these fields', (id, cell) => {
    expect(cellOf(id)).toEqual(cell);
  });

  it('falls only when it is told so, and a black hole never', () => {
    expect(cellOf('steel', { gravity: true })).toEqual({ kind: 'steel', fixed: false, gravity: true, obj });
    expect(cellOf('steel', { gravity: false })).toEqual({ kind: 'steel', fixed: true, obj });
    expect(cellOf('black_hole', { gravity: true, _dropped: true })).toEqual({
      kind: 'black_hole',
      fixed: true,
      obj,
    });
  });

  // A reward key that is present settles the content, even when its value is null or names nothing
  // that can be hidden: no chance draw follows. The colour alone is no such key, so the last row
  // does draw.
  it.each([
    [{ hiddenReward: 'potion' }, POTION_TYPE],
    [{ reward: HOURGLASS_BRONZE_TYPE }, HOURGLASS_BRONZE_TYPE],
    [{ hiddenReward: 'random_item' }, GOLDBAG_TYPE],
    [{ hiddenReward: '' }, null],
    [{ hiddenReward: 'no such block' }, null],
    [{ hiddenReward: 'circle' }, null],
    [{ hiddenRewardType: null, suppressAutomaticHiddenReward: true }, null],
    [{ suppressAutomaticHiddenReward: true }, null],
    [{ brickColor: 'blue' }, GOLDBAG_TYPE],
  ])('with %j hides what was meant', (extras, hidden) => {
    const cell = cellOf('woodencrate', extras);
    expect(cell.hiddenRewardType).toBe(hidden);
    // The authoring inputs are deleted, not just set to undefined, and only `hiddenRewardType`
    // remains.
    for (const key of ['hiddenReward', 'reward', 'suppressAutomaticHiddenReward']) {
      expect(cell).not.toHaveProperty(key);
    }
  });

  it('stays empty when the mode has no use for its reward', () => {
    const survival = { isSurvival: () => true };
    expect(cellOf('brick', { hiddenReward: 'hook' }, survival).hiddenRewardType).toBeNull();
    const potionless = { isPotionAvailable: () => false };
    expect(cellOf('brick', { hiddenReward: 'potion' }, potionless).hiddenRewardType).toBeNull();
  });

  it('never draws its content twice', () => {
    const cells = session();
    const cell = cells.createBrickCell(obj, 1);
    // Null counts as settled, because the session asks whether the key exists and not what it
    // holds. A second draw would give the gold bag here.
    cell.hiddenRewardType = null;
    expect(cells.applyHiddenRewardToBlockCell(cell).hiddenRewardType).toBeNull();
    expect(cells.hiddenRewardContainerIdForCell({ ...cell, resistance: 0 })).toBe('brick');
    expect(cells.hiddenRewardContainerIdForCell({ ...cell, brickColor: 'blue' })).toBe(
      'brick_damaged_color_blue',
    );
  });
});
