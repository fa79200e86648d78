/*
 * Runs the adapter on a hand-made state whose parts either do nothing or write down what they were
 * told. The mode and world records are the real ones, because the choice between the official and
 * a community's statistics depends on what `beginRun` leaves in them.
 */
import { expect, test } from 'vitest';
import { createRunModeState } from '../engine/run-mode-state';
import { createWorldRunContentState, type OnlineWorldRun } from '../stage/world-run-content';
import {
  createGameplayStartRuntimeAdapter,
  type GameplayStartRuntimeActions,
  type GameplayStartRuntimeState,
} from './start-runtime-adapter';

function adapterBench() {
  const calls: unknown[] = [];
  const told = new Set<string>();
  // `reset` reports the scope selected last, so the list also shows that the selection came first.
  let scope = '';
  const nothing = { clear() {}, reset() {}, start() {}, stop() {} };
  const state = {
    runMode: createRunModeState(),
    editorMode: { playtest: false },
    worldRunContent: createWorldRunContentState(),
    versusWorldShift: nothing,
    versusHallucinations: nothing,
    communityRating: nothing,
    campaignEndgameStats: {
      selectScope(next: string) {
        scope = next;
      },
      reset: () => calls.push(`reset ${scope}`),
      // True once per scope: `add` returns the set, which is truthy, and the next call finds the
      // scope in it.
      markTelemetryStarted: () => !told.has(scope) && Boolean(told.add(scope)),
    },
    runProgress: {},
    boardLevelState: {},
    levelCompletionState: nothing,
    potionLevelCompletion: {},
    inferno: nothing,
  };
  const actions = {
    trackCampaignEndgameStats: () => true,
    startCampaignEndgameTelemetry: () => calls.push('official'),
    postCampaignEndgameTelemetry: (key: string, event: string) => calls.push(`${key} ${event}`),
    isOnlineFeatureAvailable: () => true,
    isAdminModeActive: () => false,
  };
  const adapter = createGameplayStartRuntimeAdapter({
    getState: () => state as unknown as GameplayStartRuntimeState,
    actions: actions as unknown as GameplayStartRuntimeActions,
  });
  return { adapter, state, calls };
}

// Level 5 and the restored game leave no entry. The community's second start resets its statistics
// again but sends no second `played`.
test('the statistics of a campaign begin at its first level, and a community hears of it once', () => {
  const { adapter, calls } = adapterBench();
  const worldId = 'community-campaign:7';
  const community = { isCommunityCampaign: true, campaignId: '7', worldId } as OnlineWorldRun;
  adapter.resetRunState(null, 5);
  adapter.resetRunState(null, 1, { restoredSnapshot: true });
  adapter.resetRunState(null, 1);
  adapter.resetRunState(community, 1);
  adapter.resetRunState(community, 1);
  expect(calls).toEqual([
    'reset campaign',
    'official',
    `reset ${worldId}`,
    'user:community-campaign:7:g0 played',
    `reset ${worldId}`,
  ]);
});

// Fractions are rounded and negative scores end at 0. The text '900' gives 0 too, since
// `Number.isFinite` doesn't convert strings.
test.each<[boolean, unknown, number]>([
  [true, 1234.6, 1235],
  [true, -3, 0],
  [true, '900', 0],
  [true, undefined, 0],
  [false, 1234, 0],
])('in versus %s a score of %o begins at %i', (versus, versusScore, score) => {
  const { adapter, state } = adapterBench();
  // The mode is set on the record because `initialScore` asks `runMode` and not the options.
  state.runMode.versus = versus;
  expect(adapter.initialScore({ versusScore: versusScore as number })).toBe(score);
});
