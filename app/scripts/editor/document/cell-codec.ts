/*
 * Translates cells between the forms in which they are written and the shortest one that is saved,
 * and secrets between their stored parts and the painted grid. `valueForSave` works out the type
 * first, lets unknown types through, and then builds a new record from the fields that this type
 * may carry. The two secret functions are each other's reverse, except that an empty grid becomes
 * null.
 */
import type { AuthoredCellRecord } from '../../campaign/campaign-data-types';
import { boardFlipInterval } from '../../game/blocks/board-flip/timing';
import { isHiddenRewardContainerType } from '../../game/blocks/hidden-reward/containers';
import { authoredCellDetails } from '../../rules/authored-cell';
import {
  cellHiddenRewardType,
  cellMysteryTargetType,
  editorCellType,
  isStructuralObstacleType,
} from '../../rules/authored-cell-rules';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BOARD_FLIP_TYPE,
  blockIdToIndex,
  blockIndexToId,
  isBrickBlockType,
  isBrickHiddenRewardType,
  isValidMysteryTarget,
  MISTERY_TYPE,
  UNKNOWN_BLOCK_TYPE,
} from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { EDITOR_SECRET_REWARD_ROW } from './limits';
import { cellPosition } from './records';
import type { EditorBoard, EditorCell, EditorSecret } from './types';

/** A record that says nothing but its type is stored as the plain id. */
export const shortestCell = (cell: AuthoredCellRecord): EditorCell =>
  Object.keys(cell).length > 1 ? cell : cell.type;

/**
 * 3.9 gives 3, while 0 and negative sizes give 1. So does anything that is no finite number, such
 * as a missing size.
 */
function blackHoleSize(value: unknown): number {
  const size = Math.trunc(Number(value));
  return Number.isFinite(size) ? Math.max(1, size) : 1;
}

/** The minimal form of a cell. One that this version doesn't know stays as it is. */
export function valueForSave(value: EditorCell): EditorCell {
  const type = editorCellType(value);
  const id = blockIndexToId(type);
  // This has to come before any field is picked, or the details of an unknown cell would be lost
  // on saving.
  if (blockIdToIndex(id) === UNKNOWN_BLOCK_TYPE) return value;

  const details = authoredCellDetails(value) ?? {};
  if (type === BOARD_FLIP_TYPE) {
    return { type: id, boardFlipIntervalMs: boardFlipInterval(details.boardFlipIntervalMs) ?? 'random' };
  }
  if (type === BLACK_HOLE_BLOCK_TYPE)
    return { type: id, blackHoleSize: blackHoleSize(details.blackHoleSize) };

  // Starting from the bare type drops stray fields and gives the keys one fixed order, whatever
  // the order in the source.
  const saved: AuthoredCellRecord = { type: id };
  const reward = cellHiddenRewardType(value);
  const target = cellMysteryTargetType(value);
  const color = normalizeBrickColor(details.brickColor);
  if (isHiddenRewardContainerType(type) && isBrickHiddenRewardType(reward)) {
    saved.hiddenReward = blockIndexToId(reward);
  }
  if (type === MISTERY_TYPE && isValidMysteryTarget(target)) saved.mysteryTarget = blockIndexToId(target);
  if (isBrickBlockType(type) && color !== 'default') saved.brickColor = color;
  // Only a real true counts here, so the text "true" is dropped.
  if (isStructuralObstacleType(type) && details.gravity === true) saved.gravity = true;
  return shortestCell(saved);
}

/** Pattern and rewards on the one grid on which they are painted. The values are not copied. */
export function secretGridCells(secret: Partial<EditorSecret> | null | undefined): EditorBoard {
  const grid = { ...secret?.pattern };
  // A reward in column 3 is painted at 3 of the reward row. Rewards come last and win over a
  // pattern cell at the same position.
  for (const [col, value] of Object.entries(secret?.rewards ?? {})) {
    grid[`${EDITOR_SECRET_REWARD_ROW},${col}`] = value;
  }
  return grid;
}

/** Null for an empty grid. */
export function secretFromGridCells(cells: EditorBoard): EditorSecret | null {
  const entries = Object.entries(cells);
  if (entries.length === 0) return null;
  const isReward = ([key]: [string, EditorCell]) => cellPosition(key).row === EDITOR_SECRET_REWARD_ROW;
  // Both parts are present even when one is empty, so that storing the result also clears the part
  // that was erased. The values are shared with the grid.
  return {
    pattern: Object.fromEntries(entries.filter((entry) => !isReward(entry))),
    rewards: Object.fromEntries(
      entries.filter(isReward).map(([key, value]) => [cellPosition(key).col, value]),
    ),
  };
}

/** All readers and writers of cells together, for those who take them as one port. */
export const createEditorBoardCellCodec = () =>
  Object.freeze({
    cellType: editorCellType,
    hiddenRewardType: cellHiddenRewardType,
    mysteryTargetType: cellMysteryTargetType,
    secretGridCells,
    secretFromGridCells,
    valueForSave,
  });
