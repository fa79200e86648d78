/** Of an answer that is already written. */
export const JSON_TYPE = 'application/json; charset=utf-8';

/**
 * Writes a large answer anew only when its mark has changed. Whatever may change the answer must change the mark, at
 * whichever process it happens.
 */
export function keepAnswer(
  readMark: () => Promise<unknown>,
  write: () => Promise<object>,
): () => Promise<Buffer> {
  let kept: { mark: string; body: Promise<Buffer> } | undefined;
  return async () => {
    // Read first: a body may be newer than its mark, never older.
    const mark = JSON.stringify(await readMark());
    if (kept?.mark === mark) return kept.body;
    const own = { mark, body: write().then((answer) => Buffer.from(JSON.stringify(answer))) };
    kept = own;
    own.body.catch(() => {
      if (kept === own) kept = undefined;
    });
    return own.body;
  };
}
