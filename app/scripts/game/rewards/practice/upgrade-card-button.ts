/*
 * Writes the markup of one card button and later updates its count in place. Both functions
 * express the same states, so a class or attribute changed in one must be changed in the other.
 */
import type { OfferedCard } from '../../cards/types';

const MARK = '<svg viewBox="0 0 24 24"><path d="M5 12.5 10 17.5 19.5 7"></path></svg>';

/**
 * One copy shows only the mark: 1 gives empty text, 3 gives "×3".
 */
const countLabel = (count: number): string => (count > 1 ? `×${count}` : '');

export interface CardButtonTexts {
  escapeHtml(value: unknown): string;
  cardMarkup(card: OfferedCard): string;
}

/** A card of the strip, with the badge that tells how many copies are chosen. */
export function cardButtonMarkup(
  card: OfferedCard,
  index: number,
  count: number,
  { escapeHtml, cardMarkup }: CardButtonTexts,
): string {
  // The rarity is escaped because it lands inside an attribute. The result of cardMarkup is
  // inserted as HTML, so it has to come escaped.
  const classes = ['xp-card', escapeHtml(card.rarity ?? 'comun'), ...(count > 0 ? ['is-selected'] : [])];
  const badge = ['practice-upgrade-check', ...(count > 1 ? ['has-multiple'] : [])];
  return `<button type="button" tabindex="-1" class="${classes.join(' ')}" data-practice-upgrade-idx="${index}" data-selected-count="${count}" aria-pressed="${count > 0}">
<div class="xp-card-inner">${cardMarkup(card)}</div>
<div class="${badge.join(' ')}" aria-hidden="true">${MARK}<span class="practice-upgrade-count">${countLabel(count)}</span></div>
</button>`;
}

/**
 * Keeps the element, and with it focus and scroll position. From 2 to 1 the card stays selected
 * but loses has-multiple and its label.
 */
export function showCardCount(button: HTMLElement, count: number): void {
  button.classList.toggle('is-selected', count > 0);
  button.setAttribute('aria-pressed', String(count > 0));
  button.dataset.selectedCount = String(count);
  button.querySelector('.practice-upgrade-check')?.classList.toggle('has-multiple', count > 1);
  const label = button.querySelector('.practice-upgrade-count');
  if (label) label.textContent = countLabel(count);
}
