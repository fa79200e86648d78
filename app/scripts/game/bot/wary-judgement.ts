import {
  ICE_TYPE,
  isBoardCollectibleType,
  MISTERY_TYPE,
  PORTAL_TYPE,
  SKULL_TYPE,
  STEEL_BLOCK_TYPE,
} from '../../rules/block-table';
import { isLinkingCell } from '../board/matching/match-rules';
import type { BlockType, Grid, GridPosition } from '../board/types';
import type { Mission } from '../outcome/types';
import type { BotSimulationResult } from './board-simulation';
import { cloneBoard, imaginedCell, slotAt } from './imagined-board';
import { type BotLanding, isInTime, reachableLandingsOnBoard } from './landing-routes';
import { DIRECTIONS } from './like-runs';
import { isPendingMission } from './mission-goals';

// What a wary bot thinks of besides links and missions: staying alive when the pieces fall fast and are of many kinds.

export interface WaryView {
  grid: Grid;
  /** Where the falling piece is now. */
  start: GridPosition;
  /** How far a piece falls between two sideways steps. */
  rowsPerStep: number;
  /** Undefined while it is hidden. */
  nextType: BlockType | undefined;
  /** Only cascades are still asked for, and there is room to build one. */
  savesForCascade: boolean;
}

/** More than a landing at the very top costs. */
const DEAD_END_COST = 30_000;
/** A risk now is worse than one for the next piece. */
const GAMBLE_COST = 2 * DEAD_END_COST;
const SLIDE_COST = 500;
const ITEM_WORTH = 600;
const PER_LINKABLE_TYPE = 100;
const NEXT_PIECE_LINKS = 200;
/** No landing can be planned in the column of a portal, so it is lost while the portal lies there. */
const PORTALS_CLEARED = 1000;
const SOLID = imaginedCell(STEEL_BLOCK_TYPE);
const PER_CLEARED_CELL = 200;
/** A link without a cascade takes away what the next cascade is built from. */
const SPENT_LINK_COST = 600;
const PER_HEIGHT_SQUARED = 5;

/** From this share of taken slots on, a board fills faster than it clears. */
const CROWDED_SHARE = 0.2;

function isCrowded(grid: Grid): boolean {
  const slots = grid.flat();
  return slots.filter(Boolean).length > CROWDED_SHARE * slots.length;
}

/** With no mission to hurry for, every piece that comes sooner only fills a crowded board sooner. */
export const takesItsTime = (grid: Grid, missions: readonly Mission[]): boolean =>
  !missions.some(isPendingMission) && isCrowded(grid);

/** Who clears pair after pair never has the blocks for a cascade. */
export function savesForCascade(grid: Grid, missions: readonly Mission[]): boolean {
  const pending = missions.filter(isPendingMission);
  return pending.length > 0 && pending.every(({ kind }) => kind === 'combo') && !isCrowded(grid);
}

/** The board as the way of this piece: a portal comes to rest on another, and the two clear. */
export function asPassedBy(type: BlockType, grid: Grid): Grid {
  if (type !== PORTAL_TYPE) return grid;
  return grid.map((cells) => cells.map((cell) => (cell?.type === PORTAL_TYPE ? SOLID : cell)));
}

/** The piece takes the item in its slot, and lands as if there had been none. */
export function withoutItemAt(grid: Grid, { row, col }: GridPosition): Grid {
  if (!isBoardCollectibleType(grid[row][col]?.type)) return grid;
  const copy = cloneBoard(grid);
  copy[row][col] = null;
  return copy;
}

const typeBelow = (board: Grid, { row, col }: GridPosition) => slotAt(board, row + 1, col)?.type;

const slidesOff = (board: Grid, at: GridPosition): boolean =>
  typeBelow(board, at) === ICE_TYPE && [-1, 1].some((dir) => slotAt(board, at.row, at.col + dir) === null);

/** How well the board awaits the next piece, which enters above the last one. */
function outlook(board: Grid, col: number, { rowsPerStep, nextType }: WaryView): number {
  const start = { row: 0, col };
  const linkable = new Set<BlockType | undefined>();
  let hasSafePlace = false;
  for (const landing of reachableLandingsOnBoard(board, start.row, start.col)) {
    if (!isInTime(board, landing, start, rowsPerStep)) continue;
    if (typeBelow(board, landing) === SKULL_TYPE) {
      linkable.add(SKULL_TYPE);
      continue;
    }
    if (landing.row === 0 || slidesOff(board, landing)) continue;
    hasSafePlace = true;
    for (const [down, right] of DIRECTIONS) {
      const cell = slotAt(board, landing.row + down, landing.col + right);
      if (isLinkingCell(cell) && !cell._rotation) linkable.add(cell.type);
    }
  }
  if (!hasSafePlace) return -DEAD_END_COST;
  return PER_LINKABLE_TYPE * linkable.size + (linkable.has(nextType) ? NEXT_PIECE_LINKS : 0);
}

/** What the landing does to the room on the board. */
function room({ row }: GridPosition, { board, matches, waves }: BotSimulationResult, view: WaryView): number {
  if (matches.length === 0) return -PER_HEIGHT_SQUARED * (board.length - row) ** 2;
  if (view.savesForCascade && waves === 1) return -SPENT_LINK_COST;
  const cleared = matches.reduce((cells, { size }) => cells + size, 0);
  return (
    PER_CLEARED_CELL * cleared + (matches.some(({ type }) => type === PORTAL_TYPE) ? PORTALS_CLEARED : 0)
  );
}

/** A second opinion on the score of a landing. */
export function waryScore(
  score: number,
  landing: BotLanding,
  result: BotSimulationResult,
  view: WaryView,
): number {
  const { grid } = view;
  // What a mystery block hides is as unknown to the bot as to a player.
  const isGamble =
    typeBelow(grid, landing) === MISTERY_TYPE || !isInTime(grid, landing, view.start, view.rowsPerStep);
  const risk = isGamble ? GAMBLE_COST : 0;
  // Ice takes the piece elsewhere, so nothing comes of what it would do here.
  if (slidesOff(grid, landing)) return Math.min(0, score) - SLIDE_COST - risk;
  const item = grid[landing.row][landing.col] ? ITEM_WORTH : 0;
  return score + item + room(landing, result, view) + outlook(result.board, landing.col, view) - risk;
}
