/*
 * Breaks the player's placed blocks one row at a time, going down the board. `start` checks the
 * game state, picks the first row with a target and empties it at once; `update`, called per
 * frame, waits out the delay and empties the next such row further down. When none is left, the
 * clear lingers until the last break has had its time. All session methods share one `clear`
 * record, and null means that nothing runs.
 */
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { CoopCellChanges } from '../blocks/coop-cell-changes';
import type { BoardCell, Grid, SceneObject } from './types';

/** What the running game says at this moment. Every flag but `running` forbids the start. */
export interface BoardClearGameState {
  grid: Grid;
  running: boolean;
  paused: boolean;
  pendingAdvance: unknown;
  waitingForSpace: boolean;
  pendingCascade: boolean;
  xpDialogOpen: boolean;
  xpRewardQueued: boolean;
  xpDialogClosing: boolean;
  jackpotRoundActive: boolean;
  jackpotSequenceActive: unknown;
  potionUsePending: unknown;
  inventoryExchangeActive: boolean;
  messActive: boolean;
  currentIceSlide: unknown;
  currentPortalAnim: unknown;
  materialConversionActive: boolean;
}

/** A clear under way. */
export interface BoardClearState {
  /** The grid it works on: a clear doesn't follow the player to another board. */
  grid: Grid;
  /** The row cleared last. */
  row: number;
  lastRow: number;
  /** Since that row. */
  elapsedMs: number;
  lastUpdateMs: number;
}

export interface BoardClearDeps {
  readState(): BoardClearGameState;
  isStructuralObstacleCell(cell: BoardCell): boolean;
  hasPendingBoardResolution(): boolean;
  removeJokerForObject(object: SceneObject): void;
  removeMysteryForObject(object: SceneObject): void;
  clearLavaHeatBeforeRemoval(cell: BoardCell): void;
  killBlockEffect(object: SceneObject): void;
  coopCellChanges: Pick<CoopCellChanges, 'removing'>;
  playSound(): void;
  now(): number;
  rowDelayMs?: number;
  breakDurationMs: number;
}

export interface BoardClearSession {
  /** True when a clear began. */
  start(): boolean;
  /** True while a clear runs; `delta` in seconds. */
  update(delta: number): boolean;
  reset(): void;
  state(): BoardClearState | null;
  restore(saved: BoardClearState | null | undefined): void;
}

export interface BoardClearRuntime {
  session: BoardClearSession;
  /** Whether a clear removes the cell: what a player has placed, and no obstacle. */
  isTarget(cell: BoardCell | null | undefined): boolean;
}

/**
 * Everything but `grid` and `running` counts as an obstruction, so a field added to the state
 * blocks the start whenever it is truthy. An object counts just as `true` does.
 */
const forbidsStart = (state: BoardClearGameState): boolean => {
  const { grid: _, running, ...obstructions } = state;
  return !running || Object.values(obstructions).some(Boolean);
};

export function createBoardClearRuntime(deps: BoardClearDeps): BoardClearRuntime {
  // Type 0 is a valid block, so the type is tested as an integer from 0 up and not for truthiness.
  const isTarget = (cell: BoardCell | null | undefined): boolean =>
    Boolean(cell?._dropped && cell.obj) &&
    !cell?.fixed &&
    Number.isInteger(cell?.type) &&
    Number(cell?.type) >= 0 &&
    !deps.isStructuralObstacleCell(cell as BoardCell);
  return { session: createBoardClearSession(deps, isTarget), isTarget };
}

/** Removes the targets row by row from the top. Gravity goes on as usual meanwhile. */
export function createBoardClearSession(
  deps: BoardClearDeps,
  isTarget: BoardClearRuntime['isTarget'],
): BoardClearSession {
  const { rowDelayMs = 300 } = deps;
  let clear: BoardClearState | null = null;

  // Reads the grid afresh at each call, so blocks that fell below `from` in the meantime are still
  // found. A missing row counts as empty.
  function nextTargetRow(grid: Grid, from: number): number | null {
    for (let row = from; row < BOARD_ROWS; row++) {
      if (grid[row]?.some(isTarget)) return row;
    }
    return null;
  }

  function clearRow(grid: Grid, row: number): void {
    const slots = grid[row] ?? [];
    const targets = slots.flatMap((cell, col) => (cell && isTarget(cell) ? [{ cell, row, col }] : []));
    if (targets.length === 0) return;
    // Reported while the cells still stand in their slots; the loop below empties them.
    deps.coopCellChanges.removing(targets);
    for (const { cell, col } of targets) {
      // A running transformation would bring the block back.
      deps.removeJokerForObject(cell.obj);
      deps.removeMysteryForObject(cell.obj);
      deps.clearLavaHeatBeforeRemoval(cell);
      deps.killBlockEffect(cell.obj);
      // `slots` is the grid's own row, so this write changes the board.
      slots[col] = null;
    }
    deps.playSound();
  }

  return {
    start() {
      if (clear) return false;
      const state = deps.readState();
      if (forbidsStart(state) || deps.hasPendingBoardResolution()) return false;
      const { grid } = state;
      const row = nextTargetRow(grid, 0);
      if (row === null) return false;
      // Set before the first row is cleared, so `state()` already shows the clear to anything
      // called from `clearRow`.
      clear = { grid, row, lastRow: BOARD_ROWS - 1, elapsedMs: 0, lastUpdateMs: deps.now() };
      clearRow(grid, row);
      return true;
    },
    update(delta) {
      if (!clear) return false;
      const { grid, paused } = deps.readState();
      // The clear survives a pause without its clock being touched; afterwards `delta` keeps the
      // long gap from counting.
      if (paused) return false;
      if (grid !== clear.grid) {
        clear = null;
        return false;
      }
      const now = deps.now();
      // The smaller of frame time and clock time counts: a delta of 0.05 with 16 ms on the clock
      // adds 16, and a clock that went back adds 0.
      clear.elapsedMs += Math.max(0, Math.min(delta * 1000, now - clear.lastUpdateMs));
      clear.lastUpdateMs = now;
      const row = nextTargetRow(grid, clear.row + 1);
      if (row === null) {
        if (clear.elapsedMs >= deps.breakDurationMs) clear = null;
      } else if (clear.elapsedMs + 0.000001 >= rowDelayMs) {
        // The surplus is dropped: at 310 ms with a delay of 300, the next row waits a full 300
        // again. One update thus clears at most one row.
        clear.elapsedMs = 0;
        clear.row = row;
        clearRow(grid, row);
      }
      return true;
    },
    reset() {
      clear = null;
    },
    state: () => clear,
    restore(saved) {
      // The record is kept, not copied, and `update` writes to it. Its `grid` must be the very
      // object that `readState` returns, or the next unpaused update ends the clear.
      clear = saved ?? null;
    },
  };
}
