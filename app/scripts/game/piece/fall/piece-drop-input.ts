import { type InvasionSteering, steersInvasion } from '../steering/horizontal-piece-movement';
import type { FallingPiece } from '../types';

export interface PieceDropInputDeps extends InvasionSteering {
  current(): FallingPiece | null;
  running(): boolean;
  /** An earthquake shakes the board, or one waits for its bomb. */
  earthquakeActive(): boolean;
  clearBufferedMove(): void;
}

export interface PieceDropInput {
  /** Falls fast until the key is let go or the piece meets something. */
  startFast(): void;
  /** Falls to the ground in a tenth of a second. The player still has the landing grace there. */
  hard(): void;
}

export function createPieceDropInput(deps: PieceDropInputDeps): PieceDropInput {
  function droppablePiece(): FallingPiece | null {
    const piece = deps.current();
    return piece && deps.running() && !deps.earthquakeActive() && !piece.iceSlide ? piece : null;
  }

  return {
    startFast() {
      if (steersInvasion(deps)) return deps.sendInvasionControl('fast_on');
      const piece = droppablePiece();
      if (!piece) return;
      deps.clearBufferedMove();
      piece.fastDrop = true;
    },
    hard() {
      if (steersInvasion(deps)) return deps.sendInvasionControl('hard_drop');
      const piece = droppablePiece();
      if (!piece) return;
      piece.forceDrop = true;
      piece.fastDrop = true;
    },
  };
}
