import type { RunMode } from '../game/engine/types';
import type { WorldRunContent } from '../game/stage/world-run-content';
import type { CampaignRunRecord } from '../inferno/ending/campaign-endgame-stats';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';

/** The counters of a whole campaign run. They outlast the launch. */
export interface CampaignEndgameStats {
  /** "campaign", or the run of a community campaign. */
  selectScope(scope?: string): void;
  reset(): void;
  levelStarted(globalLevel: unknown): void;
  addXP(amount: unknown): void;
  addLink(size: number, secret?: boolean): void;
  addCombo(): void;
  addItem(id: string): void;
  useItem(id: string): void;
  addCard(id: string): void;
  /** True only the first time since the last reset, like the next one. */
  markTelemetryStarted(): boolean;
  markTelemetryCompleted(): boolean;
  snapshot(): CampaignRunRecord;
  restore(saved: unknown): void;
}

/** Level zero stands for the whole run. */
export const CAMPAIGN_ENDGAME_TELEMETRY_KEY = 'campaign:g0';

export type CampaignTelemetryEvent = 'played' | 'completed';

export interface CampaignEndgameRuntimeDeps {
  storage: Storage;
  fetch: RuntimeEnvironment['fetch'];
  statsApi: string;
  runMode(): RunMode;
  isEditorPlay(): boolean;
  runContent: Pick<WorldRunContent, 'onlineWorld'>;
  isAdminModeActive(): boolean;
  isOnlineFeatureAvailable(): boolean;
  createCampaignEndgameStats(deps: { storage: Storage }): CampaignEndgameStats;
}

export interface CampaignEndgameRuntimeDomain {
  stats: CampaignEndgameStats;
  telemetryKey: string;
  /** Whether this run counts for the statistics of a whole campaign. */
  shouldTrack(): boolean;
  /** Whether the backend took it. Never rejects. */
  postTelemetry(
    levelKey: string,
    event: CampaignTelemetryEvent,
    signal?: AbortSignal | null,
  ): Promise<boolean>;
  /** Tells the backend once that an official run has begun. */
  startTelemetry(): void;
}

export function createCampaignEndgameRuntimeDomain(
  deps: CampaignEndgameRuntimeDeps,
): CampaignEndgameRuntimeDomain {
  const { runContent } = deps;
  const stats = deps.createCampaignEndgameStats({ storage: deps.storage });

  async function postTelemetry(
    levelKey: string,
    event: CampaignTelemetryEvent,
    signal: AbortSignal | null = null,
  ): Promise<boolean> {
    try {
      const response = await deps.fetch(deps.statsApi, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ levelKey, event }),
        ...(signal && { signal }),
      });
      return response.ok;
    } catch {
      return false;
    }
  }

  return {
    stats,
    telemetryKey: CAMPAIGN_ENDGAME_TELEMETRY_KEY,
    postTelemetry,

    shouldTrack() {
      const { practice, versus, coop, survival, demo } = deps.runMode();
      if (practice || versus || coop || survival || demo || deps.isEditorPlay()) return false;
      return !runContent.onlineWorld || runContent.onlineWorld.isCommunityCampaign === true;
    },

    startTelemetry() {
      if (deps.isAdminModeActive() || !deps.isOnlineFeatureAvailable()) return;
      if (stats.markTelemetryStarted()) void postTelemetry(CAMPAIGN_ENDGAME_TELEMETRY_KEY, 'played');
    },
  };
}
