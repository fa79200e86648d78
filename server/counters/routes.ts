/*
 * Counts for each level how often it was played and completed, and gives out both numbers. Reports
 * need no sign-in and are held to a rate limit instead. Nothing ties a report to a player or
 * recognises a repeat, so each one adds to the totals.
 */
import type { FastifyInstance } from 'fastify';
import { sql } from 'kysely';
import { z } from 'zod';
import { ANONYMOUS_WRITE_LIMIT } from '../http/api';
import { identifier } from '../http/fields';
import { parse } from '../http/refusal';
import type { Services } from '../services';

// Keys are opaque beyond their prefix: the id of a Steam player holds a colon.
const levelSchema = z.object({ levelKey: identifier(300).regex(/^(campaign|user):./) });
const reportSchema = levelSchema.extend({
  event: z.enum(['finished', 'played', 'completed']),
  completed: z.boolean().nullish(),
});

/** How often each level was played and completed, by anybody. */
export function registerCounterRoutes(api: FastifyInstance, { db }: Services): void {
  api.get('/stats', async (request) => {
    const { levelKey } = parse(levelSchema, request.query);
    const counts = await db
      .selectFrom('level_stat')
      .select(['timesPlayed', 'timesCompleted'])
      .where('levelKey', '=', levelKey)
      .executeTakeFirst();
    // The zeros stand for a level without a row, since spreading undefined adds nothing.
    return { ok: true, timesPlayed: 0, timesCompleted: 0, ...counts };
  });

  api.post('/stats', { config: { rateLimit: ANONYMOUS_WRITE_LIMIT } }, async (request) => {
    const { levelKey, event, completed } = parse(reportSchema, request.body);
    const timesPlayed = event === 'completed' ? 0 : 1;
    // "finished" with completed set adds 1 to both counts, and without it only a play. "completed"
    // adds no play, and "played" adds no completion whatever the flag says.
    const timesCompleted = event === 'completed' || (event === 'finished' && completed) ? 1 : 0;
    // Adding within a single statement means that reports arriving together don't overwrite each
    // other's counts.
    await db
      .insertInto('level_stat')
      .values({ levelKey, timesPlayed, timesCompleted })
      .onConflict((conflict) =>
        conflict.column('levelKey').doUpdateSet({
          timesPlayed: sql`level_stat."timesPlayed" + ${timesPlayed}`,
          timesCompleted: sql`level_stat."timesCompleted" + ${timesCompleted}`,
        }),
      )
      .execute();
    return { ok: true };
  });
}
