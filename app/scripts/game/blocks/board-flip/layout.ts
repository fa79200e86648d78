import type { BoardCell, GravityBlocker, Grid, GridPosition } from '../../board/types';

/** A cell in the slot to which the turn alone has carried it. */
export interface TurnedCell extends GridPosition {
  cell: BoardCell;
  /** Part of the level's design: it goes down as a whole and lets nothing through. */
  structure: boolean;
  /** The core of the grown hole that it is part of: a hole goes in one piece and lets nothing through. */
  hole?: BoardCell | null;
}

/** A falling piece in the slot in which it is seen after the turn. */
export interface TurnedPiece extends GridPosition {
  /** Where the turn has carried the slot that it was in. */
  turnedRow: number;
}

export interface TurnedBoard {
  rows: number;
  cols: number;
  /** From the bottom up. */
  cells: readonly TurnedCell[];
  pieces: readonly TurnedPiece[];
}

export interface PiecePlace extends GridPosition {
  /** The slot below that stays free for the piece, since cells come down on it from above. */
  floorRow: number | null;
}

export interface TurnedLayout {
  grid: Grid;
  /** In the order of the turned board's pieces. */
  pieces: PiecePlace[];
  /** The slots kept free below the pieces. */
  blockers: GravityBlocker[];
}

/** What moves together: single cells and whole holes, from the bottom up. */
function wholeParts(cells: readonly TurnedCell[]): TurnedCell[][] {
  const parts: TurnedCell[][] = [];
  const holes = new Map<BoardCell, TurnedCell[]>();
  for (const turned of cells) {
    const known = turned.hole && holes.get(turned.hole);
    if (known) {
      known.push(turned);
      continue;
    }
    const part = [turned];
    parts.push(part);
    if (turned.hole) holes.set(turned.hole, part);
  }
  return parts;
}

/**
 * Lays a turned board out anew, with the design lowered by up to so many rows.
 * Null when a falling piece would lose its place or would be buried; throws when a cell finds no slot.
 */
function planLayout({ rows, cols, cells, pieces }: TurnedBoard, descent: number): TurnedLayout | null {
  const placed = Array.from({ length: rows }, () => new Array<TurnedCell | null>(cols).fill(null));
  const reserved = new Set<number>();
  const slotKey = (row: number, col: number) => row * cols + col;
  const isFree = (row: number, col: number) => !placed[row][col] && !reserved.has(slotKey(row, col));

  function put(part: readonly TurnedCell[], down: number, aside: number): void {
    for (const turned of part) placed[turned.row + down][turned.col + aside] = turned;
  }

  /** Each part of the design stays above what was below it. */
  function placeStructure(parts: readonly TurnedCell[][]): void {
    const tops = new Array<number>(cols).fill(rows);
    for (const part of parts) {
      const down = Math.min(descent, ...part.map(({ row, col }) => tops[col] - 1 - row));
      put(part, down, 0);
      for (const { row, col } of part) tops[col] = Math.min(tops[col], row + down);
    }
  }

  /** How far down a part finds room `aside` of its columns, nearest to `wanted` and within the design around it. */
  function freeDescent(part: readonly GridPosition[], wanted: number, aside: number): number | null {
    let highest = -rows;
    let lowest = rows;
    for (const { row, col } of part) {
      highest = Math.max(highest, -row);
      lowest = Math.min(lowest, rows - 1 - row);
      for (let at = 0; at < rows; at++) {
        const other = placed[at][col + aside];
        if (!other?.structure && !other?.hole) continue;
        if (other.row < row) highest = Math.max(highest, at + 1 - row);
        else if (other.row > row) lowest = Math.min(lowest, at - 1 - row);
      }
    }
    if (highest > lowest) return null;
    const fits = (down: number) => part.every(({ row, col }) => isFree(row + down, col + aside));
    const start = Math.min(lowest, Math.max(highest, wanted));
    for (let down = start; down <= lowest; down++) if (fits(down)) return down;
    for (let down = start - 1; down >= highest; down--) if (fits(down)) return down;
    return null;
  }

  function findRoom(part: readonly GridPosition[], wanted: number): { down: number; aside: number } {
    for (let distance = 0; distance < cols; distance++) {
      for (const aside of distance === 0 ? [0] : [-distance, distance]) {
        const isOnBoard = part.every(({ col }) => col + aside >= 0 && col + aside < cols);
        const down = isOnBoard ? freeDescent(part, wanted, aside) : null;
        if (down !== null) return { down, aside };
      }
    }
    throw new Error('Board flip has no free cell for a falling piece');
  }

  /** Design that comes down on the piece pushes it ahead, unless there is more of it right below. */
  const isBuried = ({ row, col }: GridPosition) =>
    Boolean(placed[row][col] && (row === rows - 1 || placed[row + 1][col]));

  function reservePlace({ row, col, turnedRow }: TurnedPiece): GridPosition {
    const slot = { row, col };
    if (reserved.has(slotKey(row, col))) {
      const { down, aside } = findRoom([{ row: turnedRow, col }], row - turnedRow);
      slot.row = turnedRow + down;
      slot.col += aside;
    }
    reserved.add(slotKey(slot.row, slot.col));
    return slot;
  }

  /** Null when the piece has no way down, or when something from above it has got below it. */
  function secureFloor({ row, col }: GridPosition): PiecePlace | null {
    let floorRow = rows - 1;
    let lowestFromAbove = -1;
    for (let at = 0; at < rows; at++) {
      const turned = placed[at][col];
      if (!turned) continue;
      if (turned.row > row) floorRow = Math.min(floorRow, at - 1);
      else if (turned.row < row) lowestFromAbove = at;
    }
    if (floorRow < row || lowestFromAbove >= floorRow) return null;
    return { row, col, floorRow: lowestFromAbove >= 0 ? floorRow : null };
  }

  const parts = wholeParts(cells);
  placeStructure(parts.filter(([{ structure }]) => structure));
  if (pieces.some(isBuried)) return null;
  const places = pieces.map(reservePlace);
  for (const part of parts) {
    if (part[0].structure) continue;
    const { down, aside } = findRoom(part, descent);
    put(part, down, aside);
  }
  const secured: PiecePlace[] = [];
  for (const place of places) {
    const piece = secureFloor(place);
    if (!piece) return null;
    secured.push(piece);
  }
  return {
    grid: placed.map((line) => line.map((turned) => turned?.cell ?? null)),
    pieces: secured,
    blockers: secured.flatMap(({ floorRow, col }) => (floorRow === null ? [] : [{ row: floorRow, col }])),
  };
}

/** The layout with the largest descent at which every falling piece keeps its place. */
export function layOutTurnedBoard(board: TurnedBoard, maxDescent: number): TurnedLayout {
  for (let descent = maxDescent; descent >= 0; descent--) {
    try {
      const layout = planLayout(board, descent);
      if (layout) return layout;
    } catch (error) {
      if (descent === 0) throw error;
    }
  }
  throw new Error('Board flip cannot preserve a free row for the active piece');
}
