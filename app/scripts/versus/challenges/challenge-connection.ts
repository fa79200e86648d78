/** The way to `/social/challenges`: the client session, the server's clock, the inbox and the match's actions. */
import type {
  Challenge,
  ChallengeAnswer,
  ChallengeInbox,
  ChallengeResetAnswer,
} from '../../rules/wire/challenge';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import { awaitsReply, failureOf, waitsInRoom } from './challenge-rules';
import type { AccountState, ChallengeContext } from './challenge-state';
import type { ChallengeRequestOptions, SendMatchAction } from './challenge-types';

const PATH = '/social/challenges';
/**
 * Calls to `invalidate` within this window share one refresh.
 */
const FETCH_DELAY_MS = 80;
const POLL_WHILE_WAITING_MS = 5000;
const POLL_MS = 10_000;

/**
 * What the connection hands over once an answer is in. It decides whether a snapshot may be used
 * at all, and leaves judging its revision to whoever ingests it.
 */
export interface ChallengeConnectionPorts {
  ingest(challenge: Challenge): void;
  /** The server no longer lists the challenge. */
  forget(challengeId: string): void;
  onSessionReset(): void;
}

export interface ChallengeConnection {
  /** One request of this account; its answer sets the clock. */
  post(account: AccountState, body: Record<string, unknown>): Promise<Partial<ChallengeAnswer>>;
  /** Introduces this page to the server, once for each account. Nothing may be sent before. */
  ensureSession(): Promise<boolean>;
  sendMatchAction: SendMatchAction;
  refresh(): Promise<void>;
  invalidate(): void;
  /** Refreshes when the inbox is due. */
  poll(): void;
  release(): void;
}

