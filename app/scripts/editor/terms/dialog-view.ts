/*
 * Declares the static shell of the terms dialog and the pair of functions that mount and release
 * it. The English texts are placeholders that the renderer overwrites by id, so the ids must stay
 * in step with the renderer and the controller.
 */
import '../../../styles/editor/notices/terms.css';
import { defineBodyDialog } from '../body-dialog';

/**
 * Accept starts disabled, so it can't be pressed before the first scroll check. The text box has a
 * `tabindex` so that it can take the focus.
 */
export const { mount: mountEditorTermsView, release: releaseEditorTermsView } = defineBodyDialog({
  id: 'editor-terms-dialog',
  titleId: 'editor-terms-title',
  markup: `
<div class="editor-exit-card editor-terms-card">
  <button id="btn-editor-terms-close" class="editor-exit-close" type="button" aria-label="Close">✕</button>
  <h2 id="editor-terms-title">Editor terms</h2>
  <div class="editor-terms-head">
    <span id="editor-terms-subtitle"></span>
    <span id="editor-terms-version"></span>
  </div>
  <div id="editor-terms-scroll" class="editor-terms-scroll" tabindex="0"></div>
  <div id="editor-terms-confirmation"></div>
  <div class="editor-terms-foot">
    <div id="editor-terms-scroll-hint"></div>
    <div class="editor-exit-btns">
      <button id="btn-editor-terms-decline" type="button">I DO NOT ACCEPT</button>
      <button id="btn-editor-terms-accept" type="button" disabled>I ACCEPT</button>
    </div>
  </div>
</div>`,
});
