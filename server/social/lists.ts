import { foldForSearch } from '../../app/scripts/rules/search-text';
import { isBotId } from '../../app/scripts/rules/versus/versus-bots';
import type { Player, Relationship, SocialSnapshot, SocialView } from '../../app/scripts/rules/wire/social';
import type { Db } from '../database/database';
import { readSocialRevision } from '../database/stored-settings';
import { type Cursor, pageOf } from '../http/cursor';
import { readPlayers } from './players';
import { readRelationships } from './relationships';
import { isOnline, showPlayer } from './visibility';

export interface ListQuery {
  view: SocialView;
  /** Folded for searching. */
  search: string;
  limit: number;
  after?: Cursor;
}

type Relationships = Map<string, Relationship>;

/** A list shows those who are online and then the others, each by id; a cursor's `time` names the group. */
const ONLINE = 0;
const OFFLINE = 1;
const placeOf = (player: Player): Cursor => ({ time: isOnline(player) ? ONLINE : OFFLINE, id: player.id });
const comparePlaces = (first: Cursor, second: Cursor): number =>
  first.time - second.time || Number(first.id > second.id) - Number(first.id < second.id);

const showPlayers = async (
  db: Db,
  ids: string[],
  relationships: Relationships,
  now: number,
): Promise<Player[]> =>
  (await readPlayers(db, ids, now)).map((known) => showPlayer(known, relationships.get(known.id)));

async function findPublicPlaces(db: Db, sub: string, query: ListQuery, now: number): Promise<Cursor[]> {
  const { search, limit, after = { time: ONLINE, id: '' } } = query;
  const present = db.selectFrom('presence').select('sub').where('expiresAt', '>', now);
  const places: Cursor[] = [];
  for (const group of [ONLINE, OFFLINE]) {
    if (group < after.time || places.length > limit) continue;
    const rows = await db
      .selectFrom('account')
      .select('sub')
      .where('sub', group === ONLINE ? 'in' : 'not in', present)
      .where('sub', '>', group === after.time ? after.id : '')
      .where('sub', '!=', sub)
      .where('searchText', 'like', `%${search}%`)
      // No text within the settings can look like this: its quotes would be escaped.
      .where('settings', 'not like', '%"onlineVisibility":"friends"%')
      .where('settings', 'not like', '%"onlineVisibility":"invisible"%')
      .orderBy('sub')
      .limit(limit + 1 - places.length)
      .execute();
    places.push(...rows.map((row) => ({ time: group, id: row.sub })));
  }
  return places;
}

async function listPublic(db: Db, sub: string, query: ListQuery, relationships: Relationships, now: number) {
  const { rows, nextCursor } = pageOf(
    await findPublicPlaces(db, sub, query, now),
    query.limit,
    (place) => place,
  );
  const ids = rows.map(({ id }) => id);
  return { rows: await showPlayers(db, ids, relationships, now), nextCursor };
}

async function listRelated(db: Db, query: ListQuery, relationships: Relationships, now: number) {
  const { view, search, limit, after } = query;
  const ids = [...relationships]
    .filter(([, { status }]) => (status === 'accepted') === (view === 'friends'))
    .map(([id]) => id);
  const players = (await showPlayers(db, ids, relationships, now))
    .filter(({ name }) => foldForSearch(name).includes(search))
    .filter((player) => !after || comparePlaces(placeOf(player), after) > 0)
    .sort((first, second) => comparePlaces(placeOf(first), placeOf(second)));
  return pageOf(players, limit, placeOf);
}

async function takeSnapshot(
  db: Db,
  sub: string,
  list: (relationships: Relationships) => Promise<Partial<SocialSnapshot>>,
): Promise<SocialSnapshot> {
  // Read first: a snapshot may be newer than its revision says, never older.
  const socialRevision = await readSocialRevision(db);
  const relationships = await readRelationships(db, sub);
  const count = (wanted: Relationship['status']) =>
    [...relationships.values()].filter(({ status }) => status === wanted).length;
  return {
    users: [],
    removedIds: [],
    socialRevision,
    relationships: Object.fromEntries(relationships),
    incomingCount: count('incoming'),
    outgoingCount: count('outgoing'),
    ...(await list(relationships)),
  };
}

export const listPlayers = (db: Db, sub: string, query: ListQuery, now: number): Promise<SocialSnapshot> =>
  takeSnapshot(db, sub, async (relationships) => {
    const { rows, nextCursor } =
      query.view === 'public'
        ? await listPublic(db, sub, query, relationships, now)
        : await listRelated(db, query, relationships, now);
    return { users: rows, nextCursor };
  });

/** The lobby makes the bots' records itself. */
export const snapshotOf = (db: Db, sub: string, ids: string[], now: number): Promise<SocialSnapshot> =>
  takeSnapshot(db, sub, async (relationships) => {
    const wanted = [...new Set(ids)].filter((id) => id !== sub && !isBotId(id));
    const users = await showPlayers(db, wanted, relationships, now);
    return { users, removedIds: wanted.filter((id) => !users.some((user) => user.id === id)) };
  });
