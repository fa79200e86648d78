import { node } from '../../../runtime/node';
import type { CardDefinition } from '../../cards/types';

/** A card that changes the jackpot, with what it does. */
export interface JackpotActiveCard {
  def: CardDefinition;
  label: string;
  stacks: number;
  effect: string;
}

/** `cardMarkup` answers a card's face with every text escaped. */
export function renderJackpotActiveCards(
  document: Document,
  cards: readonly JackpotActiveCard[],
  cardMarkup: (def: CardDefinition) => string,
): void {
  const strip = document.getElementById('jackpot-active-cards');
  if (!strip) return;
  strip.classList.remove('has-cards');
  strip.replaceChildren(
    ...cards.map(({ def, label, stacks, effect }) => {
      const item = node(document, 'div', `jackpot-active-card ${def.rarity ?? 'comun'}`);
      item.setAttribute('aria-label', `${label}: ${effect}`);
      const card = node(document, 'div', `xp-card ${def.rarity ?? 'comun'}`);
      const face = node(document, 'div', 'xp-card-inner');
      face.innerHTML = cardMarkup(def);
      card.append(face);
      item.append(
        card,
        node(document, 'span', 'jackpot-active-card-stack', `×${stacks}`),
        node(document, 'span', 'jackpot-active-card-effect', effect),
      );
      return item;
    }),
  );
  if (cards.length === 0) return;
  // The layout in between makes the entrance play again.
  void strip.offsetWidth;
  strip.classList.add('has-cards');
}
