/*
 * Keeps copies of the score boards in storage, loads them from the server and sends the player's
 * queued records. A new record enters the queue first and is mixed into its board whenever that is
 * read, so it shows before the server has it. A sync sends the queue one record at a time and then
 * reloads the boards that changed. One shared promise keeps syncs from overlapping, and a map of
 * running loads does the same for each board and row count.
 */
import { isRecord } from '../rules/is-record';
import { boardCopyKey, copiedBoards } from '../runtime/board-copies';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { boardOf, CAMPAIGN_BOARD, inBoardOrder } from './board-order';
import { createPublicProfiles } from './hall-of-fame/public-profiles';
import { isNetworkFailure } from './network-failure';
import { createPendingQueue, type PendingHighscore, pendingRow } from './pending-highscores';
import { isPlayerScore, PERSONAL_SCORE_MODES, rememberPersonalBest } from './personal-bests';
import type { SendRecord } from './record-sender';
import type { HighscoreCache, HighscoreStore, ScoreRow, SubmittedRecordSession } from './record-types';

export interface HighscoreStoreDeps extends Pick<RuntimeEnvironment, 'persistentStore' | 'fetch'> {
  navigator: Pick<Navigator, 'onLine'>;
  /** Where the boards are. */
  hsApi: string;
  /** Where the players' public profiles are. */
  editorApi: string;
  /** Empty for a guest. */
  getUserSub(): string;
  getCurrentUserAvatarDisplayUrl(): string;
  rememberSubmittedHighscore: SubmittedRecordSession['remember'];
  isOnlineFeatureAvailable(): boolean;
  setNetworkAvailable(isAvailable: boolean): void;
  sendRecord: SendRecord;
  /** Told of every board that is kept, the campaign's also on its own. */
  onCampaignScoresWritten(scores: readonly ScoreRow[]): void;
  onModeScoresWritten?(worldId: string, scores: readonly ScoreRow[]): void;
  /** The campaign's board has just come from the server. */
  onCampaignLeaderboardScores(scores: readonly ScoreRow[]): void;
  setMainDataRefreshingSafe(isRefreshing: boolean): void;
}

/** How many records a board has places for. */
export const MOST_ROWS = 1000;
/**
 * Both the default and the ceiling for one request; a copy combined with queued records may hold
 * more.
 */
const MOST_FETCHED = 100;
const FRESH_MS = 60_000;
/** Of how many boards of others' worlds a copy is kept. */
const MOST_WORLD_COPIES = 8;

/** Anything but a number of rows means all that can be had. */
const clampLimit = (limit: unknown): number =>
  Math.min(MOST_FETCHED, Math.max(1, Math.trunc(Number(limit)) || MOST_FETCHED));

const rowsIn = (scores: readonly unknown[]): ScoreRow[] => scores.filter(isRecord);

