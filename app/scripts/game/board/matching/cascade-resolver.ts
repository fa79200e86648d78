import type { FallingPiece } from '../../piece/types';
import type { PushedBoardState } from '../pushed-board';
import type { CascadeState, GravityBlocker } from '../types';
import { chainsOf } from './joined-chains';
import type { MatchWaveOptions } from './match-wave';

export interface BoardCascadeResolverDeps {
  running(): boolean;
  /** True is only asked for: something may still hold play. */
  setRunning(value: boolean): void;
  current(): FallingPiece | null;
  boardGravitySettledReady(): boolean;
  hasMysteryReveals(): boolean;
  hasJokerTransforms(): boolean;
  pendingGearMatchCount(): number;
  bombEarthquakeQueued(): boolean;
  pushedBoardState(): PushedBoardState;
  pushedSettleDelayReady(): boolean;
  resolvingCombo(): CascadeState | null;
  setResolvingCombo(value: CascadeState | null): void;
  /** Whether the next piece already falls while the cascade waits for motion. */
  boardIceAsyncResolution(): boolean;
  setBoardIceAsyncResolution(value: boolean): void;

  newCascadeState(gained?: number): CascadeState;
  processMatchWave(options: MatchWaveOptions): number;
  cascadeWaveHadMatches(cascade: CascadeState, gained: number): boolean;
  addCascadeWaveScore(cascade: CascadeState, gained: number): void;
  finalizeCascadeScore(cascade: CascadeState): number;
  currentGravityBlockers(): readonly GravityBlocker[];
  playMatchSound(): void;

  releasePendingDeathmatchTripleRewards(): boolean;
  releasePendingSecretRewards(blockers: readonly GravityBlocker[]): boolean;
  secretRewardsNeedResolution(cascade: CascadeState): boolean;
  /** True when a jackpot round plays first; `done` follows it. */
  maybeStartJackpotSequence(cascade: CascadeState, done: () => void): boolean;

  /** Whether the end of the level waits for this cascade. */
  levelCompletePendingCascade(): boolean;
  setLevelCompletePendingCascade(value: boolean): void;
  holdLevelCompletionForXPRewardIfNeeded(): boolean;
  setTimerFrozen(value: boolean): void;
  presentLevelCompletion(): void;
  advanceLevelFromMissions(): boolean;

  /** Whether something still has to happen on the board before the next piece. */
  resolveTurnEndBoardEffects(): boolean;
  deferXPRewardUntilBoardSettled(): boolean;
  setDeferXPRewardUntilBoardSettled(value: boolean): void;
  flushDeferredXPRewardIfReady(): boolean;
  applyPendingSurvivalHazard(): boolean;
  spawnBlock(): void;
}

/** Carries cascades on, wave by wave, whenever the board has settled. Both are asked once per frame. */
export interface BoardCascadeResolver {
  /** The matches of a board that the player has pushed about. */
  resolvePushedBoardMatchesIfSettled(): void;
  resolveComboIfSettled(): void;
}

