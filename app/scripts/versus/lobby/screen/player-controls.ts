/*
 * Builds the avatars and buttons that the player rows and the room share. The buttons have no
 * listeners of their own: they carry their action and player in data attributes, for the click
 * listener on the root.
 */
import type { LobbyContext } from '../lobby-context';
import { setLabel } from './screen-parts';

/** The player's picture, or their initial while there is none. */
export function avatarFor(
  { createElement }: LobbyContext,
  user: { name?: string; avatar?: string },
): HTMLElement {
  const avatar = createElement('span', 'vs-avatar');
  // Takes the first whole character, so an emoji isn't split; a missing or empty name gives "?".
  const [first = '?'] = user.name ?? '';
  const initial = createElement('span', 'vs-avatar-initial', first.toUpperCase());
  if (!user.avatar) {
    avatar.append(initial);
    return avatar;
  }
  const image = avatar.ownerDocument.createElement('img');
  Object.assign(image, { alt: '', loading: 'lazy', referrerPolicy: 'no-referrer', src: user.avatar });
  // A picture that fails to load gives way to the initial, which was made beforehand.
  image.addEventListener('error', () => image.replaceWith(initial), { once: true });
  avatar.append(image);
  return avatar;
}

export function actionButton({ bridge }: LobbyContext, action: string): HTMLButtonElement {
  const button = bridge.environment.document.createElement('button');
  button.type = 'button';
  button.dataset.action = action;
  return button;
}

export function iconButton(
  lobby: LobbyContext,
  action: string,
  symbol: string,
  label: string,
  uid: string,
): HTMLButtonElement {
  const button = actionButton(lobby, action);
  button.className = 'vs-icon-button';
  button.dataset.uid = uid;
  button.dataset.tooltip = lobby.t(label);
  button.innerHTML = lobby.icon(symbol);
  // Disabled while something is pending for this player, whichever button started it, so a second
  // action can't overlap the first.
  button.disabled = lobby.state.pending.has(uid) || !lobby.session.usable();
  setLabel(button, lobby.t(label));
  return button;
}
