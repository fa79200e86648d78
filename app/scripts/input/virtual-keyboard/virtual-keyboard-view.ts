/*
 * Builds the on-screen keyboard's dialog in the page and redraws its keys and its text preview on
 * request. It holds no typing state: the caller passes in rows, selection and caret, and learns of
 * a click through onPress with the key's row and column. Each document has at most one registered
 * view, which mounting reuses while it is still in the page and releasing removes.
 */
import type { VirtualKey, VirtualKeyAction } from './virtual-keyboard-keys';

export interface VirtualKeyboardView {
  overlay: HTMLElement;
  setTexts(texts: { title: string; context: string; help: string }): void;
  drawKeys(rows: readonly (readonly VirtualKey[])[], selectedRow: number, selectedCol: number): void;
  /** The selection reaches from the anchor to the caret. Gives the caret back, for whoever keeps it in sight. */
  drawPreview(text: string, anchor: number, cursor: number): HTMLElement;
}

const LOOKS: Readonly<Record<VirtualKeyAction, string>> = {
  character: '',
  page: 'wide',
  shift: 'wide',
  backspace: 'wide',
  space: 'space',
  cancel: 'action',
  accept: 'action',
};

/**
 * Weak, so that an entry here doesn't keep a discarded document alive.
 */
const mounted = new WeakMap<Document, VirtualKeyboardView>();

function buildView(document: Document, onPress: (row: number, col: number) => void): VirtualKeyboardView {
  function part(name: string, tag = 'div'): HTMLElement {
    const element = document.createElement(tag);
    element.id = `virtual-keyboard-${name}`;
    return element;
  }

  const overlay = part('overlay');
  overlay.setAttribute('role', 'dialog');
  overlay.setAttribute('aria-modal', 'true');
  // Has to match the id that part('title') gives to the heading below.
  overlay.setAttribute('aria-labelledby', 'virtual-keyboard-title');
  const card = part('card');
  const title = part('title', 'h2');
  const context = part('context', 'p');
  const preview = part('preview');
  preview.setAttribute('aria-live', 'polite');
  const keys = part('rows');
  const help = part('help', 'p');
  card.append(title, context, preview, keys, help);
  overlay.append(card);

  // The edited field keeps the focus.
  overlay.addEventListener('mousedown', (event) => event.preventDefault());
  // One listener on the container serves all keys, because drawKeys() replaces the buttons each
  // time. A click in the gap between keys finds no button and is ignored.
  keys.addEventListener('click', ({ target }) => {
    const key = (target as Element).closest<HTMLElement>('.virtual-keyboard-key');
    if (key) onPress(Number(key.dataset.vkRow), Number(key.dataset.vkCol));
  });

  return {
    overlay,
    setTexts(texts) {
      title.textContent = texts.title;
      context.textContent = texts.context;
      help.textContent = texts.help;
    },
    drawKeys(rows, selectedRow, selectedCol) {
      const lines = rows.map((row, rowIndex) => {
        const line = document.createElement('div');
        line.className = 'virtual-keyboard-row';
        const buttons = row.map(({ action, label, name }, colIndex) => {
          const button = document.createElement('button');
          const isSelected = rowIndex === selectedRow && colIndex === selectedCol;
          // A button's default type is submit, which would send a form around it.
          button.type = 'button';
          // Keeps the keys out of the tab order; the selection is shown by a class and not by the
          // focus.
          button.tabIndex = -1;
          button.className = `virtual-keyboard-key ${LOOKS[action]}`.trim();
          button.classList.toggle('selected', isSelected);
          button.textContent = label;
          if (name) button.setAttribute('aria-label', name);
          // Read back by the click listener, so these must be the indexes in the rows as last
          // drawn.
          button.dataset.vkRow = String(rowIndex);
          button.dataset.vkCol = String(colIndex);
          return button;
        });
        line.append(...buttons);
        return line;
      });
      keys.replaceChildren(...lines);
    },
    drawPreview(text, anchor, cursor) {
      const selection = document.createElement('mark');
      selection.textContent = text.slice(anchor, cursor);
      const caret = document.createElement('span');
      caret.className = 'virtual-keyboard-caret';
      // With the text HELLO, anchor 1 and cursor 3 this gives H, the marked EL, the caret and LO.
      // The anchor mustn't lie after the cursor, or the letters between them would appear twice.
      // Strings are inserted as text nodes, so typed markup stays plain text.
      preview.replaceChildren(text.slice(0, anchor), selection, caret, text.slice(cursor));
      return caret;
    },
  };
}

/** Puts the keyboard into the page, invisible until its overlay has the class "active". */
export function mountVirtualKeyboardView(
  document: Document,
  onPress: (row: number, col: number) => void,
): VirtualKeyboardView {
  const present = mounted.get(document);
  // A view that is still in the page is returned with the onPress it was built with; the new
  // callback is dropped. One whose overlay was taken out of the page is replaced by a fresh view.
  if (present?.overlay.isConnected) return present;
  const view = buildView(document, onPress);
  document.body.append(view.overlay);
  mounted.set(document, view);
  return view;
}

/**
 * Does nothing when no view is mounted. Forgetting the entry makes the next mount build a new
 * view, which then takes its own onPress.
 */
export function releaseVirtualKeyboardView(document: Document): void {
  mounted.get(document)?.overlay.remove();
  mounted.delete(document);
}
