import type { AuthoredCellRecord } from '../../campaign/campaign-data-types';
import type { BlockType } from '../../game/board/types';
import { authoredCellDetails } from '../../rules/authored-cell';
import { editorCellType } from '../../rules/authored-cell-rules';
import { blockIndexToId, isBrickBlockType } from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { valueForSave } from '../document/cell-codec';
import type { EditorCell } from '../document/types';

function emptiedContainer(value: EditorCell): AuthoredCellRecord {
  const { hiddenReward, hiddenRewardType, reward, ...rest } = authoredCellDetails(value) ?? {};
  return { ...rest, type: blockIndexToId(editorCellType(value)) };
}

export const withoutHiddenReward = (value: EditorCell): EditorCell => valueForSave(emptiedContainer(value));

export const withHiddenReward = (value: EditorCell, reward: BlockType): EditorCell =>
  valueForSave({ ...emptiedContainer(value), hiddenReward: blockIndexToId(reward) });

/** The colour of a stored brick; null for any other block. */
export const brickDetailsOf = (value: EditorCell | undefined): { brickColor: string } | null =>
  isBrickBlockType(editorCellType(value))
    ? { brickColor: normalizeBrickColor(authoredCellDetails(value)?.brickColor) }
    : null;
