import type { BoardCell, Grid, GridSlot } from '../../board/types';

const TOUCH_TOLERANCE = 0.04;

export interface GearActivityDeps {
  getGrid(): Grid;
  /** Whether a gear animation is turning that block right now. */
  isRotationActive(gear: BoardCell, block: BoardCell): boolean;
  /** Whether a card holds every gear still. */
  rotationBlocked(): boolean;
  /** Gives the gear the face of its present state. */
  syncTexture(gear: BoardCell): void;
}

/** The light on a gear that tells whether it carries something to turn. */
export interface GearActivityView {
  update(): void;
}

/** A block that is still falling onto the gear already has its slot, but doesn't touch it. */
function touches(gear: BoardCell, above: BoardCell): boolean {
  const gap = above.obj?.position.y - gear.obj?.position.y;
  return !Number.isFinite(gap) || Math.abs(gap - 1) <= TOUCH_TOLERANCE;
}

export function createGearActivityView(deps: GearActivityDeps): GearActivityView {
  // A turn lifts the block off the gear for a moment; the light stays on.
  const isActive = (gear: BoardCell, above: GridSlot | undefined, blocked: boolean): boolean =>
    Boolean(above && !above.fixed && !blocked) &&
    (touches(gear, above as BoardCell) || deps.isRotationActive(gear, above as BoardCell));

  return {
    update() {
      const grid = deps.getGrid();
      const blocked = deps.rotationBlocked();
      for (let row = 0; row < grid.length; row++) {
        for (let col = 0; col < grid[row].length; col++) {
          const gear = grid[row][col];
          if (gear?.kind !== 'steampunk_gear') continue;
          const active = isActive(gear, grid[row - 1]?.[col], blocked);
          if (active === Boolean(gear._gearActive)) continue;
          gear._gearActive = active;
          deps.syncTexture(gear);
        }
      }
    },
  };
}
