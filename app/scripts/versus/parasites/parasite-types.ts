import type { Sprite } from 'three';
import type { BoardCell } from '../../game/board/types';

export type ParasitePhase = 'falling' | 'falling_away' | 'attached' | 'draining' | 'releasing';

/**
 * One parasite. Times in milliseconds of the frame clock, places in scene units. A parasite of a saved game has
 * only what outlives the save. A type, not an interface: saves copy its fields as those of a plain record.
 */
export type Parasite = {
  sourceAttackId: string;
  /** Who gains what it drains; `survival` and `inferno` stand for the game itself. */
  attackerId: string;
  /** Null for one that found no block. */
  host: BoardCell | null;
  boosted: boolean;
  phase: ParasitePhase;
  /** Time of play towards the next drain. */
  drainElapsedMs: number;
  /** What one drain takes. */
  drainPoints: number;
  drainStartedAt?: number;

  waitSprite: Sprite;
  drainSprite: Sprite;
  shadowSprite: Sprite;
  baseScale: number;
  offsetX: number;
  offsetY: number;

  fallStartedAt?: number;
  fallDuration?: number;
  startY?: number;
  exitY?: number;
  missX?: number;
  sway?: number;
  fallPhase?: number;
  settleStartedAt?: number;

  releaseStartedAt?: number;
  releaseVx?: number;
  releaseVy?: number;
  /** Radians per second. */
  releaseSpin?: number;
};
