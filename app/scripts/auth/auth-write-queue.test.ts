/*
 * Pins down what becomes of a write for the backend: confirmed, refused for good, dropped, or
 * stored to be sent again. `queue` builds the write queue over a store double and a scripted
 * backend, with a player whom the tests can swap while a request is open. `writeJson` tries at
 * once and answers 202 when it got no final answer, `enqueue` only stores, and `flush` resends
 * what is stored for the current player. `waiting` shows the store as URL and tries, so `/a 0` is
 * a write without a counted resend.
 */
import { expect, test, vi } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { createAuthWriteQueue } from './auth-write-queue';
import type { AuthenticatedBackendClient } from './authenticated-backend-client';
import { AUTH_WRITE_QUEUE_KEY, type QueuedAuthWrite, withQueuedWrites } from './queued-writes';
import { createSilentBackend } from './silent-backend.fixture';

type Send = (url: string, body: Record<string, unknown>) => number | Promise<number>;

/** A queue with a backend that answers with what `send` says: a status, or a failure. Or with another backend. */
function queue(
  send: Send = () => 200,
  stored: Partial<QueuedAuthWrite>[] = [],
  backend?: AuthenticatedBackendClient['request'],
) {
  const { store, entries, read } = createStoreDouble({ [AUTH_WRITE_QUEUE_KEY]: stored });
  const state = { sub: 'ada', authorization: async (): Promise<string> => 'Bearer a' };
  const sent: string[] = [];
  const onConfirmed = vi.fn();
  let time = 100;
  const writes = createAuthWriteQueue({
    persistentStore: store,
    currentSub: () => state.sub,
    authHeader: async () => ({ Authorization: await state.authorization() }),
    send:
      backend ??
      (async (url, { body, sendWhile } = {}) => {
        // Asked right before sending. A queue that passed no `sendWhile` would fail here as well,
        // and nothing would reach `sent`.
        if (!sendWhile?.()) throw new Error('given up');
        sent.push(url);
        // The body names the URL, so a test can tell which answer reached `onConfirmed`.
        return Response.json({ url }, { status: await send(url, JSON.parse(String(body))) });
      }),
    onConfirmed,
    now: () => (time += 1),
    random: Math.random,
  });
  const waiting = () =>
    (read(AUTH_WRITE_QUEUE_KEY) as QueuedAuthWrite[]).map(({ url, tries }) => `${url} ${tries}`);
  return { ...writes, state, sent, waiting, onConfirmed, store, entries };
}

/**
 * The id equals the URL, which lets a test pick out entries by `id`.
 */
const entry = (url: string, more: Partial<QueuedAuthWrite> = {}): QueuedAuthWrite => ({
  id: url,
  userSub: 'ada',
  createdAt: 1,
  tries: 0,
  queueType: 'userProgress',
  url,
  method: 'POST',
  body: {},
  ...more,
});

// Columns: what the backend does, the status the caller sees, and what is stored afterwards. 200
// and 400 are final and pass through. After the others the write stays, with 0 tries because the
// first attempt doesn't count as a resend.
test.each([
  [200, 200, []],
  [400, 400, []],
  [401, 202, ['/a 0']],
  [408, 202, ['/a 0']],
  [429, 202, ['/a 0']],
  [503, 202, ['/a 0']],
  ['no answer', 202, ['/a 0']],
] as const)('a write that meets %s', async (status, answered, left) => {
  const { writeJson, waiting } = queue(() => (status === 'no answer' ? Promise.reject(new Error()) : status));
  expect((await writeJson('/a')).status).toBe(answered);
  expect(waiting()).toEqual(left);
});

test('without a credential a player’s write waits, and a guest’s is gone', async () => {
  const { writeJson, waiting, state, sent } = queue();
  state.authorization = () => Promise.reject(new Error('no ticket'));
  const answer = await writeJson('/a');
  expect([answer.status, await answer.json()]).toEqual([202, { ok: false, queued: true }]);
  // Without a player there is no owner to store the write under, so it is dropped, although the
  // status is the same 202.
  state.sub = '';
  expect((await writeJson('/b')).status).toBe(202);
  expect([waiting(), sent]).toEqual([['/a 0'], []]);
});

