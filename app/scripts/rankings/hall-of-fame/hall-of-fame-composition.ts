/*
 * Turns the game's wide set of ports into the dependencies of the rankings domain, and holds no
 * state of its own. Some ports are handed over as they are at creation; others sit behind arrow
 * functions or accessors that look them up on api at each use. That difference decides whether a
 * later change on api reaches the rankings, so the wrapping matters when a port is added or moved.
 */
import type { GamePorts } from '../../app/ports/game-ports';
import { BLOCK_BASE_ASSET } from '../../rules/block-assets';
import { BLOCK_DEFS, configuredStandardTypes } from '../../rules/block-table';
import { formatElo } from '../../rules/versus/elo-format';
import { setPlayerGoldStatus } from '../../rules/versus/piece-choice';
import { pageStore } from '../../runtime/page-store';
import type { RankingsRuntimeDomain } from './hall-of-fame-types';
import { createRankingsRuntimeDomain, type RankingsRuntimeDomainDeps } from './rankings-runtime-domain';

/** What the Hall of Fame needs of the rest of the game. */
export type HallOfFamePorts = Pick<
  GamePorts,
  | 'window'
  | 'document'
  | 'fetch'
  | 'requestFrame'
  | 'cancelFrame'
  | 'startTimeout'
  | 'cancelTimeout'
  | 'startInterval'
  | 'cancelInterval'
  | 't'
  | '_languagePreferences'
  | 'showStartScreen'
  | 'blockAssetUrl'
  | 'EDITOR_API'
  | 'HS_API'
  | 'GAMEPAD_DEAD_ZONE'
  | '_editorFetch'
  | '_identity'
  | '_isOnlineFeatureAvailable'
  | '_isAdminModeActive'
  | '_runMode'
  | '_readHighscoresCache'
  | '_readHighscoresCacheMeta'
  | '_isHighscoresCacheFresh'
  | '_fetchHighscoresTop'
  | 'refreshHighscoresInBackground'
  | '_formatRankingDuration'
  | '_formatSurvivalRankingDuration'
  | '_rankingDurationSeconds'
  | '_isLastSubmittedHighscore'
  | '_menuAttractor'
  | '_gamepadButtonEdge'
  | '_dispatchGamepadKey'
  | '_cssAssetUrl'
  | 'communityAssetUrl'
  | 'communityMapUrl'
  | 'localizedContentText'
  | 'localeForLang'
  | 'applyI18n'
  | 'playMenuConfirmSound'
  | 'closeInventoryScreen'
>;

/** What its neighbours among the menu's screens give it. */
type HallOfFameSurroundings = Pick<
  RankingsRuntimeDomainDeps,
  | 'loadingBar'
  | 'escHtml'
  | 'attractorRankingsMs'
  | 'attractorMainIdleMs'
  | 'returnToCommunity'
  | 'recentWorldIds'
  | 'recentCampaignIds'
>;

/**
 * Has to run once the directly passed ports, such as fetch, EDITOR_API and _readHighscoresCache,
 * have their final values: they are read here a single time and handed on without api as their
 * this. The wrapped ones may still be filled in afterwards. The surroundings are spread first, so
 * a field written below would win over one of the same name.
 */
export const createHallOfFame = (
  api: HallOfFamePorts,
  surroundings: HallOfFameSurroundings,
): RankingsRuntimeDomain =>
  createRankingsRuntimeDomain({
    ...surroundings,
    window: api.window,
    document: api.document,
    persistentStore: pageStore(api.window, 'localStorage'),
    fetch: api.fetch,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,

    editorApi: api.EDITOR_API,
    scoresApi: api.HS_API,
    // Read at each call, so a sign-in or sign-out after creation shows.
    getUser: () => api._identity.googleUser,
    // An empty string stands for nobody signed in as well as for a user without a sub, so the
    // result needs no null check.
    getUserSub: () => api._identity.googleUser?.sub ?? '',
    fetchUser: (...request) => api._editorFetch(...request),
    isOnline: () => api._isOnlineFeatureAvailable(),
    isAdminModeActive: () => api._isAdminModeActive(),
    isVideoRecording: () => api._runMode.videoRecording,
    // Hands the status on together with the window and a localStorage store looked up at that
    // moment, not the persistentStore made above.
    onGoldStatusChange: (playerId, gold) =>
      setPlayerGoldStatus(playerId, gold, {
        window: api.window,
        persistentStore: pageStore(api.window, 'localStorage'),
      }),

    readHighscoresCache: api._readHighscoresCache,
    isHighscoresCacheFresh: api._isHighscoresCacheFresh,
    fetchHighscoresTop: api._fetchHighscoresTop,
    refreshHighscoresInBackground: (options) => api.refreshHighscoresInBackground(options),
    // Null both for a mode without cached data and for data without scores; an empty list stays an
    // empty list.
    readModeScores: (mode) => api._readHighscoresCacheMeta(mode)?.scores ?? null,
    rankingSeconds: api._rankingDurationSeconds,
    formatMinutes: api._formatRankingDuration,
    formatSurvival: api._formatSurvivalRankingDuration,
    isLastSubmittedHighscore: api._isLastSubmittedHighscore,

    translate: (key) => api.t(key),
    language: () => api._languagePreferences.language,
    locale: () => api.localeForLang(),
    localizedContentText: (text) => api.localizedContentText(text),
    applyI18n: () => api.applyI18n(),
    formatElo,

    configuredStandardTypes,
    blockDefs: BLOCK_DEFS,
    blockAssetUrl: api.blockAssetUrl,
    blockBaseAsset: BLOCK_BASE_ASSET,
    communityAssetUrl: api.communityAssetUrl,
    communityMapUrl: api.communityMapUrl,
    assetUrl: api._cssAssetUrl,

    attractor: {
      // A pair of accessors, because a copied value would go stale: reading shows what the menu's
      // attractor holds now, and writing changes the attractor itself.
      get fromRankings() {
        return api._menuAttractor.fromRankings;
      },
      set fromRankings(isOpenedByCycle) {
        api._menuAttractor.fromRankings = isOpenedByCycle;
      },
      stop: () => api._menuAttractor.stop(),
      schedule: (delay, callback) => api._menuAttractor.schedule(delay, callback),
      tick: () => api._menuAttractor.tick(),
    },
    showStartScreen: () => api.showStartScreen(),
    closeInventoryScreen: () => api.closeInventoryScreen(),
    playMenuConfirmSound: () => api.playMenuConfirmSound(),
    buttonEdge: (pad, index) => api._gamepadButtonEdge(pad, index),
    dispatchKey: (key) => api._dispatchGamepadKey(key),
    deadZone: api.GAMEPAD_DEAD_ZONE,
  });
