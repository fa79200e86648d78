import type { BoardCell, Grid, GridPosition, GridSlot } from '../../board/types';
import {
  type BlackHoleBounds,
  blackHoleGrowthTarget,
  blackHolePerimeter,
  compareBlackHoles,
  resizedBlackHoleBounds,
} from './bounds';

/** One hole. Its core's cell record is its identity. */
export interface BlackHoleState extends GridPosition {
  size: number;
  /** Cells swallowed since it last grew. */
  absorbed: number;
  /** Play time since its last pulse. */
  elapsedMs: number;
  bounds: BlackHoleBounds;
}

export type BlackHoles = ReadonlyMap<BoardCell, BlackHoleState>;

export interface BlackHolePulsePlan {
  /** What the hole swallows, in ring order. */
  targets: GridPosition[];
  /** Cores of the weaker holes that it swallows whole. */
  otherHoles: Set<BoardCell>;
}

/** The core that a cell belongs to, if it is part of a hole. */
export const blackHoleCoreOf = (cell: GridSlot | undefined): BoardCell | null =>
  cell?.kind === 'black_hole' ? (cell._blackHoleSegment && cell._blackHoleOwner) || cell : null;

export function blackHolePulsePlan(
  core: BoardCell,
  state: BlackHoleState,
  cores: BlackHoles,
  grid: Grid,
  rows: number,
  cols: number,
): BlackHolePulsePlan {
  const plan: BlackHolePulsePlan = { targets: [], otherHoles: new Set() };
  for (const at of blackHolePerimeter(state.bounds, rows, cols)) {
    const cell = grid[at.row][at.col];
    if (!cell) continue;
    const owner = blackHoleCoreOf(cell);
    if (!owner) {
      plan.targets.push(at);
      continue;
    }
    const other = cores.get(owner);
    if (owner !== core && other && compareBlackHoles(state, other) < 0) plan.otherHoles.add(owner);
  }
  return plan;
}

/** Whether the square holds a cell of a hole that isn't among these cores. */
export function touchesOtherBlackHole(
  bounds: BlackHoleBounds,
  grid: Grid,
  isOwn: (core: BoardCell) => boolean,
): boolean {
  for (let row = bounds.top; row <= bounds.bottom; row++) {
    for (let col = bounds.left; col <= bounds.right; col++) {
      const owner = blackHoleCoreOf(grid[row][col]);
      if (owner && !isOwn(owner)) return true;
    }
  }
  return false;
}

/** The square that the hole will hold after its next pulse, if the board stays as it is. */
export function blackHoleGrowthPreview(
  core: BoardCell,
  state: BlackHoleState,
  cores: BlackHoles,
  grid: Grid,
  rows: number,
  cols: number,
): BlackHoleBounds {
  const { targets, otherHoles } = blackHolePulsePlan(core, state, cores, grid, rows, cols);
  const isOwn = (owner: BoardCell) => owner === core || otherHoles.has(owner);
  const isFull = state.absorbed + targets.length >= blackHoleGrowthTarget(state.size);
  let bounds = state.bounds;
  for (let steps = otherHoles.size + Number(isFull); steps > 0; steps--) {
    if (bounds.size >= Math.min(rows, cols)) break;
    const next = resizedBlackHoleBounds(state, bounds.size + 1, bounds, rows, cols);
    if (touchesOtherBlackHole(next, grid, isOwn)) break;
    bounds = next;
  }
  return bounds;
}
