import { createLiveRecord } from '../../runtime/live-record';
import { isStartScreenShown } from '../../runtime/start-screen';
import type { PushedBoardState } from '../board/pushed-board';
import type { TransformResolutionSession } from '../board/transform-resolution';
import type { BoardLevelState, GameBoard } from '../board/types';
import type { LevelCompletionState } from '../outcome/types';
import type { JackpotRuntimeState } from '../rewards/jackpot-runtime-state';
import type { XpStateFields } from '../rewards/types';
import {
  createIdleGameplayRecovery,
  type IdleGameplayRecovery,
  type IdleGameplayState,
  type PendingResolution,
} from './idle-gameplay-recovery';
import type { RunMode } from './types';

export interface IdleRecoveryRuntimeDeps {
  document: Pick<Document, 'getElementById'>;
  runMode: RunMode;
  gameBoard: GameBoard;
  boardLevelState: BoardLevelState;
  pushedBoardState: Pick<PushedBoardState, 'cascade' | 'pendingBoardMatch'>;
  earthquakeSession: { readonly state: unknown; readonly resolutionPending: unknown };
  bombEarthquakeQueue: { state(): unknown };
  mysteryRevealSession: { readonly reveals: readonly unknown[] };
  jokerTransformSession: { readonly transforms: readonly unknown[] };
  transformResolution: Pick<TransformResolutionSession, 'pendingFullBoardMatch'>;
  pendingGearMatchResolutions: { readonly size: number };
  anvilChains: { readonly activeCount: number };
  portalCloseView: { active(): boolean };
  versusAttackState: { readonly wallRise: unknown; readonly shrinkZone: unknown };
  levelCompletionState: LevelCompletionState;
  jackpotRuntimeState: Pick<JackpotRuntimeState, 'round' | 'sequence'>;
  potionLevelCompletion: { readonly usePending: unknown };
  specialIntroSession: { readonly active: unknown; readonly closing: unknown };
  controlsIntro: { active(): boolean };
  xpState: Pick<XpStateFields, 'dialogOpen' | 'dialogClosing'>;
  /** The boss is beaten: his end goes on by itself. */
  bossFinale(): boolean;
  pauseViewActive(): boolean;
  boardGravitySettledReady(): boolean;
  applyPendingSurvivalHazard(): boolean;
  spawnBlock(): void;
  completeFinishedMissionsBeforeResume(source: string): boolean;
  gridPiecesSettled(): boolean;
  restorePhysicalKeyboardGameplayHolds(): void;
}

/** The idle repair over the live records of the game. */
export function createIdleRecoveryRuntime(deps: IdleRecoveryRuntimeDeps): IdleGameplayRecovery {
  const { runMode, gameBoard, boardLevelState, pushedBoardState, versusAttackState } = deps;
  const { earthquakeSession, levelCompletionState, specialIntroSession, xpState } = deps;

  const earthquakePending = () =>
    Boolean(
      earthquakeSession.state || deps.bombEarthquakeQueue.state() || earthquakeSession.resolutionPending,
    );

  const pending: PendingResolution = createLiveRecord({
    portalDrop: () => Boolean(gameBoard.current?.boardPortalDrop),
    combo: () => Boolean(boardLevelState.resolvingCombo),
    pushedCascade: () => Boolean(pushedBoardState.cascade),
    pushedMatch: () => pushedBoardState.pendingBoardMatch,
    earthquake: earthquakePending,
    ice: () => boardLevelState.iceAsyncResolution,
    mystery: () => deps.mysteryRevealSession.reveals.length,
    joker: () => deps.jokerTransformSession.transforms.length,
    fullBoardMatch: () => deps.transformResolution.pendingFullBoardMatch,
    gear: () => deps.pendingGearMatchResolutions.size,
    anvil: () => deps.anvilChains.activeCount,
    portalClosing: () => deps.portalCloseView.active(),
    wallRise: () => Boolean(versusAttackState.wallRise),
    shrinkZone: () => Boolean(versusAttackState.shrinkZone),
  });

  const idleState = createLiveRecord<IdleGameplayState>({
    running: () => runMode.running,
    paused: () => runMode.paused,
    current: () => gameBoard.current,
    pendingLevelAdvance: () => Boolean(levelCompletionState.pendingAdvance),
    pendingCascade: () => levelCompletionState.pendingCascade,
    waitingForSpace: () => levelCompletionState.waitingForSpace,
    jackpotActive: () => Boolean(deps.jackpotRuntimeState.round),
    jackpotSequence: () => Boolean(deps.jackpotRuntimeState.sequence),
    potionEffectPending: () => Boolean(deps.potionLevelCompletion.usePending),
    specialIntroActive: () => Boolean(specialIntroSession.active),
    specialIntroClosing: () => Boolean(specialIntroSession.closing),
    controlsIntroActive: () => deps.controlsIntro.active(),
    xpDialogOpen: () => xpState.dialogOpen,
    xpDialogClosing: () => xpState.dialogClosing,
  });

  const recovery = createIdleGameplayRecovery({
    pendingResolution: () => pending,
    idleState: () => idleState,
    boardSettled: deps.boardGravitySettledReady,
    applySurvivalHazard: deps.applyPendingSurvivalHazard,
    spawnBlock: deps.spawnBlock,
    shouldStayPaused: () =>
      runMode.coopModalBlocked ||
      runMode.paused ||
      deps.pauseViewActive() ||
      isStartScreenShown(deps.document),
    completeFinishedMissions: () => deps.completeFinishedMissionsBeforeResume('resume'),
    resumeBlocked: () =>
      deps.bossFinale() ||
      idleState.xpDialogOpen ||
      idleState.xpDialogClosing ||
      idleState.jackpotSequence ||
      levelCompletionState.waitingForXPReward ||
      idleState.waitingForSpace ||
      idleState.specialIntroActive ||
      idleState.specialIntroClosing ||
      idleState.controlsIntroActive,
    setRunning() {
      runMode.running = true;
    },
    canSpawnOnResume: () =>
      !gameBoard.current &&
      !earthquakePending() &&
      !boardLevelState.resolvingCombo &&
      deps.mysteryRevealSession.reveals.length === 0 &&
      deps.jokerTransformSession.transforms.length === 0 &&
      deps.gridPiecesSettled(),
    restorePhysicalHolds: deps.restorePhysicalKeyboardGameplayHolds,
  });

  return Object.freeze({
    ...recovery,
    repairIfNeeded() {
      // An ice slide always belongs to a cascade. When a cancellation has cleared only the cascade, the mark
      // that it left behind would hold the next piece back for ever.
      if (boardLevelState.iceAsyncResolution && !boardLevelState.resolvingCombo) {
        boardLevelState.iceAsyncResolution = false;
      }
      return recovery.repairIfNeeded();
    },
  });
}
