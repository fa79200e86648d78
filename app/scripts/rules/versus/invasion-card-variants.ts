import type { InvasionCardVariant } from '../../game/cards/card-table-ports';

/** The cards that open a portal to a rival's board. */
export const VERSUS_INVASION_VARIANTS: readonly InvasionCardVariant[] = Object.freeze([
  Object.freeze({ id: 'vs_invasion_1', rarity: 'comun', probability: 25, maxPieces: 1 }),
] as const);
