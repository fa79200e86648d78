import type { GameplayControlAssemblyPorts } from '../../app/ports/gameplay-control';
import { createLiveRecord } from '../../runtime/live-record';
import { isGameShown } from '../../runtime/start-screen';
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

/** The control's own ports, and what the frame takes from the pause menu and from the player's hands. */
export interface FrameRuntimePorts extends GameplayControlAssemblyPorts {
  readonly _pauseViewController: { isActive(): boolean };
  _restorePhysicalKeyboardGameplayHolds(): void;
  _updateMouseAimGuide(now: number): void;
}

/** What keeps a game from standing still after an interruption. */
export interface FrameRecoveries {
  missionless: MissionlessCampaignRecovery;
  completion: LevelCompletionRecovery;
  idle: IdleGameplayRecovery;
}

export function createFrameRecoveries(api: FrameRuntimePorts): FrameRecoveries {
  const { _runMode: runMode, document } = api;
  const gates: LevelCompletionState = api._levelCompletionState;

  const hasClass = (id: string, className: string) =>
    Boolean(document.getElementById(id)?.classList.contains(className));

  const missionlessGame = createLiveRecord<MissionlessCampaignSnapshot>({
    running: () => runMode.running,
    paused: () => runMode.paused,
    versus: () => runMode.versus,
    coop: () => runMode.coop,
    survival: () => runMode.survival,
    inferno: () => runMode.inferno,
    demo: () => runMode.demo,
    practice: () => runMode.practice,
    onlineWorld: () => Boolean(api._worldRunContent.onlineWorld),
    missionsCount: () => api._missionState.currentMissions.length,
    levelConfig: () => api._runProgress.activeLevelConfig,
    gameVisible: () => isGameShown(document),
    pendingAdvance: () => gates.pendingAdvance,
    pendingCascade: () => gates.pendingCascade,
    waitingForSpace: () => gates.waitingForSpace,
    waitingForXP: () => gates.waitingForXPReward,
    advancingThroughMap: () => gates.advancingThroughMap,
    transitionStarted: () => gates.transitionStarted,
    specialIntroActive: () => Boolean(api._specialIntroSession.active),
    specialIntroClosing: () => Boolean(api._specialIntroSession.closing),
    controlsIntroActive: () => api._controlsIntro.active(),
    xpDialogOpen: () => api._xpState.dialogOpen,
    xpDialogClosing: () => api._xpState.dialogClosing,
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
    setTransitionStarted(started) {
      gates.transitionStarted = started;
    },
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
      read: () => missionlessGame,
      resetMissions: () => api.resetMissionProgress(),
      updateUI: () => api.updateUI(),
    }),
    idle: createIdleRecoveryRuntime({
      document,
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
      jackpotRuntimeState: api._jackpotRuntimeState,
      potionLevelCompletion: api._potionLevelCompletion,
      specialIntroSession: api._specialIntroSession,
      controlsIntro: api._controlsIntro,
      xpState: api._xpState,
      bossFinale: () => api._inferno.active && api._inferno.phase === 'finale',
      pauseViewActive: () => api._pauseViewController.isActive(),
      boardGravitySettledReady: api.boardGravitySettledReady,
      applyPendingSurvivalHazard: api._applyPendingSurvivalHazard,
      spawnBlock: api.spawnBlock,
      completeFinishedMissionsBeforeResume: completion.completeBeforeResume,
      gridPiecesSettled: api.gridPiecesSettled,
      restorePhysicalKeyboardGameplayHolds: () => api._restorePhysicalKeyboardGameplayHolds(),
    }),
  };
}
