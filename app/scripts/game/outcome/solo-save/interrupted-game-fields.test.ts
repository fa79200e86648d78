/*
 * Checks that the registry of run fields can move a run into a fresh set of records, and that odd
 * saved values are read as usable ones. Both tests build their records with createRun and go
 * through capture and restore alone. The first covers the whole table, the second one damaged
 * field at a time.
 */
import { expect, test } from 'vitest';
import { createBoardLevelState } from '../../board/game-board';
import { createRunModeState } from '../../engine/run-mode-state';
import { createJackpotRuntimeState } from '../../rewards/jackpot-runtime-state';
import { createLevelCompletionRuntimeState } from '../level-completion-state';
import { createMissionRuntimeState } from '../missions/mission-runtime-state';
import { createVersusInterruptedFieldRegistry, type InterruptedGameRecords } from './interrupted-game-fields';

/**
 * Makes a new, independent set of records on each call, so one run can be restored into another.
 * The cast is needed because several records carry just the members that the registry touches.
 */
function createRun() {
  const next = {
    type: 3,
    lucky: true,
    details: { brickColor: 'red' } as object,
    // Without details, the old ones stay if the type is unchanged and are emptied if it differs.
    // This makes the order of the three next-piece writers matter in these tests.
    setNextType(type: number, lucky = false, details?: object) {
      Object.assign(next, { type, lucky, details: details ?? (type === next.type ? next.details : {}) });
    },
  };
  const awards = {
    displayedScore: 80,
    syncScore(score: number) {
      awards.displayedScore = score;
    },
    hookScoreAnim: null,
    pendingHookStealPoints: 0,
  };
  const records = {
    _runMode: createRunModeState(),
    _nextPieceChoices: next,
    _runProgress: { score: 100, level: 4, adminUsed: false, activeLevelConfig: {} },
    _hudAwards: awards,
    _gameplayTiming: { dropMs: 400, timeLeftMs: 9000 },
    _levelOvertime: { snapshot: () => ({}), restore() {} },
    _hiddenRewardCells: { automaticDisabled: false },
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: 5000 }),
    _jackpotRuntimeState: createJackpotRuntimeState(),
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _campaignSession: {
      progressEligible: true,
      worldMode: 'campaign',
      practiceReturnContext: null,
      currentWorldNum: 2,
    },
    _editorMode: { playtest: false, playContext: null },
    _worldRunContent: { levelsCompletedThisRun: 1 },
    _gameplayModeSession: { socialGameplayActive: true },
    _missionState: createMissionRuntimeState(),
    _inferno: { capture: () => ({ health: 5 }), restore() {} },
    _skullPotionProgress: { count: 1, target: 3 },
    _inventoryState: { visible: ['potion'], queued: [], selectedIdx: 0 },
    _potionLevelCompletion: { usePending: false, autoRescueActive: false },
    _transformResolution: { pendingFullBoardMatch: false },
    _pieceTurnController: { boardItemCollectedThisTurn: false },
    _earthquakeSession: { state: null, resolutionPending: false },
  } as unknown as InterruptedGameRecords;
  return { records, fields: createVersusInterruptedFieldRegistry(records) };
}

test('a run of 60 fields is taken out and put back whole', () => {
  const played = createRun();
  Object.assign(played.records._runMode, { running: true, paused: true, survival: true });
  Object.assign(played.records._boardLevelState, { lavaHeatElapsedMs: 3000, lastPlacedCol: 5 });
  played.records._runProgress.score = 700;
  const state = played.fields.capture();
  // Guards the table's size: a field added or dropped must be a deliberate change, as the names
  // are keys of stored saves.
  expect(Object.keys(state)).toHaveLength(60);

  const fresh = createRun();
  // Type 9 has also emptied the details, so the restore has to bring back type 3, its luck and the
  // red brick.
  fresh.records._nextPieceChoices.setNextType(9);
  fresh.fields.restore(state);
  // Whether it runs, and whether friends see it, is for the game around it to say.
  const told = { wasRunning: false, wasPaused: false };
  expect(fresh.fields.capture()).toEqual({ ...state, ...told });
});

// Heat of 12500 wraps to 2500, while a negative or unreadable heat becomes 0. An empty cardsMode
// leaves the current mode alone. The missions row relies on the mission state itself, because the
// registry writes that field unchecked.
test.each([
  [{ lavaHeatElapsedMs: 12500 }, { lavaHeatElapsedMs: 2500 }],
  [{ lavaHeatElapsedMs: -1 }, { lavaHeatElapsedMs: 0 }],
  [{ lavaHeatElapsedMs: 'long' }, { lavaHeatElapsedMs: 0 }],
  [{ cardsMode: '' }, { cardsMode: 'mixed' }],
  [{ levelSecretState: undefined }, { levelSecretState: { unlocked: false, pendingRewards: [] } }],
  [{ currentMissions: 'none' }, { currentMissions: [] }],
  [{ nextDetails: undefined }, { nextType: 3, nextLucky: undefined, nextDetails: {} }],
])('reads %j as %j', (saved, expected) => {
  const { fields } = createRun();
  // Starts from a full capture, since a name left out would be written as undefined and spoil the
  // other fields.
  fields.restore({ ...fields.capture(), ...saved });
  // The trip through JSON removes keys that are undefined, so toMatchObject doesn't look for them.
  expect(fields.capture()).toMatchObject(JSON.parse(JSON.stringify(expected)));
});
