/*
 * Builds the record of a falling piece and places its scene object to match, so both start at the
 * height of row 0 in the same column. A piece that carries a hidden reward also gets the board
 * fields of its container.
 */
import {
  ANVIL_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  blockIndexToId,
  isBrickBlockType,
} from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import type { CellKind, SceneObject } from '../../board/types';
import { SPAWN_SCALE } from '../fall/falling-piece-updater';
import type { FallingPiece, NextPieceChoice } from '../types';

/** What a container piece is on the board. */
function containerFields(type: number): Pick<FallingPiece, 'kind' | 'resistance'> {
  if (!isBrickBlockType(type)) return { kind: blockIndexToId(type) as CellKind };
  return { kind: 'brick', resistance: type === BRICK_DAMAGED_BLOCK_TYPE ? 1 : 2 };
}

/** A new piece at the top of its column, still as small as it enters. */
export function createFallingPiece(
  choice: NextPieceChoice,
  obj: SceneObject,
  col: number,
  cols: number,
): FallingPiece {
  const piece: FallingPiece = {
    ...choice,
    row: 0,
    col,
    obj,
    vy: slotY(0),
    lockTimer: 0,
    fastDrop: false,
    forceDrop: false,
    spawnAge: 0,
    iceControlLocked: false,
  };
  if (piece.type === ANVIL_TYPE) piece.anvilStrength = 1;
  // Runs after the spread of the choice, so the container's kind replaces one that came with it. A
  // container that isn't a brick leaves resistance untouched.
  if (piece.hiddenRewardType !== undefined) Object.assign(piece, containerFields(piece.type));
  obj.position.set(slotX(col, cols), piece.vy, 0);
  obj.scale.setScalar(SPAWN_SCALE);
  return piece;
}