test('only the latest settings of a player wait, and the latest 80 writes, but every card and level that was won', () => {
  const { enqueue, waiting, state } = queue();
  enqueue({ url: '/a1', queueType: 'userSettings' });
  state.sub = 'bob';
  enqueue({ url: '/b', queueType: 'userSettings' });
  state.sub = 'ada';
  enqueue({ url: '/a2', queueType: 'userSettings' });
  expect(waiting()).toEqual(['/b 0', '/a2 0']);
  // The two settings and 79 more make 81, one over the limit, so the oldest, `/b`, falls out.
  for (let index = 0; index < 79; index += 1) enqueue({ url: `/${index}` });
  expect([waiting().length, waiting()[0]]).toEqual([80, '/a2 0']);
  // The second `golem` replaces the first and goes to the end, hence `yeti` before `golem`.
  for (const cardId of ['golem', 'yeti', 'golem'])
    enqueue({ url: `/${cardId}`, queueType: 'userCollectible', body: { cardId } });
  const finish = (levelKey: string, completed: boolean, url = `/${levelKey}`) =>
    enqueue({ url, queueType: 'userProgress', body: { levelKey, completed } });
  // Unlike a card, the repeated win of `g1` is stored beside the first one.
  for (const level of ['g1', 'g2', 'g1']) finish(level, true);
  const won = ['/yeti 0', '/golem 0', '/g1 0', '/g2 0'];
  expect(waiting().slice(-5)).toEqual([...won, '/g1 0']);
  // None of these completes the level, so they fall under the limit: of 90 the last 80 stay, from
  // `/later/10` on. The two cards and the first wins of `g1` and `g2` come on top, which makes 84;
  // the repeated win has been pushed out.
  for (let index = 0; index < 90; index += 1) finish('g3', false, `/later/${index}`);
  expect([waiting().length, ...waiting().slice(0, 5)]).toEqual([84, ...won, '/later/10 0']);
});

test('in a full store, copies of leaderboards make room for what waits', () => {
  const { enqueue, waiting, store, entries } = queue();
  const { setItem } = store;
  entries.set('qv_highscores_cache_v2_campaign', '{}');
  // Refuses while another key lies beside the queue's, so the write gets through only once the
  // leaderboard copy has been removed.
  store.setItem = (key, text) => {
    if (entries.size > 1) throw new Error('The store is full');
    setItem(key, text);
  };
  enqueue({ url: '/a' });
  expect(waiting()).toEqual(['/a 0']);
});

test('a whole record that was taken outdates what waits of it', async () => {
  const stored = [
    entry('/old', { queueType: 'userSettings' }),
    entry('/bob', { queueType: 'userSettings', userSub: 'bob' }),
    entry('/progress'),
    ...['w1', 'w2'].map((worldId) => entry(`/${worldId}`, { queueType: 'contentVote', body: { worldId } })),
  ];
  const { writeJson, waiting } = queue(() => 200, stored);
  // Settings are sent whole, so `/old` would only bring back outdated ones. Bob's stay, as they
  // belong to another player.
  await writeJson('/new', { queueType: 'userSettings' });
  // Progress consists of events: a newer one doesn't make up for `/progress`, which still has to
  // go out.
  await writeJson('/event', { queueType: 'userProgress' });
  await writeJson('/vote', { queueType: 'contentVote', body: { worldId: 'w1' } });
  expect(waiting()).toEqual(['/bob 0', '/progress 0', '/w2 0']);
});

test('a backend that never answers loses no write, and holds up none', async () => {
  const { request, sent } = createSilentBackend();
  const { writeJson, flush, waiting } = queue(undefined, [entry('/1'), entry('/2')], request);
  // The write and the flush run side by side without an answer. `/card` goes out by its own write
  // and again as the last of the flush. Silence isn't counted, so the tries stay at 0.
  const written = writeJson('/card', { queueType: 'userCollectible', body: { cardId: 'golem' } });
  const flushed = flush();
  await vi.advanceTimersByTimeAsync(45_000);
  expect([sent.mock.calls.flat(), waiting()]).toEqual([
    ['/card', '/1', '/2', '/card'],
    ['/1 0', '/2 0', '/card 0'],
  ]);
  expect((await written).status).toBe(202);
  await flushed;
});

const vote = (worldId: string, vote: string) => ({ queueType: 'contentVote', body: { worldId, vote } });
const level = { queueType: 'userProgress' };

