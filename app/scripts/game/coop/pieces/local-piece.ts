import type { BlockType, GameBoard, SceneObject } from '../../board/types';
import type { CoopRuntimeState } from '../runtime-state';
import type { CoopPeerPieceDeps, CoopPeerPieceSession } from './peer-piece';
import { clearReplacement } from './replacement';

export interface CoopLocalPieceDeps
  extends Pick<CoopPeerPieceDeps, 'setOwnershipHalo' | 'killBlockEffect' | 'removeSceneObject'> {
  state: CoopRuntimeState;
  gameBoard: Pick<GameBoard, 'current' | 'ghostObj'>;
  /** The signed-in player's subject; empty without one. */
  ownId(): string;
  peerPiece: Pick<CoopPeerPieceSession, 'piece' | 'clear'>;
  playAirImpactSound(options?: { anvil: boolean }): void;
  playMatchSound(): void;
  awardAirMatch(type: BlockType): void;
  queueReplacement(pieceId: string): void;
  /** Lets the column down that stood on the piece since it took the item below. */
  dropCarriedColumn(): void;
}

/** Names each own piece, and retires the one that is lost in mid-air. */
export interface CoopLocalPieceLifecycle {
  begin(pieceObject: SceneObject, ownerIndex: number): void;
  /** True when this call resolved it. Where `pieces` doesn't name the two now in the air, they stay. */
  resolveAirMatch(eventId: string, type: BlockType, pieces: unknown): boolean;
  /** True when the own piece was destroyed. */
  destroy(eventId: string, options?: { anvil?: boolean }): boolean;
}

export function createCoopLocalPieceLifecycle(deps: CoopLocalPieceDeps): CoopLocalPieceLifecycle {
  const { state, gameBoard, peerPiece } = deps;

  /** Answers the id that the piece bore. */
  function retire(): string {
    const { current, ghostObj } = gameBoard;
    const pieceId = state.localPieceId;
    if (current) deps.killBlockEffect(current.obj, { artBurst: true });
    gameBoard.current = null;
    if (ghostObj) deps.removeSceneObject(ghostObj);
    gameBoard.ghostObj = null;
    state.localPieceId = '';
    if (current?.pickupGravityActive) deps.dropCarriedColumn();
    return pieceId;
  }

  const bothInAir = (pieces: readonly unknown[]): boolean =>
    pieces.includes(state.localPieceId) &&
    peerPiece.piece !== null &&
    pieces.includes(peerPiece.piece.pieceId);

  return {
    begin(pieceObject, ownerIndex) {
      state.localPieceId = `${deps.ownId() || ownerIndex}:${++state.localPieceSerial}`;
      state.pieceSequence = 0;
      clearReplacement(state);
      deps.setOwnershipHalo(pieceObject, ownerIndex, { falling: true });
    },
    resolveAirMatch(eventId, type, pieces) {
      const isLate = Array.isArray(pieces) && !bothInAir(pieces);
      if (!state.rememberEvent(eventId)) return false;
      if (isLate) {
        // One of them has landed here meanwhile, and stays. It counts all the same, as it does over there.
        deps.awardAirMatch(type);
        return false;
      }
      deps.playAirImpactSound();
      deps.playMatchSound();
      const retiredId = retire();
      peerPiece.clear({ explode: true });
      deps.awardAirMatch(type);
      deps.queueReplacement(retiredId);
      return true;
    },
    destroy(eventId, { anvil = false } = {}) {
      if (!state.rememberEvent(eventId) || !gameBoard.current) return false;
      deps.playAirImpactSound({ anvil });
      deps.queueReplacement(retire());
      return true;
    },
  };
}
