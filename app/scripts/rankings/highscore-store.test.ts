import { beforeEach, expect, test, vi } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { createHighscoreStore } from './highscore-store';
import { createRecordSender } from './record-sender';
import type { HighscorePayload, ScoreRow } from './record-types';

// A board that can't be loaded is told to whoever looks into the console.
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));

const QUEUE = 'qv_pending_highscores_v1';
/**
 * Only the score tells these records apart, so the tests use it to recognise them in the log.
 */
const record = (score: number, worldId = 'campaign'): HighscorePayload => ({
  worldId,
  score,
  name: 'Ann',
  world: 1,
  level: 2,
  cause: 'skull',
  durationSeconds: 60,
});

type Answer = unknown | (() => unknown);

/** A store whose server answers by the path and method that is asked for; without an answer it isn't reached. */
function createBench(answers: Record<string, Answer> = {}, held: Record<string, unknown> = {}) {
  const { store: persistentStore, read } = createStoreDouble(held);
  const requests: string[] = [];
  // Tests change this while the store is in use: the user and the credential play a change of
  // sign-in, and refreshing logs each switch of the indicator.
  const state = { isOnline: true, refreshing: [] as boolean[], user: 'ann', isCredentialGood: true };
  const fetch = vi.fn(async (address: string, init: RequestInit = {}) => {
    // The query is cut off for finding the answer, but the log keeps it.
    const key = `${init.method ?? 'GET'} ${address.split('?')[0]}`;
    // A sent record is logged as "POST /highscores 20". This happens before the answer is worked
    // out, so an answer function finds its own request last in the log.
    requests.push(
      `${init.method ?? 'GET'} ${address}${init.body ? ` ${JSON.parse(String(init.body)).score}` : ''}`,
    );
    const answer = answers[key];
    // The same kind of error that fetch rejects with when the network can't be reached.
    if (answer === undefined) throw new TypeError('Failed to fetch');
    // A function is asked anew for each request, so its answer can change. A number stands for a
    // bare HTTP status, anything else for a JSON body.
    const value = typeof answer === 'function' ? answer() : answer;
    return typeof value === 'number' ? new Response('{}', { status: value }) : Response.json(value);
  });
  const remember = vi.fn();
  const getUserSub = () => state.user;
  const plainFetch = fetch as unknown as typeof globalThis.fetch;
  const store = createHighscoreStore({
    persistentStore,
    fetch: plainFetch,
    navigator: { onLine: true },
    hsApi: '',
    editorApi: '',
    getUserSub,
    getCurrentUserAvatarDisplayUrl: () => 'https://ann',
    rememberSubmittedHighscore: remember,
    isOnlineFeatureAvailable: () => state.isOnline,
    setNetworkAvailable: (isOnline) => void Object.assign(state, { isOnline }),
    sendRecord: createRecordSender({
      hsApi: '',
      getUserSub,
      fetch: plainFetch,
      buildCurrentAuthHeader: async () => (state.user ? { Authorization: `Bearer ${state.user}` } : {}),
      // What the service does to a credential that has run out.
      backendRequest: async (url, init) =>
        state.isCredentialGood ? plainFetch(url, init) : new Response('{}', { status: 401 }),
    }),
    onCampaignScoresWritten() {},
    onCampaignLeaderboardScores() {},
    setMainDataRefreshingSafe: (isRefreshing) => void state.refreshing.push(isRefreshing),
  });
  return { store, requests, remember, state, read };
}

const scoresOf = (rows: readonly ScoreRow[] | null) => rows?.map(({ score }) => score) ?? null;

test('an unsent record stands on its board at once, and only there', () => {
  const { store, remember, read } = createBench(
    {},
    { qv_highscores_cache_v2_campaign: { cachedAt: 1, scores: [{ score: 900 }, { score: 500 }] } },
  );
  // Without a world the record belongs to the campaign, which is where the checks below find it.
  const { worldId: _, ...nameless } = record(700);
  const row = store.queuePendingHighscore(nameless);
  expect(row).toMatchObject({ userSub: 'ann', pendingSync: true });
  expect(remember).toHaveBeenCalledWith(row, row);
  // The kept copy holds 900 and 500; the queued 700 is sorted in between on reading, though the
  // server hasn't seen it.
  expect(scoresOf(store.readHighscoresCache('campaign'))).toEqual([900, 700, 500]);
  expect(store.readHighscoresCache('survival')).toBeNull();
  expect(read('qv_personal_bests_v1:ann')).toEqual({ campaign: 700 });
});

