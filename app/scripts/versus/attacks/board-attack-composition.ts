/*
 * Connects the three attacks that change the whole board, the rising wall, the moving side walls
 * and the scramble, to the running game. Each takes work from its own queue and keeps its progress
 * in the shared attack state, and all ask the same question before they begin, so that they take
 * turns on one board. They also hold callbacks to start one another, which is how a waiting attack
 * gets its turn when another ends. Nearly everything is passed as a function, so the grid, the
 * width and the level are read when needed and not when the attacks are built.
 */
import type { VersusInteractionAssemblyPorts } from '../../app/ports/versus-interaction';
import type { BlockType, BoardCell, GameBoard, GridSlot, SceneObject } from '../../game/board/types';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  BOARD_CLEAR_TYPE,
  BOMB_TYPE,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
  CHEST_SILVER_TYPE,
  configuredStandardTypes,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_GOLD_TYPE,
  HOURGLASS_SILVER_TYPE,
  ICE_BOOT_TYPE,
  JOKER_TYPE,
  METAL_TYPE,
  MISTERY_TYPE,
  NORMAL_BLOCK_COUNT,
  PORTAL_TYPE,
  POTION_TYPE,
  SAND_TYPE,
  SECRET_GOGGLES_TYPE,
  SKULL_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS, MIN_BOARD_COLS } from '../../rules/board-tuning';
import {
  VERSUS_MESS_DURATION_MS,
  VERSUS_MESS_SWAP_PROGRESS,
  VERSUS_SHRINK_ZONE_DURATION_MS,
  VERSUS_WALL_RISE_DURATION_MS,
} from '../../rules/versus/attack-tuning';
import { activeChallenge } from '../../runtime/lobby-window';
import type { VersusAttackSessionState } from './attack-session-state';
import type { VersusAttackRuntimeState } from './attack-state';
import { createVersusMessBoardEffect, type MessBoardEffect } from './board-mess';
import { createVersusMessCellFactory } from './board-mess-cell';
import { createVersusMessBoardPlanner } from './board-mess-plan';
import { VERSUS_WALL_CHAOS_ROW_ID } from './wall-offer';
import {
  createVersusWallCell,
  reconcileVersusWallSupportedEffects,
  versusWallChaosTypeId,
  type WallCellDeps,
  type WallLandingDeps,
} from './wall-policy';
import { createVersusWallRiseEffect, type WallRiseEffect } from './wall-rise';
import { createVersusZoneColumnEffect, type ZoneColumnEffect } from './zone-columns';
import { createVersusZoneFrameView } from './zone-frame-view';

/**
 * What the three attacks need besides the game's own ports; the caller owns the state and the
 * queues, and the effects read and change those same objects.
 */
export interface BoardAttackDeps {
  /**
   * Holds the change in progress for each kind, null when there is none, and the level generations
   * that tell a current attack from an outdated one.
   */
  state: VersusAttackRuntimeState;
  queues: VersusAttackSessionState;
  /** Whether nothing else changes the board. */
  canStart(): boolean;
  /**
   * Takes the key of a text, such as versus.messHit, and not the text itself.
   */
  showStatus(key: string): void;
  /** Drops every attack that waits to be shown. */
  clearPresentations(): void;
  /**
   * A scramble puts a new cell object in place of the old one, so whatever sits on the old cell
   * has to be told which one follows it.
   */
  retargetParasites(from: BoardCell, to: BoardCell): void;
}

/** Attacks that change the whole board: one at a time, each when the board lies still. */
export interface BoardAttacks {
  wall: WallRiseEffect;
  zone: ZoneColumnEffect;
  mess: MessBoardEffect;
  /**
   * The very test the scramble's planner uses, handed out so that other code judges a block by the
   * same rule.
   */
  isMessReplaceable(cell: GridSlot | undefined): boolean;
}

