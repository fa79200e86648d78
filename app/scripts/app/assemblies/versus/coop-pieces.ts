/*
 * Connects the player's own falling piece, the partner's piece, the messages about the own piece
 * and the bringing of the next one. The partner's piece comes first because the local lifecycle
 * takes it, and the lifecycle calls on the replacement coordinator through `queue`. The
 * coordinator is given the things the game may still be waiting for, along with the means to
 * resume and spawn. Run mode and level completion are taken from `api` once and then read and
 * changed in place.
 */
import { createCoopAirMatchAward } from '../../../game/coop/pieces/air-match-award';
import { createCoopBrakeView } from '../../../game/coop/pieces/brake-view';
import { createCoopLocalPieceLifecycle } from '../../../game/coop/pieces/local-piece';
import { createCoopPeerPieceSession } from '../../../game/coop/pieces/peer-piece';
import { createCoopPieceBroadcastSession } from '../../../game/coop/pieces/piece-broadcast';
import { createCoopReplacementCoordinator } from '../../../game/coop/pieces/replacement';
import type { CoopSend } from '../../../game/coop/wire/packets';
import type { CoopRuntimeCompositionPorts } from '../../ports/coop-runtime';
import type { CoopSessionPorts } from './coop-session-ports';

/** The two pieces in the air. */
export function wireCoopPieces(api: CoopRuntimeCompositionPorts, shared: CoopSessionPorts, send: CoopSend) {
  const { _runMode: run, _levelCompletionState: completion } = api;

  const peerPiece = createCoopPeerPieceSession({
    ...shared,
    brakeView: createCoopBrakeView({ document: api.document }),
    applyPosTilt: api.applyPosTilt,
    updatePortalGlow: (obj) => api.updatePortalGlow(obj),
  });

  const { broadcast } = createCoopPieceBroadcastSession({
    ...shared,
    rotation: (piece) => api._normalizedBlockRotation(piece),
    // Any one of these is enough: a stopped run, an open shared dialog or a quake. The bomb queue
    // is asked only when no ordinary quake has a state.
    motionBlocked: () =>
      !run.running ||
      run.coopModalBlocked ||
      Boolean(api._earthquakeSession.state ?? api._bombEarthquakeQueue.state()),
    fallSpeed: () => api.currentFallCellsPerSecond(),
    currentY: () => api.currentY(),
    // Only the column comes from the argument; the row is always that of the current ghost, and
    // the two together give the height at which the fall should end.
    predictionFloor: ({ col }) => api.cellPos(api.calcGhostRow(), col).y,
    reconcileMs: api.COOP_PIECE_RECONCILE_MS,
    send,
  });

  const replacement = createCoopReplacementCoordinator({
    ...shared,
    missionsComplete: () => api.missionsComplete(),
    completeFinishedMissions: (reason) => api._completeFinishedMissionsBeforeResume(reason),
    // Builds a new record at each call. Its values are those of that moment, so it must be read
    // again after anything has changed.
    readWaits: () => ({
      held: api._playGate.isHeld(),
      pendingAdvance: completion.pendingAdvance,
      pendingCascade: completion.pendingCascade,
      potionUsePending: api._potionLevelCompletion.usePending,
      xpRewardQueued: api._xpState.rewardQueued,
    }),
    hasPendingBoardResolution: () => api._hasPendingBoardResolution(),
    boardGravitySettledReady: () => api.boardGravitySettledReady(),
    resume: () => void api._playGate.setRunning(true),
    resolveTurnEndBoardEffects: () => Boolean(api._resolveTurnEndBoardEffects()),
    spawnBlock: () => api.spawnBlock(),
  });

  const localPiece = createCoopLocalPieceLifecycle({
    ...shared,
    gameBoard: api._gameBoard,
    peerPiece,
    awardAirMatch: createCoopAirMatchAward({
      registerMissionMatch: (...match) => api.registerMissionMatch(...match),
      applyScoreGain: (points) => api.applyScoreGain(points),
      updateMissionUI: () => api.updateMissionUI(),
      missionsComplete: () => api.missionsComplete(),
      // The same flag freezes the timer when a duel mission ends a level; here it is for an award
      // earned in the air.
      freezeTimer() {
        completion.timerFrozen = true;
      },
    }),
    queueReplacement: replacement.queue,
    // Gravity runs first, then the board is marked as resolving. A combo already under way keeps
    // its state: `??=` makes a new one, with 0 gained, only when none is set.
    dropCarriedColumn() {
      api.applyGravity();
      api._boardLevelState.resolvingCombo ??= api._newCascadeState(0);
    },
  });

  return { peerPiece, localPiece, broadcast, replacement };
}
