// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { activeDialog } from './dialogs';

test.each([
  'editor-publish-world-dialog',
  'editor-delete-level-dialog',
  'editor-notice-dialog',
  'image-moderation-dialog',
])('the controller drives %s, not the world dialog under it', (id) => {
  // The world dialog stands first in the markup, so a lookup in page order would find it; only the
  // order of `DIALOGS` puts the question on top.
  document.body.innerHTML = `<div id="create-world-modal" class="active"></div><div id="${id}" class="open"></div>`;
  expect(activeDialog(document)?.root.id).toBe(id);
});
