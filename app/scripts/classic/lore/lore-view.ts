/*
 * Builds the lore dialog as a tree that is not yet in the page, and gives back the parts that its
 * caller works with. The story is one translated text, which writeTexts splits into paragraphs and
 * the picture. It runs once during the build, and the caller runs it again when the language
 * changes; the title stays the same.
 */
import sheet from '../../../styles/classic/lore.css?inline';
import { buildElement, buildPicture } from '../../editor/build-element';
import { ENDING_PANEL_ART, GOLD_TITLE_MARKUP } from '../../inferno/ending/ending-panel';

const TITLE = 'QUORRAVEL LORE';
const TITLE_ID = 'classic-lore-title';
/** The block of the story that stands for the picture. */
const FLOPPY_MARK = '[disquette]';

export interface LoreView {
  root: HTMLElement;
  scroller: HTMLElement;
  closeButton: HTMLButtonElement;
  /** In the player's language of the moment. */
  writeTexts(): void;
}

function buildFloppy(document: Document, caption: string): HTMLElement {
  return buildElement(
    document,
    'figure',
    { class: 'classic-lore-floppy' },
    buildElement(document, 'img', {
      src: 'assets/classic/original-floppy-cutout.png',
      width: '1218',
      height: '1292',
      alt: caption,
      draggable: 'false',
    }),
    buildElement(document, 'figcaption', {}, caption),
  );
}

/** The story on the panel of the campaign's ending. Its sheet comes and goes with its root. */
export function buildLoreView(document: Document, translate: (key: string) => string): LoreView {
  const title = buildElement(document, 'h2', {
    id: TITLE_ID,
    class: 'inferno-endgame-heading',
    'aria-label': TITLE,
  });
  title.innerHTML = GOLD_TITLE_MARKUP;
  // Relies on the markup holding a `text` element, and so has to follow the line that parses it.
  title.querySelector('text')!.textContent = TITLE;

  // A div takes the focus only with a tabindex, and the dialog's opening and its Tab key both
  // focus this one.
  const scroller = buildElement(document, 'div', {
    class: 'classic-lore-scroll',
    tabindex: '0',
    role: 'region',
    'aria-labelledby': TITLE_ID,
  });
  const closeButton = buildElement(document, 'button', { class: 'classic-lore-close', type: 'button' });

  function writeTexts(): void {
    // An empty line parts the blocks, so a text of One, the mark and Two gives a paragraph, the
    // figure and a paragraph. The mark has to be the whole block: with a blank beside it, it would
    // be shown as a paragraph.
    const story = translate('classic.loreBody')
      .split('\n\n')
      .map((block) =>
        block === FLOPPY_MARK
          ? buildFloppy(document, translate('classic.loreFloppy'))
          : buildElement(document, 'p', { class: 'inferno-endgame-message' }, block),
      );
    // Only the children are replaced. The scroller itself stays, and with it the focus and the
    // listeners that others have put on it.
    scroller.replaceChildren(...story);
    closeButton.textContent = translate('classic.loreClose');
  }

  writeTexts();
  const root = buildElement(
    document,
    'div',
    {
      id: 'classic-lore-overlay',
      class: 'active',
      role: 'dialog',
      'aria-modal': 'true',
      'aria-labelledby': TITLE_ID,
    },
    buildElement(document, 'style', {}, sheet),
    buildElement(
      document,
      'div',
      { class: 'inferno-endgame-panel' },
      buildPicture(document, ENDING_PANEL_ART, { class: 'inferno-endgame-art' }),
      buildElement(document, 'div', { class: 'inferno-endgame-content' }, title, scroller),
    ),
    closeButton,
  );
  return { root, scroller, closeButton, writeTexts };
}
