/*
 * Puts a board that was turned by half a revolution into the grid and lets it settle. A run first
 * reads cells and pieces from the untouched grid and has layOutTurnedBoard find their new places;
 * only then does it write grid, pieces and landing marks, apply gravity and schedule the visible
 * fall. The progress object belongs to the caller and records how far this got, so that recover
 * can make up for steps that a failure cut off.
 */
import { ICE_TYPE } from '../../../rules/block-table';
import { resolveAuthoredLevelGravity } from '../../board/gravity/gravity';
import type { BoardCell, GravityBlocker, Grid, ScenePoint } from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import { layOutTurnedBoard, type TurnedCell, type TurnedLayout, type TurnedPiece } from './layout';

/** How far the turned design goes down at most. */
export const BOARD_FLIP_DROP_ROWS = 4;
/**
 * Every falling cell gets this same time, however many rows it has to go.
 */
export const BOARD_FLIP_FALL_DURATION_MS = 500;

/**
 * A cell nearer to its slot than this counts as being there and gets no fall.
 */
const SLOT_TOLERANCE = 0.025;
const ROW_TOLERANCE = 0.001;

/** A co-op partner's piece has no more than this. */
export type TurningPiece = Pick<FallingPiece, 'obj' | 'row' | 'col' | 'type' | 'vy'>;

export interface BoardFlipRelayoutDeps {
  grid(): Grid;
  current(): FallingPiece | null;
  /** The co-op partner's piece. */
  peer?(): TurningPiece | null;
  rows: number;
  cols(): number;
  /** How many rows the turned design may go down. */
  dropRows?: number;
  /**
   * Heights must shrink by exactly one per row, since turnedPiece reads a row straight from a
   * difference in height.
   */
  cellPos(row: number, col: number): ScenePoint;
  now?(): number;
  markLanding(cell: BoardCell, row: number, col: number): void;
  /** Restarts the time for which the board must rest. */
  markMotion(): void;
  applyGravity(options: { blockers: readonly GravityBlocker[] }): unknown;
  /** Has the whole board matched once it has settled. */
  pendingBoardMatch(): void;
  protectCoveredSkulls?(): void;
  /** Turns what lies on the board without being a cell of it. */
  rotateBoardEffects?(): void;
}

/** How far a turn has got in the grid. */
export interface RelayoutProgress {
  /**
   * Set just before the first write. Until then a failed turn can simply be turned back;
   * afterwards it has to be finished.
   */
  committed: boolean;
  gravityApplied: boolean;
  fastFallScheduled: boolean;
}

/** Writes the turned board into the grid and lets it fall. */
export interface BoardFlipRelayout {
  run(progress: RelayoutProgress): void;
  /** Does what is left of a run that failed after the grid had changed. */
  recover(progress: RelayoutProgress): void;
}

const REQUIRED = ['cellPos', 'markLanding', 'markMotion', 'applyGravity', 'pendingBoardMatch'] as const;

/**
 * A cell that belongs to a black hole of the design counts as design, too, even without the mark
 * of its own.
 */
const isStructure = (cell: BoardCell): boolean =>
  Boolean(cell._authoredLevelCell || cell._blackHoleOwner?._authoredLevelCell);

function forEachCell(grid: Grid, visit: (cell: BoardCell, row: number, col: number) => void): void {
  grid.forEach((line, row) => {
    line.forEach((cell, col) => {
      if (cell) visit(cell, row, col);
    });
  });
}

/** The design is turned, not dropped: it lands on nothing. */
function forgetStructureLandings(grid: Grid): void {
  forEachCell(grid, (cell) => {
    if (!isStructure(cell)) return;
    cell._landedByBoardGravity = undefined;
    cell._boardGravityLandingChecked = undefined;
    cell._landedOnSkullByGravity = undefined;
    if (cell.type === ICE_TYPE) cell._boardIceDir = undefined;
  });
}

