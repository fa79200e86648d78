import type { BoardCell, Grid, GridPosition } from '../../board/types';
import {
  BLACK_HOLE_INTERVAL_MS,
  BLACK_HOLE_WARNING_MS,
  type BlackHoleBounds,
  blackHoleGrowthTarget,
  blackHoleSquare,
  clampBlackHoleBounds,
  compareBlackHoles,
  isInBlackHoleBounds,
  resizedBlackHoleBounds,
} from './bounds';
import { type BlackHoleState, blackHolePulsePlan, touchesOtherBlackHole } from './plan';

export interface BlackHoleConsumption {
  /** The hole claims the slot for itself. */
  growth: boolean;
  /** It takes the size that the level gave it; nobody sees this happen. */
  initial: boolean;
  core: BoardCell;
  bounds: BlackHoleBounds;
}

type Resized = (core: BoardCell, previous: BlackHoleBounds, next: BlackHoleBounds) => void;

export interface BlackHoleFieldDeps {
  getGrid(): Grid;
  getRows(): number;
  getCols(): number;
  /** The cell is about to leave the board for the hole. */
  consume(cell: BoardCell, row: number, col: number, consumption: BlackHoleConsumption): void;
  /** Makes the cell of a claimed slot. */
  createSegment(row: number, col: number, core: BoardCell): BoardCell;
  removeSegment?(cell: BoardCell, row: number, col: number): void;
  /** The cell has left the board: it flies into the square. */
  onAbsorb?(cell: BoardCell, row: number, col: number, core: BoardCell, bounds: BlackHoleBounds): void;
  onGrow?: Resized;
  onShrink?: Resized;
  onInitialize?(core: BoardCell, bounds: BlackHoleBounds): void;
  /** A card has set the hole back. */
  onStabilize?(core: BoardCell, bounds: BlackHoleBounds): void;
  onWarning?(core: BoardCell, secondsLeft: number): void;
  onPulse?(core: BoardCell, swallowed: number): void;
  settleBoard?(): void;
}

/** The holes of the board: what they hold, when they pulse, and what that does. */
export interface BlackHoleField {
  /** Once per frame. */
  update(deltaSeconds?: number): void;
  /** Shrinks every hole by one and starts its counters anew. False without a hole. */
  reduce(): boolean;
  /** Forgets the holes and leaves the board alone. */
  clear(): void;
  /** Follows a board that was turned by 180 degrees. */
  rotate180(): void;
  /** Follows a board that was changed by others. */
  syncCores(): void;
  /** Makes a core on the board the described hole. Its clock goes on, unless that one has eaten or changed its size. */
  adopt(core: BoardCell, told: ToldBlackHole): void;
  /** Every core with its live state, the longest known first. */
  states(): [core: BoardCell, state: BlackHoleState][];
}

/** A hole of another game's board. */
export type ToldBlackHole = Pick<BlackHoleState, 'row' | 'col' | 'absorbed' | 'bounds'>;

interface Claim extends GridPosition {
  core: BoardCell;
  size: number;
}