export function createChallengeConnection(
  context: ChallengeContext,
  ports: ChallengeConnectionPorts,
): ChallengeConnection {
  const { bridge } = context;
  const { environment } = bridge;
  const now = () => environment.performance.now();
  let fetchTimer: TimerHandle | null = null;

  // Each answer passes through here, so each one can set the clock. `options` comes after the
  // account's signal, so a caller may replace that signal. An answer without a finite
  // `serverTimeMs` leaves the last offset standing.
  async function request<Answer extends { serverTimeMs: number }>(
    account: AccountState,
    options: ChallengeRequestOptions,
  ): Promise<Partial<Answer>> {
    const sentAt = now();
    const answer = ((await bridge.request(PATH, { signal: account.signal, ...options })) ??
      {}) as Partial<Answer>;
    const serverTime = answer.serverTimeMs ?? Number.NaN;
    // Takes the server's time as read halfway between sending and receiving. Sent at 1000 and
    // answered at 1200, a server time of 501,100 gives 501,100 - 1100 = 500,000, which added to
    // the local clock yields server time.
    if (Number.isFinite(serverTime)) account.clockOffset = serverTime - (sentAt + now()) / 2;
    return answer;
  }

  async function resetSession(account: AccountState): Promise<boolean> {
    try {
      const body = { action: 'reset', sessionId: account.sessionId };
      const { ignoredIds } = await request<ChallengeResetAnswer>(account, { method: 'POST', body });
      if (account.signal.aborted) return false;
      // These ids outlive the clearing below, so that `takeInbox` keeps skipping them when the
      // server still lists them.
      for (const id of ignoredIds ?? []) account.ignored.add(id);
      account.records.clear();
      account.ruleVisuals.clear();
      account.hostedId = null;
      account.sendAttempt = null;
      ports.onSessionReset();
      account.sessionReset = true;
      return true;
    } catch (error) {
      const { name, status } = failureOf(error);
      // An abort or a 401 leaves no message. Whatever the failure, `sessionReset` stays false, so
      // the next `ensureSession` tries again.
      if (name !== 'AbortError' && status !== 401) account.connectionError = context.t('connectionError');
      return false;
    } finally {
      account.lanes.delete('session');
      // Counted at the start and again here, so that a list fetched across either moment is
      // recognised as raced in `refresh`.
      account.mutations++;
      account.pendingReset = null;
      if (!account.signal.aborted) context.publish();
    }
  }

  async function ensureSession(): Promise<boolean> {
    context.checkAccount();
    const account = context.account();
    if (!account.playerId) return false;
    if (account.sessionReset) return true;
    // Callers that arrive during a reset share its promise instead of sending a second one.
    if (account.pendingReset) return account.pendingReset;
    account.lanes.set('session', 'reset');
    account.mutations++;
    account.connectionError = '';
    const reset = resetSession(account);
    // `resetSession` sets this field back to null in its `finally`. That can't run before this
    // assignment, because an `await` always comes first.
    account.pendingReset = reset;
    context.publish();
    return reset;
  }

  const listIn = ({ hosted, incoming }: Partial<ChallengeInbox>): Challenge[] =>
    [hosted, ...(incoming ?? [])].filter((challenge) => challenge != null);

  /** The room may be older than the player's last decision. That it has closed still holds, however fast they decide. */
  function takeClosedRooms(account: AccountState, inbox: Partial<ChallengeInbox>): void {
    for (const challenge of listIn(inbox)) {
      if (challenge.state !== 'waiting' && account.records.has(challenge.id)) ports.ingest(challenge);
    }
    context.publish();
  }

  function takeInbox(account: AccountState, inbox: Partial<ChallengeInbox>): void {
    const { hosted } = inbox;
    const listed = listIn(inbox).filter(({ id }) => !account.ignored.has(id));
    // The keys are copied, so that `ports.forget` may delete records while the loop runs.
    for (const id of [...account.records.keys()]) {
      if (!listed.some((challenge) => challenge.id === id)) ports.forget(id);
    }
    // Compares by identity: `listed` holds the very object `hosted` unless its id is ignored, and
    // then the player counts as hosting nothing.
    account.hostedId = hosted && listed.includes(hosted) ? hosted.id : null;
    for (const challenge of listed) ports.ingest(challenge);
    context.publish();
  }

  // Only one fetch runs at a time for an account. A call that comes during one sets `fetchAgain`,
  // and the running fetch then schedules another on its way out.
  async function refresh(): Promise<void> {
    context.checkAccount();
    const account = context.account();
    if (!account.playerId || environment.navigator.onLine === false) return;
    // Noted before the reset, so that a failing one waits for the next poll too.
    account.refreshedAt = now();
    if (!(await ensureSession()) || account.signal.aborted) return;
    if (account.fetching) {
      account.fetchAgain = true;
      return;
    }
    account.fetching = true;
    account.refreshedAt = now();
    // Noted right before the GET. If it reads 4 here and a decision raises it to 5 before the
    // answer, the list may lack that decision, so only closed rooms are taken from it and a new
    // fetch is scheduled.
    const { mutations } = account;
    // The next snapshot makes up for whatever a failed fetch missed.
    const inbox = await request<ChallengeInbox>(account, { method: 'GET' }).catch(() => null);
    if (account.signal.aborted) return;
    const raced = inbox !== null && mutations !== account.mutations;
    if (raced || account.fetchAgain) invalidate();
    account.fetching = false;
    account.fetchAgain = false;
    if (raced) takeClosedRooms(account, inbox);
    else if (inbox) takeInbox(account, inbox);
  }

  function invalidate(): void {
    if (context.account().signal.aborted) return;
    // The first call fixes the moment; later ones don't push it back, so a steady run of calls
    // can't put the refresh off forever.
    fetchTimer ??= environment.startTimeout(() => {
      fetchTimer = null;
      void refresh();
    }, FETCH_DELAY_MS);
  }

  return {
    ensureSession,
    refresh,
    invalidate,
    post: (account, body) => request<ChallengeAnswer>(account, { method: 'POST', body }),
    // Takes no lane and doesn't touch `mutations`, so match actions neither block each other nor
    // spoil a running fetch. Failures reach the caller; `undefined` means that the account was
    // given up meanwhile. `data` is spread last and may replace the fields before it.
    async sendMatchAction(action, challengeId, { data, ...options } = {}) {
      const account = context.account();
      const body = { action, challengeId, sessionId: account.sessionId, ...data };
      const { challenge } = await request<ChallengeAnswer>(account, { method: 'POST', body, ...options });
      if (account.signal.aborted) return undefined;
      if (!challenge) throw new Error('Missing match snapshot');
      ports.ingest(challenge);
      context.publish();
      return challenge;
    },
    poll() {
      const { records, playerId, refreshedAt } = context.account();
      const somethingWaits =
        context.hosted()?.state === 'waiting' ||
        [...records.values()].some((held) => awaitsReply(held, playerId) || waitsInRoom(held, playerId));
      // With 6000 ms since the last refresh, a waiting room or invitation makes the inbox due
      // (5000), while an idle player waits on until 10,000.
      if (now() - refreshedAt >= (somethingWaits ? POLL_WHILE_WAITING_MS : POLL_MS)) void refresh();
    },
    // Stops only the scheduled refresh. A request under way ends through its account's signal.
    release() {
      environment.cancelTimeout(fetchTimer);
      fetchTimer = null;
    },
  };
}
