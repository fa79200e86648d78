import type { GamePorts } from '../ports/game-ports';

/** Stands in for the shared board of co-op until it is built: whatever happens is nobody else's business. */
export const ABSENT_COOP_BOARD: Pick<
  GamePorts,
  '_coopEnsureBoardCellIds' | '_coopMissionProgressSnapshot' | '_coopSend' | '_tagCoopCascadeState'
> = {
  _coopEnsureBoardCellIds() {},
  _coopMissionProgressSnapshot: () => [],
  _coopSend() {},
  _tagCoopCascadeState: (cascade: object) => cascade,
};
