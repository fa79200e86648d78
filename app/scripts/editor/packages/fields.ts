// How the loose values of a package are read. Whatever breaks a rule ends the whole reading.

export type Fields = Record<string, unknown>;

export function _editorJsonImportError(message: string): never {
  throw new Error(message);
}

export function demand(holds: boolean, message: string): asserts holds {
  if (!holds) _editorJsonImportError(message);
}

export const isAbsent = (value: unknown): value is null | undefined => value === null || value === undefined;

export const textOf = (value: unknown): string => String(value ?? '');

/** A text that a player reads: trimmed, and cut to its limit without half an emoji at its end. */
export const shortText = (value: unknown, maxLength: number): string =>
  String(value || '')
    .trim()
    .slice(0, maxLength)
    .replace(/\p{Surrogate}$/u, '');

/** NaN for what is absent, for objects and lists, and for a text that holds no number. */
export const numberOf = (value: unknown): number =>
  typeof value === 'object' && value !== null ? Number.NaN : Number(value);

interface NumberRule {
  min: number;
  max?: number;
  integer?: boolean;
}

export function _editorJsonImportNumber(
  value: unknown,
  name: string,
  { min, max = Number.POSITIVE_INFINITY, integer = true }: NumberRule,
): number {
  const number = numberOf(value);
  demand(Number.isFinite(number), `${name}: invalid number`);
  demand(!integer || Number.isInteger(number), `${name}: must be an integer`);
  demand(number >= min, `${name}: below minimum ${min}`);
  demand(number <= max, `${name}: above maximum ${max}`);
  return number;
}
