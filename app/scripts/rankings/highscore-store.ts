import type { AuthenticatedBackendClient } from '../auth/authenticated-backend-client';
import { isRecord } from '../rules/is-record';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { boardOf, CAMPAIGN_BOARD, inBoardOrder } from './board-order';
import { createPublicProfiles } from './hall-of-fame/public-profiles';
import { isNetworkFailure } from './network-failure';
import { createPendingQueue, type PendingHighscore, pendingRow } from './pending-highscores';
import { isPlayerScore, rememberPersonalBest } from './personal-bests';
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
  buildCurrentAuthHeader: AuthenticatedBackendClient['authHeader'];
  /** Told of every board that is kept, the campaign's also on its own. */
  onCampaignScoresWritten(scores: readonly ScoreRow[]): void;
  onModeScoresWritten?(worldId: string, scores: readonly ScoreRow[]): void;
  /** The campaign's board has just come from the server. */
  onCampaignLeaderboardScores(scores: readonly ScoreRow[]): void;
  setMainDataRefreshingSafe(isRefreshing: boolean): void;
}

/** How many records a board has places for. */
export const MOST_ROWS = 1000;
const MOST_FETCHED = 100;
const FRESH_MS = 60_000;
const CACHE_PREFIX = 'qv_highscores_cache_v2_';

/** Anything but a number of rows means all that can be had. */
const clampLimit = (limit: unknown): number =>
  Math.min(MOST_FETCHED, Math.max(1, Math.trunc(Number(limit)) || MOST_FETCHED));

const rowsIn = (scores: readonly unknown[]): ScoreRow[] => scores.filter(isRecord);

export function createHighscoreStore(deps: HighscoreStoreDeps): HighscoreStore {
  const { persistentStore, navigator } = deps;
  const queue = createPendingQueue(persistentStore);
  const profiles = createPublicProfiles(deps, deps.editorApi);
  const refreshes = new Map<string, Promise<readonly ScoreRow[] | null>>();
  let sync: Promise<number> | null = null;

  function readHighscoresCacheMeta(worldId: string): HighscoreCache | null {
    try {
      const stored: unknown = JSON.parse(persistentStore.getItem(CACHE_PREFIX + worldId) ?? 'null');
      if (!isRecord(stored) || !Array.isArray(stored.scores)) return null;
      return { cachedAt: Number(stored.cachedAt) || 0, scores: rowsIn(stored.scores) };
    } catch {
      return null;
    }
  }

  function readHighscoresCache(worldId: string): readonly ScoreRow[] | null {
    const rows = [...queue.rowsOf(worldId), ...(readHighscoresCacheMeta(worldId)?.scores ?? [])];
    return rows.length > 0 ? inBoardOrder(worldId, rows).slice(0, MOST_ROWS) : null;
  }

  function isHighscoresCacheFresh(worldId: string, ttlMs = FRESH_MS): boolean {
    const cache = readHighscoresCacheMeta(worldId);
    return cache !== null && Date.now() - cache.cachedAt < ttlMs;
  }

  function writeHighscoresCache(worldId: string, scores: readonly ScoreRow[]): void {
    if (!Array.isArray(scores)) return;
    const owner = deps.getUserSub();
    for (const row of scores) {
      if (isPlayerScore(row, owner)) rememberPersonalBest(persistentStore, owner, worldId, row.score);
    }
    if (worldId === CAMPAIGN_BOARD) deps.onCampaignScoresWritten(scores);
    deps.onModeScoresWritten?.(worldId, scores);
    try {
      persistentStore.setItem(CACHE_PREFIX + worldId, JSON.stringify({ cachedAt: Date.now(), scores }));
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
    const response = await deps.fetch(address, { cache: 'no-store', credentials: 'omit' });
    const answer: unknown = await response.json();
    if (!isRecord(answer) || !answer.ok || !Array.isArray(answer.scores)) {
      throw new Error('highscores-load-failed');
    }
    const scores = inBoardOrder(worldId, await profiles.withAvatars(rowsIn(answer.scores)));
    writeHighscoresCache(worldId, scores);
    return scores;
  }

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

  const refreshHighscoresInBackground: HighscoreStore['refreshHighscoresInBackground'] = async ({
    force = false,
    worldId = CAMPAIGN_BOARD,
    limit,
  } = {}) => {
    if (!force && isHighscoresCacheFresh(worldId)) return readHighscoresCache(worldId);
    const count = clampLimit(limit);
    const key = `${worldId} ${count}`;
    const running = refreshes.get(key);
    if (running) return running;

    if (refreshes.size === 0) deps.setMainDataRefreshingSafe(true);
    const started = refresh(worldId, count).finally(() => {
      refreshes.delete(key);
      if (refreshes.size === 0) deps.setMainDataRefreshingSafe(false);
    });
    refreshes.set(key, started);
    return started;
  };

  /** False when the server wants the record again later. */
  async function send({ anonymous, payload }: PendingHighscore): Promise<boolean> {
    const authorization = anonymous ? {} : await deps.buildCurrentAuthHeader({ interactive: false });
    const response = await deps.fetch(`${deps.hsApi}/highscores`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...authorization },
      body: JSON.stringify(payload),
    });
    if (!response.ok) return false;
    const answer: unknown = await response.json();
    if (isRecord(answer) && answer.ok && isRecord(answer.record)) {
      deps.rememberSubmittedHighscore(answer.record, payload);
    }
    return true;
  }

  async function sendQueue(): Promise<number> {
    const sent = new Set<string>();
    const boards = new Set<string>();
    let waiting = queue.read();
    try {
      while (waiting.length > 0 && (await send(waiting[0]!))) {
        sent.add(waiting[0]!.id);
        boards.add(boardOf(waiting[0]!.payload));
        // A game may have ended in the meantime.
        waiting = queue.read().filter(({ id }) => !sent.has(id));
        queue.write(waiting);
      }
    } catch (error) {
      if (isNetworkFailure(error, navigator)) deps.setNetworkAvailable(false);
    }
    if (deps.isOnlineFeatureAvailable()) {
      for (const worldId of boards) void refreshHighscoresInBackground({ force: true, worldId });
    }
    return waiting.length;
  }

  return {
    readPendingHighscores: queue.read,

    queuePendingHighscore(payload, { anonymous = false } = {}) {
      const owner = anonymous ? '' : deps.getUserSub();
      const row: ScoreRow = {
        ...pendingRow(queue.add(payload, anonymous)),
        userSub: owner,
        avatarUrl: anonymous ? '' : deps.getCurrentUserAvatarDisplayUrl(),
      };
      deps.rememberSubmittedHighscore(row, row);
      rememberPersonalBest(persistentStore, owner, boardOf(payload), payload.score);
      return row;
    },

    async syncPendingHighscores() {
      if (!sync) {
        if (!deps.isOnlineFeatureAvailable()) return undefined;
        sync = sendQueue().finally(() => {
          sync = null;
        });
      }
      return sync;
    },

    readHighscoresCache,
    readHighscoresCacheMeta,
    isHighscoresCacheFresh,

    invalidateHighscoresCache(worldId) {
      try {
        persistentStore.removeItem(CACHE_PREFIX + worldId);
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
