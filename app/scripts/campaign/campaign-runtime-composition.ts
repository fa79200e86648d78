/*
 * Builds the campaign's parts and offers them as one set of functions to the rest of the game.
 * Data comes in through the network runtime, which hands it to setCampaignData. From there it sits
 * in the shared content, which the resolver, titles, progress and level session all work from. The
 * parts refer to one another through functions called later, so the order of creation matters only
 * for what is passed directly.
 */
import type { CampaignDataAssembly } from '../app/ports/campaign-data';
import { createWorldRunContentState } from '../game/stage/world-run-content';
import { WORLD_DEFS } from '../rules/worlds/world-defs';
import { reloadFailedPictures } from '../runtime/failed-pictures';
import type { CampaignData } from './campaign-data-types';
import { createCampaignEndgameRuntimeDomain } from './campaign-endgame-runtime-domain';
import { createCampaignLevelSession } from './campaign-runtime-level';
import type { CampaignRuntimeParts, CampaignRuntimePorts } from './campaign-runtime-parts';
import { createCampaignRuntimeProgress } from './campaign-runtime-progress';
import { campaignLevelVariant, createCampaignLevelResolver } from './level-resolver';
import { createCampaignLevelTitles } from './level-titles';
import { createNetworkCampaignRuntime } from './network-campaign-runtime';

/** The campaign as it ships with the game. */
const BUNDLED_CAMPAIGN_URL = 'data/campaign.json';
const CAMPAIGN_DATA_CACHE_KEY = 'qv_campaign_data_cache_v1';

export type CampaignRuntimeComposition = Omit<CampaignDataAssembly, 'EDITOR_API' | 'STATS_API'>;

/** Does what nobody waits for. If it fails, the next time makes up for it. */
function inBackground(work: () => unknown): void {
  // The async wrapper turns an error thrown at once into a rejection too, so the one catch covers
  // both kinds and the caller never has to handle either.
  void (async () => work())().catch(() => {});
}

