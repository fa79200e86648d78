/*
 * Builds the dialog's elements once, wires their events to the callbacks it is given, and redraws
 * the list of sounds on demand. It holds no entries and does no filtering: a tab, a search or a
 * click on a row goes out through a callback, and the owner answers with `showEntries` or
 * `showStatus`. The owner also has to put `dialog` into the page and take it out again. Texts are
 * read while building, so another language needs a new view.
 */
import '../../../styles/admin/audio-browser.css';
import { onBackdropClick } from '../../runtime/backdrop-click';
import type { AudioBrowserTexts } from './audio-browser-texts';
import type { AudioEntry, AudioKind } from './audio-catalogue';
import { createVisualizer, type Visualizer } from './visualizer';

export type AudioCategory = 'all' | AudioKind;

export interface AudioBrowserViewDeps {
  document: Document;
  texts: AudioBrowserTexts;
  category: AudioCategory;
  /** 0 to 100. */
  volume: number;
  onClose(): void;
  onCategory(category: AudioCategory): void;
  onSearch(text: string): void;
  onVolume(volume: number): void;
  onRow(id: string): void;
}

export interface AudioBrowserView {
  dialog: HTMLElement;
  visualizer: Visualizer;
  /** Keeps the focus and the place in the list. */
  showEntries(entries: readonly AudioEntry[], total: number, selected: string): void;
  /**
   * An empty text hides the line.
   */
  showStatus(text: string): void;
  focusSearch(): void;
}

/**
 * Pairs each category with the key of its caption, since the two differ: the kind 'effect' is
 * captioned by the text `effects`.
 */
const CATEGORIES = [
  ['all', 'all'],
  ['music', 'music'],
  ['effect', 'effects'],
  ['file', 'files'],
] as const satisfies readonly (readonly [AudioCategory, keyof AudioBrowserTexts])[];

/**
 * Bare structure without words; the texts are set afterwards through `textContent` and attributes,
 * so they are never parsed as HTML.
 */
const MARKUP = `
<div class="audio-debug-panel">
  <h2></h2>
  <button type="button" class="audio-debug-close"></button>
  <div class="audio-debug-tabs" role="group"></div>
  <div class="audio-debug-toolbar"><input type="search"><span class="audio-debug-count"></span></div>
  <div class="audio-debug-list"></div>
  <p class="audio-debug-status" role="status" hidden></p>
  <footer>
    <label class="audio-debug-volume"><span></span><input type="range" min="0" max="100"></label>
    <button type="button" class="audio-debug-footer-close"></button>
  </footer>
</div>`;

/** The dialog, built in the language of now. */
export function createAudioBrowserView(deps: AudioBrowserViewDeps): AudioBrowserView {
  const { document, texts } = deps;

  function create<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, className: string, text = '') {
    const element = document.createElement(tag);
    element.className = className;
    element.textContent = text;
    return element;
  }

  const dialog = create('div', 'audio-debug-overlay');
  dialog.id = 'audio-debug-dialog';
  dialog.setAttribute('role', 'dialog');
  dialog.setAttribute('aria-modal', 'true');
  dialog.setAttribute('aria-label', texts.title);
  dialog.innerHTML = MARKUP;
  // The `!` holds only while each selector used below matches something in MARKUP; rename a class
  // in both places.
  const find = <Found extends HTMLElement>(selector: string): Found => dialog.querySelector<Found>(selector)!;
  const list = find('.audio-debug-list');
  const status = find('.audio-debug-status');
  const search = find<HTMLInputElement>('input[type="search"]');
  const slider = find<HTMLInputElement>('input[type="range"]');
  const closeButton = find('.audio-debug-close');
  const footerClose = find('.audio-debug-footer-close');
  const visualizer = createVisualizer(document);

  const tabs = CATEGORIES.map(([category, text]) => {
    const tab = create('button', 'audio-debug-tab', texts[text]);
    tab.type = 'button';
    tab.setAttribute('aria-pressed', String(category === deps.category));
    tab.addEventListener('click', () => {
      for (const other of tabs) other.setAttribute('aria-pressed', String(other === tab));
      // Has to come before the callback, because the redraw it sets off keeps whatever scroll
      // position it finds.
      list.scrollTop = 0;
      deps.onCategory(category);
    });
    return tab;
  });

  function createRow({ id, name, source }: AudioEntry, isSelected: boolean): HTMLElement {
    const row = create('button', 'audio-debug-row');
    row.type = 'button';
    row.dataset.audioId = id;
    row.setAttribute('aria-pressed', String(isSelected));
    // Replaces the row's visible text for screen readers, so it has to carry the name along with
    // what a press will do.
    row.setAttribute('aria-label', `${isSelected ? texts.stop : texts.play}: ${name}`);
    const action = isSelected
      ? create('span', 'audio-debug-action is-playing')
      : create('span', 'audio-debug-action', '▶');
    row.append(create('b', '', name), create('small', '', source), action);
    return row;
  }

  // Undefined while the focus is outside the list. Every row has an id, so `showEntries` then
  // matches none and leaves the focus where it is, for example in the search field while the
  // player types.
  const focusedRow = (): string | undefined =>
    list.contains(document.activeElement)
      ? (document.activeElement as HTMLElement).dataset.audioId
      : undefined;

  find('h2').textContent = texts.title;
  closeButton.setAttribute('aria-label', texts.close);
  footerClose.textContent = texts.close;
  find('.audio-debug-tabs').append(...tabs);
  search.placeholder = texts.search;
  search.setAttribute('aria-label', texts.search);
  find('.audio-debug-volume > span').textContent = texts.volume;
  // Setting the value fires no input event, so `onVolume` isn't called while the dialog is being
  // built.
  slider.valueAsNumber = deps.volume;
  footerClose.before(visualizer.element);

  for (const button of [closeButton, footerClose]) button.addEventListener('click', deps.onClose);
  onBackdropClick(dialog, deps.onClose);
  search.addEventListener('input', () => {
    list.scrollTop = 0;
    deps.onSearch(search.value);
  });
  slider.addEventListener('input', () => deps.onVolume(slider.valueAsNumber));
  // One listener on the list serves rows that are replaced with every drawing. The click may land
  // on the name, the source or the play mark inside the button, hence the climb to the row.
  list.addEventListener('click', ({ target }) => {
    const id = (target as Element).closest<HTMLElement>('.audio-debug-row')?.dataset.audioId;
    if (id) deps.onRow(id);
  });

  return {
    dialog,
    visualizer,
    showEntries(entries, total, selected) {
      // Both are read before the rows are replaced: removing the focused row would lose the focus,
      // and the new content could shift the scroll position.
      const focused = focusedRow();
      const { scrollTop } = list;
      find('.audio-debug-count').textContent = `${entries.length} / ${total}`;
      const rows = entries.map((entry) => createRow(entry, entry.id === selected));
      list.replaceChildren(...(rows.length > 0 ? rows : [create('p', 'audio-debug-empty', texts.empty)]));
      list.scrollTop = scrollTop;
      // The new row with the same id takes the focus over; if the filter has dropped it, no row
      // does.
      rows.find((row) => row.dataset.audioId === focused)?.focus({ preventScroll: true });
    },
    showStatus(text) {
      status.textContent = text;
      status.hidden = text === '';
    },
    focusSearch: () => search.focus({ preventScroll: true }),
  };
}
