/*
 * Builds the file dialog's elements and writes new contents into them. Mounting puts one dialog
 * into a document and remembers it, so that later calls get the same one until it is released or
 * taken out of the page. The caller then collects the changing parts once and hands them to the
 * drawing functions. Roots and entries become buttons made one at a time, and a second map leads
 * from a tile back to its entry. Choosing, loading and focus are left to the caller.
 */
import { en } from '../../i18n/en';
import { fileBadge, fileSizeText } from './file-browser-rules';
import type { FileBrowserEntry, FilePreview, MapRule } from './file-browser-types';

const NAME = 'controller-file-browser';

/**
 * The text goes into the markup as it is, not escaped. Its key stays on the element in data-i18n,
 * beside the English wording.
 */
const text = (key: keyof typeof en, tag: string, attributes = ''): string =>
  `<${tag} ${attributes} data-i18n="${key}">${en[key]}</${tag}>`;

/**
 * For elements whose visible content doesn't name them, such as the '↑' and '×' buttons.
 */
const labelled = (key: keyof typeof en): string => `data-i18n-aria="${key}" aria-label="${en[key]}"`;

const MAP_RULES: Readonly<Record<MapRule, keyof typeof en>> = {
  square: 'fileBrowser.mapSquare',
  minSize: 'fileBrowser.mapMinSize',
  transparency: 'fileBrowser.mapTransparency',
};

/**
 * The data-rule value is what drawMapRules later reads to find the result for this row, so it has
 * to equal the rule's name in the validation.
 */
const ruleMarkup = ([rule, key]: [string, keyof typeof en]): string =>
  `<li data-rule="${rule}"><span class="${NAME}-rule-icon" aria-hidden="true">•</span>${text(key, 'span')}</li>`;

/** What closes it comes last: keys that find nothing chosen begin with the first button. */
const MARKUP = `
<div class="${NAME}-card">
  <header class="${NAME}-head">
    ${text('fileBrowser.kicker', 'p', `class="${NAME}-kicker"`)}
    <h2 id="${NAME}-title">Choose a file</h2>
  </header>
  <div class="${NAME}-body">
    <nav id="${NAME}-roots"></nav>
    <section class="${NAME}-folder">
      <div class="${NAME}-place">
        <button id="btn-${NAME}-up" class="${NAME}-up" type="button" ${labelled('fileBrowser.up')} disabled>↑</button>
        <span id="${NAME}-path"></span>
      </div>
      <div id="${NAME}-list"></div>
      <p id="${NAME}-status" role="status" aria-live="polite" hidden></p>
    </section>
    <aside class="${NAME}-preview">
      <div class="${NAME}-preview-head">
        ${text('fileBrowser.preview', 'h3')}
        <span id="${NAME}-filter" ${labelled('fileBrowser.allowed')}></span>
      </div>
      <div class="${NAME}-preview-frame">
        <img id="${NAME}-preview-image" alt="" draggable="false" hidden>
        <span id="${NAME}-preview-placeholder">—</span>
      </div>
      <p id="${NAME}-preview-name"></p>
      <p id="${NAME}-preview-meta"></p>
      <div id="${NAME}-map-requirements" hidden>
        ${text('fileBrowser.requirements', 'h4')}
        <ul>${(Object.entries(MAP_RULES) as [string, keyof typeof en][]).map(ruleMarkup).join('')}</ul>
      </div>
    </aside>
  </div>
  <footer class="${NAME}-foot">
    <p class="${NAME}-help" data-i18n-html="fileBrowser.help">${en['fileBrowser.help']}</p>
    <button id="btn-${NAME}-cancel" class="${NAME}-cancel" type="button" data-i18n="fileBrowser.cancel">${en['fileBrowser.cancel']}</button>
  </footer>
  <button id="btn-${NAME}-close" type="button" ${labelled('ui.close')}>×</button>
</div>`;

/**
 * Held weakly, so an entry here doesn't keep a discarded document alive.
 */
const browsers = new WeakMap<Document, HTMLElement>();

/**
 * Answers the document's dialog and builds it only when there is none in the page. With 'fresh'
 * true the elements are new, so listeners set on an earlier dialog's elements are not on these.
 */
export function mountControllerFileBrowserView(document: Document): { root: HTMLElement; fresh: boolean } {
  const present = browsers.get(document);
  // A remembered dialog that something else took out of the page is no longer connected; it is
  // replaced instead of being handed out unseen.
  if (present?.isConnected) return { root: present, fresh: false };
  const root = document.createElement('div');
  root.id = NAME;
  root.setAttribute('role', 'dialog');
  root.setAttribute('aria-modal', 'true');
  root.setAttribute('aria-labelledby', `${NAME}-title`);
  root.innerHTML = MARKUP;
  document.body.append(root);
  browsers.set(document, root);
  return { root, fresh: true };
}

