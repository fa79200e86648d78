import { normalizedRotation } from '../board/board-interaction';
import type { BlockType, Grid, GridPosition } from '../board/types';
import { futureGroupSize, linksWith, slotAt } from './imagined-board';
import { DIRECTIONS } from './like-runs';
import type { LargeLinkGoal } from './mission-goals';

/** An arm of a shape, as [row, col] from its centre. */
type Arm = (typeof DIRECTIONS)[number];

const [UP, DOWN, LEFT, RIGHT] = DIRECTIONS;

/** Named after what they look like; the last block comes into the middle. */
export type TripleTemplate = 'V' | '<' | '>';

interface TripleShape {
  name: TripleTemplate;
  arms: readonly Arm[];
}

/** The links of four that a falling block can complete. One that is closed above isn't among them. */
export const ADMIN_BOT_TRIPLE_V_TEMPLATES: readonly TripleShape[] = [
  { name: 'V', arms: [DOWN, LEFT, RIGHT] },
  { name: '<', arms: [UP, DOWN, LEFT] },
  { name: '>', arms: [UP, DOWN, RIGHT] },
];

export const ADMIN_BOT_DOUBLE_TEMPLATES: readonly (readonly Arm[])[] = [
  [UP, DOWN],
  [LEFT, RIGHT],
  [UP, LEFT],
  [UP, RIGHT],
  [DOWN, LEFT],
  [DOWN, RIGHT],
];

/** What a shape is worth by the arms that already lie there. */
const TRIPLE_SCORES = [0, 1500, 5000, 10_800];
const DOUBLE_SCORES = [0, 1900, 7200];
/** A V is the easiest to complete: its last block drops in from above. */
const TRIPLE_BONUS: Readonly<Record<TripleTemplate, number>> = { V: 2400, '<': 400, '>': 400 };
const ASKED_TYPE_BONUS = 1000;

/** The shape that a link contains. */
export function tripleGroupTemplate(link: readonly GridPosition[]): TripleTemplate | null {
  if (link.length < 4) return null;
  const holds = (row: number, col: number) => link.some((cell) => cell.row === row && cell.col === col);
  for (const { row, col } of link) {
    for (const { name, arms } of ADMIN_BOT_TRIPLE_V_TEMPLATES) {
      if (arms.every(([down, right]) => holds(row + down, col + right))) return name;
    }
  }
  return null;
}

/** The shape that one more block would complete there. */
export function tripleCompletionTemplate(
  board: Grid,
  row: number,
  col: number,
  type: BlockType,
  _rotation = 0,
): TripleTemplate | null {
  if (board[row]?.[col] !== null) return null;
  const rotation = normalizedRotation({ _rotation });
  const shape = ADMIN_BOT_TRIPLE_V_TEMPLATES.find(({ arms }) =>
    arms.every(([down, right]) => linksWith(board[row + down]?.[col + right], type, rotation)),
  );
  return shape?.name ?? null;
}

/** What lies around an empty slot, one bit for each arm. */
interface Surroundings {
  /** Blocks of the type in question. */
  like: number;
  /** Other blocks, and the edge of the board. */
  blocked: number;
}

const maskOf = (arms: readonly Arm[]): number =>
  arms.reduce((mask, arm) => mask | (1 << DIRECTIONS.indexOf(arm)), 0);

const TRIPLE_MASKS = ADMIN_BOT_TRIPLE_V_TEMPLATES.map(({ name, arms }) => ({
  mask: maskOf(arms),
  bonus: TRIPLE_BONUS[name],
}));
const DOUBLE_MASKS = ADMIN_BOT_DOUBLE_TEMPLATES.map(maskOf);
/** By mask. */
const ARM_COUNTS = [0, 1, 1, 2, 1, 2, 2, 3, 1, 2, 2, 3, 2, 3, 3, 4];

function surroundingsOf(board: Grid, row: number, col: number, type: BlockType): Surroundings {
  let like = 0;
  let blocked = 0;
  let bit = 1;
  for (const arm of DIRECTIONS) {
    const slot = slotAt(board, row + arm[0], col + arm[1]);
    if (slot?.type === type && linksWith(slot, type, 0)) like |= bit;
    else if (slot !== null) blocked |= bit;
    bit <<= 1;
  }
  return { like, blocked };
}

/**
 * How many arms of a shape lie there, or 0 when it can't be built: something else is in its way, or there are
 * too few pieces for the rest.
 */
function countArms({ like, blocked }: Surroundings, shape: number, supply: number): number {
  if (shape & blocked) return 0;
  const present = ARM_COUNTS[shape & like];
  const needed = ARM_COUNTS[shape] - present + 1;
  return needed <= supply ? present : 0;
}

function tripleScore(around: Surroundings, supply: number): number {
  let best = 0;
  for (const { mask, bonus } of TRIPLE_MASKS) {
    const present = countArms(around, mask, supply);
    if (present > 0) best = Math.max(best, TRIPLE_SCORES[present]! + bonus);
  }
  return best;
}

function doubleScore(
  board: Grid,
  row: number,
  col: number,
  type: BlockType,
  around: Surroundings,
  supply: number,
): number {
  let best = 0;
  for (const mask of DOUBLE_MASKS) {
    const present = countArms(around, mask, supply);
    const isTooLarge = present === 2 && futureGroupSize(board, row, col, type) !== 3;
    if (!isTooLarge) best = Math.max(best, DOUBLE_SCORES[present]!);
  }
  return best;
}

/** How many of the known pieces to come are of this type. */
function supplyOf(future: readonly BlockType[], type: BlockType): number {
  let supply = 0;
  for (let index = 0; index < future.length; index++) if (future[index] === type) supply++;
  return supply;
}

/** How far the board has come with a large link that the known pieces to come can complete. */
export function largePatternScore(
  board: Grid,
  future: readonly BlockType[],
  goals: readonly LargeLinkGoal[],
): number {
  if (future.length === 0 || goals.length === 0) return 0;
  let best = 0;

  /** Judges what can be built around an empty slot next to a block of this type. */
  function judge(row: number, col: number, type: BlockType, supply: number): void {
    const around = surroundingsOf(board, row, col, type);
    for (const { size, missionType } of goals) {
      if (missionType !== undefined && missionType !== type) continue;
      const score =
        size === 3 ? doubleScore(board, row, col, type, around, supply) : tripleScore(around, supply);
      if (score > 0) best = Math.max(best, score + (missionType === undefined ? 0 : ASKED_TYPE_BONUS));
    }
  }

  for (let row = 0; row < board.length; row++) {
    const cells = board[row]!;
    for (let col = 0; col < cells.length; col++) {
      const cell = cells[col];
      if (cell?.type === undefined) continue;
      const { type } = cell;
      const supply = supplyOf(future, type);
      if (supply === 0) continue;
      // Most blocks lie buried, so the slots come before the rule.
      const up = row > 0 && board[row - 1][col] === null;
      const down = row + 1 < board.length && board[row + 1][col] === null;
      const left = col > 0 && cells[col - 1] === null;
      const right = col + 1 < cells.length && cells[col + 1] === null;
      if (!(up || down || left || right) || !linksWith(cell, type, 0)) continue;
      if (up) judge(row - 1, col, type, supply);
      if (down) judge(row + 1, col, type, supply);
      if (left) judge(row, col - 1, type, supply);
      if (right) judge(row, col + 1, type, supply);
    }
  }
  return best;
}
