/*
 * Serves the classic levels to anybody and lets the administrator replace them as a whole. The
 * levels lie in a single row with a revision, and a save must name the revision that it was edited
 * from.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { validateClassicLevels } from '../../app/scripts/rules/classic/campaign-file';
import type { Db } from '../database/database';
import { MIB } from '../http/api';
import { parse, Refusal } from '../http/refusal';
import type { Services } from '../services';

/**
 * Every save uses this id, so the insert turns into an update once the row exists.
 */
const ONLY_ROW = 1;

const saveSchema = z.object({ data: z.unknown(), revision: z.int().min(0) });

const readStored = (db: Db) => db.selectFrom('classic').select(['revision', 'data']).executeTakeFirst();

/** A bad campaign must never be stored: the editor can't open it, and so can't replace it. */
function validated(data: unknown): string {
  try {
    // What gets stored is the validator's result, not the data as sent.
    return JSON.stringify(validateClassicLevels(data));
  } catch (error) {
    throw new Refusal(
      400,
      'INVALID_CLASSIC_LEVELS',
      error instanceof Error ? error.message : 'Invalid levels.',
    );
  }
}

export function registerClassicRoutes(api: FastifyInstance, { database, db, callers }: Services): void {
  api.get('/classic/levels', async () => {
    const stored = await readStored(db);
    if (!stored) return { ok: true, revision: 0, found: false };
    return { ok: true, revision: stored.revision, found: true, data: JSON.parse(stored.data) };
  });

  const roomForLevels = { bodyLimit: 4 * MIB, config: { admit: callers.admin } };
  api.put('/admin/classic/levels', roomForLevels, async (request) => {
    await callers.admin(request);
    const sent = parse(saveSchema, request.body);
    // Validation comes before the transaction, so a bad campaign is refused without taking the
    // lock.
    const next = { data: validated(sent.data), revision: sent.revision + 1 };
    await database.transaction(async (tx) => {
      await database.lock(tx, 'classic');
      // The lock makes this comparison hold until the write, even while there is no row yet, which
      // counts as revision 0. If two editors both save from 3, the first stores 4 and the second
      // finds 4 and gets 409.
      if (sent.revision !== ((await readStored(tx))?.revision ?? 0)) {
        throw new Refusal(409, 'CLASSIC_LEVELS_CHANGED', 'The levels were changed in the meantime.');
      }
      await tx
        .insertInto('classic')
        .values({ id: ONLY_ROW, ...next })
        .onConflict((conflict) => conflict.column('id').doUpdateSet(next))
        .execute();
    });
    return { ok: true, revision: next.revision };
  });
}
