import type { CoopRuntimeComposition } from '../../app/ports/coop-runtime';
import type { CoopPieceRules } from '../piece/coop-piece-rules';

/** No partner is there to meet, and no brake to hold. */
export const SOLO_PIECE_RULES: CoopPieceRules = {
  createCoopAirContactSession: () => ({ horizontal: () => 'none', vertical: () => false }),
  coopAirFallMultiplier: () => 1,
  coopBrakeMultiplier: ({ automatic }) => automatic,
};

/** The board belongs to one player: whatever happens on it is nobody else's business. */
export const SOLO_BOARD: Pick<
  CoopRuntimeComposition,
  '_coopEnsureBoardCellIds' | '_coopMissionProgressSnapshot' | '_coopSend' | '_tagCoopCascadeState'
> = {
  _coopEnsureBoardCellIds() {},
  _coopMissionProgressSnapshot: () => [],
  _coopSend: () => false,
  _tagCoopCascadeState: (cascade) => cascade,
};
