/*
 * Starts games through the real engine assembly and measures on a fake clock when the first piece
 * falls. Ports that the bench doesn't define do nothing, while a few of them write their step into
 * `way`, which shows the order of countdown, hints and music. The gates are promises that the
 * clock settles, so the expected times are exact sums of gate and countdown. Other tests change
 * the lobby, the demo token or the player's presence in the middle of a start and check what
 * becomes of it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createGameplayEngineAssembly } from '../../app/assemblies/engine/gameplay-engine-assembly';
import type { GameplayEngineParts } from '../../app/assemblies/engine/gameplay-engine-assembly-parts';
import type { GameplayEngineAssemblyPorts } from '../../app/ports/gameplay-engine';
import { SOLO_PIECE_RULES } from '../coop/solo-board.fixture';
import { openPlayGate } from '../engine/play-gate.fixture';
import { createRunModeState } from '../engine/run-mode-state';
import { pieceBench } from '../piece/piece.fixture';
import { createWorldRunContentState, type OnlineWorldRun } from '../stage/world-run-content';
import { createLevelActivationController } from './level-activation-controller';
import type { GameplayStartOptions } from './start-options';

/** The boss's speech needs a whole page and a reader. */
vi.mock('../../inferno/ending/story-dialogue', () => ({
  // Goes on at once, so the speech adds no time to the boss's row in the table.
  createInfernoIntroDialogue: () => ({ show: (goOn: () => void) => goOn(), cancel() {} }),
}));

const FRAME_SECONDS = 1 / 60;

const nothing = (): void => {};
/** An operation that does nothing, and a record of such. */
const quiet = new Proxy(nothing, { get: (_, name) => (name === 'then' ? undefined : nothing) });
/**
 * `in` asks for the key and not for its value, so a port that is set to undefined stays undefined
 * instead of turning into a quiet operation.
 */
const quietExcept = <Target extends object>(own: object): Target =>
  new Proxy(own, {
    get(target, name) {
      return name in target ? target[name as keyof typeof target] : quiet;
    },
  }) as Target;

const after = (delayMs: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, delayMs));

/** Stands for every element of the page. */
const element = (): object => ({
  isConnected: true,
  classList: { add: nothing, remove: nothing, toggle: nothing },
  addEventListener: nothing,
  append: nothing,
  before: nothing,
  after: nothing,
  remove: nothing,
  querySelector: element,
  // A getter makes the child only when it is asked for. As a plain property, each element would
  // build its child at once, and that would never end.
  get firstElementChild() {
    return element();
  },
});

