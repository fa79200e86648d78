/*
 * Ties the black hole field to the scene, the visuals, the sounds and the rest of the board. The
 * factory gives the field callbacks that turn its events into calls on `deps`, and it looks up
 * grid, columns and visuals at the moment of use. Rules advance through `updateField`, while
 * `updateVisuals` draws from the field's current states, so the controller keeps no hole data of
 * its own.
 */
import { Group } from 'three';
import { BLACK_HOLE_BLOCK_TYPE } from '../../../rules/block-table';
import type { BoardCell, Grid, SceneObject, ScenePoint } from '../../board/types';
import type { BlackHoleVisuals } from '../../effects/obstacles/black-hole-visuals';
import { blockLook } from '../../render/block-look';
import { type BlackHoleField, createBlackHoleField } from './field';

export interface BlackHoleRuntimeDeps {
  scene: SceneObject;
  getGrid(): Grid;
  rows: number;
  getCols(): number;
  cellPos(row: number, col: number): ScenePoint;
  getVisuals(): Pick<BlackHoleVisuals, 'centerFor' | 'grow' | 'absorb' | 'update'>;
  clearLavaHeat(cell: BoardCell): void;
  removeSceneObject(obj: SceneObject): void;
  showFloatingText(text: string, x: number, y: number, kind: string): void;
  translate(key: string): string;
  playGrow(): void;
  playWarning(secondsLeft: number): void;
  playPulse(): void;
  /** Lets the whole board fall. */
  applyGravity(): unknown;
  /** The automated player has planned for another board. */
  invalidateBotPlan(): void;
  isRunning(): boolean;
}

/** The black holes of one game, seen and heard. */
export interface BlackHoleRuntimeController {
  readonly field: BlackHoleField;
  /** The Shrinking Horizon card. False when it did nothing and stays with the player. */
  useCard(): boolean;
  updateField(deltaSeconds: number): void;
  updateVisuals(deltaSeconds: number): void;
}

export function createBlackHoleRuntimeController(
  deps: BlackHoleRuntimeDeps,
): Readonly<BlackHoleRuntimeController> {
  const field = createBlackHoleField({
    getGrid: deps.getGrid,
    // Wrapped in a function so that the field gets the rows the same way as the grid and the
    // columns.
    getRows: () => deps.rows,
    getCols: deps.getCols,
    // Only an initial cell loses its object here. Otherwise the object is left in the scene, since
    // `onAbsorb` hands the cell to the visuals.
    consume(cell, _row, _col, { initial }) {
      deps.clearLavaHeat(cell);
      if (initial) deps.removeSceneObject(cell.obj);
    },
    // The empty group gives the segment a place in the scene but nothing to draw. Segment flag and
    // owner belong together: without either, `blackHoleCoreOf` would take the segment for a core
    // itself.
    createSegment(row, col, core) {
      const obj = new Group();
      blockLook(obj).typeIdx = BLACK_HOLE_BLOCK_TYPE;
      const { x, y, z = 0 } = deps.cellPos(row, col);
      obj.position.set(x, y, z);
      deps.scene.add(obj);
      return { kind: 'black_hole', fixed: true, obj, _blackHoleSegment: true, _blackHoleOwner: core };
    },
    removeSegment: (segment) => deps.removeSceneObject(segment.obj),
    onAbsorb(cell, _row, _col, _core, bounds) {
      const visuals = deps.getVisuals();
      visuals.absorb(cell, visuals.centerFor(bounds));
    },
    onGrow(core, previous, next) {
      deps.getVisuals().grow(core, previous, next);
      deps.playGrow();
    },
    // Shrinking uses the same visual call with a smaller `next`, but without the growth sound.
    onShrink: (core, previous, next) => deps.getVisuals().grow(core, previous, next),
    // Passing the same square twice with `immediate` shows a hole at its present size.
    onInitialize: (core, bounds) => deps.getVisuals().grow(core, bounds, bounds, { immediate: true }),
    onStabilize(_core, bounds) {
      if (bounds.size !== 1) return;
      const { x, y } = deps.getVisuals().centerFor(bounds);
      deps.showFloatingText(deps.translate('blackHole.stabilized'), x, y, 'item');
    },
    onWarning: (_core, secondsLeft) => deps.playWarning(secondsLeft),
    onPulse(_core, swallowed) {
      if (swallowed > 0) deps.playPulse();
    },
    // Gravity comes first; the automated player's plan is dropped afterwards because the cells may
    // have moved.
    settleBoard() {
      deps.applyGravity();
      deps.invalidateBotPlan();
    },
  });

  return Object.freeze<BlackHoleRuntimeController>({
    field,
    // While the game isn't running, `reduce` isn't called at all, so the card stays with the
    // player.
    useCard: () => deps.isRunning() && field.reduce(),
    updateField: field.update,
    updateVisuals: (deltaSeconds) =>
      deps.getVisuals().update(deltaSeconds, field.states(), deps.getGrid(), deps.rows, deps.getCols()),
  });
}
