import { slotX, slotY } from '../../../rules/slot-center';
import type { Grid } from '../types';

const ARRIVAL_TOLERANCE = 0.018;
const MOTION_MARKED = -1;

export interface BoardGravitySessionDeps {
  getGrid(): Grid;
  getRows(): number;
  getCols(): number;
  now(): number;
  hasWallRise(): boolean;
  /** Whether sand or metal is still pouring. */
  hasConversionEffect(): boolean;
  settleDelayMs(): number;
}

/** Tells every other rule when the board has come to rest. */
export interface BoardGravitySession {
  /** Whether every cell is seen in its slot. */
  piecesSettled(): boolean;
  /** Whether the board has also rested for the settle delay. Asking starts the delay. */
  settledReady(): boolean;
  markMotion(): void;
  reset(): void;
  /** Milliseconds left of a delay that has begun. */
  remaining(): number;
  restoreRemaining(ms: number): void;
}

export function createBoardGravitySession(deps: BoardGravitySessionDeps): BoardGravitySession {
  /** 0 idle, -1 motion marked, else the time until which the board must keep resting. */
  let readyAt = 0;

  function piecesSettled(): boolean {
    if (deps.hasWallRise()) return false;
    const grid = deps.getGrid();
    const rows = Math.min(deps.getRows(), grid.length);
    const cols = deps.getCols();
    for (let row = 0; row < rows; row++) {
      for (let col = 0; col < cols; col++) {
        const position = grid[row][col]?.obj?.position;
        if (!position) continue;
        if (Math.abs(position.x - slotX(col, cols)) > ARRIVAL_TOLERANCE) return false;
        if (Math.abs(position.y - slotY(row)) > ARRIVAL_TOLERANCE) return false;
      }
    }
    return true;
  }

  return {
    piecesSettled,
    settledReady() {
      if (deps.hasConversionEffect() || !piecesSettled()) return false;
      if (readyAt === MOTION_MARKED) {
        readyAt = deps.now() + deps.settleDelayMs();
        return false;
      }
      if (readyAt > 0) {
        if (deps.now() < readyAt) return false;
        readyAt = 0;
      }
      return true;
    },
    markMotion() {
      readyAt = MOTION_MARKED;
    },
    reset() {
      readyAt = 0;
    },
    remaining: () => (readyAt > 0 ? Math.max(0, readyAt - deps.now()) : 0),
    restoreRemaining(ms) {
      readyAt = ms ? deps.now() + ms : 0;
    },
  };
}
