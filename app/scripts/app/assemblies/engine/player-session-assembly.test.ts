/*
 * Builds a player session over faked ports and checks how its layers work together. The bench
 * supplies a handful of records, turns every other port into an entry in one call list, and swaps
 * the controller's layer for a stub that keeps the ports it was given. Tests act on the session or
 * on those kept ports, then read the outcome from the records and from the order of the list.
 */
import { describe, expect, test, vi } from 'vitest';
import { createBoardLevelState } from '../../../game/board/game-board';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import type { GameplayRankDeps } from '../../../rankings/gameplay-rank-session';
import { HOURGLASS_SILVER_TYPE } from '../../../rules/block-table';
import { LEVEL_CONFIGS } from '../../../rules/worlds/level-configs';
import type { PlayerSessionAssemblyPorts } from '../../ports/player-session';
import { createPlayerSessionAssembly } from './player-session-assembly';
import type { GamepadRuntimePorts, PlayerSessionParts } from './player-session-assembly-parts';

/** Nobody holds a controller: its layer is only asked what it was given. */
const controller = vi.hoisted(() => ({ build: (_: GamepadRuntimePorts): object => ({}) }));
// Vitest lifts this mock above the imports, so it can only use something that is hoisted as well,
// which is why `controller` is. The arrow looks up `build` at each call, so every bench can
// install its own stub.
vi.mock('../input/gamepad-runtime-composition', () => ({
  createGamepadRuntimeComposition: (ports: GamepadRuntimePorts) => controller.build(ports),
}));

/** The session of a player, with everything around it written down. */
function sessionBench() {
  const calls: string[] = [];
  // Makes a fake that logs its name and arguments, joined by blanks, and returns undefined:
  // `note('controller lost')(5)` logs `controller lost 5`.
  const note =
    (call: string) =>
    (...values: unknown[]) =>
      void calls.push([call, ...values].join(' '));

  // The session gets these same objects and the test gets them back, so a field such as
  // `_runMode.survival` can be changed after the build and the session sees it.
  const records = {
    LEVEL_CONFIGS,
    CARD_DEFS: [],
    _runMode: createRunModeState(),
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: 5000 }),
    _boardDimensions: { cols: 8 },
    _cardState: { hookShieldCount: 0 },
    _identity: { googleUser: { sub: 'me' } },
    _editorMode: { playtest: false },
    _deathmatchRunState: { health: 7 },
    _versusAttackState: { wallRise: null },
    _versusInventoryExchangeSession: { state: () => null },
    _versusRules: {},
    _versusOpponentReveal: { hasAccess: () => false },
    _campaignEndgameStats: { addItem: note('acquired'), useItem: note('used') },
    _trackCampaignEndgameStats: () => true,
    _isDeathmatchMode: () => false,
    cellPos: () => ({ x: 0, y: 0 }),
    t: (key: string) => key,
    performance: { now: () => 0 },
    document: { getElementById: () => null },
    window: {},
  };
  // A port missing from the records reads as a logging function. The test is `in`, not truthiness,
  // so a record may hold null or false. A port whose members or return value matter has to be
  // listed above, because a note returns undefined.
  const api = new Proxy(records as unknown as PlayerSessionAssemblyPorts, {
    get(target, name: keyof PlayerSessionAssemblyPorts & string) {
      return name in target ? target[name] : note(name);
    },
  });

  // Filled in during the build: the rank session's dependencies and the ports handed to the
  // controller's layer.
  const built = {} as {
    rank: GameplayRankDeps;
    gamepadPorts: GamepadRuntimePorts;
  };
  const parts = {
    createGameplayRankSession(deps: GameplayRankDeps) {
      built.rank = deps;
      return {
        leaderboard: {
          // True only for an empty list in campaign mode, so one check proves both values that a
          // bare `_applyLeaderboardScores()` passes on.
          applyScores: (scores: unknown[], mode: string) => scores.length === 0 && mode === 'campaign',
        },
        livePlacement: (id: string) => id,
      };
    },
    createVersusInventoryExchangeModel: () => ({}),
    createVersusInventoryStealSession: () => ({}),
    createVersusInventoryAttackFlightView: () => ({}),
    createSteamProgressRuntime: () => ({ award: note('achievement') }),
    getAchievementRuntime: () => null,
  } as unknown as PlayerSessionParts;
  // Has to be set before the session is created below, because the build itself calls it.
  controller.build = (ports) => {
    built.gamepadPorts = ports;
    return { _gamepadDisconnect: { handle: note('controller lost') } };
  };

  return { session: createPlayerSessionAssembly(api, parts), built, records, calls };
}

// Building may read records and pass functions on. A logging port called that early, before the
// layers are complete, would show up in the list.
test('calls nobody while it is built', () => {
  const { calls } = sessionBench();
  expect(calls).toEqual([]);
});

