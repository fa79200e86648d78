/*
 * Connects the crediting of missions with the end of the level. The progress session credits
 * matches and can ask whether the missions are complete; the coordinator answers from the current
 * state and, when the level ends, plans the advance and sets the shared gates. Both use the same
 * mission list, the same timer freeze and the same completion check. The plan of a finished versus
 * level is passed on through the function given by the caller.
 */
import { planMissionLevelAdvance } from '../../../game/outcome/level-advance-plan';
import {
  createMissionCompletionCoordinator,
  type MissionCompletionCoordinator,
} from '../../../game/outcome/missions/mission-completion-coordinator';
import {
  createMissionProgressSession,
  type MissionProgressSession,
} from '../../../game/outcome/missions/mission-progress-session';
import type { AdvancePlan, LevelCompletionState } from '../../../game/outcome/types';
import { blockIdToIndex, SKULL_TYPE } from '../../../rules/block-table';
import { matchKind } from '../../../rules/link-scoring';
import { activeChallenge } from '../../../runtime/lobby-window';
import type { LevelFlowPorts } from './level-flow-types';

export interface LevelFlowCompletion extends MissionCompletionCoordinator {
  progress: MissionProgressSession;
}

/** Credits missions, and ends the level with the last of them. */
export function createLevelFlowCompletion(
  api: LevelFlowPorts,
  reportVersusLevelFinished: (plan: AdvancePlan) => void,
): LevelFlowCompletion {
  const { _runMode: runMode, _gameBoard: board, _boardLevelState: boardLevel } = api;
  const gates: LevelCompletionState = api._levelCompletionState;
  const missions = () => api._missionState.currentMissions;
  // Only raises a flag on the shared gates; the clock itself is not touched here.
  const freezeTimer = () => {
    gates.timerFrozen = true;
  };

  // Chooses where the player goes next, but is more than a query: a plan that unlocks the inferno
  // also marks the campaign session, so it should be asked for only when the level really ends.
  function planAdvance(): AdvancePlan {
    const { onlineWorld } = api._worldRunContent;
    const { demo, practice, versus, coop } = runMode;
    const editorPlayMode = api._editorMode.playtest;
    // A world shift may have taken the player to another level than the match counts.
    const level = versus ? api._versusWorldShift.canonicalLevel() : api._runProgress.level;
    // The final encounter is open to a plain campaign run alone. One of practice, editor playtest,
    // demo, versus, coop or an online world is enough to close it, so a coop run through the last
    // campaign level gets false.
    const plan = planMissionLevelAdvance({
      level,
      practiceMode: practice,
      practiceReturnContext: api._campaignSession.practiceReturnContext,
      editorPlayMode,
      onlineWorld,
      versusMode: versus,
      versusWorld: versus ? api.campaignWorldForGlobalLevel(level) : null,
      challenge: versus ? activeChallenge(api.window) : null,
      campaignLevelCount: api.campaignTotalLevels,
      finalEncounterEnabled: !(practice || editorPlayMode || demo || versus || coop || onlineWorld),
    });
    if (plan.infernoUnlock) {
      // Keeps the account for which the unlock is pending. With nobody signed in it is undefined,
      // and the assignment still overwrites an earlier account.
      const infernoUnlockedBy = api._identity.googleUser?.sub;
      Object.assign(api._campaignSession, { infernoUnlockPending: true, infernoUnlockedBy });
    }
    return plan;
  }

  const coordinator = createMissionCompletionCoordinator({
    missions,
    infernoMode: () => runMode.inferno,
    worldShift: () => api._versusWorldShift.state(),
    replayBackLevel: () => api._versusWorldShift.replayBackLevel(),
    state: () => ({
      demo: runMode.demo,
      versus: runMode.versus,
      pendingCascade: gates.pendingCascade,
      pendingAdvance: gates.pendingAdvance,
      waitingForSpace: gates.waitingForSpace,
      transitionStarted: gates.transitionStarted,
      testingLevelSkip: runMode.testingLevelSkip,
      potionEffectPending: api._potionLevelCompletion.usePending,
      // A getter, unlike the values around it, which are copied when the state is asked for. The
      // play gate may change while the coordinator still holds this object, and each reading sees
      // the current answer. Spreading the object would fix the value.
      get held() {
        return api._playGate.isHeld();
      },
    }),
    freezeTimer,
    holdForXPReward: api._holdLevelCompletionForXPRewardIfNeeded,
    // A piece marked as a portal drop stays in play. In other cases, also when there is no current
    // piece, the clearing is called.
    clearCurrentUnlessPortal() {
      if (!board.current?.boardPortalDrop) api.clearCurrent();
    },
    // A cascade already under way is kept; a new one, started at 0, is created only if there is
    // none.
    ensureCascade() {
      boardLevel.resolvingCombo ??= api._newCascadeState(0);
    },
    resumeLoop: () => void api._playGate.setRunning(true),
    resetMissionProgress: api.resetMissionProgress,
    updateMissionUI: api.updateMissionUI,
    commitTransition() {
      gates.transitionStarted = true;
    },
    resetTimeWarning: api.resetTimeWarningState,
    reportLevelFinished: () => api._reportLevelFinished(true),
    incrementCompletedLevels() {
      api._worldRunContent.levelsCompletedThisRun++;
    },
    planAdvance,
    setPendingAdvance(plan) {
      gates.pendingAdvance = plan;
    },
    setPendingCascade() {
      gates.pendingCascade = true;
    },
    reportVersusLevelFinished,
  });
  // In the inferno the answer is false before the coordinator is asked, so finished missions do
  // not end the level by this path. The returned object lists this check after the coordinator's
  // members to replace the one of the same name, and the progress session receives it as well.
  const missionsComplete = () => !runMode.inferno && coordinator.missionsComplete();

  return {
    ...coordinator,
    missionsComplete,
    progress: createMissionProgressSession({
      missions,
      isInferno: () => runMode.inferno,
      // Matches in the inferno are handed to the encounter with their size, type and airborne
      // state.
      onInfernoMatch: (size, type, airborne) => api._inferno.onMatch(size, type, airborne),
      skullType: SKULL_TYPE,
      blockIdToIndex,
      matchKind,
      assigneeAllowsOwner: api._missionAssigneeAllowsOwner,
      normalizeComboSize: api._normalizeMissionComboSize,
      updateMissionUI: api.updateMissionUI,
      isDemo: () => runMode.demo,
      missionsComplete,
      freezeTimer,
    }),
  };
}
