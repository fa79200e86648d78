/*
 * Puts the map's section into the start screen and takes it out again after a delay. Mounting
 * cancels a pending removal and reuses the section if it is still there, so a quick return keeps
 * the same element. The `fresh` flag tells the caller whether the markup is new and still needs
 * translating. Pending removals are kept per document, at most one at a time.
 */
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { MAP_CLASS, MAP_ID, mapScreen } from './map-hooks';
import type { MountedCampaignMapView } from './types';

/**
 * Leaves the closing fade time to finish before the element disappears.
 */
const RELEASE_MS = 500;

/** Cuts the title into stone: its lower rim catches the light, its inside lies in shade. */
const TITLE_FILTERS = `
<svg class="stone-title-filters" width="0" height="0" aria-hidden="true" focusable="false">
  <filter id="campaign-title-inset" x="-5%" y="-15%" width="110%" height="140%" color-interpolation-filters="sRGB">
    <feOffset in="SourceAlpha" dy="2" result="lower"/>
    <feComposite in="lower" in2="SourceAlpha" operator="out" result="rim"/>
    <feFlood flood-color="#fff" flood-opacity="0.5"/>
    <feComposite in2="rim" operator="in" result="lit-rim"/>
    <feComponentTransfer in="SourceGraphic" result="fill"><feFuncA type="linear" slope="0.52"/></feComponentTransfer>
    <feGaussianBlur in="SourceAlpha" stdDeviation="2.5" result="soft"/>
    <feOffset in="soft" dy="4" result="light"/>
    <feComposite in="SourceAlpha" in2="light" operator="out" result="shade"/>
    <feFlood flood-color="#05020d" flood-opacity="0.5"/>
    <feComposite in2="shade" operator="in" result="inner-shadow"/>
    <feMerge>
      <feMergeNode in="lit-rim"/><feMergeNode in="fill"/><feMergeNode in="inner-shadow"/>
    </feMerge>
  </filter>
</svg>`;

/**
 * The English texts are defaults; elements with data-i18n carry the key for their translation.
 */
const MARKUP = `
<div class="campaign-map-scenery" aria-hidden="true"></div>
<header class="campaign-worlds-head">${TITLE_FILTERS}
  <h1 id="${MAP_ID.title}" class="campaign-worlds-title" data-i18n="campaignWorlds.modeCampaign">CAMPAIGN</h1>
</header>
<div id="${MAP_ID.legendarySummary}" class="${MAP_ID.legendarySummary}" aria-live="polite" hidden></div>
<div id="${MAP_ID.map}" class="${MAP_ID.map}"></div>
<div class="campaign-map-art-loading" aria-hidden="true"><span></span><span></span><span></span></div>
<p class="${MAP_CLASS.hint}" data-i18n="campaignWorlds.continueHint">Press any key to continue</p>`;

/** The screens that are about to leave their page. */
const releases = new WeakMap<Document, number>();

/**
 * Null for a document without a window, which the callers allow for.
 */
const windowOf = (document: Document) => document.defaultView as RuntimeWindow | null;

function keepView(document: Document): void {
  const release = releases.get(document);
  if (release !== undefined) windowOf(document)?.clearTimeout(release);
  releases.delete(document);
}

function buildSection(document: Document): HTMLElement {
  const section = document.createElement('section');
  section.id = MAP_ID.screen;
  section.className = MAP_ID.screen;
  // Lets scripts focus the section without adding it to the Tab order.
  section.tabIndex = -1;
  section.setAttribute('aria-label', 'Campaign map');
  section.dataset.i18nAria = 'campaignWorlds.title';
  section.innerHTML = MARKUP;
  return section;
}

/** The map's screen within the start screen. It is built anew unless it is still there from the last visit. */
export function mountCampaignMapView(document: Document): MountedCampaignMapView {
  // Must come before the lookup's result is used, or the old timer would remove the screen that is
  // being reused.
  keepView(document);
  const mounted = mapScreen(document);
  if (mounted) return { section: mounted, fresh: false };
  const section = buildSection(document);
  const startScreen = document.getElementById(MAP_ID.startScreen);
  const refresh = document.getElementById('main-data-refresh');
  // The section goes right after the refresh element, but only where that is a direct child of the
  // start screen; otherwise it goes last.
  if (refresh && refresh.parentElement === startScreen) refresh.after(section);
  else startScreen?.append(section);
  return { section, fresh: true };
}

/** Takes the screen away once it has faded, unless it is mounted again before. */
export function releaseCampaignMapView(document: Document): void {
  // Releasing twice restarts the delay instead of leaving two timers behind.
  keepView(document);
  const remove = () => {
    releases.delete(document);
    // Looks the screen up when the delay ends, and does nothing if it has gone already.
    mapScreen(document)?.remove();
  };
  const window = windowOf(document);
  // Without a window there is no timer to wait on, so the screen goes at once.
  if (window) releases.set(document, window.setTimeout(remove, RELEASE_MS));
  else remove();
}
