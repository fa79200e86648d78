import type { CampaignDataAssemblyPorts } from '../app/ports/campaign-data';
import type { BaseLevelConfig, PlacedLevelConfig } from '../game/launch/level-configuration';
import type { ActiveLevelConfig } from '../game/launch/types';
import type { InfernoWorld } from '../inferno/inferno-world';
import type { ProfileProgress, QueuedWrite } from '../rules/profile-progress';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { WorldEntry } from './campaign-data-types';
import type { CampaignEndgameStats } from './campaign-endgame-runtime-domain';

/** The assembly's ports, with the backend's addresses. */
export type CampaignRuntimePorts = CampaignDataAssemblyPorts & {
  EDITOR_API: string;
  CAMPAIGN_API: string;
  STATS_API: string;
};

/** The part of the achievement service that follows the campaign. */
export interface CampaignAchievements {
  syncCampaignProgress(
    progress: Partial<ProfileProgress> | null | undefined,
    worlds: readonly WorldEntry[],
    owner: string,
    options: { awardMilestones: boolean },
  ): void;
}

/** What the campaign's runtime takes from other rooms. */
export interface CampaignRuntimeParts {
  createCampaignEndgameStats(deps: { storage: Storage }): CampaignEndgameStats;
  /** Milliseconds per cell of a speed in percent of the fastest. */
  infernoFallMs(speedPercent: number): number;
  infernoLevelConfiguration(
    baseConfig: BaseLevelConfig,
    globalLevel: number,
    initialFallMs: number,
    world: InfernoWorld,
  ): ActiveLevelConfig & PlacedLevelConfig;
  getAchievementRuntime(window: RuntimeWindow): CampaignAchievements | null | undefined;
  renderMenuNetworkAvailability(document: Document, online: boolean): void;
  renderMainDataRefresh(document: Document, active: boolean, title: string): void;
  /** The writes that wait for the network, oldest first. */
  readAuthWriteQueue(storage: Storage): readonly QueuedWrite[];
}
