/*
 * Serves the ratings of worlds and campaigns from the `content_play` rows, which hold a play count
 * and one vote for each player and board. Ratings and eligibility are plain reads that a guest may
 * make too. Played and rate need a signed-in player, and write inside a transaction that goes on
 * only once `holdOpenBoard` has agreed to the board.
 */
import type { FastifyInstance } from 'fastify';
import { sql } from 'kysely';
import type { Db } from '../database/database';
import { notFound, parse } from '../http/refusal';
import type { Services } from '../services';
import { holdOpenBoard, readBoard } from './boards';
import { contentSchema, ratingsSchema, voteSchema } from './schemas';

/**
 * Only rows with a vote count: two up of three give 67 percent, and no votes give 0 instead of a
 * division by zero. On an empty board `champion` is undefined and so drops out of the JSON.
 */
async function readRating(db: Db, contentId: string) {
  const { count, positive } = await db
    .selectFrom('content_play')
    .where('contentId', '=', contentId)
    .where('vote', '!=', 'none')
    .select(({ fn }) => [
      fn.countAll<number>().as('count'),
      fn.countAll<number>().filterWhere('vote', '=', 'up').as('positive'),
    ])
    .executeTakeFirstOrThrow();
  const [first] = await readBoard(db, contentId, 1);
  return {
    count,
    positivePct: count ? Math.round((100 * positive) / count) : 0,
    champion: first && { name: first.name },
  };
}

export function registerRatingRoutes(api: FastifyInstance, { database, db, callers }: Services): void {
  const onOpenBoard = <T>(worldId: string, work: (tx: Db) => Promise<T>) =>
    database.transaction(async (tx) => {
      // The throw comes before `work` is called, so nothing is written for a board that is not
      // open.
      if (!(await holdOpenBoard(database, tx, worldId))) throw notFound('CONTENT_UNAVAILABLE');
      return work(tx);
    });

  api.get('/highscores/ratings', async (request) => {
    const ratings = [];
    for (const id of parse(ratingsSchema, request.query).worldIds)
      ratings.push([id, await readRating(db, id)]);
    return { ok: true, ratings: Object.fromEntries(ratings) };
  });

  api.get('/highscores/rating-eligibility', async (request) => {
    const caller = await callers.optionalPlayer(request);
    const { worldId } = parse(contentSchema, request.query);
    const play =
      caller &&
      (await db
        .selectFrom('content_play')
        .select(['playCount', 'vote'])
        .where('sub', '=', caller.sub)
        .where('contentId', '=', worldId)
        .executeTakeFirst());
    // A guest and a player without a row both end up with these defaults.
    const { playCount = 0, vote = 'none' } = play ?? {};
    return { ok: true, played: playCount > 0, vote, playCount };
  });

  api.post('/highscores/played', async (request) => {
    const { sub } = await callers.player(request);
    const { worldId } = parse(contentSchema, request.body);
    // The first play inserts a row with 1. Later ones add to the stored count inside the database,
    // so two plays at once are both counted, and the vote stays as it was.
    const { playCount } = await onOpenBoard(worldId, (tx) =>
      tx
        .insertInto('content_play')
        .values({ sub, contentId: worldId, playCount: 1 })
        .onConflict((conflict) =>
          conflict
            .columns(['sub', 'contentId'])
            .doUpdateSet({ playCount: sql`content_play."playCount" + 1` }),
        )
        .returning('playCount')
        .executeTakeFirstOrThrow(),
    );
    return { ok: true, playCount };
  });

  api.post('/highscores/rate', async (request) => {
    const { sub } = await callers.player(request);
    const { worldId, vote } = parse(voteSchema, request.body);
    // A second vote overwrites the first on the same row and leaves `playCount` alone.
    await onOpenBoard(worldId, (tx) =>
      tx
        .insertInto('content_play')
        .values({ sub, contentId: worldId, vote })
        .onConflict((conflict) => conflict.columns(['sub', 'contentId']).doUpdateSet({ vote }))
        .execute(),
    );
    return { ok: true };
  });
}
