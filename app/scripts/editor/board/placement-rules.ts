import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import type { BlockType } from '../../game/board/types';
import { blocksMustNotTouch, editorCellType } from '../../rules/authored-cell-rules';
import {
  BOARD_FLIP_TYPE,
  isBrickHiddenRewardType,
  isRandomEditorBlockType,
  isValidMysteryTarget,
  MISTERY_TYPE,
  POTION_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS, MAX_BOARD_COLS } from '../../rules/board-tuning';
import { EDITOR_MIN_PLACE_ROW, EDITOR_SECRET_MIN_ROW, EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import type { EditorBoard } from '../document/types';
import { positionKey } from '../grid/cells';
import {
  conflictsWithSkullSupport,
  hasOtherPotion,
  type Placement,
  type PotionSearch,
  touchesMatchingNeighbour,
  usesGravityRules,
} from './constraints';

interface InLayout {
  secretMode: boolean;
}

/** A block that is to go into the one that stands at this position. */
interface Embedding extends Omit<Placement, 'sourceCell'>, InLayout {
  /** Whether the row takes blocks. */
  placeable: boolean;
}

/** Where a block may stand. A secret is no starting board: of the limits, only the board flip's holds there. */
export interface EditorBoardPlacementRules {
  canPlaceAtRow(row: number, secretMode: boolean): boolean;
  blocksMustNotTouch(type: BlockType): boolean;
  usesGravityRules(type: BlockType): boolean;
  touchesSameType(placement: Placement & InLayout & { columns: number }): boolean;
  conflictsSkullSupport(placement: Placement & InLayout): boolean;
  hasPotion(search: PotionSearch & InLayout): boolean;
  potionWouldConflict(search: PotionSearch & InLayout & { row: number }): boolean;
  hasBoardFlip(search: { cells: EditorBoard; exceptPosition?: string }): boolean;
  /** A reward that is inside already gets replaced. */
  canSetHiddenReward(embedding: Embedding & { sourcePosition?: string }): boolean;
  canSetMysteryTarget(embedding: Embedding): boolean;
}

export function canPlaceAtRow(row: number, secretMode: boolean): boolean {
  if (!Number.isInteger(row) || row >= BOARD_ROWS) return false;
  return secretMode
    ? row === EDITOR_SECRET_REWARD_ROW || row >= EDITOR_SECRET_MIN_ROW
    : row >= EDITOR_MIN_PLACE_ROW;
}

const hasPotion = (search: PotionSearch & InLayout): boolean => !search.secretMode && hasOtherPotion(search);

const touchesSameType: EditorBoardPlacementRules['touchesSameType'] = (placement) =>
  !placement.secretMode && blocksMustNotTouch(placement.blockType) && touchesMatchingNeighbour(placement);

export const createEditorBoardPlacementRules = (): EditorBoardPlacementRules =>
  Object.freeze<EditorBoardPlacementRules>({
    canPlaceAtRow,
    blocksMustNotTouch,
    usesGravityRules,
    touchesSameType,
    conflictsSkullSupport: (placement) => !placement.secretMode && conflictsWithSkullSupport(placement),
    hasPotion,
    potionWouldConflict: hasPotion,

    hasBoardFlip: ({ cells, exceptPosition }) =>
      Object.entries(cells).some(
        ([position, value]) => position !== exceptPosition && editorCellType(value) === BOARD_FLIP_TYPE,
      ),

    canSetHiddenReward({ cells, row, col, blockType, placeable, secretMode, sourcePosition = '' }) {
      if (secretMode || !placeable || !isBrickHiddenRewardType(blockType)) return false;
      const position = positionKey(row, col);
      const exceptPositions = [position, sourcePosition];
      if (blockType === POTION_TYPE && hasOtherPotion({ cells, exceptPositions })) return false;
      return isHiddenRewardContainerType(editorCellType(cells[position]));
    },

    canSetMysteryTarget({ cells, row, col, blockType, placeable, secretMode }) {
      if (secretMode || !placeable) return false;
      if (!isValidMysteryTarget(blockType) || isRandomEditorBlockType(blockType)) return false;
      if (editorCellType(cells[positionKey(row, col)]) !== MISTERY_TYPE) return false;
      return !touchesSameType({ cells, row, col, blockType, secretMode, columns: MAX_BOARD_COLS });
    },
  });
