import { MathUtils } from 'three';
import { ANVIL_TYPE, isFixedEditorBlockType } from '../../../rules/block-table';
import { slotX, slotY } from '../../../rules/slot-center';
import { cellKey } from '../../blocks/anvil/cell';
import { restoreBoardFlipTiming } from '../../blocks/board-flip/timing';
import type { ObstacleCells } from '../../blocks/obstacle-cells';
import type { BoardCell, SceneObject } from '../../board/types';
import type { CoopPeerPieceDeps } from '../pieces/peer-piece';
import { type CoopPacket, isTableType, type PacketBlock } from '../wire/packets';

export type CoopPeerCellsDeps = Pick<
  CoopPeerPieceDeps,
  'cols' | 'createBlockGroup' | 'addToScene' | 'setVisualRotation'
> &
  Pick<ObstacleCells, 'createFixedObstacleCell'> & {
    /** Shows what is inside to a player whose card sees it. */
    syncBrickRewardOverlay(cell: BoardCell): void;
  };

/** Makes the cell that the partner tells of, and shows it in its slot. The grid is left to the caller. */
export type CoopPeerCells = (block: PacketBlock, payload: CoopPacket) => BoardCell;

const TURNS: readonly unknown[] = [90, 180, 270];

function cellExtras({ mysteryTargetType, hiddenRewardType, brickColor }: CoopPacket): Partial<BoardCell> {
  const extras: Partial<BoardCell> = {};
  if (isTableType(mysteryTargetType)) extras.mysteryTargetType = mysteryTargetType;
  if (isTableType(hiddenRewardType)) extras.hiddenRewardType = hiddenRewardType;
  // Even "nothing" has been decided by the partner: this board must not roll a reward of its own.
  if (hiddenRewardType !== undefined) extras.suppressAutomaticHiddenReward = true;
  if (typeof brickColor === 'string') extras.brickColor = brickColor;
  return extras;
}

export function createCoopPeerCells(deps: CoopPeerCellsDeps): CoopPeerCells {
  function showBlock({ type, row, col, brickColor }: PacketBlock, payload: CoopPacket): SceneObject {
    const obj = deps.createBlockGroup(type, { brickColor });
    restoreBoardFlipTiming(obj, payload);
    obj.position.set(slotX(col, deps.cols()), slotY(row), 0);
    obj.scale.setScalar(1);
    deps.addToScene(obj);
    return obj;
  }

  function createCell(
    { type, row, col }: PacketBlock,
    obj: SceneObject,
    extras: Partial<BoardCell>,
  ): BoardCell {
    if (isFixedEditorBlockType(type))
      return deps.createFixedObstacleCell(type, obj, { gravity: true, ...extras });
    if (type !== ANVIL_TYPE) return { type, obj, ...extras };
    // The partner's anvil has dealt with its support: this copy must not break through it again.
    const _anvilSettledOn = cellKey(row + 1, col);
    return { type, kind: 'anvil', obj, gravity: true, anvilStrength: 1, _anvilSettledOn };
  }

  return (block, payload) => {
    const cell = createCell(block, showBlock(block, payload), cellExtras(payload));
    deps.syncBrickRewardOverlay(cell);
    if (TURNS.includes(payload.rotation)) {
      cell._rotation = Number(payload.rotation);
      cell._gearOrientationMarked = true;
      deps.setVisualRotation(cell.obj, MathUtils.degToRad(cell._rotation));
    }
    return cell;
  };
}
