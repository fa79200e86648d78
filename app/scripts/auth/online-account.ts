/*
 * Finds out by a small backend request whether the signed-in player's account is accepted online.
 * validate starts a check or joins the pending one for the same account, check sorts the answer,
 * and setState records the verdict, refreshes the mode button and wakes the lobby on a new
 * acceptance. A verdict holds only for the key it was given to, which is compared anew at each
 * reading.
 */
import { isRecord } from '../rules/is-record';
import type {
  OnlineAccountState,
  VersusOnlineAuthSession,
  VersusOnlineAuthSessionDeps,
} from '../versus/online-account-types';

const UNAUTHORIZED = 401;
/** The lobby waits for the check, and no other begins before it has ended. */
const CHECK_LIMIT_MS = 15_000;

/** The service is busy or starting again, or a proxy answers for it. */
const isPassingTrouble = (status: number): boolean => status === 429 || status >= 500;

export function createVersusOnlineAuthSession(deps: VersusOnlineAuthSessionDeps): VersusOnlineAuthSession {
  let state: OnlineAccountState = 'signed-out';
  let authenticatedKey = '';
  let pending: { key: string; outcome: Promise<boolean> } | null = null;

  // Player 'ana' at revision 1 gives 'ana:1'. A raised revision changes the key, so an earlier
  // acceptance lapses without being reset. Empty means that nobody is signed in.
  function accountKey(): string {
    const sub = deps.getUser()?.sub;
    return sub ? `${sub}:${deps.getRevision()}` : '';
  }

  const accepted = (): boolean => authenticatedKey !== '' && authenticatedKey === accountKey();

  /** The lobby shows its own failures. */
  const syncLobby = (force: boolean): void =>
    void Promise.resolve(deps.getLobby()?.syncSession?.(force)).catch(() => {});

  function setState(next: OnlineAccountState, key = ''): void {
    // Has to be worked out before the assignments below overwrite what it compares. Accepting the
    // same key again doesn't force another sync.
    const newlyAccepted = next === 'authenticated' && (state !== next || authenticatedKey !== key);
    state = next;
    authenticatedKey = next === 'authenticated' ? key : '';
    deps.updateModeButton();
    if (newlyAccepted) syncLobby(true);
  }

  function invalidate(): void {
    setState(deps.getUser() ? 'rejected' : 'signed-out');
    const lobby = deps.getLobby();
    if (lobby?.preparing?.()) lobby.completePreparation?.(false);
    else lobby?.close?.();
    syncLobby(false);
  }

  /** A check that the service never judged says nothing about an accepted account, and must not end its match. */
  function noteUnanswered(): void {
    if (accepted()) deps.updateModeButton();
    else setState('unavailable');
  }

  function noteFailure(error: unknown): void {
    const { status, code } = isRecord(error) ? error : { status: 0, code: '' };
    if (status === UNAUTHORIZED) {
      invalidate();
    } else if (code === 'STEAM_AUTH_UNAVAILABLE') {
      setState('steam-unavailable');
      deps.getLobby()?.setPreparationFailureReason?.('steam');
    } else {
      noteUnanswered();
    }
  }

  async function check(key: string): Promise<boolean> {
    let response: Response;
    try {
      response = await deps.fetch(`${deps.endpoint}/social/users?limit=1`, {
        authInteractive: false,
        answerWithinMs: CHECK_LIMIT_MS,
      });
    } catch (error) {
      if (key === accountKey()) noteFailure(error);
      return false;
    }
    // The player or credential may have changed during the request; the old answer must not judge
    // the new account.
    if (key !== accountKey()) return false;
    if (response.ok) setState('authenticated', key);
    else if (response.status === UNAUTHORIZED) invalidate();
    else if (isPassingTrouble(response.status)) noteUnanswered();
    else setState('unavailable');
    return response.ok;
  }

  async function validate({ force = false } = {}): Promise<boolean> {
    const key = accountKey();
    if (!key) {
      setState('signed-out');
      return false;
    }
    if (!deps.isOnlineAvailable()) {
      deps.updateModeButton();
      return false;
    }
    if (!force && accepted()) return true;
    // Even a forced call joins a check that is under way for this key.
    if (pending?.key === key) return pending.outcome;
    // An accepted account stays accepted while it is checked again.
    if (!accepted()) setState('checking');
    const own = { key, outcome: check(key) };
    pending = own;
    try {
      return await own.outcome;
    } finally {
      // A check for another key may have taken this place meanwhile, and it must stay.
      if (pending === own) pending = null;
    }
  }

  return {
    get state() {
      return state;
    },
    authenticated: () => accepted() && deps.isOnlineAvailable(),
    setState,
    invalidate,
    validate,
  };
}
