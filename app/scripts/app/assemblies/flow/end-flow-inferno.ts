/*
 * Connects the victory flow of the boss encounter to the ports of the game result. Run mode,
 * score, identity and profile are reached through small functions, so the flow reads them at the
 * moment it asks and follows the run as it changes. A second object, built from score, rank,
 * campaign scores and play time, is spread into the same set of ports. A few members write back to
 * the game, such as the one that stops the run.
 */
import { BOSS_CARD_ID } from '../../../inferno/boss-card';
import { createInfernoVictoryFlow } from '../../../inferno/ending/victory-flow';
import { createInfernoVictoryRuntimeData } from '../../../inferno/ending/victory-runtime-data';
import type { InfernoVictoryFlow } from '../../../inferno/ending/victory-types';
import { BLOCK_DEFS } from '../../../rules/block-table';
import type { GameResultPorts } from './end-flow-game-result';

/** The boss encounter's victory, with what it tells of the run and of the player. */
export function createInfernoVictory(api: GameResultPorts): InfernoVictoryFlow {
  const { _runMode: runMode, _runProgress: progress, _resultOverlays: overlays } = api;

  // Outside the inferno mode this answers null even if the progress still holds a won campaign, so
  // that campaign's score then has no part in the comparison below.
  const wonCampaign = () => (runMode.inferno ? progress.wonCampaign : null);
  const live = createInfernoVictoryRuntimeData({
    // The higher score counts: with 1200 in the run and 5000 in the won campaign the result is
    // 5000. Without a won campaign the 0 leaves a positive run score as it is.
    score: () => Math.max(progress.score, wonCampaign()?.score ?? 0),
    computeRank: (score) => api._computeRank(score),
    readCampaignScores: () => api._readHighscoresCache('campaign'),
    userId: () => api._identity.googleUser?.sub ?? '',
    // Any missing step on the way to the total, such as a profile state that is not there yet,
    // counts as 0 seconds.
    confirmedPlaySeconds: () => api._profileStateSession.state?.gameStats?.hoursPlayed?.totalSeconds ?? 0,
    unconfirmedPlaySeconds: () => api._gameplayStats.unconfirmedSeconds(),
  });

  return createInfernoVictoryFlow({
    fetch: api.fetch,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    isInferno: () => runMode.inferno,
    isPractice: () => runMode.practice,
    isAdmin: () => api._isAdminModeActive(),
    isOnline: () => api._isOnlineFeatureAvailable(),
    stats: api._campaignEndgameStats,
    postTelemetry: api._postCampaignEndgameTelemetry,
    telemetryKey: api.CAMPAIGN_ENDGAME_TELEMETRY_KEY,
    highscoresApi: `${api.HS_API}/highscores`,
    statsApi: api.STATS_API,
    score: () => progress.score,
    wonCampaign,
    itemMeta: (item) => api._inventoryItemMeta(item),
    blockMeta: (id) => BLOCK_DEFS.find((def) => def.id === id),
    cardDefinitions: api.CARD_DEFS,
    cardText: (text) => api._cardText(text),
    legendaryDefinitions: () => api._legendaryCollectibleDefs(),
    ownedLegendaryCards: () => api._ownedProfileCards(),
    legendaryTrophyName: (card) => api._legendaryTrophyName(card),
    legendaryMysteryAsset: (card) => api._legendaryMysteryAsset(card),
    ownsZirarozCard: () => api._ownsProfileCard(BOSS_CARD_ID),
    awardZirarozCard: () => api._saveOwnedProfileCard(BOSS_CARD_ID),
    locale: () => api.localeForLang(),
    getCampaignWorlds: () => api.getCampaignMapWorlds(),
    worldUiAsset: api.worldUiAsset,
    view: api._infernoVictoryView,
    showStartScreen: () => api.showStartScreen(),
    returnFromPractice: (reason) => api.returnFromPractice(reason),
    transition: api._postGameRankingTransition,
    checkHighscore: api.checkAndShowHighscore,
    durationSeconds: api._currentHighscoreDurationSeconds,
    activeLevel: () => progress.activeLevelConfig,
    ...live,
    // This member and those after it stand behind the spread of the live data, so they would win
    // over a live member of the same name, while those above it would lose.
    stopGameplay() {
      runMode.running = false;
    },
    playVictoryMusic: () => api.ZUZeziz.victory(),
    playEndgameMusic: () => api.ZUZeziz.play('ending'),
    recordGameFinished() {
      api._discardSoloSave();
      api._gameplayStats.recordFinish();
    },
    awardScore: api.applyScoreGain,
    clearFloatingTexts: () => api._clearFloatingTexts(),
    showFloatingText: (...notice) => api.showFloatingText(...notice),
    showGameoverImage: (score, action) => overlays.showImage('', score, action),
    hideGameoverImage: () => overlays.hideImage(),
    // Looked up on each call, so an icon drawn later is still found. The answer is null while the
    // page has none.
    rewardIcon: () => api.document.querySelector<HTMLElement>('.inferno-gem-reward .floating-pickup-icon'),
  });
}
