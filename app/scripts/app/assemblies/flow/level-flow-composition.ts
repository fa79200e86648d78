/*
 * Leads from one level to the next by joining four parts: the completion code that credits
 * missions, the endings that present a won level, the banner with its bonus tally, and the flows
 * that advance to and start what comes next. Some of these parts refer to each other in a circle,
 * so links to a part made further down are functions that look it up when called. What waits
 * between two levels is kept in the completion state of the ports, which the versus barrier and
 * the endings change too.
 */
import type { WonCampaign } from '../../../game/engine/types';
import { createLevelAdvanceFlow } from '../../../game/outcome/level-advance-flow';
import { isTallyRunning } from '../../../game/outcome/level-complete-banner-input';
import type { LevelStartFlow } from '../../../game/outcome/level-start-flow';
import { restartElementPulse } from '../../../game/outcome/pause/restart-element-pulse';
import type { LevelCompletionState } from '../../../game/outcome/types';
import { createLevelFlowBanner, type LevelFlowBanner } from './level-flow-banner';
import { createLevelFlowCompletion } from './level-flow-completion';
import { createLevelFlowEndings } from './level-flow-endings';
import { createLevelFlowStart } from './level-flow-start';
import type { LevelFlowComposition, LevelFlowPorts } from './level-flow-types';
import { createVersusBarrier } from './level-flow-versus';

/** None for a run that an administrator has touched. */
function readWonCampaign(api: LevelFlowPorts): WonCampaign | null {
  // Both the score and the level are read at the moment of the call, so this has to run before the
  // next level or mode replaces them.
  const { activeLevelConfig, score, adminUsed } = api._runProgress;
  if (adminUsed) return null;
  const { world, level } = activeLevelConfig;
  const durationSeconds = api._currentHighscoreDurationSeconds();
  return {
    score,
    record: { world, level, cause: null, causeLabel: null, durationSeconds, worldId: 'campaign' },
  };
}

/** Leads from a level's missions over its banner to the next level, or to the end of the game. */
export function createLevelFlowComposition(api: LevelFlowPorts): LevelFlowComposition {
  const { _runMode: runMode } = api;
  const gates: LevelCompletionState = api._levelCompletionState;
  // Asked anew at each use because the mode can change during the life of this object. A session
  // that is no longer active also counts as not playing alone.
  const isPlayedAlone = () =>
    !runMode.versus && !runMode.coop && api._gameplayModeSession.socialGameplayActive;
  // Has to stay a function: banner is declared further down, and reading it here at once would
  // throw.
  const hideBanner = () => banner.presentation.hide();

  const continueCampaign: LevelStartFlow['continueAt'] = (nextLevel, options) => {
    // The solo advance and the versus barrier both go on through this function, so a world shift
    // left over from a match is cleared whichever of them starts the level.
    api._versusWorldShift.clear();
    return start.continueAt(nextLevel, options);
  };
  const versus = createVersusBarrier(api, {
    bonusPhase: () => banner.tally.phase,
    hideBanner,
    continueCampaign,
  });
  // The banner needs the finished barrier, while its last argument reaches for advance, which
  // exists by the time a player can confirm anything.
  const banner: LevelFlowBanner = createLevelFlowBanner(api, versus, () => advance.resume());

  const advance = createLevelAdvanceFlow({
    getState: () => ({
      plan: gates.pendingAdvance,
      waitingForSpace: gates.waitingForSpace,
      onlineWorld: api._worldRunContent.onlineWorld,
      practice: runMode.practice,
      editorPlay: api._editorMode.playtest,
      demo: runMode.demo,
      coop: runMode.coop,
      level: api._runProgress.level,
    }),
    // Both values go together. If waitingForSpace stayed true without a plan, _wayOnFromLevel
    // would still offer the banner's confirmation for a level that has been left.
    clearPending() {
      gates.pendingAdvance = null;
      gates.waitingForSpace = false;
    },
    hideBanner,
    returnFromPractice: api.returnFromPractice,
    reportVersus: versus.advance.reportAfterBonuses,
    tickCards: api._tickCardDurations,
    activateCards: api._activatePendingCards,
    worldForLevel: api.campaignJourneyWorldForGlobalLevel,
    openCampaignMap: api.openCampaignWorldsScreen,
    markMapTransition() {
      gates.advancingThroughMap = true;
    },
    // The flag alone is not enough, since the versus barrier sets the same one when it moves over
    // the map.
    isOnMap: () => gates.advancingThroughMap && isPlayedAlone(),
    continueLevel: continueCampaign,
    // The won campaign is read when the inferno starts, not when this is built, so it carries the
    // final score and duration.
    startInferno: (options) => api._startInferno({ ...options, wonCampaign: readWonCampaign(api) }),
    preloadWorldUiAssets: api.preloadWorldUiAssets,
  });
  const start = createLevelFlowStart(api);
  const completion = createLevelFlowCompletion(api, versus.advance.reportFinished);
  const endings = createLevelFlowEndings(api, banner.presentation.show);

  return {
    registerMissionMatch: completion.progress.registerMatch,
    _registerCascadeComboMission: completion.progress.registerCascadeCombo,
    _highestPendingCascadeComboMission: completion.progress.highestPending,
    missionsComplete: completion.missionsComplete,
    advanceLevelFromMissions: completion.advanceLevelFromMissions,
    _nudgePendingLevelCompletion: completion.nudgePendingLevelCompletion,
    _presentLevelCompletion: endings.present,
    showLevelCompleteBanner: banner.presentation.show,
    hideLevelCompleteBanner: banner.presentation.hide,
    _bonusSequence: banner.tally,
    _startTimeBonusAnim: banner.tally.startTime,
    _skipAllBonus: banner.skipAllBonus,
    _bonusAllDone: banner.bonusAllDone,
    _handleLevelCompleteAdvanceInput: banner.input.advance,
    resumeAfterLevelComplete: advance.resume,
    _isLevelStarting: () => start.pending,
    // The check matters because the same input also leads on once the tally is over. Without it,
    // settling the bonuses could start the next level.
    _settleLevelBonus: () => void (isTallyRunning(banner.tally.phase) && banner.input.advance()),
    // Returns the step without taking it, so asking changes nothing on the banner. The banner
    // comes first, and the way back to the map is asked for when no lone player is waiting there.
    _wayOnFromLevel() {
      if (gates.waitingForSpace && isPlayedAlone()) return () => void banner.input.advance();
      return advance.wayBackToMap();
    },
    _syncVersusLevelAdvance: versus.advance.sync as LevelFlowComposition['_syncVersusLevelAdvance'],
    _restartElementPulse: restartElementPulse,
    previewCommunityCampaignEnding: endings.previewCommunityCampaignEnding,
  };
}
