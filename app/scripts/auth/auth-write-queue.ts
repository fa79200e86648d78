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
  const subjectIn = SUBJECTS[queueType];
  return subjectIn !== undefined && subjectIn({ ...first }) === subjectIn({ ...second });
}

/** What the write is about, if only a player's latest about it counts. */
const subjectOf = (queueType: string, body: object): unknown =>
  WHOLE_RECORDS.includes(queueType) ? 'all' : SUBJECTS[queueType]?.({ ...body });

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
  /** The latest write about each subject, whatever has become of it. */
  const latest = new Map<string, symbol>();

  const read = () => readAuthWriteQueue(deps.persistentStore);

  /** Answers how to learn whether a later write has overtaken this one. */
  function begin(userSub: string, { queueType = 'write', body = {} }: Omit<AuthWrite, 'url'>): () => boolean {
    const subject = subjectOf(queueType, body);
    if (subject === undefined) return () => false;
    const key = JSON.stringify([userSub, queueType, subject]);
    const own = Symbol();
    latest.set(key, own);
    return () => latest.get(key) !== own;
  }

  function write(queue: readonly QueuedAuthWrite[]): void {
    try {
      writeForGood(deps.persistentStore, AUTH_WRITE_QUEUE_KEY, JSON.stringify(withinLimit(queue)));
    } catch {
      // The write is lost, the game goes on.
    }
  }

  function keep(userSub: string, { queueType = 'write', url, method = 'POST', body = {} }: AuthWrite): void {
    if (!userSub || !url) return;
    const isReplaced = (entry: QueuedAuthWrite) =>
      entry.userSub === userSub &&
      entry.queueType === queueType &&
      isSameSubject(queueType, entry.body, body);
    const createdAt = deps.now();
    const id = `${createdAt}-${deps.random().toString(16).slice(2)}`;
    write([
      ...read().filter((entry) => !isReplaced(entry)),
      { id, userSub, createdAt, tries: 0, queueType, url, method, body },
    ]);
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
    const starter = currentSub();
    const isOvertaken = begin(starter, { queueType, body });
    const isOutdated = (entry: QueuedAuthWrite) =>
      WHOLE_RECORDS.includes(queueType) || isSameSubject(queueType, entry.body, body);
    const outdated = read().filter(
      (entry) => entry.userSub === starter && entry.queueType === queueType && isOutdated(entry),
    );
    const isAuthorized = await canAuthorize(interactive);
    // A guest may have signed in for this very write.
    const owner = starter || (interactive ? currentSub() : '');

    /** What began as one player's write must not become another's. */
    function keepForLater(): Response {
      if (!isOvertaken() && (currentSub() === owner || outlivesSignOut({ queueType })))
        keep(owner, { queueType, url, method, body });
      return queuedAnswer();
    }

    if (!isAuthorized) return keepForLater();
    const answer = await send({ url, method, body }, owner, interactive).catch(() => null);
    if (!answer || mayPassLater(answer)) return keepForLater();
    if (answer.ok && outdated.length) {
      write(read().filter(({ id }) => !outdated.some((entry) => entry.id === id)));
    }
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
      if (entry.userSub !== owner || !isStillStored()) continue;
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
      begin(currentSub(), write);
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
