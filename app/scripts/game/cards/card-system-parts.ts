import { prepareVersusWallCardOffer, versusWallRowsForOffer } from '../../versus/attacks/wall-offer';
import { VERSUS_INVASION_VARIANTS } from '../../versus/invasion-card-variants';
import type { CardSystemParts } from './card-system-assembly';
import { createOracleLookaheadSession } from './oracle-lookahead';
import { createRuntimeDeathmatchCardDefs } from './tables/deathmatch-cards';
import { createGameplayCardDefs } from './tables/gameplay-cards';
import { createSpecialCardDefs } from './tables/special-cards';
import { createUtilityCardDefs } from './tables/utility-cards';
import { createVersusCardDefs } from './tables/versus-cards';

/** The tables of the game's 170 cards, and what their effects stand on. */
export const CARD_SYSTEM_PARTS: CardSystemParts = {
  createVersusCardDefs,
  createSpecialCardDefs,
  createUtilityCardDefs,
  createGameplayCardDefs,
  createRuntimeDeathmatchCardDefs,
  createOracleLookaheadSession,
  VERSUS_INVASION_VARIANTS,
  prepareVersusWallCardOffer,
  versusWallRowsForOffer,
};
