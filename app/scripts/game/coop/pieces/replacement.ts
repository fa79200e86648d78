import type { FallingPiece } from '../../piece/types';
import type { CoopRuntimeState } from '../runtime-state';

type ReplacementState = Pick<CoopRuntimeState, 'replacementPendingId' | 'replacementReadyAt'>;

/** What a new piece waits for: any one that is set holds it back. */
export interface CoopReplacementWaits {
  /** Something holds play. */
  held: boolean;
  pendingAdvance: unknown;
  pendingCascade: unknown;
  potionUsePending: unknown;
  xpRewardQueued: boolean;
}

export interface CoopReplacementDeps {
  state: ReplacementState & Pick<CoopRuntimeState, 'localPieceId' | 'gameOverActive'>;
  isCoop(): boolean;
  /** Local monotonic milliseconds. */
  now(): number;
  current(): FallingPiece | null;
  missionsComplete(): boolean;
  completeFinishedMissions(reason: string): void;
  readWaits(): CoopReplacementWaits;
  hasPendingBoardResolution(): boolean;
  boardGravitySettledReady(): boolean;
  /** Asks for play to go on. */
  resume(): void;
  /** True when the board has something left to do, and brings the piece after that. */
  resolveTurnEndBoardEffects(): boolean;
  spawnBlock(): void;
}

/** A piece that is lost in mid-air never lands, and only a landing would bring the next one. */
export interface CoopReplacementCoordinator {
  queue(pieceId?: string): boolean;
  /** For every frame. True when it brought the piece, or completed the level instead. */
  repair(now?: number): boolean;
}

const REPLACEMENT_DELAY_MS = 180;

export function clearReplacement(state: ReplacementState): void {
  state.replacementPendingId = '';
  state.replacementReadyAt = 0;
}

export function createCoopReplacementCoordinator(api: CoopReplacementDeps): CoopReplacementCoordinator {
  const { state } = api;

  const mustWait = (now: number): boolean =>
    now < state.replacementReadyAt ||
    Object.values(api.readWaits()).some(Boolean) ||
    api.hasPendingBoardResolution() ||
    !api.boardGravitySettledReady();

  return {
    queue(pieceId) {
      if (!api.isCoop()) return false;
      state.replacementPendingId = pieceId || state.localPieceId || 'retired';
      state.replacementReadyAt = api.now() + REPLACEMENT_DELAY_MS;
      return true;
    },
    repair(now = api.now()) {
      if (!api.isCoop() || !state.replacementPendingId) return false;
      // A lost game is owed nothing: the spawn would set it running again.
      if (api.current() || state.gameOverActive) {
        clearReplacement(state);
        return false;
      }
      if (api.missionsComplete()) {
        clearReplacement(state);
        api.completeFinishedMissions('coop-air-contact');
        return true;
      }
      if (mustWait(now)) return false;
      api.resume();
      if (!api.resolveTurnEndBoardEffects()) api.spawnBlock();
      if (!api.current()) return false;
      clearReplacement(state);
      return true;
    },
  };
}
