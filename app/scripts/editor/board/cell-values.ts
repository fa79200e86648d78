/*
 * Reads and rewrites what a stored editor cell holds inside: the reward of a container, the target
 * of a mystery block and the colour of a brick. Rewriting strips the old reward first and then
 * passes the record through `valueForSave`, so setting a reward also replaces one. The functions
 * return new values and leave the given cell as it is.
 */
import type { AuthoredCellRecord } from '../../campaign/campaign-data-types';
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import type { BlockType } from '../../game/board/types';
import { authoredCellDetails } from '../../rules/authored-cell';
import { cellHiddenRewardType, cellMysteryTargetType, editorCellType } from '../../rules/authored-cell-rules';
import {
  blockIndexToId,
  isBrickBlockType,
  isBrickHiddenRewardType,
  isValidMysteryTarget,
  MISTERY_TYPE,
} from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { valueForSave } from '../document/cell-codec';
import type { EditorCell } from '../document/types';

function emptiedContainer(value: EditorCell): AuthoredCellRecord {
  // A reward may sit under any of three names; all are dropped, so no old one survives beside a
  // new `hiddenReward`. A green brick with a goldbag keeps its colour and loses the goldbag.
  const { hiddenReward, hiddenRewardType, reward, ...rest } = authoredCellDetails(value) ?? {};
  return { ...rest, type: blockIndexToId(editorCellType(value)) };
}

export const withoutHiddenReward = (value: EditorCell): EditorCell => valueForSave(emptiedContainer(value));

export const withHiddenReward = (value: EditorCell, reward: BlockType): EditorCell =>
  valueForSave({ ...emptiedContainer(value), hiddenReward: blockIndexToId(reward) });

/** A container's reward or a mystery block's target, and the block that stays behind without it. */
export function contentOf(value: EditorCell): { type: BlockType; emptied: EditorCell } | null {
  const type = editorCellType(value);
  const reward = cellHiddenRewardType(value);
  const target = cellMysteryTargetType(value);
  if (isHiddenRewardContainerType(type) && isBrickHiddenRewardType(reward)) {
    return { type: reward, emptied: withoutHiddenReward(value) };
  }
  if (type === MISTERY_TYPE && target !== undefined && isValidMysteryTarget(target)) {
    // A mystery block goes back to its bare id, without a details record.
    return { type: target, emptied: blockIndexToId(MISTERY_TYPE) };
  }
  // Also the answer for a container without a valid reward and a mystery block without a valid
  // target.
  return null;
}

/** The colour of a stored brick; null for any other block. */
export const brickDetailsOf = (value: EditorCell | undefined): { brickColor: string } | null =>
  isBrickBlockType(editorCellType(value))
    ? { brickColor: normalizeBrickColor(authoredCellDetails(value)?.brickColor) }
    : null;
