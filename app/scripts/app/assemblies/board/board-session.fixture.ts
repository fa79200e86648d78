/*
 * Builds a real board session on top of a block scene bench, so that tests can drive it without
 * the rest of the game. State objects and a few fixed answers go in as ports, and a read of a port
 * that has no value gets a recorder, which notes calls by path. While the session is under
 * construction, a guard throws on ports whose owners would not exist yet; it is lifted as soon as
 * the session is there. The bench hands out the same state objects that the session holds, so a
 * test can change them and see the session react.
 */
import { Texture } from 'three';
import type { AuthoredBoard } from '../../../campaign/campaign-data-types';
import { normalizedRotation } from '../../../game/board/board-interaction';
import {
  createBoardDimensionsState,
  createBoardLevelState,
  createGameBoardState,
} from '../../../game/board/game-board';
import type { BlockType, SceneObject } from '../../../game/board/types';
import { createCardRuntimeState } from '../../../game/cards/card-runtime-state';
import { openPlayGate } from '../../../game/engine/play-gate.fixture';
import { createRunModeState } from '../../../game/engine/run-mode-state';
import type { FallingPiece } from '../../../game/piece/types';
import { createBlockSceneBench } from '../../../game/render/block-scene.fixture';
import { LAVA_HEAT_INTERVAL_MS } from '../../../rules/board-tuning';
import { slotX, slotY } from '../../../rules/slot-center';
import { QUIET_ATTACKS } from '../../../versus/attacks/quiet-attacks.fixture';
import { createVersusPendingAttackRegistry } from '../../../versus/attacks/sending/pending-attacks';
import { createVersusInvasionRuntimeState } from '../../../versus/invasion/invasion-session';
import type { BoardSessionAssemblyPorts } from '../../ports/board-session';
import { createBoardSessionAssembly } from './board-session-assembly';

/** Objects of assemblies that are built after the board session: they don't exist while it is built. */
const BUILT_LATER: ReadonlySet<string> = new Set<keyof BoardSessionAssemblyPorts>([
  '_anvilChains',
  '_boardGravityView',
  '_bombEarthquakeQueue',
  '_cardState',
  '_coopPeerPieceSession',
  '_earthquakeSession',
  '_hudAwards',
  '_jokerTransformSession',
  '_mysteryRevealSession',
  '_orientationMismatchView',
  '_portalCloseView',
  '_pushedBoardState',
  '_transformResolution',
  '_versusHallucinations',
]);

/** Stands for an operation, or for an object with operations. Calls are noted by their path. */
function recorder(calls: string[], path: string): unknown {
  // The target has to be a function, because a proxy can only be called when its target can.
  return new Proxy(() => {}, {
    // Reading a member notes nothing; it only makes the path longer. A call of `a.b.c()` ends up
    // in the list as one entry, `a.b.c`.
    get: (_, name) => recorder(calls, `${path}.${String(name)}`),
    // Arguments are not kept and the result is undefined, so a port whose answer matters to a test
    // needs an entry in `ports`.
    apply: () => void calls.push(path),
  });
}