// Columns: the case, the older write, the later one, the answers in the order they arrive, and the
// URLs left waiting. A vote is out of date once a later one for the same world waits or was taken;
// level events don't outdate one another.
test.each([
  [
    'a vote, while the next one waits',
    vote('w', 'up'),
    vote('w', 'down'),
    { '/new': 503, '/old': 503 },
    ['/new'],
  ],
  [
    'a vote, until the next one is taken',
    vote('w', 'up'),
    vote('w', 'down'),
    { '/old': 503, '/new': 200 },
    [],
  ],
  ['a vote for another world', vote('w', 'up'), vote('v', 'up'), { '/new': 200, '/old': 503 }, ['/old']],
  ['every level', level, level, { '/new': 503, '/old': 503 }, ['/old', '/new']],
])(
  'of what fails late, there waits only what isn’t out of date: %s',
  async (_, old, later, answers, left) => {
    const pending = new Map<string, (status: number) => void>();
    const { writeJson, read } = queue((url) => new Promise((answer) => pending.set(url, answer)));
    const writes = { '/old': writeJson('/old', old), '/new': writeJson('/new', later) };
    // Both must be under way before the first answer, or the older write would be settled before
    // the later one exists.
    await vi.waitFor(() => expect(pending.size).toBe(2));
    // Keys like these keep the order they are written in, so the table decides which answer comes
    // first.
    for (const [url, status] of Object.entries(answers)) {
      pending.get(url)!(status);
      await writes[url as keyof typeof writes];
    }
    expect(read().map(({ url }) => url)).toEqual(left);
  },
);

// The last two columns are the backend's status and what waits after it. A refusal by 400 ends the
// wait just like a success, while 503 leaves the vote stored.
test.each([
  ['a card', { queueType: 'userCollectible', body: { cardId: 'golem' } }, 200, []],
  ['a level', { ...level, body: { levelKey: 'g1', completed: true } }, 200, []],
  ['a level that is refused', { ...level, body: { levelKey: 'g1', completed: true } }, 400, []],
  ['a vote', vote('w', 'up'), 503, ['/won 0']],
])('%s waits while it is sent: the page may close', async (_, won, status, left) => {
  const meanwhile: unknown[] = [];
  const { writeJson, waiting, flush, sent } = queue(async () => {
    // Flushing from within the send shows that the stored copy isn't sent again while its own
    // request is open: `sent` holds `/won` once.
    await flush();
    meanwhile.push(...waiting());
    return status;
  });
  await writeJson('/won', won);
  expect([meanwhile, waiting(), sent]).toEqual([['/won 0'], left, ['/won']]);
});

test('settings that wait already aren’t replaced by older ones that fail', async () => {
  // The newer settings are stored while the older request is open. Putting the older ones back
  // after the 503 would lose the player's latest choice.
  const changed: ReturnType<typeof queue> = queue(() => {
    changed.enqueue({ url: '/new', queueType: 'userSettings' });
    return 503;
  });
  await changed.writeJson('/old', { queueType: 'userSettings' });
  expect(changed.waiting()).toEqual(['/new 0']);
});

test('what began as one player’s write never becomes another’s', async () => {
  // The write fails after `bob` has taken over. It must not be stored as his, and this plain one
  // isn't kept for `ada` either.
  const during: ReturnType<typeof queue> = queue(() => {
    during.state.sub = 'bob';
    return 503;
  });
  expect((await during.writeJson('/a')).status).toBe(202);
  expect(during.waiting()).toEqual([]);

  const before = queue();
  // The player changes while the credential is fetched, so the header would be Bob's on Ada's
  // write. It must not go out.
  before.state.authorization = async () => {
    before.state.sub = 'bob';
    return 'Bearer b';
  };
  await before.writeJson('/a');
  expect([before.sent, before.waiting()]).toEqual([[], []]);

  before.state.sub = 'ada';
  // Progress, by contrast, is kept under `ada`, although `bob` is signed in by the time it is
  // stored.
  await before.writeJson('/level', { queueType: 'userProgress' });
  expect([before.sent, before.read()]).toMatchObject([[], [{ url: '/level', userSub: 'ada' }]]);
  await before.flush();
  expect(before.sent).toEqual([]);
});

