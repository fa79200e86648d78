/*
 * Draws the lobby from its state. renderLobby rebuilds the player list and the room at each call,
 * which replaces their elements, so it remembers the focus before and restores it after. It does
 * nothing while the lobby is closed, has no screen, or a press holds the drawing. renderRoom also
 * writes back to the state, as the drawn room decides which room view is current. Texts that don't
 * depend on the lists are set apart from this, by renderFixedTexts.
 */
import type { LobbyContext } from '../lobby-context';
import { isCoop } from '../lobby-state';
import {
  positionCampaignRaceTail,
  renderCompetitiveLevel,
  renderConfigurableRule,
  renderRuleValue,
} from '../room/rule-controls';
import { renderLobbyRoom } from '../view/lobby-room';
import type { VersusLobbyView } from '../view/lobby-view';
import { renderLobbyPlayerRow } from '../view/player-row';
import { rememberFocus } from './focus-restore';
import { FOCUS_MARK } from './lobby-focus';
import { actionButton, avatarFor, iconButton } from './player-controls';
import { all, part, setLabel, setPressed, setText } from './screen-parts';

/**
 * Both maps are looked up with state.view, so a new view needs an entry in each.
 */
const SEARCH_TEXTS = { public: 'search', friends: 'searchFriends', requests: 'searchRequests' } as const;
const EMPTY_TEXTS = { public: 'empty', friends: 'emptyFriends', requests: 'emptyRequests' } as const;

/** What both the rows and the room are drawn from. */
const commonInputs = (lobby: LobbyContext) => ({
  opponents: lobby.draft.opponents,
  authRequired: lobby.state.authRequired,
  roomLocked: lobby.room.locked,
  maxOpponents: lobby.room.maxOpponents,
  t: lobby.t,
  // Wrapped in a function, so that the bridge stays the receiver and the language is read when it
  // is needed.
  language: () => lobby.bridge.language(),
  createElement: lobby.createElement,
  avatarFor: avatarFor.bind(null, lobby),
  iconButton: iconButton.bind(null, lobby),
});

/**
 * The first case that holds wins: an unusable session hides an error, an error hides the loading
 * text, and the text for an empty list comes last. Null means that the rows speak for themselves.
 */
function listMessage(
  { session, list, state }: LobbyContext,
  isEmpty: boolean,
): { text: string; action?: string } | null {
  const { error, loading } = list.progress();
  if (!session.usable()) return { text: 'login', action: 'connect' };
  if (error) return { text: error, action: 'retry' };
  if (loading) return { text: 'loading' };
  return isEmpty ? { text: EMPTY_TEXTS[state.view] } : null;
}

/**
 * The area is emptied first, so an old message or button can't remain beside the new one. Login
 * and errors bring a button whose data-action the click listener on the root hands on.
 */
function renderMessage(lobby: LobbyContext, area: HTMLElement, isEmpty: boolean): void {
  const message = listMessage(lobby, isEmpty);
  area.hidden = !message;
  area.replaceChildren();
  if (message) area.append(lobby.createElement('p', '', lobby.t(message.text)));
  if (!message?.action) return;
  const button = actionButton(lobby, message.action);
  button.textContent = lobby.t(message.action);
  area.append(button);
}

function renderTabs({ state, t, createElement }: LobbyContext, root: HTMLElement): void {
  for (const tab of all(root, '[data-view]')) {
    const { view = '' } = tab.dataset;
    const count = view === 'requests' ? state.incoming + state.outgoing : 0;
    // Setting the text also removes the count of the previous drawing, so the new one has to be
    // appended afterwards.
    tab.textContent = t(view);
    setPressed(tab, view === state.view);
    // With 2 incoming and 1 outgoing requests the label ends in ": 3". The visible count is hidden
    // from screen readers because the label already says it.
    setLabel(tab, count > 0 ? `${t(view)}: ${count}` : t(view));
    if (count > 0)
      tab.appendChild(createElement('span', 'vs-count', String(count))).setAttribute('aria-hidden', 'true');
  }
}

function renderDiscovery(lobby: LobbyContext, { root, list, message, more, input }: VersusLobbyView): void {
  const { state, session, t } = lobby;
  const { cursor, error, loading } = lobby.list.progress();
  const rows = lobby.list.rows();
  const inputs = {
    ...commonInputs(lobby),
    view: state.view,
    authenticated: session.authenticated,
  };
  list.replaceChildren(...rows.map((user) => renderLobbyPlayerRow(user, inputs)));
  renderMessage(lobby, message, rows.length === 0);
  more.textContent = t('more');
  // After an error the retry button of the message takes its place, and without a cursor there is
  // no next page.
  more.hidden = !cursor || error !== '' || !session.usable();
  // While a page loads the button stays visible but can't be pressed, which keeps it from asking
  // twice.
  more.toggleAttribute('disabled', loading);
  part(root, '.vs-email-open').toggleAttribute('disabled', !session.usable());
  renderTabs(lobby, root);
  input.placeholder = t(SEARCH_TEXTS[state.view]);
  setLabel(input, input.placeholder);
  lobby.toast.render();
}

