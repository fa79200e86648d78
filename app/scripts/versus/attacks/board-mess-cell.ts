/*
 * Builds the cell for a scrambled block from its new type and object, adding what mystery blocks,
 * portals and anvils need and copying two marks from the old cell.
 */
import type { BlockType, BoardCell, SceneObject } from '../../game/board/types';

export interface MessCellDeps {
  mysteryType: BlockType;
  portalType: BlockType;
  anvilType: BlockType;
  mysteryCellData(type: BlockType, obj: SceneObject): BoardCell;
  nextPortalSeq(): number;
}

/** Makes the block that takes another's place. Only how the old one came and whether it falls stays. */
export function createVersusMessCellFactory(deps: MessCellDeps) {
  return function createMessCell(type: BlockType, obj: SceneObject, replaced: BoardCell): BoardCell {
    const cell: BoardCell =
      type === deps.mysteryType ? deps.mysteryCellData(type, obj) : { type, kind: 'block', obj };
    if (replaced._dropped) cell._dropped = replaced._dropped;
    // Checks for a boolean because false must carry over too; a cell without the key stays without
    // it.
    if (typeof replaced.gravity === 'boolean') cell.gravity = replaced.gravity;
    if (type === deps.portalType) cell.portalSeq = deps.nextPortalSeq();
    if (type === deps.anvilType) {
      cell.kind = 'anvil';
      cell.anvilStrength = 1;
    }
    return cell;
  };
}