test('equal scores: who survived longer leads, elsewhere who was earlier', () => {
  const scores = [
    { scoreId: 'late and long', score: 5, durationSeconds: 90, createdAt: 2 },
    { scoreId: 'early and short', score: 5, durationSeconds: 60, createdAt: 1 },
  ];
  // Both boards get the same two rows, so a difference in order comes from the board's own rule:
  // 90 seconds beat 60 in survival, createdAt 1 comes before 2 in coop.
  const cache = { cachedAt: 1, scores };
  const { store } = createBench(
    {},
    { qv_highscores_cache_v2_survival: cache, qv_highscores_cache_v2_coop: cache },
  );
  expect(store.readHighscoresCache('survival')?.[0]?.scoreId).toBe('late and long');
  expect(store.readHighscoresCache('coop')?.[0]?.scoreId).toBe('early and short');
});

test('the queue goes out in order and waits at the first that the server can’t take', async () => {
  // The answer function fails the first attempt at 20 with a 500 and accepts everything else.
  let refusals = 0;
  const { store, requests } = createBench({
    'POST /highscores': () => (requests.at(-1)?.endsWith(' 20') && refusals++ === 0 ? 500 : { ok: true }),
  });
  for (const score of [10, 20, 30]) store.queuePendingHighscore(record(score));
  // 10 is accepted and 20 fails, which ends the run: 20 and 30 are left, and 30 hasn't been tried.
  expect(await store.syncPendingHighscores()).toBe(2);
  expect(await store.syncPendingHighscores()).toBe(0);
  const sent = requests.filter((request) => request.startsWith('POST'));
  // 20 appears twice because the second run starts with the record that stopped the first.
  expect(sent.map((request) => request.split(' ').at(-1))).toEqual(['10', '20', '20', '30']);
});

test('a record made while others are sent goes with them; a refused one is gone for good', async () => {
  const bench = createBench({
    'POST /highscores'() {
      // True only during the first POST, so the second record joins the queue while a run is under
      // way.
      if (bench.store.readPendingHighscores().length === 1 && bench.requests.length === 1) {
        bench.store.queuePendingHighscore(record(2));
      }
      return { ok: false };
    },
  });
  bench.store.queuePendingHighscore(record(1));
  // The second call joins the run of the first, so both get the same count.
  const [left, joined] = await Promise.all([
    bench.store.syncPendingHighscores(),
    bench.store.syncPendingHighscores(),
  ]);
  expect([left, joined]).toEqual([0, 0]);
  expect(bench.requests.filter((request) => request.startsWith('POST'))).toHaveLength(2);
  // Both calls come from queueing; an answer with ok: false is remembered no further.
  expect(bench.remember).toHaveBeenCalledTimes(2);
});

test('a record waits for its owner, and holds up nobody', async () => {
  // An entry without an owner, as the queue once held them.
  const old = { id: 'a', queuedAt: 1, payload: record(1) };
  const bench = createBench({ 'POST /highscores': { ok: true } }, { [QUEUE]: [old] });
  const { store, requests, state } = bench;
  // Switches the user, empties the log and syncs, so the result lists just the scores sent in this
  // round.
  const sentAs = async (user: string, isCredentialGood = true) => {
    Object.assign(state, { user, isCredentialGood });
    requests.length = 0;
    await store.syncPendingHighscores();
    return requests.filter((request) => request.startsWith('POST')).map((sent) => sent.split(' ').at(-1));
  };
  store.queuePendingHighscore(record(2));
  store.queuePendingHighscore(record(3), { anonymous: true });
  // With a credential that has run out, the ownerless record and Ann's own have to wait; the
  // anonymous one behind them needs no credential and still goes.
  expect(await sentAs('ann', false)).toEqual(['3']);
  state.user = 'bo';
  store.queuePendingHighscore(record(4));
  // What was queued before records had owners goes with whoever is there.
  expect(await sentAs('bo')).toEqual(['1', '4']);
  // For a guest, Ann's record stays in the queue without a request.
  expect(await sentAs('')).toEqual([]);
  expect(await sentAs('ann')).toEqual(['2']);
  expect(store.readPendingHighscores()).toEqual([]);
});