/** A scramble never gives anything away. */
const NEVER_OUT_OF_A_MESS: ReadonlySet<BlockType> = new Set([
  ICE_BOOT_TYPE,
  POTION_TYPE,
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_SILVER_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_JEWELS_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_SILVER_TYPE,
  HOURGLASS_GOLD_TYPE,
  BOARD_CLEAR_TYPE,
  CARD_UPGRADE_TYPE,
  SECRET_GOGGLES_TYPE,
  SAND_TYPE,
  METAL_TYPE,
  JOKER_TYPE,
]);

/** The board record comes later than the attacks, so each use asks for it. */
function liveBoard(api: VersusInteractionAssemblyPorts): GameBoard {
  // Accessors and not copied values: a change of width puts a whole new grid in place, and a copy
  // would go on pointing at the old one.
  return {
    get grid() {
      return api._gameBoard.grid;
    },
    // The grid is the only part that can be replaced through this view, and the assignment goes to
    // the game's own record.
    set grid(grid) {
      api._gameBoard.grid = grid;
    },
    get current() {
      return api._gameBoard.current;
    },
    get ghostObj() {
      return api._gameBoard.ghostObj;
    },
  };
}

/**
 * Gives back a function, so the number of active types is asked for at each call and follows the
 * level.
 */
const levelSymbols = (api: VersusInteractionAssemblyPorts) => () =>
  configuredStandardTypes(api.activeTypeCount());

/**
 * The calls are wrapped in arrows so that each method is looked up on the ports when used and
 * keeps its owner.
 */
function wallCellDeps(api: VersusInteractionAssemblyPorts): WallCellDeps {
  return {
    standardTypes: levelSymbols(api),
    createBlockGroup: (type) => api.createBlockGroup(type),
    createFixedObstacleGroup: (type) => api.createFixedObstacleGroup(type),
    createFixedObstacleCell: (type, obj) => api.createFixedObstacleCell(type, obj),
    mysteryCellData: (type, obj, extra) => api.mysteryCellData(type, obj, extra),
    applyHiddenRewardToBlockCell: (cell) => api.applyHiddenRewardToBlockCell(cell),
    cellPos: (row, col) => api.cellPos(row, col),
    applyPosTilt: (obj) => api.applyPosTilt(obj),
    addToScene: (obj) => void api.scene.add(obj),
  };
}

function wallLandingDeps(api: VersusInteractionAssemblyPorts): WallLandingDeps {
  return {
    grid: () => api._gameBoard.grid,
    processMatchWave: (options) => api.processMatchWave(options),
    // Each landed wall begins a cascade of its own, counted from 0.
    newCascade: () => api._newCascadeState(0),
    waveHadMatches: (cascade, gained) => api._cascadeWaveHadMatches(cascade, gained),
    addWaveScore: (cascade, gained) => api._addCascadeWaveScore(cascade, gained),
    gravityBlockers: () => api._currentGravityBlockers(),
    playMatchSound: () => api.playMatchSound(),
    // Leaves the cascade in the shared record of the pushed board instead of running it to its end
    // here.
    continueCascade(cascade) {
      api._pushedBoardState.cascade = cascade;
    },
    statueShields: () => api._cardState.cursedStatueShield,
    statueCanWake: (row, col, above) => api._cursedStatueCanWake(row, col, above),
    refreshStatue: (cell) => api._cursedStatueRefreshTexture(cell),
    updateGearIndicators: () => api._updateGearIndicators(),
  };
}

/**
 * The three effects refer to each other inside callbacks, some before the constant they name has
 * been assigned. That holds only as long as no callback runs during the building; calling one at
 * once would throw a ReferenceError.
 */
