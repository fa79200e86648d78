import { isBoardCollectibleType, PORTAL_TYPE } from '../../rules/block-table';
import type { BoardCell, CascadeState, Grid, GridPosition, GridSlot, SceneObject } from '../board/types';

/** Blocks on top of a wooden crate that break it. */
const WOODEN_CRATE_LIMIT = 3;

export interface WoodenCrateCollapseDeps {
  grid(): Grid;
  running(): boolean;
  /** Active Reinforced Crate cards: each lets a crate bear one more. */
  resistance(): number;
  killBlock(obj: SceneObject): void;
  revealHiddenReward(row: number, col: number, cell: BoardCell, wasContainer: boolean): boolean;
  playBreakSound(): void;
  applyGravity(): unknown;
  resolvingCombo(): CascadeState | null;
  setResolvingCombo(value: CascadeState | null): void;
  newCascadeState(gained: number): CascadeState;
}

export interface WoodenCrateCollapse {
  countsAsWeight(cell: GridSlot | undefined): boolean;
  /** Blocks that weigh on the crate in this slot. */
  stackHeightAbove(row: number, col: number): number;
  /** Loosens everything above the slot, up to the first gap or black hole. */
  releaseStackAbove(row: number, col: number): void;
  /** Breaks the crates that bear too much. True when the turn has to wait for the board. */
  trigger(): boolean;
}

export function createWoodenCrateCollapse(deps: WoodenCrateCollapseDeps): WoodenCrateCollapse {
  const countsAsWeight = (cell: GridSlot | undefined): boolean =>
    Boolean(cell) &&
    cell?.kind !== 'woodencrate' &&
    cell?.type !== PORTAL_TYPE &&
    !isBoardCollectibleType(cell?.type);

  function stackHeightAbove(row: number, col: number): number {
    const grid = deps.grid();
    let height = 0;
    while (countsAsWeight(grid[row - 1 - height]?.[col])) height++;
    return height;
  }

  function releaseStackAbove(row: number, col: number): void {
    const grid = deps.grid();
    for (let above = row - 1; above >= 0; above--) {
      const cell = grid[above][col];
      if (!cell || cell.kind === 'black_hole') return;
      cell.fixed = false;
      cell.gravity = true;
    }
  }

  function overloadedCrates(): (GridPosition & { crate: BoardCell })[] {
    const limit = WOODEN_CRATE_LIMIT + deps.resistance();
    return deps
      .grid()
      .flatMap((cells, row) =>
        cells.flatMap((crate, col) =>
          crate?.kind === 'woodencrate' && stackHeightAbove(row, col) >= limit ? [{ row, col, crate }] : [],
        ),
      );
  }

  return {
    countsAsWeight,
    stackHeightAbove,
    releaseStackAbove,
    trigger() {
      if (!deps.running()) return false;
      const crates = overloadedCrates();
      if (crates.length === 0) return false;
      for (const { row, col, crate } of crates) {
        const grid = deps.grid();
        if (grid[row][col] !== crate) continue;
        releaseStackAbove(row, col);
        deps.killBlock(crate.obj);
        if (!deps.revealHiddenReward(row, col, crate, true)) grid[row][col] = null;
      }
      deps.playBreakSound();
      deps.applyGravity();
      if (!deps.resolvingCombo()) deps.setResolvingCombo(deps.newCascadeState(0));
      return true;
    },
  };
}
