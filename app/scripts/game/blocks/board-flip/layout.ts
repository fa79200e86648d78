import type { BoardCell, GravityBlocker, Grid, GridPosition } from '../../board/types';

/** A cell in the slot to which the turn alone has carried it. */
export interface TurnedCell extends GridPosition {
  cell: BoardCell;
  /** Part of the level's design: it goes down as a whole and lets nothing through. */
  structure: boolean;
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

/**
 * Lays a turned board out anew, with the design lowered by up to so many rows.
 * Null when a falling piece would lose its place or would be buried; throws when a cell finds no slot.
 */
function planLayout({ rows, cols, cells, pieces }: TurnedBoard, descent: number): TurnedLayout | null {
  const placed = Array.from({ length: rows }, () => new Array<TurnedCell | null>(cols).fill(null));
  const reserved = new Set<number>();
  const slotKey = (row: number, col: number) => row * cols + col;
  const isFree = (row: number, col: number) => !placed[row][col] && !reserved.has(slotKey(row, col));

  function placeStructure(part: TurnedCell): void {
    let row = Math.min(rows - 1, part.row + descent);
    while (row >= 0 && placed[row][part.col]) row--;
    if (row < 0) throw new Error('Board flip has no room for level structure');
    placed[row][part.col] = part;
  }

  /** The free slot of a column that is nearest to `row`, downwards first, within the design around it. */
  function freeRow(row: number, col: number, turnedRow: number): number {
    let top = 0;
    let bottom = rows - 1;
    for (let at = 0; at < rows; at++) {
      const part = placed[at][col];
      if (!part?.structure) continue;
      if (part.row < turnedRow) top = at + 1;
      else if (part.row > turnedRow) bottom = Math.min(bottom, at - 1);
    }
    if (top > bottom) return -1;
    const start = Math.min(bottom, Math.max(top, row));
    for (let at = start; at <= bottom; at++) if (isFree(at, col)) return at;
    for (let at = start - 1; at >= top; at--) if (isFree(at, col)) return at;
    return -1;
  }

  function findFreeSlot(row: number, col: number, turnedRow: number): GridPosition {
    for (let distance = 0; distance < cols; distance++) {
      for (const at of distance === 0 ? [col] : [col - distance, col + distance]) {
        const free = at < 0 || at >= cols ? -1 : freeRow(row, at, turnedRow);
        if (free >= 0) return { row: free, col: at };
      }
    }
    throw new Error('Board flip has no free cell for a falling piece');
  }

  /** Design that comes down on the piece pushes it ahead, unless there is more of it right below. */
  const isBuried = ({ row, col }: GridPosition) =>
    Boolean(placed[row][col] && (row === rows - 1 || placed[row + 1][col]));

  function reservePlace(piece: TurnedPiece): GridPosition {
    const isTaken = reserved.has(slotKey(piece.row, piece.col));
    const place = isTaken ? findFreeSlot(piece.row, piece.col, piece.turnedRow) : piece;
    reserved.add(slotKey(place.row, place.col));
    return { row: place.row, col: place.col };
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

  for (const part of cells) if (part.structure) placeStructure(part);
  if (pieces.some(isBuried)) return null;
  const places = pieces.map(reservePlace);
  for (const loose of cells) {
    if (loose.structure) continue;
    const slot = findFreeSlot(loose.row + descent, loose.col, loose.row);
    placed[slot.row][slot.col] = loose;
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
