import type { PresenceActivity, RatedPlayer } from '../../app/scripts/rules/wire/social';
import { avatarOf, shownName } from '../accounts/accounts';
import type { Db } from '../database/database';
import type { KnownPlayer } from './visibility';

const CARD_COLUMNS = ['sub', 'provider', 'name', 'publicName', 'picture', 'avatarJpeg', 'elo'] as const;

/** Of those who are online. Playing in one window counts for all. */
export async function readActivities(
  db: Db,
  subs: string[],
  now: number,
): Promise<Map<string, PresenceActivity>> {
  const rows = await db
    .selectFrom('presence')
    .select(['sub', 'activity'])
    .where('sub', 'in', subs)
    .where('expiresAt', '>', now)
    .orderBy('activity')
    .execute();
  return new Map(rows.map(({ sub, activity }) => [sub, activity]));
}

/** In the order of the ids, without those that have no account. */
export async function readPlayers(db: Db, subs: string[], now: number): Promise<KnownPlayer[]> {
  if (subs.length === 0) return [];
  const accounts = await db
    .selectFrom('account')
    .select([...CARD_COLUMNS, 'settings'])
    .where('sub', 'in', subs)
    .execute();
  const activities = await readActivities(db, subs, now);
  return accounts
    .sort((first, second) => subs.indexOf(first.sub) - subs.indexOf(second.sub))
    .map((account) => {
      const { onlineVisibility = 'everyone', invitationPolicy = 'always' } = JSON.parse(account.settings);
      const { sub: id, elo, provider } = account;
      const card = { id, name: shownName(account), avatar: avatarOf(account), elo, provider };
      return { ...card, visibility: onlineVisibility, invitationPolicy, activity: activities.get(id) };
    });
}

export async function findByEmail(db: Db, email: string): Promise<string | undefined> {
  const address = email.trim().toLowerCase();
  if (!address) return undefined;
  return (await db.selectFrom('account').select('sub').where('email', '=', address).executeTakeFirst())?.sub;
}

/** Only players with a rated match: a lone newcomer would be first, and get the king and the queen. */
export async function readLeaderboard(db: Db, limit: number): Promise<RatedPlayer[]> {
  const accounts = await db
    .selectFrom('account')
    .select(CARD_COLUMNS)
    .where('ratedMatches', '>', 0)
    .orderBy('elo', 'desc')
    .orderBy('eloUpdatedAt')
    .orderBy('sub')
    .limit(limit)
    .execute();
  return accounts.map((account) => {
    const { sub: id, elo, provider } = account;
    return { id, name: shownName(account), elo, avatar: avatarOf(account), provider };
  });
}
