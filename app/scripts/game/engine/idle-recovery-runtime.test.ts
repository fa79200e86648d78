/*
 * Runs the idle recovery against plain records instead of a real game. Each test starts from a
 * quiet, running board without a piece, changes one or two fields after the recovery has been
 * built, and then asks for a repair or a resume. The log collects spawned pieces, restored keys
 * and completed levels in the order in which they happen, so an empty log proves that nothing was
 * started.
 */
import { expect, test } from 'vitest';
import { createBoardLevelState, createGameBoardState } from '../board/game-board';
import type { CascadeState } from '../board/types';
import { createLevelCompletionRuntimeState } from '../outcome/level-completion-state';
import type { FallingPiece } from '../piece/types';
import { createIdleRecoveryRuntime } from './idle-recovery-runtime';
import { createRunModeState } from './run-mode-state';

/** A running game on a quiet board without a piece. */
function setup() {
  const log: string[] = [];
  const runMode = createRunModeState();
  runMode.running = true;
  // The queue and the portal view refer back to game inside functions, which run only after the
  // constant has been assigned.
  const game = {
    runMode,
    gameBoard: createGameBoardState(),
    boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: 5000 }),
    pushedBoardState: { cascade: null as CascadeState | null, pendingBoardMatch: false },
    earthquakeSession: { state: null as unknown, resolutionPending: false },
    bombEarthquakeQueue: { queued: null as unknown, state: () => game.bombEarthquakeQueue.queued },
    mysteryRevealSession: { reveals: [] as unknown[] },
    jokerTransformSession: { transforms: [] as unknown[] },
    transformResolution: { pendingFullBoardMatch: false },
    pendingGearMatchResolutions: new Set<unknown>(),
    anvilChains: { activeCount: 0 },
    portalCloseView: { closing: false, active: () => game.portalCloseView.closing },
    versusAttackState: { wallRise: null as unknown, shrinkZone: null as unknown },
    levelCompletionState: createLevelCompletionRuntimeState(),
    potionLevelCompletion: { usePending: false },
    settled: true,
    hangs: false,
    hazard: false,
    won: false,
    held: false,
    paused: false,
    /** The player isn't there, and finds the game in its pause menu. */
    away: false,
  };
  type Game = typeof game;
  // The spread shares the nested records but copies flags such as settled or held as they are now.
  // The callbacks below therefore read the flags from game, or later changes would go unnoticed.
  const recovery = createIdleRecoveryRuntime({
    ...game,
    playGate: {
      // A pause counts for both questions, while held counts only for the general one. That lets a
      // test get past the early pause check and be stopped by the later one.
      isHeld: () => game.held || game.paused,
      isHeldBy: () => game.paused,
      // The assignment is also the answer: with away set, running becomes false and the caller
      // hears that play didn't start.
      setRunning: () => (runMode.running = !game.away),
    },
    boardGravitySettledReady: () => game.settled,
    gridPiecesSettled: () => game.settled,
    resolveTurnEndBoardEffects: () => game.hangs,
    applyPendingSurvivalHazard: () => game.hazard,
    newCascadeState: () => cascade,
    spawnBlock: () => void log.push('spawn'),
    completeFinishedMissionsBeforeResume: (source) => {
      if (game.won) log.push(`completed after ${source}`);
      return game.won;
    },
    restorePhysicalKeyboardGameplayHolds: () => void log.push('holds'),
  });
  return { game, recovery, log } satisfies { game: Game; [more: string]: unknown };
}

/**
 * The void result admits arrows that return something, such as an assigned value or the new length
 * from push.
 */
type Change = (game: ReturnType<typeof setup>['game']) => void;
const piece = {} as FallingPiece;
const cascade = {} as CascadeState;

/**
 * Each row makes just one source report work, so a source that drops out of the recovery's record
 * fails under its own name. Two tables below use these rows.
 */
const PENDING: [string, Change][] = [
  ['cascade', (game) => (game.boardLevelState.resolvingCombo = cascade)],
  ['pushed cascade', (game) => (game.pushedBoardState.cascade = cascade)],
  ['pushed match', (game) => (game.pushedBoardState.pendingBoardMatch = true)],
  ['earthquake', (game) => (game.earthquakeSession.state = {})],
  ['earthquake to resolve', (game) => (game.earthquakeSession.resolutionPending = true)],
  ['queued earthquake', (game) => (game.bombEarthquakeQueue.queued = {})],
  ['mystery', (game) => game.mysteryRevealSession.reveals.push({})],
  ['joker', (game) => game.jokerTransformSession.transforms.push({})],
  ['full board match', (game) => (game.transformResolution.pendingFullBoardMatch = true)],
  ['gear', (game) => game.pendingGearMatchResolutions.add({})],
  ['anvil', (game) => (game.anvilChains.activeCount = 1)],
  ['portal', (game) => (game.portalCloseView.closing = true)],
  ['wall', (game) => (game.versusAttackState.wallRise = {})],
  ['shrink zone', (game) => (game.versusAttackState.shrinkZone = {})],
  ['moving board', (game) => (game.settled = false)],
];

