/*
 * Runs the real createPlayerSessionAssembly against invented ports and parts, then checks how it
 * wires them together. The bench keeps the options handed to each fake factory in `built`, so a
 * test can call those callbacks as the receiving runtime would. Recorder functions write to one
 * shared `calls` list, which makes the order of effects comparable. Each test builds its own
 * bench, so changing `records` in one leaves the others alone.
 */
import { describe, expect, test } from 'vitest';
import {
  localRuntimePortsForPlayerSessionAssembly,
  type PlayerSessionAssemblyPorts,
  sharedRuntimePortsForPlayerSessionAssembly,
} from '../../app/ports/player-session';
import { LEVEL_CONFIGS } from '../../campaign/level-configs';
import { createBoardLevelState } from '../board/game-board';
import { createPlayerSessionAssembly } from './player-session-assembly';
import type {
  GamepadRuntimePorts,
  InventoryGameplayPorts,
  PlayerSessionParts,
} from './player-session-assembly-parts';
import { createRunModeState } from './run-mode-state';
import type {
  GameplayInventoryOptions,
  GameplayRankDeps,
  SurvivalRuntimeDeps,
} from './session-state-composition-parts';

const PORTS: ReadonlySet<PropertyKey> = new Set([
  ...sharedRuntimePortsForPlayerSessionAssembly,
  ...localRuntimePortsForPlayerSessionAssembly,
]);

/** The session of a player, with everything around it written down. */
function sessionBench() {
  const calls: string[] = [];
  // Makes a recorder that logs its name and arguments joined by spaces, so note('shake')(2) adds
  // 'shake 2'. It returns undefined, so code that needs an answer from a port must get a real
  // entry in `records`.
  const note =
    (call: string) =>
    (...values: unknown[]) =>
      void calls.push([call, ...values].join(' '));

  const records = {
    LEVEL_CONFIGS,
    _runMode: createRunModeState(),
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: 5000 }),
    _boardDimensions: { cols: 8 },
    _cardState: { hookShieldCount: 0 },
    _identity: { googleUser: { sub: 'me' } },
    _editorMode: { playtest: false },
    _deathmatchRunState: { health: 7 },
    _versusAttackState: { wallRise: null },
    _campaignEndgameStats: { addItem: note('acquired'), useItem: note('used') },
    // A test replaces this function after the session is built. That takes effect only while the
    // assembly looks the port up at call time instead of keeping the first function.
    _trackCampaignEndgameStats: () => true,
    _isDeathmatchMode: () => false,
    performance: { now: () => 0 },
    document: {},
    window: {},
  };
  const api = new Proxy(records as unknown as PlayerSessionAssemblyPorts, {
    // Reading a name outside both port lists throws, so the assembly can't depend on an undeclared
    // port unnoticed. A declared port without a record gets a new recorder at each read, so two
    // reads of it are never the same function.
    get(target, name: keyof PlayerSessionAssemblyPorts & string) {
      if (!PORTS.has(name)) throw new Error(`Not a port: ${name}`);
      return name in target ? target[name] : note(name);
    },
  });

  // Empty until createPlayerSessionAssembly calls the factories below, which fill it in. A test
  // that reads a field relies on that factory having run during assembly.
  const built = {} as {
    survival: SurvivalRuntimeDeps;
    inventory: GameplayInventoryOptions;
    rank: GameplayRankDeps;
    inventoryPorts: InventoryGameplayPorts;
    gamepadPorts: GamepadRuntimePorts;
  };
  const parts = {
    createControllerInputState: () => ({ connected: false }),
    createSurvivalRuntime(deps: SurvivalRuntimeDeps) {
      built.survival = deps;
      return {};
    },
    createGameplayInventoryRuntime(options: GameplayInventoryOptions) {
      built.inventory = options;
      return {
        environmental: { resetForLevel: note('protection ends') },
        cardUse: { isLaunching: () => true },
      };
    },
    createGameplayRankSession(deps: GameplayRankDeps) {
      built.rank = deps;
      return {
        leaderboard: {
          // True only for an empty list and 'campaign', so the later toBe(true) proves that both
          // arguments were filled in as expected when the caller gave none.
          applyScores: (scores: unknown[], mode: string) => scores.length === 0 && mode === 'campaign',
        },
        livePlacement: (id: string) => id,
      };
    },
    createInventoryGameplayRuntimeComposition(ports: InventoryGameplayPorts) {
      built.inventoryPorts = ports;
      return {
        // Earthquake is at index 1 but the test expects 'shake 2', so the denied path adds one
        // before it shakes. An item that isn't held, such as ice_boot, gives -1 and must shake
        // nothing.
        _inventoryStackIndex: (item: string) => ['potion', 'earthquake'].indexOf(item),
        _shakeSlot: note('shake'),
        _potionLevelCompletion: { usePending: true },
      };
    },
    createGamepadRuntimeComposition(ports: GamepadRuntimePorts) {
      built.gamepadPorts = ports;
      return { _virtualKeyboard: 'keyboard', _openVirtualKeyboard: note('keyboard opens') };
    },
  } as unknown as PlayerSessionParts;

  return { session: createPlayerSessionAssembly(api, parts), built, records, calls };
}

