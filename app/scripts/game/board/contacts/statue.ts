import type { BoardCell, GridSlot } from '../types';

export interface StatueContactDeps {
  cursedStatueShield(): number;
  cursedStatueCanWake(row: number, col: number, above: BoardCell): boolean;
  refreshCursedStatueTexture(statue: BoardCell): void;
}

/** Wakes the cursed statue in this slot, if there is one that may wake, under the cell that came down on it. */
export function wakeCursedStatue(
  statue: GridSlot | undefined,
  row: number,
  col: number,
  above: BoardCell,
  deps: StatueContactDeps,
): void {
  if (statue?.kind !== 'cursed_statue' || statue._cursePending || statue._curseActive) return;
  if (deps.cursedStatueShield() > 0 || !deps.cursedStatueCanWake(row, col, above)) return;
  statue._curseActive = true;
  statue._curseElapsedMs = 0;
  try {
    deps.refreshCursedStatueTexture(statue);
  } catch {
    // Awake, whatever its face shows.
  }
}
