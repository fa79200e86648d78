import { Object3D } from 'three';
import { createSkullPotionProgress } from '../../../game/blocks/skull/potion-progress';
import { drawnBoard, drawnCell } from '../../../game/board/board-drawing.fixture';
import { createBoardResolutionPipeline } from '../../../game/board/board-resolution-pipeline';
import { createBoardGravitySession } from '../../../game/board/gravity/session';
import { createCascadeScoreController } from '../../../game/board/matching/cascade-score';
import { UNSEEN_SCORE } from '../../../game/board/matching/cascade-score.fixture';
import type { BlockType, SceneObject } from '../../../game/board/types';
import type { CardStateFields } from '../../../game/cards/types';
import { SOLO_BOARD, SOLO_PIECE_RULES } from '../../../game/coop/solo-board.fixture';
import { BOARD_GRAVITY_SETTLE_DELAY_MS, BOARD_ROWS } from '../../../rules/board-tuning';
import type { GameplayEngineAssemblyPorts } from '../../ports/gameplay-engine';
import type { MatchResolutionAssemblyPorts } from '../../ports/match-resolution';
import {
  createGameplayActionAssembly,
  type GameplayActionAssembly,
} from '../engine/gameplay-action-assembly';
import type { GameplayActionParts, GameplayActionPorts } from '../engine/gameplay-action-assembly-parts';
import { createBoardSessionBench } from './board-session.fixture';
import { createMatchResolutionAssembly } from './match-resolution-assembly';

/**
 * Both the clock and each update advance by this step, so game time does not depend on how fast a
 * test runs.
 */
const FRAME_SECONDS = 1 / 60;
/**
 * Also the target of the ABSENT proxy below, which must be a function for the proxy to be
 * callable. Calling ABSENT gives undefined, while reading a property of it gives ABSENT again, so
 * long chains work.
 */
const nothing = (): void => {};
const no = (): boolean => false;
/** Stands for an operation that does nothing, and for an object of such operations. */
const ABSENT: object = new Proxy(nothing, { get: () => ABSENT });

/**
 * A solo game on a drawn board, for tests: the real board session, the real piece, the real matches, the real end
 * of a game. `own` stands before everything else.
 */
