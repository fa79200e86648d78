/*
 * Takes error reports without asking who sends them, and lets an administrator page through and
 * delete them. A report is reduced to the schema's fields and kept as one JSON text beside its id
 * and time of receipt, then spread out again for reading. One newest-first query serves both
 * sides: it finds the rows to drop after a write, and orders the pages.
 */
import { randomUUID } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { ANONYMOUS_WRITE_LIMIT, KIB } from '../http/api';
import { decodeCursor, pageOf } from '../http/cursor';
import { identifier, text } from '../http/fields';
import { parse } from '../http/refusal';
import type { Services } from '../services';

const KEPT_REPORTS = 10_000;
const PAGE_SIZE = 25;

const textOrNumber = (limit: number) => z.union([z.number(), text(limit)]);
/**
 * Anything but a number, also a missing one, reads as null and does not refuse the report.
 */
const numberOrNull = z.number().nullable().catch(null);

const reportSchema = z.object({
  eventType: z.literal('client_error'),
  source: text(60),
  occurredAt: text(40),
  version: text(32),
  platform: z.enum(['desktop', 'web']).catch('web'),
  message: text(500),
  stack: text(4000),
  location: text(300),
  userId: text(128),
  mode: text(40),
  world: textOrNumber(128),
  level: textOrNumber(64),
  playSeconds: numberOrNull,
  score: numberOrNull,
});
const pageSchema = z.object({ nextToken: z.string().optional() });
const pathSchema = z.object({ id: identifier(100) });

/** What went wrong in the players' games, for the administrator to read. */
export function registerErrorLogRoutes(
  api: FastifyInstance,
  { database, db, callers, clock }: Services,
): void {
  const newestFirst = db.selectFrom('client_error').orderBy('receivedAt', 'desc').orderBy('id', 'desc');

  api.post(
    '/errors',
    { bodyLimit: 16 * KIB, config: { rateLimit: ANONYMOUS_WRITE_LIMIT } },
    async (request) => {
      const report = JSON.stringify(parse(reportSchema, request.body));
      await database.transaction(async (tx) => {
        await tx
          .insertInto('client_error')
          .values({ id: randomUUID(), receivedAt: clock(), report })
          .execute();
        // Skips the 10,000 newest rows, so the 10,001st is the first to go.
        const oldest = newestFirst.select('id').limit(KEPT_REPORTS).offset(KEPT_REPORTS);
        await tx.deleteFrom('client_error').where('id', 'in', oldest).execute();
      });
      return { ok: true };
    },
  );

  api.get('/admin/client-errors', async (request) => {
    await callers.admin(request);
    const { nextToken } = parse(pageSchema, request.query);
    // The 26th row is never shown: it only tells pageOf that another page follows.
    let query = newestFirst.selectAll().limit(PAGE_SIZE + 1);
    if (nextToken) {
      const { time, id } = decodeCursor(nextToken);
      // Compares time and id together, as the order does: time alone would lose the rest of a
      // millisecond that a page cuts in two.
      query = query.where(({ eb, refTuple, tuple }) =>
        eb(refTuple('receivedAt', 'id'), '<', tuple(time, id)),
      );
    }
    const page = pageOf(await query.execute(), PAGE_SIZE, ({ receivedAt, id }) => ({ time: receivedAt, id }));
    const errors = page.rows.map(({ id, receivedAt, report }) => ({ ...JSON.parse(report), id, receivedAt }));
    return { ok: true, errors, nextToken: page.nextCursor };
  });

  api.delete('/admin/client-errors/:id', async (request) => {
    await callers.admin(request);
    await db.deleteFrom('client_error').where('id', '=', parse(pathSchema, request.params).id).execute();
    return { ok: true };
  });
}