/** The real engine on an empty board, with whatever stands before the first piece on a clock. */
function launchBench() {
  // The clock is faked before the engine is built, so timeouts set from here on run only when a
  // test advances the time.
  vi.useFakeTimers();
  const way: string[] = [];
  const passes = (step: string) => () => void way.push(step);
  const piece = pieceBench('. . . . .');
  const { gameBoard, boardLevelState } = piece.rules;
  // Assigned into the piece bench's own object, so that the pieces and the engine read and write
  // the same modes.
  const runMode = Object.assign(piece.modes, createRunModeState());
  const lobby = { challenges: { match: { canPlay: (id: string) => id === 'open' } } };
  const progress = { activeLevelConfig: {}, score: 7, level: 9, adminUsed: false };
  const campaign = { progressEligible: false, worldMode: 'campaign', unlockAllPreview: false };
  const player = { isAway: false };
  /** For each level: whether its board was told that the run counts. */
  const countsWhileFilling: boolean[] = [];
  const stored = {
    ...piece.rules.services,
    ...piece.api,
    document: {
      body: element(),
      getElementById: element,
      createElement: element,
      addEventListener: nothing,
    } as unknown as Document,
    window: { QuorravelVersusLobby: lobby as typeof lobby | undefined },
    _trailerCapture: quietExcept({ active: false }),
    _runMode: runMode,
    _playGate: openPlayGate(runMode),
    _runProgress: progress,
    _boardLevelState: boardLevelState,
    _worldRunContent: createWorldRunContentState(),
    _campaignSession: campaign,
    _levelActivation: createLevelActivationController(),
    // The countdown has no port of its own to listen to, so its step is noticed when it asks for
    // the text of `intro.go`.
    t(key: string) {
      if (key === 'intro.go') way.push('go');
      return key;
    },
    _pauseLevelTitleParts: () => ({ world: 'Forest', level: 'Two by Two' }),
    startTimeout: (callback: () => void, delayMs: number) => setTimeout(callback, delayMs),
    cancelTimeout: (handle: number) => clearTimeout(handle),
    _versusRules: {},
    _survivalProgress: { ...piece.api._survivalProgress, reset: nothing },
    // Notes the flag before it sets the config, because the moment at which the board is filled is
    // what counts.
    applyLevelConfig() {
      countsWhileFilling.push(campaign.progressEligible);
      progress.activeLevelConfig = { globalLevel: progress.level, timeMs: 60000 };
    },
    // Level 9 is the last one unlocked, so a start at level 10 lies beyond the player's progress.
    campaignMaxUnlockedGlobalLevel: () => 9,
    randomNextType: () => ({ type: 3, lucky: false }),
    _normalizeSpawnChoice: (choice: unknown) => choice,
    _setNextChoice: piece.next.setNextChoice,
    isAppAudioActive: () => !player.isAway,
    getAudioCtx: () => (player.isAway ? null : {}),
    _appAudio: { context: () => ({}) },
    playActiveLevelMusicTheme: passes('music'),
    ZUZeziz: quietExcept({ pause: passes('silence') }),
    // `engine` is declared further down. That works because this runs only during a start, when
    // the assembly has long returned.
    _startAfterLevelIntro(goOn: () => void) {
      way.push('hints');
      engine._levelIntroSequence.startAfterHelpers(goOn);
    },
  };
  const parts = {
    ...SOLO_PIECE_RULES,
    coopBrakeRemaining: () => 0,
    createCoopBrakeView: () => ({ update: nothing, clear: nothing }),
  };
  const engine = createGameplayEngineAssembly(
    quietExcept<GameplayEngineAssemblyPorts>(stored),
    quietExcept<GameplayEngineParts>(parts),
  );

  /** Lets time pass until a piece falls; answers when that was, or null when none ever does. */
  async function firstPieceAt(): Promise<number | null> {
    // The first pass advances by 0 ms and so lets through what is due at once. Each later pass
    // adds 100 ms, so answers are multiples of 100, and after 5000 ms the search gives up.
    for (let elapsed = 0; elapsed <= 5000; elapsed += 100) {
      await vi.advanceTimersByTimeAsync(elapsed && 100);
      const spawned = gameBoard.current;
      if (!spawned) continue;
      // A piece on the board isn't enough: `vy` has to shrink within 30 frames, half a second of
      // play, which shows that the game is really running.
      const height = spawned.vy;
      piece.rules.timeMs += 16;
      for (let frame = 0; frame < 30; frame++) engine.updateFall(FRAME_SECONDS);
      expect(spawned.vy).toBeLessThan(height);
      return elapsed;
    }
    return null;
  }
  return { engine, stored, runMode, player, way, countsWhileFilling, firstPieceAt };
}

let bench: ReturnType<typeof launchBench>;
beforeEach(() => {
  bench = launchBench();
});

const GATE_MS = 300;
const COUNTED_IN = ['go', 'hints', 'music'];

type Gate = 'mapRevealGate' | 'versusStartGate' | null;