/**
 * Does nothing harmful when no dialog was mounted. After it, the next mount builds new elements,
 * and parts collected before belong to the removed dialog.
 */
export function releaseControllerFileBrowserView(document: Document): void {
  browsers.get(document)?.remove();
  browsers.delete(document);
}

/**
 * Filled by entryTile. An entry can be collected together with its tile, so redrawing the list
 * needs no clearing here.
 */
const entries = new WeakMap<Element, FileBrowserEntry>();

/** What a tile stands for. */
export const fileBrowserEntryOf = (element: Element): FileBrowserEntry | undefined => entries.get(element);

/** The parts of the mounted dialog that change. */
export interface FileBrowserParts {
  root: HTMLElement;
  title: HTMLElement;
  filter: HTMLElement;
  roots: HTMLElement;
  up: HTMLButtonElement;
  path: HTMLElement;
  list: HTMLElement;
  status: HTMLElement;
  image: HTMLImageElement;
  placeholder: HTMLElement;
  name: HTMLElement;
  meta: HTMLElement;
  mapRules: HTMLElement;
}

export function fileBrowserParts(root: HTMLElement): FileBrowserParts {
  // The '!' only quiets the type checker: an id that doesn't match the markup gives null here and
  // fails later, at first use. Rename ids in both places.
  const part = <Part extends HTMLElement>(name: string): Part => root.querySelector<Part>(`#${name}`)!;
  return {
    root,
    title: part(`${NAME}-title`),
    filter: part(`${NAME}-filter`),
    roots: part(`${NAME}-roots`),
    up: part(`btn-${NAME}-up`),
    path: part(`${NAME}-path`),
    list: part(`${NAME}-list`),
    status: part(`${NAME}-status`),
    image: part(`${NAME}-preview-image`),
    placeholder: part(`${NAME}-preview-placeholder`),
    name: part(`${NAME}-preview-name`),
    meta: part(`${NAME}-preview-meta`),
    mapRules: part(`${NAME}-map-requirements`),
  };
}

export function rootButton(document: Document, label: string, path: string, isActive: boolean): HTMLElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = `${NAME}-root`;
  button.classList.toggle('active', isActive);
  button.textContent = label;
  button.title = path;
  // The path travels on the button itself as data-browser-path, whereas tiles keep their whole
  // entry in the map.
  button.dataset.browserPath = path;
  return button;
}

export function entryTile(document: Document, entry: FileBrowserEntry, folderText: string): HTMLElement {
  const tile = document.createElement('button');
  tile.type = 'button';
  tile.className = `${NAME}-entry ${entry.type}`;
  tile.title = entry.name;
  // The order of these keys is the order of the spans, and each key ends the span's class name. A
  // '.png' file of 2048 bytes shows 'PNG', its name and '2 KB'; a folder shows an empty badge and
  // the folder text.
  const parts = {
    icon: fileBadge(entry),
    name: entry.name,
    detail: entry.type === 'directory' ? folderText : fileSizeText(entry.size),
  };
  for (const [part, shown] of Object.entries(parts)) {
    const element = document.createElement('span');
    element.className = `${NAME}-entry-${part}`;
    // Set as text, so a file name containing '<' is shown and not read as markup.
    element.textContent = shown;
    tile.append(element);
  }
  entries.set(tile, entry);
  return tile;
}

export interface ShownPreview {
  /** Stands in the frame when there is no picture. */
  placeholder: string;
  name: string;
  meta?: string;
  picture?: string;
}

export function drawPreview(
  parts: FileBrowserParts,
  { placeholder, name, meta, picture }: ShownPreview,
): void {
  const { image } = parts;
  // An empty picture string counts as none, like a missing one.
  image.hidden = !picture;
  // Without a picture the src is removed, so the hidden image doesn't hold on to the file shown
  // before.
  if (picture) image.src = picture;
  else image.removeAttribute('src');
  parts.placeholder.hidden = Boolean(picture);
  parts.placeholder.textContent = placeholder;
  parts.name.textContent = name;
  parts.meta.textContent = meta ?? '';
}

const ruleIcon = (holds: boolean | undefined): string => {
  if (holds === undefined) return '•';
  return holds ? '✓' : '×';
};

/** Without a result, no rule is judged yet. */
export function drawMapRules({ mapRules }: FileBrowserParts, validation: FilePreview['mapValidation']): void {
  for (const row of mapRules.querySelectorAll<HTMLElement>('[data-rule]')) {
    const holds = validation?.[row.dataset.rule as MapRule];
    // The comparisons always give a boolean. Passing undefined to toggle would flip the class
    // instead of clearing it; this way a missing result removes both marks left by an earlier map.
    row.classList.toggle('pass', holds === true);
    row.classList.toggle('fail', holds === false);
    row.querySelector(`.${NAME}-rule-icon`)!.textContent = ruleIcon(holds);
  }
}
