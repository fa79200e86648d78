/*
 * Fills the mounted dialog with the terms in one language. It replaces content instead of adding
 * to it, so it can run again whenever the language changes.
 */
import type { EditorTerms, EditorTermsCopy } from '../../legal/editor-terms';
import { buildElement } from '../build-element';

export function renderEditorTerms(dialog: HTMLElement, terms: EditorTerms, copy: EditorTermsCopy): void {
  const document = dialog.ownerDocument;
  // An id that the dialog lacks is skipped. Strings become text nodes, so markup inside the terms
  // would show as plain text.
  const fill = (id: string, ...content: (Node | string)[]) =>
    dialog.querySelector(`#${id}`)?.replaceChildren(...content);
  const each = (tag: 'p' | 'li', texts: readonly string[]) =>
    texts.map((text) => buildElement(document, tag, {}, text));

  // Flattens each section into heading, paragraphs and, only if there are bullets, one list, in
  // reading order.
  const sections = copy.sections.flatMap(({ title, paragraphs, bullets }) => [
    buildElement(document, 'h3', {}, title),
    ...each('p', paragraphs),
    ...(bullets?.length ? [buildElement(document, 'ul', {}, ...each('li', bullets))] : []),
  ]);

  fill('editor-terms-title', copy.title);
  fill('editor-terms-subtitle', copy.subtitle);
  fill('editor-terms-version', `${copy.updatedLabel}: ${terms.updatedAt} · v${terms.version}`);
  fill('editor-terms-scroll', ...each('p', copy.intro), ...sections);
  fill('editor-terms-confirmation', copy.confirmation);
  fill('editor-terms-scroll-hint', copy.scrollHint);
  fill('btn-editor-terms-decline', copy.decline);
  fill('btn-editor-terms-accept', copy.accept);
  dialog.querySelector('#btn-editor-terms-close')?.setAttribute('aria-label', copy.decline);
}
