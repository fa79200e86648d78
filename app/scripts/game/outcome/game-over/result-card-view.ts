/**
 * Builds the result card's elements on demand and keeps at most one entry per document in a weak
 * map. Mounting again while the overlay is still in the page answers the same elements, and
 * releasing takes them out and forgets them. Listeners belong to the caller, who must add them
 * only when `fresh` is true, or one click would run its action twice.
 */
export interface ResultCardView {
  /** The click-through layer over the whole window. */
  overlay: HTMLElement;
  /** Shows while it has the class "active-overlay". */
  card: HTMLElement;
  title: HTMLElement;
  message: HTMLElement;
  score: HTMLElement;
  primaryButton: HTMLButtonElement;
  secondaryButton: HTMLButtonElement;
}

const mounted = new WeakMap<Document, ResultCardView>();

const MARKUP = `
<div id="overlay-card" role="dialog" aria-modal="true" aria-labelledby="overlay-title" aria-describedby="overlay-msg">
  <h2 id="overlay-title"></h2>
  <p id="overlay-msg"></p>
  <div id="overlay-score"></div>
  <div class="overlay-buttons">
    <button id="overlay-btn" type="button">OK</button>
    <button id="overlay-btn2" type="button" hidden></button>
  </div>
</div>`;

/** `fresh` is false when the card was mounted before. */
export function mountOverlayView(document: Document): { view: ResultCardView; fresh: boolean } {
  const present = mounted.get(document);
  // An overlay that something else took out of the page fails this check, and a new card replaces
  // its entry.
  if (present?.overlay.isConnected) return { view: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'overlay';
  overlay.innerHTML = MARKUP;
  const part = <Part extends HTMLElement = HTMLElement>(id: string) => overlay.querySelector<Part>(`#${id}`)!;
  const view: ResultCardView = {
    overlay,
    card: part('overlay-card'),
    title: part('overlay-title'),
    message: part('overlay-msg'),
    score: part('overlay-score'),
    primaryButton: part('overlay-btn'),
    secondaryButton: part('overlay-btn2'),
  };
  document.body.append(overlay);
  mounted.set(document, view);
  return { view, fresh: true };
}

/**
 * Does nothing when no card is mounted.
 */
export function releaseOverlayView(document: Document): void {
  mounted.get(document)?.overlay.remove();
  mounted.delete(document);
}
