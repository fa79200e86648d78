/**
 * Puts the markup of the pause menu into a page, at most once while it stays connected, and takes
 * it out again. The markup carries translation keys but no words or listeners, so a caller that
 * gets `fresh: true` has to add both. A new overlay starts out of reach, and
 * `setPauseOverlayVisible` switches that state; the classes on the overlay are left to the
 * callers.
 */
export interface MountedPauseView {
  overlay: HTMLElement;
  /** False when it was mounted before. */
  fresh: boolean;
}

const mounted = new WeakMap<Document, HTMLElement>();

/**
 * `action` is compared literally when an entry is chosen, while `key` only picks the text:
 * 'ajustes' goes with `pause.settings`. Both land in the markup unescaped, so pass fixed words
 * only.
 */
const entry = (action: string, key: string): string =>
  `<button type="button" class="start-menu-item" data-pause-action="${action}" data-i18n="pause.${key}"></button>`;
const arrow = (side: string, key: string): string =>
  `<button type="button" id="pause-active-${side}" data-i18n-aria="pause.${key}"></button>`;
const intel = (kind: string, key: string): string => `
  <section id="pause-opponent-${kind}" hidden>
    <h3 data-i18n="pause.${key}"></h3>
    <div id="pause-opponent-${kind}-row"></div>
  </section>`;

/**
 * Other code finds these elements by id and `data-pause-action`, so a renamed one silently loses
 * its text or listener. The menu opens on its first entry, which is why continuing comes first.
 */
const MARKUP = `
<div id="gamepad-disconnect-dialog" role="alertdialog" aria-live="assertive"
  aria-labelledby="gamepad-disconnect-title" aria-describedby="gamepad-disconnect-subtitle">
  <svg class="gamepad-disconnect-icon" viewBox="0 0 120 84" aria-hidden="true">
    <path d="M34 12h52c16 0 26 14 29 34 3 18-1 28-10 28-10 0-14-16-27-16H42c-13 0-17 16-27 16-9 0-13-10-10-28C8 26 18 12 34 12Z"/>
    <path d="M32 26v20M22 36h20"/>
    <circle cx="82" cy="30" r="4.5"/><circle cx="94" cy="40" r="4.5"/>
    <path class="gamepad-disconnect-slash" d="M14 78 106 6"/>
  </svg>
  <h2 id="gamepad-disconnect-title" data-i18n="gamepad.disconnectedTitle"></h2>
  <p id="gamepad-disconnect-subtitle" data-i18n="gamepad.disconnectedSubtitle"></p>
</div>
<div id="pause-main-stack" class="pause-main-stack">
  <h2 id="pause-title" data-i18n="pause.title"></h2>
  <div id="pause-level-title"></div>
  <div class="pause-separator" aria-hidden="true"></div>
  <nav id="pause-menu" aria-labelledby="pause-title">
    ${entry('continuar', 'continue')}
    ${entry('menu-principal', 'quit')}
    ${entry('ajustes', 'settings')}
  </nav>
  <div class="pause-separator pause-separator-bottom" aria-hidden="true"></div>
</div>
<section id="pause-active-cards" aria-live="polite">
  <h3 class="pause-active-title" data-i18n="pause.activeUpgrades"></h3>
  <div class="pause-active-strip">
    ${arrow('left', 'scrollLeft')}
    <div id="pause-active-grid"></div>
    ${arrow('right', 'scrollRight')}
  </div>
  <div id="pause-opponent-intel" hidden>
    ${intel('cards', 'opponentCards')}
    ${intel('items', 'opponentItems')}
  </div>
</section>`;

export function mountPauseView(document: Document): MountedPauseView {
  const present = mounted.get(document);
  // An overlay that was removed from the page by other means doesn't count: a new one is built and
  // takes its place in the map.
  if (present?.isConnected) return { overlay: present, fresh: false };
  const overlay = document.createElement('div');
  overlay.id = 'pause-overlay';
  overlay.innerHTML = MARKUP;
  document.body.append(overlay);
  mounted.set(document, overlay);
  setPauseOverlayVisible(overlay, document, false);
  return { overlay, fresh: true };
}

/**
 * Does nothing when no overlay is mounted. The next mount is fresh again and needs new listeners.
 */
export function releasePauseView(document: Document): void {
  mounted.get(document)?.remove();
  mounted.delete(document);
}

/** Who can't see the menu can't reach it either. */
export function setPauseOverlayVisible(
  overlay: HTMLElement | null | undefined,
  document: Document,
  visible: boolean,
): void {
  if (!overlay) return;
  const focused = document.activeElement as HTMLElement | null;
  // Focus has to leave before the overlay is hidden, or it would sit on a button that assistive
  // technology is told to ignore. Focus elsewhere on the page stays.
  if (!visible && focused && overlay.contains(focused)) focused.blur();
  overlay.inert = !visible;
  overlay.setAttribute('aria-hidden', String(!visible));
}
