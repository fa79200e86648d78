/*
 * Starts a later level of a run by handing the shared start flow its steps: setting the level,
 * applying its configuration, resetting clock and missions, showing the intro and bringing the
 * first piece. The order of the steps is the start flow's own; here they are just tied to the
 * ports. The flow also gets the questions by which it can tell whether a start may be recovered or
 * has been given up. They look at the page and the run afresh each time, so nothing about the
 * start is remembered here.
 */
import type { PlayHold } from '../../../game/engine/play-gate';
import { isLevelCompleteBannerVisible } from '../../../game/outcome/level-complete-banner-view';
import { createLevelStartFlow, type LevelStartFlow } from '../../../game/outcome/level-start-flow';
import type { LevelCompletionState } from '../../../game/outcome/types';
import { isStartScreenShown } from '../../../runtime/start-screen';
import type { LevelFlowPorts } from './level-flow-types';

/** What holds play while a level starts, and is no reason to leave it alone. */
const OF_THE_START: readonly PlayHold[] = ['level start', 'countdown'];

/** Starts the levels that follow the first one of a run. */
export function createLevelFlowStart(api: LevelFlowPorts): LevelStartFlow {
  const { document, _runMode: runMode, _gameBoard: board, _runProgress: progress } = api;
  const gates: LevelCompletionState = api._levelCompletionState;

  // An element that is missing from the page counts as one without the class.
  const hasClass = (id: string, className: string) =>
    Boolean(document.getElementById(id)?.classList.contains(className));

  /** Other modes have ways of their own to begin, and to begin again. */
  const isPlainCampaign = (): boolean =>
    !(runMode.versus || runMode.coop || runMode.survival || runMode.demo || runMode.inferno) &&
    !api._worldRunContent.onlineWorld;

  // Anything on this list has a claim to the screen before play goes on. The holds of the start
  // itself are left out of the question, or a start under way would stand in the way of its own
  // recovery.
  const somethingShowsFirst = (): boolean =>
    document.querySelector('.campaign-map-level-cover') !== null ||
    isLevelCompleteBannerVisible(document) ||
    hasClass('overlay-card', 'active-overlay') ||
    api._playGate.isHeld(OF_THE_START);

  return createLevelStartFlow({
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    getWorldKey: api._activeLegendaryWorldKey,
    hideStartScreen: () => api.hideStartScreen(),
    isCoop: () => runMode.coop,
    resetCoop() {
      api._clearCoopPeerPiece();
      // Overwrites three fields in place, so whoever holds the session state sees the change and
      // its other fields stay.
      Object.assign(api._coopSessionState, {
        localPieceId: '',
        replacementPendingId: '',
        replacementReadyAt: 0,
      });
      api._resetCoopLevelAdvanceSync();
    },
    // applyConfig passes no level number along, so the number has to be set here before it runs.
    setLevel(level) {
      progress.level = level;
    },
    applyConfig: () => api.applyLevelConfig({ resetBoard: true }),
    prepareBoardArrival: () => api._boardArrival.prepare(),
    finishBoardArrival: () => api._boardArrival.finish(),
    wakeCoveredStatues: () => void api._cursedStatueSpread.wakeCoveredAtStart(),
    resetLegendary: () => api._resetLegendaryResonance(),
    resetMissions: () => api.resetMissionProgress(),
    // Reads the active configuration, so it has to follow applyConfig or the clock would get the
    // previous level's time. A level of 60000 ms starts with 60000, and one without a time starts
    // with 0.
    resetTime() {
      api._gameplayTiming.timeLeftMs = progress.activeLevelConfig.timeMs ?? 0;
      api._matchClock.start();
      api._resetLevelOvertime();
    },
    // The mark lies in the completion state, beside the pending plan, and not with the clock that
    // it holds.
    setTimerFrozen(frozen) {
      gates.timerFrozen = frozen;
    },
    resetTimeWarning: api.resetTimeWarningState,
    nextChoice: () => api._setNextChoice(api.randomNextType()),
    refreshNext: () => api.refreshNextDisplay(),
    updateUI: () => api.updateUI(),
    activateCards: api._activatePendingCards,
    applyStartCardEffects: () => api._applyLevelStartCardEffects(),
    playMusic: () => api.playActiveLevelMusicTheme(),
    showIntro: (goOn) => api.showLevelIntro(goOn),
    startAfterIntro: api._startAfterLevelIntro,
    setRunning: (running) => void api._playGate.setRunning(running),
    spawn: () => api.spawnBlock(),
    getLevel: () => progress.level,
    getConfig: () => progress.activeLevelConfig,
    hasCurrent: () => board.current !== null,
    getMissions: () => api._missionState.currentMissions,
    hasMissions: () => api._missionState.currentMissions.length > 0,
    // Both conditions are needed: the mode must be one that begins through this flow alone, and
    // nothing may be showing that play has to wait for.
    canRecover: () => isPlainCampaign() && !somethingShowsFirst(),
    // The campaign's worlds open inside the start screen. A visible start screen therefore means
    // that the run was left only when it does not carry that class.
    isAbandoned: () => isStartScreenShown(document) && !hasClass('start-screen', 'campaign-worlds-open'),
    cancelIntro: api._cancelLevelIntro,
    isVersus: () => runMode.versus,
    resolveBonusXP: api._resolveLevelBonusXPAtStart,
  });
}
