import { ANVIL_TYPE, BOMB_TYPE, ICE_TYPE } from '../../../rules/block-table';
import {
  LAVA_HEAT_BOMB_PULSES_TO_BURN,
  LAVA_HEAT_ICE_PULSES_TO_BURN,
  LAVA_HEAT_INTERVAL_MS,
  LAVA_HEAT_STANDARD_PULSES_TO_BURN,
} from '../../../rules/board-tuning';
import type { GravityOptions } from '../../board/gravity/runtime';
import type {
  BoardCell,
  CascadeState,
  GravityBlocker,
  Grid,
  GridPosition,
  GridSlot,
  SceneObject,
} from '../../board/types';
import type { FallingPiece } from '../../piece/types';
import type { RevealHiddenReward } from '../bomb/blast';

export interface LavaHeatControllerDeps {
  running(): boolean;
  paused(): boolean;
  current(): FallingPiece | null;
  earthquakeActive(): boolean;
  /** An earthquake waits for a bomb blast to end. */
  bombEarthquakeQueued(): boolean;
  /** Play time since the last pulse. Stored modulo the interval, so a full interval must not be written. */
  heatElapsedMs(): number;
  setHeatElapsedMs(ms: number): void;
  grid(): Grid;
  /** Active Lava Insulator cards: each lets everything bear one pulse more. */
  lavaResist(): number;
  spawnSizzle(
    lavaRow: number,
    col: number,
    heat: number,
    options: { threshold: number; burst?: boolean },
  ): void;
  clearSizzleForCell(row: number, col: number): void;
  coolCell(cell: BoardCell, pulses: number): void;
  clearHeatBeforeRemoval(cell: BoardCell): void;
  detonateBomb(row: number, col: number, options: { passive: boolean }): boolean;
  killBlock(obj: SceneObject): void;
  revealHiddenReward: RevealHiddenReward;
  playSizzleSound(): void;
  playBurnSound(): void;
  playWoodenCrateBreakSound(): void;
  applyGravity(options: GravityOptions): boolean;
  currentGravityBlockers(): readonly GravityBlocker[];
  pushedBoardState(): { cascade: CascadeState | null };
  newCascadeState(gained: number): CascadeState;
}

/** Lava heats what rests on it, pulse by pulse, until it burns. The heat is kept on the cells. */
export interface LavaHeatController {
  /** One pulse, now. Answers whether it took anything off the board. */
  trigger(): boolean;
  /** Whether the clocks of lava and cursed statues run at the moment. */
  canAdvanceTimer(): boolean;
  /** Once per frame. Answers whether a pulse took anything off the board. */
  updateTimer(deltaSeconds?: number): boolean;
  /** Pulses that burn the cell. */
  burnThreshold(cell?: GridSlot): number;
  eligibleCell(cell: GridSlot | undefined): boolean;
  /** Heat that one pulse adds. */
  heatStepForCell(cell?: GridSlot): number;
}

interface BurningCell extends GridPosition {
  cell: BoardCell;
  threshold: number;
}

const HEAT_STEP = 1;

const FIREPROOF_KINDS: ReadonlySet<unknown> = new Set([
  'brick',
  'steel',
  'lava',
  'cursed_statue',
  'anvil',
  'steampunk_gear',
]);

