/*
 * Turns the heat stored on board cells into tint, halo, smoke and fire. Once per frame `sync`
 * works out the heat each cell should show, eases the shown value toward it and passes it to
 * `set`, which builds the look on first use and draws it. `_lavaHeat` is the heat that counts for
 * the rules, while `_lavaHeatVisual` is only what is on show and may run ahead of it or lag
 * behind. `clear` undoes both, and the other ways of removing heat end there.
 */
import type { Sprite } from 'three';
import { LAVA_HEAT_INTERVAL_MS } from '../../../rules/board-tuning';
import type { BoardCell, Grid, SceneObject } from '../../board/types';
import type { LavaHeatController } from './heat-controller';
import {
  createFxSprite,
  createLavaHeatCombustion,
  createLavaHeatSmoke,
  fadeSprite,
  type GetFxTexture,
  type LavaHeatEffect,
} from './heat-fire';
import { createLavaHeatTint, type LavaHeatTint } from './heat-tint';

export interface LavaHeatVisualsDeps
  extends Pick<LavaHeatController, 'eligibleCell' | 'heatStepForCell' | 'burnThreshold'> {
  getTexture: GetFxTexture;
  getGrid(): Grid;
  /** Play time since the last pulse. */
  getHeatElapsedMs(): number;
  clearSizzleForCell(row: number, col: number): void;
  clearSizzle(): void;
}

/** Shows how hot the cells are. Rules call `clearBeforeRemoval` before they take a cell off the board. */
export interface LavaHeatVisuals {
  /** Shows this heat, in pulses, on a cell that lava can heat. */
  set(cell: BoardCell, heat: number): void;
  /** Takes all heat off the cell, and everything that showed it. */
  clear(cell: BoardCell): void;
  /** False when the cell had no heat. */
  cool(cell: BoardCell, pulses?: number): boolean;
  clearBeforeRemoval(cell: BoardCell): void;
  clearAll(): void;
  /** Once per frame. */
  sync(deltaSeconds?: number): void;
  /** The phase that drives every flicker, in radians. */
  snapshotPulse(): number;
  restorePulse(phase: unknown): void;
}

/** What makes a heated block glow. All of it hangs under the block's own scene object. */
interface HeatLook {
  tint: LavaHeatTint;
  halo: Sprite;
  smoke: LavaHeatEffect;
  combustion: LavaHeatEffect;
}

const PHASE_PER_SECOND = 5.2;
const EASE_PER_SECOND = 5.5;
const SNAP_DISTANCE = 0.015;
const HALO_Z = 0.24;

