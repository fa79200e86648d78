/** The classes by which the editor's views tell each other what a grid cell shows. */
export const CELL_MARK = {
  /** Shows a stored block. */
  filled: 'filled',
  /** Shows the faint picture of the block that would be placed. */
  previewing: 'previewing',
  dragging: 'dragging',
  dragOver: 'drag-over',
  invalidDrop: 'invalid-drop',
  /** Its row takes no blocks. */
  locked: 'locked',
  selected: 'area-selected',
  /** Lies under a black hole, and is not its core. */
  blackHoleOccupied: 'black-hole-occupied',
  secretReward: 'secret-reward-cell',
  secretClue: 'secret-pattern-clue',
  /** In the secret layout: the normal layout has a block here. */
  designOccupied: 'design-occupied',
  /** In the secret layout: that block is steel. */
  designUnbreakable: 'design-unbreakable',
  /** The keyboard or controller cursor stands here. */
  cursor: 'editor-gamepad-focus',
} as const;

export const GRID_CELL_CLASS = 'editor-cell';
export const GRID_CELL_SELECTOR = `.${GRID_CELL_CLASS}`;
export const SELECTION_FRAME_CLASS = 'editor-selection-frame';

export const DEFAULT_CELL_SIZE = 52;
export const DEFAULT_CELL_GAP = 2;
export const CELL_SIZE_STYLE = `var(--ed-cs, ${DEFAULT_CELL_SIZE}px)`;
export const CELL_GAP_STYLE = `var(--ed-gap, ${DEFAULT_CELL_GAP}px)`;

/** Row and column of a cell, as a drag remembers its source. */
export interface CellPlace {
  r: number;
  c: number;
}

export const positionKey = (row: number, col: number): string => `${row},${col}`;

export const cellPlace = (cell: HTMLElement): CellPlace => ({
  r: Number(cell.dataset.r),
  c: Number(cell.dataset.c),
});

export const cellKey = (cell: HTMLElement): string => `${cell.dataset.r},${cell.dataset.c}`;

/** The position of the block that covers the cell: a black hole's core, else its own. */
export const cellOwnerKey = (cell: HTMLElement): string => cell.dataset.blackHoleOwner ?? cellKey(cell);

export const isFilled = (cell: HTMLElement): boolean => cell.classList.contains(CELL_MARK.filled);

/** By a block of its own, or by a black hole that reaches over it. */
export const isCovered = (cell: HTMLElement): boolean =>
  isFilled(cell) || cell.classList.contains(CELL_MARK.blackHoleOccupied);

export const editorGrid = (document: Document): HTMLElement | null => document.getElementById('editor-grid');

/** Row by row. */
export const gridCells = (grid: Element | null): HTMLElement[] => [
  ...(grid?.querySelectorAll<HTMLElement>(GRID_CELL_SELECTOR) ?? []),
];

export const gridCellAt = (grid: Element | null, row: number, col: number): HTMLElement | null =>
  grid?.querySelector<HTMLElement>(`${GRID_CELL_SELECTOR}[data-r="${row}"][data-c="${col}"]`) ?? null;

export function emptyCell(cell: HTMLElement): void {
  cell.classList.remove(CELL_MARK.filled, CELL_MARK.previewing);
  cell.replaceChildren();
  cell.draggable = false;
}

/** Also takes off what a drag left on it. */
export function resetCell(cell: HTMLElement): void {
  emptyCell(cell);
  cell.classList.remove(CELL_MARK.dragging, CELL_MARK.dragOver, CELL_MARK.invalidDrop);
}

export function setGridColumns(grid: HTMLElement, count: number): void {
  grid.style.gridTemplateColumns = `repeat(${count}, ${CELL_SIZE_STYLE})`;
}

/** Gives the marks inside the element their picture; an empty address takes it away. */
export function showSecretClueImage(element: HTMLElement, url: string): void {
  if (url) element.style.setProperty('--secret-clue-image', `url("${url}")`);
  else element.style.removeProperty('--secret-clue-image');
}
