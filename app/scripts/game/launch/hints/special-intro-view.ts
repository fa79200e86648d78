/**
 * Keeps one dialog overlay with a card inside it at the start of the page's body. The pair is
 * found again by id, so no state is held here, and a second mount returns the same elements with
 * whatever they contain by then.
 */
const OVERLAY_ID = 'special-intro-overlay';
const CARD_ID = 'special-intro-card';

export interface SpecialIntroView {
  overlay: HTMLElement;
  card: HTMLElement;
  /** It has just been made. */
  fresh: boolean;
}

/** The page's one frame for hints, empty and invisible at first. */
export function mountSpecialIntroView(document: Document): SpecialIntroView {
  const mounted = document.getElementById(OVERLAY_ID);
  const mountedCard = document.getElementById(CARD_ID);
  if (mounted && mountedCard) return { overlay: mounted, card: mountedCard, fresh: false };

  const overlay = document.createElement('div');
  overlay.id = OVERLAY_ID;
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  const card = document.createElement('div');
  card.id = CARD_ID;
  card.className = 'special-intro-card';
  overlay.append(card);
  document.body.prepend(overlay);
  return { overlay, card, fresh: true };
}

export function releaseSpecialIntroView(document: Document): void {
  // Takes the card along; without an overlay nothing happens.
  document.getElementById(OVERLAY_ID)?.remove();
}
