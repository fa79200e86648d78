/*
 * Filters the cards of a category by name and creator, and keeps the search box and the
 * nothing-found note in step with the result. While the search is off its text counts as empty, so
 * each card is shown and the field is cleared.
 */
import { foldLetters } from '../../rules/search-text';
import { queryAll, SELECTED_MARK } from './screen-marks';
import type { WorldCategory } from './worlds-list';

/** So few cards are taken in at a glance. */
const MOST_CARDS_WITHOUT_SEARCH = 6;

export interface CardSearch {
  category: WorldCategory;
  loaded: boolean;
  text: string;
  creatorOf(worldId: string): string;
}

/** Hides the cards that don't match. Answers the text that is in force: none while the search is off. */
export function applyCardSearch(screen: HTMLElement, search: CardSearch): string {
  const grids = search.category === 'approved' ? ['collections', 'approved'] : [search.category];
  const cards = grids.flatMap((grid) => queryAll(screen, `#worlds-${grid}-grid .world-card`));
  // Hidden cards count too, so a narrow result can't switch the search off.
  const enabled = search.loaded && cards.length > MOST_CARDS_WITHOUT_SEARCH;
  const text = enabled ? search.text : '';
  // An empty text splits into one empty string, which the filter drops; without terms every card
  // matches.
  const terms = foldLetters(text).split(/\s+/).filter(Boolean);

  for (const card of cards) {
    const name = (card.querySelector('.world-card-name') ?? card).textContent;
    const { worldId } = card.dataset;
    const words = foldLetters(`${name} ${worldId === undefined ? '' : search.creatorOf(worldId)}`);
    // Each term may match anywhere in the name or the creator, in any order.
    card.hidden = !terms.every((term) => words.includes(term));
    if (card.hidden) card.classList.remove(SELECTED_MARK);
  }

  const box = screen.querySelector('.worlds-search');
  box?.toggleAttribute('hidden', !enabled);
  box?.classList.toggle('has-value', text !== '');
  const field = screen.querySelector<HTMLInputElement>('#worlds-search-input');
  if (field && field.value !== text) field.value = text;
  const nothingFound = terms.length > 0 && cards.every((card) => card.hidden);
  screen.querySelector('.worlds-search-empty')?.toggleAttribute('hidden', !nothingFound);
  return text;
}
