export interface LevelSketchOptions {
  /** Authored cells by "row,col". */
  cells?: Readonly<Record<string, unknown>> | null;
  cols?: unknown;
  published?: boolean;
  rootClass?: string;
  /** As many columns as the level has, instead of the level in the middle of twelve. */
  fitColumns?: boolean;
}

export interface LevelSketchViewDeps {
  /** Rows of the board. */
  rows: number;
  /** A number of columns that a board can have. */
  clampCols(cols: unknown): number;
  /** Nothing for a cell that isn't drawn. */
  cellColor(cell: unknown): string | null | undefined;
}

export interface LevelSketchView {
  /** A thumbnail of a level's starting board, as markup. */
  markup(options?: LevelSketchOptions): string;
}

const SKETCH_SIZE = 12;
const DEFAULT_COLS = 8;
const COLOR = /^#[0-9a-f]{3,8}$/i;

export function createLevelSketchView({ rows, clampCols, cellColor }: LevelSketchViewDeps): LevelSketchView {
  const hiddenRows = Math.max(0, rows - SKETCH_SIZE);

  function cellMarkup(cell: unknown): string {
    const color = (cell !== undefined && cellColor(cell)) || '';
    if (!COLOR.test(color)) return '<span class="online-level-sketch-cell"></span>';
    return `<span class="online-level-sketch-cell has-block" style="--cell-color:${color}"></span>`;
  }

  return {
    markup({ cells, cols: wanted, published = true, rootClass = '', fitColumns = false } = {}) {
      const cols = clampCols(wanted ?? DEFAULT_COLS);
      const width = fitColumns ? cols : SKETCH_SIZE;
      const margin = fitColumns ? 0 : Math.floor((SKETCH_SIZE - cols) / 2);

      const cellAt = (row: number, col: number): string =>
        col < 0 || col >= cols
          ? '<span class="online-level-sketch-cell is-outside"></span>'
          : cellMarkup(cells?.[`${row},${col}`]);
      const rowMarkup = (row: number): string =>
        `<span class="online-level-sketch-row">${Array.from({ length: width }, (_, index) =>
          cellAt(row, index - margin),
        ).join('')}</span>`;

      const classes = [
        'online-level-thumb',
        'online-level-sketch',
        rootClass,
        published && 'is-published',
        fitColumns && 'is-column-fit',
      ].filter(Boolean);
      const style = fitColumns ? ` style="--sketch-cols:${cols}"` : '';
      const drawn = Array.from({ length: SKETCH_SIZE }, (_, index) => rowMarkup(index + hiddenRows));
      return `<span class="${classes.join(' ')}"${style} aria-hidden="true">${drawn.join('')}</span>`;
    },
  };
}
