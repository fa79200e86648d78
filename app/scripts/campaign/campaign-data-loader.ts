import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import type { CampaignData } from './campaign-data-types';

export interface CampaignDataLoaderDeps {
  storage: Pick<Storage, 'getItem' | 'setItem'>;
  fetchData: RuntimeEnvironment['fetch'];
  cacheKey: string;
  bundledUrl: string;
  apiUrl: string;
  /** Milliseconds since the epoch. */
  now(): number;
  onlineAvailable(): boolean;
  /** The machine itself reports that it has no connection. */
  isOffline(): boolean;
  setNetworkAvailable(available: boolean): void;
  setCampaignData(data: CampaignData): void;
  refreshViews(): void;
  setRefreshActive(active: boolean): void;
  startTimeout(callback: () => void, delayMs: number): number;
  cancelTimeout(handle: number): void;
}

export interface CampaignDataLoader {
  isValid(data: unknown): data is CampaignData;
  writeCache(data: unknown): void;
  /** True when the backend gave a record and it was stored. */
  fetchFresh(options?: { updateViews?: boolean }): Promise<boolean>;
  /** Calls made while a refresh runs share it. Never rejects. */
  refreshInBackground(): Promise<boolean>;
  /** The backend, else the cache, else the file that ships with the game. */
  load(options?: { useCache?: boolean }): Promise<void>;
}

const FRESH_FETCH_LIMIT_MS = 5000;

export function isValidCampaignData(data: unknown): data is CampaignData {
  const worlds = (data as CampaignData | null | undefined)?.worlds;
  return typeof data === 'object' && Array.isArray(worlds) && worlds.length > 0;
}

/** The record in an answer of the campaign endpoint, if it holds a valid one. */
export function campaignDataOfAnswer(answer: unknown): CampaignData | null {
  const { found, data } = (answer ?? {}) as { found?: unknown; data?: unknown };
  return found === true && isValidCampaignData(data) ? data : null;
}

export function createCampaignDataLoader(deps: CampaignDataLoaderDeps): CampaignDataLoader {
  let refresh: Promise<boolean> | null = null;

  /** Gives up at the limit. The desktop's request proxy takes no abort signal, so the timer races the answer. */
  function withinLimit<T>(request: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      const timer = deps.startTimeout(
        () => reject(new Error('Campaign request took too long')),
        FRESH_FETCH_LIMIT_MS,
      );
      request.then(resolve, reject).finally(() => deps.cancelTimeout(timer));
    });
  }

  function readCache(): CampaignData | null {
    try {
      const text = deps.storage.getItem(deps.cacheKey);
      const data: unknown = text ? JSON.parse(text)?.data : null;
      return isValidCampaignData(data) ? data : null;
    } catch {
      return null;
    }
  }

  function writeCache(data: unknown): void {
    if (!isValidCampaignData(data)) return;
    try {
      deps.storage.setItem(deps.cacheKey, JSON.stringify({ cachedAt: deps.now(), data }));
    } catch {
      // A full or forbidden store: the record in memory serves this session.
    }
  }

  async function readBundledFile(): Promise<CampaignData | null> {
    try {
      const response = await deps.fetchData(deps.bundledUrl, { cache: 'no-store' });
      const data: unknown = response.ok ? await response.json() : null;
      return isValidCampaignData(data) ? data : null;
    } catch {
      return null;
    }
  }

  async function fetchFresh({ updateViews = false } = {}): Promise<boolean> {
    if (!deps.onlineAvailable()) return false;
    let answered = false;
    let answer: unknown;
    try {
      answer = await withinLimit(
        deps.fetchData(deps.apiUrl, { cache: 'no-store' }).then(async (response) => {
          if (!response.ok) return null;
          const text = await response.text();
          answered = true;
          return JSON.parse(text) as unknown;
        }),
      );
    } catch {
      if (deps.isOffline() || !answered) deps.setNetworkAvailable(false);
      return false;
    }
    const data = campaignDataOfAnswer(answer);
    if (!data) return false;
    deps.setCampaignData(data);
    writeCache(data);
    if (updateViews) deps.refreshViews();
    return true;
  }

  function refreshInBackground(): Promise<boolean> {
    if (refresh) return refresh;
    deps.setRefreshActive(true);
    refresh = fetchFresh({ updateViews: true })
      .catch(() => false)
      .finally(() => {
        refresh = null;
        deps.setRefreshActive(false);
      });
    return refresh;
  }

  async function load({ useCache = false } = {}): Promise<void> {
    if (await fetchFresh()) return;
    const cached = useCache ? readCache() : null;
    if (cached) {
      deps.setCampaignData(cached);
      return;
    }
    // It isn't cached: the next version of the game ships its own, which a cached copy would hide.
    const bundled = await readBundledFile();
    if (bundled) deps.setCampaignData(bundled);
  }

  return { isValid: isValidCampaignData, writeCache, fetchFresh, refreshInBackground, load };
}
