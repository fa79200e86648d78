import { z } from 'zod';
import { identifier } from './fields';
import { badRequest } from './refusal';

/** The last row of a page. */
export interface Cursor {
  time: number;
  id: string;
}

const cursorSchema = z.tuple([z.int(), identifier(300)]);

export const encodeCursor = ({ time, id }: Cursor): string =>
  Buffer.from(JSON.stringify([time, id])).toString('base64url');

export function decodeCursor(encoded: string): Cursor {
  try {
    const [time, id] = cursorSchema.parse(JSON.parse(Buffer.from(encoded, 'base64url').toString()));
    return { time, id };
  } catch {
    throw badRequest('The cursor is not one of ours.');
  }
}

/** Cuts rows that were fetched with a limit of `size + 1` into a page and, if more follow, its cursor. */
export function pageOf<Row>(rows: Row[], size: number, cursorOf: (row: Row) => Cursor) {
  return {
    rows: rows.slice(0, size),
    nextCursor: rows.length > size ? encodeCursor(cursorOf(rows[size - 1])) : undefined,
  };
}
