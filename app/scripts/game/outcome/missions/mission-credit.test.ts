/*
 * Checks which mission takes the credit for a link or a cascade, and how much of it. `bench`
 * builds a progress session over a list of missions that changes in place, with the game's own
 * block table, link kinds and assignee rule, and with stubs that log calls for the panel, the
 * clock and the boss. The table feeds one link to a new list; the later tests send several through
 * one session, so that credit adds up.
 */
import { expect, test } from 'vitest';
import { blockIdToIndex, SKULL_TYPE } from '../../../rules/block-table';
import { matchKind } from '../../../rules/link-scoring';
import type { CascadeState } from '../../board/types';
import { normalizeMissionComboSize } from '../../stage/mission-panel/mission-panel-labels';
import type { Mission } from '../types';
import { createMissionProgressSession, type MissionMatchOptions } from './mission-progress-session';
import { missionAssigneeAllowsOwner } from './mission-records';

type Goal = Partial<Mission>;

function bench(goals: readonly Goal[], run: { inferno?: boolean; coop?: boolean; host?: number } = {}) {
  // The goal is spread last, so it can override the count of 10 and the progress of 0. `_uid` is
  // the place in the list, from 0.
  const missions = goals.map((goal, _uid) => ({ count: 10, completed: 0, _uid, ...goal }) as Mission);
  const log: string[] = [];
  const progress = createMissionProgressSession({
    missions: () => missions,
    isInferno: () => Boolean(run.inferno),
    onInfernoMatch: (size) => log.push(`boss ${size}`),
    skullType: SKULL_TYPE,
    blockIdToIndex,
    matchKind,
    assigneeAllowsOwner: (mission, owner) =>
      missionAssigneeAllowsOwner(mission, owner, {
        coop: Boolean(run.coop),
        hostPlayerIndex: run.host ?? 0,
      }),
    normalizeComboSize: normalizeMissionComboSize,
    updateMissionUI: () => log.push('panel'),
    isDemo: () => false,
    missionsComplete: () => missions.every(({ completed, count }) => completed >= count),
    freezeTimer: () => log.push('freeze'),
  });
  return { missions, progress, log, done: () => missions.map(({ completed }) => completed) };
}

const CIRCLE = blockIdToIndex('circle');
const HEART = blockIdToIndex('heart');
const simple: Goal = { kind: 'simple' };
const any: Goal = { kind: 'any' };
const circles: Goal = { kind: 'block', blockIdx: CIRCLE, linkSize: 'simple' };
const anyCircles: Goal = { kind: 'block', blockIdx: CIRCLE, linkSize: 'any' };
const air: Goal = { kind: 'air' };
const airCircles: Goal = { kind: 'block', blockIdx: CIRCLE, linkSize: 'air' };
const inTheAir: MissionMatchOptions = { airborne: true };
const byBoth: MissionMatchOptions = { coopOwnerIndexes: [0, 1] };

// The columns are the name, goals, link size, block, options and the progress of each mission
// afterwards. A link of 4 is worth 3 points to `any`, yet 3 of 4 becomes 4 and not 6. In the air,
// lower specificity wins: `air` has 1 against 2 for `circles`, but with no air goal `circles`
// beats `simple` by 2 to 3.
test.each<[string, Goal[], number, number, MissionMatchOptions, number[]]>([
  ['the exact size before any size', [any, simple], 2, CIRCLE, {}, [0, 1]],
  ['more for any size the larger it is', [any, simple], 5, CIRCLE, {}, [3, 0]],
  ['never beyond the count', [{ kind: 'any', count: 4, completed: 3 }], 4, CIRCLE, {}, [4]],
  ['its own block before all blocks', [simple, anyCircles, circles], 2, CIRCLE, {}, [0, 0, 1]],
  ['another block', [circles, simple], 2, HEART, {}, [0, 1]],
  ['nothing once its mission is met', [{ kind: 'double', count: 1, completed: 1 }], 3, HEART, {}, [1]],
  ['a secret: any size only', [simple, circles, anyCircles], 4, CIRCLE, { secretMatch: true }, [0, 0, 3]],
  ['a secret without a taker', [simple, { kind: 'triple' }], 4, CIRCLE, { secretMatch: true }, [0, 0]],
  ['air: the missions of the air', [simple, air, airCircles], 2, CIRCLE, inTheAir, [0, 0, 1]],
  ['air: any block in the air before a size', [circles, air], 2, CIRCLE, inTheAir, [0, 1]],
  ['air: the others when it has none', [simple, circles], 2, CIRCLE, inTheAir, [0, 1]],
  ['the team’s mission first', [simple, { kind: 'simple', team: true }], 2, HEART, byBoth, [0, 1]],
  ['not the team’s for one player', [{ kind: 'simple', team: true }, simple], 2, HEART, {}, [0, 1]],
])('a link is credited once: %s', (_, goals, size, type, options, expected) => {
  const { progress, done, missions } = bench(goals);
  // Joined to a string before the link, because the missions themselves change. The answer must be
  // true just when the expected progress differs from this, so a met or unfit mission has to give
  // false.
  const before = missions.map(({ completed }) => completed).join();
  expect(progress.registerMatch(size, type, options)).toBe(before !== expected.join());
  expect(done()).toEqual(expected);
});

