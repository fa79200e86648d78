/** The markup of the lobby, for versus and co-op alike. Its words, states and listeners are the controller's. */
import '../../../../styles/versus/lobby.css';
import { VERSUS_QUICK_DIRECTIONS } from '../../../rules/versus/quick-messages';
import { part } from '../screen/screen-parts';
import { POPOVER_SECTIONS, RULE_ROWS } from './rules-markup';

/**
 * The drawing code in player-parts, player-row, room-rules and room-slots takes its elements from
 * here, so a new tag has to join this union first. The result is a plain HTMLElement, so nothing
 * here may rely on properties of a particular tag.
 */
export type CreateElement = (
  tag: 'section' | 'li' | 'div' | 'span' | 'strong',
  className?: string,
  text?: string,
) => HTMLElement;

/**
 * Returns markup, not a node: the result is written into template strings and assigned to
 * innerHTML.
 */
type Icon = (name: string) => string;

export interface VersusLobbyView {
  root: HTMLElement;
  /**
   * Searches below the root at each call and gives null when nothing matches. It reaches the parts
   * without a field of their own, such as the toast or the preparing layer.
   */
  $(selector: string): HTMLElement | null;
  /** The search field. */
  input: HTMLInputElement;
  scroll: HTMLElement;
  list: HTMLElement;
  message: HTMLElement;
  more: HTMLButtonElement;
  emailLayer: HTMLElement;
  emailInput: HTMLInputElement;
  exitLayer: HTMLElement;
  roomSlots: HTMLElement;
  back: HTMLElement;
  tooltip: HTMLElement;
  /**
   * Its id goes into aria-controls of the buttons that open it, and its hidden state decides their
   * aria-expanded, so both belong to the contract with the rule rows.
   */
  duelPopover: HTMLElement;
}

/** What scripts and sheets know by a name has it as class and as id. */
const named = (name: string) => `id="${name}" class="${name}"`;

/**
 * Gives one wordless button for each value, with the value in the attribute named by mark:
 * 'data-view' and 'public' give a button whose data-view is public. The explicit button type
 * matters inside the email form, where a button without it would submit. Values enter the markup
 * unescaped, so pass fixed strings.
 */
const buttons = (mark: string, values: string[]) =>
  values.map((value) => `<button type="button" ${mark}="${value}"></button>`).join('');

/** The filter carves the title: a lit rim below the letters, the stone showing through, a shadow inside. */
const HEADER = `
<header class="vs-header">
  <svg width="0" height="0" aria-hidden="true">
    <filter id="versus-title-inset" color-interpolation-filters="sRGB">
      <feOffset in="SourceAlpha" dy="2.5" result="lowered"/>
      <feFlood flood-color="#f0e2ff" flood-opacity="0.8"/>
      <feComposite in2="lowered" operator="in"/>
      <feComposite in2="SourceAlpha" operator="out" result="rim"/>
      <feComponentTransfer in="SourceGraphic" result="fill"><feFuncA type="linear" slope="0.8"/></feComponentTransfer>
      <feGaussianBlur in="SourceAlpha" stdDeviation="1.4"/>
      <feOffset dx="1" dy="3" result="lit"/>
      <feComposite in="SourceAlpha" in2="lit" operator="out" result="edge"/>
      <feFlood flood-color="#12051f" flood-opacity="0.9"/>
      <feComposite in2="edge" operator="in" result="shadow"/>
      <feMerge><feMergeNode in="rim"/><feMergeNode in="fill"/><feMergeNode in="shadow"/></feMerge>
    </filter>
  </svg>
  <h1 class="layered-screen-title vs-mode-title">VERSUS</h1>
</header>`;

/**
 * The message and the button for more lie inside the scroll area and move with the list, while the
 * toast lies outside it and stays in place. The tabindex of -1 lets scripts focus the scroll area
 * without making it a stop for the Tab key.
 */