export function createLavaHeatVisuals(deps: LavaHeatVisualsDeps): LavaHeatVisuals {
  // Keyed by the cell and not by its place, so a block keeps its look while it moves over the
  // grid.
  const looks = new WeakMap<BoardCell, HeatLook>();
  let heatPhase = 0;

  function createLook(obj: SceneObject): HeatLook {
    // The tint collects the meshes it finds at this moment, so it comes before the effects are
    // hung under the same object.
    const tint = createLavaHeatTint(obj);
    const halo = createFxSprite(deps.getTexture('lavaHeatHalo'));
    halo.position.z = HALO_Z;
    obj.add(halo);
    return {
      tint,
      halo,
      smoke: createLavaHeatSmoke(obj, deps.getTexture),
      combustion: createLavaHeatCombustion(obj, deps.getTexture),
    };
  }

  function set(cell: BoardCell, heat: number): void {
    if (!cell.obj || !deps.eligibleCell(cell)) return;
    let look = looks.get(cell);
    if (!look) {
      look = createLook(cell.obj);
      looks.set(cell, look);
    }
    // Neighbours must not pulse in step.
    cell._lavaHeatPulseOffset ??= 2 * Math.PI * Math.random();
    cell._lavaHeatVisual = heat;

    const threshold = deps.burnThreshold(cell);
    // Heat is cut to the range from 0 to the threshold, then made a share of it: 3 of 6 gives 0.5.
    const intensity = Math.min(threshold, Math.max(0, heat)) / threshold;
    const beat = Math.sin(heatPhase + cell._lavaHeatPulseOffset);
    // The power keeps low heat faint. An intensity of 0.5 becomes about 0.39, and with `beat` at 0
    // that gives a `live` of about 0.34.
    const live = Math.min(1, intensity ** 1.35 * (0.86 + 0.14 * beat));
    look.tint.show(live);
    const pulse = 0.74 + 0.16 * beat;
    look.halo.scale.setScalar(1 + 0.46 * live + 0.06 * pulse);
    fadeSprite(look.halo, (0.05 + 0.44 * live) * pulse);
    // Smoke keeps a minimum of 0.08, so a block that has barely begun to heat already shows some.
    look.smoke.show(Math.max(0.08, intensity), heatPhase);
    look.combustion.show(intensity, heatPhase);
  }

  function clearSizzle({ _lavaHeatRow: row, _lavaHeatCol: col }: BoardCell): void {
    if (Number.isInteger(row) && Number.isInteger(col)) deps.clearSizzleForCell(row as number, col as number);
  }

  function clear(cell: BoardCell): void {
    // This has to run first: it reads the row and column that are deleted below.
    clearSizzle(cell);
    const look = looks.get(cell);
    if (look) {
      looks.delete(cell);
      look.tint.release();
      look.halo.removeFromParent();
      look.halo.material.dispose();
      look.smoke.release();
      look.combustion.release();
    }
    cell._lavaHeat = 0;
    cell._lavaHeatVisual = 0;
    delete cell._lavaHeatRow;
    delete cell._lavaHeatCol;
    delete cell._lavaHeatPulseOffset;
  }

  function clearBeforeRemoval(cell: BoardCell): void {
    // Either sign is enough. Before the first pulse a cell has a look but no stored heat, and a
    // restored cell may have heat but no look yet.
    if ((cell._lavaHeat ?? 0) > 0 || looks.has(cell)) clear(cell);
  }

  /** The heat to show: on lava it rises through the interval and arrives with the pulse. */
  function targetHeat(cell: BoardCell, below: BoardCell | null | undefined, progress: number): number {
    const stored = Math.max(0, Number(cell._lavaHeat) || 0);
    const isHeating = below?.kind === 'lava' && deps.eligibleCell(cell);
    if (!isHeating && stored === 0) return 0;
    // With 2 stored, a step of 1 and half the interval gone, the cell shows 2.5. Off the lava
    // nothing is added, and the stored heat alone is shown.
    const coming = isHeating ? progress * deps.heatStepForCell(cell) : 0;
    return Math.min(deps.burnThreshold(cell), stored + coming);
  }

  return {
    set,
    clear,
    cool(cell, pulses = 1) {
      const heat = Number(cell._lavaHeat) || 0;
      if (heat <= 0) return false;
      // A negative number of pulses counts as 0, so cooling can never add heat.
      cell._lavaHeat = Math.max(0, heat - Math.max(0, pulses));
      clearSizzle(cell);
      if (cell._lavaHeat === 0) clear(cell);
      return true;
    },
    clearBeforeRemoval,
    clearAll() {
      const grid = deps.getGrid();
      if (Array.isArray(grid)) {
        for (const cells of grid) for (const cell of cells) if (cell) clearBeforeRemoval(cell);
      }
      deps.clearSizzle();
    },
    sync(deltaSeconds = 0) {
      const delta = Math.max(0, deltaSeconds);
      heatPhase += delta * PHASE_PER_SECOND;
      const grid = deps.getGrid();
      if (!Array.isArray(grid)) return;
      // The exponential makes the easing independent of the frame rate: two frames of 0.05 seconds
      // cover the same share as one of 0.1, about 42 percent. A delta of 0 moves nothing.
      const ease = 1 - Math.exp(-EASE_PER_SECOND * delta);
      const progress = Math.min(1, Math.max(0, deps.getHeatElapsedMs() / LAVA_HEAT_INTERVAL_MS));
      for (let row = 0; row < grid.length; row++) {
        for (let col = 0; col < grid[row].length; col++) {
          const cell = grid[row][col];
          if (!cell) continue;
          const target = targetHeat(cell, grid[row + 1]?.[col], progress);
          if (target > 0) {
            const shown = cell._lavaHeatVisual ?? 0;
            const next = shown + (target - shown) * ease;
            // Easing alone would only creep toward the target, so the last 0.015 is skipped.
            set(cell, Math.abs(target - next) <= SNAP_DISTANCE ? target : next);
          } else if (looks.has(cell)) clear(cell);
        }
      }
    },
    snapshotPulse: () => heatPhase,
    restorePulse(phase) {
      heatPhase = Number.isFinite(phase) ? (phase as number) : 0;
    },
  };
}