export function createMatchBench(drawing: string, own: Record<string, unknown> = {}) {
  const session = createBoardSessionBench();
  const { board, dimensions, levelState, runMode } = session;
  board.grid = drawnBoard(drawing);
  // The width comes from the first drawn row, so a drawing decides how many columns the game has.
  dimensions.cols = board.grid[0].length;

  // An object and not a plain number, so that a test holding it sees the time move on and can also
  // set it.
  const clock = { ms: 0 };
  const now = () => clock.ms;
  /** Deaths, sounds and payments, in order. */
  const events: string[] = [];
  // Keeps the event's name and the numbers among its arguments, and drops the rest. A call with 2
  // and an object is noted as the name followed by 2, and a call without numbers as the name
  // alone.
  const note =
    (event: string) =>
    (...details: unknown[]) =>
      void events.push([event, ...details.filter((detail) => typeof detail === 'number')].join(' '));
  // The choice for the next piece. It stays at type 0 except while drop lets a chosen piece enter.
  const next = { type: 0, lucky: false, details: {}, setNextChoice: nothing, pushLookaheadChoice: nothing };
  // Object.assign changes the card state on the ports and returns that same object, so a count set
  // through cards is seen by the game.
  const cards = Object.assign(session.ports._cardState as CardStateFields, {
    scoreX2Count: 0,
    bombRadiusBonus: 0,
    bombExpandBonus: 0,
    skullShieldCount: 0,
    cursedStatueShield: 0,
    bullPushCount: 0,
    speedReduction: 0,
    lookaheadQueue: [],
    lookaheadLuckyQueue: [],
    lookaheadDetailsQueue: [],
  });

  // Grid and width are fetched through functions, because tests put a new grid on the board after
  // the bench is made.
  const gravity = createBoardGravitySession({
    getGrid: () => board.grid,
    getRows: () => BOARD_ROWS,
    getCols: () => dimensions.cols,
    now,
    hasWallRise: no,
    hasConversionEffect: no,
    settleDelayMs: () => BOARD_GRAVITY_SETTLE_DELAY_MS,
  });
  // The resolution is declared further down. These functions reach for it only when points are
  // scored, by which time it exists.
  const cascades = createCascadeScoreController({
    ...UNSEEN_SCORE,
    isInferno: () => runMode.inferno,
    scoreGainAmount: (points) => resolution.scoreGainAmount(points),
    applyScoreGain: (points, options) => resolution.applyScoreGain(points, options),
  });

  // Later sources win, and own is last, so a test can replace any port set here. The replacement
  // is shallow: an object given in own stands for the whole port, not for single fields of it.
  Object.assign(session.ports, session.session, SOLO_BOARD, {
    performance: { now },
    _boardGravitySession: gravity,
    _newCascadeState: cascades.newState,
    _cascadeWaveHadMatches: cascades.waveHadMatches,
    _addCascadeWaveScore: cascades.addWaveScore,
    _finalizeCascadeScore: cascades.finalize,
    _maybeStartJackpotSequence: no,

    _runProgress: { score: 0, activeLevelConfig: { timeMs: 60000 } },
    _missionState: { currentMissions: [] },
    _levelCompletionState: { pendingCascade: false, waitingForSpace: false, timerFrozen: false },
    _xpState: { deferRewardUntilBoardSettled: false },
    _skullPotionProgress: createSkullPotionProgress(),
    _skullShieldRetention: { isProtected: no, isProtectedObject: no, refresh: nothing },
    _jackpotRuntimeState: { round: null, sequence: null },
    _potionLevelCompletion: { usePending: false },
    CARD_DEFS: [],
    CARD_STACK_LIMITS: { score_x2: 2 },
    _bombBlastOverlay: { objects: [] },
    dyingBlocks: [],
    _gameplayViewLifecycle: { stage: null },

    _nextPieceChoices: next,
    _heldGameplayInput: { direction: 0 },
    _gamepadGameplay: { moveDir: 0, brakeHeld: false },
    _versusAttackState: { wallRise: null, fallSpeedAttackBonus: 0, mess: null },
    _versusInventoryExchangeSession: { state: () => null },
    _versusInvasionGravityBlockers: () => [],
    _coopSessionState: { playerIndex: 0, localPieceId: '' },
    _adminBotConsumeForecastChoice: () => ({ type: 0, lucky: false }),
    createGhostGroup: () => new Object3D(),
    t: (key: string) => key,
    localeForLang: () => 'en-US',

    // Takes the object out of its parent at once. This port adds nothing to dyingBlocks, so a test
    // that wants a block to be dying passes its own list.
    _killBlockEffect: (obj: SceneObject) => void obj.removeFromParent(),
    ZUZeziz: { defeat: note('defeat') },
    _awardPotion: note('potion'),
    _steamAchievement: nothing,
    _sendDeathmatchDamage: note('damage'),
    showScoreGain: note('gain'),
    playEarthquakeSound: note('earthquake'),
    _recordLegendaryEarthquake: note('resonance'),
    ...own,
  });

  // Ports are looked up at each access, so what is assigned later becomes visible here too. A port
  // that is missing or null reads as ABSENT, while false and 0 stay as they are. Nulls inside a
  // port, such as the jackpot's round, are untouched.
  const api = new Proxy(session.ports, {
    get(target, name: string) {
      return target[name as keyof typeof target] ?? ABSENT;
    },
  }) as unknown as GameplayActionPorts & GameplayEngineAssemblyPorts & MatchResolutionAssemblyPorts;

  // The solo rules come first, and the parts below replace any of the same name. The brake is
  // given no remaining amount and spends none.
  const engineParts = {
    ...SOLO_PIECE_RULES,
    createCoopBrakeView: () => ({ update: nothing, clear: nothing }),
    coopBrakeRemaining: () => 0,
    spendCoopBrake: () => 0,
    advanceHookStealTimers: no,
    advanceSteampunkGearsOnLanding: nothing,
  } as unknown as GameplayActionParts;
  // The engine is created before the resolution, so it gets forwarders that find the resolution
  // when called. Calling one before the resolution is made would throw.
  const calls = {
    applyGravity: (...options: Parameters<typeof resolution.applyGravity>) =>
      resolution.applyGravity(...options),
    processMatchWave: (...options: Parameters<typeof resolution.processMatchWave>) =>
      resolution.processMatchWave(...options),
    triggerSkullGameOver: (skull: SceneObject | null) => resolution.triggerSkullGameOver(skull),
    boardGravitySettledReady: gravity.settledReady,
    gridPiecesSettled: gravity.piecesSettled,
  };
  // Put on the ports before the engine is created, since the engine may take its ports while it is
  // being built.
  Object.assign(session.ports, calls);
  const engine: GameplayActionAssembly = createGameplayActionAssembly(api, engineParts);
  // Forwarders and own are assigned again after the engine, so that no engine member of the same
  // name takes their place.
  Object.assign(session.ports, engine, calls, own);
  const resolution = createMatchResolutionAssembly(api);
  // The test's own ports go on once more, after the resolution, and so still stand before
  // everything else.
  Object.assign(session.ports, resolution, own);

  const pipeline = createBoardResolutionPipeline({
    canResolve: () => runMode.running,
    // A queued earthquake counts as active too, so the pipeline knows of it before the shaking
    // starts.
    earthquakeActive: () =>
      Boolean(resolution._bombEarthquakeQueue.state() || resolution._earthquakeSession.state),
    resolveEarthquake: resolution.resolveEarthquakeConsequencesIfSettled,
    resolvePortals: resolution.resolveBoardPortalEntries,
    resolvePushedSkullDeaths: resolution.resolvePushedSkullDeathsIfSettled,
    resolveSkullDeaths: resolution.resolveBoardSkullDeathsIfSettled,
    resolveIceLandings: resolution.resolveBoardIceLandingsIfSettled,
    resolveJokers: resolution.resolveBoardJokersIfSettled,
    resolvePushedMatches: resolution.resolvePushedBoardMatchesIfSettled,
    resolveMysteryReveals: engine.resolveMysteryRevealsIfSettled,
    resolveAnvilImpacts: engine.resolveBoardAnvilImpactsIfSettled,
    resolveCombo: resolution.resolveComboIfSettled,
  });

  // One step of the game. The clock moves first, so that all updates see the new time. A queued
  // earthquake is started before earthquakes are updated, and the pipeline resolves the board
  // after falling, gravity and anvils have moved it.
  function frame(): void {
    clock.ms += FRAME_SECONDS * 1000;
    engine.updateFall(FRAME_SECONDS);
    resolution.updateGravityLerp(FRAME_SECONDS);
    engine.updateAnvilSequences(FRAME_SECONDS);
    resolution._startPendingBombEarthquakeIfReady(clock.ms);
    resolution.updateEarthquake(FRAME_SECONDS);
    pipeline.resolve();
    resolution.updateBoardClear(FRAME_SECONDS);
  }

  // The ports handed out are the plain object without the proxy, so a port that was never set
  // reads as undefined here.
  return {
    board,
    dimensions,
    levelState,
    runMode,
    cards,
    clock,
    events,
    engine,
    resolution,
    ports: session.ports as unknown as typeof api,
    frame,
    // Runs whole frames until the time is used up: 2 seconds take about 120 frames, and even 0.01
    // seconds take one. Rounding in the subtraction can add a frame, so tests should not depend on
    // an exact count.
    play(seconds: number): void {
      for (let left = seconds; left > 0; left -= FRAME_SECONDS) frame();
    },
    /** Lets a piece, as it is drawn on a board, enter in this column and drop. */
    drop(piece: string, col: number): void {
      // Only the type of the drawn cell is used. It is set back to 0 once the piece has entered,
      // so the piece after it is of type 0 again.
      next.type = drawnCell(piece).type as BlockType;
      board.current = null;
      engine.spawnBlock();
      next.type = 0;
      // Without a current piece this gives the target column, so neither loop runs. With one, the
      // loops end only when the column is reached, so the way there has to be free.
      const column = () => board.current?.col ?? col;
      while (column() > col) engine.moveLeft();
      while (column() < col) engine.moveRight();
      engine.hardDrop();
    },
  };
}