test('a flush sends the player’s own writes in order, and stops where the credential is refused', async () => {
  const stored = ['/1', '/2', '/3'].map((url) => entry(url));
  const { flush, waiting, sent, onConfirmed } = queue(
    (url) => (url === '/2' ? 401 : 200),
    [entry('/bob', { userSub: 'bob' }), ...stored],
  );
  // Two flushes at once send no entry twice. The 401 counts as a try for `/2` and ends the pass,
  // because `/3` would meet the same refusal.
  await Promise.all([flush(), flush()]);
  expect(sent).toEqual(['/1', '/2']);
  expect(waiting()).toEqual(['/bob 0', '/2 1', '/3 0']);
  expect(onConfirmed).toHaveBeenCalledExactlyOnceWith(stored[0], { url: '/1' });
});

test('whoever signs in while another player’s writes are on their way has his own sent, too', async () => {
  const answers: ((status: number) => void)[] = [];
  const { flush, state, sent, waiting } = queue(
    (url) => (url === '/ada' ? new Promise((resolve) => answers.push(resolve)) : 200),
    [entry('/ada'), entry('/bob', { userSub: 'bob' })],
  );
  const flushes = [flush()];
  await vi.waitFor(() => expect(sent).toEqual(['/ada']));
  // Bob's flush starts while Ada's still waits for its answer. Were it merely merged into hers,
  // `/bob` would stay in the store.
  state.sub = 'bob';
  flushes.push(flush());
  answers[0]!(200);
  await Promise.all(flushes);
  expect([sent, waiting()]).toEqual([['/ada', '/bob'], []]);
});

// Only the 500 counts: `/a` reaches 8 tries and is dropped, `/b` goes from 6 to 7 and stays. After
// a 503 or silence the tries are left alone.
test.each([
  [500, ['/b 7']],
  [503, ['/a 7', '/b 6']],
  ['no answer', ['/a 7', '/b 6']],
] as const)('the eighth resend that the service turns down is the last: %s', async (status, left) => {
  const { flush, waiting } = queue(
    () => (status === 'no answer' ? Promise.reject(new Error()) : status),
    [entry('/a', { tries: 7 }), entry('/b', { tries: 6 })],
  );
  await flush();
  expect(waiting()).toEqual(left);
});

test('a flush undoes neither a new write nor a sign-out', async () => {
  const flushed: ReturnType<typeof queue> = queue(
    (url) => {
      // Changes the store while `/1` is under way. The flush has to note the failure in what is
      // stored now; writing back the list it began with would revive `/2` and lose `/new`.
      if (url === '/1') flushed.write([...flushed.read().filter(({ id }) => id !== '/2'), entry('/new')]);
      return 500;
    },
    [entry('/1'), entry('/2')],
  );
  await flushed.flush();
  expect([flushed.sent, flushed.waiting()]).toEqual([['/1'], ['/1 1', '/new 0']]);

  const left: ReturnType<typeof queue> = queue(() => {
    // The sign-out empties the store during the request, so the failed `/1` isn't put back and
    // `/2` isn't sent.
    left.write([]);
    left.state.sub = '';
    return 500;
  }, [entry('/1'), entry('/2')]);
  await left.flush();
  expect([left.sent, left.waiting()]).toEqual([['/1'], []]);
});

test('a received profile gets what the backend hasn’t heard of yet', () => {
  const event = { type: 'campaign', event: 'finished', completed: true, worldKey: 'w', levelKey: 'l' };
  const waiting = [
    entry('', { queueType: 'userSettings', body: { settings: { musicVol: 10 } } }),
    entry('', { queueType: 'userCollectible', body: { cardId: 'golem' } }),
    entry('', { queueType: 'userCollectible', userSub: 'bob', body: { cardId: 'yeti' } }),
    entry('', { createdAt: 5, body: event }),
  ];
  const received = { settings: { musicVol: 80, fxVol: 50 }, ownedCards: ['ent'], publicName: 'Ada' };
  // Waiting settings win field by field: `musicVol` goes from 80 to 10, `fxVol` stays at 50.
  // `golem` is appended, Bob's `yeti` is left out, and the finished level takes its time, 5, from
  // `createdAt`.
  expect(withQueuedWrites(received, waiting, 'ada')).toMatchObject({
    settings: { musicVol: 10, fxVol: 50 },
    ownedCards: ['ent', 'golem'],
    progress: { levels: { l: { timesCompleted: 1, completedAt: 5 } } },
    publicName: 'Ada',
  });
  // Nothing waits for `cleo`, so the received profile comes out unchanged.
  expect(withQueuedWrites(received, waiting, 'cleo')).toEqual(received);
});
