import { getAchievementRuntime } from '../../achievements/achievement-service';
import { createSteamProgressRuntime } from '../../achievements/steam-progress';
import { readAuthWriteQueue } from '../../auth/queued-writes';
import type { CampaignRuntimeParts } from '../../campaign/campaign-runtime-parts';
import { getBlackHoleArt } from '../../game/effects/obstacles/black-hole-art';
import { cancelDeathAnnouncement } from '../../game/outcome/game-over/death-announcement';
import type { RewardSystemParts } from '../../game/rewards/reward-ports';
import type { GameplayHudParts } from '../../game/stage/hud/gameplay-hud-parts';
import { infernoLevelConfiguration } from '../../inferno/encounter-level';
import { createCampaignEndgameStats } from '../../inferno/ending/campaign-endgame-stats';
import { infernoFallMs } from '../../inferno/speed-curve';
import { renderMainDataRefresh, renderMenuNetworkAvailability } from '../../menu/menu-network-view';
import { createGameplayRankSession } from '../../rankings/gameplay-rank-session';
import { collectOpponentActiveEffects } from '../../versus/rival/panel/opponent-effects';
import { ABSENT_COOP_BRAKE, ABSENT_COOP_PIECE_RULES } from '../absent/coop-runtime';
import { createEditorAccessRuntime, createEditorTermsStatusSession } from '../absent/editor-session';
import { ABSENT_REWARD_PARTS } from '../absent/reward-parts';
import { ABSENT_VERSUS_INVENTORY } from '../absent/versus-inventory';
import type { CampaignShellParts } from '../assemblies/campaign/campaign-shell-parts';
import type { GameplayEngineParts } from '../assemblies/engine/gameplay-engine-assembly-parts';
import type { PlayerSessionParts } from '../assemblies/engine/player-session-assembly-parts';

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
  collectOpponentActiveEffects,
  queuedAuthWrites: () => readAuthWriteQueue(store),
});
