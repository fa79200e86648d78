import type { JackpotSymbol } from './jackpot-types';

/** What one card takes off the speed of the reels. */
const BRAKE_PER_STACK = 0.1;

export const jackpotCardStacks = (count: number, limit: number): number =>
  Math.min(limit, Math.max(0, Number(count) || 0));

export const jackpotReelTimeSegmentCount = (timeStacks: number): number => 1 + timeStacks;

export const jackpotReelTimeLimitMs = (timeStacks: number, segmentMs: number): number =>
  segmentMs * jackpotReelTimeSegmentCount(timeStacks);

/** Symbols per second. */
export const jackpotReelSpeed = (brakeStacks: number, baseSpeed: number): number =>
  baseSpeed * (1 - BRAKE_PER_STACK * brakeStacks);

/** A fraction: 0.3 is 30 %. */
export const jackpotLuckAssistPercent = (luckStacks: number, perCard: number, maximum: number): number =>
  Math.min(maximum, Math.max(0, Number(luckStacks) || 0) * perCard);

/** How many symbols away the wanted one may be and still be caught. */
export const jackpotAssistWindow = (reelSpeed: number, windowMs: number, assistPercent: number): number =>
  ((reelSpeed * windowMs) / 1000) * (1 + assistPercent);

/** What a link of that size and symbol scores on the board. */
export function jackpotTripleLinkScore(
  symbol: Pick<JackpotSymbol, 'points'> | null | undefined,
  linkSize: number,
  groupScore: (size: number, points: number) => number,
  linkMultiplier: (size: number) => number,
): number {
  const points = Math.max(0, Number(symbol?.points) || 0);
  return Math.round(groupScore(linkSize, points) * linkMultiplier(linkSize));
}
