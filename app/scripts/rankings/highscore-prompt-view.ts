/**
 * Holds the record prompt's markup and puts the dialog into the page or takes it out, finding it
 * by its id. Mounting returns a dialog that is already there untouched, so a caller can compare
 * elements to learn whether it has listeners to add.
 */
const MARKUP = `
<div class="hs-card">
  <h2 id="hs-title" class="hs-title" data-i18n="highscore.title"></h2>
  <div class="hs-rank"></div>
  <p class="hs-subtitle"></p>
  <input id="hs-name-input" class="hs-name" type="text" maxlength="24" autocomplete="off" spellcheck="false"
    data-i18n-ph="highscore.placeholder" data-i18n-aria="highscore.placeholder">
  <div class="hs-actions">
    <button id="hs-submit-btn" class="hs-submit" type="button"></button>
    <button class="hs-skip" type="button" data-i18n-html="highscore.skip"></button>
  </div>
</div>`;

/** The page's one prompt, built when it isn't there. */
export function mountHighscorePromptView(document: Document): HTMLElement {
  const mounted = document.getElementById('hs-modal');
  if (mounted) return mounted;
  const dialog = document.createElement('div');
  dialog.id = 'hs-modal';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  dialog.setAttribute('aria-labelledby', 'hs-title');
  dialog.innerHTML = MARKUP;
  document.body.append(dialog);
  return dialog;
}

/**
 * Does nothing when there is no dialog, so it may be called at any time.
 */
export const releaseHighscorePromptView = (document: Document): void =>
  document.getElementById('hs-modal')?.remove();