export function createHighscoreStore(deps: HighscoreStoreDeps): HighscoreStore {
  const { persistentStore, navigator } = deps;
  const queue = createPendingQueue(persistentStore);
  const profiles = createPublicProfiles(deps, deps.editorApi);
  // Holds a load only while it runs. The key is made of the board and the row count, so different
  // counts load separately.
  const refreshes = new Map<string, Promise<readonly ScoreRow[] | null>>();
  let sync: Promise<number> | null = null;
  /** The entries that have to wait for their owners. */
  const passedOver = new Set<string>();

  // The stored copy alone, without queued records. Damaged JSON or a wrong shape counts as no
  // copy, and an unusable time becomes 0, which makes the copy stale.
  function readHighscoresCacheMeta(worldId: string): HighscoreCache | null {
    try {
      const stored: unknown = JSON.parse(persistentStore.getItem(boardCopyKey(worldId)) ?? 'null');
      if (!isRecord(stored) || !Array.isArray(stored.scores)) return null;
      return { cachedAt: Number(stored.cachedAt) || 0, scores: rowsIn(stored.scores) };
    } catch {
      return null;
    }
  }

  // Null also stands for a board whose copy is empty, so it doesn't prove that no copy is kept.
  function readHighscoresCache(worldId: string): readonly ScoreRow[] | null {
    const rows = [...queue.rowsOf(worldId), ...(readHighscoresCacheMeta(worldId)?.scores ?? [])];
    return rows.length > 0 ? inBoardOrder(worldId, rows).slice(0, MOST_ROWS) : null;
  }

  // With the default, a copy 59,999 ms old is fresh and one of 60,000 ms is not. Queued records
  // have no say in it.
  function isHighscoresCacheFresh(worldId: string, ttlMs = FRESH_MS): boolean {
    const cache = readHighscoresCacheMeta(worldId);
    return cache !== null && Date.now() - cache.cachedAt < ttlMs;
  }

  /** Makes place for the copy of another board. The player's own modes always keep theirs. */
  function dropOldCopies(next: string): void {
    const ages = copiedBoards(persistentStore)
      .filter((worldId) => worldId !== next && !PERSONAL_SCORE_MODES.some((mode) => mode === worldId))
      .map((worldId) => ({ worldId, cachedAt: readHighscoresCacheMeta(worldId)?.cachedAt ?? 0 }))
      .sort((a, b) => b.cachedAt - a.cachedAt);
    // One place is set aside for the board about to be written: the seven latest others stay,
    // which makes eight with it.
    for (const { worldId } of ages.slice(MOST_WORLD_COPIES - 1)) {
      persistentStore.removeItem(boardCopyKey(worldId));
    }
  }

  // Personal bests and listeners come before storage, so they get the scores even if the copy
  // can't be written.
  function writeHighscoresCache(worldId: string, scores: readonly ScoreRow[]): void {
    if (!Array.isArray(scores)) return;
    const owner = deps.getUserSub();
    for (const row of scores) {
      if (isPlayerScore(row, owner)) rememberPersonalBest(persistentStore, owner, worldId, row.score);
    }
    if (worldId === CAMPAIGN_BOARD) deps.onCampaignScoresWritten(scores);
    deps.onModeScoresWritten?.(worldId, scores);
    try {
      dropOldCopies(worldId);
      persistentStore.setItem(boardCopyKey(worldId), JSON.stringify({ cachedAt: Date.now(), scores }));
    } catch {
      // The board is asked for again.
    }
  }

  async function fetchHighscoresTop(
    worldId = CAMPAIGN_BOARD,
    limit: unknown = MOST_FETCHED,
  ): Promise<readonly ScoreRow[]> {
    const board = worldId === CAMPAIGN_BOARD ? '' : `&worldId=${encodeURIComponent(worldId)}`;
    const address = `${deps.hsApi}/highscores/top?limit=${clampLimit(limit)}${board}`;
    // Goes past the browser's HTTP cache and sends no cookies.
    const response = await deps.fetch(address, { cache: 'no-store', credentials: 'omit' });
    const answer: unknown = await response.json();
    // The body's ok decides here, not the HTTP status; a body that isn't JSON has already rejected
    // above.
    if (!isRecord(answer) || !answer.ok || !Array.isArray(answer.scores)) {
      throw new Error('highscores-load-failed');
    }
    // The pictures are added before the board is written, so the copy holds them as well.
    const scores = inBoardOrder(worldId, await profiles.withAvatars(rowsIn(answer.scores)));
    writeHighscoresCache(worldId, scores);
    return scores;
  }

  // Turns a failed load into null, so that callers who don't wait for it leave no unhandled
  // rejection.
  async function refresh(worldId: string, limit: number): Promise<readonly ScoreRow[] | null> {
    try {
      const scores = await fetchHighscoresTop(worldId, limit);
      if (worldId === CAMPAIGN_BOARD) deps.onCampaignLeaderboardScores(scores);
      return scores;
    } catch (error) {
      console.warn('Highscores background refresh failed', error);
      return null;
    }
  }

  // force only skips the look at the copy's age; a load already running for the same board and
  // count is still shared.
  const refreshHighscoresInBackground: HighscoreStore['refreshHighscoresInBackground'] = async ({
    force = false,
    worldId = CAMPAIGN_BOARD,
    limit,
  } = {}) => {
    if (!force && isHighscoresCacheFresh(worldId)) return readHighscoresCache(worldId);
    // Clamped before the key is made, so that no limit and a limit of 100 share one load.
    const count = clampLimit(limit);
    const key = `${worldId} ${count}`;
    const running = refreshes.get(key);
    if (running) return running;

    // Has to be asked before the new load is entered, as an empty map is the sign that this is the
    // first.
    if (refreshes.size === 0) deps.setMainDataRefreshingSafe(true);
    const started = refresh(worldId, count).finally(() => {
      refreshes.delete(key);
      if (refreshes.size === 0) deps.setMainDataRefreshingSafe(false);
    });
    // The finally above can't have run yet, since promise callbacks wait for the current code to
    // end; the entry is in place before it is deleted.
    refreshes.set(key, started);
    return started;
  };

  // Tells who holds the record up. No response means that it can't go out for its owner now, and a
  // failed status is the server's. Any successful status counts as sent, even with ok: false in
  // the body: a refused record isn't offered again. A network failure is thrown.
  async function send({ anonymous, owner, payload }: PendingHighscore): Promise<'sent' | 'owner' | 'server'> {
    const response = await deps.sendRecord(payload, anonymous ? '' : owner);
    if (!response) return 'owner';
    if (!response.ok) return 'server';
    const answer: unknown = await response.json();
    if (isRecord(answer) && answer.ok && isRecord(answer.record)) {
      deps.rememberSubmittedHighscore(answer.record, payload);
    }
    return 'sent';
  }

  async function sendQueue(): Promise<number> {
    const sent = new Set<string>();
    const boards = new Set<string>();
    let waiting = queue.read();
    // Entries waiting for their owners are stepped over, so the ones behind them still get their
    // turn.
    const next = () => waiting.find(({ id }) => !passedOver.has(id));
    try {
      for (let entry = next(); entry; entry = next()) {
        const waitsFor = await send(entry);
        // Ends the run with this entry still queued, which keeps the order for the next one.
        if (waitsFor === 'server') break;
        if (waitsFor === 'owner') {
          passedOver.add(entry.id);
          continue;
        }
        sent.add(entry.id);
        boards.add(boardOf(entry.payload));
        // A game may have ended in the meantime.
        waiting = queue.read().filter(({ id }) => !sent.has(id));
        // The queue was read anew just before this; writing the older list would wipe out a record
        // added while this one was being sent.
        queue.write(waiting);
      }
    } catch (error) {
      // Other errors end the run too, but say nothing about the network. The entry that failed
      // stays queued.
      if (isNetworkFailure(error, navigator)) deps.setNetworkAvailable(false);
    }
    if (deps.isOnlineFeatureAvailable()) {
      // Forced, since a copy that is still fresh lacks what was just sent. Nobody waits for these
      // loads, so the sync ends without them.
      for (const worldId of boards) void refreshHighscoresInBackground({ force: true, worldId });
    }
    // Counts the entries that wait for their owners as well.
    return waiting.length;
  }

  return {
    readPendingHighscores: queue.read,

    // An anonymous record has no owner unless one is passed in; otherwise it belongs to whoever is
    // signed in now, not at the time of sending.
    queuePendingHighscore(payload, { anonymous = false, owner = anonymous ? '' : deps.getUserSub() } = {}) {
      const row: ScoreRow = {
        ...pendingRow(queue.add(payload, owner, anonymous)),
        userSub: owner,
        avatarUrl: anonymous ? '' : deps.getCurrentUserAvatarDisplayUrl(),
      };
      // There is no server record yet, so the row stands in for both; send reports again once the
      // server has answered with its own.
      deps.rememberSubmittedHighscore(row, row);
      rememberPersonalBest(persistentStore, owner, boardOf(payload), payload.score);
      return row;
    },

    async syncPendingHighscores() {
      // Whoever asks may just have signed in.
      passedOver.clear();
      if (!sync) {
        // Undefined says that nothing was tried, while 0 says that the queue is empty.
        if (!deps.isOnlineFeatureAvailable()) return undefined;
        sync = sendQueue().finally(() => {
          sync = null;
        });
      }
      // Callers that come during a run get its promise, and with it the same count.
      return sync;
    },

    readHighscoresCache,
    readHighscoresCacheMeta,
    isHighscoresCacheFresh,

    invalidateHighscoresCache(worldId) {
      try {
        persistentStore.removeItem(boardCopyKey(worldId));
      } catch {
        // It grows old by itself.
      }
    },

    writeHighscoresCache,
    fetchHighscoresTop,
    loadPublicProfileMap: profiles.load,
    refreshHighscoresInBackground,
  };
}
