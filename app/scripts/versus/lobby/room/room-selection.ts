import type { Challenge, ChallengeGameMode } from '../../../rules/wire/challenge';
import type { LobbyContext } from '../lobby-context';
import { isCoop } from '../lobby-state';
import type { LobbyPlayer } from '../lobby-types';
import { canInviteVersusPlayer, uninvitableKey } from '../player-rules';

export const VERSUS_MAX_OPPONENTS = 3;

/** Who is going to play: a private draft at first, then the mirror of the hosted challenge. */
export interface RoomSelection {
  maxOpponents(): number;
  full(): boolean;
  locked(): boolean;
  hasInvitableOpponent(): boolean;
  /** From a row of the list. */
  add(id: string): void;
  /** Selects a player without asking, and shows the guests. */
  seat(id: string): void;
  remove(id: string): void;
  sendInvitation(): Promise<void>;
  /** Opens the lobby with this friend in the room. */
  prepareFriendLobby(player: LobbyPlayer, mode: ChallengeGameMode): boolean;
  /** Null while the lobby is closed. */
  inviteToOpenLobby(player: LobbyPlayer): boolean | null;
  onSelectionReset(challenge?: Challenge): void;
  /** Follows whatever changed in the challenges. */
  mirrorHosted(): void;
  /** The first guest has accepted: the host is brought to the room. */
  onPreaccepted(challenge: Challenge): void;
}

export function createRoomSelection(lobby: LobbyContext): RoomSelection {
  const { bridge, state, draft } = lobby;
  const { opponents } = draft;

  const maxOpponents = () => (isCoop(state) ? 1 : VERSUS_MAX_OPPONENTS);
  const full = () => opponents.size >= maxOpponents();
  const locked = () =>
    !state.capturePlayer && (lobby.challenges.hosted() !== null || lobby.challenges.busy());
  const invitable = (id: string) => canInviteVersusPlayer(state.cache.get(id));

  function refuse(key: string): false {
    lobby.toast.show(key);
    return false;
  }

  function select(id: string): void {
    opponents.add(id);
    lobby.render();
    bridge.confirm();
  }

  function seat(id: string): void {
    state.roomView = 'guests';
    select(id);
  }

  function welcome(player: LobbyPlayer): true {
    lobby.players.merge([player]);
    seat(player.id);
    return true;
  }

  function focusRoomPanel(): void {
    const { screen, open } = state;
    // The settings stand in front of the rules, and keep the keys.
    if (!open || !screen || lobby.popover.anchor()) return;
    const panel = isCoop(state) ? screen.roomSlots : screen.$('[data-room-panel="rules"]');
    const controls = lobby.focus.controls(panel);
    const pressed = isCoop(state)
      ? undefined
      : controls.find((node) => node.matches('[aria-pressed="true"]'));
    const control = pressed ?? controls[0];
    // A question that stands in front of the room keeps its answer selected.
    if (control) lobby.focus.focusControl(control);
  }

  return {
    maxOpponents,
    full,
    locked,
    seat,
    hasInvitableOpponent: () => [...opponents].some(invitable),

    add(id) {
      if (locked()) return;
      if (opponents.has(id)) {
        const inSlots = lobby.focus.controls(state.screen?.roomSlots ?? null);
        const control = inSlots.find((node) => node.dataset.uid === id);
        if (control) lobby.focus.focusControl(control);
      } else if (lobby.session.usable() && id !== lobby.user()?.sub && invitable(id)) {
        if (full()) refuse('roomFull');
        else select(id);
      }
    },

    remove(id) {
      if (locked()) return;
      draft.deselect(id);
      lobby.render();
      bridge.confirm();
    },

    async sendInvitation() {
      for (const id of opponents) if (!invitable(id)) draft.deselect(id);
      if (opponents.size === 0) {
        lobby.render();
        return lobby.toast.show('challengeNeedsOnline');
      }
      if (state.roomView !== 'guests') {
        state.roomView = 'guests';
        lobby.render();
      }
      await lobby.challenges.send([...opponents], draft.selectedEmails(), lobby.rules.contentRules());
    },

    prepareFriendLobby(player, mode) {
      if (!canInviteVersusPlayer(player) || lobby.challenges.hosted()) return false;
      if (!lobby.shell.open({ view: 'friends', mode })) return false;
      return !opponents.has(player.id) && full() ? refuse('roomFull') : welcome(player);
    },

    inviteToOpenLobby(player) {
      if (!state.open) return null;
      if (!canInviteVersusPlayer(player)) return refuse(uninvitableKey(player));
      if (opponents.has(player.id)) return true;
      return locked() || full() ? refuse('roomFull') : welcome(player);
    },

    onSelectionReset(challenge) {
      // The challenges take a capture for a sign-out, and notice up to a second late: its bot may be seated by then.
      if (state.capturePlayer) return;
      draft.resetSelection();
      if (challenge?.state !== 'cancelled') return;
      // Where the answers show.
      if (state.roomView === 'rules') state.roomView = 'guests';
      for (const participant of challenge.participants) {
        const { id, status } = participant;
        if (status !== 'declined' && status !== 'left') continue;
        draft.departedReplies.set(id, participant);
        opponents.add(id);
        state.cache.set(id, { ...participant, ...state.cache.get(id) });
      }
    },

    mirrorHosted() {
      const hosted = lobby.challenges.hosted();
      if (hosted) {
        state.selectedContent = hosted.content ?? null;
        lobby.setExperienceMode(hosted.gameMode);
        opponents.clear();
        // Whoever left an earlier room has been asked anew.
        draft.departedReplies.clear();
        for (const { id } of hosted.participants) opponents.add(id);
      }
      if (!hosted?.preflight) lobby.ruleSync.discard();
      lobby.render();
    },

    onPreaccepted(challenge) {
      lobby.setExperienceMode(challenge.gameMode);
      state.roomView = isCoop(state) ? 'guests' : 'rules';
      bridge.onPreaccepted(challenge);
      if (state.open) lobby.render();
      else lobby.shell.open({ mode: state.experienceMode });
      bridge.environment.enqueueMicrotask(focusRoomPanel);
    },
  };
}
