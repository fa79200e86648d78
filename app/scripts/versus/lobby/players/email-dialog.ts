/*
 * Takes an address and either sends a friend request or looks the player up and selects them for
 * the next match. The mode chosen in the dialog picks the path, and submit runs it while holding
 * the send button disabled. Because the account, the screen or the lobby's run may change during a
 * request, submit compares epochs afterwards and drops late results. The selected player goes into
 * the shared draft and the player cache, and the lobby is then rendered from these.
 */
import type { FriendRequest, ResolvedEmail } from '../../../rules/wire/social';
import type { LobbyContext } from '../lobby-context';
import type { LobbyPlayer } from '../lobby-types';
import { canInviteVersusPlayer, errorKey, isUnauthorized, uninvitableKey } from '../player-rules';
import { all, part, setPressed, setText } from '../screen/screen-parts';
import type { VersusLobbyView } from '../view/lobby-view';

export type EmailMode = 'friend' | 'match';

/** Adds a player by their address: as a friend, or straight into the match. */
export interface EmailDialog {
  mode(): EmailMode;
  open(): void;
  close(): void;
  /** Puts the dialog away without moving the focus. */
  reset(): void;
  setEmailMode(mode: string | undefined): void;
  refreshEmailDialog(): void;
  submit(): Promise<void>;
}

const sendButton = (screen: VersusLobbyView) =>
  part<HTMLButtonElement>(screen.emailLayer, '[data-action="send"]');

