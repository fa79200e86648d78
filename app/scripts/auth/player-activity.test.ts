/*
 * Runs the rules of createPlayerActivity over fakes that write into one log. A test describes its
 * run through the options of activity(), calls a rule and compares the whole log, so a missing
 * call, an extra one or a wrong order fails it. canRecordGame is checked by its answer instead.
 */
import { expect, test, vi } from 'vitest';
import type { RunMode } from '../game/engine/types';
import type { OnlineWorldRun } from '../game/stage/world-run-content';
import { createPlayerActivity } from './player-activity';

const community: OnlineWorldRun = { isCommunity: true, worldId: 'w1' };

function activity(
  mode: Partial<RunMode> = {},
  { world = community as OnlineWorldRun | null, adminUsed = false, admin = false, sub = 'ada' } = {},
) {
  // The rules read this same object at call time, so a test can move the player to another level
  // between two frames.
  const runProgress = { level: 1, score: 900, adminUsed };
  const log: string[] = [];
  const rules = createPlayerActivity({
    runMode: { survival: false, ...mode } as RunMode,
    runProgress,
    runContent: { onlineWorld: world },
    botRunner: false,
    currentSub: () => sub,
    isAdminModeActive: () => admin,
    // Null in survival, where canRecordGame has to be true through runMode.survival alone.
    statsCategory: () => (mode.survival ? null : 'campaign'),
    rememberLevelReached: (_, level) => log.push(`reached ${level}`),
    rememberPlayed: (worldId) => log.push(`played ${worldId}`),
    countGamePlayed: vi.fn(),
    offerPersonalBest: (player, board, score) => log.push(`${player} ${board} ${score}`),
  });
  return { ...rules, runProgress, log };
}

test('a community level counts once, from its first frame', () => {
  const { onActivePlay, runProgress, log } = activity();
  // The second frame of a level finds world, player and level already noted and returns early:
  // four frames leave two pairs of entries.
  for (const level of [1, 1, 2, 2]) {
    runProgress.level = level;
    onActivePlay();
  }
  expect(log).toEqual(['reached 1', 'played w1', 'reached 2', 'played w1']);
});

// Practice and help hold back just the reached level; the demo and a missing world return before
// anything is remembered.
test.each([
  ['practice', { practice: true }, {}, ['played w1']],
  ['a run with help', {}, { adminUsed: true }, ['played w1']],
  ['the demo', { demo: true }, {}, []],
  ['the campaign', {}, { world: null }, []],
])('a level isn’t reached in %s', (_, mode, run, expected) => {
  const { onActivePlay, log } = activity(mode, run);
  onActivePlay();
  expect(log).toEqual(expected);
});

// The finished category is 'campaign' in all rows: survival and co-op must win over it.
test.each([
  ['survival', { survival: true }, {}, ['ada survival 900']],
  ['co-op', { coop: true }, {}, ['ada coop 900']],
  ['the campaign', {}, {}, ['ada campaign 900']],
  ['skipped levels', { testingLevelSkip: true }, {}, []],
  ['help', {}, { adminUsed: true }, []],
  ['a guest', {}, { sub: '' }, []],
])('the personal best after %s', (_, mode, run, expected) => {
  const { onGameFinished, log } = activity(mode, run);
  onGameFinished('campaign');
  expect(log).toEqual(expected);
});

test('no game is recorded while the administrators’ tools are on', () => {
  expect(activity({ survival: true }).canRecordGame()).toBe(true);
  expect(activity({}, { admin: true }).canRecordGame()).toBe(false);
  expect(activity({ demo: true }).canRecordGame()).toBe(false);
});
