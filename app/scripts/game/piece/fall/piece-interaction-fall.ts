import { COOP_BRAKE_CAPACITY } from '../../coop/pieces/brake';
import type { FallingPiece } from '../types';
import type { FallingPieceUpdater } from './falling-piece-updater';
import type { CoopBrakeView, PieceInteractionParts } from './piece-interaction-types';

export interface BrakedFallDeps extends Pick<PieceInteractionParts, 'spendCoopBrake' | 'coopBrakeRemaining'> {
  current(): FallingPiece | null;
  isCoop(): boolean;
  paused(): boolean;
  brakeHeld(): boolean;
  fall: FallingPieceUpdater['updateFall'];
  brakeView: CoopBrakeView;
  /** `left` is the part of the brake that remains, 0 to 1. */
  playBrakeSound(left: number): void;
}

/** The fall of the piece, which a co-op player can brake. Only the way that it really fell costs brake. */
export function createBrakedFall(deps: BrakedFallDeps): FallingPieceUpdater['updateFall'] {
  return (delta) => {
    const piece = deps.current();
    const fromY = piece?.vy ?? 0;
    if (piece) {
      piece.coopBrakeHeld = deps.isCoop() && deps.brakeHeld();
      piece._coopBrakeFrame = null;
      piece.coopBraking = false;
    }
    deps.fall(delta);
    if (!piece || deps.current() !== piece) {
      deps.brakeView.clear();
      return;
    }
    const spent = deps.spendCoopBrake(piece, fromY);
    deps.brakeView.update(piece, deps.isCoop(), delta);
    if (spent > 0 && !deps.paused()) {
      deps.playBrakeSound(deps.coopBrakeRemaining(piece) / COOP_BRAKE_CAPACITY);
    }
  };
}
