/*
 * Joins the real rules for jokers, mystery blocks, portals, sand and metal to a drawn board, with
 * bare objects for graphics and silent sounds. The bench comes first and gets its special blocks
 * as closures, because the sessions behind them need parts of the finished bench; portals come
 * last, since they ask the jokers, reveals and closings whether they are idle. `frame` advances
 * the board and then moves the falling piece, `play` repeats that until enough turns have ended,
 * and `settle` advances the board alone. Removed objects gather in `bench.removed`, where tests
 * can look them up.
 */
import { Object3D } from 'three';
import { MISTERY_TYPE } from '../../rules/block-table';
import { slotX, slotY } from '../../rules/slot-center';
import { drawnCell } from '../board/board-drawing.fixture';
import { type DrawnBenchOptions, drawnBench, joinSpecials } from '../board/drawn.fixture';
import type { BlockType, BoardCell, SceneObject } from '../board/types';
import { createMaterialConversionFx } from '../effects/specials/sand-metal-view';
import { createClosedPortalRemoval } from '../piece/fall/piece-interaction-portals';
import type { FallingPiece } from '../piece/types';
import { type CoopCellChangesDeps, createCoopCellChanges } from './coop-cell-changes';
import { createJokerTargeting } from './joker/targeting';
import { createJokerTransformSession } from './joker/transform';
import { chooseMysteryRevealType } from './mystery/cell';
import { createMysteryJokerTransition } from './mystery/joker';
import { createMysteryRevealSession } from './mystery/reveal';
import { createObstacleCells } from './obstacle-cells';
import { createPortalCloseView } from './portal/close-view';
import { isOpenPortal } from './portal/travel';
import { createPortalTravelerSession } from './portal/traveler';
import { createMaterialLandingController } from './sand-metal-landing';

const FRAME_SECONDS = 1 / 60;
const FALL_SPEED = 12;
const nothing = (): void => {};
const no = (): boolean => false;

export interface ConversionBenchOptions extends DrawnBenchOptions {
  /** What jokers become with nothing to copy, and mystery blocks without a target. */
  randomType?: BlockType;
  coop?: Partial<CoopCellChangesDeps>;
  /** Nothing is drawn, so nothing pours. */
  headless?: boolean;
}