export function createBoardCascadeResolver(deps: BoardCascadeResolverDeps): BoardCascadeResolver {
  const cellsTransform = () => deps.hasMysteryReveals() || deps.hasJokerTransforms();

  /** One wave over the whole board. Answers whether it found anything. */
  function runWave(cascadeState: CascadeState, gravityBlockers: readonly GravityBlocker[]): boolean {
    const gained = deps.processMatchWave({ cascadeState, gravityBlockers });
    if (!deps.cascadeWaveHadMatches(cascadeState, gained)) return false;
    deps.addCascadeWaveScore(cascadeState, gained);
    deps.playMatchSound();
    return true;
  }

  const rewardsFall = (cascade: CascadeState, blockers: readonly GravityBlocker[]): boolean =>
    deps.releasePendingSecretRewards(blockers) && deps.secretRewardsNeedResolution(cascade);

  function afterJackpot(cascade: CascadeState, finish: () => void): void {
    if (!deps.maybeStartJackpotSequence(cascade, finish)) finish();
  }

  /** The first match of a pushed board, once it has rested after the push. */
  function startPushedCascade(pushed: PushedBoardState): void {
    if (!deps.pushedSettleDelayReady()) return;
    pushed.pendingBoardMatch = false;
    pushed.settleReadyAt = 0;
    const cascade = deps.newCascadeState();
    if (runWave(cascade, deps.currentGravityBlockers())) pushed.cascade = cascade;
  }

  function finishPushedCascade(cascade: CascadeState): void {
    deps.setRunning(true);
    deps.finalizeCascadeScore(cascade);
    deps.advanceLevelFromMissions();
  }

  function playOnWhileBoardMoves(): void {
    deps.setBoardIceAsyncResolution(true);
    deps.spawnBlock();
  }

  function endCascade(): void {
    deps.setResolvingCombo(null);
    deps.setBoardIceAsyncResolution(false);
  }

  function finishLevel(cascade: CascadeState): void {
    deps.finalizeCascadeScore(cascade);
    deps.setLevelCompletePendingCascade(false);
    deps.setDeferXPRewardUntilBoardSettled(false);
    deps.setRunning(false);
    if (deps.holdLevelCompletionForXPRewardIfNeeded()) return;
    deps.setTimerFrozen(false);
    deps.presentLevelCompletion();
  }

  /** A turn ends in one way: with a reward, the level's end, a hazard or the next piece. */
  function finishTurn(cascade: CascadeState): void {
    deps.setRunning(true);
    deps.finalizeCascadeScore(cascade);
    if (deps.deferXPRewardUntilBoardSettled()) {
      deps.setDeferXPRewardUntilBoardSettled(false);
      if (deps.flushDeferredXPRewardIfReady()) return;
    }
    if (deps.advanceLevelFromMissions()) return;
    // Whatever holds play then brings the next piece when it ends.
    if (!deps.running() || deps.applyPendingSurvivalHazard()) return;
    if (!deps.current()) deps.spawnBlock();
  }

  return {
    resolvePushedBoardMatchesIfSettled() {
      if (!deps.running() || cellsTransform()) return;
      const pushed = deps.pushedBoardState();
      if (pushed.pendingBoardMatch) {
        startPushedCascade(pushed);
        return;
      }
      const { cascade } = pushed;
      if (!cascade || !deps.boardGravitySettledReady()) return;
      if (runWave(cascade, deps.currentGravityBlockers())) return;
      deps.releasePendingDeathmatchTripleRewards();
      if (rewardsFall(cascade, deps.currentGravityBlockers())) return;
      pushed.cascade = null;
      afterJackpot(cascade, () => finishPushedCascade(cascade));
    },
    resolveComboIfSettled() {
      const cascade = deps.resolvingCombo();
      if (!cascade || !deps.running()) return;
      const settled = deps.boardGravitySettledReady();
      const cellsChange = cellsTransform() || deps.pendingGearMatchCount() > 0;
      const motionPending = !settled || cellsChange;
      const quakeQueued = deps.bombEarthquakeQueued();
      if (motionPending && !deps.current() && !quakeQueued && !deps.levelCompletePendingCascade()) {
        playOnWhileBoardMoves();
      }
      if (motionPending || quakeQueued) return;
      const pushed = deps.pushedBoardState();
      if (pushed.cascade || pushed.pendingBoardMatch) return;
      const inBackground =
        deps.boardIceAsyncResolution() ||
        chainsOf(cascade).some((chain) => chain.versusInvasionPieceId || chain._coopRemoteOrigin);
      if (deps.current() && !inBackground) return;

      const blockers = deps.current() ? deps.currentGravityBlockers() : [];
      if (runWave(cascade, blockers)) return;
      if (rewardsFall(cascade, blockers)) return;
      if (deps.levelCompletePendingCascade()) {
        endCascade();
        afterJackpot(cascade, () => finishLevel(cascade));
        return;
      }
      if (deps.resolveTurnEndBoardEffects()) return;
      endCascade();
      afterJackpot(cascade, () => finishTurn(cascade));
    },
  };
}
