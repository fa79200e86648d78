/*
 * Connects the idle recovery to the records of the running game. Two live records translate the
 * many owners of board work and play state into the named values that the recovery checks, and the
 * callbacks carry out what it decides. A repair first drops a stale ice mark, then looks whether
 * the board is idle, turns a forgotten match into a cascade, and gives the next turn only if
 * nothing is left to do. Resuming takes its own path through the play gate.
 */
import { createLiveRecord } from '../../runtime/live-record';
import type { PushedBoardState } from '../board/pushed-board';
import type { TransformResolutionSession } from '../board/transform-resolution';
import type { BoardLevelState, CascadeState, GameBoard } from '../board/types';
import type { LevelCompletionState } from '../outcome/types';
import {
  createIdleGameplayRecovery,
  type IdleGameplayRecovery,
  type IdleGameplayState,
  type PendingResolution,
} from './idle-gameplay-recovery';
import type { PlayGate } from './play-gate';
import type { RunMode } from './types';

export interface IdleRecoveryRuntimeDeps {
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
  potionLevelCompletion: { readonly usePending: unknown };
  playGate: PlayGate;
  boardGravitySettledReady(): boolean;
  resolveTurnEndBoardEffects(): boolean | undefined;
  applyPendingSurvivalHazard(): boolean;
  newCascadeState(): CascadeState;
  spawnBlock(): void;
  completeFinishedMissionsBeforeResume(source: string): boolean;
  gridPiecesSettled(): boolean;
  restorePhysicalKeyboardGameplayHolds(): void;
}

/** The idle repair over the live records of the game. */
export function createIdleRecoveryRuntime(deps: IdleRecoveryRuntimeDeps): IdleGameplayRecovery {
  // These records are picked up once, so their owners must change the fields in place. A replaced
  // record would leave the recovery reading the old one.
  const { runMode, gameBoard, boardLevelState, pushedBoardState, versusAttackState } = deps;
  const { earthquakeSession, levelCompletionState } = deps;

  // Shared by the pending record and the spawn check on resume, so that both agree on what an
  // earthquake is, including one that is only queued or still has to be resolved.
  const earthquakePending = () =>
    Boolean(
      earthquakeSession.state || deps.bombEarthquakeQueue.state() || earthquakeSession.resolutionPending,
    );

  // Made once and handed out on each question, so entries must read their owner inside the
  // function. The keys are also the names that hasPendingBoardResolution accepts as its exception:
  // with 'gear', two waiting gears alone no longer count.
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
    current: () => gameBoard.current,
    pendingLevelAdvance: () => Boolean(levelCompletionState.pendingAdvance),
    pendingCascade: () => levelCompletionState.pendingCascade,
    potionEffectPending: () => Boolean(deps.potionLevelCompletion.usePending),
  });

  /**
   * What changed beside a falling piece is matched when it lands. The piece can be lost in the air: then an empty
   * cascade looks the board over, and ends the turn.
   */
  function matchForLostPiece(): void {
    const { transformResolution } = deps;
    // A cascade that is already resolving must not be overwritten, so the flag stays up for a
    // later repair.
    if (!transformResolution.pendingFullBoardMatch || boardLevelState.resolvingCombo) return;
    // Reveals and transforms still change cells. With one reveal and no transform the sum is 1,
    // and matching now would judge a board that is about to differ.
    if (deps.mysteryRevealSession.reveals.length + deps.jokerTransformSession.transforms.length > 0) return;
    // The flag falls as the cascade appears, so the match is started once. The repair checks for
    // pending work right after this, finds the combo and returns false without spawning.
    transformResolution.pendingFullBoardMatch = false;
    boardLevelState.resolvingCombo = deps.newCascadeState();
  }

  const recovery = createIdleGameplayRecovery({
    pendingResolution: () => pending,
    idleState: () => idleState,
    boardSettled: deps.boardGravitySettledReady,
    matchForLostPiece,
    resolveTurnEndBoardEffects: () => Boolean(deps.resolveTurnEndBoardEffects()),
    applySurvivalHazard: deps.applyPendingSurvivalHazard,
    spawnBlock: deps.spawnBlock,
    // Only these three are asked before finished missions are completed. The remaining reasons
    // come afterwards through resumeBlocked, so they don't keep a won level from being completed.
    shouldStayPaused: () => deps.playGate.isHeldBy('pause', 'menu', 'co-op dialog'),
    completeFinishedMissions: () => deps.completeFinishedMissionsBeforeResume('resume'),
    resumeBlocked: () => deps.playGate.isHeld(),
    // The gate's answer is passed on, because asking for play doesn't mean that it runs. False
    // ends the resume before any piece or held key.
    setRunning: () => deps.playGate.setRunning(true),
    // A false answer holds back only the piece: play still goes on and the held keys are still
    // restored.
    canSpawnOnResume: () =>
      !gameBoard.current &&
      !earthquakePending() &&
      !boardLevelState.resolvingCombo &&
      deps.mysteryRevealSession.reveals.length === 0 &&
      deps.jokerTransformSession.transforms.length === 0 &&
      deps.gridPiecesSettled(),
    restorePhysicalHolds: deps.restorePhysicalKeyboardGameplayHolds,
  });

  // The spread keeps the other two operations as they are, and the repair written after it
  // replaces the one it brought.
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