export function createBoardFlipRelayout(deps: BoardFlipRelayoutDeps): BoardFlipRelayout {
  const slotY = (row: number) => deps.cellPos(row, 0).y;

  // The player's own piece comes first when there is one. Layout places are matched to this list
  // by index, so one list has to serve the whole run.
  function turningPieces(): TurningPiece[] {
    return [deps.current(), deps.peer?.()].filter((piece) => piece?.obj) as TurningPiece[];
  }

  function turnedCells(): TurnedCell[] {
    const { rows } = deps;
    const grid = deps.grid();
    const cells: TurnedCell[] = [];
    // Holds the centre of each black hole that has spread over other cells. The centre has no
    // owner itself, so this is how it is told from an ordinary cell and grouped with the cells
    // that point to it.
    const grownHoles = new Set(grid.flatMap((line) => line.map((cell) => cell?._blackHoleOwner)));
    // The top of the board becomes its bottom.
    forEachCell(grid, (cell, row, col) => {
      const hole = cell._blackHoleOwner ?? (grownHoles.has(cell) ? cell : null);
      const structure = isStructure(cell);
      cells.push({ cell, row: rows - 1 - row, col: deps.cols() - 1 - col, structure, hole });
    });
    return cells;
  }

  function turnedPiece({ obj, row, col }: TurningPiece): TurnedPiece {
    const lastRow = deps.rows - 1;
    // The row comes from the height at which the piece is seen after the turn. With slot 0 at
    // height 6 and the piece at 3, the result is row 3; the tolerance keeps a rounded 2.9999999
    // from becoming row 2.
    const seenRow = Math.floor(slotY(0) - obj.position.y + ROW_TOLERANCE);
    return {
      row: Math.min(lastRow, Math.max(0, seenRow)),
      col: deps.cols() - 1 - col,
      turnedRow: lastRow - row,
    };
  }

  // Rows are exchanged inside the existing array: the session takes a different grid object for a
  // new board and would reset itself.
  function writeGrid(layout: TurnedLayout): void {
    const grid = deps.grid();
    layout.grid.forEach((line, row) => {
      grid[row] = line;
    });
    resolveAuthoredLevelGravity({ grid, rows: deps.rows, cols: deps.cols() });
    forEachCell(grid, (cell, row, col) => {
      // Loose blocks only: the design's gravity was settled by the call above, and its cells are
      // not moved here.
      if (isStructure(cell)) return;
      if (!cell.fixed && cell.kind !== 'black_hole') cell.gravity = true;
      const slot = deps.cellPos(row, col);
      cell.obj.position.x = slot.x;
      // A block above its slot keeps its height and falls from there; one below is lifted, so that
      // none has to rise. For a slot at 2, a block at 5 stays at 5 and one at 1 goes to 2.
      cell.obj.position.y = Math.max(cell.obj.position.y, slot.y);
    });
  }

  function placePieces(pieces: readonly TurningPiece[], { pieces: places }: TurnedLayout): void {
    const own = deps.current();
    pieces.forEach((turning, index) => {
      const piece = turning as FallingPiece;
      const { row, col, floorRow } = places[index];
      piece.row = row;
      piece.col = col;
      piece._boardFlipReservedFloorRow = floorRow ?? undefined;
      piece._boardFlipReservedFloorCol = floorRow === null ? undefined : col;
      // Only x snaps to the new column. The height stays as the turn left it, so the piece doesn't
      // jump.
      piece.vy = piece.obj.position.y;
      piece.obj.position.x = deps.cellPos(row, col).x;
      // The fields below are missing from TurningPiece, so a partner's piece must not reach them.
      if (piece !== own) return;
      piece.lockTimer = 0;
      piece.fastDrop = false;
      piece.forceDrop = false;
      piece.landImmediatelyOnBlock = false;
    });
  }

  function markLandings(): void {
    const grid = deps.grid();
    forgetStructureLandings(grid);
    forEachCell(grid, (cell, row, col) => {
      if (isStructure(cell) || cell.fixed || cell._editorStructuralObstacle) return;
      deps.markLanding(cell, row, col);
    });
  }

  // Has to run after gravity, when each cell has its final row. Design cells are included, so a
  // design that went down is seen falling as well.
  function scheduleFastFall(): void {
    const startedAt = deps.now?.() ?? 0;
    forEachCell(deps.grid(), (cell, row) => {
      const fromY = cell.obj.position.y;
      if (Math.abs(fromY - slotY(row)) <= SLOT_TOLERANCE) return;
      cell._boardFlipFall = { startedAt, fromY, durationMs: BOARD_FLIP_FALL_DURATION_MS };
    });
  }

  return {
    run(progress) {
      // Checked before anything changes, so that a missing function still leaves a turn that can
      // be undone.
      for (const name of REQUIRED) {
        if (typeof deps[name] !== 'function') throw new Error(`Board flip requires ${name}()`);
      }
      const { rows, dropRows = BOARD_FLIP_DROP_ROWS } = deps;
      const pieces = turningPieces();
      const board = { rows, cols: deps.cols(), cells: turnedCells(), pieces: pieces.map(turnedPiece) };
      // The drop is held between 0 and the board's height: a board of 3 rows turns the default 4
      // into 3.
      const layout = layOutTurnedBoard(board, Math.min(rows, Math.max(0, dropRows)));

      progress.committed = true;
      writeGrid(layout);
      placePieces(pieces, layout);
      deps.rotateBoardEffects?.();
      markLandings();
      deps.markMotion();
      deps.applyGravity({ blockers: layout.blockers });
      progress.gravityApplied = true;
      deps.protectCoveredSkulls?.();
      // Repeated because gravity may have marked design cells as landed again, and the match must
      // not see that.
      forgetStructureLandings(deps.grid());
      scheduleFastFall();
      progress.fastFallScheduled = true;
      deps.pendingBoardMatch();
    },
    recover(progress) {
      // Each step fails on its own: the error is logged and the next step still runs, so the board
      // gets as far as it can.
      const attempt = (step: string, run: () => unknown) => {
        try {
          run();
        } catch (error) {
          console.error(`Board flip ${step} recovery failed`, error);
        }
      };
      // The layout of the failed run is not at hand here, so gravity works without blockers.
      if (!progress.gravityApplied) attempt('gravity', () => deps.applyGravity({ blockers: [] }));
      attempt('Skull protection', () => deps.protectCoveredSkulls?.());
      if (!progress.fastFallScheduled) attempt('fall', scheduleFastFall);
      attempt('motion', () => deps.markMotion());
      attempt('match', () => deps.pendingBoardMatch());
    },
  };
}
