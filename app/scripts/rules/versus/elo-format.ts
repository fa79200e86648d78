/** Where every player begins. */
export const FIRST_ELO = 300;

/** Halves go away from zero; what is no number counts as the fallback. */
function wholeRating(value: unknown, fallback: number): number {
  const rating = Number(value ?? fallback);
  const known = Number.isFinite(rating) ? rating : fallback;
  return Math.sign(known) * Math.round(Math.abs(known)) || 0;
}

/** A rating as the player's language writes it. */
export function formatElo(value: unknown, language = 'en'): string {
  const locale = ['en', 'es', 'zh'].find((code) => language.startsWith(code)) ?? 'en';
  return new Intl.NumberFormat(locale, { maximumFractionDigits: 0 }).format(wholeRating(value, FIRST_ELO));
}

/** How much a match has changed a rating, with its sign. */
export function formatEloDelta(value: unknown, language = 'en'): string {
  const change = wholeRating(value, 0);
  const sign = change > 0 ? '+' : change < 0 ? '−' : '';
  return sign + formatElo(Math.abs(change), language);
}