// A time is the gate's 300 ms plus 1200 ms of countdown, where there is one: 1500 from the map,
// 1200 without a gate, 300 for a match, which has no countdown. The boss has music twice, before
// the countdown and after it.
test.each<[string, GameplayStartOptions, Gate, number, string[]]>([
  ['a campaign world from the map', {}, 'mapRevealGate', 1500, COUNTED_IN],
  ['a practice from the map', { practice: true }, 'mapRevealGate', 1500, COUNTED_IN],
  ['the boss', { inferno: true }, 'mapRevealGate', 1500, ['music', ...COUNTED_IN]],
  ['survival', { survival: true }, null, 1200, COUNTED_IN],
  ['a community world', {}, null, 1200, COUNTED_IN],
  ['a playtest from the editor', { editorPlay: true }, null, 1200, COUNTED_IN],
  ['a match', { versus: true, versusChallengeId: 'open' }, 'versusStartGate', 300, ['hints', 'music']],
  ['two players', { coop: true, coopRoster: ['a', 'b'] }, 'versusStartGate', 300, ['hints', 'music']],
  ['the demo', { demo: true, silentAudio: true }, null, 1200, ['go', 'hints']],
])('%s ends with a falling piece', async (_, options, gate, time, way) => {
  // The table holds only the gate's name. Its promise is made here, since the table is built
  // before the clock is faked and a timeout set there would run in real time.
  bench.engine.startGame(null, 1, gate ? { ...options, [gate]: after(GATE_MS) } : options);
  expect(bench.runMode.running).toBe(false);
  expect(await bench.firstPieceAt()).toBe(time);
  expect(bench.way).toEqual(way);
  expect(bench.runMode.running).toBe(true);
});

test('who looks away while a game starts comes back to its music', async () => {
  bench.player.isAway = true;
  bench.engine.startGame(null, 1);
  await bench.firstPieceAt();
  // The music is still started and only then paused, in that order.
  expect(bench.way).toEqual([...COUNTED_IN, 'silence']);
});

test('a restored game is left to whoever restores it', async () => {
  // The callback checks that the game isn't running yet. The clock hasn't moved when the call is
  // expected, so it has to come within `startGame` itself.
  const onStarted = vi.fn(() => expect(bench.runMode.running).toBe(false));
  const restored = { restoredSnapshot: {}, skipIntro: true, skipInitialSpawn: true, onStarted };
  bench.engine.startGame(null, 4, restored);
  expect(onStarted).toHaveBeenCalledOnce();
  expect(bench.way).toEqual(['music']);
  expect(await bench.firstPieceAt()).toBeNull();
});

test('a match that nobody may play any more never begins', async () => {
  bench.engine.startGame(null, 1, {
    versus: true,
    versusChallengeId: 'open',
    versusStartGate: after(GATE_MS),
  });
  // The lobby goes after the start was accepted but before the gate opens at 300 ms, so the
  // permission has to be asked for again behind the gate.
  bench.stored.window.QuorravelVersusLobby = undefined;
  expect(await bench.firstPieceAt()).toBeNull();
});

test('a demo makes way for a real game', async () => {
  const { engine, runMode } = bench;
  engine.startGame(null, 3, { demo: true });
  engine.startGame(null, 1, { mapRevealGate: after(GATE_MS) });
  // The demo's countdown would have ended at 1200 ms. A first piece at 1500 and a single countdown
  // in `way` show that the earlier start left nothing running.
  expect(await bench.firstPieceAt()).toBe(1500);
  expect(runMode.demo).toBe(false);
  expect(bench.way).toEqual(COUNTED_IN);
});

test('a stopped demo never begins', async () => {
  bench.engine.startGame(null, 3, { demo: true });
  // Raises the token by hand, as a start that isn't a demo does, so the waiting demo no longer
  // holds the current number.
  bench.runMode.demoStartToken++;
  expect(await bench.firstPieceAt()).toBeNull();
});

test('the board that a level fills knows already whether the run counts', () => {
  const { engine, countsWhileFilling } = bench;
  engine.startGame(null, 9);
  engine.startGame(null, 10);
  engine.startGame(null, 9, { practice: true });
  engine.startGame({ isCommunity: true } as OnlineWorldRun, 1);
  // In order: level 9 is unlocked and counts, level 10 is beyond the limit, a practice doesn't
  // count, and neither does a community world.
  expect(countsWhileFilling).toEqual([true, false, false, false]);
});

test('survival is a launch of its own world', () => {
  const launched = vi.fn();
  // Added after the assembly. The proxy looks into `stored` at each reading, so the engine finds
  // the new port when the launch asks for it.
  Object.assign(bench.stored, { _launchPreparedGameplay: launched });
  bench.engine.startSurvivalMode();
  expect(launched.mock.calls).toEqual([
    [{ worldRef: { worldId: 'survival', key: 'survival' }, startLevel: 1, options: { survival: true } }],
  ]);
});
