/*
 * Keeps named text values in the `setting` table, among them a counter of social changes that is
 * raised in a single statement.
 */
import { sql } from 'kysely';
import type { Db } from './database';

export async function readStoredSetting(db: Db, name: string): Promise<string | undefined> {
  return (await db.selectFrom('setting').select('value').where('name', '=', name).executeTakeFirst())?.value;
}

/**
 * Inserts or overwrites in one statement, so two writers of a new name don't collide on the key.
 */
export async function writeStoredSetting(db: Db, name: string, value: string): Promise<void> {
  await db
    .insertInto('setting')
    .values({ name, value })
    .onConflict((conflict) => conflict.column('name').doUpdateSet({ value }))
    .execute();
}

/**
 * No row counts as 0, which fits the first raise: it inserts 1.
 */
export const readSocialRevision = async (db: Db): Promise<number> =>
  Number((await readStoredSetting(db, 'socialRevision')) ?? 0);

/** Counts a change of relationships or names. Call it last in a transaction: everybody waits for this row. */
export async function raiseSocialRevision(tx: Db): Promise<number> {
  // `setting.value` is the row already there. It is text, so '9' is cast to 9, raised to 10 and
  // stored as '10'.
  const raised = sql<string>`cast(cast(setting.value as bigint) + 1 as text)`;
  const { value } = await tx
    .insertInto('setting')
    .values({ name: 'socialRevision', value: '1' })
    .onConflict((conflict) => conflict.column('name').doUpdateSet({ value: raised }))
    .returning('value')
    .executeTakeFirstOrThrow();
  return Number(value);
}
