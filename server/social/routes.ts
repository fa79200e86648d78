import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { foldForSearch } from '../../app/scripts/rules/search-text';
import type { Leaderboard, SocialSnapshot } from '../../app/scripts/rules/wire/social';
import { decodeCursor } from '../http/cursor';
import { identifier, text } from '../http/fields';
import { parse, Refusal } from '../http/refusal';
import type { Relay } from '../realtime/relay';
import type { Services } from '../services';
import type { SocialCaller } from './caller';
import type { EmailLookup } from './email-lookup';
import { listPlayers, snapshotOf } from './lists';
import { readLeaderboard } from './players';
import { createPresence } from './presence';
import { changeFriendship, type FriendChange } from './relationships';

const PAGE_SIZE = 24;
const LEADERBOARD_SIZE = 100;

const limit = (most: number) =>
  z.coerce
    .number()
    .int()
    .min(1)
    .default(most)
    .transform((wanted) => Math.min(wanted, most));
const playerId = identifier(160);
const operationId = identifier(200);

const usersQuery = z.object({
  view: z.enum(['public', 'friends', 'requests']).default('public'),
  q: text(128),
  limit: limit(PAGE_SIZE),
  cursor: z.string().optional(),
});
const statusBody = z.object({ ids: z.array(playerId).max(PAGE_SIZE) });
const friendsBody = z.union([
  z.object({ targetEmail: identifier(160), operationId }),
  z.object({
    targetId: playerId,
    action: z.enum(['request', 'accept', 'decline', 'cancel', 'remove']),
    operationId,
    relationshipId: text(100),
  }),
]);
const sessionBody = z.object({ sessionId: identifier(100) });
const presenceBody = sessionBody.extend({ activity: z.enum(['playing', 'available']) });
const leaderboardQuery = z.object({ limit: limit(LEADERBOARD_SIZE) });

export interface SocialDeps {
  relay: Relay;
  callerOf: SocialCaller;
  lookUpEmail: EmailLookup;
}

export function registerSocialRoutes(api: FastifyInstance, services: Services, deps: SocialDeps): void {
  const { db, clock } = services;
  const { relay, callerOf, lookUpEmail } = deps;
  const presence = createPresence(services, relay);

  async function change(sub: string, wish: FriendChange): Promise<void> {
    const revision = await changeFriendship(services, sub, wish);
    if (revision !== undefined) relay.notify([sub, wish.targetId], { type: 'social.changed', revision });
  }

  /** The answer is the same whether or not the address belongs to a player. */
  async function requestByEmail(sub: string, email: string, operationId: string): Promise<SocialSnapshot> {
    const answer = await snapshotOf(db, sub, [], clock());
    const targetId = await lookUpEmail(sub, email);
    if (!targetId) return answer;
    await change(sub, { targetId, action: 'request', operationId }).catch((error) => {
      if (!(error instanceof Refusal && error.code === 'FRIEND_LIMIT')) throw error;
    });
    return answer;
  }

  api.get('/social/users', async (request) => {
    const { sub } = await callerOf(request);
    const { view, q, limit, cursor } = parse(usersQuery, request.query);
    const after = cursor ? decodeCursor(cursor) : undefined;
    return listPlayers(db, sub, { view, search: foldForSearch(q), limit, after }, clock());
  });

  api.post('/social/status', async (request) => {
    const { sub } = await callerOf(request);
    return snapshotOf(db, sub, parse(statusBody, request.body).ids, clock());
  });

  api.post('/social/friends', async (request) => {
    const { sub } = await callerOf(request);
    const body = parse(friendsBody, request.body);
    if ('targetEmail' in body) return requestByEmail(sub, body.targetEmail, body.operationId);
    await change(sub, body);
    return snapshotOf(db, sub, [body.targetId], clock());
  });

  api.post('/social/presence', async (request) => {
    const { sub } = await callerOf(request);
    const { sessionId, activity } = parse(presenceBody, request.body);
    await presence.renew(sub, sessionId, activity);
    return { ok: true };
  });

  api.delete('/social/presence', async (request) => {
    const { sub } = await callerOf(request);
    await presence.withdraw(sub, parse(sessionBody, request.body).sessionId);
    return { ok: true };
  });

  api.get('/social/leaderboard', async (request): Promise<Leaderboard> => {
    return { ok: true, players: await readLeaderboard(db, parse(leaderboardQuery, request.query).limit) };
  });
}
