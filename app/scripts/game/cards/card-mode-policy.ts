import { survivalSupportsCard } from '../survival/survival-card-support';
import { isTurnModeInstantFamily } from './card-durations';
import { cardFamilyId } from './card-families';
import { type AnyCardMode, CARD_MODE, INVENTORY_CARD_MODE } from './card-modes';
import type { CardDefinition } from './types';

type Card = CardDefinition | null | undefined;
type Mode = AnyCardMode | null | undefined;

/** Survival runs have levels, but payouts that last several of them would pay for nothing. */
export const isLastingPayout = (card: CardDefinition): boolean =>
  isTurnModeInstantFamily(card) && cardFamilyId(card) !== 'time' && card.duration !== 1;

export const cardSupportsMode = (card: Card, mode: Mode): boolean =>
  Array.isArray(card?.modes) && card.modes.includes(mode);

/** Co-op and survival take the campaign's cards. */
export const inventoryCanonicalCardMode = <M extends Mode>(
  mode: M,
): Exclude<M, 'coop' | 'survival'> | 'campaign' =>
  mode === INVENTORY_CARD_MODE.COOP || mode === INVENTORY_CARD_MODE.SURVIVAL
    ? CARD_MODE.CAMPAIGN
    : (mode as Exclude<M, 'coop' | 'survival'>);

/** Whether the inventory shows the card as one for this mode. */
export function inventoryCardModeSupports(card: Card, mode: Mode): boolean {
  if (card && mode === INVENTORY_CARD_MODE.SURVIVAL) {
    if (!survivalSupportsCard(card)) return false;
    if (card.supportsSurvival === true) return true;
    if (isLastingPayout(card)) return false;
  }
  return cardSupportsMode(card, inventoryCanonicalCardMode(mode));
}

/** A card made for matches against rivals. */
export const isNativeVersusCard = (card: Card): boolean =>
  card?.nativeVersus === true ||
  (!cardSupportsMode(card, CARD_MODE.CAMPAIGN) &&
    (cardSupportsMode(card, CARD_MODE.DUEL) || cardSupportsMode(card, CARD_MODE.DEATHMATCH)));

export const isDeathmatchExclusiveCard = (card: Card): boolean =>
  card?.modes?.length === 1 && card.modes[0] === CARD_MODE.DEATHMATCH;

/** The same cards, those for deathmatch alone at the end. */
export const sortDeathmatchExclusiveCardsLast = (
  cards: readonly CardDefinition[] | null | undefined,
): CardDefinition[] => {
  const all = cards ?? [];
  return [
    ...all.filter((card) => !isDeathmatchExclusiveCard(card)),
    ...all.filter(isDeathmatchExclusiveCard),
  ];
};
