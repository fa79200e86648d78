/*
 * Turns the list of menu items into the markup of the whole start screen. Each item becomes a row
 * of classes and attributes, with its icon, label, badge and tooltips inside. The string is put
 * together once, when the module loads, and describes only the state at the start: later changes
 * have to be made on the mounted elements.
 */
import { en } from '../i18n/en';
import { type ItemTooltip, MAIN_MENU_ITEMS, type MainMenuItem, menuIconUrl } from './main-menu-items';

/** An element that shows a text of the game. It is translated once the menu stands. */
const text = (key: string, tag: string, attributes = ''): string =>
  `<${tag} ${attributes} data-i18n="${key}">${en[key as keyof typeof en]}</${tag}>`;

/**
 * All tooltips of an item are written into the markup at once; the class names tell two of them
 * apart from the plain sign-in ones.
 */
const TOOLTIPS: Readonly<Record<ItemTooltip, readonly [className: string, key: string]>> = {
  'sign-in': ['', 'start.versusSignIn'],
  'editor-sign-in': ['', 'start.editorSignIn'],
  offline: ['sim-offline-tooltip', 'network.featureUnavailable'],
  locked: ['sim-mode-disabled-tooltip', 'start.classicLocked'],
};

/** What stands before an item. */
const DIVIDERS: Readonly<Partial<Record<MainMenuItem['action'], string>>> = {
  comenzar: '<div class="sim-play-divider" aria-hidden="true"></div>',
  classic: '<div class="sim-play-divider sim-classic-divider" aria-hidden="true"></div>',
};

function tooltipMarkup(tooltip: ItemTooltip): string {
  const [className, key] = TOOLTIPS[tooltip];
  return text(key, 'span', `class="sim-auth-tooltip ${className}"`);
}

/**
 * Collects classes and attributes step by step, since several conditions can hold for one item.
 * 'coop' ends up with 'sim-item menu-layer-hidden', row 1, column 0 and two tooltips. The
 * data-action written here is the key by which the activated item finds its action.
 */
function itemMarkup({
  action,
  id,
  icon,
  label,
  layer,
  place,
  badge,
  tooltips = [],
  isDynamic,
}: MainMenuItem) {
  const classes = ['sim-item'];
  const attributes = [`data-action="${action}"`];
  if (id) attributes.push(`id="${id}"`);
  if (action === 'play') {
    // Only PLAY begins selected and within reach of the Tab key; the other items carry tabindex
    // -1.
    classes.push('selected');
    attributes.push('tabindex="0" aria-haspopup="true" aria-expanded="false"');
  } else attributes.push('tabindex="-1"');
  if (layer) {
    classes.push('menu-layer-hidden');
    // The layer begins closed. 'inert' keeps its items from focus and clicks, which the class and
    // aria-hidden alone don't promise.
    attributes.push(`data-menu-layer="${layer}" aria-hidden="true" inert`);
  }
  // Tests whether there is a pair at all, so the place [0, 0] is written out too.
  if (place) attributes.push(`data-menu-row="${place[0]}" data-menu-column="${place[1]}"`);
  if (action === 'classic') {
    // CLASSIC starts out locked; whatever unlocks it must undo both the class and aria-disabled.
    classes.push('mode-disabled');
    attributes.push('aria-disabled="true"');
  }
  if (isDynamic) {
    classes.push('menu-dynamic-item', 'menu-collapsed');
    // An inline style hides the item here, so showing it means changing that style as well as the
    // classes.
    attributes.push('style="display: none"');
  }
  return `${DIVIDERS[action] ?? ''}
<div class="${classes.join(' ')}" role="menuitem" ${attributes.join(' ')}>
  <img class="sim-icon" src="${menuIconUrl(icon)}" alt="" draggable="false">
  ${text(label, 'span', 'class="sim-label"')}
  ${action === 'classic' ? '<span class="sim-mode-lock" aria-hidden="true"></span>' : ''}
  ${badge ? `<span id="${badge}" class="moderation-badge" aria-hidden="true"></span>` : ''}
  ${tooltips.map(tooltipMarkup).join('')}
</div>`;
}

export const MAIN_MENU_MARKUP = `
<canvas id="start-cubes-canvas" aria-hidden="true"></canvas>
<div id="user-chip">
  <span id="user-chip-initials"></span>
  <img id="user-chip-avatar" alt="" style="display: none">
  <span id="user-chip-name"></span>
</div>
<button id="client-error-log-trigger" type="button" hidden></button>
<div id="client-error-log-dialog" role="dialog" aria-modal="true" aria-labelledby="client-error-log-title" hidden>
  <div class="client-error-log-card">
    <header>
      <h2 id="client-error-log-title"></h2>
      <button id="client-error-log-close" type="button">
        <svg viewBox="0 0 24 24" aria-hidden="true"><path d="M5 5l14 14M19 5L5 19"/></svg>
      </button>
    </header>
    <div id="client-error-log-list"></div>
  </div>
</div>
<div id="start-center">
  <div class="start-logo-motion">
    <img id="start-logo" src="assets/logo.png" alt="Quorravel" draggable="false">
  </div>
  <div id="start-menu" class="start-icon-menu" role="menu">${MAIN_MENU_ITEMS.map(itemMarkup).join('')}</div>
</div>
${text('start.editorLogin', 'div', 'id="start-footer" class="hidden" role="button" tabindex="0"')}
<div id="main-data-refresh" class="main-data-refresh" aria-hidden="true" data-i18n-title="boot.refreshing" title="${en['boot.refreshing']}"></div>
`;