// All three rows count as a repair, yet only the first spawns. A hazard takes the place of the
// piece, and when something hangs, the hazard isn't even asked for.
test.each<[string, Change, string[]]>([
  ['its next piece', () => {}, ['spawn']],
  ['its hazard', (game) => (game.hazard = true), []],
  ['what hangs down first', (game) => (game.hangs = true), []],
])('an idle board gets %s', (_, change, expected) => {
  const { game, recovery, log } = setup();
  change(game);
  expect(recovery.repairIfNeeded()).toBe(true);
  expect(log).toEqual(expected);
});

// The rows of PENDING pass the idle check and are stopped by the work left on the board, whereas
// the added ones already fail the idle check. The full board match is special: the repair turns it
// into a cascade first, and that cascade then holds the piece back.
test.each([
  ...PENDING,
  ['stopped game', (game) => (game.runMode.running = false)],
  ['something that holds play', (game) => (game.held = true)],
  ['falling piece', (game) => (game.gameBoard.current = piece)],
  ['level advance', (game) => (game.levelCompletionState.pendingAdvance = { nextLevel: 2 })],
  ['completion cascade', (game) => (game.levelCompletionState.pendingCascade = true)],
  ['potion', (game) => (game.potionLevelCompletion.usePending = true)],
] satisfies [string, Change][])('no piece comes with: %s', (_, change) => {
  const { game, recovery, log } = setup();
  change(game);
  expect(recovery.repairIfNeeded()).toBe(false);
  expect(log).toEqual([]);
});

test.each(PENDING)('work left on the board: %s', (_, change) => {
  const { game, recovery } = setup();
  expect(recovery.hasPendingBoardResolution()).toBe(false);
  change(game);
  expect(recovery.hasPendingBoardResolution()).toBe(true);
});

test('what waits for a piece that was lost in the air is matched without it, once nothing changes any more', () => {
  const { game, recovery } = setup();
  game.transformResolution.pendingFullBoardMatch = true;
  game.jokerTransformSession.transforms.push({});
  // One joker is still transforming, so the count of reveals and transforms is 1 and the match has
  // to wait with its flag kept.
  recovery.repairIfNeeded();
  expect(game.boardLevelState.resolvingCombo).toBeNull();
  game.jokerTransformSession.transforms.pop();
  // Now the count is 0: the flag is exchanged for the new cascade, the very object that
  // newCascadeState gave.
  recovery.repairIfNeeded();
  expect(game.boardLevelState.resolvingCombo).toBe(cascade);
  expect(game.transformResolution.pendingFullBoardMatch).toBe(false);
});

test('an ice mark that has outlived its cascade does not freeze the game', () => {
  const { game, recovery, log } = setup();
  game.boardLevelState.iceAsyncResolution = true;
  game.boardLevelState.resolvingCombo = cascade;
  // While the cascade lives, the mark is legitimate and must survive this call.
  expect(recovery.repairIfNeeded()).toBe(false);
  game.boardLevelState.resolvingCombo = null;
  // With the cascade gone, the same mark is dropped before the board is examined, so the piece
  // comes at once.
  expect(recovery.repairIfNeeded()).toBe(true);
  expect(log).toEqual(['spawn']);
});

test('play resumes with a piece and with the keys that are still held', () => {
  const { game, recovery, log } = setup();
  game.runMode.running = false;
  expect(recovery.resumeIfNotPaused()).toBe(true);
  expect(game.runMode.running).toBe(true);
  // The order matters: held keys can only move a piece that is already there.
  expect(log).toEqual(['spawn', 'holds']);
});

// The reveal makes canSpawnOnResume false, while the hanging row passes that check and is stopped
// by resolveTurnEndBoardEffects. Both ways skip the spawn and still reach the held keys.
test.each<[string, Change]>([
  ['a reveal under way', (game) => game.mysteryRevealSession.reveals.push({})],
  ['what hangs on the board', (game) => (game.hangs = true)],
])('%s holds back the piece, not the game', (_, change) => {
  const { game, recovery, log } = setup();
  change(game);
  expect(recovery.resumeIfNotPaused()).toBe(true);
  expect(log).toEqual(['holds']);
});

// Each reason ends the resume at a different step: paused at the first check, held at the general
// one after the missions, and away at the answer from setRunning.
test.each(['held', 'paused', 'away'] as const)('play does not resume while the game is %s', (reason) => {
  const { game, recovery, log } = setup();
  game.runMode.running = false;
  game[reason] = true;
  expect(recovery.resumeIfNotPaused()).toBe(false);
  expect(game.runMode.running).toBe(false);
  expect(log).toEqual([]);
});

test('a won level is completed instead of resumed', () => {
  const { game, recovery, log } = setup();
  game.runMode.running = false;
  game.won = true;
  expect(recovery.resumeIfNotPaused()).toBe(false);
  // Completion is tried before play is asked for, so running was never switched on.
  expect(game.runMode.running).toBe(false);
  expect(log).toEqual(['completed after resume']);
});
