/*
 * Reads one imported cell, given either as a block id or as an object with a type and details, and
 * returns the form that the editor stores. The id is checked first, because its type decides which
 * details may apply. After that the branches run in order and the first match returns, so their
 * order is part of the result.
 */
import { BOARD_FLIP_INTERVALS } from '../../game/blocks/board-flip/timing';
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BOARD_FLIP_TYPE,
  blockIdToIndex,
  isBrickBlockType,
  isBrickHiddenRewardType,
  isValidMysteryTarget,
  MISTERY_TYPE,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { isRecord } from '../../rules/is-record';
import { shortestCell } from '../document/cell-codec';
import type { EditorCell } from '../document/types';
import { _editorJsonImportNumber, demand, textOf } from './fields';

const isFlipInterval = (value: unknown): value is number | 'random' =>
  value === 'random' || (typeof value === 'number' && BOARD_FLIP_INTERVALS.includes(value));

/** The first detail that applies decides what is stored; only a brick's colour is kept beside its reward. */
export function _editorJsonImportCellValue(value: unknown, label: string, position: string): EditorCell {
  const where = `${label} ${position}`;
  // "x" and { type: "x" } lead to the same id; a bare one is finished after the check that the
  // block exists.
  const id = textOf(isRecord(value) ? value.type : value);
  const type = blockIdToIndex(id);
  demand(type !== UNKNOWN_BLOCK_TYPE, `${where}: unknown block "${id}"`);
  if (!isRecord(value)) return id;

  const brickColor = normalizeBrickColor(value.brickColor);
  // Spreads to nothing for other blocks and for the default colour, so neither is stored.
  const color = isBrickBlockType(type) && brickColor !== 'default' ? { brickColor } : {};

  // Stands before the branches for single types, so a reward on a block that can't hold one is an
  // error and not ignored.
  if (value.hiddenReward !== undefined) {
    const hiddenReward = textOf(value.hiddenReward);
    demand(
      isHiddenRewardContainerType(type) && isBrickHiddenRewardType(blockIdToIndex(hiddenReward)),
      `${where}: invalid hidden reward`,
    );
    return { type: id, hiddenReward, ...color };
  }
  if (type === BOARD_FLIP_TYPE) {
    // A missing or null interval means 'random'; any other value must be on the list.
    const boardFlipIntervalMs = value.boardFlipIntervalMs ?? 'random';
    demand(isFlipInterval(boardFlipIntervalMs), `${where}: invalid Cataclysm Clock interval`);
    return { type: id, boardFlipIntervalMs };
  }
  if (type === BLACK_HOLE_BLOCK_TYPE) {
    // A hole without a size gets 1, and it may be no larger than the board has rows.
    const blackHoleSize = _editorJsonImportNumber(value.blackHoleSize ?? 1, `${where} blackHoleSize`, {
      min: 1,
      max: BOARD_ROWS,
    });
    return { type: id, blackHoleSize };
  }
  if (value.mysteryTarget !== undefined) {
    const mysteryTarget = textOf(value.mysteryTarget);
    demand(
      type === MISTERY_TYPE && isValidMysteryTarget(blockIdToIndex(mysteryTarget)),
      `${where}: invalid mystery target`,
    );
    return { type: id, mysteryTarget };
  }
  // Details that no branch asked for are dropped here: a blackHoleSize on a brick leaves just its
  // type and colour.
  return shortestCell({ type: id, ...color });
}
