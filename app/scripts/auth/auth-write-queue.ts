import { type CopyStore, writeForGood } from '../runtime/board-copies';
import type { AuthenticatedBackendClient } from './authenticated-backend-client';
import {
  AUTH_WRITE_QUEUE_KEY,
  outlivesSignOut,
  type QueuedAuthWrite,
  readAuthWriteQueue,
} from './queued-writes';

export interface AuthWrite {
  queueType?: string;
  url: string;
  method?: string;
  body?: object;
}

export interface AuthWriteOptions extends Omit<AuthWrite, 'url'> {
  /** Whether the sign-in may open for this write. */
  interactive?: boolean;
}

export interface AuthWriteQueueDeps {
  persistentStore: CopyStore & Pick<Storage, 'getItem' | 'setItem'>;
  /** Empty for a guest. */
  currentSub(): string;
  /** Fails when a credential can't be had at the moment. */
  authHeader: AuthenticatedBackendClient['authHeader'];
  send: AuthenticatedBackendClient['request'];
  /** The backend has taken a write that had waited, and it has left the queue. */
  onConfirmed(write: QueuedAuthWrite, answer: unknown): void;
  /** Milliseconds since the epoch. */
  now(): number;
  random(): number;
}

/** Carries a player's writes to the backend, at once or as soon as it can be reached. */
export interface AuthWriteQueue {
  read(): QueuedAuthWrite[];
  write(queue: readonly QueuedAuthWrite[]): void;
  /** Does nothing for a guest. */
  enqueue(write: AuthWrite): void;
  /** Answers 202 with {queued: true} when the write can only be sent later. */
  writeJson(url: string, options?: AuthWriteOptions): Promise<Response>;
  /** Sends the player's waiting writes again. */
  flush(): Promise<void>;
}

const LONGEST_QUEUE = 80;
const MOST_RESENDS = 8;
/** A write that isn't answered by then waits, and those behind it go on. */
const ANSWER_LIMIT_MS = 15_000;
/** Too early, too often, too slow, or no credential: the same write may pass later. Any 5xx as well. */
const PASSING_REFUSALS = [401, 408, 425, 429];
/** These writes hold a whole record: whatever waits of an earlier one is out of date once a later one is taken. */
const WHOLE_RECORDS = ['userSettings', 'userProfile', 'userHelpers'];
/** What such a write is about. Of two about the same, only the later one need wait. */
const SUBJECTS: Record<string, ((body: Record<string, unknown>) => unknown) | undefined> = {
  userSettings: () => 'all',
  userCollectible: ({ cardId }) => cardId,
  contentVote: ({ worldId }) => worldId,
};

/** A proxy answers for the service. */
const STANDS_BEFORE_SERVICE = [502, 503, 504];

function isSameSubject(queueType: string, first: object, second: object): boolean {
  const subjectOf = SUBJECTS[queueType];
  return subjectOf !== undefined && subjectOf({ ...first }) === subjectOf({ ...second });
}

/** The card or level that the write says was won: there is no other way to get it back. Empty for any other write. */
function prizeOf({ userSub, queueType, body }: QueuedAuthWrite): string {
  const { cardId, levelKey, completed }: Record<string, unknown> = { ...body };
  if (queueType === 'userCollectible') return `${userSub} ${cardId}`;
  return queueType === 'userProgress' && completed ? `${userSub} ${levelKey}` : '';
}

/** The latest writes, and of the older ones the first about each prize: a sign-in may have run out months ago. */
function withinLimit(queue: readonly QueuedAuthWrite[]): readonly QueuedAuthWrite[] {
  const prizes = queue.map(prizeOf);
  const latest = queue.length - LONGEST_QUEUE;
  return queue.filter(
    (_, index) => index >= latest || (prizes[index] && prizes.indexOf(prizes[index]) === index),
  );
}

const mayPassLater = ({ status }: Response): boolean => status >= 500 || PASSING_REFUSALS.includes(status);

const queuedAnswer = () =>
  new Response(JSON.stringify({ ok: false, queued: true }), {
    status: 202,
    headers: { 'content-type': 'application/json' },
  });

