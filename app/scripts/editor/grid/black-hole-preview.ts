import { isInBlackHoleBounds } from '../../game/blocks/black-hole/bounds';
import { editorBlackHoleBounds } from '../board/black-hole-layout';
import { CELL_GAP_STYLE, CELL_MARK, CELL_SIZE_STYLE, cellKey, cellPlace, gridCells, isFilled } from './cells';

/** The art of a hole that stands in the cell itself, not of one that a placeholder shows in passing. */
export const blackHolePreviewIn = (cell: HTMLElement): HTMLElement | undefined =>
  [...cell.querySelectorAll<HTMLElement>('.black-hole-preview')].find((art) => art.parentElement === cell);

const boardSize = (cells: HTMLElement[]) => ({
  rows: cells.filter((cell) => cell.dataset.c === '0').length,
  cols: cells.filter((cell) => cell.dataset.r === '0').length,
});

const length = (cells: number, gaps: number) =>
  `calc(${cells} * ${CELL_SIZE_STYLE} + ${gaps} * ${CELL_GAP_STYLE})`;
/** From a cell's edge to the same edge of another. */
const steps = (count: number) => length(count, count);
/** Across that many cells. */
const span = (count: number) => length(count, count - 1);

/** Lays the art of a core cell over a square of that size. */
export function sizeEditorBlackHolePreview(cell: HTMLElement, requestedSize: unknown): void {
  const art = blackHolePreviewIn(cell);
  if (!art) return;
  const cells = gridCells(cell.parentElement);
  const { rows, cols } = boardSize(cells);
  const firstOpenRow = Number(
    cells.find((other) => !other.classList.contains(CELL_MARK.locked))?.dataset.r ?? 0,
  );
  const { r, c } = cellPlace(cell);
  const { top, left, size } = editorBlackHoleBounds(r, c, requestedSize, rows, cols);

  // The glow reaches far beyond the square, and would hide the board's outline.
  const [x1, x2] = [steps(-left), span(cols - left)];
  const [y1, y2] = [steps(firstOpenRow - top), span(rows - top)];
  art.dataset.blackHoleSize = String(size);
  Object.assign(art.style, {
    position: 'absolute',
    pointerEvents: 'auto',
    left: steps(left - c),
    top: steps(top - r),
    width: span(size),
    height: span(size),
    clipPath: `polygon(${x1} ${y1}, ${x2} ${y1}, ${x2} ${y2}, ${x1} ${y2})`,
  });
  syncEditorBlackHoleOccupancy(cell.parentElement);
}

/** Tells every cell which black hole covers it, going by what the grid shows. */
export function syncEditorBlackHoleOccupancy(grid: HTMLElement | null): void {
  const cells = gridCells(grid);
  const { rows, cols } = boardSize(cells);
  for (const cell of cells) {
    // A selected black hole is marked wherever it lies, so its mark goes along when it grows, shrinks or leaves.
    if (cell.classList.contains(CELL_MARK.blackHoleOccupied))
      cell.classList.remove(CELL_MARK.blackHoleOccupied, CELL_MARK.selected);
    delete cell.dataset.blackHoleOwner;
  }
  for (const core of cells.filter(isFilled)) {
    const art = blackHolePreviewIn(core);
    if (!art) continue;
    const place = cellPlace(core);
    const bounds = editorBlackHoleBounds(place.r, place.c, art.dataset.blackHoleSize, rows, cols);
    for (const cell of cells) {
      const { r, c } = cellPlace(cell);
      if (!isInBlackHoleBounds(bounds, r, c)) continue;
      cell.dataset.blackHoleOwner = cellKey(core);
      cell.classList.toggle(CELL_MARK.blackHoleOccupied, cell !== core);
      cell.classList.toggle(CELL_MARK.selected, core.classList.contains(CELL_MARK.selected));
    }
  }
}
