/**
 * Owns the player's invitations and rooms. The server's snapshots are the only truth:
 * every decision is sent there, and all that the player sees is derived from what comes back.
 */
import { usesEscapeBackKey } from '../../i18n/back-key';
import { GOLD_STATUS_EVENT } from '../../rules/versus/piece-choice';
import type { Challenge, ChallengeGameMode } from '../../rules/wire/challenge';
import { extendPorts } from '../../runtime/extend-ports';
import { forgetMatch } from '../../runtime/lobby-window';
import { takeLeftMatch } from '../match/session/left-match';
import { createChallengeConnection } from './challenge-connection';
import { createChallengeIntake } from './challenge-intake';
import { createChallengeLaunch } from './challenge-launch';
import { createChallengeMutations } from './challenge-mutations';
import { createChallengeStart } from './challenge-start';
import { type ChallengeContext, createAccountState, createChallengeQueries } from './challenge-state';
import { challengeText } from './challenge-text';
import type { ChallengeBridge, VersusChallenges } from './challenge-types';
import type { ChallengeCollaborators } from './collaborators';
import { type ChallengeNotice, createChallengeNotice } from './notice/challenge-notice';

/**
 * The tick bounds how long a change of account can go unnoticed when nothing else reports it,
 * since both the account check and the inbox poll hang on it.
 */
const TICK_MS = 1000;

/**
 * Wires the modules around one context and two lifetimes: the service's own, which ends at
 * `release`, and the account's, which is replaced whenever the player changes. The modules refer
 * to each other in a circle, so some references are wrapped in functions and resolved when they
 * are called.
 */
