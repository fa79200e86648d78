/*
 * Gathers functions from many feature folders into typed bundles, one for each assembly that needs
 * them, so the assemblies can receive them as values and depend on the types alone. Nearly all
 * entries are plain references under their own names, and loading the module calls none of them.
 * Two bundles do a little more: the one for the display wraps a lookup in a function of the
 * document, and the one for rewards is built on request because it needs a store.
 */
import { getAchievementRuntime } from '../../achievements/achievement-service';
import { createSteamProgressRuntime } from '../../achievements/steam-progress';
import { readAuthWriteQueue } from '../../auth/queued-writes';
import type { CampaignRuntimeParts } from '../../campaign/campaign-runtime-parts';
import { createEditorAccessRuntime } from '../../editor/access/access';
import { createEditorTermsStatusSession } from '../../editor/terms/status-session';
import { renderCoopCardPointers } from '../../game/coop/dialogs/card-pointers';
import { coopAirFallMultiplier, createCoopAirContactSession } from '../../game/coop/pieces/air-contact';
import { coopBrakeMultiplier, coopBrakeRemaining, spendCoopBrake } from '../../game/coop/pieces/brake';
import { createCoopBrakeView } from '../../game/coop/pieces/brake-view';
import { getBlackHoleArt } from '../../game/effects/obstacles/black-hole-art';
import { cancelDeathAnnouncement } from '../../game/outcome/game-over/death-announcement';
import type { RewardSystemParts } from '../../game/rewards/reward-ports';
import type { GameplayHudParts } from '../../game/stage/hud/gameplay-hud-parts';
import { onlineCellColor } from '../../game/stage/level-sketch-colors';
import { infernoLevelConfiguration } from '../../inferno/encounter-level';
import { createCampaignEndgameStats } from '../../inferno/ending/campaign-endgame-stats';
import { infernoFallMs } from '../../inferno/speed-curve';
import { renderMainDataRefresh, renderMenuNetworkAvailability } from '../../menu/menu-network-view';
import { createGameplayRankSession } from '../../rankings/gameplay-rank-session';
import { createVersusInventoryAttackFlightView } from '../../versus/exchanges/inventory/inventory-attack-flight-view';
import { createVersusInventoryExchangeModel } from '../../versus/exchanges/inventory/inventory-exchange-model';
import { createVersusInventoryStealSession } from '../../versus/exchanges/inventory/inventory-steal-session';
import { collectOpponentActiveEffects } from '../../versus/rival/panel/opponent-effects';
import type { CampaignShellParts } from '../assemblies/campaign/campaign-shell-parts';
import type { GameplayEngineParts } from '../assemblies/engine/gameplay-engine-assembly-parts';
import type { PlayerSessionParts } from '../assemblies/engine/player-session-assembly-parts';
import { CARD_ATTACK_PARTS } from './card-attack-parts';

// What the assemblies take from other rooms.

export const CAMPAIGN_SHELL_PARTS: CampaignShellParts = {
  onlineCellColor,
  createEditorAccessRuntime,
  createEditorTermsStatusSession,
};

/**
 * The queue reader goes in as it is, without a store bound to it, unlike in rewardParts below. The
 * achievement lookup is the same function that the player session gets, so both go through one
 * entry point.
 */
export const CAMPAIGN_DATA_PARTS: CampaignRuntimeParts = {
  createCampaignEndgameStats,
  infernoFallMs,
  infernoLevelConfiguration,
  getAchievementRuntime,
  renderMenuNetworkAvailability,
  renderMainDataRefresh,
  readAuthWriteQueue,
};

/**
 * These are creators and one lookup, not finished sessions. Whoever receives the bundle decides
 * when each is made and owns the result.
 */
export const PLAYER_SESSION_PARTS: PlayerSessionParts = {
  createVersusInventoryAttackFlightView,
  createVersusInventoryExchangeModel,
  createVersusInventoryStealSession,
  createGameplayRankSession,
  createSteamProgressRuntime,
  getAchievementRuntime,
};

/**
 * The multiplier and brake functions are handed over beside the creators, so the engine can call
 * them directly without importing the cooperative game's pieces.
 */
export const ENGINE_PARTS: GameplayEngineParts = {
  createCoopAirContactSession,
  coopAirFallMultiplier,
  coopBrakeMultiplier,
  createCoopBrakeView,
  spendCoopBrake,
  coopBrakeRemaining,
  cancelDeathAnnouncement,
};

export const HUD_PARTS: GameplayHudParts = {
  // The art is asked for on each call and for the document passed in, so no address is fixed while
  // the module loads. Of the art's addresses only that of the core is passed on.
  blackHoleCoreUrl: (document) => getBlackHoleArt(document).urls.core,
};

/**
 * Each call returns a new bundle tied to the given store, though the functions taken from other
 * modules are the same ones every time.
 */
export const rewardParts = (store: Storage): RewardSystemParts => ({
  renderCoopCardPointers,
  ...CARD_ATTACK_PARTS,
  collectOpponentActiveEffects,
  // The store is bound here, so the rewards can ask for the queue without knowing where it is
  // kept. It is read anew on each call, so writes queued after the bundle was built can show up.
  queuedAuthWrites: () => readAuthWriteQueue(store),
});