test('a mission of one partner is earned by that partner only', () => {
  // The host is player 1 here, so the guest's mission belongs to player 0. The first link
  // therefore falls to `any`. Without the assignee rule both links would go to the simple mission,
  // giving 2 and 0.
  const { progress, done } = bench([{ kind: 'simple', assignee: 'guest' }, any], { coop: true, host: 1 });
  progress.registerMatch(2, HEART, { playerIndex: 1 });
  progress.registerMatch(2, HEART, { playerIndex: 0 });
  expect(done()).toEqual([1, 1]);
});

test('a cascade earns the most demanding combo once, and the last one stops the clock', () => {
  const combo = (comboSize: number, more: Goal = {}): Goal => ({
    kind: 'combo',
    comboSize,
    count: 1,
    ...more,
  });
  const { progress, done, log } = bench([combo(2), combo(3), combo(3, { team: true }), combo(4)]);
  const cascade = (comboCount: number, owners: number[] = []) =>
    ({ comboCount, comboMissionRegistered: false, coopOwnerIndexes: new Set(owners) }) as CascadeState;
  // Both partners took part, so the team's mission wins the tie between the two of size 3,
  // although it stands later in the list.
  const first = cascade(3, [0, 1]);
  expect(progress.registerCascadeCombo(first)).toBe(true);
  expect(progress.registerCascadeCombo(first)).toBe(false);
  expect(done()).toEqual([0, 0, 1, 0]);
  // The cascade of 9 earns only the mission of size 4, the largest one pending. The 3 takes the
  // one left of its size and the 2 the smallest, which completes the list and puts `freeze` after
  // the fourth `panel`.
  for (const length of [9, 3, 2]) progress.registerCascadeCombo(cascade(length));
  expect(done()).toEqual([1, 1, 1, 1]);
  expect(log).toEqual(['panel', 'panel', 'panel', 'panel', 'freeze']);
});

test('the boss hears of every link, and of a mission’s points when the cascade ends', () => {
  const { progress, missions, log } = bench([any], { inferno: true });
  const cascadeState = {} as CascadeState;
  // The skull link reaches the boss but earns no mission, not even the one for any link.
  expect(progress.registerMatch(3, SKULL_TYPE, { scorePoints: 20, cascadeState })).toBe(false);
  progress.registerMatch(2, HEART, { scorePoints: 10, cascadeState });
  progress.registerMatch(4, HEART, { scorePoints: 30, cascadeState, secretMatch: true });
  // The secret link adds no `boss` entry, but it does earn the mission: 1 point for the link of 2
  // and 3 for the link of 4 make 4. Their base points add up to 10 + 30 = 40, without the skull's
  // 20.
  expect(log).toEqual(['boss 3', 'boss 2']);
  expect(missions[0]).toMatchObject({ completed: 4, _infernoPendingDamage: true });
  expect(cascadeState.infernoMissionBasePoints).toEqual(new Map([[0, 40]]));
});
