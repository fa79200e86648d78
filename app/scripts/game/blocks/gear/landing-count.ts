import type { GearTurnOptions } from '../../board/landing-services';
import type { BoardCell, GridPosition } from '../../board/types';

export interface GearTurns {
  rotatedAnchors: GridPosition[];
  rotationAnimations: unknown[];
}

/**
 * Counts a landing on every gear that carries something. The first landings make the gear twitch, the last one
 * turns what rests on it by a quarter.
 */
export function advanceSteampunkGearsOnLanding(options: GearTurnOptions): GearTurns {
  const { grid, rows, cols, turnsPerRotation, rotatedAnchors, rotationAnimations } = options;

  /** Whether the gear has now counted enough landings to turn. */
  function countLanding(gear: BoardCell, above: BoardCell): boolean {
    // A board that was put back knows the count of its gears, but not yet what they carry.
    if (gear._gearLoadedObj && gear._gearLoadedObj !== above.obj) gear._gearTurnCount = 0;
    gear._gearLoadedObj = above.obj;
    if (options.isRotationActive(gear, above)) return false;
    const count = (gear._gearTurnCount ?? 0) + 1;
    if (count < turnsPerRotation) {
      gear._gearTurnCount = count;
      options.twitch(gear, above, count);
      return false;
    }
    gear._gearTurnCount = 0;
    return !options.rotationBlocked;
  }

  function turn(gear: BoardCell, above: BoardCell, row: number, col: number): void {
    if (above.type === options.portalType) {
      // A portal's spin is its own: it only moves with the gear.
      options.rotate(row, col, null, gear, null);
      return;
    }
    if (options.protectedMatchCells.has(above)) return;
    const rotation = ((above._rotation ?? 0) + 90) % 360;
    const animation = options.rotate(row, col, above, gear, rotation);
    if (animation) rotationAnimations.push(animation);
    else above._rotation = rotation;
    rotatedAnchors.push({ row, col });
  }

  for (let row = 1; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const gear = grid[row][col];
      if (gear?.kind !== 'steampunk_gear') continue;
      const above = grid[row - 1][col];
      if (!above || above.fixed) {
        gear._gearTurnCount = 0;
        gear._gearLoadedObj = null;
      } else if (countLanding(gear, above)) {
        turn(gear, above, row - 1, col);
      }
    }
  }
  return { rotatedAnchors, rotationAnimations };
}
