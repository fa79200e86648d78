import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  BOMB_TYPE,
  ICE_TYPE,
  isBoardCollectibleType,
  JOKER_TYPE,
  METAL_TYPE,
  MISTERY_TYPE,
  SAND_TYPE,
} from '../../../rules/block-table';
import type { BlockType, BoardCell, Grid, GridPosition, GridSlot, MatchGroup, ScenePoint } from '../types';

export interface BoardMatchRulesDeps {
  getGrid(): Grid;
  /** The cell that has just landed: it links although a gear turn of it is pending. */
  getGearLandingBypassCell(): BoardCell | null;
  cellPos(row: number, col: number): ScenePoint;
  findMatchGroups(anchor?: GridPosition | null): MatchGroup[];
}

export interface BoardMatchRules {
  isBombType(type: unknown): boolean;
  isMatchableCell(row: number, col: number): boolean;
  /** The mean scene position of the group's cells. */
  groupCenter(group: readonly GridPosition[]): { x: number; y: number };
  /** The cells that link through a landing as the board stands before the gears turn. */
  landingMatchCellsBeforeGearTurn(row: number, col: number): Set<BoardCell>;
}

const UNMATCHABLE_KINDS: ReadonlySet<unknown> = new Set([
  'brick',
  'steel',
  'lava',
  'woodencrate',
  'cursed_statue',
  'anvil',
  'steampunk_gear',
]);

const UNMATCHABLE_TYPES: ReadonlySet<BlockType> = new Set([
  ICE_TYPE,
  SAND_TYPE,
  METAL_TYPE,
  ANVIL_TYPE,
  MISTERY_TYPE,
  JOKER_TYPE,
  ...[...BLOCK_DEFS.keys()].filter(isBoardCollectibleType),
]);

/** Whether a cell links at all, whatever the gears are about to do to it. */
export function isLinkingCell(cell: GridSlot | undefined): cell is BoardCell {
  if (!cell || cell.fixed) return false;
  const { type } = cell;
  if (type === undefined || !Number.isInteger(type) || type < 0) return false;
  return !UNMATCHABLE_TYPES.has(type) && !UNMATCHABLE_KINDS.has(cell.kind);
}

export function createBoardMatchRules(deps: BoardMatchRulesDeps): BoardMatchRules {
  return {
    isBombType: (type) => type === BOMB_TYPE,
    isMatchableCell(row, col) {
      const cell = deps.getGrid()[row]?.[col];
      if (!isLinkingCell(cell)) return false;
      return !cell._gearRotationPending || cell === deps.getGearLandingBypassCell();
    },
    groupCenter(group) {
      let x = 0;
      let y = 0;
      for (const { row, col } of group) {
        const point = deps.cellPos(row, col);
        x += point.x;
        y += point.y;
      }
      return { x: x / group.length, y: y / group.length };
    },
    landingMatchCellsBeforeGearTurn(row, col) {
      const grid = deps.getGrid();
      const cells = new Set<BoardCell>();
      for (const position of deps.findMatchGroups({ row, col })[0] ?? []) {
        const cell = grid[position.row]?.[position.col];
        if (cell) cells.add(cell);
      }
      return cells;
    },
  };
}
