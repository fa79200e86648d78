/*
 * Builds a detached bar from a label and a restart button, which the caller places and later
 * removes.
 */
import type { ClassicStart } from '../../rules/classic/campaign-file';
import type { ClassicEditorCopy } from '../editor/editor-copy';

/** Tells the administrator that this is a test play, and of which level. */
export function createTestBar(
  document: Document,
  texts: ClassicEditorCopy,
  { world, level }: ClassicStart,
  onRestart: (event: Event) => void,
): HTMLElement {
  const label = document.createElement('span');
  // Appended strings become text nodes and are not parsed as markup. World 2, level 3 reads as the
  // test text, a dot, then the two words with 2 and 3.
  label.append(
    Object.assign(document.createElement('strong'), { textContent: texts.test }),
    ` · ${texts.world} ${world} / ${texts.level} ${level}`,
  );
  const restart = Object.assign(document.createElement('button'), {
    type: 'button',
    textContent: texts.restart,
  });
  restart.addEventListener('click', onRestart);
  const bar = Object.assign(document.createElement('div'), { className: 'classic-test-bar' });
  bar.append(label, restart);
  return bar;
}
