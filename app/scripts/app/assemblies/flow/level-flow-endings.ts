/*
 * Builds what follows the last level out of three flows made in reverse order, because the later
 * ones are handed parts of the earlier. The community campaign's ending is made first, the
 * community ranking receives it as the screen to show, and the general completion flow receives
 * the ranking as one of its ways on, beside the coop ranking and the start screen. Score, duration
 * and world are passed as functions, so the flows see the values at the moment they ask.
 */
import { createCommunityEndgameFlow } from '../../../community/runs/campaign-ending';
import { createCommunityPostGameRankingFlow } from '../../../community/runs/post-game-flow';
import {
  createGameCompletionFlow,
  type GameCompletionFlow,
} from '../../../game/outcome/level-completion-flow';
import type { LevelCompletionState } from '../../../game/outcome/types';
import type { PlainItemKind } from '../../../inventory/types';
import { BLOCK_DEFS, blockIdToIndex } from '../../../rules/block-table';
import type { LevelFlowPorts } from './level-flow-types';

export interface LevelFlowEndings extends GameCompletionFlow {
  previewCommunityCampaignEnding(onClose: () => void): void;
}

/** What follows the last level. */
export function createLevelFlowEndings(
  api: LevelFlowPorts,
  showLevelCompleteBanner: () => void,
): LevelFlowEndings {
  const { _runMode: runMode, _worldRunContent: content } = api;
  const gates: LevelCompletionState = api._levelCompletionState;
  const score = () => api._runProgress.score;
  // The flows need to know just whether a rating waits, so the pending value itself is not handed
  // out.
  const ratingPending = () => Boolean(api._communityRating.pending);
  const openRating = (next: () => void) => api.openRatingModal(next);
  const showStartScreen = () => void api.showStartScreen();
  const runDurationSeconds = () => api._currentHighscoreDurationSeconds();

  const communityEnding = createCommunityEndgameFlow({
    stats: api._campaignEndgameStats,
    postTelemetry: api._postCampaignEndgameTelemetry,
    statsApi: api.STATS_API,
    // A getter, so the address is read from the ports at each access. The statistics address above
    // is copied once, when this object is built.
    get highscoresApi() {
      return api.HS_API;
    },
    fetch: api.fetch,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    isOnline: () => api._isOnlineFeatureAvailable(),
    isAdmin: () => api._isAdminModeActive(),
    score,
    runDurationSeconds,
    totalPlaySeconds(contentId) {
      const played = api._profileStateSession.state?.gameStats?.communityContentSeconds?.campaigns;
      // Takes the larger of the two counts instead of their sum. With 1200 seconds here and 1500
      // in the profile the result is 1500; a profile without an entry gives NaN, which becomes 0,
      // and 1200 stands.
      return Math.max(api._communityPlayTime.totalSeconds(contentId), Number(played?.[contentId]) || 0);
    },
    savePlayTime: () => api._communityPlayTime.save(),
    blockMeta: (id) => BLOCK_DEFS[blockIdToIndex(id)],
    itemMeta: (id) => api._inventoryItemMeta(id as PlainItemKind),
    cardDefinitions: () => api.CARD_DEFS,
    cardText: api._cardText,
    localizedText: api.localizedContentText,
    communityMapUrl: api.communityMapUrl,
    locale: api.localeForLang,
    playEndgameMusic: () => api.ZUZeziz.play('ending'),
    view: api._infernoVictoryView,
  });

  const communityRanking = createCommunityPostGameRankingFlow({
    // Read at each question, because the world being played can change after this flow is made.
    world: () => content.onlineWorld,
    level: () => api._runProgress.activeLevelConfig,
    score,
    durationSeconds: runDurationSeconds,
    transition: () => api._postGameRankingTransition,
    ratingPending,
    openRatingModal: openRating,
    showStartScreen,
    openCommunityRankings: api.openCommunityRankings,
    checkAndShowHighscore: api.checkAndShowHighscore,
    translate: api.t,
    showCampaignEndgame: communityEnding.show,
    warn: (message, error) => console.warn(message, error),
  });

  const completion = createGameCompletionFlow({
    recordGameFinished: () => api._gameplayStats.recordFinish(),
    pendingAdvance: () => gates.pendingAdvance,
    showLevelCompleteBanner,
    // Clears the plan alone. Whether the completion counts as dismissed is a separate mark, set
    // below.
    clearPendingAdvance() {
      gates.pendingAdvance = null;
    },
    dismissCompletion() {
      // The same mark that the versus barrier sets when it clears the plan for the last level of a
      // match's world.
      gates.dismissed = true;
    },
    // The run stops before the menu closes, so hiding the menu finds a game that is already over.
    // A pause menu that is not the one of a match is left as it is.
    stopGame() {
      runMode.running = false;
      if (api._pauseSessionController.versusPauseOpen) api.hidePauseMenu();
    },
    closeSocialSession: () => api._setSocialGameplaySession(false),
    resetLegendaryResonance: () => api._resetLegendaryResonance(),
    playVictory: () => api.ZUZeziz.victory(),
    updateUI: () => api.updateUI(),
    prepareCommunityRating: () => api._prepareAutomaticCommunityRating(),
    translate: api.t,
    score,
    showOverlay: api.showOverlay,
    hideOverlay: api.hideOverlay,
    isCoop: () => runMode.coop,
    continueCoopRanking: api._continueCoopRankingFlow,
    // A world without an id does not count as a community one, and having no world at all gives
    // false here and in the next check.
    isCommunity: () => Boolean(content.onlineWorld?.worldId),
    isCommunityCampaign: () => Boolean(content.onlineWorld?.isCommunityCampaign),
    // The result is dropped, so the completion flow cannot wait for the ranking to end.
    continueCommunityRanking: () => void communityRanking.continueAfterVictory(),
    ratingPending,
    openRating,
    showStartScreen,
  });

  return {
    present: completion.present,
    previewCommunityCampaignEnding(onClose) {
      // With no online world nothing opens, and onClose is not called from here.
      if (content.onlineWorld) communityEnding.preview(content.onlineWorld, onClose);
    },
  };
}
