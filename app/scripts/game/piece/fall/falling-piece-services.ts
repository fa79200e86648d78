import type { BoardCollision } from '../../board/piece-collision';
import type { Grid, SceneObject } from '../../board/types';
import type { FallingPiece } from '../types';
import type { AnvilImpactServices } from './falling-anvil';

/** Everything that one frame of the falling piece asks of the rest of the game. */
export interface FallingPieceServices extends AnvilImpactServices {
  current(): FallingPiece | null;
  ghostObj(): SceneObject | null;
  grid(): Grid;
  cols(): number;
  /** An earthquake shakes the board, or one waits for its bomb. */
  earthquakeActive(): boolean;
  /** The piece that a versus rival sent onto this board. */
  invasionPiece(): { phase?: string } | null | undefined;
  /** A versus wall rises: the grid already holds the slots in which its cells will end. */
  wallRising(): boolean;
  /** The height at which the piece rests on the rising wall. */
  _versusWallCurrentSupportY(): number;

  cellBlocksCurrentAt: BoardCollision['cellBlocksCurrentAt'];
  cellSupportsCurrentAt: BoardCollision['cellSupportsCurrentAt'];
  calcGhostRow(): number;
  visualCurrentRow(): number;
  currentY(): number;
  currentFallCellsPerSecond(delta: number): number;

  _tryBufferedMove(): void;
  _tryBufferedMoveThroughFall(fromY: number, toY: number): void;
  _updateCurrentPushBlockedTilt(): void;
  applyPosTilt(obj: SceneObject): void;
  /** True when the co-op partner's piece holds this one up, or the two have matched in the air. */
  _resolveCoopVerticalContact(fromY?: number): boolean;

  tryStartIceSlide(): boolean;
  _emitIceFrostTrail(owner: object, obj: SceneObject): void;
  _finishIceFrostTrail(owner: object): void;

  _tryStartCurrentPortalApproach(previousY: number): boolean;
  _startPortalApproach(row: number, col: number, options: { fromY: number; cellsPerSecond: number }): boolean;
  _updatePortalAnim(delta: number): void;
  updatePortalGlow(obj: SceneObject): void;

  _collectBoardItemAt(row: number, col: number): boolean;
  /** True when the player gets to read about this block first. */
  _maybeShowSpecialIntroForCurrent(): boolean;
  _updateBombBlastOverlay(): void;
  /** Writes the piece into the board and resolves the turn. */
  land(): void;
}