const discovery = (icon: Icon) => `
<div class="vs-discovery">
  <div class="vs-search-row">
    <label class="vs-search">${icon('search')}<input type="search" maxlength="80" autocomplete="off"></label>
    <button type="button" class="vs-email-open" data-action="email">${icon('at')}<span></span></button>
  </div>
  <nav class="vs-tabs">${buttons('data-view', ['public', 'friends', 'requests'])}</nav>
  <div class="vs-list-wrap">
    <div class="vs-scroll" tabindex="-1">
      <ul class="vs-players"></ul>
      <div class="vs-message" role="status"></div>
      <button type="button" class="vs-more" data-action="more"></button>
    </div>
    <p class="vs-toast" role="status"></p>
  </div>
</div>`;

/**
 * Keyed by the names in VERSUS_QUICK_DIRECTIONS. A direction added there needs an arrow here, as
 * the slots look it up by name.
 */
const ARROWS = { up: '↑', right: '→', down: '↓', left: '←' } as const;

/**
 * Built once, when the module loads. The input carries the index counted from 0, while the player
 * sees it counted from 1: the first direction has data-quick-message 0 and shows the digit 1.
 * Reordering the directions therefore changes which index belongs to which arrow.
 */
const QUICK_SLOTS = VERSUS_QUICK_DIRECTIONS.map(
  (direction, index) => `
<label class="vs-quick-slot" data-quick-direction="${direction}">
  <span class="vs-quick-direction" aria-hidden="true"><b>${ARROWS[direction]}</b><small>${index + 1}</small></span>
  <input type="text" data-quick-message="${index}" autocomplete="off" spellcheck="true">
  <span class="vs-quick-count"></span>
</label>`,
).join('');

/**
 * Each data-room-view value has a panel with the same data-room-panel value, and the two lists
 * must stay in step. Guests is the panel that starts visible, and the send button starts in place
 * of the cancel and start pair, which is hidden. RULE_ROWS and QUICK_SLOTS arrive as finished
 * strings, so they are the same for each view built.
 */
const room = (icon: Icon) => `
<aside class="vs-room" aria-labelledby="vs-room-title">
  <div class="vs-room-heading">
    <h2 ${named('vs-room-title')}></h2>
    <span class="vs-room-count" role="status">${icon('player')}<span class="vs-room-count-value"></span></span>
  </div>
  <nav class="vs-room-tabs">${buttons('data-room-view', ['guests', 'rules', 'quickMessages'])}</nav>
  <div class="vs-room-panel" data-room-panel="guests"><p class="vs-room-hint"></p><ul class="vs-room-slots"></ul></div>
  <div class="vs-room-panel vs-room-rules" data-room-panel="rules" hidden>${RULE_ROWS}</div>
  <div class="vs-room-panel vs-room-quick" data-room-panel="quickMessages" hidden>
    <p class="vs-quick-hint"></p>
    <div class="vs-quick-slots">${QUICK_SLOTS}</div>
  </div>
  <div class="vs-room-challenge">
    <button type="button" class="vs-challenge-send" data-action="challenge-send"></button>
    <div class="vs-challenge-controls" hidden>${buttons('data-action', ['challenge-cancel', 'challenge-start'])}</div>
    <p class="vs-room-error" role="status"></p>
  </div>
</aside>`;

/**
 * The retry button has its own hidden attribute, so showing the layer shows the spinner and the
 * text alone until the button is revealed too. The polite live region lets a screen reader
 * announce new text without interrupting.
 */
const PREPARING = `
<div class="vs-preparing-layer" role="status" aria-live="polite" hidden>
  <div class="vs-preparing-dialog">
    <span class="vs-preparing-spinner" aria-hidden="true"></span>
    <strong></strong>
    <button type="button" data-action="prepare-retry" hidden></button>
  </div>
</div>`;

/**
 * A div with the role of a button gets no click from Enter or Space by itself, as a real button
 * would. Its tabindex of -1 allows focus from scripts but keeps it out of the Tab order.
 */
const BACK_HINT =
  '<div class="rankings-esc-hint vs-back-hint" data-action="back" role="button" tabindex="-1"></div>';

/**
 * There is one tooltip element for the whole lobby. Controls carry their own words in
 * data-tooltip, which describeControl sets or removes.
 */
const TOOLTIP = '<div id="vs-action-tooltip" class="vs-tooltip" role="tooltip" hidden></div>';

/**
 * One form serves both modes, friend and match. Being a real form with a submit button, it is also
 * sent by Enter, and the browser checks the required email field before it fires the submit event.
 * Cancel is of type button so that it doesn't submit. The label and the dialog's title are tied by
 * id, which is why those parts are named.
 */