/** The tour starts a match against one bot, and no challenge stands behind it. */
function renderCaptureRoom({ draft }: LobbyContext, root: HTMLElement): void {
  const send = part<HTMLButtonElement>(root, '[data-action="challenge-send"]');
  send.hidden = false;
  // Can be pressed with exactly one opponent; none or two leave it disabled.
  send.disabled = draft.opponents.size !== 1;
  part(root, '.vs-challenge-controls').hidden = true;
  setText(root, '.vs-room-error', '');
}

function renderRoom(lobby: LobbyContext, screen: VersusLobbyView): void {
  const { bridge, state, draft, challenges, rules, popover } = lobby;
  // The returned view is stored because the drawing may settle on another one than was asked for,
  // and the navigation in the room follows state.roomView.
  state.roomView = renderLobbyRoom({
    ...screen,
    ...commonInputs(lobby),
    roomView: state.roomView,
    bridge: {
      user: lobby.user,
      displayName: () => bridge.displayName(),
      profileElo: () => bridge.profileElo(),
    },
    challenges,
    environment: bridge.environment,
    contentName: (content) => bridge.contentName(content),
    cache: state.cache,
    departedReplies: draft.departedReplies,
    draftRules: rules.contentRules(),
    content: state.selectedContent,
    isCoop: () => isCoop(state),
    rulesLocked: rules.locked,
    hasInvitableOpponent: lobby.room.hasInvitableOpponent,
    duelAnchor: popover.anchor(),
    renderQuickMessages: lobby.quick.renderQuickMessages,
    closeDuelPopover: popover.close,
    renderDuelRanges: popover.render,
    renderCompetitiveLevel: renderCompetitiveLevel.bind(null, lobby),
    renderRuleValue: renderRuleValue.bind(null, lobby),
    renderConfigurableRule: renderConfigurableRule.bind(null, lobby),
  });

  // The content of a hosted challenge goes before the player's own selection.
  const content = challenges.hosted()?.content ?? state.selectedContent;
  // The old summary goes first, so repeated drawings leave at most one, and none when no content
  // is selected.
  screen.root.querySelector('.vs-community-content')?.remove();
  if (content) part(screen.root, '.vs-room-heading').after(bridge.contentSummary(content));
  positionCampaignRaceTail(lobby);
  // Comes after the room is drawn, so that its button and hidden controls have the last word.
  if (state.capturePlayer) renderCaptureRoom(lobby, screen.root);
}

export function renderLobby(lobby: LobbyContext): void {
  const { screen, open, press } = lobby.state;
  if (!open || !screen) return;
  if (press?.holdsDrawing()) return;
  // Takes the tooltip down before its target may be replaced, which also removes the description
  // from the old element.
  lobby.tooltip.show(null);
  // Has to run before the lists are replaced, since afterwards the focused element may be gone.
  const restoreFocus = rememberFocus(lobby, screen);
  renderDiscovery(lobby, screen);
  renderRoom(lobby, screen);
  lobby.email.refreshEmailDialog();
  restoreFocus();
  // Read again after the restoring, which may have selected a new element in place of the old one.
  const selected = lobby.focus.selected();
  if (selected?.classList.contains(FOCUS_MARK)) lobby.tooltip.show(selected);
}

/** The texts that change only with the language and the mode. */
export function renderFixedTexts(
  { bridge, state, t }: LobbyContext,
  { root, back, emailLayer, emailInput }: VersusLobbyView,
): void {
  setLabel(root, t('title'));
  setText(root, '.vs-mode-title', t('title'));
  root.classList.toggle('vs-coop-mode', isCoop(state));

  setLabel(back, t('back'));
  const hint = bridge.backHint?.();
  // The hint is markup. When the bridge has none, or returns nothing, the button shows plain text.
  if (hint) back.innerHTML = hint;
  else back.textContent = t('back');

  const opener = part(root, '.vs-email-open');
  setText(opener, 'span', t('email'));
  // Only stored here; the tooltip reads data-tooltip when the control is pointed at or selected.
  opener.dataset.tooltip = t('emailTooltip');
  setLabel(opener, t('emailTooltip'));

  setText(emailLayer, '#vs-email-title', t('emailTitle'));
  setText(emailLayer, 'label', t('emailLabel'));
  setLabel(emailInput, t('emailLabel'));
  setText(emailLayer, '[data-action="cancel"]', t('cancel'));
}
