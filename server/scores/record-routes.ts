/*
 * Takes in scores and answers questions about the boards. A posted record is parsed,
 * fingerprinted, and then filed under a lock on its board, unless the same one was filed lately.
 * The check and top routes only read, and need no player.
 */
import { createHash } from 'node:crypto';
import type { FastifyInstance } from 'fastify';
import type { Db } from '../database/database';
import { ANONYMOUS_WRITE_LIMIT } from '../http/api';
import { JSON_TYPE } from '../http/kept-answer';
import { parse } from '../http/refusal';
import type { Services } from '../services';
import { fileScore, holdOpenBoard, isOpenBoard, rankOf, toScoreRow } from './boards';
import { latestCoopPlayers } from './coop-players';
import { checkSchema, recordSchema, topSchema } from './schemas';
import { createTopAnswers } from './top-answers';

/** The client repeats a record without any id; within this time the same one is a repeat. */
const REPEAT_WINDOW_MS = 7 * 24 * 60 * 60 * 1000;

/** A record is refused for good with a 200: any other answer would block the client's queue. */
const refused = (code: string, error: string) => ({ ok: false, code, error });

export function registerRecordRoutes(api: FastifyInstance, { database, db, callers, clock }: Services): void {
  // Made once, so that all requests share the kept answers.
  const answerTop = createTopAnswers(db);
  const findRepeat = (tx: Db, fingerprint: string) =>
    tx
      .selectFrom('score')
      .selectAll()
      .where('fingerprint', '=', fingerprint)
      .where('createdAt', '>', clock() - REPEAT_WINDOW_MS)
      .executeTakeFirst();

  const config = { silentWhenPassing: true, rateLimit: ANONYMOUS_WRITE_LIMIT };
  api.post('/highscores', { config }, async (request) => {
    const userSub = (await callers.playerOrGuest(request))?.sub ?? '';
    // Parsed without throwing, since a bad record has to be answered with a 200. Unknown fields
    // such as a claimed `userSub` are dropped here.
    const sent = recordSchema.safeParse(request.body).data;
    if (!sent) return refused('INVALID_RECORD', 'This is not a valid record.');
    const { worldId } = sent;
    // Hashes the record as parsed: scores of 50 and 50.7 both become 50 and give the same
    // fingerprint.
    const fingerprint = createHash('sha256')
      .update(JSON.stringify([userSub, sent]))
      .digest('base64url');

    return database.transaction(async (tx) => {
      // Must come before the search for a repeat, or two equal requests at once would both find
      // none and both be filed. Equal records name the same board, so they wait for the same lock.
      await database.lock(tx, `board:${worldId}`);
      if (!(await holdOpenBoard(database, tx, worldId))) {
        return refused('CONTENT_UNAVAILABLE', 'This world is not public.');
      }
      const repeat = await findRepeat(tx, fingerprint);
      if (repeat) return { ok: true, record: toScoreRow(repeat) };
      const coopPlayers = worldId === 'coop' && userSub ? await latestCoopPlayers(tx, userSub) : undefined;
      const record = await fileScore(tx, { ...sent, userSub, coopPlayers, createdAt: clock() }, fingerprint);
      return { ok: true, record };
    });
  });

  api.get('/highscores/check', async (request) => {
    const { worldId, score } = parse(checkSchema, request.query);
    const { qualifies, ...place } = await rankOf(db, worldId, score);
    // The board is looked up only if the score would qualify.
    return { ok: true, ...place, qualifies: qualifies && (await isOpenBoard(db, worldId)) };
  });

  api.get('/highscores/top', async (request, reply) => {
    const { worldId, limit } = parse(topSchema, request.query);
    // The answer may be a Buffer of finished JSON, which would go out as a binary type if none
    // were set.
    return reply.type(JSON_TYPE).send(await answerTop(worldId, limit));
  });
}