export function createLavaHeatController(deps: LavaHeatControllerDeps): LavaHeatController {
  function burnThreshold(cell: GridSlot = null): number {
    const pulses =
      cell?.type === BOMB_TYPE
        ? LAVA_HEAT_BOMB_PULSES_TO_BURN
        : cell?.type === ICE_TYPE
          ? LAVA_HEAT_ICE_PULSES_TO_BURN
          : LAVA_HEAT_STANDARD_PULSES_TO_BURN;
    return pulses + deps.lavaResist();
  }

  function eligibleCell(cell: GridSlot | undefined): boolean {
    if (!cell || cell._freshHiddenReward) return false;
    if (cell.kind === 'woodencrate') return true;
    if (cell.fixed || cell.type === undefined || cell.type < 0) return false;
    return cell.type !== ANVIL_TYPE && !FIREPROOF_KINDS.has(cell.kind);
  }

  function canAdvanceTimer(): boolean {
    const piece = deps.current();
    if (!piece || !deps.running() || deps.paused()) return false;
    const pieceIsHeld =
      piece.portalAnim ||
      piece.iceSlide ||
      piece.boardPortalDrop ||
      piece.iceControlLocked ||
      piece._anvilResistanceImpactFx;
    return !pieceIsHeld && !deps.earthquakeActive() && !deps.bombEarthquakeQueued();
  }

  function sizzle(lavaRow: number, col: number, heat: number, threshold: number, burst = false): void {
    try {
      deps.spawnSizzle(lavaRow, col, heat, { threshold, burst });
    } catch {
      // Sparks that can't be shown must not stop the heat.
    }
  }

  /** Gives the cell one pulse. Answers whether that was enough to burn it. */
  function heat(cell: BoardCell, row: number, col: number, threshold: number): boolean {
    const before = Math.max(0, Number(cell._lavaHeat) || 0);
    cell._lavaHeatRow = row;
    cell._lavaHeatCol = col;
    if (!Number.isFinite(cell._lavaHeatVisual)) cell._lavaHeatVisual = before;
    cell._lavaHeat = Math.min(threshold, before + HEAT_STEP);
    sizzle(row + 1, col, cell._lavaHeat, threshold);
    return cell._lavaHeat >= threshold;
  }

  function coolAllBut(heated: ReadonlySet<BoardCell>): void {
    for (const cells of deps.grid()) {
      for (const cell of cells) {
        if (cell?._lavaHeat && !heated.has(cell)) deps.coolCell(cell, HEAT_STEP);
      }
    }
  }

  function burn({ row, col, cell, threshold }: BurningCell): void {
    deps.clearHeatBeforeRemoval(cell);
    deps.clearSizzleForCell(row, col);
    if (cell.type === BOMB_TYPE) {
      deps.detonateBomb(row, col, { passive: true });
      return;
    }
    sizzle(row + 1, col, threshold, threshold, true);
    deps.killBlock(cell.obj);
    const isContainer = cell.kind === 'woodencrate' || cell.type === ICE_TYPE;
    if (isContainer && deps.revealHiddenReward(row, col, cell, true, { passive: true })) return;
    deps.grid()[row][col] = null;
  }

  function burnAll(burning: readonly BurningCell[]): void {
    let blocks = 0;
    let crates = 0;
    for (const entry of burning) {
      const { row, col, cell } = entry;
      // A bomb of this pulse may have blown it up.
      if (deps.grid()[row][col] !== cell) continue;
      burn(entry);
      if (cell.kind === 'woodencrate') crates++;
      else if (cell.type !== BOMB_TYPE) blocks++;
    }
    if (blocks > 0) deps.playBurnSound();
    if (crates > 0) deps.playWoodenCrateBreakSound();
    deps.applyGravity({ blockers: deps.currentGravityBlockers() });
    // The board resolves beside the falling piece, as after a push.
    deps.pushedBoardState().cascade ??= deps.newCascadeState(0);
  }

  function trigger(): boolean {
    if (!deps.running()) return false;
    const grid = deps.grid();
    const heated = new Set<BoardCell>();
    const burning: BurningCell[] = [];
    for (let lavaRow = 1; lavaRow < grid.length; lavaRow++) {
      const row = lavaRow - 1;
      for (let col = 0; col < grid[lavaRow].length; col++) {
        const cell = grid[row][col];
        if (grid[lavaRow][col]?.kind !== 'lava' || !cell || !eligibleCell(cell)) continue;
        const threshold = burnThreshold(cell);
        heated.add(cell);
        if (heat(cell, row, col, threshold)) burning.push({ row, col, cell, threshold });
      }
    }
    if (heated.size > 0) deps.playSizzleSound();
    coolAllBut(heated);
    if (burning.length === 0) return false;
    burnAll(burning);
    return true;
  }

  return {
    trigger,
    canAdvanceTimer,
    updateTimer(deltaSeconds = 0) {
      if (!canAdvanceTimer()) return false;
      const elapsed = deps.heatElapsedMs() + (Math.max(0, deltaSeconds) || 0) * 1000;
      const pulses = Math.floor(elapsed / LAVA_HEAT_INTERVAL_MS);
      deps.setHeatElapsedMs(elapsed - pulses * LAVA_HEAT_INTERVAL_MS);
      let changed = false;
      for (let pulse = 0; pulse < pulses; pulse++) changed = trigger() || changed;
      return changed;
    },
    burnThreshold,
    eligibleCell,
    heatStepForCell: () => HEAT_STEP,
  };
}
