/*
 * Joins the match stream, the challenges, the social socket and the friends banner to the lobby by
 * handing each a set of callbacks. Socket messages go to the stream, and notices of changed
 * challenges or friendships make their controllers refresh. Match updates from the challenges set
 * `state.activeMatch`, from which the stream takes its cards and the socket learns whether a match
 * is running. Order matters: `connectChallenges` needs the room, and `connectSocket` the statuses,
 * challenges, stream and quick messages, because they read these at once. Neighbours named inside
 * a callback may be made later.
 */
import type { VersusChallenges } from '../challenges/challenge-types';
import { createVersusChallenges } from '../challenges/versus-challenges';
import { createOnlineFriendsBanner } from '../friends-banner/online-friends-banner';
import { createSocialRealtime, type SocialRealtime } from '../stream/socket/social-realtime';
import type { VersusStream } from '../stream/stream-types';
import { createVersusStream } from '../stream/versus-stream';
import type { LobbyContext } from './lobby-context';
import { canInviteVersusPlayer, refusalKey } from './player-rules';

const isOnline = ({ state, session }: LobbyContext) => !state.capturePlayer && session.usable();

/** One of the lobby's own dialogs is open. */
const isAsking = ({ screen }: LobbyContext['state']): boolean =>
  screen !== null && !(screen.exitLayer.hidden && screen.emailLayer.hidden && screen.duelPopover.hidden);

/**
 * The socket is made from the finished stream, so it can't be taken out of `lobby` here: both
 * arrows look it up when they run.
 */
export function connectStream(lobby: LobbyContext): VersusStream {
  const { bridge, state } = lobby;
  return createVersusStream({
    environment: bridge.environment,
    user: lobby.user,
    send: (message) => lobby.socket.send(message),
    connected: () => lobby.socket.connected(),
    // Host first, then the other participants. Without a match the list is empty.
    cards: () => (state.activeMatch ? [state.activeMatch.host, ...state.activeMatch.participants] : []),
    // A getter, so that a transport which the bridge sets or replaces later is still found.
    get botTransport() {
      return bridge.botTransport;
    },
    onBotRank: (botId, rank) => bridge.onBotRank(botId, rank),
    onBoard: (sample, card) => bridge.onOpponentBoard(sample, card),
    onIntel: (intel, card) => bridge.onOpponentIntel(intel, card),
    onAttack: (attack, context) => bridge.onAttack(attack, context),
    onAttackResult: (result, context) => bridge.onAttackResult(result, context),
    onAttackNotice: (notice) => bridge.onAttackNotice(notice),
  });
}

/**
 * `room` is taken out at once and its methods are passed on directly, so it must exist by now. The
 * stream, the statuses and the challenges themselves are looked up inside the callbacks.
 */
