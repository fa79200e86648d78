// A designer arranges the worlds of each tab by themselves, so places count among worlds of the same state.
import type { Database, Db } from '../database/database';
import type { WorldRow } from './world-rows';

export async function nextOrder(db: Db, sub: string): Promise<number> {
  const last = await db
    .selectFrom('world')
    .select('order')
    .where('userId', '=', sub)
    .orderBy('order', 'desc')
    .limit(1)
    .executeTakeFirst();
  return last ? last.order + 1 : 0;
}

/** Puts the world at that place and numbers the others anew: publishing and deleting leave gaps behind. */
export async function moveWorld(
  database: Database,
  { worldId, userId, isPublic, approved }: WorldRow,
  place: number,
): Promise<void> {
  await database.transaction(async (tx) => {
    const tab = tx
      .selectFrom('world')
      .select(['worldId', 'order', 'createdAt'])
      .where('userId', '=', userId)
      .where('isPublic', '=', isPublic)
      .where('approved', '=', approved)
      .orderBy('worldId');
    const rows = await database.forUpdate(tab).execute();
    const others = rows
      .filter((row) => row.worldId !== worldId)
      .sort((a, b) => a.order - b.order || a.createdAt - b.createdAt);
    const moved = rows.filter((row) => row.worldId === worldId);
    for (const [order, row] of others.toSpliced(place, 0, ...moved).entries()) {
      if (row.order === order) continue;
      await tx.updateTable('world').set({ order }).where('worldId', '=', row.worldId).execute();
    }
  });
}
