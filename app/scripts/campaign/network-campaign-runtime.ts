/*
 * Ties a backend probe to the campaign data loader. The probe fetches the campaign API itself, so
 * its answer doubles as fresh data: on recovery that answer is published and written to the
 * loader's cache. In return the loader reads and sets the availability that the probe side keeps.
 * The two refer to each other, so both are built first and the probe is started last.
 */
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { withinTime } from '../runtime/time-limit';
import {
  type CampaignDataLoader,
  campaignDataOfAnswer,
  createCampaignDataLoader,
} from './campaign-data-loader';
import type { CampaignData } from './campaign-data-types';
import { createNetworkAvailability, type NetworkAvailability } from './network-availability';

/** Until it ends, no other probe tells that the backend is back. What it then sends may take its time. */
const PROBE_LIMIT_MS = 15_000;

type MapRedraw = (options: { centerOnSelected: true }) => void;

export interface NetworkCampaignRuntimeDeps
  extends Pick<
    RuntimeEnvironment,
    'window' | 'document' | 'navigator' | 'startTimeout' | 'cancelTimeout' | 'fetch' | 'persistentStore'
  > {
  campaignApi: string;
  bundledUrl: string;
  cacheKey: string;
  now(): number;
  setCampaignData(data: CampaignData): void;
  isGameplayActive(): boolean;
  renderCampaignMap: MapRedraw;
  setRefreshActive(active: boolean): void;
  onNetworkChange(next: boolean, changed: boolean): void;
}

export interface NetworkCampaignRuntime {
  readonly availability: NetworkAvailability;
  readonly loader: CampaignDataLoader;
}

/** Redraws the campaign map when the player is looking at it; true when it did. */
export function refreshCampaignWorldMapIfVisible(view: {
  document: Document;
  isGameplayActive(): boolean;
  renderMap: MapRedraw;
}): boolean {
  if (view.isGameplayActive()) return false;
  const startScreen = view.document.getElementById('start-screen');
  // A missing start screen makes the chain undefined, which counts as not visible, so nothing is
  // drawn.
  if (!startScreen?.classList.contains('campaign-worlds-open')) return false;
  view.renderMap({ centerOnSelected: true });
  return true;
}

export function createNetworkCampaignRuntime(deps: NetworkCampaignRuntimeDeps): NetworkCampaignRuntime {
  const availability = createNetworkAvailability<object>({
    window: deps.window,
    document: deps.document,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
    async check() {
      try {
        const response = await withinTime(deps, PROBE_LIMIT_MS, (signal) =>
          deps.fetch(deps.campaignApi, { cache: 'no-store', signal }),
        );
        // The await keeps a body that isn't valid JSON inside this try, so it ends as null just
        // like an error status or a failed fetch.
        return response.ok ? await response.json() : null;
      } catch {
        return null;
      }
    },
    // Uses the loader constant that is assigned further down, so it must not run before that
    // assignment.
    onRecovered(answer) {
      const data = campaignDataOfAnswer(answer);
      // An answer without campaign data leaves the current data and the cache untouched.
      if (!data) return;
      deps.setCampaignData(data);
      loader.writeCache(data);
    },
    onChange: deps.onNetworkChange,
  });

  const loader = createCampaignDataLoader({
    storage: deps.persistentStore,
    fetchData: deps.fetch,
    cacheKey: deps.cacheKey,
    bundledUrl: deps.bundledUrl,
    apiUrl: deps.campaignApi,
    now: deps.now,
    onlineAvailable: availability.isAvailable,
    // Only an explicit false counts as offline; an undefined onLine does not.
    isOffline: () => deps.navigator.onLine === false,
    setNetworkAvailable: availability.setAvailable,
    setCampaignData: deps.setCampaignData,
    refreshViews: () =>
      refreshCampaignWorldMapIfVisible({
        document: deps.document,
        isGameplayActive: deps.isGameplayActive,
        renderMap: deps.renderCampaignMap,
      }),
    setRefreshActive: deps.setRefreshActive,
    startTimeout: deps.startTimeout,
    cancelTimeout: deps.cancelTimeout,
  });

  // Comes after the loader exists, because a recovery calls loader.writeCache.
  availability.start();
  return Object.freeze({ availability, loader });
}
