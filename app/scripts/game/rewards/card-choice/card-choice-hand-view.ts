import { CARD_RARITIES } from '../../cards/card-rarities';
import type { CardDefinition, LocalizedText, OfferedCard } from '../../cards/types';
import type { ChoiceFocus } from './card-choice-types';

export interface ExperienceCardsOptions {
  cardMarkup(card: OfferedCard): string;
  onSelect(slot: number, card: OfferedCard): void;
  /** The pointer rests on this card; without one, on nothing. */
  onHover(card: OfferedCard | undefined): void;
  /** The slot that has the focus. */
  selectedIndex(): number;
}

const slotsOf = (document: Document): HTMLElement[] => [
  ...document.querySelectorAll<HTMLElement>('#xp-modal .xp-card'),
];

/** Puts a hand on the table. */
export function renderExperienceCards(
  document: Document,
  roll: readonly OfferedCard[],
  options: ExperienceCardsOptions,
): void {
  document.getElementById('xp-modal')?.classList.toggle('has-extra-choice', roll.length > 3);
  slotsOf(document).forEach((slot, index) => {
    const card = roll[index];
    const face = slot.querySelector('.xp-card-inner');
    slot.classList.remove(...Object.keys(CARD_RARITIES));
    slot.hidden = !card;
    if (face) face.innerHTML = card ? options.cardMarkup(card) : '';
    slot.onclick = card ? () => options.onSelect(index, card) : null;
    slot.onmouseenter = card ? () => options.onHover(card) : null;
    slot.onmouseleave = card ? () => options.onHover(roll[options.selectedIndex()]) : null;
    if (card) slot.classList.add(card.rarity ?? 'comun');
  });
}

/** The cards stay on the table as they lie there. */
export function rewordExperienceCards(
  document: Document,
  roll: readonly OfferedCard[],
  cardMarkup: (card: OfferedCard) => string,
): void {
  slotsOf(document).forEach((slot, index) => {
    const card = roll[index];
    const face = slot.querySelector('.xp-card-inner');
    if (card && face) face.innerHTML = cardMarkup(card);
  });
}

export interface ExperienceInfoTexts {
  durationLabel(card: CardDefinition): string;
  cardText(text: LocalizedText): string;
  descriptionText(card: CardDefinition): string;
  /** Escaped. */
  descriptionMarkup(card: CardDefinition, description: string): string;
}

/** Tells about the card that has the focus or the pointer. */
export function renderExperienceInfo(
  document: Document,
  card: CardDefinition | null | undefined,
  texts: ExperienceInfoTexts,
): void {
  const label = document.getElementById('xp-info-label');
  const duration = document.getElementById('xp-info-duration');
  const description = document.getElementById('xp-info-desc');
  if (!label || !description) return;

  const lasts = card ? texts.durationLabel(card) : '';
  label.textContent = card ? texts.cardText(card.label) : '';
  description.innerHTML = card
    ? texts.descriptionMarkup(
        card,
        texts.descriptionText(card).replace('{duration}', () => lasts),
      )
    : '';
  if (!duration) return;
  duration.textContent = lasts;
  duration.classList.toggle('permanent', Boolean(card && !card.inventory && card.duration === 0));
  duration.classList.toggle('inventory', Boolean(card?.inventory));
}

/** Marks the one thing that has the focus: a button, or else the card at the index. */
export function setExperienceActionFocus(
  document: Document,
  action: ChoiceFocus,
  selectedIndex: number,
): void {
  for (const slot of slotsOf(document)) {
    slot.classList.toggle('kb-selected', !action && slot.dataset.card === String(selectedIndex));
  }
  for (const button of document.querySelectorAll('#xp-modal button')) {
    button.classList.toggle('kb-selected', Boolean(action) && button.classList.contains(action));
  }
}

/** Answers whether the button is hidden: without a reroll there is none. */
export function renderExperienceRerollButton(
  document: Document,
  available: number,
  disabled: boolean,
  label: string,
): boolean {
  const button = document.querySelector<HTMLButtonElement>('#xp-modal .xp-reroll');
  if (!button) return true;
  const text = available > 1 ? `${label} ×${available}` : label;
  button.hidden = available <= 0;
  button.disabled = disabled || available <= 0;
  // The page may be translated again at any moment, which would drop the number.
  delete button.dataset.i18n;
  button.textContent = text;
  button.setAttribute('aria-label', text);
  return button.hidden;
}
