/*
 * Connects the parts that keep two copies of a co-op board alike: cell identities, match waves,
 * the landing of the partner's piece and the agreement about the whole board. One identity session
 * serves them all, so a cell is known by the same identity whichever path reaches it. The
 * partner's piece and the sender must be built beforehand, as the landing and the agreement take
 * them. Gravity set off here always goes with the co-op blockers of that moment.
 */
import { coopGravityBlockers } from '../../../game/board/pushed-board-controller';
import { createCoopBoardAgreement } from '../../../game/coop/board/board-agreement';
import { createCoopBoardCopy } from '../../../game/coop/board/board-copy';
import { createCoopBoardIdentitySession } from '../../../game/coop/board/board-identity';
import { type CoopRemoteCascadeDeps, createCoopMatchWaveSession } from '../../../game/coop/board/match-wave';
import { createCoopPeerCells } from '../../../game/coop/board/peer-cells';
import { createCoopPeerLanding } from '../../../game/coop/board/peer-landing';
import type { CoopPeerPieceSession } from '../../../game/coop/pieces/peer-piece';
import type { CoopSend } from '../../../game/coop/wire/packets';
import type { CoopRuntimeCompositionPorts } from '../../ports/coop-runtime';
import type { CoopSessionPorts } from './coop-session-ports';

/** What keeps this copy of the board like the partner's. */
export function wireCoopBoard(
  api: CoopRuntimeCompositionPorts,
  shared: CoopSessionPorts,
  peerPiece: CoopPeerPieceSession,
  send: CoopSend,
) {
  const identities = createCoopBoardIdentitySession({
    ...shared,
    isCoopMode: shared.isCoop,
    activeLevelConfig: () => api._runProgress.activeLevelConfig,
    level: () => api._runProgress.level,
    playerIndex: () => shared.state.playerIndex,
    missions: () => api._missionState.currentMissions,
    updateMissionUI: () => api.updateMissionUI(),
  });

  // The blockers are worked out anew for each fall, because what is in the air moves between two
  // calls; a list made once would go stale.
  const applyGravity = () => void api.applyGravity({ blockers: coopGravityBlockers(api) });

  // The waves and the landing get the same cascade parts, so both use one identity session and one
  // board state.
  const cascades: CoopRemoteCascadeDeps = {
    ...shared,
    identities,
    boardLevelState: api._boardLevelState,
    newCascadeState: (gained) => api._newCascadeState(gained),
  };
  const matchWaves = createCoopMatchWaveSession({
    ...shared,
    ...cascades,
    revealHiddenReward: (row, col, cell) => api.revealBrickHiddenReward(row, col, cell),
    applyGravity,
    finalizeCascadeScore: (cascade) => api._finalizeCascadeScore(cascade),
  });
  const createPeerCell = createCoopPeerCells({
    ...shared,
    createFixedObstacleCell: (...cell) => api.createFixedObstacleCell(...cell),
    syncBrickRewardOverlay: (cell) => api.syncBrickRewardOverlay(cell),
  });
  const landPeerPiece = createCoopPeerLanding({
    ...shared,
    ...cascades,
    peerPiece,
    createPeerCell,
    applyGravity,
    // The blockers come after the spread, so they replace any that the options already hold.
    processMatchWave: (options) =>
      api.processMatchWave({ ...options, gravityBlockers: coopGravityBlockers(api) }),
    cascadeWaveHadMatches: (cascade, gained) => api._cascadeWaveHadMatches(cascade, gained),
  });

  const agreement = createCoopBoardAgreement({
    ...createCoopBoardCopy({ ...shared, identities, createPeerCell, blackHoles: () => api._blackHoleField }),
    // Compared at each call, so the role follows when the host's index changes, without a new
    // agreement being built.
    isHost: () => shared.state.playerIndex === shared.state.hostPlayerIndex,
    level: () => api._runProgress.level,
    // All four conditions must hold before the board counts as resting. The gravity check stands
    // last and is reached only if the game runs, missions remain and no full-board match is
    // pending.
    isResting: () =>
      api._runMode.running &&
      !api.missionsComplete() &&
      // A match that waits for the falling piece changes nothing meanwhile.
      !api._hasPendingBoardResolution('fullBoardMatch') &&
      api.boardGravitySettledReady(),
    // A quake counts until its resolution is done as well, not only while its state is set.
    isQuaking: () => api._earthquakeSession.state !== null || api._earthquakeSession.resolutionPending,
    send,
  });

  return { agreement, identities, matchWaves, landPeerPiece };
}
