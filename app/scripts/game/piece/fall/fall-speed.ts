import {
  BOARD_GRAVITY_VISUAL_SPEED_MULT,
  FAST_DROP_CELLS_PER_SECOND,
  FORCE_DROP_CELLS_PER_SECOND,
} from '../../../rules/board-tuning';
import { clamp } from '../../../rules/numbers';
import type { FallingPiece } from '../types';

export const MIN_FALL_CELLS_PER_SECOND = 2;
export const MAX_FALL_CELLS_PER_SECOND = 16;
/** A trailer shows the blocks, not a blur. */
const TRAILER_FAST_DROP_CELLS_PER_SECOND = 12;

const SLOWEST_VALUE = 1;
const FASTEST_VALUE = 100;
const SPEED_RATIO = MAX_FALL_CELLS_PER_SECOND / MIN_FALL_CELLS_PER_SECOND;

// The speed scale from 1 to 100 that designers, cards and the overtime share. Speed grows geometrically
// over it, so that a step feels the same everywhere.

export function clampFallSpeedValue(value: unknown): number {
  return clamp(Math.round(Number(value) || SLOWEST_VALUE), SLOWEST_VALUE, FASTEST_VALUE);
}

export function fallSpeedValueToFallMs(value: unknown): number {
  const share = (clampFallSpeedValue(value) - SLOWEST_VALUE) / (FASTEST_VALUE - SLOWEST_VALUE);
  return Math.round(1000 / (MIN_FALL_CELLS_PER_SECOND * SPEED_RATIO ** share));
}

const SLOWEST_MS = fallSpeedValueToFallMs(SLOWEST_VALUE);
const FASTEST_MS = fallSpeedValueToFallMs(FASTEST_VALUE);

/** Milliseconds per cell within what the game plays. */
export function normalizeFallMsForPlay(fallMs: unknown): number {
  return clamp(Math.round(Number(fallMs) || SLOWEST_MS), FASTEST_MS, SLOWEST_MS);
}

export function fallMsToSpeedValue(fallMs: unknown): number {
  const cellsPerSecond = clamp(
    1000 / normalizeFallMsForPlay(fallMs),
    MIN_FALL_CELLS_PER_SECOND,
    MAX_FALL_CELLS_PER_SECOND,
  );
  const share = Math.log(cellsPerSecond / MIN_FALL_CELLS_PER_SECOND) / Math.log(SPEED_RATIO);
  return clampFallSpeedValue(SLOWEST_VALUE + (FASTEST_VALUE - SLOWEST_VALUE) * share);
}

export const formatFallSpeedValue = (value: unknown): string => `${clampFallSpeedValue(value)}%`;

export interface FallSpeedDeps {
  /** Milliseconds per cell of the level. */
  dropMs(): number;
  /** Steps of the speed scale that cards take off. */
  speedReduction(): number;
  /** The speed value below which the overtime lets nothing fall, 0 for none. */
  overtimeSpeedFloor(): number;
  current(): FallingPiece | null;
  trailerCapture(): boolean;
  /** Whether attacks on the fall speed count in this mode. */
  versusMode(): boolean;
  /** 0 without an attack; 0.5 makes the piece fall half as fast again. */
  fallSpeedAttackBonus(): number;
  /** The most that an attack can make of it, in cells per second. */
  attackSpeedLimit(): number;
  /** The co-op brake, and the way that the pieces give each other. */
  coopFallMultiplier(piece: FallingPiece, delta: number, normalSpeed: number): number;
}

/** Every speed in cells per second. */
export interface FallSpeedController {
  /** The level's own speed, with cards and overtime. */
  normal(): number;
  /** How fast the cells of the board fall. */
  gravity(): number;
  /** How fast the piece falls now. A frame passes its seconds, so that the co-op brake can be paid for. */
  current(delta?: number): number;
}

export function createFallSpeedController(deps: FallSpeedDeps): FallSpeedController {
  function normal(): number {
    let fallMs = deps.dropMs();
    const reduction = deps.speedReduction();
    if (reduction > 0) {
      fallMs = fallSpeedValueToFallMs(Math.max(SLOWEST_VALUE, fallMsToSpeedValue(fallMs) - reduction));
    }
    const floor = deps.overtimeSpeedFloor();
    return 1000 / (floor > 0 ? Math.min(fallMs, fallSpeedValueToFallMs(floor)) : fallMs);
  }

  return {
    normal,
    gravity: () => Math.max(0.01, normal() * BOARD_GRAVITY_VISUAL_SPEED_MULT),
    current(delta = 0) {
      const piece = deps.current();
      if (!piece) return normal();
      piece.coopBraking = false;
      if (piece.forceDrop) return FORCE_DROP_CELLS_PER_SECOND;
      if (piece.fastDrop) {
        return deps.trailerCapture() ? TRAILER_FAST_DROP_CELLS_PER_SECOND : FAST_DROP_CELLS_PER_SECOND;
      }
      const own = normal();
      const attacked = deps.versusMode() ? own * (1 + deps.fallSpeedAttackBonus()) : own;
      return Math.min(deps.attackSpeedLimit(), attacked) * deps.coopFallMultiplier(piece, delta, own);
    },
  };
}
