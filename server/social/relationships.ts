import { randomUUID } from 'node:crypto';
import { isBotId, versusBot } from '../../app/scripts/rules/versus/versus-bots';
import type { FriendAction, Relationship } from '../../app/scripts/rules/wire/social';
import { claimOperation } from '../accounts/accounts';
import type { Db } from '../database/database';
import { raiseSocialRevision } from '../database/stored-settings';
import { notFound, Refusal } from '../http/refusal';
import type { Services } from '../services';

const MAX_RELATIONSHIPS = 200;
/** What each action but a request expects to find. */
const EXPECTED_STATUS = {
  accept: 'incoming',
  decline: 'incoming',
  cancel: 'outgoing',
  remove: 'accepted',
} as const;

export interface FriendChange {
  targetId: string;
  action: FriendAction;
  operationId: string;
  /** Of the relationship that the player saw, if any. */
  relationshipId?: string;
}

/** All of a player's, by the other one's id. */
export async function readRelationships(db: Db, sub: string): Promise<Map<string, Relationship>> {
  const rows = await db
    .selectFrom('relationship')
    .selectAll()
    .where((row) => row.or([row('lowSub', '=', sub), row('highSub', '=', sub)]))
    .execute();
  return new Map(
    rows.map(({ id, lowSub, highSub, requester, status }) => [
      lowSub === sub ? highSub : lowSub,
      { id, status: status === 'outgoing' && requester !== sub ? 'incoming' : status },
    ]),
  );
}

export const friendsAmong = (relationships: Map<string, Relationship>): string[] =>
  [...relationships].filter(([, { status }]) => status === 'accepted').map(([id]) => id);

async function request(tx: Db, sub: string, targetId: string, ownCount: number, now: number): Promise<void> {
  const isBot = isBotId(targetId);
  const target = isBot
    ? versusBot(targetId)
    : await tx.selectFrom('account').select('sub').where('sub', '=', targetId).executeTakeFirst();
  if (!target) throw notFound('PLAYER_NOT_FOUND');
  const targetCount = isBot ? 0 : (await readRelationships(tx, targetId)).size;
  if (Math.max(ownCount, targetCount) >= MAX_RELATIONSHIPS) {
    throw new Refusal(409, 'FRIEND_LIMIT', 'The friends list is full.');
  }
  const [lowSub, highSub] = [sub, targetId].sort();
  const status = isBot ? 'accepted' : 'outgoing';
  await tx
    .insertInto('relationship')
    .values({ id: randomUUID(), lowSub, highSub, requester: sub, status, createdAt: now })
    .execute();
}

/** Answers the new social revision, or nothing when all was so already. */
export function changeFriendship(
  { database, clock }: Services,
  sub: string,
  { targetId, action, operationId, relationshipId }: FriendChange,
): Promise<number | undefined> {
  if (targetId === sub) throw new Refusal(400, 'SELF_TARGET', 'You cannot add yourself.');
  return database.transaction(async (tx) => {
    for (const id of [sub, targetId].sort()) await database.lock(tx, `friends:${id}`);
    if (!(await claimOperation(tx, sub, operationId, clock()))) return undefined;
    const own = await readRelationships(tx, sub);
    const known = own.get(targetId);
    if (action === 'request') {
      if (known && known.status !== 'incoming') return undefined;
    } else if (known?.status !== EXPECTED_STATUS[action] || (relationshipId && relationshipId !== known.id)) {
      throw new Refusal(409, 'REQUEST_CHANGED', 'This request has changed.');
    }

    if (!known) await request(tx, sub, targetId, own.size, clock());
    // Two requests that cross are a friendship too.
    else if (action === 'accept' || action === 'request') {
      await tx.updateTable('relationship').set({ status: 'accepted' }).where('id', '=', known.id).execute();
    } else await tx.deleteFrom('relationship').where('id', '=', known.id).execute();
    return raiseSocialRevision(tx);
  });
}
