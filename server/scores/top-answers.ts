import type { Db } from '../database/database';
import { keepAnswer } from '../http/kept-answer';
import { BOARD_SIZE, bestRows, FIXED_BOARDS, readBoard } from './boards';

/** Changes with every row that comes onto the board or leaves it, and is read from the index alone. */
const readBoardMark = (db: Db, worldId: string) =>
  db
    .selectFrom(bestRows(db, worldId).select(['score', 'tieBreak', 'createdAt']).as('best'))
    .select(({ fn }) => [
      fn.sum('score').as('score'),
      fn.sum('tieBreak').as('tieBreak'),
      fn.sum('createdAt').as('createdAt'),
    ])
    .executeTakeFirstOrThrow();

/** The body of GET `/highscores/top`. The fixed boards are often asked for whole, and are kept until they change. */
export function createTopAnswers(db: Db): (worldId: string, limit: number) => Promise<Buffer | object> {
  const write = async (worldId: string, limit: number) => ({
    ok: true,
    scores: await readBoard(db, worldId, limit),
  });
  const whole = new Map(
    FIXED_BOARDS.map((board) => [
      board,
      keepAnswer(
        () => readBoardMark(db, board),
        () => write(board, BOARD_SIZE),
      ),
    ]),
  );
  return (worldId, limit) => (limit === BOARD_SIZE && whole.get(worldId)?.()) || write(worldId, limit);
}
