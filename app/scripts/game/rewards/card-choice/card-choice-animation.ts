/*
 * Plays the moment after a card is picked by setting inline styles and leaving the movement to CSS
 * transitions. Input and side texts go first, then the chosen card flies to the middle of the
 * dialog while the others drop. Nothing here waits for the end; the caller has to time what
 * follows.
 */
import type { RandomSource } from '../../../rules/seeded-random';
import type { EdgeRect } from '../../../runtime/logical-viewport';

/**
 * The dialog waits 780 ms before it goes on, just longer than this flight, so the two have to
 * change together.
 */
const FLIGHT_S = 0.72;

export interface CardChoiceAnimationDeps {
  document: Document;
  /**
   * Card and dialog both go through this, which keeps their distance in one unit.
   */
  rectToBodyRect(rect: EdgeRect): EdgeRect;
  computedStyle(element: Element): Pick<CSSStyleDeclaration, 'transform'>;
  /**
   * m41 and m42 are the horizontal and vertical shift of a matrix.
   */
  readMatrix(transform: string): Pick<DOMMatrixReadOnly, 'm41' | 'm42'>;
  screenHeight: number;
  random?: RandomSource;
}

const fade = (element: HTMLElement | null, seconds: number, sinks = false): void => {
  if (!element) return;
  element.style.transition = `opacity ${seconds}s ease-out, transform ${seconds}s ease-out`;
  element.style.opacity = '0';
  if (sinks) element.style.transform = 'translateY(8px)';
};

const centre = ({ left, top, width, height }: EdgeRect) => ({ x: left + width / 2, y: top + height / 2 });

/** The chosen card comes forward, the others fall off the table. False when there is no such card. */
export function animateExperienceChoice(
  index: number,
  {
    document,
    rectToBodyRect,
    computedStyle,
    readMatrix,
    screenHeight,
    random = Math.random,
  }: CardChoiceAnimationDeps,
): boolean {
  const root = document.getElementById('xp-modal');
  if (!root) return false;
  const slots = [...root.querySelectorAll<HTMLElement>('.xp-card')];
  // Done before the card is looked up, so a false result still leaves the cards without handlers.
  for (const slot of slots) {
    slot.onclick = null;
    slot.onmouseenter = null;
    slot.onmouseleave = null;
    slot.classList.remove('kb-selected');
  }
  for (const pointer of root.querySelectorAll<HTMLElement>('.coop-choice-pointer')) {
    pointer.style.opacity = '0';
  }
  const actions = root.querySelector<HTMLElement>('.xp-actions');
  fade(actions, 0.2);
  if (actions) actions.style.pointerEvents = 'none';
  fade(root.querySelector<HTMLElement>('.xp-card-info'), 0.2, true);
  for (const meta of root.querySelectorAll<HTMLElement>('.xp-card-meta')) fade(meta, 0.18, true);

  const chosen = slots.find((slot) => slot.dataset.card === String(index));
  if (!chosen) return false;
  const chosenCentre = centre(rectToBodyRect(chosen.getBoundingClientRect()));
  const target = centre(rectToBodyRect(root.getBoundingClientRect()));
  // The measured place includes the shift the card already has, but the new transform replaces
  // that shift. A card shifted by 10 with its centre at 300 needs 100 + 10 to reach 400.
  const { m41, m42 } = readMatrix(computedStyle(chosen).transform);
  const x = target.x - chosenCentre.x + m41;
  const y = target.y - chosenCentre.y + m42;

  const chosenIndex = slots.indexOf(chosen);
  slots.forEach((slot, at) => {
    const { style } = slot;
    style.pointerEvents = 'none';
    style.transformOrigin = '50% 50%';
    if (slot === chosen) {
      style.zIndex = '2';
      style.transition = `transform ${FLIGHT_S}s cubic-bezier(0.18, 1, 0.28, 1), filter ${FLIGHT_S}s ease-out`;
      style.filter = 'brightness(1.14)';
      style.transform = `translate(${x}px, ${y}px) scale(1.22)`;
      return;
    }
    const side = at < chosenIndex ? -1 : 1;
    // Gives a turn of 18 to 26 degrees and a drift of 70 to 160 pixels, away from the chosen card.
    const turn = side * (18 + 8 * random());
    const drift = side * (70 + 90 * random());
    style.transition = `transform ${FLIGHT_S}s cubic-bezier(0.62, 0, 1, 0.58), opacity 0.42s ease-in 0.12s`;
    style.transform = `translate(${drift}px, ${1.18 * screenHeight}px) rotate(${turn}deg) scale(0.86)`;
    style.opacity = '0';
  });
  chosen.classList.add('is-chosen');
  root.classList.add('is-chosen');
  return true;
}
