/*
 * Joins the earthquake and the visible fall of blocks to the board they act on. The movers come in
 * ready built: gravity shifts the cells, the landings deal with contacts and skull deaths, and the
 * bomb queue and board frame are reset together with the quake. Both parts get functions instead
 * of values, so they read and write the one board, level state and timing that the ports hold. A
 * single clearing method puts the quake, the queue, the frame and the reward flag back.
 */
import type { BombEarthquakeQueue } from '../../../game/blocks/bomb/earthquake-queue';
import {
  createEarthquakeSession,
  type EarthquakeDeps,
  type EarthquakeSession,
} from '../../../game/blocks/earthquake/session';
import type { BoardLandingContactSession } from '../../../game/board/contacts/landing';
import type { BoardGravityRuntime } from '../../../game/board/gravity/runtime';
import { type BoardGravityView, createBoardGravityView } from '../../../game/board/gravity/view';
import type { EarthquakeBoardView } from '../../../game/effects/earthquake-board-view';
import { fallSpeedValueToFallMs } from '../../../game/piece/fall/fall-speed';
import { extendPorts } from '../../../runtime/extend-ports';
import type { BoardResolutionPorts } from './board-resolution-assembly-parts';

/**
 * Worked out once when the module loads, from the speed value 100. The session asks for it through
 * a function, but gets the same number each time.
 */
const FASTEST_FALL_MS = fallSpeedValueToFallMs(100);

/** What moves the whole board once it lies in the grid, and is built before. */
export interface BoardMovers {
  gravity: BoardGravityRuntime;
  landings: BoardLandingContactSession;
  bombQueue: BombEarthquakeQueue;
  boardFrame: EarthquakeBoardView;
}

export interface BoardEnvironmentRuntime {
  earthquake: EarthquakeSession;
  gravityView: BoardGravityView;
  /** Leaves no trace of an earthquake, not even of one that still waits. */
  clearEarthquakeResolutionState(): void;
}

export function createBoardEnvironmentRuntime(
  api: BoardResolutionPorts,
  { gravity, landings, bombQueue, boardFrame }: BoardMovers,
): BoardEnvironmentRuntime {
  // These hold the shared objects, not their fields. Writing board.current or timing.dropMs below
  // is therefore seen by whoever else holds them, while a field taken out here would go stale.
  const { _gameBoard: board, _boardLevelState: levelState, _gameplayTiming: timing } = api;
  const getGrid = () => board.grid;
  const cols = () => api._boardDimensions.cols;
  const current = () => board.current;

  // The satisfies clause checks the names and types of the members listed here without demanding
  // the whole set. What the session needs beyond them has to come from api.
  const earthquake = createEarthquakeSession(
    extendPorts(api, {
      grid: getGrid,
      cols,
      current,
      // The session gets a writer beside the reader. If it kept a changed piece to itself,
      // board.current, which the gravity view reads too, would still hold the old one.
      setCurrent(piece) {
        board.current = piece;
      },
      ghostObj: () => board.ghostObj,
      setGhostObj(ghost) {
        board.ghostObj = ghost;
      },
      setLastPlacedCol(col) {
        levelState.lastPlacedCol = col;
      },
      normalizedBlockRotation: api._normalizedBlockRotation,
      isGearOrientableCell: api._isGearOrientableCell,
      clearCurrentPushBlockedTilt: api._clearCurrentPushBlockedTilt,

      createDamagedBrick: api.createFixedBrickDamagedGroup,
      // In three.js, add returns the scene; void drops it, so the session gets no value to depend
      // on.
      addToScene: (obj) => void api.scene.add(obj),
      clearLavaHeatBeforeRemoval: api._clearLavaHeatBeforeCellRemoval,
      killBlock: api._killBlockEffect,

      resetBombQueue: bombQueue.reset,
      releaseVersusParasites: api._releaseAllVersusParasites,
      playSound: api.playEarthquakeSound,
      recordLegendaryEarthquake: api._recordLegendaryEarthquake,
      dropMs: () => timing.dropMs,
      // Writes the shared fall time, so a change lasts beyond the quake until something sets it
      // again.
      setDropMs(ms) {
        timing.dropMs = ms;
      },
      fastestFallMs: () => FASTEST_FALL_MS,
      random: Math.random,
      applyBoardTransform: boardFrame.apply,
      clearBoardTransform: boardFrame.clear,

      applyGravityEarthquake: gravity.applyEarthquake,
      resolvingCombo: () => levelState.resolvingCombo,
      // The running cascade is kept in the level state, where the crate collapse reads and writes
      // it too. A copy of its own would hide one cascade from the other.
      setResolvingCombo(cascade) {
        levelState.resolvingCombo = cascade;
      },
      newCascadeState: api._newCascadeState,
      // Counted anew at each call: two open reveals give 2, an emptied list gives 0.
      mysteryRevealCount: () => api._mysteryRevealSession.reveals.length,
      jokerTransformCount: () => api._jokerTransformSession.transforms.length,
      resolveBoardPortalEntries: () => api._portalTravelerSession.resolveBoardEntries(),
      resolveBoardSkullDeaths: landings.resolveSkullDeaths,
      currentGravityBlockers: api._currentGravityBlockers,
      cascadeWaveHadMatches: api._cascadeWaveHadMatches,
      addCascadeWaveScore: api._addCascadeWaveScore,
    } satisfies Partial<EarthquakeDeps>),
  );

  const gravityView = createBoardGravityView({
    getGrid,
    cols,
    current,
    // Read late, as the session's piece can change after this view is built.
    peer: () => api._coopPeerPieceSession.piece,
    cellPassesCurrent: api.cellPassesCurrent,
    applyGravity: gravity.apply,
    boardGravityCellsPerSecond: api.boardGravityCellsPerSecond,
    applyPosTilt: api.applyPosTilt,
    emitIceFrostTrail: api._emitIceFrostTrail,
    finishIceFrostTrail: api._finishIceFrostTrail,
    collectFallingSecretReward: api._collectFallingSecretReward,
    resolveLandingContact: landings.resolveGravityLandingContact,
    playLandSound: api.playLandSound,
    updatePortalGlow: api.updatePortalGlow,
    now: () => api.performance.now(),
  });

  return {
    earthquake,
    gravityView,
    // The queue and the frame were built outside and the flag lies in the XP state, so each is
    // cleared here by name. Left true, the flag would carry over into whatever comes next.
    clearEarthquakeResolutionState() {
      earthquake.reset();
      bombQueue.reset();
      boardFrame.clear();
      api._xpState.deferRewardUntilBoardSettled = false;
    },
  };
}
