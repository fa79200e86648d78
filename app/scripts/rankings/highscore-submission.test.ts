/*
 * Runs the submission over a bench whose collaborators write into one log, so a test compares both
 * what happened and in which order. The fake prompt and the tests share a mutable state: showing
 * or closing the prompt raises its session number, and a submission that finds another number than
 * at its start closes nothing. The tests go from finding a rank, offline or by the server's
 * answer, through look-ups that are overtaken, to what becomes of a signed record.
 */
import { expect, test, vi } from 'vitest';
import { createHighscoreSubmission } from './highscore-submission';
import type { HighscorePrompt, PromptedRecord, ScoreRow } from './record-types';

const GAME = { worldId: 'campaign', world: 1, level: 2, cause: 'skull', durationSeconds: 60 };

interface BenchOptions {
  rows?: ScoreRow[];
  isOnline?: boolean;
  isAdmin?: boolean;
  answer?: () => unknown;
  status?: number;
}

/** A submission over a prompt that only counts its showings. */
function createBench({ rows = [], isOnline = false, isAdmin = false, answer, status }: BenchOptions = {}) {
  const log: string[] = [];
  const state = { isOnline, isAdmin, gameData: null as PromptedRecord | null, sessionId: 0 };
  const prompt: HighscorePrompt = {
    get gameData() {
      return state.gameData;
    },
    get sessionId() {
      return state.sessionId;
    },
    show(score, data, rank) {
      state.sessionId++;
      state.gameData = { ...data, score };
      log.push(data.adminPreview ? `preview ${score}` : `rank ${rank}`);
      return true;
    },
    setSubmitting() {},
    close() {},
    putAside: () => null,
    release() {},
  };
  async function send(): Promise<Response> {
    // The name TypeError is what isNetworkFailure goes by, so this also turns isOnline off in the
    // shared state.
    if (!answer) throw new TypeError('Failed to fetch');
    // Without a status the response is a 200, which makes { ok: false } a final refusal. With 503
    // the same body is never read and the record is queued.
    return Response.json(await answer(), { status });
  }
  const submission = createHighscoreSubmission({
    fetch: send,
    startTimeout: (step, ms) => Number(setTimeout(step, ms)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
    // A null response takes the same path as a failed one: submit queues the record.
    sendRecord: async () => (status === 401 ? null : send()),
    getUserSub: () => 'ann',
    navigator: { onLine: true },
    hsApi: '',
    prompt,
    isVersusMode: () => false,
    isAdminModeActive: () => state.isAdmin,
    isOnlineFeatureAvailable: () => state.isOnline,
    setNetworkAvailable: (value) => void Object.assign(state, { isOnline: value }),
    readHighscoresCache: () => rows,
    queuePendingHighscore(record) {
      log.push(`queued ${record.name}`);
      return record;
    },
    invalidateHighscoresCache: (board) => void log.push(`forgot ${board}`),
    rememberSubmittedHighscore: (record) => void log.push(`remembered ${record?.scoreId}`),
    // The submission doesn't await this, yet the body runs at once when called, so "medal"
    // reliably comes before "submitted".
    refreshRankingCursor: async () => void log.push('medal'),
    closePrompt(reason) {
      state.sessionId++;
      log.push(reason);
    },
  });
  return { submission, log, state };
}

/**
 * Highest first, as offlineRank expects when it takes the last row for the lowest: board(3) scores
 * 30, 20, 10.
 */
const board = (count: number): ScoreRow[] =>
  Array.from({ length: count }, (_, index) => ({ score: (count - index) * 10 }));

// For 910 on board(100), the rows 1000 down to 910 are ten that score at least as much, hence rank
// 11. On board(1000) the last row has 10, and an equal score isn't enough. A server's rank 1 with
// one equal gives 1 + 1 = 2.
test.each<[string, number, BenchOptions, string[]]>([
  ['nothing for no points', 0, {}, []],
  ['even so for an administrator', 0, { isAdmin: true }, ['preview 0']],
  ['the first on a board that was never seen', 5, {}, ['rank 1']],
  ['an equal score stays behind', 910, { rows: board(100) }, ['rank 11']],
  ['what waits counts for nobody', 5, { rows: [{ score: 9, pendingSync: true }] }, ['rank 1']],
  ['a full board needs more than its last', 10, { rows: board(1000) }, []],
  ['the most that can be scored', 999_999_999, {}, ['rank 1']],
  ['and more than that', 1_000_000_000, {}, []],
  ['the server’s word', 5, { isOnline: true, answer: () => ({ qualifies: true, rank: 7 }) }, ['rank 7']],
  [
    'behind an equal leader',
    5,
    { isOnline: true, answer: () => ({ qualifies: true, rank: 1, equal: 1 }) },
    ['rank 2'],
  ],
  ['also its no', 5, { isOnline: true, answer: () => ({ qualifies: false }) }, []],
  ['what is known when it can’t be reached', 5, { isOnline: true, rows: board(1) }, ['rank 2']],
])('asks for a name: %s', async (_, score, options, expected) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { submission, log } = createBench(options);
  expect(await submission.check(score, GAME)).toBe(expected.length > 0);
  expect(log).toEqual(expected);
});

