import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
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
import { withoutHiddenReward } from '../board/cell-values';
import { valueForSave } from '../document/cell-codec';
import type { EditorCell } from '../document/types';
import { cellPlace } from '../grid/cells';
import type { PointerDragPayload } from './types';

/** A container or mystery block gives up what it holds; it moves itself only when it is empty. */
export function cellPayload(cell: HTMLElement, value: EditorCell): PointerDragPayload | null {
  const type = editorCellType(value);
  const reward = cellHiddenRewardType(value);
  const target = cellMysteryTargetType(value);
  const hiddenReward = isHiddenRewardContainerType(type) && isBrickHiddenRewardType(reward);
  const mysteryTarget = type === MISTERY_TYPE && isValidMysteryTarget(target);
  const held = hiddenReward ? reward : target;
  const hiddenRewardSource = hiddenReward || mysteryTarget;
  const blockIdx = hiddenRewardSource ? held : type;
  if (blockIdx === undefined || !Number.isInteger(blockIdx)) return null;
  const movesBrick = !hiddenRewardSource && isBrickBlockType(type);
  return {
    blockIdx,
    details: movesBrick ? { brickColor: normalizeBrickColor(authoredCellDetails(value)?.brickColor) } : null,
    sourceCell: cellPlace(cell),
    sourceElement: cell,
    sourceValue: valueForSave(value),
    hiddenRewardSource,
    hiddenReward,
    mysteryTarget,
  };
}

/** The container without its reward, or the mystery block without its target. */
export const emptiedCell = (value: EditorCell): EditorCell =>
  editorCellType(value) === MISTERY_TYPE ? blockIndexToId(MISTERY_TYPE) : withoutHiddenReward(value);
