const UNSTORABLE = /[\0\p{Surrogate}]/gu;

/** Drops what PostgreSQL refuses in a text: NUL, and halves of a surrogate pair. */
export const storableText = (text: string): string => text.replace(UNSTORABLE, '');

/** A client's text, trimmed and cut to `limit` UTF-16 units without splitting an emoji. Anything but a text gives "". */
export function cleanText(value: unknown, limit: number): string {
  if (typeof value !== 'string') return '';
  return storableText(storableText(value).trim().slice(0, limit)).trimEnd();
}
