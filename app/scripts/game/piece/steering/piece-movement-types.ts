/*
 * Describes the object through which the rest of the game moves, drops and queries the falling
 * piece. Many members take their type from the controller that supplies them, so a changed
 * signature there carries over to this contract and shows up at its callers. The imports are types
 * only and add nothing at run time.
 */
import type { isSkullLethalVictim } from '../../blocks/skull/lethality';
import type { BoardCollectibleController } from '../../board/board-collectibles';
import type { BoardInteractionRuntime } from '../../board/board-interaction';
import type { BoardCollision } from '../../board/piece-collision';
import type { PushedBoardState } from '../../board/pushed-board';
import type { PushedBoardController } from '../../board/pushed-board-controller';
import type { BoardCell } from '../../board/types';
import type { FallSpeedController } from '../fall/fall-speed';
import type { PieceDropInput } from '../fall/piece-drop-input';
import type { HorizontalInputState } from '../types';
import type { HorizontalInputRuntime } from './horizontal-input-runtime';
import type { HorizontalPieceMovement } from './horizontal-piece-movement';
import type { PieceTurnController } from './piece-turn-controller';

/** The falling piece as the rest of the game reaches it. */
export interface PieceMovementComposition
  extends Pick<PieceTurnController, 'spawnBlock' | 'finishTurnWithLavaHeatOrSpawn'>,
    Pick<
      BoardCollision,
      | 'currentY'
      | 'blockRowsAtY'
      | 'currentTouchedRows'
      | 'currentTouchedCols'
      | 'cellPassesCurrent'
      | 'cellBlocksCurrentAt'
      | 'cellSupportsCurrentAt'
      | 'visualCurrentRow'
      | 'canMoveCurrentToAtY'
    > {
  /**
   * The four constants are carried on the object so that code holding only the composition can use
   * the same values as the collision, input and push code.
   */
  BLOCK_COLLISION_EPS: number;
  BLOCK_COLLISION_HALF: number;
  BUFFERED_MOVE_DURATION_MS: number;
  PUSH_SETTLE_DELAY_MS: number;

  /**
   * Holds boardItemCollectedThisTurn, which must be read and set through this controller: it is an
   * accessor over a private variable, and a copied value would stay as it was when copied.
   */
  _pieceTurnController: PieceTurnController;
  _resolveTurnEndBoardEffects: PieceTurnController['resolveTurnEndBoardEffects'];

  /**
   * The live state, not a snapshot. Each spawn that gets past its first checks resets its last
   * direction to 0 and clears its buffer.
   */
  _horizontalMotionState: HorizontalInputState;
  /** From a repeat of a held key, a move that is blocked isn't remembered. */
  moveLeft(fromBuffer?: boolean): void;
  /**
   * Follows the same rule as moveLeft; leaving the argument out means a direct press.
   */
  moveRight(fromBuffer?: boolean): void;
  startFastDrop: PieceDropInput['startFast'];
  hardDrop: PieceDropInput['hard'];
  _tryBufferedMove: HorizontalPieceMovement['tryBuffered'];
  _tryBufferedMoveThroughFall: HorizontalPieceMovement['tryBufferedThroughFall'];
  _clearBufferedMove(): void;
  _setPortalSlideDirFromInput: HorizontalInputRuntime['setPortalSlideDirFromInput'];
  _versusHorizontalInputDirection: HorizontalInputRuntime['versusHorizontalInputDirection'];
  _versusHorizontalInputTargetCol: HorizontalInputRuntime['versusHorizontalInputTargetCol'];
  _resetVersusHorizontalControlInput(): void;

  currentFallCellsPerSecond: FallSpeedController['current'];
  normalFallCellsPerSecond: FallSpeedController['normal'];
  boardGravityCellsPerSecond: FallSpeedController['gravity'];

  calcGhostRow: BoardCollision['ghostRow'];
  _collectBoardItemAt: BoardCollectibleController['collect'];
  isSupportedByLava: BoardInteractionRuntime['isSupportedByLava'];
  _findGridCellRef: BoardInteractionRuntime['findCellRef'];
  _normalizedBlockRotation: BoardInteractionRuntime['normalizedRotation'];
  _iceInputLocked: BoardInteractionRuntime['isIceInputLocked'];
  _isPushEffectEnabled: BoardInteractionRuntime['isPushEffectEnabled'];

  /**
   * The same object the push controller works on, so a write here changes how it behaves.
   */
  _pushedBoardState: PushedBoardState;
  /**
   * The end of a turn joins this list with the hold blockers below before it applies gravity,
   * while the release of secret rewards gets this list alone.
   */
  _currentGravityBlockers: PushedBoardController['currentGravityBlockers'];
  _pushedGravityHoldBlockers: PushedBoardController['gravityHoldBlockers'];
  _refreshPushGravity: PushedBoardController['refreshGravity'];
  _updateCurrentPushBlockedTilt: PushedBoardController['updateBlockedTilt'];
  _clearCurrentPushBlockedTilt: PushedBoardController['clearBlockedTilt'];
  /** True when a pushed cell died on a skull and took the frame over. */
  _checkPushedSkullDeaths(movedCells: readonly BoardCell[]): boolean;

  /**
   * Takes its type from the function itself, so the two can't drift apart.
   */
  _isSkullLethalVictim: typeof isSkullLethalVictim;
  /** True when the co-op partner's piece holds this one up, or the two have matched. */
  _resolveCoopVerticalContact(fromY?: number): boolean;
  /**
   * Without previousY the piece's height at the time of the call is used.
   */
  _tryStartCurrentPortalApproach(previousY?: number): boolean;
}