test('without a network nothing is lost, and nobody tries again', async () => {
  const { store, requests, state } = createBench();
  store.queuePendingHighscore(record(10));
  // The one record is still waiting: the failed request ended the run without taking it out.
  expect(await store.syncPendingHighscores()).toBe(1);
  expect(state.isOnline).toBe(false);
  // Undefined, not a count, since the failure has marked the network as gone and no run starts.
  expect(await store.syncPendingHighscores()).toBeUndefined();
  // The lost network also keeps the board from being loaded after the run.
  expect(requests).toHaveLength(1);
});

test('old records of shared games are neither shown nor kept', () => {
  const old = { id: 'a', queuedAt: 1, payload: { ...record(5, 'coop'), coopPlayers: [] } };
  // One entry has the old shape of a shared game, the other has no payload; neither may spoil the
  // reading of the queue.
  const { store, read } = createBench({}, { [QUEUE]: [old, { id: 'damaged' }] });
  expect(store.readHighscoresCache('coop')).toBeNull();
  store.queuePendingHighscore(record(6, 'coop'));
  // Adding a record writes the queue back without the two unusable entries.
  expect(read(QUEUE)).toHaveLength(1);
});

test('a board comes with its players’ pictures, and each player is asked for once', async () => {
  const { store, requests } = createBench({
    'GET /highscores/top': {
      ok: true,
      scores: [
        { score: 1, userSub: 'bo' },
        { score: 3, userSub: 'cy' },
      ],
    },
    'GET /worlds/public': { profiles: { bo: { avatar: 'https://bo', provider: 'steam' } } },
  });
  // The rows are sorted by score, and the one without a profile comes through unchanged.
  expect(await store.fetchHighscoresTop('survival')).toEqual([
    { score: 3, userSub: 'cy' },
    { score: 1, userSub: 'bo', avatarUrl: 'https://bo', avatarProvider: 'steam' },
  ]);
  expect(store.isHighscoresCacheFresh('survival')).toBe(true);
  await store.fetchHighscoresTop('survival');
  // One request covers both players, and the second load adds none, not even for the player
  // without a profile.
  expect(requests.filter((request) => request.includes('profileIds'))).toHaveLength(1);
});

test('the boards of the latest worlds are kept, and always those of the own modes', () => {
  // The index becomes the copy's time: survival is the oldest with 0, and w0 to w11 follow with 1
  // to 12.
  const boards = ['survival', ...Array.from({ length: 12 }, (_, index) => `w${index}`)];
  const { store, read } = createBench(
    {},
    Object.fromEntries(
      boards.map((board, cachedAt) => [`qv_highscores_cache_v2_${board}`, { cachedAt, scores: [] }]),
    ),
  );
  store.writeHighscoresCache('new', [{ score: 1 }]);
  const kept = [...boards, 'new'].filter((board) => read(`qv_highscores_cache_v2_${board}`));
  // Eight worlds remain: the new one and the seven latest of the others. Survival stays although
  // it is older than all of them.
  expect(kept).toEqual(['survival', 'w5', 'w6', 'w7', 'w8', 'w9', 'w10', 'w11', 'new']);
});

test.each([
  [0, 100],
  ['many', 100],
  [150, 100],
  [-5, 1],
  [20, 20],
])('a limit of %s asks for %s rows', async (limit, asked) => {
  const { store, requests } = createBench({ 'GET /highscores/top': { ok: true, scores: [] } });
  await store.fetchHighscoresTop('campaign', limit as number);
  // The campaign's address carries no world.
  expect(requests).toEqual([`GET /highscores/top?limit=${asked}`]);
});

test('a refresh never fails, is asked for once, and shows that it runs', async () => {
  const { store, requests, state } = createBench();
  const rows = await Promise.all([
    store.refreshHighscoresInBackground({ worldId: 'coop' }),
    store.refreshHighscoresInBackground({ worldId: 'coop' }),
    store.refreshHighscoresInBackground({ worldId: 'classic' }),
  ]);
  // No answer is set up, so each load fails, and the callers get null rather than an error.
  expect(rows).toEqual([null, null, null]);
  // The two calls for coop share a request; classic needs its own.
  expect(requests).toHaveLength(2);
  // On with the first load and off after the last, not once for each board.
  expect(state.refreshing).toEqual([true, false]);
});
