/*
 * Checks which calls the end of a level makes, and in what order. Stub callbacks write words to a
 * shared log, while the commit and the pending setters change the state object that the
 * coordinator reads, so one call sees what the last one left. The table makes a single attempt
 * from each starting state; the last test takes one completion through several calls.
 */
import { expect, test } from 'vitest';
import type { Mission } from '../types';
import {
  createMissionCompletionCoordinator,
  type MissionCompletionSnapshot,
  type WorldShift,
} from './mission-completion-coordinator';

const WON = [{ kind: 'any', count: 1, completed: 1 }] as Mission[];

function bench(
  run: Partial<MissionCompletionSnapshot> = {},
  missions = WON,
  shift: WorldShift | null = null,
) {
  const log: string[] = [];
  const say = (word: string) => () => void log.push(word);
  // Fields left out of `run` stay undefined, which the coordinator treats like false or null.
  const state = { versus: false, testingLevelSkip: false, ...run } as MissionCompletionSnapshot;
  const coordinator = createMissionCompletionCoordinator({
    missions: () => missions,
    infernoMode: () => false,
    worldShift: () => shift,
    // `push` answers the new length, so this logs the word and returns true at once.
    replayBackLevel: () => log.push('replay') > 0,
    state: () => state,
    freezeTimer: say('freeze'),
    holdForXPReward: () => false,
    clearCurrentUnlessPortal: say('piece'),
    ensureCascade: say('cascade'),
    resumeLoop: say('run'),
    resetMissionProgress: say('missions'),
    updateMissionUI: say('panel'),
    commitTransition() {
      state.transitionStarted = true;
      log.push('commit');
    },
    resetTimeWarning: say('warning'),
    reportLevelFinished: say('report'),
    incrementCompletedLevels: say('count'),
    planAdvance: () => ({ nextLevel: 2 }),
    setPendingAdvance(plan) {
      state.pendingAdvance = plan;
    },
    setPendingCascade() {
      state.pendingCascade = true;
    },
    reportVersusLevelFinished: say('match'),
  });
  return { coordinator, log, state };
}

/**
 * The last four words come from the nudge that closes a commit. The two pending setters log
 * nothing.
 */
const COMMIT = 'commit freeze piece warning report count cascade freeze piece cascade run';

// The columns are the name, the arguments of `bench`, the answer of `advanceLevelFromMissions` and
// the log. True with an empty log means that play must stop although this call began nothing.
test.each<[string, Parameters<typeof bench>, boolean, string]>([
  ['won', [], true, COMMIT],
  ['without missions', [{}, []], false, ''],
  ['in the demo', [{ demo: true }], false, 'missions panel'],
  ['skipped by an administrator', [{ testingLevelSkip: true }], true, COMMIT.replace('report ', '')],
  ['in a match', [{ versus: true }], true, COMMIT.replace('count', 'count match')],
  ['committed already', [{ transitionStarted: true }], true, ''],
  ['thrown back', [{ versus: true }, WON, { kind: 'back', phase: 'playing' }], true, 'replay'],
  ['on the way back', [{ versus: true }, WON, { kind: 'back', phase: 'replaying' }], true, ''],
  [
    'teleported',
    [{ versus: true }, WON, { kind: 'teleport', phase: 'playing' }],
    true,
    COMMIT.replace('count', 'count match'),
  ],
  ['won under a dialog', [{ held: true }], true, COMMIT.replace(' piece cascade run', '')],
])('a level %s', (_, setup, stops, steps) => {
  const { coordinator, log } = bench(...setup);
  expect(coordinator.advanceLevelFromMissions()).toBe(stops);
  expect(log.join(' ')).toBe(steps);
});

test('a completion waits behind what holds play and goes on after it; a second commit changes nothing', () => {
  const { coordinator, log, state } = bench({ held: true });
  coordinator.advanceLevelFromMissions();
  // Drops the words of the commit. The second attempt then logs nothing, the nudge under the hold
  // gives the first `freeze`, and the nudge after it gives the other four words.
  log.length = 0;
  expect(coordinator.advanceLevelFromMissions()).toBe(true);
  expect(coordinator.nudgePendingLevelCompletion()).toBe(true);
  state.held = false;
  coordinator.nudgePendingLevelCompletion();
  expect(log).toEqual(['freeze', 'freeze', 'piece', 'cascade', 'run']);
  state.waitingForSpace = true;
  expect(coordinator.nudgePendingLevelCompletion()).toBe(false);
});