/** The board session of a running solo game, with its scene, for tests. */
export function createBoardSessionBench({ cells = {} }: { cells?: AuthoredBoard } = {}) {
  const calls: string[] = [];
  const { document, scene, geometries, caches, pictures, visuals, fixed } = createBlockSceneBench();
  const board = createGameBoardState();
  const dimensions = createBoardDimensionsState(6);
  const levelState = createBoardLevelState({ lavaHeatIntervalMs: LAVA_HEAT_INTERVAL_MS });
  const runMode = createRunModeState();
  runMode.running = true;

  // Later entries win over earlier ones with the same key, so the ports written out here replace
  // what the spreads before them bring along.
  const ports: Partial<BoardSessionAssemblyPorts> = {
    ...caches,
    ...fixed,
    _versusInvasionState: createVersusInvasionRuntimeState(),
    _versusPendingAttacks: createVersusPendingAttackRegistry({ cancelTimeout() {} }),
    ...QUIET_ATTACKS,
    document: Object.assign(document, { getElementById: () => null }),
    scene,
    PLANE_GEO: geometries.plane,
    _textureRefs: pictures,
    _environmentFxTextures: { get: () => new Texture(), release() {}, size: 0 },
    createBlockGroup: visuals.createBlockGroup,
    // Accepts null and undefined, and does nothing for an object that has no parent.
    removeSceneObject: (object) => void object?.removeFromParent(),
    cellPos: ((row: number, col: number) => ({
      x: slotX(col, dimensions.cols),
      y: slotY(row),
      z: 0,
    })) as BoardSessionAssemblyPorts['cellPos'],

    _runMode: runMode,
    _playGate: openPlayGate(runMode),
    _gameBoard: board,
    _boardDimensions: dimensions,
    _boardLevelState: levelState,
    _pendingGearMatchResolutions: levelState.pendingGearMatchResolutions,
    _runProgress: {
      activeLevelConfig: { globalLevel: 1, level: 1, timeMs: 60000 },
    } as BoardSessionAssemblyPorts['_runProgress'],
    _gameplayTiming: { dropMs: 500, timeLeftMs: 60000 },
    _survivalProgress: { level: 12 } as BoardSessionAssemblyPorts['_survivalProgress'],
    _cardState: createCardRuntimeState(),
    _coopPeerPieceSession: { piece: null } as BoardSessionAssemblyPorts['_coopPeerPieceSession'],
    _earthquakeSession: { state: null } as BoardSessionAssemblyPorts['_earthquakeSession'],
    _bombEarthquakeQueue: { state: () => null } as BoardSessionAssemblyPorts['_bombEarthquakeQueue'],

    _normalizedBlockRotation: normalizedRotation,
    // Just below 1, so a check like `random < chance` fails for ordinary chances, and picking by
    // `floor(random * n)` gives the last entry of a short list: with 4 entries, floor(3.996) is 3.
    _versusNextGameplayRandom: () => 0.999,
    _campaignLevelKey: () => ({ worldId: 1, levelId: 1, cells }),
    _isDeathmatchMode: () => false,
    _isPotionAvailable: () => true,
    _isOfficialCampaignCardSession: () => true,
    _ownedSecretGuide: () => null,
    isBombType: () => false,
  };

  let built = false;
  // Ports are looked up at each read, so a test may replace an entry of `ports` later. Code that
  // copied the old value while it was built keeps that copy.
  const api = new Proxy(ports, {
    get(target, name: string) {
      // Throws even for names that have an entry in `ports`, such as `_cardState`. The session may
      // use these inside functions that run later, but must not read them while it is being put
      // together.
      if (!built && BUILT_LATER.has(name)) throw new Error(`Not there yet: ${name}`);
      // Null and undefined fall through to a recorder, while 0 and false are passed on as they
      // are.
      return target[name as keyof typeof target] ?? recorder(calls, name);
    },
  }) as BoardSessionAssemblyPorts;
  const session = createBoardSessionAssembly(api);
  built = true;

  return {
    session,
    ports,
    /** What the session asked of the rest of the game. */
    calls,
    scene,
    pictures,
    board,
    dimensions,
    levelState,
    runMode,
    /** As at the start of a level. */
    startLevel() {
      // The order counts: the reset puts in a new grid, so bricks placed before it would be lost,
      // and gravity and gear indicators have to work on the grid that already holds the bricks.
      session.clearCurrent();
      session.resetGrid();
      session.placeFixedBricksForLevel();
      session._resolveInitialBlockGravity();
      session._updateGearIndicators();
    },
    // Puts a piece at row 0, column 0 directly, without the game's own way of spawning. The result
    // is the object the board holds, so changing its fields moves the piece in play.
    spawn(type: BlockType): FallingPiece {
      const obj: SceneObject = visuals.createBlockGroup(type);
      scene.add(obj);
      board.current = {
        type,
        obj,
        row: 0,
        col: 0,
        vy: slotY(0),
        lockTimer: 0,
        fastDrop: false,
        forceDrop: false,
        spawnAge: 0,
        iceControlLocked: false,
        lucky: false,
      };
      return board.current;
    },
  };
}