export function createChallengeService(
  bridge: ChallengeBridge,
  collaborators: ChallengeCollaborators,
): VersusChallenges {
  const { environment } = bridge;
  const { window, document } = environment;
  const lifetime = new window.AbortController();
  // An aborted controller can't be used again, so each account gets a new one, and work begun for
  // the former player keeps seeing its own signal as aborted.
  let accountLifetime = new window.AbortController();
  let account = createAccountState(null, null, accountLifetime.signal);
  let isLeavingMatch = false;

  // `match` is created last, and reading it earlier would throw. The arrow puts that off, so no
  // factory below may call `canPlay` while the service is still being built.
  const canPlay = (id: string): boolean => match.canPlay(id);
  const context: ChallengeContext = {
    ...createChallengeQueries(bridge.environment, () => account, canPlay),
    bridge,
    pieces: collaborators.pieces,
    competitiveLevel: collaborators.competitiveLevel,
    // Handed over as a function because the record itself is replaced. A module that kept the
    // object would go on writing into the former player's state.
    account: () => account,
    checkAccount,
    canPlay,
    t,
    publish,
  };

  // The notice needs the mutations and the worlds, and the mutations need the notice's
  // `closeRoom`. The arrows break this circle: they look up `mutations` and `worlds` at the moment
  // of the call.
  const notice: ChallengeNotice = createChallengeNotice(context, {
    mutate: (id, decision, options) => mutations.mutate(id, decision, options),
    changePiece: (direction, challenge) => mutations.changePiece(direction, challenge),
    keysAreTaken: () => worlds.visible() || bridge.gameplayActive(),
  });
  const launch = createChallengeLaunch(context, notice);
  const { ingest, forget } = createChallengeIntake(context, { notice, launch, passOn });
  const connection = createChallengeConnection(context, { ingest, forget, onSessionReset });
  const mutations = createChallengeMutations(context, { connection, ingest, closeRoom: notice.closeRoom });
  const start = createChallengeStart(context, connection, mutations.mutate);
  const send = connection.sendMatchAction;
  const worlds = collaborators.createWorlds(
    extendPorts(bridge, { send, serverNow: context.serverNow, cancelSelection: start.cancelSelection }),
  );
  const match = collaborators.createMatch(
    extendPorts(bridge, {
      send,
      // Only the match that is played reaches the picker: a late result of an earlier one can't replace its world.
      onUpdate(challenge: Challenge) {
        worlds.ingest(challenge);
        bridge.onMatchUpdate(challenge);
      },
      onEliminated: (challenge: Challenge) => bridge.onMatchEliminated(challenge),
      onResult: (challenge: Challenge) => bridge.onMatchResult(challenge),
      onExit(challenge: Challenge | null) {
        bridge.onMatchExit(challenge);
        // A player who called the match off knows it already, so the notice is for the others. An
        // exit without a challenge stops here too, as null has no state 'cancelled'.
        if (challenge?.state !== 'cancelled' || start.hasCancelled(challenge.id)) return;
        notice.tell(challenge.gameMode === 'coop' ? 'cancelled co-op' : 'cancelled');
      },
      onMissed(challenge: Challenge) {
        // Whoever was to choose the first world may still have it open.
        worlds.ingest(challenge);
        bridge.onMatchExit(challenge);
        notice.tell('missed');
      },
    }),
  );

  const textFor = (mode: ChallengeGameMode | null | undefined, key: string): string =>
    challengeText(key, {
      coop: mode === 'coop',
      language: bridge.language(),
      escapeGoesBack: usesEscapeBackKey(window),
    });

  // Words follow the mode of the notice, not of the lobby: a co-op invitation reads as co-op even
  // while the lobby stands on versus. The `t` that the service returns uses the lobby's mode
  // instead.
  function t(key: string): string {
    return textFor(notice.mode(), key);
  }

  // A request may settle after the release, so the check keeps late answers from drawing the
  // notice or calling the lobby again.
  function publish(): void {
    if (lifetime.signal.aborted) return;
    notice.render();
    bridge.onChange();
  }

  function passOn(challenge: Challenge): void {
    match.ingest(challenge);
    worlds.syncInitial(challenge);
  }

  function onSessionReset(): void {
    notice.forgetCurrent();
    bridge.onSelectionReset();
  }

  // Aborts before anything is reset, so that waiting work finds its signal fired. The record
  // itself stays in place; both callers put a new one there afterwards.
  function endAccount(): void {
    accountLifetime.abort();
    mutations.stopErrorTimer();
    launch.reset();
    notice.reset();
  }

  // Compares the lobby's present user with the account held here and, if they differ, takes the
  // old one down before the new one is set up. Returns true just when the account was replaced.
  function checkAccount(): boolean {
    // The game that stops below tells the lobby, which asks again.
    if (lifetime.signal.aborted || isLeavingMatch) return false;
    // An inactive lobby counts as nobody signed in, even if it still names a user.
    const playerId = (bridge.active() && bridge.user()?.sub) || null;
    if (playerId === account.playerId) return false;
    // Worked out now because the old id is gone once the record is replaced. Going from 'a' to
    // nobody with the credential refused counts; going from 'a' straight to 'b' doesn't.
    const isRefused = account.playerId !== null && playerId === null && bridge.refused();
    // The service takes nothing more of the player's game, and no result or level of it would ever lead on.
    isLeavingMatch = true;
    try {
      if (match.joined()) match.exit();
    } finally {
      isLeavingMatch = false;
    }
    match.reset();
    forgetMatch(window);
    worlds.reset();
    // First: the player's own game would wait for a match that begins in the room.
    endAccount();
    notice.closeRoom();
    accountLifetime = new window.AbortController();
    account = createAccountState(
      playerId,
      playerId && environment.crypto.randomUUID(),
      accountLifetime.signal,
    );
    bridge.onSelectionReset();
    if (playerId && takeLeftMatch(environment.windowStore, playerId)) notice.tell('left');
    if (isRefused) notice.tell('sign-in ended');
    publish();
    return true;
  }

  // A new account starts with no records, so its inbox is asked for at once instead of at the next
  // due poll.
  function sync(): void {
    if (checkAccount()) connection.invalidate();
  }

  // Answers false without sending anything when no room is held or it isn't open on screen.
  async function decideInRoom(action: 'ready' | 'leave'): Promise<boolean> {
    const room = notice.current();
    return room !== null && notice.roomOpen() && mutations.mutate(room.id, { action });
  }

  function onGoldStatus(event: Event): void {
    const { detail } = event as Event & { detail?: { playerId: string; gold: boolean | null } };
    if (!detail || detail.playerId !== bridge.user()?.sub) return;
    // The hosted room goes before the one in the notice. If a piece is given up, the handler ends
    // here; otherwise, as with a status of true or null, the screens are redrawn and the inbox is
    // fetched.
    if (detail.gold === false && mutations.giveUpGoldPiece(context.hosted() ?? notice.current())) return;
    publish();
    connection.invalidate();
  }

  function onVisibilityChange(): void {
    if (!document.hidden) connection.invalidate();
  }

  // The account is checked before the poll, so that the poll already runs for the player who is
  // signed in now.
  const ticker = environment.startInterval(() => {
    sync();
    connection.poll();
  }, TICK_MS);
  const { signal } = lifetime;
  window.addEventListener(GOLD_STATUS_EVENT, onGoldStatus, { signal });
  window.addEventListener('online', connection.invalidate, { signal });
  document.addEventListener('visibilitychange', onVisibilityChange, { signal });

  return {
    t: (key) => textFor(bridge.mode(), key),
    hosted: context.hosted,
    busy: context.busy,
    // Other actions can hold the host's lane as well; 'create' alone means that an invitation is
    // on its way.
    sending: () => account.lanes.get('host') === 'create',
    error: () => account.error,
    connectionError: () => account.connectionError,
    match,
    worlds,
    release() {
      if (signal.aborted) return;
      // Comes before the resets below: from here on `publish` does nothing and `checkAccount`
      // answers false, whatever those resets call back. It also removes the three window and
      // document listeners.
      lifetime.abort();
      environment.cancelInterval(ticker);
      connection.release();
      endAccount();
      // The empty record carries the signal that has just been aborted, so whatever is still begun
      // with it stops at its first check.
      account = createAccountState(null, null, signal);
      match.reset();
      worlds.reset();
      notice.release();
    },
    botAction: start.botAction,
    readyWorld: start.readyWorld,
    closeControls: start.closeControls,
    send: mutations.send,
    cancel: mutations.cancel,
    changePiece: mutations.changePiece,
    configure: mutations.configure,
    start: start.start,
    remove: mutations.remove,
    ready: () => decideInRoom('ready'),
    leave: () => decideInRoom('leave'),
    refresh: connection.refresh,
    invalidate: connection.invalidate,
    serverNow: context.serverNow,
    sync,
    refreshLanguage() {
      notice.render();
      match.refreshLanguage();
      worlds.refreshLanguage();
    },
    friendOnline: notice.friendOnline,
    focused: () => notice.focused() || notice.roomOpen() || match.visible() || worlds.visible(),
    handleGamepad(pad, now, edge) {
      // While a game runs the pad belongs to it, except when the world picker is open.
      if (bridge.gameplayActive() && !worlds.visible()) return false;
      // The order is the priority: `some` stops at the first layer that takes the frame, so the
      // later ones don't see that press.
      return [worlds, notice, match].some((layer) => layer.handleGamepad(pad, now, edge));
    },
  };
}
