/*
 * Runs the special spawn rules on the real weight tables and checks the resulting chances as plain
 * numbers. The helper supplies quiet defaults, level 3 without bonuses or deathmatch, and a test
 * overrides just the settings or readers it is about.
 */
import { describe, expect, it } from 'vitest';
import { SPECIAL_TYPE_BY_ID } from '../../../rules/block-table';
import {
  DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
  NON_DROPPABLE_SPECIAL_IDS,
  SPECIAL_SPAWN_WEIGHTS,
} from '../../../rules/special-spawn-odds';
import {
  createSpecialSpawnRules,
  type SpecialSpawnConfig,
  type SpecialSpawnReaders,
} from './special-spawn-rules';

function rulesFor(config: Partial<SpecialSpawnConfig>, readers: Partial<SpecialSpawnReaders> = {}) {
  return createSpecialSpawnRules({
    specialWeights: SPECIAL_SPAWN_WEIGHTS,
    deathmatchWeights: DEATHMATCH_SPECIAL_SPAWN_WEIGHTS,
    specialTypeById: SPECIAL_TYPE_BY_ID,
    nonDroppableIds: NON_DROPPABLE_SPECIAL_IDS,
    defaultChance: 10,
    minChance: 0,
    maxChance: 100,
    getConfig: () => ({ globalLevel: 3, ...config }),
    isDeathmatch: () => false,
    bombDroughtBonus: () => 0,
    survivalBombBonus: () => null,
    // Works in whole tenths so that the shares add up exactly: each is rounded down, and the
    // tenths left over go to the first ids, one each.
    distribute(ids, total, weights) {
      const units = Math.round(total * 10);
      const sum = ids.reduce((all, id) => all + (weights[id] ?? 0), 0);
      const shares = ids.map((id) => Math.floor((units * (weights[id] ?? 0)) / sum));
      const left = units - shares.reduce((all, share) => all + share, 0);
      return Object.fromEntries(ids.map((id, i) => [id, ((shares[i] ?? 0) + (i < left ? 1 : 0)) / 10]));
    },
    ...readers,
  });
}

const percents = (rules: ReturnType<typeof rulesFor>) =>
  Object.fromEntries(rules.rollPool().map(({ id, percent }) => [id, percent]));
const allow = (...ids: string[]) => Object.fromEntries(ids.map((id) => [id, true]));

describe('special spawn odds', () => {
  it('falls back to the bomb, joined by the skull from level 3', () => {
    expect(percents(rulesFor({ globalLevel: 2 }))).toEqual({ bomb: 10 });
    expect(percents(rulesFor({}))).toEqual({ skull: 5, bomb: 5 });
    // Only the bomb is named, so the skull keeps its default from level 3 and gets the whole 10
    // percent.
    expect(percents(rulesFor({ allowedSpecials: { bomb: false } }))).toEqual({ skull: 10 });
  });

  it('splits the overall chance by weight', () => {
    const everything = allow(...SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id), 'potion', 'goldbag', 'nope');
    const split = percents(rulesFor({ allowedSpecials: everything, specialSpawnChance: 10 }));
    expect(split).toMatchObject({ hook: 1, steel: 0.3 });
    expect(Object.keys(split)).toEqual(SPECIAL_SPAWN_WEIGHTS.map(({ id }) => id));
    const deathmatch = percents(rulesFor({ allowedSpecials: everything }, { isDeathmatch: () => true }));
    expect(Object.keys(deathmatch)).toHaveLength(18);
    expect(deathmatch.hook).toBeUndefined();
  });

  it('reads an overall chance leniently', () => {
    const { clampChance } = rulesFor({});
    // Text that is no number and a missing value give the default of 10; the rest is rounded and
    // clamped.
    expect([250, -3, 'abc', 12.5, '7', undefined].map(clampChance)).toEqual([100, 0, 10, 13, 7, 10]);
    expect(rulesFor({ specialSpawnChance: -3 }).rollPool()).toEqual([]);
  });

  it('gives out no more than all pieces', () => {
    const specialSpawnPercents = { skull: 60, bomb: 60, potion: 5 };
    // The skull comes first and takes 60, which leaves 40 for the bomb. The potion is not allowed
    // by default, so its 5 percent never enter.
    expect(percents(rulesFor({ specialSpawnPercents }))).toEqual({ skull: 60, bomb: 40 });
  });

  it('lets the others pay for bombs after a drought', () => {
    const config = {
      allowedSpecials: allow('skull', 'bomb', 'ice'),
      specialSpawnPercents: { skull: 4, bomb: 2, ice: 4 },
    };
    const readers = { isDeathmatch: () => true, bombDroughtBonus: () => 1.5 };
    // The bomb gains 1.5, so 6.5 of the others' 8 percent remain. Split evenly that is 32.5 tenths
    // each, rounded down to 32, and the spare tenth goes to the skull.
    expect(percents(rulesFor(config, readers))).toEqual({ skull: 3.3, bomb: 3.5, ice: 3.2 });
  });

  it('adds bombs on a crowded survival board, up to a fifth of all pieces', () => {
    const survival = (bomb: number, bonus: number) =>
      percents(rulesFor({ specialSpawnPercents: { skull: 8, bomb } }, { survivalBombBonus: () => bonus }));
    expect(survival(19, 3)).toEqual({ skull: 8, bomb: 20 });
    expect(survival(4, 1.5)).toEqual({ skull: 8, bomb: 5.5 });
    expect(survival(4, -2)).toEqual({ skull: 8, bomb: 4 });
    // A bomb set to 0 stays off, whatever the bonus.
    expect(survival(0, 3)).toEqual({ skull: 8 });
  });

  it('picks by weight', () => {
    const { weightedType } = rulesFor({});
    const entries = [
      { weight: 1, type: 21 },
      { weight: 3, type: 22 },
    ];
    // The weights add up to 4, so 0.25 gives a roll of exactly 1, which still falls to the first
    // entry. A draw of 2 runs off the end and gets the last.
    expect([0, 0.25, 0.26, 0.99, 2].map((draw) => weightedType(entries, () => draw))).toEqual([
      21, 21, 22, 22, 22,
    ]);
    expect(weightedType([], () => 0.5)).toBe(0);
  });
});
