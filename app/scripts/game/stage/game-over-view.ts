/**
 * Puts the game-over screen into a document and takes it out again. Mounting hands back the
 * overlay that is still attached or else builds a new one, and a map keyed by document lets the
 * release find it. Mounting alone doesn't show the screen: that takes the class named below.
 */
export interface GameoverView {
  /** Covers the screen while it has the class "active-overlay". */
  overlay: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

/**
 * Weak keys let a dropped document go even when nobody released its view.
 */
const mounted = new WeakMap<Document, HTMLElement>();

const MARKUP = `
<div class="gameover-img-wrap">
  <img id="gameover-img" src="assets/levels/campaign/forest/gameover.png" alt="" draggable="false">
  <div class="gameover-img-content">
    <p id="gameover-img-cause"></p>
    <div class="gameover-img-score-wrap">
      <span id="gameover-img-score-label" data-i18n="hud.score">SCORE</span>
      <span id="gameover-img-score"></span>
    </div>
    <p class="gameover-continue-text" data-i18n="gameover.continue">PRESS ANY KEY TO CONTINUE</p>
  </div>
</div>`;

export function mountGameoverView(document: Document): GameoverView {
  const present = mounted.get(document);
  // An overlay that was taken out of the page elsewhere isn't reused: a new one replaces its
  // entry.
  if (present?.isConnected) return { overlay: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'gameover-img-overlay';
  overlay.innerHTML = MARKUP;
  const panel = overlay.firstElementChild!;
  const art = overlay.querySelector('img')!;
  // Without art the style sheet draws the panel.
  art.addEventListener('load', () => panel.classList.add('has-art'));
  // A picture that fails after an earlier one loaded gives the panel back to the style sheet.
  art.addEventListener('error', () => panel.classList.remove('has-art'));
  document.body.append(overlay);
  mounted.set(document, overlay);
  return { overlay, fresh: true };
}

export function releaseGameoverView(document: Document): void {
  const overlay = mounted.get(document);
  if (!overlay) return;
  // Lets go of a large picture at once.
  overlay.querySelector('#gameover-img')?.removeAttribute('src');
  overlay.remove();
  mounted.delete(document);
}
