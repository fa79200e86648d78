const MINUS = '\u2212';

/** Points in the language's own digits. Spanish leaves four-digit numbers ungrouped unless told otherwise. */
export const pointsText = (points: number, locale: string): string =>
  new Intl.NumberFormat(locale, { useGrouping: 'always' }).format(Math.abs(points));

export const lostPointsText = (points: number, locale: string): string => MINUS + pointsText(points, locale);

export const signedPointsText = (points: number, locale: string): string =>
  (points < 0 ? MINUS : '+') + pointsText(points, locale);
