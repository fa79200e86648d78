/*
 * Builds the DOM of the classic screen in one synchronous pass and hands its elements back as a
 * record, to which the visit's other modules attach their listeners. One helper turns attribute
 * maps into elements, and a second uses it for the icon buttons. The parts are gathered in
 * stacking order and put under a single root. The frame begins to load once that root is in the
 * page, so a caller has to add its load listener in the same task as the mount.
 */
import { LOADING_BAR_MARKUP } from '../../community/social-markup';
import { findStartScreen } from '../../menu/child-screens';

export interface ClassicViewTexts {
  title: string;
  /**
   * The editor button has no translation key, so this text stays the same when the language
   * changes.
   */
  editor: string;
  translate(key: string): string;
  frameUrl: string;
}

export interface ClassicView {
  root: HTMLElement;
  exitButton: HTMLButtonElement;
  exitHint: HTMLElement;
  resetButton: HTMLButtonElement;
  soundButton: HTMLButtonElement;
  scanlinesButton: HTMLButtonElement;
  infoButton: HTMLButtonElement;
  editorButton: HTMLButtonElement;
  /**
   * A reset puts a clone in its place, so read it from the view at each use. A kept reference
   * would point to a detached iframe, which has no window to send messages to.
   */
  frame: HTMLIFrameElement;
  /** Says that there is no game, where the frame can't. */
  notice: HTMLElement;
  artwork: HTMLImageElement;
  scanlines: HTMLElement;
}

/** Lines on a square of 24 units. */
const GLYPHS = {
  exit: '<path d="M12 4h7v16h-7M15 12H4M8 8l-4 4 4 4"/>',
  reset: '<path d="M19.5 13a7.6 7.6 0 1 1-2.3-6.4L20 9.2M20 4v5.2h-5.2"/>',
  sound:
    '<path d="M3 9.5v5h3.5L11 18.5v-13L6.5 9.5z"/>' +
    '<path class="classic-sound-waves" d="M14.5 9a4.2 4.2 0 0 1 0 6M17.5 6a8.4 8.4 0 0 1 0 12"/>' +
    '<path class="classic-sound-cross" d="M15 9l6 6M21 9l-6 6"/>',
  'scanlines-toggle':
    '<rect x="2.5" y="3" width="19" height="14" rx="2"/><path d="M12 17v4M8 21h8"/>' +
    '<path class="classic-scanlines-icon-lines" d="M6 7h12M6 10h12M6 13h12"/>',
  info: '<circle cx="12" cy="12" r="9"/><path d="M12 11v5.5M12 7.5v.1"/>',
  editor: '<path d="M4 20l1-4.5L16.5 4 20 7.5 8.5 19zM14 6.5l3.5 3.5M13 20h7"/>',
};

/** Builds the stage as the last child of the start screen. It goes with its root. */
export function mountClassicView(document: Document, texts: ClassicViewTexts): ClassicView {
  const { translate } = texts;

  // Values become attributes, not properties. A boolean attribute such as `hidden` would count as
  // set even with the value "false", which is why such states are assigned as properties further
  // down.
  function make<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, attributes: Record<string, string>) {
    const element = document.createElement(tag);
    for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
    return element;
  }

  /** With a key, its text follows the player's language, which a match over the stage may change. */
  function control(name: keyof typeof GLYPHS, key: string | null, { small = true } = {}): HTMLButtonElement {
    // The button points to its tooltip by this id: `sound` gives `classic-sound-tooltip`. Two
    // stages in one document would share ids, so the old root has to go before another is mounted.
    const id = `classic-${name}-tooltip`;
    const label = key ? translate(key) : texts.editor;
    const tooltip = make('span', {
      id,
      class: 'sim-auth-tooltip classic-control-tooltip',
      role: 'tooltip',
      ...(key && { 'data-i18n': key }),
    });
    tooltip.textContent = label;
    const button = make('button', {
      type: 'button',
      class: `classic-control classic-${name}${small ? ' classic-small-control' : ''}`,
      'aria-label': label,
      'aria-describedby': id,
      ...(key && { 'data-i18n-aria': key }),
    });
    // The icon must go in before the tooltip is appended, because setting `innerHTML` discards the
    // children already there.
    button.innerHTML = `<svg viewBox="0 0 24 24" aria-hidden="true">${GLYPHS[name]}</svg>`;
    button.append(tooltip);
    return button;
  }

  // From the bottom to the top.
  const layers = {
    frame: make('iframe', {
      class: 'classic-emulator-frame',
      'aria-label': texts.title,
      allow: 'autoplay; fullscreen; gamepad',
      src: texts.frameUrl,
    }),
    notice: make('div', { class: 'classic-notice', role: 'status', 'data-i18n': 'classic.error' }),
    loading: make('div', { class: 'classic-loading', 'aria-hidden': 'true' }),
    scanlines: make('div', { class: 'classic-scanlines', 'aria-hidden': 'true' }),
    artwork: make('img', {
      class: 'classic-frame-artwork',
      alt: '',
      'aria-hidden': 'true',
      draggable: 'false',
    }),
    exitButton: control('exit', 'classic.exit', { small: false }),
    resetButton: control('reset', 'classic.reset', { small: false }),
    soundButton: control('sound', 'classic.sound'),
    scanlinesButton: control('scanlines-toggle', 'classic.scanlinesOff'),
    infoButton: control('info', 'classic.info'),
    editorButton: control('editor', null),
  };
  layers.notice.textContent = translate('classic.error');
  layers.notice.hidden = true;
  layers.loading.innerHTML = LOADING_BAR_MARKUP;
  // There is no run to reset yet. The run code enables the button when a run is live or has
  // failed.
  layers.resetButton.disabled = true;
  layers.editorButton.hidden = true;
  const stage = make('div', { class: 'classic-stage' });
  // `Object.values` keeps the order in which the keys were written, so the order of `layers` is
  // the order in the DOM. Moving an entry can change what covers what.
  stage.append(...Object.values(layers));

  const exitHint = make('div', {
    class: 'rankings-esc-hint classic-back-hint',
    role: 'button',
    tabindex: '-1',
    'data-i18n-html': 'nav.esc',
  });
  exitHint.innerHTML = translate('nav.esc');

  // A tabindex of -1 lets scripts focus the root without making it a tab stop. The visit does so
  // until the game runs, to keep hearing the keys.
  const root = make('section', { id: 'classic-screen', tabindex: '-1', 'aria-label': texts.title });
  root.append(stage, exitHint);
  // Without a start screen nothing is attached: the references are still returned, but the frame
  // never loads.
  findStartScreen(document)?.append(root);
  return { root, exitHint, ...layers };
}