test('an answer that comes too late opens nothing', async () => {
  let isCurrent = true;
  const { submission, log } = createBench({
    isOnline: true,
    answer() {
      // Turns while the request is under way, so the test before fetching passes and the one after
      // the answer refuses.
      isCurrent = false;
      return { qualifies: true, rank: 1 };
    },
  });
  expect(await submission.check(5, GAME, { isCurrent: () => isCurrent })).toBe(false);
  expect(log).toEqual([]);
});

test('a server that never answers keeps nobody at the end of a game', async () => {
  // Has to precede the check, which starts its time limit with whichever setTimeout is in place.
  vi.useFakeTimers();
  const { submission, log } = createBench({
    isOnline: true,
    rows: board(1),
    // The bench's fetch ignores the abort signal, so the time limit itself has to end the wait.
    // The cached row of 10 then puts 5 at rank 2.
    answer: () => new Promise(() => {}),
  });
  const look = submission.check(5, GAME);
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect([await look, log]).toEqual([true, ['rank 2']]);
});

test('a record that was put aside while its place was looked up is asked for later, and only then', async () => {
  const { submission, log } = createBench({ isOnline: true, answer: () => ({ qualifies: true, rank: 1 }) });
  const look = submission.check(5, GAME);
  // The check has registered itself before its first await, so it can be taken back at once. That
  // makes the running look-up unwanted, and a second call finds nothing.
  const askAgain = submission.putAside();
  expect([await look, log, submission.putAside()]).toEqual([false, [], null]);
  askAgain?.();
  // Asking again returns no promise, so the log is the sign that the new check is done.
  await vi.waitUntil(() => log.length > 0);
  expect(log).toEqual(['rank 1']);
});

test.each<[string, BenchOptions, string[]]>([
  ['waits for the network', {}, ['queued Ann', 'submitted']],
  ['waits after a failure', { isOnline: true }, ['queued Ann', 'submitted']],
  [
    'is sent',
    { isOnline: true, answer: () => ({ ok: true, record: { scoreId: 's1' } }) },
    ['remembered s1', 'forgot campaign', 'medal', 'submitted'],
  ],
  [
    'waits for the next sign-in',
    { isOnline: true, status: 401, answer: () => ({ ok: false }) },
    ['queued Ann', 'submitted'],
  ],
  [
    'waits while the server fails',
    { isOnline: true, status: 503, answer: () => ({ ok: false }) },
    ['queued Ann', 'submitted'],
  ],
  ['is turned down', { isOnline: true, answer: () => ({ ok: false }) }, ['submitted']],
  ['never leaves an administrator’s machine', { isAdmin: true }, ['skipped']],
])('a record %s', async (_, options, expected) => {
  const { submission, log, state } = createBench(options);
  // Set directly because submit reads the score and the game from the prompt and not from its
  // arguments.
  state.gameData = { ...GAME, score: 50 };
  await submission.submit('Ann');
  expect(log).toEqual(expected);
});

test('a record that is sent slowly leaves the next prompt alone', async () => {
  const { submission, log, state } = createBench({
    isOnline: true,
    answer() {
      // Submit noted session 0 and finds 1 after the answer, so it must not close what is now
      // open.
      state.sessionId++;
      return { ok: false };
    },
  });
  state.gameData = { ...GAME, score: 50 };
  await submission.submit('Ann');
  expect(log).toEqual([]);
});
