import { UNITS_PER_CELL } from '../../stream/board-frame';

export interface Rectangle {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Where the rival's board lies on the miniature's surface, in its pixels. Painter and pointer share it. */
export interface MiniatureBoard extends Rectangle {
  cols: number;
  rows: number;
  cell: number;
  /** Less than a cell's while the board narrows. */
  colWidth: number;
}

export function miniatureBoard(
  surface: Pick<Rectangle, 'width' | 'height'>,
  cameraHeight: number,
  { cols, rows, shownCols }: { cols: number; rows: number; shownCols: number },
): MiniatureBoard {
  const cell = surface.height / cameraHeight;
  const width = shownCols * cell;
  const height = rows * cell;
  const x = (surface.width - width) / 2;
  const y = (surface.height - height) / 2;
  return { x, y, width, height, cols, rows, cell, colWidth: width / cols };
}

/** From an entity's place, in wire units, to the surface. */
export const surfaceX = (board: MiniatureBoard, x: number): number =>
  board.x + board.width / 2 + (x / UNITS_PER_CELL) * board.cell;
export const surfaceY = (board: MiniatureBoard, y: number): number =>
  board.y + board.height / 2 - (y / UNITS_PER_CELL) * board.cell;

/** From an entity's place to the grid: whole numbers at the centres of cells, row 0 at the top. */
export const colAt = (x: number, cols: number): number => x / UNITS_PER_CELL + cols / 2 - 0.5;
export const rowAt = (y: number, rows: number): number => rows / 2 - y / UNITS_PER_CELL - 0.5;
