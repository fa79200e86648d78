/*
 * Checks and tidies what the score routes receive. A missing or empty board id means the campaign.
 */
import { z } from 'zod';
import { text } from '../http/fields';
import { BOARD_SIZE } from './boards';

const MAX_SCORE = 999_999_999;
const MAX_CLASSIC_SCORE = 50_000_000;
const MAX_RATED_IDS = 400;
/** As long as the names of worlds: it is shown in their place. */
const MAX_WORLD_TEXT = 32;

const boardId = z.string().regex(/^(community-campaign:)?[\w-]{1,100}$/);
const boardOrCampaign = z.preprocess((id) => id || 'campaign', boardId);
/**
 * The limits apply before rounding down: with a least of 1, 1.9 becomes 1 but 0.9 is refused.
 */
const whole = (least: number, most: number) => z.number().min(least).max(most).transform(Math.floor);

/**
 * A bad level or duration falls back to 0 or 1, while a bad score or board refuses the whole
 * record.
 */
export const recordSchema = z
  .object({
    worldId: boardOrCampaign,
    score: whole(1, MAX_SCORE),
    name: text(24),
    world: z.union([whole(0, 1e6), text(MAX_WORLD_TEXT)]),
    level: whole(0, 1e6).catch(0),
    cause: text(40).transform((cause) => cause || null),
    causeLabel: text(80).transform((label) => label || undefined),
    durationSeconds: whole(1, 1e9).catch(1),
  })
  .refine(({ worldId, score }) => worldId !== 'classic' || score <= MAX_CLASSIC_SCORE);

export const checkSchema = z.object({
  worldId: boardOrCampaign,
  score: z.coerce.number().pipe(whole(0, 1e15)),
});

/**
 * A limit above the board's size is cut down, not refused.
 */
export const topSchema = z.object({
  worldId: boardOrCampaign,
  limit: z.coerce
    .number()
    .int()
    .min(1)
    .default(100)
    .transform((limit) => Math.min(limit, BOARD_SIZE)),
});

/**
 * Doubles and blanks go before the count is checked: `a,,a,b` is two ids.
 */
export const ratingsSchema = z.object({
  worldIds: z
    .string()
    .transform((ids) => [...new Set(ids.split(',').filter(Boolean))])
    .pipe(z.array(boardId).max(MAX_RATED_IDS)),
});

export const contentSchema = z.object({ worldId: boardOrCampaign });
export const voteSchema = contentSchema.extend({ vote: z.enum(['up', 'down']) });
