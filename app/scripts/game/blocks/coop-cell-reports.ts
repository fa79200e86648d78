/*
 * Binds the co-op cell reporter to the ports of the running game, so that special blocks can
 * report changes to the board without knowing the session.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { type CoopCellChanges, createCoopCellChanges } from './coop-cell-changes';

export type CoopCellReportPorts = Pick<
  GamePorts,
  | '_coopEnsureBoardCellIds'
  | '_coopMissionProgressSnapshot'
  | '_coopSend'
  | '_coopSessionState'
  | '_runMode'
  | 'crypto'
>;

/** What special blocks tell the partner of the running co-op game, if there is one. */
export const createCoopCellReports = (api: CoopCellReportPorts): CoopCellChanges =>
  createCoopCellChanges({
    // Mode and player index are read through `api` at each call, not copied when the reporter is
    // built.
    coopMode: () => api._runMode.coop,
    coopPlayerIndex: () => api._coopSessionState.playerIndex,
    ensureBoardCellIds: () => api._coopEnsureBoardCellIds(),
    newPieceId: () => api.crypto.randomUUID(),
    missionProgress: () => api._coopMissionProgressSnapshot(),
    coopSend: (kind, payload) => api._coopSend(kind, payload),
  });
