import type { EditorId } from '../document/types';
import {
  CELL_MARK,
  type CellPlace,
  cellKey,
  cellOwnerKey,
  cellPlace,
  editorGrid,
  gridCellAt,
  gridCells,
  isCovered,
} from '../grid/cells';
import type { EditorGridInteractionPorts } from '../grid/interaction-ports';
import type { EditorGridSelectionHost } from '../grid/selection-contract';

const FRAME_MARGIN = 2;

interface AreaBounds {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

export interface HeldSelection {
  positions: string[];
  levelKey: EditorId | null;
}

/** Which blocks are selected, and how the grid shows it. A black hole stands here as its core. */
export interface SelectedBlocks {
  /** In the order of selection; empty when they belong to another level. */
  current(): string[];
  /** Those that still hold a block; none when `cell` is not among the selected. */
  stored(cell?: HTMLElement | null): string[];
  /** Of whatever level. */
  held(): HeldSelection;
  restore(held: HeldSelection): void;
  /** Selects these on the current level, and paints. */
  select(positions: Iterable<string>): void;
  /** The base and all blocks in the rectangle between two corners, which gets the frame. */
  selectArea(anchor: CellPlace, target: HTMLElement, base?: readonly string[]): void;
  /** Answers whether there was a frame. It goes at the next paint. */
  dropFrame(): boolean;
  paint(): void;
}

export function createSelectedBlocks(
  ports: EditorGridInteractionPorts,
  host: EditorGridSelectionHost,
): SelectedBlocks {
  let selectedPositions = new Set<string>();
  let selectionKey: EditorId | null = null;
  let dragBounds: AreaBounds | null = null;

  const current = () =>
    selectionKey !== null && selectionKey === ports._editorCurrentLevelKey() ? [...selectedPositions] : [];

  function placeFrame(grid: HTMLElement): void {
    const frame = host.frame();
    if (!frame) return;
    const first = dragBounds && gridCellAt(grid, dragBounds.top, dragBounds.left);
    const last = dragBounds && gridCellAt(grid, dragBounds.bottom, dragBounds.right);
    frame.hidden = !first || !last;
    if (!first || !last) return;
    Object.assign(frame.style, {
      left: `${first.offsetLeft - FRAME_MARGIN}px`,
      top: `${first.offsetTop - FRAME_MARGIN}px`,
      width: `${last.offsetLeft + last.offsetWidth - first.offsetLeft + 2 * FRAME_MARGIN}px`,
      height: `${last.offsetTop + last.offsetHeight - first.offsetTop + 2 * FRAME_MARGIN}px`,
    });
  }

  function paint(): void {
    const grid = editorGrid(ports.document);
    if (!grid) return;
    for (const cell of gridCells(grid)) {
      cell.classList.toggle(CELL_MARK.selected, selectedPositions.has(cellOwnerKey(cell)));
    }
    ports._editorUpdateBoardToolbar();
    placeFrame(grid);
  }

  function restore({ positions, levelKey }: HeldSelection): void {
    selectedPositions = new Set(positions);
    selectionKey = positions.length > 0 ? levelKey : null;
    paint();
  }

  const select = (positions: Iterable<string>) =>
    restore({ positions: [...positions], levelKey: ports._editorCurrentLevelKey() });

  return {
    current,
    restore,
    select,
    paint,
    held: () => ({ positions: [...selectedPositions], levelKey: selectionKey }),

    stored(cell) {
      const positions = current();
      if (positions.length === 0 || (cell && !selectedPositions.has(cellKey(cell)))) return [];
      const cells = ports._editorBoardCells(selectionKey);
      return positions.filter((position) => cells[position] !== undefined);
    },

    selectArea(anchor, target, base = []) {
      const corner = cellPlace(target);
      const [top, bottom] = [Math.min(anchor.r, corner.r), Math.max(anchor.r, corner.r)];
      const [left, right] = [Math.min(anchor.c, corner.c), Math.max(anchor.c, corner.c)];
      const covered = gridCells(editorGrid(ports.document)).filter((cell) => {
        const { r, c } = cellPlace(cell);
        return isCovered(cell) && r >= top && r <= bottom && c >= left && c <= right;
      });
      dragBounds = { top, bottom, left, right };
      select([...base, ...covered.map(cellOwnerKey)]);
    },

    dropFrame() {
      const framed = dragBounds !== null;
      dragBounds = null;
      return framed;
    },
  };
}
