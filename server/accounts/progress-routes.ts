/*
 * Takes in what a player reports about his play through one POST route, and picks the handling by
 * the body's event. Play time and community campaign time go into the account's game statistics,
 * and whatever else is treated as a campaign event that changes the stored progress. Both paths
 * read a JSON text from the account, change it and write it back inside withAccount, then answer
 * with the result.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { isRecord } from '../../app/scripts/rules/is-record';
import {
  GAMEPLAY_STATS_CATEGORIES,
  GAMEPLAY_STATS_MAX_UPDATE_SECONDS,
} from '../../app/scripts/rules/play-categories';
import { withProgressEvent } from '../../app/scripts/rules/profile-progress';
import type { Db } from '../database/database';
import { identifier, text } from '../http/fields';
import { parse } from '../http/refusal';
import { CAMPAIGN_BOARD_PREFIX, isOpenBoard } from '../scores/boards';
import type { Services } from '../services';
import { claimOperation, updateAccount, withAccount } from './accounts';
import { type GameStats, readGameStats, withCampaignTime, withPlay } from './game-stats';

const position = z.int().min(0).max(9999);
const campaignEventSchema = z.object({
  type: z.literal('campaign'),
  event: z.enum(['started', 'finished']),
  completed: z.boolean().default(false),
  worldKey: z.string().regex(/^campaign:w\d{1,2}$/),
  levelKey: z.string().regex(/^campaign:g\d{1,3}$/),
  worldId: z.preprocess((id) => (typeof id === 'number' ? String(id) : id), text(100)),
  worldNumber: position,
  globalLevel: position,
  levelNumber: position,
  worldName: text(100),
  levelName: text(100),
  mode: text(40),
});

/**
 * What isn't a finite number counts as 0, the rest is rounded down and held between 0 and most.
 * With most = 1, 2.7 becomes 1 and -3 becomes 0, so a bad amount never makes the whole update
 * invalid.
 */
const upTo = (most: number) =>
  z
    .number()
    .catch(0)
    .transform((amount) => Math.min(most, Math.max(0, Math.floor(amount))));
const timedSchema = z.object({
  operationId: identifier(300).optional().catch(undefined),
  playTimeSeconds: upTo(GAMEPLAY_STATS_MAX_UPDATE_SECONDS),
});
const playSchema = timedSchema.extend({ category: z.enum(GAMEPLAY_STATS_CATEGORIES), gamesPlayed: upTo(1) });
const communityTimeSchema = timedSchema.extend({ campaignId: text(200) });

export function registerProgressRoutes(api: FastifyInstance, { database, callers, clock }: Services): void {
  function recordCampaignEvent(sub: string, body: unknown) {
    const event = parse(campaignEventSchema, body);
    return withAccount(database, sub, async (account, tx) => {
      const progress = withProgressEvent(JSON.parse(account.progress), event, clock());
      await updateAccount(tx, sub, { progress: JSON.stringify(progress) });
      return { ok: true, progress };
    });
  }

  /** Never a refusal: the client would repeat the update for ever, and hold back all later ones. */
  function countOnce<Update extends { operationId?: string }>(
    sub: string,
    update: Update | undefined,
    count: (stats: GameStats, update: Update, tx: Db) => GameStats | Promise<GameStats>,
  ) {
    return withAccount(database, sub, async (account, tx) => {
      let gameStats = readGameStats(account.gameStats);
      // An update that failed its schema arrives as undefined and changes nothing. The claim runs
      // in the transaction that also writes the statistics, so that the two succeed or fail
      // together. An update without an operationId has nothing to claim and is counted as it
      // comes.
      if (update && (!update.operationId || (await claimOperation(tx, sub, update.operationId, clock())))) {
        gameStats = await count(gameStats, update, tx);
        await updateAccount(tx, sub, { gameStats: JSON.stringify(gameStats) });
      }
      return { ok: true, gameStats };
    });
  }

  api.post('/user/progress', async (request) => {
    const { sub } = await callers.player(request);
    const { body } = request;
    // A body that is no record makes this value false, which matches no case and so ends in the
    // strict campaign schema.
    switch (isRecord(body) && body.event) {
      case 'gameStats':
        return countOnce(sub, playSchema.safeParse(body).data, withPlay);
      case 'communityContentTime':
        return countOnce(sub, communityTimeSchema.safeParse(body).data, async (stats, update, tx) => {
          const { campaignId, playTimeSeconds } = update;
          // The prefix is tested first, so the database is asked only about ids of that kind.
          // Without an open board the statistics come back unchanged.
          const counts = campaignId.startsWith(CAMPAIGN_BOARD_PREFIX) && (await isOpenBoard(tx, campaignId));
          return counts ? withCampaignTime(stats, campaignId, playTimeSeconds) : stats;
        });
      default:
        return recordCampaignEvent(sub, body);
    }
  });
}
