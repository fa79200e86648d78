/*
 * Reads a level's board and its secret from imported JSON and checks them against the editor's
 * rules. Every single cell goes through _editorJsonImportCellValue; the rules about place, number
 * and neighbours are added here. Each rule is a demand whose message carries the label and, where
 * one cell is to blame, its position. The board is returned only after the checks of the whole
 * layout, while the secret is first laid out as a grid and then converted.
 */
import {
  blocksMustNotTouch,
  cellHiddenRewardType,
  cellMysteryTargetType,
  editorCellType,
  isSecretPatternType,
} from '../../rules/authored-cell-rules';
import { BOARD_FLIP_TYPE, POTION_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { isRecord } from '../../rules/is-record';
import { editorBlackHoleLayoutIsClear } from '../board/black-hole-layout';
import { secretFromGridCells } from '../document/cell-codec';
import { EDITOR_MIN_PLACE_ROW, EDITOR_SECRET_MIN_ROW, EDITOR_SECRET_REWARD_ROW } from '../document/limits';
import { cellPosition } from '../document/records';
import type { EditorBoard, EditorSecret } from '../document/types';
import { _editorJsonImportCellValue } from './cell-value';
import { demand, isAbsent } from './fields';

/**
 * Digits only, so a minus sign, a space or a decimal point fails. Leading zeros pass.
 */
const POSITION = /^\d+,\d+$/;
const COLUMN = /^\d+$/;

/** Nothing may link by itself: neither at the start, nor when a mystery block shows what it is. */
function checkNeighbours(cells: EditorBoard, label: string): void {
  // By their numbers, so that "04,1" stands beside "4,2".
  const placed = Object.entries(cells).map(([position, value]) => ({
    position,
    ...cellPosition(position),
    type: editorCellType(value),
    target: cellMysteryTargetType(value),
  }));
  // Keyed by the parsed numbers, so that a neighbour is found however its position was written.
  const byPlace = new Map(placed.map((cell) => [`${cell.row},${cell.col}`, cell]));
  const at = (row: number, col: number) => byPlace.get(`${row},${col}`);

  // Looking only down and to the right is enough: the relation is mutual, so each touching pair is
  // met once, from its upper or left cell.
  for (const { position, row, col, type } of placed) {
    demand(
      !blocksMustNotTouch(type) || ![at(row + 1, col), at(row, col + 1)].some((next) => next?.type === type),
      `${label}: "${position}" starts touching an equal matchable block`,
    );
  }
  // A mystery has to look all four ways, because a plain block above or to the left never looks
  // for hidden targets. The neighbour's own target counts as well, so two mysteries that hide the
  // same block may not touch.
  for (const { position, row, col, target } of placed) {
    if (target === undefined || !blocksMustNotTouch(target)) continue;
    const around = [at(row - 1, col), at(row + 1, col), at(row, col - 1), at(row, col + 1)];
    demand(
      !around.some((next) => next?.type === target || next?.target === target),
      `${label}: Mystery at "${position}" would reveal beside an equal matchable block`,
    );
  }
}

export function _editorJsonImportCells(source: unknown, cols: number, label: string): EditorBoard {
  if (isAbsent(source)) return {};
  demand(isRecord(source), `${label}: cells must be an object`);

  const cells: EditorBoard = {};
  let potions = 0;
  let flips = 0;
  for (const [position, given] of Object.entries(source)) {
    // The form is tested before the position is parsed, so the range check below deals with whole
    // numbers and needs no lower limit for the column.
    demand(POSITION.test(position), `${label}: invalid cell "${position}"`);
    const { row, col } = cellPosition(position);
    demand(
      row >= EDITOR_MIN_PLACE_ROW && row < BOARD_ROWS && col < cols,
      `${label}: cell "${position}" is outside the editable board`,
    );
    const value = _editorJsonImportCellValue(given, label, position);
    const type = editorCellType(value);
    // A potion hidden as a reward counts like one on the board: one of each makes 2 and fails.
    if (type === POTION_TYPE || cellHiddenRewardType(value) === POTION_TYPE) potions += 1;
    if (type === BOARD_FLIP_TYPE) flips += 1;
    demand(potions <= 1, `${label}: only one potion is allowed`);
    demand(flips <= 1, `${label}: only one board flip is allowed`);
    cells[position] = value;
  }

  // Needs the complete board, since an overlap may involve a cell that comes later in the source.
  demand(
    editorBlackHoleLayoutIsClear(cells, BOARD_ROWS, cols),
    `${label}: a black hole overlaps another block`,
  );
  checkNeighbours(cells, label);
  return cells;
}

/** Null where there is none, or where it is empty. */
export function _editorJsonImportSecret(source: unknown, cols: number, label: string): EditorSecret | null {
  if (isAbsent(source)) return null;
  // Anything but an object gets two nulls, so that it fails the next check with the same message
  // as a broken pattern.
  const { pattern, rewards } = isRecord(source) ? source : { pattern: null, rewards: null };
  demand(isRecord(pattern) && isRecord(rewards), `${label}: invalid secret pattern or rewards`);
  const misplaced = (position: string) => `${label}: invalid secret position "${position}"`;

  // Rewards are keyed by their column alone. Here "3" becomes a full position on the reward row,
  // so that rewards and pattern can share the loop below.
  const rewardLane = Object.entries(rewards).map(([column, value]) => {
    demand(
      COLUMN.test(column) && Number(column) < cols,
      `${label}: invalid secret reward column "${column}"`,
    );
    return [`${EDITOR_SECRET_REWARD_ROW},${column}`, value] as const;
  });
  // Only the pattern is held to this first row, so it is checked before the rewards join it. The
  // negated form lets a row that is not a number through, and the position test below then reports
  // it.
  for (const position of Object.keys(pattern)) {
    demand(!(cellPosition(position).row < EDITOR_SECRET_MIN_ROW), misplaced(position));
  }

  const grid: EditorBoard = {};
  for (const [position, given] of [...Object.entries(pattern), ...rewardLane]) {
    const { row, col } = cellPosition(position);
    demand(POSITION.test(position) && row < BOARD_ROWS && col < cols, misplaced(position));
    const value = _editorJsonImportCellValue(given, label, position);
    // The reward row takes any value that was read. Elsewhere the value must have come back as a
    // plain id of a pattern type, so a cell that kept details is refused.
    demand(
      row === EDITOR_SECRET_REWARD_ROW ||
        (typeof value === 'string' && isSecretPatternType(editorCellType(value))),
      `${label}: secret pattern only accepts droppable blocks`,
    );
    grid[position] = value;
  }
  return secretFromGridCells(grid);
}