export function connectChallenges(lobby: LobbyContext): VersusChallenges {
  const { bridge, state, room } = lobby;
  return createVersusChallenges({
    environment: bridge.environment,
    user: lobby.user,
    request: lobby.request,
    active: () => isOnline(lobby),
    mode: () => state.experienceMode,
    refused: () => bridge.accountState() === 'rejected',
    content: () => state.selectedContent,
    selectMode: lobby.setExperienceMode,
    // The start screen comes up only if all three hold: the lobby is closed, the friend can be
    // invited and no room is hosted. Otherwise the player stays where they are, and the room alone
    // decides the answer.
    prepareFriendLobby(friend, mode) {
      // The notice reaches the player on any screen, and the lobby lives on the start screen.
      if (!state.open && canInviteVersusPlayer(friend) && !lobby.challenges.hosted())
        bridge.showStartScreen();
      return room.prepareFriendLobby(friend, mode);
    },
    inviteToOpenLobby: room.inviteToOpenLobby,
    onSelectionReset: room.onSelectionReset,
    onPreaccepted: room.onPreaccepted,
    onChange: room.mirrorHosted,

    // The match is stored before the stream takes it in, so that a card looked up meanwhile comes
    // from the new participants. The game hears of it last, with both up to date.
    onMatchUpdate(challenge) {
      state.activeMatch = challenge;
      lobby.stream.ingest(challenge);
      bridge.onMatchUpdate(challenge);
    },
    // By the time the game is told, the shared state no longer holds the match, so the challenge
    // goes along as the argument.
    onMatchExit(challenge) {
      lobby.stream.reset();
      state.activeMatch = null;
      bridge.onMatchExit(challenge);
    },
    // A result leaves `state.activeMatch` and the stream as they are; the exit clears them.
    onMatchResult(challenge) {
      bridge.onMatchResult(challenge);
      lobby.statuses.scheduleSync();
    },

    // The arrows look the bridge's member up at each call and keep its `this`; passing
    // `bridge.language` itself would do neither.
    language: () => bridge.language(),
    controlsGuide: (mode) => bridge.controlsGuide(mode),
    contentSummary: (content) => bridge.contentSummary(content),
    contentName: (content) => bridge.contentName(content),
    contentImage: (content) => bridge.contentImage(content),
    worlds: () => bridge.worlds(),
    gameplayActive: () => bridge.gameplayActive(),
    inMatch: () => bridge.inMatch(),
    // An open lobby dialog claims every press except 'turn', without asking the bridge. For
    // 'turn', or with no dialog open, the bridge decides.
    isPressUsed: (press) => (press !== 'turn' && isAsking(state)) || bridge.isPressUsed(press),
    botScores: () => bridge.botScores(),
    ownRank: () => lobby.stream.ownRank(),
    navigate: () => bridge.navigate(),
    confirm: () => bridge.confirm(),
    playDeathSound: () => bridge.playDeathSound(),
    onRulesUpdated: () => bridge.onChallengeRulesUpdated(),
    onInvitationReceived: (challenge) => bridge.onInvitationReceived(challenge),
    onRoomActive: (active, challenge) => bridge.onChallengeRoomActive(active, challenge),
    onFocus: (active) => bridge.onNotificationFocus(active),
    onStarted: (challenge) => bridge.onChallengeStarted(challenge),
    onWorldStarted: (challenge) => bridge.onWorldStarted(challenge),
    onMatchEliminated: (challenge) => bridge.onMatchEliminated(challenge),
  });
}

export function connectSocket(lobby: LobbyContext): SocialRealtime {
  const { bridge, state, statuses, challenges, stream } = lobby;
  const { environment } = bridge;
  return createSocialRealtime({
    environment,
    user: lobby.user,
    request: lobby.request,
    // Comparing with `false` means that an environment which doesn't tell its network state counts
    // as online.
    active: () => isOnline(lobby) && bridge.operational() && environment.navigator.onLine !== false,
    isInMatch: () => state.activeMatch?.state === 'started',
    // The known revision starts at -1, so even revision 0 brings a first sync. Later, with 7
    // known, another 7 is ignored and 8 schedules one.
    onChange(revision) {
      if (revision > state.socialRevision) statuses.scheduleSync();
    },
    // Changes may have been missed while there was no connection, so all three catch up now and
    // don't wait for the next message.
    onReady() {
      stream.reconnect();
      statuses.scheduleSync();
      challenges.invalidate();
    },
    onRefresh: statuses.scheduleSync,
    onChallengeChange: () => challenges.invalidate(),
    onPresenceChange: statuses.presenceChanged,
    onStream: (message) => stream.handle(message),
    onQuickMessage: lobby.quick.receiveQuickMessage,
    onRankUpdate: (packet) => bridge.onRankUpdate(packet),
    onState: (connected) => bridge.onConnectionState(connected),
  });
}

/**
 * Whether there is a banner is settled once, here. Callers have to expect null.
 */
export function connectBanner(lobby: LobbyContext) {
  const { bridge } = lobby;
  if (!bridge.mainMenuActive) return null;
  return createOnlineFriendsBanner({
    environment: bridge.environment,
    host: bridge.host,
    user: lobby.user,
    language: () => bridge.language(),
    request: lobby.request,
    authenticated: lobby.session.usable,
    menuActive: () => bridge.mainMenuActive?.() ?? false,
    onVisibilityChange: (visible) => bridge.onFriendsBannerVisibilityChange?.(visible),
    openFriends(mode) {
      bridge.confirm();
      lobby.shell.open({ view: 'friends', mode });
    },
    canInvite: canInviteVersusPlayer,
    invitationBlockedHint: (friend) => lobby.t(refusalKey(friend)),
    inviteFriend: lobby.room.prepareFriendLobby,
  });
}
