/*
 * Sets up the game's real combat composition on a drawn board, without a browser.
 * `createAttacksBench` puts the drawn cells and an optional falling piece into a scene, switches
 * on one run mode and gathers the ports in `own`. A proxy over `own` answers for ports that aren't
 * there and notes their use. The piece rain is built from that proxy and added to `own` before the
 * composition is created. The returned bench shares these live objects, so a test can change them
 * and look at the result.
 */
import { Group, Scene, Texture } from 'three';
import type { CombatRuntimePorts } from '../../app/assemblies/versus/combat/combat-ports';
import { createCombatRuntimeComposition } from '../../app/assemblies/versus/combat/combat-runtime-composition';
import { createObstacleCells } from '../../game/blocks/obstacle-cells';
import { drawnBoard, drawnCell } from '../../game/board/board-drawing.fixture';
import {
  createBoardDimensionsState,
  createBoardLevelState,
  createGameBoardState,
} from '../../game/board/game-board';
import { createPushedBoardRuntimeState } from '../../game/board/pushed-board';
import type { BlockType, SceneObject } from '../../game/board/types';
import { createCardRuntimeState } from '../../game/cards/card-runtime-state';
import { openPlayGate } from '../../game/engine/play-gate.fixture';
import { createRunModeState } from '../../game/engine/run-mode-state';
import { createLevelCompletionRuntimeState } from '../../game/outcome/level-completion-state';
import { createPieceRainRuntime } from '../../game/piece/piece-rain';
import type { FallingPiece } from '../../game/piece/types';
import { createInfernoObstacleRain } from '../../inferno/obstacle-rain';
import { LAVA_HEAT_INTERVAL_MS } from '../../rules/board-tuning';
import { slotX, slotY } from '../../rules/slot-center';

interface AttacksBenchOptions {
  mode?: 'survival' | 'inferno' | 'versus';
  /** The falling piece as it is drawn on a board. */
  piece?: string;
  /**
   * Where the piece stands; without `piece`, both have no effect.
   */
  col?: number;
  row?: number;
  /**
   * Laid over the bench's own ports, so an entry of the same name wins.
   */
  ports?: Record<string, unknown>;
}

