/*
 * Checks which missions a level sets in each mode and how a duel's missions are filled. The bench
 * builds the shell over a few plain records and hands them back, so a test can change the mode or
 * the score and watch the shell's answer. Its `missions` helper resets the progress before it
 * reads the list, so asking for the goals also starts the level's missions afresh.
 */
import { describe, expect, it } from 'vitest';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import type { RunMode } from '../../../game/engine/types';
import type { AuthoredMission, Mission } from '../../../game/outcome/types';
import type { DeathmatchMissionRuntimeShellPorts } from '../../ports/deathmatch-mission-runtime';
import { createDeathmatchMissionRuntimeShell } from './deathmatch-mission-shell';

function shellBench({ authored = [], ...modes }: Partial<RunMode> & { authored?: AuthoredMission[] } = {}) {
  const runMode = Object.assign(createRunModeState(), modes);
  const progress = { score: 100, activeLevelConfig: { globalLevel: 3, level: 3, worldKey: 'forest' } };
  const api = {
    _runMode: runMode,
    _runProgress: progress,
    _levelCompletionState: { transitionStarted: true, advancingThroughMap: true },
    _coopSessionState: { hostPlayerIndex: 1 },
    _inferno: { makeMissions: () => [{ kind: 'any', count: 1, completed: 0, _uid: 99 }] },
    _versusRandom: { pieceSeed: () => 5, pieceRound: () => 1 },
    _activeWorldLevelInfo: () => ({ levelData: { missions: authored } }),
    _cancelMissionDoneAnimations() {},
  };
  const shell = createDeathmatchMissionRuntimeShell(api as unknown as DeathmatchMissionRuntimeShellPorts);
  const missions = (): Mission[] => {
    shell.resetMissionProgress();
    return shell._missionState.currentMissions;
  };
  const goals = () => missions().map(({ kind, count }) => `${kind} ${count}`);
  return { shell, api, runMode, progress, missions, goals };
}

describe('the missions of a level', () => {
  it('are the designer’s, or the usual ones', () => {
    // The unknown kind is dropped. With no authored missions at all, the usual three take their
    // place.
    const { goals, api } = shellBench({ authored: [{ kind: 'triple', count: 4 }, { kind: 'nonsense' }] });
    expect(goals()).toEqual(['triple 4']);
    // The bench starts with both flags true, so this proves that the reset clears them.
    expect(api._levelCompletionState).toEqual({ transitionStarted: false, advancingThroughMap: false });
    expect(shellBench().goals()).toEqual(['simple 15', 'double 2', 'triple 1']);
  });

  it('are none in survival and in a deathmatch, and the boss sets his own', () => {
    expect(shellBench({ survival: true }).missions()).toEqual([]);
    const { shell, missions } = shellBench({ versus: true });
    // Whether a match is a deathmatch is decided by these rules, so they have to be set before the
    // missions are read.
    shell._configureVersusMissionRules({ versus: true, versusRules: { missionsMode: 'deathmatch' } });
    expect(shell._isDeathmatchMode()).toBe(true);
    expect(missions()).toEqual([]);
    // The single goal comes from the bench's `_inferno` fake.
    expect(shellBench({ inferno: true }).goals()).toEqual(['any 1']);
  });

  it.each([
    ['points', ['score 1500']],
    ['combos', ['duel_combo 2']],
    ['mixed', ['score 1500', 'duel_combo 2']],
  ])('are points or combos in a duel for %s', (duelObjective, expected) => {
    const { shell, goals } = shellBench({ versus: true });
    shell._configureVersusMissionRules({
      versus: true,
      versusRules: { missionsMode: 'duel', duelObjective },
    });
    expect(goals()).toEqual(expected);
  });
});

describe('a duel', () => {
  function duel() {
    const bench = shellBench({ versus: true });
    // No objective is named, which gives the mixed pair, points first and combos second. Equal
    // limits fix the goal for combos at 5.
    const versusRules = { missionsMode: 'duel', duelCombosMin: 5, duelCombosMax: 5 };
    bench.shell._configureVersusMissionRules({ versus: true, versusRules });
    const [score, combos] = bench.missions();
    return { ...bench, score: score!, combos: combos! };
  }

  it('counts the points of its level, and takes none back', () => {
    const { shell, progress, score } = duel();
    // The level began at 100 points, so 900.4 means 800.4 gained, counted as 800. The second call
    // finds nothing new and returns false.
    progress.score = 900.4;
    expect([shell._syncVersusDuelScoreMission(), shell._syncVersusDuelScoreMission()]).toEqual([true, false]);
    // Below the starting score, the 800 points already counted stay.
    progress.score = 50;
    expect(shell._syncVersusDuelScoreMission()).toBe(false);
    expect(score.completed).toBe(800);
    // Far more than needed, so the count stops at the goal of 1500.
    progress.score = 99999;
    shell._syncVersusDuelScoreMission();
    expect(score.completed).toBe(1500);
  });

  it('counts the links of a cascade from the second on', () => {
    const { shell, runMode, combos } = duel();
    // A cascade of n links adds n - 1: one link adds nothing, three add 2 and four add 3, which
    // reaches the goal of 5. The last cascade finds the mission full and returns false.
    expect([1, 3, 4, 5].map((count) => shell._registerVersusDuelCombo(count))).toEqual([
      false,
      true,
      true,
      false,
    ]);
    expect(combos.completed).toBe(5);
    combos.completed = 0;
    // The mission has room again, so the refusal below is due to the mode alone.
    runMode.versus = false;
    expect(shell._registerVersusDuelCombo(3)).toBe(false);
  });
});

it('a mission with an owner is earned by that partner only', () => {
  const { shell, runMode } = shellBench();
  const allows = shell._missionAssigneeAllowsOwner;
  // Outside co-op, a mission without an assignee is open to owner 7, while one for the guest is
  // refused to owner 0.
  expect([allows({}, 7), allows({ assignee: 'guest' }, 0)]).toEqual([true, false]);
  runMode.coop = true;
  // The bench makes player 1 the host, so the guest is owner 0. The host and owner 2 are both
  // refused.
  expect([0, 1, 2].map((owner) => allows({ assignee: 'guest' }, owner))).toEqual([true, false, false]);
});

// No rules have been configured here, so the full 20000 is what the shell starts with.
it('a player is unhurt before any match', () => {
  expect(shellBench().shell._deathmatchRunState.health).toBe(20000);
});
