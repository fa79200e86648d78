export type MatchKind = 'simple' | 'double' | 'triple';

/** Points of a type that the block table gives none. */
export const DEFAULT_LINK_POINTS = 10;

/** A pair is worth its symbol, and every further cell adds the symbol once more. */
export const groupScore = (size: number, points: number): number => (size - 1) * points;

export const linkMultiplier = (size: number): number => Math.max(1, size - 1);

export function matchKind(size: number): MatchKind {
  if (size === 2) return 'simple';
  return size === 3 ? 'double' : 'triple';
}

/** Style classes of the notice that shows a link's multiplier. */
export const linkTextKind = (multiplier: number): string =>
  multiplier <= 2 ? 'link link-silver' : 'link link-gold';

/** Style classes of the notice that shows a chain of waves. */
export function comboTextKind(chainLength: unknown): string {
  const length = Math.max(2, Number(chainLength) || 2);
  if (length === 2) return 'combo link-bronze';
  return length === 3 ? 'combo link-silver' : 'combo link-gold';
}
