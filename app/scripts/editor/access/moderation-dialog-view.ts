/*
 * Declares the notice's markup and gets its mount and release functions from `defineBodyDialog`.
 * The texts stay empty because the controller finds the elements by id and fills them; without the
 * title, reason, strikes or OK element it closes at once.
 */
import '../../../styles/editor/notices/moderation.css';
import { defineBodyDialog } from '../body-dialog';

export const { mount: mountModerationDialogView, release: releaseModerationDialogView } = defineBodyDialog({
  id: 'image-moderation-dialog',
  titleId: 'image-moderation-title',
  markup: `
<div class="editor-exit-card">
  <button id="btn-image-moderation-close" class="editor-exit-close" type="button" data-i18n-aria="ui.close" aria-label="Close">✕</button>
  <div class="image-moderation-icon" aria-hidden="true">!</div>
  <h2 id="image-moderation-title"></h2>
  <p id="image-moderation-reason"></p>
  <div id="image-moderation-strikes" class="image-moderation-strikes"></div>
  <div class="editor-exit-btns">
    <button id="btn-image-moderation-ok" class="kb-selected" type="button"></button>
  </div>
</div>`,
});
