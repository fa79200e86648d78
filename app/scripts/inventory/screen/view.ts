/*
 * Holds the markup of the inventory screen, puts it into the start menu and wires its buttons.
 * `build` makes the section and `createFadingSection` manages it, with mounting and releasing both
 * going through the one `view` of this module. The texts are left empty and carry translation
 * keys, so a new section shows no words until it has been translated. `bindInventoryView` connects
 * the back button, the hint and the tabs to the callbacks that the screen session hands over.
 */
import { createFadingSection } from '../../runtime/fading-section';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { INVENTORY_MODES, type InventoryMode } from './types';

/** As long as the screen takes to fade out. */
export const INVENTORY_FADE_MS = 560;

type Page = Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'>;

const TAB_KEYS: Readonly<Record<InventoryMode, string>> = {
  blocks: 'inventory.blocks',
  cards: 'inventory.cards',
  'versus-cards': 'inventory.cardsVs',
};

/**
 * The first mode starts out selected: `blocks` gets `aria-selected` true and `tabindex` 0, the
 * other two get false and −1. That leaves the tab bar a single stop for the Tab key.
 */
const tabMarkup = (mode: InventoryMode, index: number): string =>
  `<button type="button" class="inventory-tab" role="tab" data-inventory-mode="${mode}"
    data-i18n="${TAB_KEYS[mode]}" aria-controls="inventory-content" aria-selected="${index === 0}"
    tabindex="${index === 0 ? 0 : -1}"></button>`;

/** The letters' relief: light from the upper left falls into them, as if they were cut into stone. */
const INSET_STONE = `
<svg class="inventory-stone" width="0" height="0" aria-hidden="true" focusable="false">
  <filter id="inventory-inset-stone" x="-5%" y="-20%" width="110%" height="150%" color-interpolation-filters="sRGB">
    <feOffset in="SourceAlpha" dx="1.4" dy="2" result="moved"/>
    <feGaussianBlur in="moved" stdDeviation="1.2" result="soft"/>
    <feComposite in="SourceAlpha" in2="soft" operator="out" result="shade"/>
    <feFlood flood-color="#4a1fb0" flood-opacity=".7"/>
    <feComposite in2="shade" operator="in" result="shade"/>
    <feOffset in="SourceAlpha" dx="0" dy="3" result="below"/>
    <feFlood flood-color="#2b1266"/>
    <feComposite in2="below" operator="in" result="edge"/>
    <feMerge><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/><feMergeNode in="shade"/></feMerge>
  </filter>
</svg>`;

const MARKUP = `
${INSET_STONE}
<header class="inventory-head">
  <h1 class="inventory-title" data-i18n="inventory.title"></h1>
  <div class="inventory-tabs" role="tablist" data-i18n-aria="inventory.title">${INVENTORY_MODES.map(tabMarkup).join('')}</div>
  <button type="button" id="btn-inventario-volver" data-i18n="nav.back" hidden></button>
</header>
<div id="inventory-content" class="inventory-content" role="tabpanel"></div>
<p class="inventory-back-hint" data-i18n-html="nav.esc"></p>`;

function build(document: Document): HTMLElement {
  const section = document.createElement('section');
  section.id = 'inventory-screen';
  section.className = 'inventory-screen';
  section.setAttribute('data-i18n-aria', 'inventory.title');
  section.innerHTML = MARKUP;
  const menu = document.getElementById('start-screen');
  const next = document.getElementById('editor-worlds-screen');
  // `insertBefore` throws when its reference isn't a child of the menu, hence the check of the
  // parent; with null it appends at the end. Without a start menu the section is still returned,
  // but attached to nothing.
  menu?.insertBefore(section, next?.parentElement === menu ? next : null);
  return section;
}

const view = createFadingSection(build, INVENTORY_FADE_MS);

/** Puts the screen's section into the main menu; `fresh` when it has to be connected and translated. */
export const mountInventoryView = (page: Page) => view.mount(page.document, page);

export const releaseInventoryView = (page: Page): void => view.release(page.document, page);

/**
 * The screen session implements these and looks up the open screen at the time of the click, so
 * the listeners may outlive it.
 */
export interface InventoryViewControls {
  close(): void;
  /** The arrow keys leave the tab bar. */
  exitModeNavigation(): void;
  setMode(mode: string): void;
}

export type BindInventoryView = (section: HTMLElement, controls: InventoryViewControls) => void;

/** The section takes its listeners with it. */
export const bindInventoryView: BindInventoryView = (section, { close, exitModeNavigation, setMode }) => {
  const back = section.querySelector<HTMLElement>('#btn-inventario-volver');
  back?.addEventListener('click', () => {
    // The tab bar is left first, because after closing there may be no navigation to reset.
    exitModeNavigation();
    close();
  });
  section.querySelector('.inventory-back-hint')?.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    // Goes through the back button so that both ways out run the same steps in the same order.
    // `click()` works on it even while it is `hidden`.
    back?.click();
  });
  for (const tab of section.querySelectorAll<HTMLElement>('[data-inventory-mode]')) {
    // The mode is read from the tab's `data-inventory-mode` at the click and passed on as a plain
    // string, unchecked here.
    tab.addEventListener('click', () => setMode(tab.dataset.inventoryMode ?? ''));
  }
};
