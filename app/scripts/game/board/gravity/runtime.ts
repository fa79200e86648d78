/*
 * Connects the grid compaction to the rest of the game. Both entry points go through one helper,
 * which reads the current grid and width, runs the compaction with landing callbacks, and reports
 * motion once if something moved. A normal fall respects blockers and arms the landing sound of
 * pushed cells; an earthquake does neither.
 */
import type { BoardCell, GravityBlocker, Grid } from '../types';
import { compactBoardGravity, type GravityMove } from './gravity';

export interface BoardGravityRuntimeDeps {
  grid(): Grid;
  /**
   * Taken as a plain number, while the grid and the column count are asked for again on each run.
   */
  rows: number;
  cols(): number;
  /** Slots covered by a piece that a versus rival sent over. */
  invasionBlockers(): readonly GravityBlocker[];
  /** The heat of a cell belongs to the slot it leaves. */
  beforeMove(cell: BoardCell): void;
  markLanding(cell: BoardCell, row: number, col: number): void;
  addAnvilFallStrength(cell: BoardCell, rows: number): void;
  markMotion(): void;
}

export interface GravityOptions {
  blockers?: readonly GravityBlocker[];
}

export interface BoardGravityRuntime {
  /** Answers whether anything moved. */
  apply(options?: GravityOptions): boolean;
  applyEarthquake(): boolean;
}

export function createBoardGravityRuntime(deps: BoardGravityRuntimeDeps): BoardGravityRuntime {
  const beforeMove: GravityMove = (cell) => deps.beforeMove(cell);

  // Runs when the cell is already in its new slot but not yet cleared from the old one, so the
  // grid briefly holds it twice. Rows count downwards, so toRow - fromRow is the height fallen.
  const afterShake: GravityMove = (cell, fromRow, toRow, col) => {
    deps.markLanding(cell, toRow, col);
    if (cell.kind === 'anvil') deps.addAnvilFallStrength(cell, toRow - fromRow);
  };

  const afterFall: GravityMove = (cell, fromRow, toRow, col) => {
    afterShake(cell, fromRow, toRow, col);
    if (cell._watchPushedLanding) cell._pushedLandSoundPending = true;
  };

  function compact(earthquake: boolean, blockers: readonly GravityBlocker[] | undefined): boolean {
    const moved = compactBoardGravity({
      grid: deps.grid(),
      rows: deps.rows,
      cols: deps.cols(),
      blockers,
      earthquake,
      beforeMove,
      afterPlace: earthquake ? afterShake : afterFall,
    });
    // Reported after the whole pass, and not when nothing moved, since marking motion makes a
    // settle gate wait anew.
    if (moved) deps.markMotion();
    return moved;
  }

  return {
    apply({ blockers = [] } = {}) {
      const invaders = deps.invasionBlockers();
      // Joins the lists in a new array, leaving the caller's untouched. A rival's piece thus acts
      // as ground like any other blocker.
      return compact(false, invaders.length > 0 ? [...blockers, ...invaders] : blockers);
    },
    applyEarthquake: () => compact(true, undefined),
  };
}
