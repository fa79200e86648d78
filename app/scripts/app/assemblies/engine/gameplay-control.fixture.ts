/*
 * Builds the real gameplay control on a quiet board and replaces everything around it by plain
 * records or by operations that note their names. All notes go into one list, which `frame` and
 * `take` empty as they return it, so each result covers only the time since the last reading. The
 * records stay shared with the control: a test changes them between frames to set up its case.
 * Time stands still except when `frame` sets the clock.
 */
import { vi } from 'vitest';
import { drawnBoard } from '../../../game/board/board-drawing.fixture';
import { createBoardLevelState, createGameBoardState } from '../../../game/board/game-board';
import { openPlayGate } from '../../../game/engine/play-gate.fixture';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import { createLevelCompletionRuntimeState } from '../../../game/outcome/level-completion-state';
import { createJackpotRuntimeState } from '../../../game/rewards/jackpot-runtime-state';
import { slotX, slotY } from '../../../rules/slot-center';
import type { GameplayControlAssembly, GameplayControlAssemblyPorts } from '../../ports/gameplay-control';
import type { InputRuntimeComposition } from '../input/input-runtime-composition';
import { createGameplayControlAssembly } from './gameplay-control-assembly';

/** Nobody touches this game: its hands only write down what they are asked for. */
const hands = vi.hoisted(() => ({ build: (): unknown => null }));
// Vitest moves this call above the imports, so its factory may only use what `vi.hoisted` has made
// by then. Calling `hands.build` through an arrow function picks up the builder of the latest
// bench.
vi.mock('../input/input-runtime-composition', () => ({
  createInputRuntimeComposition: () => hands.build(),
}));

/** Answers every name with an operation that notes its call. */
function recorder<Target extends object>(own: Partial<Target>, calls: string[]) {
  return new Proxy(own, {
    get(target, name: string) {
      // Tests for the name and not for the value, so a record that is null, false or 0 is returned
      // as it is and not replaced by an operation.
      if (name in target) return target[name as keyof Target];
      // A new function at each read, returning undefined. A misspelt name does not fail but
      // appears in the list, and code that needs an answer must get it from `own`.
      return () => void calls.push(name);
    },
  }) as Target;
}

