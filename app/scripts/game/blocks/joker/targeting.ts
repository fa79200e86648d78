import {
  BOMB_TYPE,
  HOOK_TYPE,
  isStandardType,
  MISTERY_TYPE,
  NORMAL_BLOCK_COUNT,
  SKULL_TYPE,
} from '../../../rules/block-table';
import type { BlockType, BoardCell, Grid, GridPosition, GridSlot } from '../../board/types';

export interface JokerTargetingDeps {
  getGrid(): Grid;
  randomStandardType(options: { typeCount: number }): BlockType;
  /** How many symbols the level plays with. */
  activeTypeCount(): number;
}

/** Decides what a joker turns into. */
export interface JokerTargeting {
  /** The type that others see in a cell, −1 for none. A mystery block that opens counts as what it hides. */
  interactionType(cell: GridSlot | undefined): BlockType;
  isCopiableCell(cell: GridSlot | undefined): boolean;
  /** Size of the cross that a block of this type would join there. Turned blocks count as well. */
  potentialLinkSize(row: number, col: number, type: BlockType | null | undefined): number;
  chooseTargetType(row: number, col: number): BlockType;
}

/** The neighbours that a joker can copy, in the order in which it prefers them. */
export const copyCandidates = (row: number, col: number): readonly GridPosition[] => [
  { row: row + 1, col },
  { row, col: col - 1 },
  { row, col: col + 1 },
];

const DIRECTIONS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

const LINK_WEIGHT = 100;

const TYPE_BONUS: ReadonlyMap<BlockType, number> = new Map([
  [BOMB_TYPE, 40],
  [SKULL_TYPE, 30],
  [HOOK_TYPE, 12],
]);

export function interactionType(cell: GridSlot | undefined): BlockType {
  if (!cell) return -1;
  const { type = -1, revealing, _mysteryRevealInteractionType: hidden } = cell;
  return type === MISTERY_TYPE && revealing && hidden !== undefined ? hidden : type;
}

export function isCopiableCell(cell: GridSlot | undefined): cell is BoardCell {
  if (!cell || cell.fixed) return false;
  const type = interactionType(cell);
  return isStandardType(type) || (type >= NORMAL_BLOCK_COUNT && TYPE_BONUS.has(type));
}

export function createJokerTargeting(deps: JokerTargetingDeps): JokerTargeting {
  const cellAt = (row: number, col: number): GridSlot | undefined => deps.getGrid()[row]?.[col];

  function potentialLinkSize(row: number, col: number, type: BlockType | null | undefined): number {
    if (type === null || type === undefined || type < 0) return 0;
    let size = 1;
    for (const [down, right] of DIRECTIONS) {
      for (let step = 1; ; step++) {
        const cell = cellAt(row + step * down, col + step * right);
        if (!isCopiableCell(cell) || interactionType(cell) !== type) break;
        size++;
      }
    }
    return size;
  }

  return {
    interactionType,
    isCopiableCell,
    potentialLinkSize,
    chooseTargetType(row, col) {
      const below = cellAt(row + 1, col);
      const typeBelow = interactionType(below);
      if (isCopiableCell(below) && (typeBelow === SKULL_TYPE || typeBelow === BOMB_TYPE)) return typeBelow;

      let best: { type: BlockType; score: number } | null = null;
      for (const at of copyCandidates(row, col)) {
        const cell = cellAt(at.row, at.col);
        if (!isCopiableCell(cell)) continue;
        const type = interactionType(cell);
        const bias = at.row > row ? 1 : 0;
        const score = LINK_WEIGHT * potentialLinkSize(row, col, type) + (TYPE_BONUS.get(type) ?? 0) + bias;
        if (!best || score > best.score) best = { type, score };
      }
      return best?.type ?? deps.randomStandardType({ typeCount: deps.activeTypeCount() });
    },
  };
}
