/*
 * Draws the reward card into an existing hint frame and then makes its overlay visible. The two
 * steps are separate, and rendering has to come first because showing refers to the heading that
 * rendering creates.
 */
import type { SpecialIntroView } from '../game/launch/hints/special-intro-view';

export interface ClassicUnlockTexts {
  t(key: string): string;
  escHtml(text: string): string;
}

const TITLE_ID = 'classic-unlock-title';
const GOLD = '235, 182, 72';

/** Fills the hint frame with the card that the player has earned. */
export function renderClassicUnlockCard(
  card: HTMLElement,
  art: string,
  { t, escHtml }: ClassicUnlockTexts,
): void {
  card.className = 'special-intro-card classic-unlock-card can-continue';
  card.style.setProperty('--spc', GOLD);
  // Lets script focus the card without adding it to the tab order; showClassicUnlockCard relies on
  // this.
  card.tabIndex = -1;
  card.innerHTML = `
<div class="classic-unlock-art"><img src="${escHtml(art)}" alt="" draggable="false"></div>
<div class="classic-unlock-copy">
  <h2 id="${TITLE_ID}">${escHtml(t('classicUnlock.title'))}</h2>
  <p>${escHtml(t('classicUnlock.body'))}</p>
  <div class="classic-unlock-continue">
    <span class="keyboard-hint">${escHtml(t('lc.hint'))}</span>
    <span class="gamepad-hint">${t('classicUnlock.continueGamepad')}</span>
  </div>
</div>`;
}

/** Brings it up, above the map. */
export function showClassicUnlockCard({ overlay, card }: SpecialIntroView): void {
  // Clears the states of an earlier use of the overlay, which could otherwise mix with this
  // card's.
  overlay.classList.remove('closing', 'jackpot-help-active');
  overlay.classList.add('active', 'classic-unlock-active');
  overlay.setAttribute('aria-labelledby', TITLE_ID);
  card.focus({ preventScroll: true });
}