/** The rules of the board with jokers, mystery blocks, portals, sand and metal at work, for tests. */
export function conversionBench(drawing: string, options: ConversionBenchOptions = {}) {
  const { randomType = 0 } = options;
  const scene = new Object3D();
  // Reads the board through `bench` at each call, as the constant is assigned only further down
  // and the grid may be replaced.
  const grid = () => bench.gameBoard.grid;
  const cols = () => grid()[0].length;
  const current = () => bench.gameBoard.current;
  const cellPos = (row: number, col: number) => ({ x: slotX(col, cols()), y: slotY(row), z: 0 });
  // The type in `userData` is all that tells these objects apart, as they have no mesh.
  const createBlockGroup = (type: BlockType): SceneObject => {
    const obj = new Object3D();
    obj.userData.typeIdx = type;
    return obj;
  };
  const remove = (obj: SceneObject): void => {
    obj.removeFromParent();
    bench.removed.add(obj);
  };
  const addToScene = (obj: SceneObject) => void scene.add(obj);
  const obstacles = createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell });

  let pieceIds = 0;
  const coopCellChanges = createCoopCellChanges({
    coopMode: no,
    coopPlayerIndex: () => 0,
    ensureBoardCellIds: nothing,
    // Ids count up from `new:1`, so tests can name the one they expect.
    newPieceId: () => `new:${++pieceIds}`,
    missionProgress: () => [],
    coopSend: nothing,
    ...options.coop,
  });
  const shared = { createBlockGroup, removeSceneObject: remove, cellPos, applyPosTilt: nothing, addToScene };

  const bench = drawnBench(drawing, {
    ...options,
    services: {
      createFixedObstacleCell: obstacles.createFixedObstacleCell,
      // This and the entries below must stay arrow functions: `targeting`, `jokers`, `portals` and
      // the others do not exist yet while the bench is built. Services from the options come after
      // them and win.
      chooseJokerTargetType: (row, col) => targeting.chooseTargetType(row, col),
      startJokerTransform: (row, col, type, obj) => void jokers.start(row, col, type, obj),
      _tryStartCurrentPortalApproach: () => portals.tryStartCurrentApproach(),
      mysteryReveals: () => mysteries.reveals,
      revealMysteriesNearCurrent: () => mysteries.start({ deferMatchUntilCurrentLands: true }),
      resolveSandMetalLandingEffect: (row, col, type, obj, landing) =>
        void material.resolve(row, col, type, obj, landing),
      ...options.services,
    },
    specials: joinSpecials(
      {
        jokerTransforms: () => jokers.transforms,
        // A pour that still runs keeps the board from counting as settled, though the turn may
        // have ended already.
        hasPour: () => pours.hasPour(),
        resolvePortals: () => portals.resolveBoardEntries(),
        resolveJokers: () => jokers.resolveBoardJokersIfSettled(),
        update(delta) {
          closings.update(delta);
          jokers.update(delta);
          mysteries.update(delta);
          pours.update(delta);
        },
      },
      options.specials,
    ),
  });
  const { services, cascades, boardLevelState, pushed, transforms, collision } = bench;

  const pours = createMaterialConversionFx({
    // Without a scene nothing can pour, and the obstacle stands there finished as soon as the
    // piece lands.
    scene: () => (options.headless ? null : scene),
    cellPos,
    removeSceneObject: remove,
  });
  const material = createMaterialLandingController({
    createBrickCell: obstacles.createBrickCell,
    getGrid: grid,
    clearLavaHeat: nothing,
    // The negative types stand for a whole brick here, a cracked one and steel in the next two
    // lines.
    createBrickGroup: () => createBlockGroup(-1),
    createDamagedBrickGroup: () => createBlockGroup(-3),
    createSteelGroup: () => createBlockGroup(-2),
    placeObstacle(obj, row, col) {
      obj.position.set(slotX(col, cols()), slotY(row), 0);
      addToScene(obj);
    },
    removeSceneObject: remove,
    spawnSandFx: pours.spawnSand,
    spawnMetalFx: pours.spawnMetal,
    playSandSound: nothing,
    playMetalSound: nothing,
    queuePushedSettlement() {
      // A combo that is already being resolved stays; a new state would drop what it has gathered
      // so far.
      boardLevelState.resolvingCombo ??= cascades.newState();
    },
    finishTurn: () => services.finishTurnWithLavaHeatOrSpawn(),
    coopCellChanges,
  });

  const targeting = createJokerTargeting({
    getGrid: grid,
    // Fixed instead of random, so that a test knows the outcome when there is nothing to copy.
    randomStandardType: () => randomType,
    activeTypeCount: () => 6,
  });
  // Jokers that lie on the board change only between turns: the game runs, no piece falls, no
  // mystery block is opening and gravity has come to rest. A joker that lands as the falling piece
  // starts through the `startJokerTransform` service instead.
  const boardRests = () =>
    bench.runMode.running &&
    !current() &&
    mysteries.reveals.length === 0 &&
    bench.gravitySession.settledReady();
  const jokers = createJokerTransformSession({
    ...shared,
    getGrid: grid,
    setObjOpacity: nothing,
    killBlock: remove,
    playSuctionSound: nothing,
    playTransformSound: nothing,
    onCompleted: transforms.completeJokerTransform,
    boardResolution: {
      chooseTargetType: targeting.chooseTargetType,
      canResolve: boardRests,
      pushedResolutionActive: () => Boolean(pushed.pendingBoardMatch || pushed.cascade),
      hasResolvingCombo: () => Boolean(boardLevelState.resolvingCombo),
      bombEarthquakeActive: no,
      earthquakeResolutionPending: () => services.earthquakeActive(),
    },
    coopCellChanges,
  });

  const mysteryJoker = createMysteryJokerTransition({
    chooseTargetType: targeting.chooseTargetType,
    startTransform: jokers.start,
    // Builds the state afresh for each question, since the piece and the cascades change while a
    // block opens. Earthquakes are left out of this bench, hence the fixed values.
    readState: () => ({
      current: current(),
      resolvingCombo: boardLevelState.resolvingCombo,
      pushedPendingBoardMatch: pushed.pendingBoardMatch,
      pushedCascade: pushed.cascade,
      bombEarthquake: null,
      earthquakeResolutionPending: false,
    }),
  });
  const mysteries = createMysteryRevealSession({
    ...shared,
    createFixedObstacleCell: obstacles.createFixedObstacleCell,
    getGrid: grid,
    getCurrent: current,
    currentTouchedRows: collision.currentTouchedRows,
    currentTouchedCols: collision.currentTouchedCols,
    chooseRevealType: (cell) =>
      chooseMysteryRevealType(cell, {
        secretGogglesAvailable: no,
        // With goggles off and time unlimited, the choice depends only on the cell and on
        // `randomType`.
        isUnlimitedTime: () => true,
        randomRevealType: () => randomType,
      }),
    playRevealSound: nothing,
    // Sand or metal from a mystery block must not end the turn, as the piece that opened the block
    // may still be falling.
    resolveSandMetal: ({ row, col, targetType, obj }) =>
      void material.resolve(row, col, targetType, obj, { spawnOnDone: false }),
    startJoker: mysteryJoker.start,
    setPendingMatch(value) {
      // Hands the match over to the transforms, so that blocks which opened together are matched
      // in one go.
      transforms.pendingFullBoardMatch = value;
    },
    applyGravity: bench.gravity.apply,
    finishContext: transforms.finishMysteryRevealContext,
    coopCellChanges,
  });

  // A portal that closes can leave its cell in place for a while; the callback removes it later,
  // with the grid and the falling piece as they are by then.
  const closings = createPortalCloseView({
    updateGlow: nothing,
    removeObject: remove,
    onDeferredRemoval: createClosedPortalRemoval({
      grid,
      current,
      revealHiddenReward: services.revealBrickHiddenReward,
      pieceBlockers: bench.pushedBoard.currentGravityBlockers,
      applyGravity: bench.gravity.apply,
    }),
  });
  const portals = createPortalTravelerSession({
    ...shared,
    current,
    setCurrent(piece) {
      bench.gameBoard.current = piece;
    },
    clearCurrent() {
      bench.gameBoard.current = null;
    },
    ghost: () => bench.gameBoard.ghostObj,
    clearGhost() {
      bench.gameBoard.ghostObj = null;
    },
    grid,
    wallRiseActive: no,
    hasDeferredPortalRemoval: closings.hasDeferredRemoval,
    // Cells on the board travel only while nothing else changes it. A reveal or a joker at work
    // remembers its row and column, and cells that move under it would break that link.
    canResolveBoardEntries: () =>
      bench.runMode.running && !current() && mysteries.reveals.length === 0 && jokers.transforms.length === 0,
    applyGravity: () => void bench.gravity.apply(),
    randomMysteryRevealType: () => randomType,
    boardGravityCellsPerSecond: () => 6,
    currentFallCellsPerSecond: () => FALL_SPEED,
    currentY: collision.currentY,
    blockRowsAtY: collision.blockRowsAtY,
    currentTouchedRows: collision.currentTouchedRows,
    visualCurrentRow: collision.visualCurrentRow,
    lastDirection: () => 0,
    setLastDirection: nothing,
    finishTurnWithLavaHeatOrSpawn: services.finishTurnWithLavaHeatOrSpawn,
    animatePortalClose: closings.start,
    playPortalEntrySound: nothing,
    playPortalExitSound: nothing,
  });

  /** Moves the falling piece by a row, or through a portal, or lands it. */
  function movePiece(piece: FallingPiece): void {
    // Inside a portal the animation alone moves the piece; lowering it as well would move it
    // twice.
    if (piece.portalAnim) {
      portals.update(FRAME_SECONDS);
      return;
    }
    const { row, col } = piece;
    bench.lowerPiece(1);
    // Done if the piece got a row further, or if it landed and is no longer the current one. A
    // piece still in its row is held up by what lies below.
    if (current() !== piece || piece.row !== row) return;
    // An open portal right below draws the piece in; anything else there means that it lands. The
    // order matters, as dropping first would set the piece down on top of the portal.
    const entersPortal =
      isOpenPortal(grid()[row + 1]?.[col]) && portals.tryStartCurrentApproach(slotY(row + 1));
    if (!entersPortal) bench.dropPiece();
  }

  return {
    ...bench,
    // The spread above copies the score of this moment, which would stay as it is; the getter asks
    // the bench each time.
    get score() {
      return bench.score;
    },
    targeting,
    jokers,
    mysteries,
    closings,
    portals,
    pours,
    material,
    coopCellChanges,
    frame(): void {
      bench.frame(FRAME_SECONDS * 1000);
      // Read after the board has moved, because that step can end a turn and bring in another
      // piece.
      const piece = current();
      if (!piece || !bench.runMode.running) return;
      // Mystery blocks near the piece open as it passes, but their matches wait until it lands. A
      // falling mystery block opens none.
      if (piece.type !== MISTERY_TYPE) mysteries.start({ deferMatchUntilCurrentLands: true });
      movePiece(piece);
    },
    /** Plays until this many turns have ended, then lets the board rest under the next piece. */
    play(turns = 1, maxFrames = 2000): void {
      // Counts turns since the bench was made, not since this call: after one finished turn,
      // `play()` runs no piece frames and `play(2)` plays one turn more.
      const isOver = () => bench.turnEnds.length >= turns || !bench.runMode.running;
      for (let frame = 0; frame < maxFrames && !isOver(); frame++) this.frame();
      if (!isOver()) throw new Error(`Only ${bench.turnEnds.length} turns end`);
      this.settle();
    },
    /** Frames of the board alone. */
    settle(frames = 120): void {
      // The falling piece hangs still meanwhile. 120 frames are two seconds.
      for (let frame = 0; frame < frames; frame++) bench.frame(FRAME_SECONDS * 1000);
    },
    put(row: number, col: number, token: string, extra: Partial<BoardCell> = {}): BoardCell {
      // Fields in `extra` win over those that the token gives. Whatever the slot held is
      // overwritten without being counted as removed.
      const cell = Object.assign(drawnCell(token), extra);
      cell.obj.position.set(slotX(col, cols()), slotY(row), 0);
      grid()[row][col] = cell;
      return cell;
    },
  };
}
