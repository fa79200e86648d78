const MINUS = '\u2212';

/** A formatter is costly to make, and a counting score needs one in every frame. */
const formatters = new Map<string, Intl.NumberFormat>();

/** Points in the language's own digits. Spanish leaves four-digit numbers ungrouped unless told otherwise. */
export function pointsText(points: number, locale: string): string {
  let formatter = formatters.get(locale);
  if (!formatter) {
    formatter = new Intl.NumberFormat(locale, { useGrouping: 'always' });
    formatters.set(locale, formatter);
  }
  return formatter.format(Math.abs(points));
}

/** For views that know no more of the language than their page does. */
export const pagePointsText = (points: number, { documentElement }: Document): string =>
  pointsText(points, documentElement.lang || 'en');

export const lostPointsText = (points: number, locale: string): string => MINUS + pointsText(points, locale);

export const signedPointsText = (points: number, locale: string): string =>
  (points < 0 ? MINUS : '+') + pointsText(points, locale);
