import { SKULL_TYPE } from '../../rules/block-table';
import { isSkullLethalVictim } from '../blocks/skull/lethality';
import { normalizedRotation } from '../board/board-interaction';
import { createMatchDetector } from '../board/matching/match-detector';
import { isLinkingCell } from '../board/matching/match-rules';
import type { BlockType, Grid, GridSlot, MatchGroup } from '../board/types';
import { boardWithPlacement, cloneBoard, futureGroupSize } from './imagined-board';
import { type TripleTemplate, tripleGroupTemplate } from './link-shapes';

/** One link of the cascade that a landing sets off. */
export interface BotSimulatedMatch {
  size: number;
  type: BlockType;
  /** 1 for the link that the landing itself makes. */
  wave: number;
  cells: MatchGroup;
  tripleTemplate: TripleTemplate | null;
}

export interface BotSimulationResult {
  /** The board after the cascade. */
  board: Grid;
  matches: BotSimulatedMatch[];
  /** The place is taken, or a block comes to rest on a skull that kills it. */
  lethal: boolean;
  waves: number;
}

const MAX_WAVES = 12;

/** Lets everything fall that can. True when a block falls onto a skull that kills it. */
export function settleBoard(board: Grid): boolean {
  let isDeadly = false;
  const cols = board[0]?.length ?? 0;
  for (let col = 0; col < cols; col++) {
    let free = board.length - 1;
    for (let row = free; row >= 0; row--) {
      const cells = board[row] as GridSlot[];
      const cell = cells[col];
      if (!cell) continue;
      if (cell.fixed || cell.gravity === false) {
        free = row - 1;
        continue;
      }
      if (free !== row) {
        (board[free] as GridSlot[])[col] = cell;
        cells[col] = null;
        const below = board[free + 1]?.[col];
        if (below?.type === SKULL_TYPE && isSkullLethalVictim(cell, below)) isDeadly = true;
      }
      free--;
    }
  }
  return isDeadly;
}

/**
 * Plays a landing out on a copy of the board: links, their removal and gravity, and again. Everything else that a
 * real turn brings is left out.
 */
export function simulatePlacementOnBoard(
  board: Grid,
  row: number,
  col: number,
  type: BlockType,
  rotation = 0,
): BotSimulationResult {
  const size = futureGroupSize(board, row, col, type, rotation);
  if (size === 0) return { board: cloneBoard(board), matches: [], lethal: true, waves: 0 };
  const placed = boardWithPlacement(board, row, col, type, rotation);
  if (size === 1) return { board: placed, matches: [], lethal: false, waves: 0 };

  const copy = cloneBoard(placed);
  const result: BotSimulationResult = { board: copy, matches: [], lethal: false, waves: 0 };
  const detector = createMatchDetector({
    getGrid: () => copy,
    rows: copy.length,
    getCols: () => copy[0]?.length ?? 0,
    isMatchableCell: (r, c) => isLinkingCell(copy[r]?.[c]),
    normalizedRotation,
    blockPoints: () => undefined,
  });
  let links = detector.findMatchGroups({ row, col });
  while (links.length > 0 && result.waves < MAX_WAVES && !result.lethal) {
    result.waves++;
    for (const cells of links) {
      const first = cells[0]!;
      result.matches.push({
        size: cells.length,
        type: copy[first.row]?.[first.col]?.type as BlockType,
        wave: result.waves,
        cells,
        tripleTemplate: tripleGroupTemplate(cells),
      });
    }
    for (const cells of links) for (const at of cells) copy[at.row][at.col] = null;
    result.lethal = settleBoard(copy);
    links = detector.findMatchGroups();
  }
  return result;
}
