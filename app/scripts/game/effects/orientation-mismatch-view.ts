/*
 * Shakes groups of blocks sideways with a slight twist, then sets them back on their cells.
 * `start` records each block with its cell and resting angle, and `update` advances the shakes and
 * places the blocks from those records. Since positions are computed afresh from the cell, no
 * drift builds up.
 */
import type { BoardCell, GridPosition, GridSlot, MatchGroup, SceneObject, ScenePoint } from '../board/types';

const DURATION_SECONDS = 0.24;
const LATERAL = 0.055;
const TWIST = 0.025;
/**
 * An odd number puts a full swing at the middle: at progress 0.5 the wave is sin(3.5π) = -1, so a
 * block stands 0.055 to the left.
 */
const HALF_SWINGS = 7;

interface ShakenBlock extends GridPosition {
  cell: BoardCell;
  obj: SceneObject;
  baseRotation: number;
}

export interface OrientationShake {
  /** Seconds. */
  elapsed: number;
  duration: number;
  entries: ShakenBlock[];
}

export interface OrientationMismatchViewDeps {
  getCell(row: number, col: number): GridSlot | undefined;
  cellPos(row: number, col: number): ScenePoint;
}

type FindGroup = (row: number, col: number) => MatchGroup | null;

/** Shakes like blocks that would have linked if they were turned alike. */
export interface OrientationMismatchView {
  /** False with fewer than two blocks. */
  start(group: readonly GridPosition[]): boolean;
  /** Shakes the group around a landing, unless that has linked. */
  trigger(
    row: number,
    col: number,
    anchoredMatchGroup: FindGroup,
    theoreticalOrientationMatchGroup: FindGroup,
  ): boolean;
  update(deltaSeconds: number): void;
  /** Puts every block back at once. */
  clear(): void;
  /** The live list. */
  snapshot(): OrientationShake[];
  /** Starts an empty list. */
  detach(): void;
  restore(saved: unknown): void;
}

export function createOrientationMismatchView(deps: OrientationMismatchViewDeps): OrientationMismatchView {
  let shakes: OrientationShake[] = [];

  /** Height and scale stay as they are: a block may be falling meanwhile. */
  function place({ entries }: OrientationShake, lateral: number, twist: number): void {
    for (const { row, col, cell, obj, baseRotation } of entries) {
      // The board may have changed since the start. A block that has left its cell or the scene is
      // skipped, so the shake cannot drag it back.
      if (deps.getCell(row, col) !== cell || cell.obj !== obj || !obj.parent) continue;
      obj.position.x = deps.cellPos(row, col).x + lateral;
      obj.rotation.z = baseRotation + twist;
    }
  }

  function start(group: readonly GridPosition[]): boolean {
    const entries = group.flatMap(({ row, col }) => {
      const cell = deps.getCell(row, col);
      // Empty slots drop out here, so the minimum of two counts real blocks and not positions.
      return cell?.obj ? [{ row, col, cell, obj: cell.obj, baseRotation: cell.obj.rotation.z }] : [];
    });
    if (entries.length < 2) return false;
    shakes.push({ elapsed: 0, duration: DURATION_SECONDS, entries });
    return true;
  }

  return {
    start,
    trigger(row, col, anchoredMatchGroup, theoreticalOrientationMatchGroup) {
      // A group that has really linked needs no hint.
      if (anchoredMatchGroup(row, col)) return false;
      const group = theoreticalOrientationMatchGroup(row, col);
      return Boolean(group && start(group));
    },
    update(deltaSeconds) {
      // Runs backwards so that removing a finished shake does not skip the next one.
      for (let at = shakes.length - 1; at >= 0; at--) {
        const shake = shakes[at];
        // Capped so that a long frame ends at progress 1 and takes the resting branch.
        shake.elapsed = Math.min(shake.duration, shake.elapsed + deltaSeconds);
        const progress = shake.elapsed / shake.duration;
        if (progress >= 1) {
          place(shake, 0, 0);
          shakes.splice(at, 1);
        } else {
          // The second sine is an envelope that starts and ends at 0, so the shake fades in and
          // out without a jump.
          const swing = Math.sin(HALF_SWINGS * Math.PI * progress) * Math.sin(Math.PI * progress);
          place(shake, LATERAL * swing, TWIST * swing);
        }
      }
    },
    clear() {
      for (const shake of shakes) place(shake, 0, 0);
      shakes = [];
    },
    snapshot: () => shakes,
    // Unlike `clear`, this leaves the blocks as they stand; whoever took the snapshot keeps the
    // old list.
    detach() {
      shakes = [];
    },
    restore(saved) {
      // The saved array is taken over without copying, so later updates change the caller's list
      // too.
      shakes = Array.isArray(saved) ? saved : [];
    },
  };
}
