/*
 * Works out which squares the black holes of an editor board keep free, and whether a hole has
 * room. The footprints are computed anew from the stored cells at each call, so no second record
 * can fall out of step with the board. The owner lookup, the fit check and the check of a whole
 * layout all build on these footprints and share one way of limiting the size.
 */
import {
  type BlackHoleBounds,
  blackHoleBounds,
  isInBlackHoleBounds,
} from '../../game/blocks/black-hole/bounds';
import { authoredCellDetails } from '../../rules/authored-cell';
import { editorCellType } from '../../rules/authored-cell-rules';
import { BLACK_HOLE_BLOCK_TYPE } from '../../rules/block-table';
import { cellPosition } from '../document/records';
import type { EditorBoard } from '../document/types';

/** A black hole is stored at its core alone; this is the square that it keeps free. */
export interface EditorBlackHoleFootprint {
  position: string;
  row: number;
  col: number;
  bounds: BlackHoleBounds;
}

export const isEditorBlackHole = (value: unknown): boolean => editorCellType(value) === BLACK_HOLE_BLOCK_TYPE;

/** The square of a hole whose size is taken as far as the board allows. */
export function editorBlackHoleBounds(
  row: number,
  col: number,
  size: unknown,
  rows: number,
  cols: number,
): BlackHoleBounds {
  // On 14 rows and 5 columns a size of 20 becomes 5, 2.9 becomes 2, and 0, -4 or a missing size
  // becomes 1.
  const side = Math.max(1, Math.min(Math.trunc(Number(size)) || 1, rows, cols));
  return blackHoleBounds(row, col, side, rows, cols);
}

export function editorBlackHoleFootprints(
  cells: EditorBoard,
  rows: number,
  cols: number,
): EditorBlackHoleFootprint[] {
  return Object.entries(cells)
    .filter(([, value]) => isEditorBlackHole(value))
    .map(([position, value]) => {
      const { row, col } = cellPosition(position);
      // A cell without details has no size and so gets a side of 1.
      const size = authoredCellDetails(value)?.blackHoleSize;
      return { position, row, col, bounds: editorBlackHoleBounds(row, col, size, rows, cols) };
    });
}

/** The core of the hole that covers this cell. */
export function editorBlackHoleOwner(
  cells: EditorBoard,
  row: number,
  col: number,
  rows: number,
  cols: number,
  exceptPosition = '',
): string | undefined {
  return editorBlackHoleFootprints(cells, rows, cols).find(
    ({ position, bounds }) => position !== exceptPosition && isInBlackHoleBounds(bounds, row, col),
  )?.position;
}

/**
 * Edges are inclusive: columns 0 to 2 and 2 to 4 share column 2 and overlap, while 0 to 2 and 3 to
 * 5 do not. Rows have to meet as well.
 */
const overlap = (a: BlackHoleBounds, b: BlackHoleBounds): boolean =>
  a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;

export function editorBlackHoleFits(
  cells: EditorBoard,
  position: string,
  size: number,
  rows: number,
  cols: number,
): boolean {
  const core = cellPosition(position);
  const bounds = editorBlackHoleBounds(core.row, core.col, size, rows, cols);
  // The hole's own core is left out, so a hole already on the board can be tested in place.
  // Entries of null or undefined count as empty.
  const coversBlock = Object.entries(cells).some(([key, value]) => {
    const { row, col } = cellPosition(key);
    return key !== position && value !== null && value !== undefined && isInBlackHoleBounds(bounds, row, col);
  });
  // The cell test sees another hole only at its core; this second test catches squares that meet
  // away from both cores.
  return (
    !coversBlock &&
    !editorBlackHoleFootprints(cells, rows, cols).some(
      (other) => other.position !== position && overlap(bounds, other.bounds),
    )
  );
}

/**
 * Tests each hole against all the others and all blocks. A board without holes is clear.
 */
export const editorBlackHoleLayoutIsClear = (cells: EditorBoard, rows: number, cols: number): boolean =>
  editorBlackHoleFootprints(cells, rows, cols).every(({ position, bounds }) =>
    editorBlackHoleFits(cells, position, bounds.size, rows, cols),
  );
