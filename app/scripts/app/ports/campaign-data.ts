import type { ActiveLevelSession } from '../../game/launch/active-level-session';
import type { WorldRunContent } from '../../game/stage/world-run-content';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the campaign data gives to the rest of the game. */
export interface CampaignDataAssembly {
  _activeWorldLevelInfo: Unbuilt;
  applyLevelConfig: ActiveLevelSession['apply'];
  CAMPAIGN_ENDGAME_TELEMETRY_KEY: Unbuilt;
  _campaignEndgameStats: Unbuilt;
  _campaignGlobalLevelForEditor: Unbuilt;
  _campaignLevelKey: Unbuilt;
  _campaignLevelVariant: Unbuilt;
  _currentLevelKey: Unbuilt;
  EDITOR_API: Unbuilt;
  getActiveWorldData: Unbuilt;
  getLevelConfig: Unbuilt;
  _isAutoLevelName: Unbuilt;
  _isLegalCampaignProgressSession: Unbuilt;
  _isOnlineFeatureAvailable: Unbuilt;
  _isValidCampaignData: Unbuilt;
  _levelCustomName: Unbuilt;
  _levelDisplayName: Unbuilt;
  _levelFallbackName: Unbuilt;
  loadCampaignData: Unbuilt;
  _networkAvailability: Unbuilt;
  _officialLevelDisplayName: Unbuilt;
  _postCampaignEndgameTelemetry: Unbuilt;
  _recordUserProgress: Unbuilt;
  _reportLevelFinished: Unbuilt;
  _setMainDataRefreshingSafe: Unbuilt;
  _setNetworkAvailable: Unbuilt;
  _startCampaignEndgameTelemetry: Unbuilt;
  STATS_API: Unbuilt;
  _trackCampaignEndgameStats: Unbuilt;
  _worldRunContent: WorldRunContent;
  _writeCampaignDataCache: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const campaignDataCallsNames = [
  '_activeWorldLevelInfo',
  '_campaignGlobalLevelForEditor',
  '_campaignLevelKey',
  '_campaignLevelVariant',
  '_currentLevelKey',
  '_isAutoLevelName',
  '_isLegalCampaignProgressSession',
  '_isOnlineFeatureAvailable',
  '_isValidCampaignData',
  '_levelCustomName',
  '_levelDisplayName',
  '_levelFallbackName',
  '_officialLevelDisplayName',
  '_postCampaignEndgameTelemetry',
  '_recordUserProgress',
  '_reportLevelFinished',
  '_setMainDataRefreshingSafe',
  '_setNetworkAvailable',
  '_startCampaignEndgameTelemetry',
  '_trackCampaignEndgameStats',
  '_writeCampaignDataCache',
  'applyLevelConfig',
  'getActiveWorldData',
  'getLevelConfig',
  'loadCampaignData',
] as const satisfies readonly (keyof CampaignDataAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForCampaignDataAssembly = [
  'DEATHMATCH_WORLD_REF',
  'LEVELS_PER_WORLD',
  'LEVEL_CONFIGS',
  'LEVEL_HINT_MAX_LENGTH',
  '_boardDimensions',
  '_boardLevelState',
  '_cacheUserState',
  '_campaignSession',
  '_editorDocument',
  '_editorMode',
  '_gameplayTiming',
  '_identity',
  '_isAdminModeActive',
  '_isDeathmatchMode',
  '_languagePreferences',
  '_loadCachedUserState',
  '_profileStateSession',
  '_botRunnerMode',
  '_runMode',
  '_runProgress',
  '_steamAchievement',
  '_survivalProgress',
  '_trailerCapture',
  '_updateGearIndicators',
  '_versusRules',
  '_versusWorldShift',
  'buildGridVisuals',
  'campaignTotalLevels',
  'clearCurrent',
  'cancelTimeout',
  'document',
  'fetch',
  'getCampaignMapWorlds',
  'persistentStore',
  'localizedContentText',
  'localizedWorldText',
  'navigator',
  'onResize',
  'resetGrid',
  'startTimeout',
  't',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForCampaignDataAssembly = [
  'DEFAULT_SPECIAL_SPAWN_CHANCE_PERCENT',
  '_boardArrival',
  'applyBiome',
  'gameplayMode',
  '_syncPendingHighscores',
  '_authenticatedJsonWrite',
  '_updateVersusModeBtn',
  '_validateVersusOnlineSession',
  '_deathmatchProgressionConfiguration',
  '_survivalFallMs',
  '_survivalSpecialConfiguration',
  'clampSpecialSpawnChancePercent',
  '_deathmatchSpeedPercentToFallMs',
  '_gridHasFixedObstacleType',
  '_normalizeLevelSecret',
  '_resolveInitialBlockGravity',
  'placeFixedBricksForLevel',
  '_sameEditorLevelId',
  '_syncEditorAccessUi',
  '_versusDuelMissionTargets',
  'markCampaignLevelCompleted',
  'markCampaignLevelReached',
  'renderCampaignWorldMap',
] as const satisfies readonly (keyof GamePorts)[];

export type CampaignDataAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForCampaignDataAssembly)[number]
  | (typeof localRuntimePortsForCampaignDataAssembly)[number]
>;
