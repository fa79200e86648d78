import { type AnvilImpact, releaseAnvilImpact } from '../blocks/anvil/impact-view';
import type { GameBoard, SceneObject } from '../board/types';
import type { FallingPiece } from './types';

export interface ActivePieceLifecycleDeps {
  board: GameBoard;
  /** The face that a gear mark turns on the piece. */
  gearFrontMesh(piece: FallingPiece): SceneObject | null | undefined;
  cancelGearAnimations(frontMesh: SceneObject | null | undefined, blockCell: null): void;
  removeObject(obj: SceneObject): void;
  bombBlastOverlay: { release(): void };
}

/** Takes the falling piece and its landing preview out of the game, however the game ended. */
export function createActivePieceLifecycle(deps: ActivePieceLifecycleDeps): { clear(): void } {
  const { board } = deps;
  return {
    clear() {
      if (board.current) {
        deps.cancelGearAnimations(deps.gearFrontMesh(board.current), null);
        releaseAnvilImpact(board.current._anvilResistanceImpactFx as AnvilImpact | null | undefined);
        deps.removeObject(board.current.obj);
        board.current = null;
      }
      if (board.ghostObj) {
        deps.removeObject(board.ghostObj);
        board.ghostObj = null;
      }
      deps.bombBlastOverlay.release();
    },
  };
}
