/*
 * Maps the steps of a game start onto the runtime's `api`, so that the start coordinator needs to
 * know none of the state objects behind them. Steps that an `api` method already covers are passed
 * on as they are; the others are small closures that read or write one piece of state when called.
 * The nested `activator` and `activation` groups carry what is needed once the level goes live:
 * sound, board arrival, first block, versus check and intros.
 */
import { lobbyChallenges } from '../../runtime/lobby-window';
import type { GameplayStartPorts } from './launch-runtime-state';
import { createPreparedLevelActivator } from './prepared-level-activator';
import { canTrackCampaignProgress } from './session-options';
import type { GameplayStartCoordinatorServices } from './start-coordinator';

/** Where each step of a start finds what it sets. */
export const launchCoordinatorServices = (api: GameplayStartPorts): GameplayStartCoordinatorServices => ({
  applyLevelConfig: api.applyLevelConfig,
  resize: api.onResize,
  // The arrival is prepared just for a solo start with its intro. One of the four conditions is
  // enough to skip it, such as a board restored from a snapshot.
  prepareBoardArrival({ skipIntro, restoredSnapshot }) {
    const { versus, coop } = api._runMode;
    if (!(skipIntro || restoredSnapshot || versus || coop)) api._boardArrival.prepare();
  },
  canTrackCampaignProgress,
  setProgressEligible(eligible) {
    api._campaignSession.progressEligible = eligible;
  },
  resetSkullTriplePotionProgress: api.resetSkullTriplePotionProgress,
  clearCurrent: api.clearCurrent,
  // Read on each call, because `setScore` and the run itself change the value after this object is
  // built.
  score: () => api._runProgress.score,
  setScore(score) {
    api._runProgress.score = score;
  },
  // The config is looked up at call time too, so a call made after another level was put in place
  // gets that level's time.
  activeLevelTimeMs: () => api._runProgress.activeLevelConfig.timeMs,
  // A level without a time gets 0 on the clock. The time is set before the clock starts, so the
  // clock doesn't begin with what the last level left.
  setTimeLeftMs(timeMs) {
    api._gameplayTiming.timeLeftMs = timeMs ?? 0;
    api._matchClock.start();
    api._resetLevelOvertime();
  },
  resetMissionProgress: api.resetMissionProgress,
  resetTimeWarningState: api.resetTimeWarningState,
  // Pending experience goes together with the counted one; left behind, it would carry over from
  // the previous run.
  resetExperience() {
    api._xpState.value = 0;
    api._xpState.pendingValue = 0;
  },
  resetCards: api._resetCards,
  // Called through its owner, so that `clear` keeps its `this`; a bare reference would lose it.
  clearInventory: () => api._inventoryState.clear(),
  updateXPUI: api._updateXPUI,
  updateItemsPanel: api._updateItemsPanel,
  applyPracticeUpgradeCards: api._applyPracticeUpgradeCards,
  updateRankDisplay: api._updateRankDisplay,
  refreshLeaderboard: api._refreshLeaderboardForGameplay,
  resetLeaderboard: () => api._gameplayLeaderboard.reset(),
  resetScoreDisplay: api.resetScoreDisplay,
  syncHudScore: (score) => api._hudAwards.syncScore(score),
  setHudScore: (score) => api._gameplayHudController.setScore(score),
  hideOverlay: api.hideOverlay,
  updateUI: api.updateUI,
  randomNextType: api.randomNextType,
  setNextChoice: api._setNextChoice,
  refreshNextDisplay: api.refreshNextDisplay,
  isLegalCampaignProgressSession: api._isLegalCampaignProgressSession,
  activeGlobalLevel: () => api._runProgress.activeLevelConfig.globalLevel,
  markCampaignLevelReached: api.markCampaignLevelReached,
  recordUserProgress: api._recordUserProgress,
  createPreparedLevelActivator,
  isDemo: () => api._runMode.demo,
  demoStartToken: () => api._runMode.demoStartToken,
  trailerActive: () => api._trailerCapture.active,
  setSocialGameplaySession: api._setSocialGameplaySession,
  levelActivation: api._levelActivation,

  activator: {
    isAudioActive: api.isAppAudioActive,
    // Falls back to the app's audio context when the first getter yields null or undefined.
    audioContext: () => api.getAudioCtx() ?? api._appAudio.context(),
    pauseMusic: () => api.ZUZeziz.pause(),
    isDemo: () => api._runMode.demo,
    clearDemoAudioPending() {
      api._runMode.demoAudioPendingOnFocus = false;
    },
    playLevelMusic: api.playActiveLevelMusicTheme,
    wakeCoveredStatues: () => api._cursedStatueSpread.wakeCoveredAtStart(),
    recordGameStart: api._recordGameplayStatsGameStart,
    finishBoardArrival: () => api._boardArrival.finish(),
    // The menu still stands under the loading cover, and goes in the same step.
    setRunning: (running) => void api._playGate.setRunning(running, ['menu']),
    // Finds `spawnBlock` on `api` at the moment of the call, whereas methods handed over directly,
    // such as `resize`, are fixed when this object is built.
    spawnBlock: () => api.spawnBlock(),
    armDemoExit: () => void api._demoExitInput.armAutoExit(api.ATTRACTOR_DEMO_MS),
  },

  activation: {
    // Without a lobby or a match in it, the answer is false, so a versus start needs a match that
    // agrees.
    canPlayVersus: (challengeId) => lobbyChallenges(api.window)?.match?.canPlay(challengeId) ?? false,
    resolveBonusXp: api._resolveLevelBonusXPAtStart,
    activatePendingCards: api._activatePendingCards,
    applyLevelStartCardEffects: api._applyLevelStartCardEffects,
    updateUi: () => api.updateUI(),
    showControlsIntro: () => api._showControlsIntro(),
    showLevelIntro: api.showLevelIntro,
    startAfterLevelIntro: api._startAfterLevelIntro,
  },
});