test('publishes 105 members and calls nobody while it is built', () => {
  const { session, calls } = sessionBench();
  expect(Object.keys(session)).toHaveLength(105);
  // Only ports that go through note leave a trace, so a call to performance.now or
  // _isDeathmatchMode during the build would not show here.
  expect(calls).toEqual([]);
});

test('every layer works on the same records, and reaches the ones built after it', () => {
  const { session, built, calls } = sessionBench();
  // toBe compares identity: an equal copy would fail, because a change made by one layer would
  // then not reach the other.
  expect(built.inventoryPorts._gameBoard).toBe(session._gameBoard);
  expect(built.gamepadPorts._controllerInputState).toBe(session._controllerInputState);
  expect(session._runProgress.activeLevelConfig).toMatchObject({ globalLevel: 1 });

  expect(built.inventory.itemUseOptions.potionUsePending()).toBe(true);
  // The answer comes from the object returned by the same factory that received this callback, so
  // the callback must look it up when called, not when it is created.
  expect(built.inventory.itemUseOptions.isCardLaunching()).toBe(true);
  expect(built.inventoryPorts._virtualKeyboard).toBe('keyboard');
  built.inventoryPorts._openVirtualKeyboard('name');
  expect(calls).toEqual(['keyboard opens name']);
});

test('a new survival level ends the protection, then counts the cards, then lets them act', () => {
  const { built, calls } = sessionBench();
  // The order matters to the assertion: protection from the old level is reset before card
  // durations tick, and start effects come last.
  built.survival.onLevelAdvanced(2);
  expect(calls).toEqual(['protection ends', '_tickCardDurations', '_applyLevelStartCardEffects']);
});

test("a card's charge protects from hooks without the level's protection, and outlives it", () => {
  const { built, records } = sessionBench();
  // The setter writes the level's flag, while the getter is also true when a card charge is left.
  // With the flag false, a count of 0 gives false and a count of 1 gives true.
  const { hookShieldActive, setHookShieldActive } = built.inventory.environmentalOptions;
  expect(hookShieldActive()).toBe(false);
  setHookShieldActive(true);
  expect(records._boardLevelState.hookShieldActive).toBe(true);
  records._cardState.hookShieldCount = 1;
  setHookShieldActive(false);
  expect(hookShieldActive()).toBe(true);
});

describe('the record of a campaign', () => {
  test('counts plain items, no cards', () => {
    const { built, calls } = sessionBench();
    // Both callbacks get both kinds of item. The plain string is logged once as acquired and once
    // as used, while the card object adds no entry.
    for (const item of ['potion', { type: 'card', cardId: 'vs_wallup', payload: {} }] as const) {
      built.inventory.onAward(item);
      built.inventory.itemUseOptions.onUsed(item);
    }
    expect(calls).toEqual(['acquired potion', 'used potion']);
  });

  test('counts nothing in a run that it leaves out', () => {
    const { built, records, calls } = sessionBench();
    records._trackCampaignEndgameStats = () => false;
    built.inventory.onAward('potion');
    expect(calls).toEqual([]);
  });
});

test.each([
  ['earthquake', ['playEmptySlotSound', 'shake 2']],
  ['ice_boot', ['playEmptySlotSound']],
] as const)('a card that reached nobody shakes its slot, if it has one: %s', (item, expected) => {
  const { built, calls } = sessionBench();
  built.inventory.cardUseOptions.onDenied(item);
  expect(calls).toEqual(expected);
});

test('the rank is read from the running game', () => {
  const { session, built, records } = sessionBench();
  // Changed after assembly on purpose: state() has to read the live records, or it would still
  // report score 0 and level 1.
  Object.assign(session._runProgress, { score: 90, level: 4 });
  records._runMode.survival = true;
  expect(built.rank.state()).toMatchObject({
    playerId: 'me',
    survivalMode: true,
    score: 90,
    level: 4,
    health: 7,
  });
  expect(session._applyLeaderboardScores()).toBe(true);
  // Without an argument the player's own id is filled in. The fake placement returns the id it was
  // given, which makes that visible.
  expect(session._versusLivePlacement()).toBe('me');
  expect(session._versusLivePlacement('rival')).toBe('rival');
});
