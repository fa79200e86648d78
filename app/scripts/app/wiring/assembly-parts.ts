import { getAchievementRuntime } from '../../achievements/achievement-service';
import { createSteamProgressRuntime } from '../../achievements/steam-progress';
import { readAuthWriteQueue } from '../../auth/queued-writes';
import type { CampaignRuntimeParts } from '../../campaign/campaign-runtime-parts';
import type { CampaignShellParts } from '../../campaign/campaign-shell-parts';
import { getBlackHoleArt } from '../../game/effects/black-hole-art';
import type { GameplayEngineParts } from '../../game/engine/gameplay-engine-assembly-parts';
import type { PlayerSessionParts } from '../../game/engine/player-session-assembly-parts';
import { cancelDeathAnnouncement } from '../../game/outcome/death-announcement';
import type { RewardSystemParts } from '../../game/rewards/reward-ports';
import type { GameplayHudParts } from '../../game/stage/gameplay-hud-parts';
import { createCampaignEndgameStats } from '../../inferno/campaign-endgame-stats';
import { infernoLevelConfiguration } from '../../inferno/encounter-level';
import { infernoFallMs } from '../../inferno/speed-curve';
import { renderMainDataRefresh, renderMenuNetworkAvailability } from '../../menu/menu-network-view';
import { createGameplayRankSession } from '../../rankings/gameplay-rank-session';
import { ABSENT_COOP_BRAKE, ABSENT_COOP_PIECE_RULES } from '../absent/coop-runtime';
import { createEditorAccessRuntime, createEditorTermsStatusSession } from '../absent/editor-session';
import { ABSENT_REWARD_PARTS } from '../absent/reward-parts';
import { ABSENT_VERSUS_INVENTORY } from '../absent/versus-inventory';

// What the assemblies can't import themselves: parts of other subsystems, real or waiting for their builder.

export const CAMPAIGN_SHELL_PARTS: CampaignShellParts = {
  onlineCellColor: () => null,
  createEditorAccessRuntime,
  createEditorTermsStatusSession,
};

export const CAMPAIGN_DATA_PARTS: CampaignRuntimeParts = {
  createCampaignEndgameStats,
  infernoFallMs,
  infernoLevelConfiguration,
  getAchievementRuntime,
  renderMenuNetworkAvailability,
  renderMainDataRefresh,
  readAuthWriteQueue,
};

export const PLAYER_SESSION_PARTS: PlayerSessionParts = {
  ...ABSENT_VERSUS_INVENTORY,
  createGameplayRankSession,
  createSteamProgressRuntime,
  getAchievementRuntime,
};

export const ENGINE_PARTS: GameplayEngineParts = {
  ...ABSENT_COOP_PIECE_RULES,
  ...ABSENT_COOP_BRAKE,
  cancelDeathAnnouncement,
};

export const HUD_PARTS: GameplayHudParts = {
  blackHoleCoreUrl: (document) => getBlackHoleArt(document).urls.core,
};

export const rewardParts = (store: Storage): RewardSystemParts => ({
  ...ABSENT_REWARD_PARTS,
  queuedAuthWrites: () => readAuthWriteQueue(store),
});
