import { isBoardCollectibleType, MISTERY_TYPE, PORTAL_TYPE } from '../../../rules/block-table';
import type { BoardCell, Grid, GridSlot } from '../../board/types';

/** Play time that an awake statue needs for a curse. */
export const CURSED_STATUE_CURSE_INTERVAL_MS = 30000;
/** What each active Contained Curse card adds to it. */
export const CURSED_STATUE_DELAY_PER_CARD_MS = 5000;

export const cursedStatueCurseIntervalMs = (
  delayCards: number,
  baseIntervalMs = CURSED_STATUE_CURSE_INTERVAL_MS,
  delayPerCardMs = CURSED_STATUE_DELAY_PER_CARD_MS,
): number => baseIntervalMs + (Math.max(0, delayCards) || 0) * delayPerCardMs;

export interface CursedStatueRulesDeps {
  getGrid(): Grid;
  /** Gives the statue the face of its present state. */
  refreshTexture(statue: BoardCell): void;
}

export interface CursedStatueRules {
  /** Whether a curse can turn the cell into a statue. */
  eligibleTarget(cell: GridSlot | undefined): boolean;
  /** How many neighbours of the slot a statue there could curse. */
  spreadPotential(row: number, col: number): number;
  /** Whether the cell weighs on what is below it. */
  hasPressure(cell: GridSlot | undefined): boolean;
  /** Whether the statue in this slot has weight on it and someone to curse. */
  canWake(row: number, col: number, above?: GridSlot): boolean;
  /** Puts every statue to sleep that could not wake now. */
  deactivateUnsupported(): void;
}

/** Up, down, left and right. */
export const STATUE_NEIGHBOURS = [
  [-1, 0],
  [1, 0],
  [0, -1],
  [0, 1],
] as const;

const CURSE_PROOF_KINDS: ReadonlySet<unknown> = new Set([
  'brick',
  'steel',
  'lava',
  'woodencrate',
  'cursed_statue',
  'anvil',
  'steampunk_gear',
]);

export function createCursedStatueRules(deps: CursedStatueRulesDeps): CursedStatueRules {
  const cellAt = (row: number, col: number): GridSlot => deps.getGrid()[row]?.[col] ?? null;

  function eligibleTarget(cell: GridSlot | undefined): boolean {
    if (!cell || cell.fixed || CURSE_PROOF_KINDS.has(cell.kind)) return false;
    const { type } = cell;
    if (type === undefined || !Number.isInteger(type) || type < 0) return false;
    return type !== MISTERY_TYPE && !isBoardCollectibleType(type);
  }

  function spreadPotential(row: number, col: number): number {
    let targets = 0;
    for (const [down, right] of STATUE_NEIGHBOURS) {
      if (eligibleTarget(cellAt(row + down, col + right))) targets++;
    }
    return targets;
  }

  // Portals float, and items wait to be picked up.
  const hasPressure = (cell: GridSlot | undefined): boolean =>
    Boolean(cell) && cell?.type !== PORTAL_TYPE && !isBoardCollectibleType(cell?.type);

  function canWake(row: number, col: number, above: GridSlot = cellAt(row - 1, col)): boolean {
    if (!hasPressure(above)) return false;
    return (
      eligibleTarget(above) ||
      eligibleTarget(cellAt(row + 1, col)) ||
      eligibleTarget(cellAt(row, col - 1)) ||
      eligibleTarget(cellAt(row, col + 1))
    );
  }

  function sleep(statue: BoardCell): void {
    const wasAwake = statue._curseActive;
    statue._curseActive = false;
    statue._curseElapsedMs = 0;
    if (!wasAwake) return;
    try {
      deps.refreshTexture(statue);
    } catch {
      // Asleep, whatever its face shows.
    }
  }

  return {
    eligibleTarget,
    spreadPotential,
    hasPressure,
    canWake,
    deactivateUnsupported() {
      const grid = deps.getGrid();
      for (let row = 0; row < grid.length; row++) {
        for (let col = 0; col < grid[row].length; col++) {
          const statue = grid[row][col];
          if (statue?.kind !== 'cursed_statue' || statue._curseCasting || statue._cursePending) continue;
          if (!canWake(row, col)) sleep(statue);
        }
      }
    },
  };
}