export function createBoardAttacks(
  api: VersusInteractionAssemblyPorts,
  { state, queues, canStart, showStatus, clearPresentations, retargetParasites }: BoardAttackDeps,
): BoardAttacks {
  const { document, _runMode: run } = api;
  const board = liveBoard(api);
  // Must stay a function, since the side walls change the width in the middle of a level.
  const cols = (): number => api._boardDimensions.cols;
  const standardTypes = levelSymbols(api);
  const applyPosTilt = (obj: SceneObject) => api.applyPosTilt(obj);
  const removeSceneObject = (obj: SceneObject) => api.removeSceneObject(obj);
  const clearLavaHeat = (cell: BoardCell) => api._clearLavaHeatBeforeCellRemoval(cell);
  const createBlockGroup = (type: BlockType) => api.createBlockGroup(type);

  // Tries the kinds in a fixed order, wall first, then shrinking, then scramble. Each has the
  // shared check of the board, so one that begins can hold back those after it. As a declaration
  // it can be handed over below before all three exist.
  function startNextAttacks(): void {
    wall.start();
    zone.startShrink();
    mess.start();
  }

  const wallCells = wallCellDeps(api);
  const wallLanding = wallLandingDeps(api);
  const wall: WallRiseEffect = createVersusWallRiseEffect({
    queue: queues.wallQueue,
    canStart,
    state: () => state.wallRise,
    setState(rise) {
      state.wallRise = rise;
    },
    board,
    rows: BOARD_ROWS,
    cols,
    halfHeight: api.HH,
    collisionEps: () => api.BLOCK_COLLISION_EPS,
    durationMs: VERSUS_WALL_RISE_DURATION_MS,
    chaosRowId: VERSUS_WALL_CHAOS_ROW_ID,
    chaosTypeId: (grid, row, col) =>
      versusWallChaosTypeId(grid, row, col, {
        random: Math.random,
        standardTypes,
        touchedCols: board.current ? api.currentTouchedCols() : [],
        skullChance: api.VERSUS_WALL_CHAOS_SKULL_CHANCE,
        bombChance: api.VERSUS_WALL_CHAOS_BOMB_CHANCE,
      }),
    // Adds the game's cell functions as the last argument, so the effect itself needn't know how a
    // block is built.
    createCell: (...cell) => createVersusWallCell(...cell, wallCells),
    clearLavaHeat,
    removeSceneObject,
    cellPos: (row, col) => api.cellPos(row, col),
    applyPosTilt,
    markBoardMotion: () => api._markBoardGravityMotion(),
    currentY: () => api.currentY(),
    cellPassesCurrent: (cell) => api.cellPassesCurrent(cell),
    currentTouchedCols: () => api.currentTouchedCols(),
    playLandSound: () => api.playLandSound(),
    triggerGameOver: () => api.triggerGameOver(),
    // Runs the follow-ups of a landed wall, such as matches and statues; its result isn't needed
    // here.
    reconcileSupportedEffects: (rise) => void reconcileVersusWallSupportedEffects(rise, wallLanding),
    startShrink: () => zone.startShrink(),
    startMess: () => mess.start(),
    clearPresentations,
  });

  const zone: ZoneColumnEffect = createVersusZoneColumnEffect({
    random: Math.random,
    queue: queues.shrinkZoneQueue,
    rows: BOARD_ROWS,
    minCols: MIN_BOARD_COLS,
    maxCols: MAX_BOARD_COLS,
    // The width the level was set up with, not the present one; outside survival it limits how far
    // a board may grow back.
    levelCols: () => api._runProgress.activeLevelConfig.boardCols,
    durationMs: VERSUS_SHRINK_ZONE_DURATION_MS,
    generation: () => state.shrinkZoneLevelGeneration,
    board,
    cols,
    state: () => state.shrinkZone,
    setState(change) {
      state.shrinkZone = change;
    },
    isVersus: () => run.versus,
    // The boss mode counts as survival here, so its boards may also become wider than the level's
    // own width.
    isSurvival: () => run.survival || run.inferno,
    isRunning: () => run.running,
    canChangeBoard: canStart,
    // Play has to stand still while columns move. Overlay and input are let go as well, so that
    // nothing begun before the change carries on into the new columns.
    pauseAndResetInput() {
      run.running = false;
      api._bombBlastOverlay.release();
      api._resetGameplayInputState({ syncGamepadButtons: true });
    },
    // Grid and width have to change together: a reader between the two would look for a column
    // that is gone or miss one that is new.
    replaceBoard(grid, nextCols) {
      board.grid = grid;
      api._boardDimensions.cols = nextCols;
      // Its columns have other numbers now, or are gone.
      api._invalidateAdminBotPlanAfterBoardChange();
    },
    cellX: (row, col) => api.cellPos(row, col).x,
    // A negative column means that nothing has been placed, and it must stay so. Otherwise the
    // result is kept within the present width, so replaceBoard has to come first: when a board of
    // four grows on the left, column 3 becomes 4, but with the old width it would be held at 3.
    shiftLastPlacedCol(offset) {
      const level = api._boardLevelState;
      if (level.lastPlacedCol < 0) return;
      level.lastPlacedCol = Math.min(cols() - 1, Math.max(0, level.lastPlacedCol + offset));
    },
    // Pieces can rain from two sources, versus and the boss, and both must follow the columns or
    // they would land beside their place.
    shiftRain(offset, slide) {
      api._versusPieceRain.shiftColumns(offset, slide);
      api._inferno.shiftRain(offset, slide);
    },
    buildGridVisuals: () => api.buildGridVisuals(),
    gridVisuals: () => api.gridVisuals,
    resize: () => api.onResize(),
    markGravityMotion: () => api._markBoardGravityMotion(),
    playSound: () => api.playMatchSound(),
    clearLavaHeat,
    killBlock: (obj) => api._killBlockEffect(obj),
    applyPosTilt,
    frame: createVersusZoneFrameView(document),
    // A match counts only while its challenge has started and no result is in; without a challenge
    // the comparison simply fails.
    activeVersusMatch() {
      const challenge = activeChallenge(api.window);
      return run.versus && challenge?.state === 'started' && !challenge.match?.result;
    },
    // A true answer means the level is finished, and then play isn't resumed.
    completeMissions: (reason) => api._completeFinishedMissionsBeforeResume(reason),
    // Goes through the play gate, whereas the pause above sets the flag directly.
    resume: () => void api._playGate.setRunning(true),
    startNextAttacks,
  });

  // The planner only chooses types. It is kept apart from the effect because its test for
  // replaceable blocks is also handed to the caller.
  const planner = createVersusMessBoardPlanner({
    standardTypes,
    blockTypeCount: BLOCK_DEFS.length,
    normalBlockCount: NORMAL_BLOCK_COUNT,
    nonDroppableTypes: NEVER_OUT_OF_A_MESS,
    skullType: SKULL_TYPE,
    bombType: BOMB_TYPE,
  });
  const mess: MessBoardEffect = createVersusMessBoardEffect({
    document,
    queue: queues.messQueue,
    levelGeneration: () => state.messLevelGeneration,
    canStart,
    // Plans from the grid as it lies at the moment of the call, so a plan doesn't outlast a later
    // change of the board.
    planBoard: () => planner.plan(board.grid, Math.random),
    getBoard: () => board.grid,
    getState: () => state.mess,
    setState(next) {
      state.mess = next;
    },
    createBlockGroup,
    addToScene: (obj) => void api.scene.add(obj),
    removeSceneObject,
    applyPosTilt,
    createCell: createVersusMessCellFactory({
      mysteryType: MISTERY_TYPE,
      portalType: PORTAL_TYPE,
      anvilType: ANVIL_TYPE,
      mysteryCellData: (type, obj) => api.mysteryCellData(type, obj),
      // Takes the next number from the level's own counter, and is called only for a portal, so
      // other blocks use up none.
      nextPortalSeq: () => api._boardLevelState.nextPortalSeq(),
    }),
    clearLavaHeat,
    retargetParasites,
    playSound: () => api.playVersusMessAttackSound(),
    showHit: () => showStatus('versus.messHit'),
    durationMs: VERSUS_MESS_DURATION_MS,
    swapProgress: VERSUS_MESS_SWAP_PROGRESS,
    startOtherAttacks: startNextAttacks,
  });

  return { wall, zone, mess, isMessReplaceable: planner.isReplaceable };
}
