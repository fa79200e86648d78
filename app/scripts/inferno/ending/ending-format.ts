import { pointsText } from '../../game/effects/points-text';

const NONE = '—';

/** A whole number that is never negative, with the digits grouped as the language does it. */
export const formatCount = (value: unknown, locale: string): string =>
  pointsText(Math.max(0, Math.trunc(Number(value) || 0)), locale);

const isPositive = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0;

export const formatRank = (rank: unknown, locale: string): string =>
  isPositive(rank) ? `#${formatCount(rank, locale)}` : NONE;

export const formatShare = (percent: unknown, locale: string): string =>
  isPositive(percent) ? `${percent.toLocaleString(locale, { maximumFractionDigits: 1 })}%` : NONE;

export function formatPlayTime(seconds: unknown): string {
  if (typeof seconds !== 'number' || !Number.isFinite(seconds)) return NONE;
  const minutes = Math.max(0, Math.floor(seconds / 60));
  return `${Math.floor(minutes / 60)} h ${String(minutes % 60).padStart(2, '0')} min`;
}

const FULL_SIZE_PX = 28.75;
const LEAST_SIZE_PX = 18;
const FULL_SIZE_LETTERS = 110;

/** How large a creator's words are set: the longer, the smaller. */
export const endingTextSize = (text: string): number =>
  Math.max(LEAST_SIZE_PX, FULL_SIZE_PX - Math.max(0, [...text].length - FULL_SIZE_LETTERS) * 0.075);
