/*
 * Changes the settings of blocks that already stand on the board: the size of a black hole, the
 * interval of a clock and the colour of bricks. Each setter first checks that editing is allowed,
 * that the cell holds the right type and, for size and interval, that the value is permitted.
 * Accepted changes go through writeCells, so one call makes at most one undo step. False means
 * that nothing was written; true can also mean that the value was there already.
 */
import { BOARD_FLIP_INTERVALS } from '../../game/blocks/board-flip/timing';
import type { BlockType } from '../../game/board/types';
import { authoredCellDetails } from '../../rules/authored-cell';
import { editorCellType } from '../../rules/authored-cell-rules';
import {
  BLACK_HOLE_BLOCK_TYPE,
  BOARD_FLIP_TYPE,
  blockIndexToId,
  isBrickBlockType,
} from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { normalizeBrickColor } from '../../rules/brick-colors';
import { editorBlackHoleFits } from '../board/black-hole-layout';
import { brickDetailsOf } from '../board/cell-values';
import type { EditorBoard, EditorCell } from '../document/types';
import type { BlockDetails } from '../drag/types';
import { cellKey } from '../grid/cells';
import { type CellEditPorts, recoloured, valueInCell, writeCells } from './cell-edits';

export type ClockInterval = number | 'random';

export interface CellDetailDeps extends CellEditPorts {
  readonly state: { readonly visibleCols: number };
  /** Of the selection that the cell belongs to; empty when it belongs to none. */
  selectionPositions(cell: HTMLElement): string[];
  setBrickColorPreference(type: BlockType, color: string): void;
  rememberRecentBlock(type: BlockType, details: BlockDetails | null): void;
}

/** The three kinds of block that have a setting of their own. A setter answers false when it refuses. */
export interface CellDetailSetters {
  maxBlackHoleSize(cell: HTMLElement): number;
  setBlackHoleSize(cell: HTMLElement, size: number): boolean;
  setClockInterval(cell: HTMLElement, value: ClockInterval): boolean;
  /** Of all bricks that are selected together with this one. */
  setBrickColor(cell: HTMLElement, color: string): boolean;
}

/**
 * Missing details, a missing size and a size that isn't a number all count as 1, because both NaN
 * and 0 fall through to it.
 */
export const storedBlackHoleSize = (value: EditorCell | undefined): number =>
  Number(authoredCellDetails(value)?.blackHoleSize) || 1;

export function createCellDetailSetters(deps: CellDetailDeps): CellDetailSetters {
  const typeIn = (cell: HTMLElement) => editorCellType(valueInCell(deps, cell));
  // The type is read from the board at each call, so a cell whose block has changed in the
  // meantime is refused.
  const mayEdit = (cell: HTMLElement, type: BlockType) => !deps.isReadOnly() && typeIn(cell) === type;

  // Grows from 1 and stops at the first size that doesn't fit. If 2 and 3 fit and 4 doesn't, the
  // answer is 3 and nothing larger is tried. Size 1 is taken for granted, so the result is never
  // below it.
  function maxBlackHoleSize(cell: HTMLElement): number {
    const { visibleCols } = deps.state;
    const bound = Math.min(BOARD_ROWS, visibleCols);
    const cells = deps.boardCells();
    let size = 1;
    while (size < bound && editorBlackHoleFits(cells, cellKey(cell), size + 1, BOARD_ROWS, visibleCols))
      size++;
    return size;
  }

  return {
    maxBlackHoleSize,

    setBlackHoleSize(cell, size) {
      if (!mayEdit(cell, BLACK_HOLE_BLOCK_TYPE)) return false;
      // Refuses 2.5 and NaN before any comparison, then measures the size against the board as it
      // is now.
      if (!Number.isInteger(size) || size < 1 || size > maxBlackHoleSize(cell)) return false;
      // Accepted without a write, so that choosing the present size leaves no undo step behind.
      if (size === storedBlackHoleSize(valueInCell(deps, cell))) return true;
      writeCells(deps, {
        [cellKey(cell)]: { type: blockIndexToId(BLACK_HOLE_BLOCK_TYPE), blackHoleSize: size },
      });
      return true;
    },

    setClockInterval(cell, value) {
      if (!mayEdit(cell, BOARD_FLIP_TYPE)) return false;
      // 'random' is allowed by name; a number must be one of the listed intervals.
      if (value !== 'random' && !BOARD_FLIP_INTERVALS.includes(value)) return false;
      writeCells(deps, {
        [cellKey(cell)]: { type: blockIndexToId(BOARD_FLIP_TYPE), boardFlipIntervalMs: value },
      });
      return true;
    },

    setBrickColor(cell, color) {
      const anchorType = typeIn(cell);
      if (deps.isReadOnly() || !isBrickBlockType(anchorType)) return false;
      const brickColor = normalizeBrickColor(color);
      const cells = deps.boardCells();
      const selection = deps.selectionPositions(cell);
      const types = new Set<BlockType>();
      const changes: EditorBoard = {};
      // Without a selection the cell stands for itself. Selected positions that are empty or hold
      // something other than a brick are passed over.
      for (const position of selection.length > 0 ? selection : [cellKey(cell)]) {
        const value = cells[position];
        const brick = brickDetailsOf(value);
        if (value === undefined || !brick) continue;
        // Noted even if the brick has this colour already, so the choice is still remembered when
        // nothing changes on the board.
        types.add(editorCellType(value));
        if (brick.brickColor !== brickColor) changes[position] = recoloured(value, brickColor);
      }
      // Once for each type and not for each brick: three bricks of two types make two entries.
      for (const type of types) {
        deps.setBrickColorPreference(type, brickColor);
        deps.rememberRecentBlock(type, { brickColor });
      }
      // The loop above does the remembering, so this call only sets what was dragged last.
      deps.setLastDragged(anchorType, { details: { brickColor }, remember: false });
      // writeCells pushes history even for an empty set of changes, which would leave an undo step
      // that does nothing.
      if (Object.keys(changes).length > 0) writeCells(deps, changes);
      return true;
    },
  };
}
