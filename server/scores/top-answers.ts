import type { Db } from '../database/database';
import { BOARD_SIZE, FIXED_BOARDS, readBoard } from './boards';

/** Changes with every row that comes or goes, at whichever process, and is read from the index alone. */
async function readBoardMark(db: Db, worldId: string): Promise<string> {
  const sums = await db
    .selectFrom('score')
    .where('worldId', '=', worldId)
    .select(({ fn }) => [
      fn.sum('score').as('score'),
      fn.sum('tieBreak').as('tieBreak'),
      fn.sum('createdAt').as('createdAt'),
    ])
    .executeTakeFirstOrThrow();
  return JSON.stringify(sums);
}

/** The body of GET `/highscores/top`. The fixed boards are often asked for whole, and are kept until they change. */
export function createTopAnswers(db: Db): (worldId: string, limit: number) => Promise<Buffer> {
  const kept = new Map<string, { mark: string; body: Buffer }>();
  const write = async (worldId: string, limit: number) =>
    Buffer.from(JSON.stringify({ ok: true, scores: await readBoard(db, worldId, limit) }));

  return async (worldId, limit) => {
    if (limit < BOARD_SIZE || !FIXED_BOARDS.includes(worldId)) return write(worldId, limit);
    // Read first: a body may be newer than its mark, never older.
    const mark = await readBoardMark(db, worldId);
    const known = kept.get(worldId);
    if (known?.mark === mark) return known.body;
    const body = await write(worldId, limit);
    kept.set(worldId, { mark, body });
    return body;
  };
}