export function createBlackHoleField(deps: BlackHoleFieldDeps): BlackHoleField {
  const holes = new Map<BoardCell, BlackHoleState>();
  const onBoard = new Set<BoardCell>();
  const maxSize = () => Math.min(deps.getRows(), deps.getCols());

  /** Cells of holes; all others are passed over. */
  function eachHoleCell(visit: (cell: BoardCell, row: number, col: number) => void): void {
    const grid = deps.getGrid();
    for (let row = 0; row < grid.length; row++) {
      for (let col = 0; col < grid[row].length; col++) {
        const cell = grid[row][col];
        if (cell?.kind === 'black_hole') visit(cell, row, col);
      }
    }
  }

  function releaseSegment(segment: BoardCell, row: number, col: number): void {
    deps.removeSegment?.(segment, row, col);
    deps.getGrid()[row][col] = null;
  }

  /** Gives back the claimed cells outside the hole's square. */
  function trimSegments(core: BoardCell, bounds: BlackHoleBounds): boolean {
    let trimmed = false;
    eachHoleCell((cell, row, col) => {
      if (cell._blackHoleOwner !== core || isInBlackHoleBounds(bounds, row, col)) return;
      releaseSegment(cell, row, col);
      trimmed = true;
    });
    return trimmed;
  }

  function claimSlot(core: BoardCell, row: number, col: number, initial: boolean, bounds: BlackHoleBounds) {
    const grid = deps.getGrid();
    const cell = grid[row][col];
    if (cell === core || (cell && cell._blackHoleOwner === core)) return;
    if (cell) deps.consume(cell, row, col, { growth: true, initial, core, bounds });
    grid[row][col] = deps.createSegment(row, col, core);
    if (cell && !initial) deps.onAbsorb?.(cell, row, col, core, bounds);
  }

  function claimSquare(core: BoardCell, bounds: BlackHoleBounds, initial: boolean): void {
    for (let row = bounds.top; row <= bounds.bottom; row++) {
      for (let col = bounds.left; col <= bounds.right; col++) claimSlot(core, row, col, initial, bounds);
    }
  }

  /** One size up. False when the board or another hole is in the way. */
  function grow(core: BoardCell, state: BlackHoleState, initial = false): boolean {
    const size = state.size + 1;
    if (size > maxSize()) return false;
    const previous = state.bounds;
    const next = resizedBlackHoleBounds(state, size, previous, deps.getRows(), deps.getCols());
    if (touchesOtherBlackHole(next, deps.getGrid(), (owner) => owner === core)) return false;
    claimSquare(core, next, initial);
    state.size = size;
    state.bounds = next;
    state.absorbed = 0;
    if (!initial) {
      deps.onGrow?.(core, previous, next);
      deps.settleBoard?.();
    }
    return true;
  }

  function swallow(
    cell: BoardCell,
    row: number,
    col: number,
    core: BoardCell,
    { bounds }: BlackHoleState,
  ): void {
    deps.consume(cell, row, col, { growth: false, initial: false, core, bounds });
    deps.getGrid()[row][col] = null;
    deps.onAbsorb?.(cell, row, col, core, bounds);
  }

  function swallowHole(other: BoardCell, core: BoardCell, state: BlackHoleState): void {
    eachHoleCell((cell, row, col) => {
      if (cell === other) swallow(cell, row, col, core, state);
      else if (cell._blackHoleOwner === other) releaseSegment(cell, row, col);
    });
    holes.delete(other);
  }

  function pulse(core: BoardCell, state: BlackHoleState): void {
    const grid = deps.getGrid();
    const plan = blackHolePulsePlan(core, state, holes, grid, deps.getRows(), deps.getCols());
    for (const { row, col } of plan.targets) swallow(grid[row][col] as BoardCell, row, col, core, state);
    for (const other of plan.otherHoles) swallowHole(other, core, state);
    state.absorbed += plan.targets.length;
    state.elapsedMs = 0;
    const swallowed = plan.targets.length + plan.otherHoles.size;
    deps.onPulse?.(core, swallowed);
    if (state.absorbed >= blackHoleGrowthTarget(state.size)) grow(core, state);
    for (let step = 0; step < plan.otherHoles.size; step++) grow(core, state);
    if (swallowed > 0) deps.settleBoard?.();
  }

  /** Takes the hole's square along with its core. True when the board has cut it. */
  function follow(core: BoardCell, state: BlackHoleState, row: number, col: number): boolean {
    const [down, right] = [row - state.row, col - state.col];
    const rows = deps.getRows();
    const cols = deps.getCols();
    const { top, left, bottom } = state.bounds;
    if (down === 0 && right === 0 && bottom < rows && state.bounds.right < cols) return false;
    state.row = row;
    state.col = col;
    const moved = blackHoleSquare(top + down, left + right, state.bounds.size);
    const kept = clampBlackHoleBounds(moved, rows, cols);
    if (kept.size >= state.size) {
      state.bounds = moved;
      return false;
    }
    const previous = state.bounds;
    state.size = kept.size;
    state.bounds = resizedBlackHoleBounds(state, kept.size, kept, rows, cols);
    deps.onShrink?.(core, previous, state.bounds);
    return true;
  }

  function register(core: BoardCell, row: number, col: number): void {
    holes.set(core, { row, col, size: 1, absorbed: 0, elapsedMs: 0, bounds: blackHoleSquare(row, col, 1) });
  }

  function growToAuthoredSize({ core, size }: Claim): boolean {
    const state = holes.get(core) as BlackHoleState;
    const wanted = Math.min(size, maxSize());
    while (state.size < wanted && grow(core, state, true));
    deps.onInitialize?.(core, state.bounds);
    return state.size > 1;
  }

  function syncCores(): void {
    const claims: Claim[] = [];
    const cut: BoardCell[] = [];
    let changed = false;
    onBoard.clear();
    eachHoleCell((core, row, col) => {
      if (core._blackHoleSegment) return;
      onBoard.add(core);
      const state = holes.get(core);
      if (state) {
        if (follow(core, state, row, col)) cut.push(core);
        return;
      }
      register(core, row, col);
      const size = core._blackHoleInitialSize ?? 1;
      delete core._blackHoleInitialSize;
      if (size > 1) claims.push({ core, row, col, size });
    });
    for (const core of holes.keys()) if (!onBoard.has(core)) holes.delete(core);

    eachHoleCell((cell, row, col) => {
      if (!cell._blackHoleSegment || (cell._blackHoleOwner && holes.has(cell._blackHoleOwner))) return;
      releaseSegment(cell, row, col);
      changed = true;
    });
    for (const core of cut) {
      if (trimSegments(core, (holes.get(core) as BlackHoleState).bounds)) changed = true;
    }
    // Every core is known by now, so that none is taken for another's square.
    for (const claim of claims.sort(compareBlackHoles)) if (growToAuthoredSize(claim)) changed = true;
    if (changed) deps.settleBoard?.();
  }

  /** Announces each whole second of the last stretch. */
  function warn(core: BoardCell, before: number, now: number): void {
    if (now < BLACK_HOLE_INTERVAL_MS - BLACK_HOLE_WARNING_MS) return;
    if (Math.floor(before / 1000) === Math.floor(now / 1000)) return;
    deps.onWarning?.(core, Math.ceil((BLACK_HOLE_INTERVAL_MS - now) / 1000));
  }

  return {
    update(deltaSeconds = 0) {
      syncCores();
      if (holes.size === 0) return;
      const elapsed = (Math.max(0, deltaSeconds) || 0) * 1000;
      const due: [BoardCell, BlackHoleState][] = [];
      for (const [core, state] of holes) {
        const before = state.elapsedMs;
        state.elapsedMs += elapsed;
        if (state.elapsedMs >= BLACK_HOLE_INTERVAL_MS) due.push([core, state]);
        else warn(core, before, state.elapsedMs);
      }
      due.sort(([, a], [, b]) => compareBlackHoles(a, b));
      // A stronger one may have swallowed it just now.
      for (const [core, state] of due) if (holes.has(core)) pulse(core, state);
    },
    reduce() {
      syncCores();
      if (holes.size === 0) return false;
      let shrunk = false;
      for (const [core, state] of holes) {
        state.absorbed = 0;
        state.elapsedMs = 0;
        const previous = state.bounds;
        deps.onStabilize?.(core, previous);
        if (state.size === 1) continue;
        state.size--;
        state.bounds = resizedBlackHoleBounds(state, state.size, previous, deps.getRows(), deps.getCols());
        trimSegments(core, state.bounds);
        deps.onShrink?.(core, previous, state.bounds);
        shrunk = true;
      }
      if (shrunk) deps.settleBoard?.();
      return true;
    },
    clear: () => holes.clear(),
    rotate180() {
      const [lastRow, lastCol] = [deps.getRows() - 1, deps.getCols() - 1];
      for (const state of holes.values()) {
        state.row = lastRow - state.row;
        state.col = lastCol - state.col;
        const { bottom, right, size } = state.bounds;
        state.bounds = blackHoleSquare(lastRow - bottom, lastCol - right, size);
      }
    },
    syncCores,
    adopt(core, { row, col, absorbed, bounds }) {
      const overlaps = touchesOtherBlackHole(bounds, deps.getGrid(), (owner) => owner === core);
      const square = overlaps ? blackHoleSquare(row, col, 1) : bounds;
      claimSquare(core, square, true);
      const known = holes.get(core);
      const isFed = known?.absorbed !== absorbed || known.size !== square.size;
      const elapsedMs = isFed ? 0 : known.elapsedMs;
      holes.set(core, { row, col, size: square.size, absorbed, elapsedMs, bounds: square });
    },
    states: () => [...holes],
  };
}
