// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createMenuSelection } from './menu-selection';

// The editor is hidden at first, so rebuild('editor') falls back to index 0, play, and remembers
// the wish. The plain rebuild keeps it, and the editor is selected once it shows. A step to
// settings forgets the wish, so the last rebuild stays there.
test.each([
  ['gets the selection', 0, 'editor'],
  ['leaves it to a player who has moved on', 1, 'settings'],
])('an item that shows only after the menu %s', (_name, steps, selected) => {
  document.body.innerHTML = `<div id="start-menu">${['play', 'settings', 'editor']
    .map((action) => `<div class="sim-item" data-action="${action}"></div>`)
    .join('')}</div>`;
  const editor = document.querySelector<HTMLElement>('[data-action="editor"]')!;
  const selection = createMenuSelection({
    document,
    computedStyle: (element) => getComputedStyle(element),
    playMoveSound() {},
  });
  editor.style.display = 'none';
  selection.rebuild('editor');
  selection.rebuild();
  expect(selection.selected?.dataset.action).toBe('play');
  if (steps) selection.step(steps);
  editor.style.display = '';
  selection.rebuild();
  expect(selection.selected?.dataset.action).toBe(selected);
});