const EMAIL = `
<div class="vs-email-layer" hidden>
  <form class="vs-email-dialog" role="dialog" aria-modal="true" aria-labelledby="vs-email-title">
    <h2 ${named('vs-email-title')}></h2>
    <div class="vs-email-modes" role="group">${buttons('data-email-mode', ['friend', 'match'])}</div>
    <label for="vs-email-input"></label>
    <input ${named('vs-email-input')} type="email" required maxlength="160" autocomplete="off">
    <p class="vs-email-hint"></p>
    <p class="vs-email-error" role="status"></p>
    <footer>
      <button type="button" data-action="cancel"></button>
      <button type="submit" class="vs-accept" data-action="send"></button>
    </footer>
  </form>
</div>`;

/**
 * The title and body are named because the dialog refers to them by id, as its label and its
 * description. The error has a line of its own, so a failure can be shown without replacing the
 * question.
 */
const EXIT = `
<div class="vs-exit-layer" hidden>
  <div class="vs-exit-dialog" role="dialog" aria-modal="true" aria-labelledby="vs-exit-title" aria-describedby="vs-exit-body">
    <h2 ${named('vs-exit-title')}></h2>
    <p ${named('vs-exit-body')}></p>
    <p class="vs-exit-error" role="status"></p>
    <footer>
      <button type="button" class="vs-exit-anyway" data-action="exit-confirm"></button>
      <button type="button" class="vs-exit-dismiss" data-action="exit-dismiss"></button>
    </footer>
  </div>
</div>`;

/**
 * It becomes a direct child of the root, not of the rules panel, so hiding that panel doesn't hide
 * the popover with it. All its sections are in the markup from the start; showing the fitting ones
 * is a matter of their hidden attributes.
 */
const popover = (icon: Icon) => `
<div ${named('vs-duel-popover')} role="dialog" aria-labelledby="vs-duel-range-title" hidden>
  <div class="vs-duel-range-heading">
    <h2 ${named('vs-duel-range-title')}></h2>
    <button type="button" class="vs-icon-button" data-action="duel-range-close">${icon('check')}</button>
  </div>
  ${POPOVER_SECTIONS}
</div>`;

/**
 * Builds the whole lobby as one detached section; the caller has to put it into the document. The
 * markup uses fixed ids for labels and descriptions, so two views in one document would have
 * duplicate ids and ambiguous references.
 */
export function createVersusLobbyView(deps: { createElement: CreateElement; icon: Icon }): VersusLobbyView {
  const { createElement, icon } = deps;
  const root = createElement('section', 'vs-lobby');
  root.id = 'versus-lobby';
  // The lobby starts closed: inert blocks focus and clicks, and aria-hidden keeps it from screen
  // readers. Whoever opens it must clear both, or it is visible but dead.
  root.inert = true;
  root.setAttribute('aria-hidden', 'true');
  const content = `<div class="vs-content">${discovery(icon)}${room(icon)}</div>`;
  // This must come before the lookups below, which search the parsed result. Assigning the root's
  // innerHTML again later would leave the returned fields pointing at detached nodes. The layers
  // follow the content, so they come later in document order.
  root.innerHTML = [HEADER, content, PREPARING, BACK_HINT, TOOLTIP, EMAIL, EXIT, popover(icon)].join('');

  // The parts are looked up once, here, and then held. A class renamed in the strings above must
  // be renamed in these selectors too.
  return {
    root,
    $: (selector) => root.querySelector(selector),
    input: part(root, '.vs-search input'),
    scroll: part(root, '.vs-scroll'),
    list: part(root, '.vs-players'),
    message: part(root, '.vs-message'),
    more: part(root, '.vs-more'),
    emailLayer: part(root, '.vs-email-layer'),
    emailInput: part(root, '.vs-email-input'),
    exitLayer: part(root, '.vs-exit-layer'),
    roomSlots: part(root, '.vs-room-slots'),
    back: part(root, '.vs-back-hint'),
    tooltip: part(root, '.vs-tooltip'),
    duelPopover: part(root, '.vs-duel-popover'),
  };
}
