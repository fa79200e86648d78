import type { CardDefinition } from '../cards/types';

/** Cards that a survival run could not keep its promise for. */
const UNSUPPORTED_IDS = new Set(['auto_potion', 'potion_grant', 'secret_hint']);
const UNSUPPORTED_ID = /^(?:woodencrate_resist|chest_|jackpot_)/;
/** The only cards against rivals that help a lone player; they must say so themselves. */
const OWN_SIDE_VERSUS_ID = /^(?:vs_expandzone|vs_parasite_guard(?:_2|_3)?)$/;

/** Whether a survival run has any use for the card. */
export function survivalSupportsCard(card: CardDefinition | null | undefined): boolean {
  if (!card || card.excludesSurvival || card.versusCampaignOnly) return false;
  if (card.requiresVersusCampaign || card.requiresPreviousLevel) return false;
  if (card.id.startsWith('vs_')) return OWN_SIDE_VERSUS_ID.test(card.id) && card.supportsSurvival === true;
  if (UNSUPPORTED_IDS.has(card.id) || UNSUPPORTED_ID.test(card.id)) return false;
  if (card.inventoryItem === 'potion') return false;
  if (card.supportsSurvival === true) return true;
  const { modes = [] } = card;
  const isVersusCard = modes.includes('duel') || modes.includes('deathmatch');
  return modes.includes('campaign') && isVersusCard && card.nativeVersus !== true;
}