/** The gameplay control of a running game on a quiet board, with everything around it written down. */
export function createGameplayControlBench() {
  const calls: string[] = [];
  const startScreen = { style: { display: 'none' } };
  const canvas = { clientWidth: 1000, clientHeight: 1450, style: { clipPath: '' } };
  const elements: Record<string, unknown> = { 'start-screen': startScreen, 'game-canvas': canvas };
  const clock = { now: 0 };
  const runMode = createRunModeState();
  runMode.running = true;
  const captured: number[] = [];
  const gameBoard = createGameBoardState();
  // One piece in a row of eight slots, in step with the `cols: 8` below and the 8 given to
  // `slotX`.
  gameBoard.grid = drawnBoard('a . . . . . . .');

  const records = {
    _runMode: runMode,
    _playGate: openPlayGate(runMode),
    _gameBoard: gameBoard,
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: 5000 }),
    _boardDimensions: { cols: 8 },
    _pushedBoardState: { pendingBoardMatch: false, cascade: null, settleReadyAt: 7 },
    _earthquakeSession: { state: null as unknown, resolutionPending: false },
    _bombEarthquakeQueue: { state: () => null },
    _mysteryRevealSession: { reveals: [] as unknown[] },
    _jokerTransformSession: { transforms: [] as unknown[] },
    _transformResolution: { pendingFullBoardMatch: false },
    _pendingGearMatchResolutions: new Set(),
    _anvilChains: { activeCount: 0, sequences: [] as unknown[] },
    _portalCloseView: { active: () => false },
    _versusAttackState: {},
    _versusBoardExchangeSession: { state: () => null },
    _versusHallucinations: { tick: () => void calls.push('_versusHallucinations') },
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _jackpotRuntimeState: createJackpotRuntimeState(),
    _potionLevelCompletion: { usePending: false },
    _specialIntroSession: { active: false, closing: false },
    _controlsIntro: { active: () => false },
    _xpState: { dialogOpen: false, dialogClosing: false },
    _missionState: { currentMissions: [{}] as unknown[] },
    _runProgress: { activeLevelConfig: { globalLevel: 3 } },
    _worldRunContent: { onlineWorld: null },
    _coopPeerPieceSession: { piece: null },
    _versusParasiteSession: { objects: () => [] },
    _boardGridVisuals: { group: null },
    _blackHoleVisuals: { clear() {} },
    _bombBlastOverlay: { release: () => void calls.push('bomb preview gone') },
    _blackHoleField: { rotate180() {}, syncCores() {} },
    _adminEndgamePreview: { active: () => false },
    _botRunnerMode: false,
    _gameplayViewLifecycle: { renderer: { render: () => void calls.push('render') } },
    _gameplayCamera: { camera: {} },
    _webglRecovery: { lost: false },
    _skullShieldRetention: { refresh: () => {}, retainCovered: () => {} },
    _activeEffectsRuntime: { update: () => void calls.push('_activeEffectsRuntime') },
    _keyboardGuards: { bind: () => void calls.push('guards bound') },
    CAM_H: 14.5,
    scene: {},
    performance: { now: () => clock.now },
    document: {
      // An element that is not listed is null, as in a real document, so the control must do
      // without it.
      getElementById: (id: string) => elements[id] ?? null,
      body: { style: { getPropertyValue: () => '' } },
    },
    window: {
      QuorravelVersusLobby: { stream: { tick() {}, captureFullNow: (now: number) => captured.push(now) } },
    },
    cellPos: (row: number, col: number) => ({ x: slotX(col, 8), y: slotY(row), z: 0 }),
    // The board counts as settled and the missions as open, so nothing holds up a turn and no
    // level ends unless a test changes these answers.
    boardGravitySettledReady: () => true,
    gridPiecesSettled: () => true,
    missionsComplete: () => false,
  };

  // Must be set before the control is built, since the mocked factory calls it during that build.
  hands.build = () => {
    calls.push('input built');
    return recorder<InputRuntimeComposition>({}, calls);
  };
  const control: GameplayControlAssembly = createGameplayControlAssembly(
    recorder(records as unknown as Partial<GameplayControlAssemblyPorts>, calls),
  );

  function frame(now: number): string[] {
    // The clock is set first, so code that reads `performance.now()` and code that uses the passed
    // time see the same moment.
    clock.now = now;
    control.loop(now);
    // Also holds what was called between two frames. The first frame of a bench still carries the
    // notes of the build, unless `take` has removed them.
    return calls.splice(0);
  }

  return {
    control,
    records,
    runMode,
    canvas,
    startScreen,
    clock,
    /** When the rivals got a full picture of the board. */
    captured,
    /** What has been called since the last time. */
    take: () => calls.splice(0),
    frame,
    /** Has the board begin a turn, if it may. */
    beginTurn(): boolean {
      // Mounts only when the slot is empty, because mounting again would retire the session that a
      // test may be holding.
      if (!control._gameplayFrameSlot.current) control._mountGameplayFrameSession();
      control._requestBoardFlip({ queue: true });
      // The request is only queued, so one frame has to pass before the turn can begin. The notes
      // of this frame are dropped; a test that wants them calls `_requestBoardFlip` and `frame`
      // itself.
      frame(clock.now + 16);
      return control._boardFlipActive();
    },
    finishTurn(): void {
      // Goes on in steps of 16 ms until the turn is over, and does nothing if none is running. The
      // notes are dropped here too, and the clock stays at the last frame.
      while (control._boardFlipActive()) frame(clock.now + 16);
    },
  };
}
