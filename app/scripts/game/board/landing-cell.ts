import { isFixedEditorBlockType, MISTERY_TYPE } from '../../rules/block-table';
import type { FallingPiece } from '../piece/types';
import type { LandingServices } from './landing-services';
import type { BoardCell } from './types';

/** A piece that carries a hidden reward, even none, never gets another one. */
function rewardDetails(piece: FallingPiece): Partial<BoardCell> {
  return piece.hiddenRewardType !== undefined
    ? { hiddenRewardType: piece.hiddenRewardType, suppressAutomaticHiddenReward: true }
    : {};
}

const colorDetails = ({ brickColor }: FallingPiece): Partial<BoardCell> =>
  typeof brickColor === 'string' ? { brickColor } : {};

/** A cell that went through a portal comes out as it was, but for what its old place meant. */
export function portalTraveller(piece: FallingPiece, source: BoardCell): BoardCell {
  const {
    type: _type,
    fixed: _fixed,
    gravity: _gravity,
    _landedByBoardGravity,
    _landedOnSkullByGravity,
    _pickupSupportLost,
    _boardGravityLandingChecked,
    _boardIceDir,
    _boardIceFrostActive,
    _pushedLandSoundPending,
    ...kept
  } = source;
  const cell: BoardCell = { ...kept, obj: piece.obj };
  return isFixedEditorBlockType(piece.type)
    ? Object.assign(cell, { fixed: false, gravity: true })
    : Object.assign(cell, { type: piece.type });
}

/** The board cell that a landing piece becomes. */
export function landedCell(
  piece: FallingPiece,
  { createFixedObstacleCell }: Pick<LandingServices, 'createFixedObstacleCell'>,
): BoardCell {
  const { type, obj, portalSourceCell } = piece;
  if (portalSourceCell) return portalTraveller(piece, portalSourceCell);
  const cell: BoardCell = isFixedEditorBlockType(type)
    ? createFixedObstacleCell(type, obj, { gravity: true, ...rewardDetails(piece), ...colorDetails(piece) })
    : type === MISTERY_TYPE
      ? { type, obj, mysteryTargetType: piece.mysteryTargetType }
      : { type, obj, ...rewardDetails(piece) };
  cell._dropped = true;
  return cell;
}

/** A piece that was turned stays so on the board, if it is a block that has an orientation. */
export function keepOrientation(
  piece: FallingPiece,
  cell: BoardCell,
  rotation: number,
  isOrientable: (cell: BoardCell) => boolean,
): void {
  if (!piece._gearOrientationMarked && rotation === 0) return;
  if (!isOrientable(cell)) return;
  cell._rotation = rotation;
  cell._gearOrientationMarked = true;
}

/** What the co-op partner is told of a landing. */
export function coopLandingPacket(piece: FallingPiece, pieceId: string, ownerIndex: number) {
  const { boardFlipIntervalMs, boardFlipRemainingMs } = piece.obj.userData;
  return {
    eventId: `coop-land:${pieceId}`,
    pieceId,
    row: piece.row,
    col: piece.col,
    type: piece.type,
    ownerIndex,
    rotation: piece._rotation || undefined,
    mysteryTargetType: piece.mysteryTargetType,
    ...rewardDetails(piece),
    ...colorDetails(piece),
    boardFlipIntervalMs,
    boardFlipRemainingMs,
  };
}
