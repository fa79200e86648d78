import type { CoopPieceRules } from '../../game/piece/coop-piece-rules';

/** No partner is there to meet, and no brake to hold. */
export const ABSENT_COOP_PIECE_RULES: CoopPieceRules = {
  createCoopAirContactSession: () => ({ horizontal: () => 'none', vertical: () => false }),
  coopAirFallMultiplier: () => 1,
  coopBrakeMultiplier: ({ automatic }) => automatic,
};
