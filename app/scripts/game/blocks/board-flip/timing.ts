import type { SceneObject } from '../../board/types';

/** After how long a flip block may turn the board, in milliseconds. */
export const BOARD_FLIP_INTERVALS: readonly number[] = [30000, 60000, 90000];
export const BOARD_FLIP_INTERVAL_MS = 30000;

/** The countdown that travels with a flip block's object, from the falling piece into the board. */
export interface FlipClock {
  boardFlipIntervalMs?: number;
  boardFlipRemainingMs?: number;
  /** Redraws the face. */
  updateBoardFlipClock?(remainingMs: number): void;
}

export const flipClockOf = (obj: SceneObject): FlipClock => obj.userData;

/** The interval, or null for anything that is none. */
export function boardFlipInterval(value: unknown): number | null {
  const interval = Number(value);
  return BOARD_FLIP_INTERVALS.includes(interval) ? interval : null;
}

export function chooseBoardFlipInterval(random: () => number = Math.random): number {
  const last = BOARD_FLIP_INTERVALS.length - 1;
  const index = Math.floor(random() * BOARD_FLIP_INTERVALS.length) || 0;
  return BOARD_FLIP_INTERVALS[Math.min(last, Math.max(0, index))];
}

/** Winds the clock up anew. */
export function setBoardFlipInterval(obj: SceneObject, interval: unknown): void {
  if (!obj.userData) return;
  const clock = flipClockOf(obj);
  const wound = boardFlipInterval(interval) ?? BOARD_FLIP_INTERVAL_MS;
  clock.boardFlipIntervalMs = wound;
  clock.boardFlipRemainingMs = wound;
  clock.updateBoardFlipClock?.(wound);
}

/** Sets the clock as it stood in a saved or received game. */
export function restoreBoardFlipTiming(
  obj: SceneObject,
  saved: { boardFlipIntervalMs?: unknown; boardFlipRemainingMs?: unknown } | null | undefined,
): void {
  const clock = flipClockOf(obj);
  const interval = boardFlipInterval(saved?.boardFlipIntervalMs);
  if (!clock.updateBoardFlipClock || interval === null) return;
  setBoardFlipInterval(obj, interval);
  const remaining = saved?.boardFlipRemainingMs;
  if (typeof remaining !== 'number' || !Number.isFinite(remaining)) return;
  clock.boardFlipRemainingMs = Math.min(interval, Math.max(0, remaining));
  clock.updateBoardFlipClock(clock.boardFlipRemainingMs);
}
