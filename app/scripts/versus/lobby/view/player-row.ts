/** One player in the list. */
import type { SocialView } from '../../../rules/wire/social';
import type { LobbyPlayer } from '../lobby-types';
import { canInviteVersusPlayer, uninvitableKey } from '../player-rules';
import { all, setPressed } from '../screen/screen-parts';
import { icon } from './lobby-icons';
import { describeControl, eloBadge, identity, type PlayerDrawing, setUnavailable } from './player-parts';

/**
 * What a row needs beyond the common drawing tools. The sign-in state is a function, asked at the
 * moment of drawing, while authRequired and view are values fixed when the inputs are made.
 */
export interface PlayerRowInputs extends PlayerDrawing {
  view: SocialView;
  authenticated(): boolean;
  authRequired: boolean;
}

/**
 * From a bot's level to the key of its text; the level itself goes into the row's data-bot.
 */
const BOT_TEXTS = { beginner: 'botBeginner', intermediate: 'botIntermediate', expert: 'botExpert' } as const;

/**
 * The first value becomes data-status, for styling, and the second is a text key. The order
 * decides: a bot is a bot whatever its presence, and a request outranks presence in the requests
 * view alone. An incoming player there gives 'request' and 'received'; the same player in the
 * friends view gives the presence twice, as in 'available' and 'available'.
 */
function statusOf(user: LobbyPlayer, view: SocialView): [mark: string, textKey: string] {
  if (user.bot) return ['bot', user.level ? BOT_TEXTS[user.level] : 'bot'];
  if (view === 'requests' && user.friendship === 'incoming') return ['request', 'received'];
  if (view === 'requests' && user.friendship === 'outgoing') return ['request', 'outgoing'];
  return [user.status, user.status];
}

/** The words that stand before the rating, and the controls that follow it. */
function friendship(user: LobbyPlayer, inputs: PlayerRowInputs): { note?: string; controls: HTMLElement[] } {
  const { view, t, createElement } = inputs;
  const button = (action: string, symbol: string, key: string) =>
    inputs.iconButton(action, symbol, key, user.id);
  // In the requests view statusOf already says these words beside the name, so repeating them
  // before the rating is avoided.
  const note = (key: string) => (view === 'requests' ? undefined : t(key));

  // A sign that can be focused and explains itself but does nothing. It is a span, so the pass
  // over buttons at the end of renderLobbyPlayerRow leaves it alone, and it carries the uid and
  // the navigation mark on its own.
  function mark(className: string, symbol: string, key: string): HTMLElement {
    const sign = createElement('span', `vs-icon-button ${className}`);
    sign.innerHTML = icon(symbol);
    sign.setAttribute('role', 'img');
    sign.tabIndex = -1;
    sign.dataset.navControl = '';
    sign.dataset.uid = user.id;
    describeControl(sign, t(key), t(key));
    return sign;
  }

  // This comes before the switch, so a bot gets no friend controls whatever its friendship says.
  if (user.bot) return { controls: [] };
  switch (user.friendship) {
    case 'incoming':
      return {
        note: note('received'),
        controls: [button('accept', 'check', 'accept'), button('decline', 'close', 'decline')],
      };
    case 'accepted':
      // The public list merely shows that the player is a friend; removal is offered in the other
      // views.
      return view === 'public'
        ? { controls: [mark('vs-friend-indicator', 'friend', 'alreadyFriend')] }
        : { controls: [button('remove', 'close', 'remove')] };
    case 'outgoing':
      return view === 'public'
        ? { controls: [mark('vs-pending-friend-indicator', 'pendingFriend', 'pendingFriend')] }
        : { note: note('outgoing'), controls: [button('cancel-request', 'close', 'cancelRequest')] };
    // Reached by a player without a friendship, and by one whose friendship has none of the values
    // above.
    default:
      return { controls: [button('request', 'add', 'add')] };
  }
}

/**
 * Draws the toggle that selects a player for the match. The tooltip holds the action, or the
 * reason when the player can't be invited. The label puts the name last after an action and first
 * before a reason: 'Add to match: name', but 'name: Must be online to join the match'.
 */
function matchButton(user: LobbyPlayer, inputs: PlayerRowInputs): HTMLElement {
  const { opponents, t } = inputs;
  const selected = opponents.has(user.id);
  const invitable = canInviteVersusPlayer(user);
  const key = selected ? 'matchSelected' : 'matchAdd';
  const button = inputs.iconButton('match-add', selected ? 'check' : 'match', key, user.id);
  button.classList.add('vs-match-button');
  setPressed(button, selected);

  const tooltip = t(invitable ? key : uninvitableKey(user));
  describeControl(button, invitable ? `${tooltip}: ${user.name}` : `${user.name}: ${tooltip}`, tooltip);
  const signedIn = inputs.authenticated() && !inputs.authRequired;
  // A selected player keeps a place in a full room, so the choice can be undone. With three
  // opponents allowed and three selected, a fourth player's button is unavailable, while the three
  // remain usable as far as this condition goes.
  const hasPlace = selected || opponents.size < inputs.maxOpponents();
  // An unavailable button isn't disabled in the DOM and still fires clicks, so its listener has to
  // check the mark before acting.
  setUnavailable(button, !invitable || !signedIn || !hasPlace || inputs.roomLocked());
  return button;
}

/**
 * Builds a fresh row at each call. The actions stand in a fixed order: the friendship's words, the
 * rating, its controls, then the match button, which the requests view leaves out.
 */
export function renderLobbyPlayerRow(user: LobbyPlayer, inputs: PlayerRowInputs): HTMLElement {
  const { view, t, createElement } = inputs;
  const row = createElement('li', 'vs-player');
  row.dataset.uid = user.id;
  if (user.bot) row.dataset.bot = user.level ?? 'bot';

  const [mark, statusKey] = statusOf(user, view);
  const status = createElement('span', 'vs-status', t(statusKey));
  status.dataset.status = mark;
  const badges = user.bot ? [createElement('span', 'vs-bot-badge', t('bot'))] : [];

  const actions = createElement('div', 'vs-actions');
  const { note, controls } = friendship(user, inputs);
  if (note) actions.append(createElement('span', 'vs-friend-state', note));
  actions.append(eloBadge(inputs, user.elo), ...controls);
  if (view !== 'requests') actions.append(matchButton(user, inputs));
  for (const button of all<HTMLButtonElement>(actions, 'button')) {
    // A button that came disabled from iconButton is turned into an unavailable one, so that it
    // can still be reached and read. The match button has passed through setUnavailable already
    // and isn't disabled by now, so its state is not overwritten.
    if (button.disabled) setUnavailable(button, true);
  }

  row.append(inputs.avatarFor(user), identity(inputs, user.name, ...badges, status), actions);
  return row;
}