test('every layer works on the same records, and reaches the ones built after it', () => {
  const { session, built, calls } = sessionBench();
  // `toBe` compares identity: an equal copy would fail, since a change made by one layer would not
  // reach the other.
  expect(built.gamepadPorts._gameBoard).toBe(session._gameBoard);
  expect(built.gamepadPorts._controllerInputState).toBe(session._controllerInputState);
  expect(session._runProgress.activeLevelConfig).toMatchObject({ globalLevel: 1 });

  // The handler comes from the inventory, which is built before the controller's layer. It still
  // reaches the stub, because its `_gamepadDisconnect` port is a getter read when the handler
  // runs.
  built.gamepadPorts._handleGamepadDisconnected(5);
  expect(calls.join()).toContain('controller lost 5');
});

test('a new survival level ends the protection, then counts the cards, then lets them act', () => {
  const { session, records, calls } = sessionBench();
  records._boardLevelState.iceBootActive = true;
  records._runMode.survival = true;
  session._survivalRun.advanceLevel();
  expect(records._boardLevelState.iceBootActive).toBe(false);
  // Comparing the filtered list with `steps` proves the order, and that each step ran exactly
  // once.
  const steps = ['_syncEnvironmentalProtectionVisuals', '_tickCardDurations', '_applyLevelStartCardEffects'];
  expect(calls.filter((call) => steps.includes(call))).toEqual(steps);
});

test("a card's charge protects from hooks without the level's protection, and outlives it", () => {
  const { session, built, records } = sessionBench();
  // Puts a changed copy in place, so the level table that the tests share stays as it was.
  session._runProgress.activeLevelConfig = {
    ...session._runProgress.activeLevelConfig,
    allowedSpecials: { hook: true },
  };
  const { _activateHookShieldEffect: activate, _environmentalInventoryItemUnavailable: unavailable } =
    built.gamepadPorts;
  // One charge counts as protection although the level's own flag is unset, so the item is
  // unavailable and activating it is refused.
  records._cardState.hookShieldCount = 1;
  expect(unavailable('hook_shield')).toBe(true);
  expect(activate()).toBe(false);

  // With no charge left the same call succeeds and sets the level's flag.
  records._cardState.hookShieldCount = 0;
  expect(activate()).toBe(true);
  expect(records._boardLevelState.hookShieldActive).toBe(true);
});

// The same steps run with the demo flag off and on: a real run earns both achievements, a demo
// none.
test.each([
  [false, ['achievement HOURGLASS', 'achievement USE_EARTHQUAKE']],
  [true, []],
])("what an hourglass and an item earn the player, in the menu's show: %s", (demo, earned) => {
  const { session, records, calls } = sessionBench();
  Object.assign(records._runMode, { running: true, demo });
  session._awardHourglass(HOURGLASS_SILVER_TYPE, 1, 1);
  session._awardEarthquake({ silent: true });
  // The hourglass took no slot, so the earthquake is at index 0.
  session._useItem(0);
  expect(calls.filter((call) => call.startsWith('achievement'))).toEqual(earned);
});

describe('the record of a campaign', () => {
  test('counts plain items that were won and used, no cards', () => {
    const { session, records, calls } = sessionBench();
    records._runMode.running = true;
    // The card takes index 0 and the earthquake index 1, hence `_useItem(1)`. A card is an object,
    // not a string, so it leaves no `acquired` entry.
    session._awardItem({ type: 'card', cardId: 'vs_wallup', payload: {} }, { silent: true });
    session._awardEarthquake({ silent: true });
    session._useItem(1);
    expect(calls.filter((call) => /^(acquired|used)/.test(call))).toEqual([
      'acquired earthquake',
      'used earthquake',
    ]);
    expect(calls).toContain('achievement USE_EARTHQUAKE');
  });

  test('counts nothing in a run that it leaves out', () => {
    const { session, records, calls } = sessionBench();
    // Replacing the port after the build works because it is asked again at each award.
    records._trackCampaignEndgameStats = () => false;
    session._awardEarthquake({ silent: true });
    expect(calls.join()).not.toContain('acquired');
  });
});

test('the rank is read from the running game', () => {
  const { session, built, records } = sessionBench();
  Object.assign(session._runProgress, { score: 90, level: 4 });
  records._runMode.survival = true;
  // `state()` makes a new snapshot when called, so it shows the values set after the build.
  expect(built.rank.state()).toMatchObject({
    playerId: 'me',
    survivalMode: true,
    score: 90,
    level: 4,
    health: 7,
  });
  expect(session._applyLeaderboardScores()).toBe(true);
  // Without an argument the signed-in player's `sub` is used, here `me`. The stub returns the id
  // that it gets.
  expect(session._versusLivePlacement()).toBe('me');
  expect(session._versusLivePlacement('rival')).toBe('rival');
});
