import { createOracleLookaheadSession } from '../../../game/cards/oracle-lookahead';
import { createRuntimeDeathmatchCardDefs } from '../../../game/cards/tables/deathmatch-cards';
import { createGameplayCardDefs } from '../../../game/cards/tables/gameplay-cards';
import { createSpecialCardDefs } from '../../../game/cards/tables/special-cards';
import { createUtilityCardDefs } from '../../../game/cards/tables/utility-cards';
import { createVersusCardDefs } from '../../../game/cards/tables/versus-cards';
import { VERSUS_INVASION_VARIANTS } from '../../../rules/versus/invasion-card-variants';
import { prepareVersusWallCardOffer, versusWallRowsForOffer } from '../../../versus/attacks/wall-offer';
import type { CardSystemParts } from './card-system-assembly';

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