/** Attacks on a drawn board, for tests. Operations that the game has besides are noted by name in `calls`. */
export function createAttacksBench(
  drawing: string,
  { mode = 'survival', piece, col = 0, row = 0, ports = {} }: AttacksBenchOptions = {},
) {
  // Holds floating texts as well as operation names, in the order in which they came.
  const calls: string[] = [];
  const scene = new Scene();
  const board = createGameBoardState();
  board.grid = drawnBoard(drawing);
  // The first row sets the width, so a drawing needs at least one row.
  const dimensions = createBoardDimensionsState(board.grid[0]!.length);
  for (const cell of board.grid.flat()) if (cell) scene.add(cell.obj);
  if (piece) {
    const { type = -1, obj } = drawnCell(piece);
    scene.add(obj);
    obj.position.set(slotX(col, dimensions.cols), slotY(row), 0);
    // `vy` gets the same height as the drawn object, so that the piece's position and its picture
    // agree from the start.
    board.current = { type, obj, row, col, vy: slotY(row), lockTimer: 0.2 } as FallingPiece;
  }
  const run = createRunModeState();
  run[mode] = true;
  run.running = true;

  // An empty group that carries only its type, by which a test can tell what was created.
  const createGroup = (type: BlockType): SceneObject => {
    const group = new Group();
    group.userData.typeIdx = type;
    return group;
  };
  const own: Record<string, unknown> = {
    document: {
      // Finds no elements and gives no drawing context, so code that runs here has to cope with
      // null.
      getElementById: () => null,
      querySelectorAll: () => [],
      createElement: () => ({ getContext: () => null }),
    },
    window: { Image: class {} },
    performance: { now: () => bench.now },
    scene,
    encodeAddressPart: encodeURIComponent,
    HH: 7,
    BLOCK_COLLISION_EPS: 0.001,
    gridVisuals: new Group(),
    _MATCHABLE_SPECIALS: new Set(['bomb', 'skull', 'hook', 'portal']),
    _runMode: run,
    _playGate: openPlayGate(run),
    _gameBoard: board,
    _boardDimensions: dimensions,
    _boardLevelState: createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS }),
    _levelCompletionState: createLevelCompletionRuntimeState(),
    _pushedBoardState: createPushedBoardRuntimeState(() => 0),
    _runProgress: { activeLevelConfig: { boardCols: dimensions.cols } },
    _cardState: createCardRuntimeState(),
    _inventoryState: { visible: [], queued: [] },
    _earthquakeSession: { state: null, resolutionPending: false },
    _bombEarthquakeQueue: { state: () => null },
    _mysteryRevealSession: { reveals: [] },
    _jokerTransformSession: { transforms: [] },
    _pendingGearMatchResolutions: new Set(),
    _anvilChains: { activeCount: 0 },
    _bombBlastOverlay: { release() {} },
    _portalCloseView: { active: () => false },
    _jackpotRuntimeState: { round: null, sequence: null },
    _versusBoardExchangeSession: { state: () => null },
    _languagePreferences: { language: 'en' },
    _pauseUpgradesView: { renderIfOpen: () => false },
    CARD_DEFS: [],

    // Returns the key itself, so expected texts don't depend on a language.
    t: (key: string) => key,
    showFloatingText: (text: string) => void calls.push(text),
    textureFromCanvas: () => new Texture(),
    cellPos: (at: number, column: number) => ({ x: slotX(column, dimensions.cols), y: slotY(at), z: 0 }),
    createBlockGroup: createGroup,
    createFixedObstacleGroup: createGroup,
    ...createObstacleCells({ applyHiddenRewardToBlockCell: (cell) => cell }),
    applyHiddenRewardToBlockCell: (cell: object) => cell,
    mysteryCellData: (type: BlockType, obj: SceneObject, extra: object) => ({
      type,
      kind: 'block',
      obj,
      ...extra,
    }),
    applyPosTilt() {},
    removeSceneObject: (obj: SceneObject) => void obj.removeFromParent(),
    _killBlockEffect: (obj: SceneObject) => void obj.removeFromParent(),
    activeTypeCount: () => 5,
    currentY: () => board.current?.vy ?? 0,
    // The piece counts as one column wide.
    currentTouchedCols: () => (board.current ? [board.current.col] : []),
    cellPassesCurrent: () => false,
    processMatchWave: () => 0,
    // Drops a number at the end: `vs_steal_combo_5` becomes `vs_steal_combo`.
    _cardFamilyId: (id: string) => id.replace(/_\d+$/, ''),
    ...ports,
  };
  const api = new Proxy(own, {
    // A missing port reads as a function that notes its name and returns undefined. A mistyped
    // name therefore doesn't throw when called but turns up in `calls`. An entry of `own` counts
    // even when its value is null.
    get: (target, name: string) => (name in target ? target[name] : () => void calls.push(name)),
  }) as unknown as CombatRuntimePorts;

  // The spread copies only what `own` holds at this point, not the proxy's answer for missing
  // names, so whatever else the rain needs must be given here.
  const rain = createPieceRainRuntime({
    ...api,
    createObstacleRain: createInfernoObstacleRain,
    // Functions rather than values, so the rain also sees a grid or piece that is replaced later.
    grid: () => board.grid,
    cols: () => dimensions.cols,
    current: () => board.current,
    obstacleTypes: () => [0, 1, 2, 3, 4],
    addToScene: (obj) => void scene.add(obj),
    setPortalTravelerForeground() {},
    invalidateBotPlan() {},
  });
  // The proxy reads `own` at each access, so these late entries are visible through `api`, but
  // they must be there before the composition asks for them.
  own._versusPieceRain = rain;
  own._inferno = { shiftRain() {} };

  const attacks = createCombatRuntimeComposition(api);

  // `performance.now` reads this object, so asking for the time before this line has run would
  // throw. A test moves the clock by setting `now`.
  const bench = { attacks, board, dimensions, run, scene, rain, calls, api, now: 0 };
  return bench;
}
