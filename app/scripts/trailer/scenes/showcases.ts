/** What each scene lays on its level, so that the world's mechanic shows within seconds. */
import {
  BLACK_HOLE_INTERVAL_MS,
  blackHoleGrowthTarget,
  blackHolePerimeter,
} from '../../game/blocks/black-hole/bounds';
import type { BlackHoleField } from '../../game/blocks/black-hole/field';
import type { BlockType, BoardCell } from '../../game/board/types';
import {
  CURSED_STATUE_BLOCK_TYPE,
  configuredStandardTypes,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../rules/block-table';
import type { StageBoard } from './stage-board';

/** The first piece of a scene, and where it must go. */
export interface Opening {
  targetType: BlockType;
  col: number;
  spawnCol?: number;
  /** Seconds. */
  initialDropDelay?: number;
}

/** Two pieces: the opening one turns the block on the gear by landing, the target one links with it. */
export interface GearShowcase extends Opening {
  gear: BoardCell;
  block: BoardCell;
  openingType: BlockType;
  openingCol: number;
}

const TYPES = configuredStandardTypes();
const standard = (index: number): BlockType => TYPES[index % TYPES.length] ?? 0;
const BLACK_HOLE_LEAD_MS = 2400;

/** A band of three to six rows in which nothing links. */
export function layMidgame(board: StageBoard, sceneIndex: number): void {
  for (let col = 0; col < board.cols; col++) {
    const top = board.rows - 3 - ((3 * col + sceneIndex) % 4);
    for (let row = board.rows - 1; row >= top; row--) {
      if (board.at(row, col)) continue;
      const around = [
        board.at(row + 1, col),
        board.at(row - 1, col),
        board.at(row, col - 1),
        board.at(row, col + 1),
      ];
      const candidates = TYPES.filter((type) => !around.some((cell) => cell?.type === type));
      const type = candidates[(row + col + sceneIndex) % candidates.length];
      if (type !== undefined) board.place(row, col, type);
    }
  }
}

/** A shaft in which a piece of this type lands between two of its kind and on a third. */
export function layLinkOfFour(board: StageBoard, targetType: BlockType): Opening | null {
  const { rows, cols } = board;
  const [left, right] = TYPES.filter((type) => type !== targetType);
  if (targetType < 0 || cols < 5 || rows < 3 || left === undefined || right === undefined) return null;
  const col = Math.max(2, Math.min(cols - 3, Math.floor(cols / 2)));
  const floor = rows - 1;
  const row = floor - 1;

  const removeAlike = (atRow: number, atCol: number) => {
    if (board.at(atRow, atCol)?.type === targetType) board.remove(atRow, atCol);
  };
  board.clearAbove(floor, col);
  for (const side of [-2, -1, 1, 2]) removeAlike(row, col + side);
  for (const side of [-1, 1]) removeAlike(row - 1, col + side);

  board.place(floor, col - 1, left);
  board.place(floor, col, targetType);
  board.place(floor, col + 1, right);
  board.place(row, col - 1, targetType);
  board.place(row, col + 1, targetType);
  return { targetType, col };
}

export function layGear(board: StageBoard): GearShowcase | null {
  const found = board.find(STEAMPUNK_GEAR_BLOCK_TYPE, board.cols - 2).next().value;
  if (!found) return null;
  const { row, col, cell: gear } = found;
  board.clearAbove(row, col);
  board.clearAbove(row, col + 1);
  const block = board.place(row - 1, col, standard(0));
  board.place(row, col + 1, standard(1));
  return {
    targetType: standard(0),
    col: col + 1,
    gear,
    block,
    openingType: standard(2),
    openingCol: col > 2 ? 0 : board.cols - 1,
  };
}

export function layIceRunway(board: StageBoard): Opening | null {
  for (const { row, col } of board.find(ICE_TYPE, board.cols - 3)) {
    let last = col;
    while (board.at(row, last + 1)?.type === ICE_TYPE) last++;
    if (last === col) continue;
    for (let over = col; over <= last + 1; over++) board.clearAbove(row, over);
    return { targetType: standard(0), col, spawnCol: col - 1, initialDropDelay: 0.55 };
  }
  return null;
}

/** The opening piece is the third weight, which breaks it. */
export function loadCrate(board: StageBoard): Opening | null {
  const found = board.find(WOODEN_CRATE_BLOCK_TYPE, board.cols - 3).next().value;
  if (!found) return null;
  const { row, col } = found;
  board.clearAbove(row - 2, col);
  board.place(row - 1, col, standard(0));
  board.place(row - 2, col, standard(1));
  return { targetType: standard(2), col, initialDropDelay: 0.65 };
}

export function loadLava(board: StageBoard): void {
  for (const { row, col } of board.find(LAVA_BLOCK_TYPE, board.cols - 3)) {
    board.place(row - 1, col, standard(row + col));
  }
}

export function loadStatues(board: StageBoard): void {
  for (const { row, col } of board.find(CURSED_STATUE_BLOCK_TYPE, board.cols - 3)) {
    board.place(row - 1, col, standard(row + col));
    if (!board.at(row, col + 1)) board.place(row, col + 1, standard(1));
  }
}

/** Each is about to pulse, and its full ring will make it grow. */
export function feedBlackHoles(board: StageBoard, field: Pick<BlackHoleField, 'syncCores' | 'states'>): void {
  field.syncCores();
  for (const [, hole] of field.states()) {
    hole.absorbed = blackHoleGrowthTarget(hole.size) - 2;
    hole.elapsedMs = BLACK_HOLE_INTERVAL_MS - BLACK_HOLE_LEAD_MS;
    for (const { row, col } of blackHolePerimeter(hole.bounds, board.rows, board.cols)) {
      if (!board.at(row, col)) board.place(row, col, standard(row + col));
    }
  }
}
