/*
 * Runs the mission selection on the block table with a fixed level, seed and round. Single
 * authored records go through normalize, while forConfig chooses between no missions, duel
 * missions, the authored ones and the usual three. Every selection gets its own counter, so the
 * expected ids start at 0. The last test works on the runtime state directly.
 */
import { expect, test } from 'vitest';
import { BLOCK_DEFS, blockIdToIndex, HOURGLASS_TYPE } from '../../../rules/block-table';
import { duelMissionTargets } from '../../deathmatch/duel-missions';
import type { AuthoredMission } from '../types';
import { createMissionRuntimeState } from './mission-runtime-state';
import { createMissionSelectionRuntime } from './mission-selection';

const CONFIG = { worldKey: 'forest', globalLevel: 1, level: 1 };
const WIDE_RANGES = { duelPointsMin: 500, duelPointsMax: 4000, duelCombosMin: 1, duelCombosMax: 25 };

/**
 * Naming a duel objective also switches the duel on; with neither option set, forConfig reads the
 * authored missions.
 */
function selection(
  missions: unknown,
  mode: { deathmatch?: boolean; duel?: 'points' | 'combos' | 'mixed' } = {},
) {
  const state = createMissionRuntimeState();
  return createMissionSelectionRuntime({
    isDeathmatch: () => Boolean(mode.deathmatch),
    isVersusDuel: () => Boolean(mode.duel),
    random: () => ({ pieceSeed: () => 12345, pieceRound: () => 1 }),
    rules: () => ({ duelRanges: WIDE_RANGES, duelObjective: mode.duel ?? 'mixed' }),
    activeLevelConfig: () => CONFIG,
    levelInfo: () => ({ levelData: { missions: missions as AuthoredMission[] } }),
    blockDefs: () => BLOCK_DEFS,
    blockIdToIndex,
    nextUid: state.nextUid,
  });
}

const progress = (_uid: number) => ({ completed: 0, _uid });

// On the left stands the authored record, on the right the mission it becomes, and null means that
// it is left out. The text '3 links' counts as 3 because parsing stops at the first character that
// is no digit, block 2.7 is cut to 2, and a count of 0 is raised to 1.
test.each<[object, object | null]>([
  [
    { kind: 'simple', count: 0 },
    { kind: 'simple', count: 1 },
  ],
  [
    { kind: 'double', count: '3 links' },
    { kind: 'double', count: 3 },
  ],
  [{ kind: 'block', blockIdx: 'brick', count: 2 }, null],
  [{ kind: 'block', blockIdx: 'nonsense' }, null],
  [{ kind: 'block' }, null],
  [{ kind: 'block', blockIdx: BLOCK_DEFS.length }, null],
  [
    { kind: 'block', blockIdx: 'hourglass', linkSize: 'huge', assignee: 'host' },
    { kind: 'block', blockIdx: HOURGLASS_TYPE, linkSize: 'simple', count: 1, assignee: 'host' },
  ],
  [
    { kind: 'block', blockIdx: 2.7, linkSize: 'air', team: true, assignee: 'host' },
    { kind: 'block', blockIdx: 2, linkSize: 'air', count: 1 },
  ],
  [
    { kind: 'air', team: true, count: 2 },
    { kind: 'air', count: 2 },
  ],
  [
    { kind: 'simple', team: true, assignee: 'host' },
    { kind: 'simple', team: true, count: 1 },
  ],
  [
    { kind: 'double', assignee: 'Host' },
    { kind: 'double', count: 1 },
  ],
  [
    { kind: 'combo', comboSize: '10' },
    { kind: 'combo', comboSize: 10, count: 1 },
  ],
  [{ kind: 'combo', comboSize: 11 }, null],
  [{ kind: 'combo', comboSize: 'long' }, null],
  [{ kind: 'score', count: 500 }, null],
])('%o is played as %o', (authored, played) => {
  // The leading null is skipped without using up an id, so the mission after it still gets 0.
  expect(selection([]).normalize([null, authored])).toEqual(played ? [{ ...played, ...progress(0) }] : []);
});

test('a level without a usable mission gets the usual three', () => {
  const usual = [
    { kind: 'simple', count: 15, ...progress(0) },
    { kind: 'double', count: 2, ...progress(1) },
    { kind: 'triple', count: 1, ...progress(2) },
  ];
  // A combo without a size is dropped, which uses no id either, so the fallback starts at 0.
  expect(selection([{ kind: 'combo' }]).forConfig(CONFIG)).toEqual(usual);
  expect(selection('none').forConfig(CONFIG)).toEqual(usual);
});

test('a deathmatch has no missions, and a duel draws the same ones for every player', () => {
  expect(selection([{ kind: 'any' }], { deathmatch: true }).forConfig(CONFIG)).toEqual([]);
  // Both counts follow from seed 12345, round 1 and the wide ranges, so a change to any of these
  // changes them.
  const points = { kind: 'score', count: 3500 };
  const combos = { kind: 'duel_combo', count: 6 };
  expect(selection([], { duel: 'mixed' }).forConfig(CONFIG)).toMatchObject([points, combos]);
  expect(selection([], { duel: 'points' }).forConfig(CONFIG)).toMatchObject([points]);
  expect(selection([], { duel: 'combos' }).forConfig(CONFIG)).toMatchObject([combos]);
  // Equal ends leave one value to draw, whatever the seed is.
  const fixed = { duelPointsMin: 1500, duelPointsMax: 1500, duelCombosMin: 2, duelCombosMax: 2 };
  const drawn = duelMissionTargets({ pieceSeed: 1, pieceRound: 1, config: CONFIG, ranges: fixed });
  expect(drawn).toEqual({ points: 1500, combos: 2 });
});

test('a restored mission counter goes on from where it was', () => {
  const state = createMissionRuntimeState();
  state.uid = 41;
  expect([state.nextUid(), state.uid]).toEqual([41, 42]);
  // NaN falls back to 0, and a list that is null is replaced by an empty one.
  state.uid = Number.NaN;
  state.currentMissions = null as never;
  expect([state.uid, state.currentMissions]).toEqual([0, []]);
});
