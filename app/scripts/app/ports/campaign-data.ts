import type { CampaignDataLoader } from '../../campaign/campaign-data-loader';
import type { LevelEntry } from '../../campaign/campaign-data-types';
import type {
  CampaignEndgameRuntimeDomain,
  CampaignEndgameStats,
} from '../../campaign/campaign-endgame-runtime-domain';
import type { CampaignProgressRuntime } from '../../campaign/campaign-progress-runtime';
import type { CampaignLevelInfo, CampaignLevelResolver } from '../../campaign/level-resolver';
import type { CampaignLevelTitles } from '../../campaign/level-titles';
import type { NetworkAvailability } from '../../campaign/network-availability';
import type { ActiveLevelSession } from '../../game/launch/active-level-session';
import type { WorldRunContent } from '../../game/stage/world-run-content';
import type { FallbackLevelConfig } from '../../rules/worlds/level-configs';
import type { GamePorts } from './game-ports';

/** What the campaign data gives to the rest of the game. */
export interface CampaignDataAssembly {
  /** Of the run's present level unless another is asked for. */
  _activeWorldLevelInfo: (globalLevel?: number) => CampaignLevelInfo | null;
  applyLevelConfig: ActiveLevelSession['apply'];
  CAMPAIGN_ENDGAME_TELEMETRY_KEY: string;
  _campaignEndgameStats: CampaignEndgameStats;
  _campaignGlobalLevelForEditor: CampaignProgressRuntime['campaignGlobalLevelForEditor'];
  _campaignLevelKey: CampaignLevelResolver['campaignLevelKey'];
  /** As the run plays it, unless `coop` says otherwise. */
  _campaignLevelVariant: <T extends LevelEntry | null | undefined>(
    levelData: T,
    coop?: boolean,
  ) => T | LevelEntry;
  _currentLevelKey: CampaignProgressRuntime['currentLevelKey'];
  /** The backend's address. */
  EDITOR_API: string;
  getActiveWorldData: WorldRunContent['activeData'];
  /** Of the run's present level unless another is asked for. */
  getLevelConfig: (globalLevel?: number) => FallbackLevelConfig;
  _isAutoLevelName: CampaignLevelTitles['isAutoName'];
  _isLegalCampaignProgressSession: CampaignProgressRuntime['isLegalCampaignProgressSession'];
  _isOnlineFeatureAvailable: NetworkAvailability['isAvailable'];
  _isValidCampaignData: CampaignDataLoader['isValid'];
  _levelCustomName: CampaignLevelTitles['customName'];
  _levelDisplayName: CampaignLevelTitles['displayName'];
  _levelFallbackName: CampaignLevelTitles['fallbackName'];
  loadCampaignData: CampaignDataLoader['load'];
  /** For the answers to writes that waited in the queue, once they have left it. */
  _mergeConfirmedUserProgress: CampaignProgressRuntime['mergeConfirmedProgress'];
  _networkAvailability: NetworkAvailability;
  _officialLevelDisplayName: CampaignLevelTitles['officialDisplayName'];
  _postCampaignEndgameTelemetry: CampaignEndgameRuntimeDomain['postTelemetry'];
  _recordUserProgress: CampaignProgressRuntime['recordUserProgress'];
  _reportLevelFinished: CampaignProgressRuntime['reportLevelFinished'];
  /** Shows in the main menu that fresh data is on its way. Never fails. */
  _setMainDataRefreshingSafe: (active: boolean) => void;
  _setNetworkAvailable: NetworkAvailability['setAvailable'];
  _startCampaignEndgameTelemetry: CampaignEndgameRuntimeDomain['startTelemetry'];
  STATS_API: string;
  /** After another language was chosen in the middle of a level. */
  _translateLevelNames: () => void;
  _trackCampaignEndgameStats: CampaignEndgameRuntimeDomain['shouldTrack'];
  _worldRunContent: WorldRunContent;
  _writeCampaignDataCache: CampaignDataLoader['writeCache'];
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
  '_mergeConfirmedUserProgress',
  '_officialLevelDisplayName',
  '_postCampaignEndgameTelemetry',
  '_recordUserProgress',
  '_reportLevelFinished',
  '_setMainDataRefreshingSafe',
  '_setNetworkAvailable',
  '_startCampaignEndgameTelemetry',
  '_trackCampaignEndgameStats',
  '_translateLevelNames',
  '_writeCampaignDataCache',
  'applyLevelConfig',
  'getActiveWorldData',
  'getLevelConfig',
  'loadCampaignData',
] as const satisfies readonly (keyof CampaignDataAssembly)[];

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type CampaignDataAssemblyPorts = Omit<GamePorts, keyof CampaignDataAssembly>;
