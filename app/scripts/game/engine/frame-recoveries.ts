/*
 * Builds the three recoveries that get a game going again and connects them to the state of the
 * run. The missionless and completion recoveries look at that state through records of reader
 * functions, while the idle one is given the state objects and board actions themselves. They meet
 * in the level completion gates: what the completion recovery writes there, the other two can see.
 * Completion is built first because the idle recovery calls it before it resumes play.
 */
import type { GameplayControlAssemblyPorts } from '../../app/ports/gameplay-control';
import { createLiveRecord } from '../../runtime/live-record';
import {
  createLevelCompletionRecovery,
  type LevelCompletionRecovery,
  type LevelCompletionSnapshot,
} from '../outcome/level-completion-recovery';
import {
  createMissionlessCampaignRecovery,
  type MissionlessCampaignRecovery,
  type MissionlessCampaignSnapshot,
} from '../outcome/missions/missionless-campaign-recovery';
import type { LevelCompletionState } from '../outcome/types';
import type { IdleGameplayRecovery } from './idle-gameplay-recovery';
import { createIdleRecoveryRuntime } from './idle-recovery-runtime';

/** The control's own ports, and what the frame takes from the player's hands. */
export interface FrameRuntimePorts extends GameplayControlAssemblyPorts {
  _restorePhysicalKeyboardGameplayHolds(): void;
  _updateMouseAimGuide(now: number): void;
}

/** What keeps a game from standing still after an interruption. */
export interface FrameRecoveries {
  /**
   * Asked first in the frame's repair step; when it reports a repair, the idle recovery is not
   * asked in that frame.
   */
  missionless: MissionlessCampaignRecovery;
  completion: LevelCompletionRecovery;
  /**
   * Also tells the frame runtime whether the board still has something to resolve, and resumes
   * play when a hold ends.
   */
  idle: IdleGameplayRecovery;
}

export function createFrameRecoveries(api: FrameRuntimePorts): FrameRecoveries {
  const { _runMode: runMode, document } = api;
  // Kept for good, like `runMode` above, so both objects must be changed in place. Put a new
  // object on the ports and the recoveries would go on reading the old one.
  const gates: LevelCompletionState = api._levelCompletionState;

  // An element that is not in the document counts as not having the class.
  const hasClass = (id: string, className: string) =>
    Boolean(document.getElementById(id)?.classList.contains(className));

  // Made once and handed out again on each `read`, so its fields are functions that look at the
  // state, not values copied here.
  const missionlessGame = createLiveRecord<MissionlessCampaignSnapshot>({
    running: () => runMode.running,
    held: () => api._playGate.isHeld(),
    versus: () => runMode.versus,
    coop: () => runMode.coop,
    survival: () => runMode.survival,
    inferno: () => runMode.inferno,
    demo: () => runMode.demo,
    practice: () => runMode.practice,
    onlineWorld: () => Boolean(api._worldRunContent.onlineWorld),
    missionsCount: () => api._missionState.currentMissions.length,
    levelConfig: () => api._runProgress.activeLevelConfig,
    pendingAdvance: () => gates.pendingAdvance,
    pendingCascade: () => gates.pendingCascade,
    transitionStarted: () => gates.transitionStarted,
    // Either sign is enough: the banner being shown or the overlay card being active.
    completionVisible: () =>
      hasClass('level-complete-banner', 'show') || hasClass('overlay-card', 'active-overlay'),
  });

  const completionGates = createLiveRecord<LevelCompletionSnapshot>({
    demo: () => runMode.demo,
    dismissed: () => gates.dismissed,
    transitionStarted: () => gates.transitionStarted,
    pendingCascade: () => gates.pendingCascade,
    pendingAdvance: () => gates.pendingAdvance,
    waitingForSpace: () => gates.waitingForSpace,
    waitingForXP: () => gates.waitingForXPReward,
    advancingThroughMap: () => gates.advancingThroughMap,
  });

  const completion = createLevelCompletionRecovery({
    document,
    state: () => completionGates,
    // Both records read this gate, so the missionless recovery sees the transition as well.
    setTransitionStarted(started) {
      gates.transitionStarted = started;
    },
    // Clearing `running` reaches beyond the timer: the board pipeline resolves nothing while it is
    // false.
    freeze() {
      gates.timerFrozen = true;
      runMode.running = false;
    },
    advance: api.advanceLevelFromMissions,
    missionsComplete: api.missionsComplete,
    nudgePending: api._nudgePendingLevelCompletion,
    present: api._presentLevelCompletion,
    continueAfterXP: api._continueLevelCompletionAfterXPReward,
    holdForXP: api._holdLevelCompletionForXPRewardIfNeeded,
  });

  return {
    completion,
    missionless: createMissionlessCampaignRecovery({
      // The actions here go through `api` when called, whereas those given to the completion
      // recovery are picked up once, at creation, and must exist by then.
      read: () => missionlessGame,
      resetMissions: () => api.resetMissionProgress(),
      updateUI: () => api.updateUI(),
    }),
    idle: createIdleRecoveryRuntime({
      runMode,
      gameBoard: api._gameBoard,
      boardLevelState: api._boardLevelState,
      pushedBoardState: api._pushedBoardState,
      earthquakeSession: api._earthquakeSession,
      bombEarthquakeQueue: api._bombEarthquakeQueue,
      mysteryRevealSession: api._mysteryRevealSession,
      jokerTransformSession: api._jokerTransformSession,
      transformResolution: api._transformResolution,
      pendingGearMatchResolutions: api._pendingGearMatchResolutions,
      anvilChains: api._anvilChains,
      portalCloseView: api._portalCloseView,
      versusAttackState: api._versusAttackState,
      levelCompletionState: gates,
      potionLevelCompletion: api._potionLevelCompletion,
      playGate: api._playGate,
      boardGravitySettledReady: api.boardGravitySettledReady,
      resolveTurnEndBoardEffects: api._resolveTurnEndBoardEffects,
      applyPendingSurvivalHazard: api._applyPendingSurvivalHazard,
      newCascadeState: api._newCascadeState,
      spawnBlock: api.spawnBlock,
      completeFinishedMissionsBeforeResume: completion.completeBeforeResume,
      gridPiecesSettled: api.gridPiecesSettled,
      // Looked up at the call, so a port replaced later is still the one that runs.
      restorePhysicalKeyboardGameplayHolds: () => api._restorePhysicalKeyboardGameplayHolds(),
    }),
  };
}
