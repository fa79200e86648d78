/*
 * Decides whether a block may take a cell and puts it there. canUse gathers the rules, and replace
 * asks it again before acting, so callers needn't have checked. An empty cell goes through the
 * normal placement, another type is overwritten, and the same type is at most recoloured. In each
 * of these cases the block becomes the one dragged last.
 */
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import type { BlockType } from '../../game/board/types';
import { cellHiddenRewardType, editorCellType } from '../../rules/authored-cell-rules';
import {
  BOARD_FLIP_TYPE,
  blockIndexToId,
  isBrickBlockType,
  isBrickHiddenRewardType,
  POTION_TYPE,
} from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { brickDetailsOf, withHiddenReward } from '../board/cell-values';
import type { EditorBoardOperations } from '../board/operations';
import type { EditorCell } from '../document/types';
import type { EditorBoardPlacementController } from '../drag/placement-controller';
import type { BlockDetails } from '../drag/types';
import { cellKey, cellPlace } from '../grid/cells';
import { type CellEditPorts, recoloured, valueInCell, writeCells } from './cell-edits';

export interface EditorRecentCellReplacementDeps
  extends CellEditPorts,
    Pick<EditorBoardOperations, 'placeBlock' | 'syncPotionTile'>,
    Pick<
      EditorBoardPlacementController,
      'canPlaceAtCell' | 'canDropOnCell' | 'touchesSameType' | 'conflictsSkullSupport' | 'hasPotion'
    > {
  isAvailable(type: BlockType): boolean;
  secretAllowsTypeAtCell(cell: HTMLElement, type: BlockType): boolean;
  clearHoverPreview(cell: HTMLElement): void;
  playLandSound(): void;
  updateToolbar(): void;
}

/** The one way to put a block where another stands. */
export interface EditorRecentCellReplacement {
  canUse(cell: HTMLElement, blockIdx: BlockType): boolean;
  replace(cell: HTMLElement, blockIdx: BlockType, details?: BlockDetails | null): boolean;
}

/** Of the old block only its hidden reward lives on, and only in another container. */
function successorOf(old: EditorCell, type: BlockType, details: BlockDetails | null): EditorCell {
  const block = { type: blockIndexToId(type), ...details };
  const reward = cellHiddenRewardType(old);
  // A reward in a brick moves along if the new type can hold one; if it can't, the reward is
  // dropped with the old block.
  return isHiddenRewardContainerType(type) && isBrickHiddenRewardType(reward)
    ? withHiddenReward(block, reward)
    : block;
}

export function createEditorRecentCellReplacement(
  deps: EditorRecentCellReplacementDeps,
): EditorRecentCellReplacement {
  const levelHasClock = () =>
    Object.values(deps.boardCells()).some((value) => editorCellType(value) === BOARD_FLIP_TYPE);

  function canUse(cell: HTMLElement, type: BlockType): boolean {
    if (!deps.secretAllowsTypeAtCell(cell, type)) return false;
    if (deps.isReadOnly() || deps.currentLevelKey() === null || !deps.canPlaceAtCell(cell)) return false;
    if (!deps.isAvailable(type)) return false;
    const value = valueInCell(deps, cell);
    // Comes before the rules below, which would count the block that stands here against itself:
    // the level's clock would forbid choosing the clock on its own cell. It also lets a brick
    // through to be recoloured.
    if (value !== undefined && editorCellType(value) === type) return true;
    // One clock per level, whether the cell is empty or taken.
    if (type === BOARD_FLIP_TYPE && levelHasClock()) return false;
    // An empty cell is left to the ordinary drop rule. A taken cell gets the separate checks that
    // follow instead: the potion, neighbours of the same type and the support of skulls.
    if (value === undefined) return deps.canDropOnCell(cell, type, null);
    if (type === POTION_TYPE && deps.hasPotion()) return false;
    return !deps.touchesSameType(cell, type, null) && !deps.conflictsSkullSupport(cell, type, null);
  }

  // Each call is an undo step of its own.
  function overwrite(cell: HTMLElement, value: EditorCell): void {
    writeCells(deps, { [cellKey(cell)]: value });
    deps.playLandSound();
  }

  return {
    canUse,
    // False only when canUse refuses. Choosing exactly what stands there already is accepted, with
    // nothing written.
    replace(cell, type, given = null) {
      if (!canUse(cell, type)) return false;
      // Of the given details only a brick's colour is used, and other types get none. The colour
      // is normalised even when none is given, so the comparison below has a definite value.
      const details = isBrickBlockType(type) ? { brickColor: normalizeBrickColor(given?.brickColor) } : null;
      const old = valueInCell(deps, cell);
      if (old === undefined) {
        const { r, c } = cellPlace(cell);
        deps.clearHoverPreview(cell);
        // Doesn't pass through writeCells, unlike the two cases below.
        deps.placeBlock(cell, r, c, type, { details });
      } else if (editorCellType(old) !== type) {
        overwrite(cell, successorOf(old, type, details));
        // Either the old or the new block may be the potion, so its tile is brought into line once
        // the board has changed.
        deps.syncPotionTile();
        deps.updateToolbar();
      } else if (details && details.brickColor !== brickDetailsOf(old)?.brickColor) {
        // Keeps the brick's other details, whereas a change of type starts from a new block.
        overwrite(cell, recoloured(old, details.brickColor));
      }
      deps.setLastDragged(type, { details });
      return true;
    },
  };
}
