// A parsed object may carry its own `toString` and `valueOf`, and then `String` and `Number` throw on it.

export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : '';

/** NaN when unreadable. */
export const numberOf = (value: unknown): number =>
  typeof value === 'number' || typeof value === 'string' ? Number(value) : Number.NaN;

export const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);
export const isSafeInteger = (value: unknown): value is number => Number.isSafeInteger(value);
export const isList = (value: unknown): value is readonly unknown[] => Array.isArray(value);

/** Rounded down, and `least` when smaller or unreadable. */
export function wholeOf(value: unknown, least = 0): number {
  const whole = Math.floor(numberOf(value));
  return Number.isFinite(whole) ? Math.max(least, whole) : least;
}

/** Rounded to the nearest, and `least` when smaller or unreadable. */
export const roundedOf = (value: unknown, least = 0): number => wholeOf(Math.round(numberOf(value)), least);

/** Undefined for whatever isn't JSON text. */
export function parseJson(text: unknown): unknown {
  try {
    return typeof text === 'string' ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}
