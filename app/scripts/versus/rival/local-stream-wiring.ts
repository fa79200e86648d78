/*
 * Hands the running game to the local stream's runtime as functions to call and values to read.
 * The state of the run is gathered afresh whenever the runtime asks for it, while the board, intel
 * and rank parts get their own narrower sets of ports. The two rival functions are passed through
 * to the rank part unchanged.
 */
import {
  BOARD_ROWS,
  FAST_DROP_CELLS_PER_SECOND,
  FORCE_DROP_CELLS_PER_SECOND,
} from '../../rules/board-tuning';
import { VERSUS_INVASION_VARIANTS } from '../../rules/versus/invasion-card-variants';
import { activeChallenge } from '../../runtime/lobby-window';
import type { LiveRun } from '../match/local-stream/live-run';
import {
  createVersusLocalStreamRuntime,
  type VersusLocalStreamRuntime,
} from '../match/local-stream/local-stream-runtime';
import type { VersusRankRuntimeDeps } from '../stream/rank-runtime';
import type { VersusBoardViewPorts } from './board-view-ports';
import { versusRankMissionProgress, versusStatsMissionProgress } from './panel/progress';

/**
 * Builds a new object at each call but copies none of the state in it, so writing to a member
 * would reach into the run. The rotation is a number as of the call, which is why a result should
 * not be kept for later.
 */
const readLiveRun = (api: VersusBoardViewPorts): LiveRun => ({
  mode: api._runMode,
  challenge: activeChallenge(api.window),
  boardRotation: api._boardGridVisuals.group.rotation.z,
  startScreen: api.document.getElementById('start-screen'),
  completion: api._levelCompletionState,
  jackpot: api._jackpotRuntimeState,
  xp: api._xpState,
  board: api._gameBoard,
  earthquake: api._earthquakeSession,
  bombEarthquake: api._bombEarthquakeQueue,
  boardLevel: api._boardLevelState,
  invasion: api._versusInvasionState,
  dimensions: api._boardDimensions,
  rows: BOARD_ROWS,
  progress: api._runProgress,
  // Left as a function, so the level is worked out when asked for and the method keeps its
  // receiver.
  routeLevel: () => api._versusWorldShift.canonicalLevel(),
  timing: api._gameplayTiming,
  cards: api._cardState,
  hallucinations: api._versusHallucinations,
  attack: api._versusAttackState,
  parasites: api._versusParasiteSession,
  pieceRain: api._versusPieceRain,
  invasionVariants: VERSUS_INVASION_VARIANTS,
  inventory: api._inventoryState,
  missions: api._missionState,
  deathmatch: () => api._isDeathmatchMode(),
  deathmatchRun: api._deathmatchRunState,
  versusRules: api._versusRules,
});

/** Joins the running game to what its rivals are sent of it. */
export const wireLocalStream = (
  api: VersusBoardViewPorts,
  rival: Pick<VersusRankRuntimeDeps, 'selectedOpponentId' | 'renderOpponentStats'>,
): VersusLocalStreamRuntime =>
  createVersusLocalStreamRuntime({
    // A function and not a finished object: reading here would freeze the run as it stood at
    // wiring.
    readState: () => readLiveRun(api),
    boardSnapshotDeps: {
      // The arrows in these groups look the method up on api at the call and keep api as its this.
      isGearOrientableCell: (cell) => api._isGearOrientableCell(cell),
      gearIndicatorFrontMesh: (cell) => api._gearIndicatorFrontMesh(cell),
      captureEffects: () => api._versusMatchCaptureEffects,
      captureFallingRain: (visitor) => api._versusPieceRain.forEachFallingVisual(visitor),
      currentFallCellsPerSecond: () => api.currentFallCellsPerSecond(),
      normalFallCellsPerSecond: () => api.normalFallCellsPerSecond(),
      // Constants, wrapped so that the snapshot asks for them in the same way as for the two
      // speeds above.
      fastDropCellsPerSecond: () => FAST_DROP_CELLS_PER_SECOND,
      forceDropCellsPerSecond: () => FORCE_DROP_CELLS_PER_SECOND,
    },
    intelSnapshotDeps: {
      getCardDefs: () => api.CARD_DEFS,
      isBoardClearTarget: (cell) => api._isBoardClearTarget(cell),
    },
    rankDeps: {
      ...rival,
      missionProgress: versusStatsMissionProgress,
      rankMissionProgress: versusRankMissionProgress,
      updateRankDisplay: () => api._updateRankDisplay(),
      // Undefined while there is no googleUser.
      ownPlayerId: () => api._identity.googleUser?.sub,
      // Called on the performance object, since the browser's method throws when it is detached
      // from it.
      now: () => api.performance.now(),
    },
  });
