/*
 * Fetches the versus players and holds the last list with the time it came. load asks the server
 * whenever no request is under way, whatever the cache holds, so judging freshness by cachedAt is
 * left to the reader. Callers during a request share its promise; clear cuts that request off from
 * the cache by raising the generation.
 */
import { isRecord } from '../../rules/is-record';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { withinTime } from '../../runtime/time-limit';
import type { EloCache, EloPlayer, EloRankingsStore } from './hall-of-fame-types';

export interface EloRankingsStoreDeps
  extends Pick<RuntimeEnvironment, 'fetch' | 'startTimeout' | 'cancelTimeout'> {
  apiBase: string;
  /** The players that are held have changed. */
  onChange(): void;
  /** Wall-clock milliseconds. */
  now(): number;
}

const TIME_LIMIT_MS = 8000;

export function createEloRankingsStore(deps: EloRankingsStoreDeps): EloRankingsStore {
  let cache: EloCache | null = null;
  let loading: Promise<readonly EloPlayer[]> | null = null;
  /** Differs after each clearing: what was asked for before it isn't kept. */
  let generation = 0;

  function setCache(players: readonly EloPlayer[], cachedAt = deps.now()): void {
    cache = { players, cachedAt };
    deps.onChange();
  }

  async function request(signal: AbortSignal): Promise<readonly EloPlayer[]> {
    const address = `${deps.apiBase}/social/leaderboard?limit=100`;
    const response = await deps.fetch(address, { cache: 'no-store', signal });
    const answer: unknown = response.ok ? await response.json() : null;
    if (!isRecord(answer) || answer.ok !== true || !Array.isArray(answer.players)) {
      throw new Error('elo-rankings-load-failed');
    }
    // The copied fields come first, so avatarUrl and avatarProvider are overwritten from avatar
    // and provider, with an empty string where those are absent.
    return answer.players.filter(isRecord).map((player: EloPlayer) => ({
      ...player,
      avatarUrl: player.avatar ?? '',
      avatarProvider: player.provider ?? '',
    }));
  }

  async function loadAnew(): Promise<readonly EloPlayer[]> {
    const started = generation;
    try {
      const players = await withinTime(deps, TIME_LIMIT_MS, request);
      // setCache calls onChange while loading is still set, so a load() from within it gets the
      // promise that is just ending, not a new request.
      if (generation === started) setCache(players);
      return players;
    } finally {
      // A failure also ends here, so the next load() tries again. After a clear, loading may
      // already hold a newer request, which this older one mustn't remove.
      if (generation === started) loading = null;
    }
  }

  return {
    load() {
      loading ??= loadAnew();
      return loading;
    },
    getCache: () => cache,
    setCache,
    invalidate() {
      if (!cache) return;
      cache = { ...cache, cachedAt: 0 };
      deps.onChange();
    },
    clear() {
      generation++;
      cache = null;
      loading = null;
      deps.onChange();
    },
  };
}