export function createEmailDialog(lobby: LobbyContext): EmailDialog {
  const { bridge, state, draft, t } = lobby;
  let emailMode: EmailMode = 'friend';

  // Asked afresh at each use, as the room can lock or fill while the dialog is open.
  const roomClosed = () => lobby.room.locked() || lobby.room.full();
  const clearError = () => setText(state.screen?.emailLayer, '.vs-email-error', '');

  function setShown(screen: VersusLobbyView, shown: boolean): void {
    screen.emailLayer.hidden = !shown;
    lobby.shell.syncInert();
  }

  function refreshEmailDialog(): void {
    if (!state.screen) return;
    const { emailLayer } = state.screen;
    const forMatch = emailMode === 'match';
    for (const button of all<HTMLButtonElement>(emailLayer, '[data-email-mode]')) {
      const isMatch = button.dataset.emailMode === 'match';
      button.textContent = t(isMatch ? 'emailMatch' : 'emailFriend');
      button.disabled = isMatch && roomClosed();
      setPressed(button, isMatch === forMatch);
    }
    setText(emailLayer, '.vs-email-hint', t(forMatch ? 'emailMatchHint' : 'emailHint'));
    sendButton(state.screen).textContent = t(forMatch ? 'emailMatchSend' : 'send');
  }

  // When the control that opened the dialog can't take focus, the search field gets it instead.
  function close(): void {
    const { screen } = state;
    if (!screen) return;
    setShown(screen, false);
    screen.emailInput.blur();
    const opener = part(screen.root, '.vs-email-open');
    lobby.focus.focusControl(lobby.focus.enabled(opener) ? opener : screen.input);
  }

  // Returns the text key of the first reason against adding this player, or null when there is
  // none. The player's own refusal is told before a full room.
  function objection(user: LobbyPlayer): string | null {
    if (!canInviteVersusPlayer(user)) return uninvitableKey(user);
    if (!user.id || user.id === lobby.user()?.sub) return 'emailSelf';
    if (draft.opponents.has(user.id)) return 'emailAlreadyAdded';
    return lobby.room.full() ? 'roomFull' : null;
  }

  async function addToMatch(targetEmail: string, isCurrent: () => boolean): Promise<void> {
    const body = { action: 'resolve_email', targetEmail };
    const { user } = (await lobby.request('/social/challenges', {
      method: 'POST',
      body,
    })) as Partial<ResolvedEmail>;
    // After a change of account or screen the answer belongs to a lobby that is gone, and must not
    // reach the present draft.
    if (!isCurrent()) return;
    if (!user) return lobby.toast.show('emailSelf');
    const refusal = objection(user);
    if (refusal) return lobby.toast.show(refusal);
    // Recorded before the player is merged: the directory's forget spares ids listed here, so a
    // private player without a relationship stays in the cache.
    draft.emailSelections.set(user.id, targetEmail.toLowerCase());
    lobby.players.merge([user]);
    draft.opponents.add(user.id);
    close();
    lobby.toast.show('emailMatchAdded');
    lobby.render();
    bridge.confirm();
  }

  async function requestFriend(targetEmail: string, isCurrent: () => boolean): Promise<void> {
    // Each submission gets its own id, so a second try after a failure counts as a new operation.
    const body: FriendRequest = { targetEmail, operationId: bridge.environment.crypto.randomUUID() };
    await lobby.request('/social/friends', { method: 'POST', body });
    if (!isCurrent()) return;
    close();
    lobby.toast.show('emailSent');
    lobby.list.showView('requests');
  }

  async function submit(): Promise<void> {
    // Taken before any await, to be compared with the live state afterwards.
    const { screen, accountEpoch, lobbyRunEpoch } = state;
    if (!screen || sendButton(screen).disabled || !screen.emailInput.reportValidity()) return;
    const address = screen.emailInput.value.trim();
    // Letter case is ignored. Without a signed-in user the right side is undefined, which never
    // equals a string.
    if (address.toLowerCase() === lobby.user()?.email?.toLowerCase()) return lobby.toast.show('emailSelf');
    // Checked again, since the room may have closed after the match mode was chosen.
    if (emailMode === 'match' && roomClosed()) return lobby.toast.show('roomFull');

    // Two measures: sameRun ignores the account and decides about the button, while isCurrent also
    // needs the same account and decides about results and errors.
    const sameRun = () => screen === state.screen && lobbyRunEpoch === state.lobbyRunEpoch;
    const isCurrent = () => accountEpoch === state.accountEpoch && sameRun();
    sendButton(screen).disabled = true;
    // Raised here and again at the end, so a status snapshot requested before or during the
    // submission finds a different number, is not taken in, and is asked for again.
    state.changeEpoch++;
    try {
      await (emailMode === 'match' ? addToMatch : requestFriend)(address, isCurrent);
    } catch (error) {
      if (isCurrent()) showFailure(error);
    }
    // Also after new credentials, which would otherwise leave the dialog unable to send.
    if (sameRun()) sendButton(screen).disabled = false;
    // Under another account there is nothing of this submission left to refresh.
    if (accountEpoch !== state.accountEpoch) return;
    state.changeEpoch++;
    lobby.statuses.scheduleSync();
  }

  // The toast comes for each failure; a 401 also closes the dialog and marks the lobby as needing
  // a sign-in.
  function showFailure(error: unknown): void {
    lobby.toast.show(errorKey(error));
    if (!isUnauthorized(error)) return;
    state.authRequired = true;
    close();
    lobby.render();
  }

  return {
    mode: () => emailMode,
    close,
    refreshEmailDialog,
    submit,

    open() {
      const { screen } = state;
      if (!screen) return;
      // Each opening starts as a friend request, even when the last one ended in match mode.
      emailMode = 'friend';
      setShown(screen, true);
      screen.emailInput.value = '';
      clearError();
      refreshEmailDialog();
      lobby.focus.focusControl(screen.emailInput);
      // With a gamepad the browser's own focus is not moved into the field here.
      if (!bridge.gamepad()) screen.emailInput.focus();
    },

    reset() {
      if (!state.screen) return;
      clearError();
      setShown(state.screen, false);
      // A submission from an earlier run no longer passes sameRun and won't enable the button, so
      // it is done here.
      sendButton(state.screen).disabled = false;
    },

    setEmailMode(mode) {
      // Ignores a missing or unknown mode, and 'match' while the room is locked or full.
      if (mode !== 'friend' && (mode !== 'match' || roomClosed())) return;
      emailMode = mode;
      clearError();
      refreshEmailDialog();
      bridge.navigate();
    },
  };
}
