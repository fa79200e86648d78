import { z } from 'zod';
import { cleanText, storableText } from '../database/text';

/** A text that is cut to its limit; anything else, or nothing, reads as "". */
export const text = (limit: number) =>
  z
    .unknown()
    .optional()
    .transform((value) => cleanText(value, limit));

/** A text that names something, and so is taken whole or not at all. */
export const identifier = (limit: number) =>
  z
    .string()
    .min(1)
    .max(limit)
    .refine((value) => value === storableText(value), 'holds characters that are not allowed');

/** A list or a record with at most so many members. One that has more is refused before any of them is looked at. */
export const few = <Schema extends z.ZodType>(most: number, schema: Schema) =>
  z
    .unknown()
    .refine(
      (sent) => typeof sent !== 'object' || Object.keys(sent ?? {}).length <= most,
      'holds too many entries',
    )
    .pipe(schema);

/** The id of a world or a campaign. */
export const contentId = z.string().regex(/^[\w-]{1,100}$/);
