import type { GamePorts } from '../../app/ports/game-ports';
import { MISTERY_TYPE } from '../../rules/block-table';
import type { FallingPiece } from './types';

export type PieceDressPorts = Pick<GamePorts, '_blockVisuals' | 'syncBrickRewardOverlay'>;

/** For whoever makes the falling piece's object anew: it shows its luck and what it hides, as since its spawn. */
export function dressPiece(game: PieceDressPorts, piece: FallingPiece): void {
  if (piece.lucky) game._blockVisuals.attachLuckyHalo(piece.obj);
  if (piece.type === MISTERY_TYPE || piece.hiddenRewardType !== undefined) game.syncBrickRewardOverlay(piece);
}
