const UNSTORABLE = /[\0\p{Surrogate}]/gu;

/** Drops what PostgreSQL refuses in a text: NUL, and halves of a surrogate pair. */
export const storableText = (text: string): string => text.replace(UNSTORABLE, '');

/** They turn round what follows them, also the sentence in which a player's name stands. */
const TURNING = /[\u202A-\u202E\u2066-\u2069]/g;

/** What others read. */
export const readableText = (text: string): string => storableText(text).replace(TURNING, '');

/** A client's text, trimmed and cut to `limit` UTF-16 units without splitting an emoji. Anything but a text gives "". */
export function cleanText(value: unknown, limit: number): string {
  if (typeof value !== 'string') return '';
  return storableText(readableText(value).trim().slice(0, limit)).trimEnd();
}
