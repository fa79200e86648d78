import { createHash, randomUUID } from 'node:crypto';
import { identifier } from '../http/fields';

/** The same for each try of one creation. */
export const requestIdSchema = identifier(100).optional();

/** Whoever never got the answer to a creation sends it again, and means the world or campaign that it has made. */
export function idOfNewContent(sub: string, requestId?: string): string {
  if (requestId === undefined) return randomUUID();
  const digits = createHash('sha256')
    .update(JSON.stringify([sub, requestId]))
    .digest('hex');
  return digits.slice(0, 32).replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}
