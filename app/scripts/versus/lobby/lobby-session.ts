/*
 * Keeps the lobby's traffic tied to the account in use. Each `syncSession` compares the player and
 * the credential revision with those seen last, resets what depends on them, and then brings
 * banner, challenges, socket and presence up to date. A change raises `state.accountEpoch`, by
 * which late answers are recognised, and aborts the account's signal. A 401 on a presence request
 * sets `state.authRequired`, which holds presence back until the player connects again or the
 * account or its credentials change.
 */
import type { PresenceActivity, PresenceRequest } from '../../rules/wire/social';
import type { LobbyContext } from './lobby-context';
import { isUnauthorized } from './player-rules';
import { isRenewalDue } from './renewal';

export const PRESENCE_LEASE_MS = 35_000;

/** The account that the lobby works for, and its presence at the service. */
export interface LobbySession {
  authenticated(): boolean;
  /** Authenticated, and not refused since. */
  usable(): boolean;
  /** Fires when the account or its credentials change. */
  accountSignal(): AbortSignal;
  syncSession(force?: boolean): Promise<void>;
  /** After a 401: nothing more is sent until the player connects again. */
  requireAuth(): void;
  /** Signs in again, from the list's prompt. */
  connect(returnFocus: HTMLElement): Promise<void>;
  /** Runs the sign-in; a failure counts as a no. */
  authenticate(returnFocus: HTMLElement | null): Promise<boolean>;
  /** The player leaves the page, or is about to sign out. */
  withdraw(): void;
  release(): void;
}

export function createLobbySession(lobby: LobbyContext): LobbySession {
  const { bridge, state } = lobby;
  const { document, crypto, performance } = bridge.environment;
  // Stays the same across accounts, and names the same session when presence is reported and when
  // it is withdrawn.
  const sessionId = crypto.randomUUID();
  let account = new AbortController();
  let sessionUser: string | null = null;
  let sessionAuthRevision: number | null = null;
  let lastPresence = -Infinity;
  let lastPresenceActivity: PresenceActivity | null = null;
  let sessionBusy = false;

  const revision = () => bridge.authRevision?.() ?? null;
  const reachable = () => bridge.authenticated?.() ?? bridge.user() !== null;
  const activity = (): PresenceActivity => (bridge.activity() === 'playing' ? 'playing' : 'available');

  /** One lost request puts the service out of reach. That is no sign-out, and must not end a match. */
  const held = () =>
    sessionUser !== null &&
    bridge.user()?.sub === sessionUser &&
    revision() === sessionAuthRevision &&
    bridge.accountState() === 'authenticated' &&
    !state.authRequired;

  const authenticated = () => state.capturePlayer !== null || reachable() || held();

  // The counter moves before the abort, because abort listeners run at once and must already find
  // their request outdated.
  function abortAccount(): void {
    state.accountEpoch++;
    account.abort();
    account = new AbortController();
  }

  function restartTraffic(): void {
    abortAccount();
    lobby.socket.stop();
    // An outdated presence request leaves `sessionBusy` alone when it ends, so without this reset
    // no presence would go out again.
    state.authRequired = sessionBusy = false;
    lastPresence = -Infinity;
    lobby.statuses.reset();
    state.pending.clear();
  }

  function changeAccount(uid: string | null): void {
    lobby.ruleSync.discard();
    lobby.stream.reset();
    state.activeMatch = null;
    restartTraffic();
    sessionUser = uid;
    lastPresenceActivity = null;
    lobby.draft.resetSelection();
    lobby.list.forgetRows();
    lobby.clearRateLimits();
    lobby.quick.reload();
    lobby.players.reset();
    lobby.toast.clear();
    lobby.email.reset();
    if (state.open) lobby.list.search();
  }

  function changeCredentials(): void {
    restartTraffic();
    if (state.open) lobby.list.search(0, true);
    lobby.challenges.invalidate();
  }

  function followAccount(): void {
    // Must come before the new revision is noted, since `held` compares with the old one. If the
    // revision goes from 4 to 5 while the service is out of reach, the player no longer counts as
    // held and `uid` becomes null.
    const uid = authenticated() ? (lobby.user()?.sub ?? null) : null;
    const renewed = uid !== null && revision() !== sessionAuthRevision;
    sessionAuthRevision = revision();
    if (uid !== sessionUser) changeAccount(uid);
    else if (renewed) changeCredentials();
  }

  function requireAuth(): void {
    state.authRequired = true;
    lobby.socket.stop();
  }

  async function renewPresence(force: boolean): Promise<void> {
    if (sessionUser === null || state.authRequired || document.hidden || sessionBusy || !reachable()) return;
    const sent = activity();
    const now = performance.now();
    // A change from 'available' to 'playing' goes out at once, however recent the last report.
    // `force` skips this test but not the conditions above.
    const isDue = sent !== lastPresenceActivity || isRenewalDue(now, lastPresence, PRESENCE_LEASE_MS);
    if (!force && !isDue) return;

    const epoch = state.accountEpoch;
    // Set even if the request then fails, so an unchanged activity waits until it is due again. A
    // changed one is retried at the next sync, because `lastPresenceActivity` still holds the old
    // value.
    lastPresence = now;
    sessionBusy = true;
    try {
      await lobby.request('/social/presence', {
        method: 'POST',
        body: { sessionId, activity: sent } satisfies PresenceRequest,
      });
      if (epoch === state.accountEpoch) lastPresenceActivity = sent;
    } catch (error) {
      if (epoch === state.accountEpoch && isUnauthorized(error)) {
        requireAuth();
        lobby.render();
      }
    }
    // After a change of account the flag may belong to a newer request, so it is left alone.
    if (epoch !== state.accountEpoch) return;
    sessionBusy = false;
    // A sync during the request was turned away by `sessionBusy`; this one reports an activity
    // that changed meanwhile.
    if (activity() !== sent) void syncSession();
  }

  async function syncSession(force = false): Promise<void> {
    if (state.released || state.capturePlayer) return;
    try {
      if (!bridge.operational()) return lobby.socket.stop();
      if (state.preparation !== 'none') return;
      if (state.open && !authenticated()) lobby.shell.close();
      // Comes before the syncs below, so that they work for the new account.
      followAccount();
      lobby.banner?.sync();
      lobby.challenges.sync();
      lobby.socket.sync(force);
      await renewPresence(force);
    } catch (error) {
      console.error('Versus session sync failed', error);
    }
  }

  async function authenticate(returnFocus: HTMLElement | null): Promise<boolean> {
    try {
      // Without `await`, a rejected sign-in would pass by the `catch`.
      return await bridge.authenticate(returnFocus);
    } catch {
      return false;
    }
  }

  return {
    authenticated,
    usable: () => authenticated() && !state.authRequired,
    // Ask for it anew with each request: a signal that was kept stays aborted after a change.
    accountSignal: () => account.signal,
    syncSession,
    requireAuth,
    authenticate,

    async connect(returnFocus) {
      if (!(await authenticate(returnFocus))) return;
      // Cleared before the sync, which would otherwise send no presence.
      state.authRequired = false;
      await syncSession(true);
      if (state.open) lobby.list.search();
    },

    withdraw() {
      lobby.socket.stop();
      if (sessionUser === null) return;
      // Past the request client, whose signals and timers die with the page.
      bridge
        .request('/social/presence', {
          method: 'DELETE',
          body: { sessionId },
          keepalive: true,
          lastWord: true,
        })
        .catch(() => {});
    },

    release: abortAccount,
  };
}
