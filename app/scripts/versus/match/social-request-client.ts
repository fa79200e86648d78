/*
 * Stands between the lobby and `send`. A request is sorted into a scope, refused here while that
 * scope cools down, and otherwise sent with one signal that joins the time limit, the account and
 * the caller. In the shared `catch`, a 429 starts a cool-down and a 401 is reported, but only if
 * the account is still the one the request began with. The map of cool-downs is the state that
 * requests share.
 */
import { isRecord } from '../../rules/is-record';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { withinTime } from '../../runtime/time-limit';
import type { ChallengeRequestOptions } from '../challenges/challenge-types';
import { socialRetryDelay } from '../stream/socket/social-retry';

const TIME_LIMIT_MS = 15_000;
const UNAUTHORIZED = 401;
const TOO_MANY_REQUESTS = 429;

const SCOPES = ['read', 'connection', 'match', 'write'] as const;
/** The service limits each kind of request on its own, so that a busy lobby never holds up a match. */
type RateLimitScope = (typeof SCOPES)[number];

/**
 * Named without the `bot_` prefix, which `scopeOf` removes before it looks here.
 */
const MATCH_ACTIONS = new Set([
  'reset',
  'heartbeat',
  'eliminate',
  'forfeit',
  'choose_world',
  'ready_world',
  'controls_close',
  'level_finish',
  'level_complete',
]);

export interface SocialRequestOptions extends Omit<ChallengeRequestOptions, 'method' | 'body'> {
  method?: string;
  /** Sent as JSON. */
  body?: object;
  cache?: RequestCache;
  /** With the credential that is held now, even if it is given back meanwhile. */
  lastWord?: boolean;
}

export interface LobbySocialRequestDeps
  extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout' | 'performance'> {
  /** A refusal fails with `status`, `code`, `retryAfterMs` and `rateLimitScope`. */
  send(path: string, options: SocialRequestOptions): Promise<unknown>;
  /** Rises, and the signal aborts, whenever the account or its credentials change. */
  accountEpoch(): number;
  accountSignal(): AbortSignal;
  onAuthRejected(): void;
}

/** Gives the lobby's requests a time limit, ties them to the account, and obeys the service's rate limits. */
export interface LobbySocialRequestClient {
  request(path: string, options?: SocialRequestOptions): Promise<unknown>;
  clearRateLimits(): void;
}

/**
 * The query is cut off before the route is compared. A POST to `/social/challenges?x` is `match`
 * for `bot_level_complete` and `write` for `accept`. The method is asked first, so a GET is a read
 * on any route.
 */
function scopeOf(path: string, { method = 'GET', body }: SocialRequestOptions): RateLimitScope {
  const [route] = path.split('?');
  if (method.toUpperCase() === 'GET' || route === '/social/status') return 'read';
  if (route === '/social/realtime' || route === '/social/presence') return 'connection';
  const action = isRecord(body) && typeof body.action === 'string' ? body.action.replace(/^bot_/, '') : '';
  return route === '/social/challenges' && MATCH_ACTIONS.has(action) ? 'match' : 'write';
}

const namedError = (name: string, message: string): Error => Object.assign(new Error(message), { name });
const abortError = (): Error => namedError('AbortError', 'Social request aborted');

export function createLobbySocialRequestClient(deps: LobbySocialRequestDeps): LobbySocialRequestClient {
  // Holds the end of each cool-down on the performance clock. A scope without an entry gives zero
  // or less, which means free.
  const coolsDownUntil = new Map<RateLimitScope, number>();
  const coolDownLeft = (scope: RateLimitScope): number =>
    (coolsDownUntil.get(scope) ?? 0) - deps.performance.now();

  function coolDown(refusal: Record<string, unknown>, ownScope: RateLimitScope): void {
    // The service may name another scope than the request's own; an unknown or missing name falls
    // back to that one.
    const scope = SCOPES.find((name) => name === refusal.rateLimitScope) ?? ownScope;
    // A new refusal never shortens a wait: with 5000 ms left and a new delay of 1000 ms, 5000
    // stays.
    const waitMs = Math.max(coolDownLeft(scope), socialRetryDelay(0, refusal));
    coolsDownUntil.set(scope, deps.performance.now() + waitMs);
    // Written back onto the error, so the caller learns the scope and the wait that really apply.
    refusal.rateLimitScope = scope;
    refusal.retryAfterMs = waitMs;
  }

  /** Answers at once when the signal aborts, whether or not the request heeds it. */
  function sendUntilAborted(path: string, options: SocialRequestOptions, signal: AbortSignal) {
    return new Promise((resolve, reject) => {
      // A throw in here rejects the promise, and nothing is sent.
      if (signal.aborted) throw abortError();
      signal.addEventListener('abort', () => reject(abortError()), { once: true });
      // If the abort came first, the promise is settled already and a late answer is ignored.
      deps.send(path, { ...options, cache: 'no-store', signal }).then(resolve, reject);
    });
  }

  async function request(path: string, options: SocialRequestOptions = {}): Promise<unknown> {
    const epoch = deps.accountEpoch();
    const scope = scopeOf(path, options);
    const retryAfterMs = coolDownLeft(scope);
    if (retryAfterMs > 0) {
      const refusal = { status: TOO_MANY_REQUESTS, code: 'RATE_LIMIT', rateLimitScope: scope, retryAfterMs };
      // Looks like the service's own refusal, so callers handle both alike. It is thrown outside
      // the `try`, so it doesn't lengthen the cool-down.
      throw Object.assign(new Error('Social requests are cooling down'), refusal);
    }

    const own = new AbortController();
    // Aborting this one detaches the listeners that tie `own` to the other signals.
    const links = new AbortController();
    let timeLimit: AbortSignal | undefined;
    try {
      return await withinTime(deps, TIME_LIMIT_MS, (limit) => {
        timeLimit = limit;
        for (const signal of [limit, deps.accountSignal(), options.signal]) {
          // A signal that has aborted already fires no further event, so it has to be asked
          // directly.
          if (signal?.aborted) own.abort();
          else signal?.addEventListener('abort', () => own.abort(), { signal: links.signal });
        }
        return sendUntilAborted(path, options, own.signal);
      });
    } catch (error) {
      // Must come first: the limit aborts `own` as well, so the error in hand may be a plain
      // `AbortError`.
      if (timeLimit?.aborted) throw namedError('TimeoutError', 'Social request timed out');
      // After a change of account or an abort, the refusal must neither slow down nor sign out
      // whoever is here now.
      if (isRecord(error) && epoch === deps.accountEpoch() && !own.signal.aborted) {
        if (error.status === TOO_MANY_REQUESTS) coolDown(error, scope);
        if (error.status === UNAUTHORIZED) deps.onAuthRejected();
      }
      throw error;
    } finally {
      // Needed after a success too. The account's signal outlives the request, and its listeners
      // would pile up.
      links.abort();
    }
  }

  return { request, clearRateLimits: () => coolsDownUntil.clear() };
}
