/**
 * Builds the empty frame of the scores dialog and hands back the existing one if the page has it.
 * The title and subtitle start blank for the caller to fill, and loadingBar goes in as HTML, not
 * as text.
 */
const markup = (loadingBar: string): string => `
<div class="ws-box">
  <header class="ws-head">
    <h2 id="ws-title" class="ws-title"></h2>
    <p class="ws-subtitle"></p>
    <button class="ws-close" type="button" aria-label="✕">✕</button>
  </header>
  <div id="ws-body" class="ws-body">${loadingBar}</div>
</div>`;

/** The page's one dialog with a world's scores, built when it isn't there. */
export function mountWorldScoresView(document: Document, loadingBar: string): HTMLElement {
  // A dialog found here is returned as it stands, with its old contents; loadingBar is then
  // ignored.
  const mounted = document.getElementById('world-scores-modal');
  if (mounted) return mounted;
  const dialog = document.createElement('div');
  dialog.id = 'world-scores-modal';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  dialog.setAttribute('aria-labelledby', 'ws-title');
  dialog.innerHTML = markup(loadingBar);
  document.body.append(dialog);
  return dialog;
}