export function createCampaignRuntimeComposition(
  api: CampaignRuntimePorts,
  parts: CampaignRuntimeParts,
): CampaignRuntimeComposition {
  const content = createWorldRunContentState();
  const isAdminModeActive = () => api._isAdminModeActive();

  const endgame = createCampaignEndgameRuntimeDomain({
    storage: api.persistentStore,
    fetch: api.fetch,
    statsApi: api.STATS_API,
    // The run mode is looked up on the api at each call, not kept from the time of creation.
    runMode: () => api._runMode,
    isEditorPlay: () => api._editorMode.playtest,
    runContent: content,
    isAdminModeActive,
    // The network is created further down and needs setCampaignData and onNetworkChange first.
    // This works because it is only looked up when called, so the endgame domain must not ask
    // while it is being created.
    isOnlineFeatureAvailable: () => network.availability.isAvailable(),
    createCampaignEndgameStats: parts.createCampaignEndgameStats,
  });

  // The data is in force before anything else happens, so a failed achievement sync can't hold it
  // back. Guests have no player id and stop there. In administrator mode the progress is still
  // synced, but no milestones are awarded.
  function setCampaignData(data: CampaignData): void {
    content.campaignData = data;
    const playerId = api._identity.googleUser?.sub;
    if (!playerId) return;
    inBackground(() =>
      parts
        .getAchievementRuntime(api.window)
        ?.syncCampaignProgress(api._profileStateSession.state?.progress, data.worlds, playerId, {
          awardMilestones: !isAdminModeActive(),
        }),
    );
  }

  function showDataRefresh(active: boolean): void {
    try {
      parts.renderMainDataRefresh(api.document, active, api.t('boot.refreshing'));
    } catch {
      // The indicator isn't worth a failed refresh.
    }
  }

  // The menu, the editor access and the versus button are brought up to date at every report, even
  // one that changes nothing. The rest is for the moment the connection returns, and a repeated
  // report of being online must not start it again.
  function onNetworkChange(next: boolean, changed: boolean): void {
    parts.renderMenuNetworkAvailability(api.document, next);
    api._syncEditorAccessUi();
    api._updateVersusModeBtn();
    if (!changed || !next) return;
    // Each task runs in a background call of its own, so one that fails doesn't keep the others
    // from starting.
    inBackground(() => reloadFailedPictures(api.document));
    inBackground(() => api._syncPendingHighscores());
    inBackground(() => network.loader.refreshInBackground());
    inBackground(() => api._validateVersusOnlineSession({ force: true }));
  }

  const network = createNetworkCampaignRuntime({
    window: api.window,
    document: api.document,
    navigator: api.navigator,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    fetch: api.fetch,
    persistentStore: api.persistentStore,
    campaignApi: api.CAMPAIGN_API,
    bundledUrl: BUNDLED_CAMPAIGN_URL,
    cacheKey: CAMPAIGN_DATA_CACHE_KEY,
    now: Date.now,
    setCampaignData,
    // A demo and a playtest in the editor count as play too, not just a running game.
    isGameplayActive: () => api._runMode.running || api._runMode.demo || api._editorMode.playtest,
    renderCampaignMap: (options) => api.renderCampaignWorldMap(options),
    setRefreshActive: showDataRefresh,
    onNetworkChange,
  });

  const resolver = createCampaignLevelResolver({
    getActiveWorldData: content.activeData,
    getCoopMode: () => api._runMode.coop,
    levelsPerWorld: api.LEVELS_PER_WORLD,
    levelConfigs: api.LEVEL_CONFIGS,
    worldDefs: WORLD_DEFS,
    localizedWorldText: (world) => api.localizedWorldText(world),
  });
  const titles = createCampaignLevelTitles({
    // The text functions are called through the api each time, so they follow whatever the api
    // holds at that moment.
    t: (key) => api.t(key),
    localizedContentText: (text) => api.localizedContentText(text),
  });
  // Progress and level session get the same content, resolver and titles, so both see the same
  // campaign data and level names.
  const progress = createCampaignRuntimeProgress(api, parts, { content, resolver, titles });
  const levelSession = createCampaignLevelSession(api, parts, { content, resolver, titles });

  return {
    _worldRunContent: content,
    _campaignEndgameStats: endgame.stats,
    CAMPAIGN_ENDGAME_TELEMETRY_KEY: endgame.telemetryKey,
    _networkAvailability: network.availability,

    getActiveWorldData: content.activeData,
    loadCampaignData: network.loader.load,
    _isValidCampaignData: network.loader.isValid,
    _writeCampaignDataCache: network.loader.writeCache,
    _setNetworkAvailable: network.availability.setAvailable,
    _isOnlineFeatureAvailable: network.availability.isAvailable,
    _setMainDataRefreshingSafe: showDataRefresh,

    // The default is worked out at each call, so leaving out the level means the one being played
    // at that moment. The level config and the level variant below do the same, the latter with
    // the co-op setting.
    _activeWorldLevelInfo: (globalLevel = api._runProgress.level) =>
      resolver.activeWorldLevelInfo(globalLevel),
    getLevelConfig: (globalLevel = api._runProgress.level) => resolver.levelConfig(globalLevel),
    _campaignLevelKey: resolver.campaignLevelKey,
    _campaignLevelVariant: (levelData, coop = api._runMode.coop) => campaignLevelVariant(levelData, coop),

    _levelFallbackName: titles.fallbackName,
    _isAutoLevelName: titles.isAutoName,
    _levelCustomName: titles.customName,
    _levelDisplayName: titles.displayName,
    _officialLevelDisplayName: titles.officialDisplayName,

    _campaignGlobalLevelForEditor: progress.campaignGlobalLevelForEditor,
    _currentLevelKey: progress.currentLevelKey,
    _isLegalCampaignProgressSession: progress.isLegalCampaignProgressSession,
    _recordUserProgress: progress.recordUserProgress,
    _mergeConfirmedUserProgress: progress.mergeConfirmedProgress,
    _reportLevelFinished: progress.reportLevelFinished,
    _trackCampaignEndgameStats: endgame.shouldTrack,
    _postCampaignEndgameTelemetry: endgame.postTelemetry,
    _startCampaignEndgameTelemetry: endgame.startTelemetry,

    applyLevelConfig(options) {
      // A block still on its way in would stay hidden or out of place.
      api._boardArrival.finish();
      // This has to come before the statistics below, which read the config that it puts into the
      // run progress.
      levelSession.apply(options);
      // The menu beside a match stays open from one level to the next.
      if (api._pauseSessionController.versusPauseOpen) api._pauseSessionController.refill();
      if (!endgame.shouldTrack()) return;
      const { activeLevelConfig, level } = api._runProgress;
      // The config's own global level is preferred. If it is missing or 0, the level of the run is
      // used.
      endgame.stats.levelStarted(activeLevelConfig.globalLevel || level);
    },
    // Passes on the config in force, so the names can be changed without applying the level again
    // and disturbing the board.
    _translateLevelNames: () => levelSession.rename(api._runProgress.activeLevelConfig),
  };
}
