/*
 * Builds the whole worlds screen as one static HTML string: a header with tabs and action buttons,
 * then one panel of cards for each tab. Tabs and panels derive their ids from the same category
 * key, and the ARIA links between them rest on that, so a key has to be given alike to both
 * helpers. Labels are left empty with data-i18n keys, so they stay blank until the inserted markup
 * is translated. The string is put together once, when the module loads.
 */
import { editorIcon } from '../panel/icons';
import type { WorldCategory } from './worlds-list';

/**
 * The designing tab starts out selected and is the one tab in the Tab key order (tabindex 0); the
 * others get -1. The campaign tab starts hidden.
 */
function tab(key: WorldCategory, textKey: string): string {
  const first = key === 'designing';
  return `<button type="button" id="worlds-${key}-tab" class="editor-worlds-tab" role="tab"
    data-worlds-category="${key}" aria-controls="worlds-${key}-section" aria-selected="${first}"
    tabindex="${first ? 0 : -1}" data-i18n="${textKey}" ${key === 'campaign' ? 'hidden' : ''}></button>`;
}

/**
 * Content given as above stands inside the panel but before the grid, so emptying the grid leaves
 * it in place.
 */
const panel = (key: WorldCategory, above = ''): string =>
  `<div id="worlds-${key}-section" role="tabpanel" aria-labelledby="worlds-${key}-tab"
    ${key === 'designing' ? '' : 'hidden'}>${above}<div id="worlds-${key}-grid" class="worlds-grid"></div></div>`;

/**
 * Both the campaigns' block and the heading over the worlds start hidden, so a designer without
 * campaigns sees neither name over an empty space.
 */
const CAMPAIGNS = `
<div id="worlds-collections-section" hidden>
  <h2 class="worlds-heading" data-i18n="campaigns.heading"></h2>
  <div id="worlds-collections-grid" class="worlds-grid"></div>
</div>
<h2 class="worlds-heading" data-worlds-heading data-i18n="campaigns.worldsHeading" hidden></h2>`;

/** Shades the upper edge of each letter, as if it were cut into stone. */
const INSET_FILTER = `
<svg class="editor-worlds-filter" aria-hidden="true"><filter id="editor-worlds-inset">
  <feOffset in="SourceAlpha" dx="1" dy="2"/><feGaussianBlur stdDeviation="0.8" result="below"/>
  <feFlood flood-color="#6b3a08" flood-opacity="0.75"/><feComposite in2="below" operator="out"/>
  <feComposite in2="SourceGraphic" operator="atop"/>
</filter></svg>`;

export const WORLDS_SCREEN_MARKUP = `${INSET_FILTER}
<header class="editor-worlds-head">
  <button type="button" id="btn-worlds-volver" data-i18n-title="nav.back" data-i18n-aria="nav.back" hidden>${editorIcon('back')}</button>
  <h1 id="editor-worlds-banner" data-i18n="start.levelEditor"></h1>
  <div class="editor-worlds-tabs" role="tablist" data-i18n-aria="editor.myWorlds">
    ${tab('designing', 'worlds.designing')}${tab('approved', 'worlds.approved')}
    ${tab('pending', 'worlds.pendingApproval')}${tab('campaign', 'worlds.campaign')}
  </div>
  <div class="editor-worlds-actions">
    <button type="button" id="btn-create-campaign" class="ed-btn" data-i18n="campaigns.new" disabled></button>
    <label class="worlds-search" hidden>
      <svg class="ed-icon" viewBox="0 0 24 24" aria-hidden="true"><path d="M3 10a7 7 0 1 0 14 0 7 7 0 1 0-14 0M15 15l6 6"/></svg>
      <input type="text" id="worlds-search-input" class="ed-input" autocomplete="off" spellcheck="false"
        data-gamepad-keyboard="confirm" data-i18n-ph="community.searchPlaceholder" data-i18n-aria="community.searchWorlds">
      <button type="button" class="worlds-search-clear" tabindex="-1">×</button>
    </label>
    <button type="button" id="btn-create-world" class="ed-btn primary" data-i18n="worlds.new"></button>
  </div>
</header>
<div class="editor-worlds-body ed-scroll">
  ${panel('designing')}${panel('approved', CAMPAIGNS)}${panel('pending')}${panel('campaign')}
  <p class="worlds-search-empty" role="status" data-i18n="community.searchEmpty" hidden></p>
</div>
<div class="rankings-esc-hint" data-i18n-html="nav.esc"></div>`;
