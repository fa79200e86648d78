import type { RandomSource } from '../../../rules/seeded-random';
import type { CardDefinition, OfferedCard } from '../../cards/types';

/** How often a card is offered, before anything else weighs in. */
export function plainOfferWeight({ probability = 1 }: CardDefinition): number {
  return Math.max(0, Number(probability) || 0);
}

/** Draws one number and picks by weight; with nothing but zeros the first card. */
export function pickWeighted(
  cards: readonly CardDefinition[],
  weight: (card: CardDefinition) => number,
  random: RandomSource,
): CardDefinition | undefined {
  const weights = cards.map(weight);
  let left = random() * weights.reduce((sum, each) => sum + each, 0);
  const index = weights.findIndex((each) => {
    left -= each;
    return left <= 0;
  });
  return cards.at(index);
}

/** The card as it is offered, with whatever it draws for that. */
export const prepareOffered = (card: CardDefinition, random: RandomSource): OfferedCard =>
  card.prepareOffer ? { ...card, ...card.prepareOffer(random) } : card;