export function createAuthWriteQueue(deps: AuthWriteQueueDeps): AuthWriteQueue {
  const { currentSub } = deps;
  let flushUnderWay: { owner: string; end: Promise<void> } | null = null;
  /** What waits while it is sent for the first time: a flush passes it by. */
  const underWay = new Set<string>();

  const read = () => readAuthWriteQueue(deps.persistentStore);

  function write(queue: readonly QueuedAuthWrite[]): void {
    try {
      writeForGood(deps.persistentStore, AUTH_WRITE_QUEUE_KEY, JSON.stringify(withinLimit(queue)));
    } catch {
      // The write is lost, the game goes on.
    }
  }

  /**
   * Takes the place of what waits about the same, unless that has come since the write began: `before` is the queue as
   * it was then. Answers the id under which it waits, or nothing.
   */
  function keep(
    userSub: string,
    { queueType = 'write', url, method = 'POST', body = {} }: AuthWrite,
    before = read(),
  ): string {
    const isReplaced = (entry: QueuedAuthWrite) =>
      entry.userSub === userSub &&
      entry.queueType === queueType &&
      isSameSubject(queueType, entry.body, body);
    const isKnown = ({ id }: QueuedAuthWrite) => before.some((entry) => entry.id === id);
    if (!userSub || !url || !read().filter(isReplaced).every(isKnown)) return '';
    const createdAt = deps.now();
    const id = `${createdAt}-${deps.random().toString(16).slice(2)}`;
    write([
      ...read().filter((entry) => !isReplaced(entry)),
      { id, userSub, createdAt, tries: 0, queueType, url, method, body },
    ]);
    return id;
  }

  async function canAuthorize(interactive: boolean): Promise<boolean> {
    try {
      return Boolean((await deps.authHeader({ interactive })).Authorization);
    } catch {
      return false;
    }
  }

  const send = (
    { url, method, body }: Pick<QueuedAuthWrite, 'url' | 'method' | 'body'>,
    owner: string,
    interactive = false,
  ) =>
    deps.send(url, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      authInteractive: interactive,
      sendWhile: () => currentSub() === owner,
      answerWithinMs: ANSWER_LIMIT_MS,
    });

  async function writeJson(url: string, options: AuthWriteOptions = {}): Promise<Response> {
    const { method = 'POST', body = {}, queueType = 'write', interactive = false } = options;
    const written = { queueType, url, method, body };
    const starter = currentSub();
    const before = read();
    const isOutdated = (entry: QueuedAuthWrite) =>
      WHOLE_RECORDS.includes(queueType) || isSameSubject(queueType, entry.body, body);
    const outdated = before.filter(
      (entry) => entry.userSub === starter && entry.queueType === queueType && isOutdated(entry),
    );
    // What was won waits from now on: the page may close before the backend has answered.
    const ownId = outlivesSignOut(written) ? keep(starter, written) : '';
    underWay.add(ownId);
    const isAuthorized = await canAuthorize(interactive);
    // A guest may have signed in for this very write.
    const owner = starter || (interactive ? currentSub() : '');
    const answer = isAuthorized ? await send(written, owner, interactive).catch(() => null) : null;
    underWay.delete(ownId);

    if (!answer || mayPassLater(answer)) {
      // What began as one player's write must not become another's.
      if (!ownId && (currentSub() === owner || outlivesSignOut(written))) keep(owner, written, before);
      return queuedAnswer();
    }
    const settled = [ownId, ...(answer.ok ? outdated.map(({ id }) => id) : [])];
    if (settled.some(Boolean)) write(read().filter(({ id }) => !settled.includes(id)));
    return answer;
  }

  /**
   * Sign-out and new writes may have changed the queue since: only this one entry is touched. It has been tried when
   * the service itself turned it down.
   */
  function settle({ id }: QueuedAuthWrite, { ok: isSent, status }: Response): void {
    if (STANDS_BEFORE_SERVICE.includes(status)) return;
    write(
      read().flatMap((entry) => {
        if (entry.id !== id) return entry;
        const tries = entry.tries + 1;
        return isSent || tries >= MOST_RESENDS ? [] : { ...entry, tries };
      }),
    );
  }

  async function resend(): Promise<void> {
    const owner = currentSub();
    if (!owner || !(await canAuthorize(false))) return;
    for (const entry of read()) {
      const isStillStored = () => read().some(({ id }) => id === entry.id);
      if (entry.userSub !== owner || underWay.has(entry.id) || !isStillStored()) continue;
      const answer = await send(entry, owner).catch(() => null);
      const isOwnerPlaying = currentSub() === owner;
      if (answer) settle(entry, answer);
      if (!isOwnerPlaying || answer?.status === 401) return;
      if (answer?.ok) deps.onConfirmed(entry, await answer.json().catch(() => null));
    }
  }

  return {
    read,
    write,
    enqueue(write) {
      keep(currentSub(), write);
    },
    writeJson,
    async flush() {
      // Another player's sends nothing of this one's.
      while (flushUnderWay && flushUnderWay.owner !== currentSub()) await flushUnderWay.end;
      flushUnderWay ??= {
        owner: currentSub(),
        end: resend().finally(() => {
          flushUnderWay = null;
        }),
      };
      return flushUnderWay.end;
    },
  };
}
