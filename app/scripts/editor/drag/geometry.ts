import type { EdgeRect } from '../../runtime/logical-viewport';
import { DEFAULT_CELL_SIZE, editorGrid, GRID_CELL_SELECTOR, gridCells } from '../grid/cells';

export type StyleReader = (element: Element) => CSSStyleDeclaration;

/** Zero inside the rectangle and on its edges. */
function squaredDistance({ left, right, top, bottom }: EdgeRect, x: number, y: number): number {
  return Math.max(left - x, 0, x - right) ** 2 + Math.max(top - y, 0, y - bottom) ** 2;
}

/** The cell at a window point; over a gap inside the grid, the nearest one. */
export function gridCellFromPoint(document: Document, x: number, y: number): HTMLElement | null {
  const grid = editorGrid(document);
  if (!grid || !Number.isFinite(x) || !Number.isFinite(y)) return null;
  const distanceTo = (element: Element) => squaredDistance(element.getBoundingClientRect(), x, y);

  // A black hole's picture reaches over other cells, so a hit counts only inside the cell's own box.
  for (const element of document.elementsFromPoint?.(x, y) ?? [document.elementFromPoint?.(x, y)]) {
    const cell = element?.closest<HTMLElement>(GRID_CELL_SELECTOR);
    if (cell && grid.contains(cell) && distanceTo(cell) === 0) return cell;
  }
  if (distanceTo(grid) > 0) return null;
  return least(gridCells(grid), distanceTo);
}

/** The first with the least measure; null when none has a finite one. */
function least<Item>(items: Iterable<Item>, measure: (item: Item) => number): Item | null {
  let best: Item | null = null;
  let bestMeasure = Number.POSITIVE_INFINITY;
  for (const item of items) {
    const value = measure(item);
    if (value < bestMeasure) [best, bestMeasure] = [item, value];
  }
  return best;
}

/** In logical pixels. */
export function editorCellSize(document: Document, readStyle: StyleReader): number {
  const stage = document.querySelector('.editor-stage');
  return (stage && Number.parseFloat(readStyle(stage).getPropertyValue('--ed-cs'))) || DEFAULT_CELL_SIZE;
}

/** The element whose middle lies nearest below the pointer; null for the end of the list. */
export function _dragInsertBeforeElement(
  container: Element,
  selector: string,
  clientY: number,
  ignored: readonly (Element | null)[] = [],
): Element | null {
  return least(container.querySelectorAll(selector), (element) => {
    const { top, height } = element.getBoundingClientRect();
    const below = top + height / 2 - clientY;
    return below > 0 && !ignored.includes(element) ? below : Number.POSITIVE_INFINITY;
  });
}

/** Pins the box, whatever the style sheets say. */
export function _setDragBoxSize(element: HTMLElement, width: number, height: number): void {
  for (const bound of ['', 'min-', 'max-']) {
    element.style.setProperty(`${bound}width`, `${width}px`, 'important');
    element.style.setProperty(`${bound}height`, `${height}px`, 'important');
  }
}

function margins(element: Element, ...sides: string[]): number {
  const style = element.ownerDocument.defaultView?.getComputedStyle(element);
  const margin = (side: string) => Number.parseFloat(style?.getPropertyValue(`margin-${side}`) ?? '') || 0;
  return sides.reduce((sum, side) => sum + margin(side), 0);
}

/** Gives a floating clone the size that its source has on the screen. */
export function _lockDragCloneGeometry(
  source: HTMLElement,
  clone: HTMLElement,
  { includeMargins = false, lockChildren = true } = {},
): void {
  const box = source.getBoundingClientRect();
  _setDragBoxSize(
    clone,
    box.width + (includeMargins ? margins(source, 'left', 'right') : 0),
    box.height + (includeMargins ? margins(source, 'top', 'bottom') : 0),
  );
  clone.style.boxSizing = 'border-box';
  if (!lockChildren) return;

  const copies = clone.querySelectorAll<HTMLElement>('*');
  source.querySelectorAll('*').forEach((part, index) => {
    const copy = copies[index];
    const { width, height } = part.getBoundingClientRect();
    if (!copy || !width || !height) return;
    _setDragBoxSize(copy, width, height);
    copy.style.boxSizing = 'border-box';
    copy.style.transition = 'none';
  });
}
