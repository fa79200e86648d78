import { sql } from 'kysely';
import type { PresenceActivity } from '../../app/scripts/rules/wire/social';
import { createRenewals } from '../database/renewals';
import type { Relay } from '../realtime/relay';
import type { Services } from '../services';
import { readActivities, readPlayers } from './players';
import { friendsAmong, readRelationships } from './relationships';

/** Clients renew every 35 s, and their withdrawal may never come. */
const LEASE_MS = 90_000;
const SWEEP_MS = 1000;
/** Among so few everybody hears of who comes and goes. A longer list has others to offer. */
const SMALL_COMPANY = 50;
/** A lease that ends sooner than this is renewed at once, before any process sweeps it away. */
const URGENT_MS = 10_000;

export interface Presence {
  renew(sub: string, sessionId: string, activity: PresenceActivity): Promise<void>;
  withdraw(sub: string, sessionId: string): Promise<void>;
}

export function createPresence({ db, clock, every }: Services, relay: Pick<Relay, 'notify'>): Presence {
  const renewals = createRenewals<{ sub: string; sessionId: string }>(SWEEP_MS, (keys, time) =>
    db
      .updateTable('presence')
      .set({ expiresAt: time + LEASE_MS })
      .where(
        'sub',
        'in',
        keys.map(({ sub }) => sub),
      )
      .where(
        sql`"sub" || ' ' || "sessionId"`,
        'in',
        keys.map(({ sub, sessionId }) => `${sub} ${sessionId}`),
      )
      .execute(),
  );
  const activityOf = async (sub: string) => (await readActivities(db, [sub], clock())).get(sub);

  async function readStrangers(known: string[]): Promise<string[]> {
    const online = await db
      .selectFrom('presence')
      .select('sub')
      .distinct()
      .where('expiresAt', '>', clock())
      .limit(SMALL_COMPANY + 1)
      .execute();
    return online.length > SMALL_COMPANY
      ? []
      : online.map(({ sub }) => sub).filter((sub) => !known.includes(sub));
  }

  async function tellOthers(sub: string, before: PresenceActivity | undefined): Promise<void> {
    const [player] = await readPlayers(db, [sub], clock());
    if (!player || player.visibility === 'invisible' || player.activity === before) return;
    const friends = friendsAmong(await readRelationships(db, sub));
    // "presence.changed" may raise a notice that the friend is online, so it is kept for coming and going.
    const stayedOnline = before && player.activity;
    relay.notify(
      friends,
      stayedOnline ? { type: 'social.refresh' } : { type: 'presence.changed', playerId: sub },
    );
    if (player.visibility === 'everyone') {
      relay.notify(await readStrangers([sub, ...friends]), { type: 'social.refresh' });
    }
  }

  every(SWEEP_MS, async () => {
    await renewals.flush();
    const lapsed = await db
      .deleteFrom('presence')
      .where('expiresAt', '<=', clock())
      .returning(['sub', 'activity'])
      .execute();
    for (const { sub, activity } of lapsed) await tellOthers(sub, activity);
  });

  return {
    async renew(sub, sessionId, activity) {
      const now = clock();
      const held = await db
        .selectFrom('presence')
        .select(['activity', 'expiresAt'])
        .where('sub', '=', sub)
        .where('sessionId', '=', sessionId)
        .executeTakeFirst();
      if (held?.activity === activity && held.expiresAt > now + URGENT_MS) {
        renewals.note({ sub, sessionId }, now);
        return;
      }
      const before = await activityOf(sub);
      const lease = { activity, expiresAt: now + LEASE_MS };
      await db
        .insertInto('presence')
        .values({ sub, sessionId, ...lease })
        .onConflict((conflict) => conflict.columns(['sub', 'sessionId']).doUpdateSet(lease))
        .execute();
      await tellOthers(sub, before);
    },

    async withdraw(sub, sessionId) {
      const before = await activityOf(sub);
      await db.deleteFrom('presence').where('sub', '=', sub).where('sessionId', '=', sessionId).execute();
      await tellOthers(sub, before);
    },
  };
}
