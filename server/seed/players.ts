/*
 * Fills a database with accounts, presence, strikes, friendships and the list of demo friends.
 * `addPlayer` writes one account with what hangs on it, and `seedPlayers` calls it for the
 * administrator, the regulars and the passers-by before it links any of them. The cast it returns
 * gives later seeding its players.
 */
import type { Insertable } from 'kysely';
import { LEGENDARY_COLLECTION_CARD_IDS } from '../../app/scripts/rules/legendary-collection-ids';
import { foldForSearch } from '../../app/scripts/rules/search-text';
import type { PresenceActivity } from '../../app/scripts/rules/wire/social';
import { addStrike, termsAcceptedAt } from '../accounts/editor-standing';
import type { PlayerSettings } from '../accounts/player-settings';
import type { Db } from '../database/database';
import { raiseSocialRevision } from '../database/stored-settings';
import type { AccountTable } from '../database/tables/accounts';
import { localSub } from '../outside/local-identity';
import { appointDemoFriends } from './demo-friends';
import { type Dice, SEED_EPOCH } from './dice';
import { drawAvatar } from './pictures';

export interface SeededPlayer {
  sub: string;
  name: string;
  country: string;
}

export interface Cast {
  administrator: SeededPlayer;
  /** The twelve with a rating. */
  regulars: SeededPlayer[];
  /** Those, the administrator and thirty passers-by. */
  everybody: SeededPlayer[];
}

interface Role {
  name: string;
  country: string;
  settings?: PlayerSettings;
  activity?: PresenceActivity;
  isDemoFriend?: boolean;
  strikes?: number;
  /**
   * Columns that win over what `addPlayer` would write, null included.
   */
  account?: Partial<Insertable<AccountTable>>;
}

/**
 * Most roles set up one case to try, such as an invisible player or one with strikes. The order
 * matters: the place in the list decides the rating, the avatar's hue and who is befriended.
 */
const REGULARS: Role[] = [
  { name: 'Ana', country: 'ES' },
  { name: 'Bruno', country: 'BR', activity: 'available', isDemoFriend: true },
  { name: 'Chen', country: 'CN', activity: 'available', isDemoFriend: true },
  { name: 'Dara', country: 'IE', activity: 'available', settings: { onlineVisibility: 'invisible' } },
  { name: 'Emre', country: 'TR', activity: 'available', settings: { onlineVisibility: 'friends' } },
  { name: 'Freya', country: 'NO', activity: 'available', settings: { invitationPolicy: 'never' } },
  { name: 'Goran', country: 'HR', activity: 'playing', settings: { invitationPolicy: 'idle' } },
  { name: 'Hana', country: 'JP', strikes: 2 },
  { name: 'Iván', country: 'MX', strikes: 3 },
  { name: 'Jude', country: 'GB', account: { editorTerms: null } },
  { name: 'Kofi', country: 'GH', account: { settings: '{}' } },
  { name: 'Léa', country: 'FR' },
];
const PASSERS_BY: Role[] = ['Amber', 'Brisk', 'Cosmic', 'Dusty', 'Early', 'Frosty'].flatMap((first) =>
  ['Fox', 'Heron', 'Lynx', 'Otter', 'Wren'].map((last) => ({ name: `${first} ${last}`, country: '' })),
);
const USUAL_SETTINGS: PlayerSettings = { onlineVisibility: 'everyone', invitationPolicy: 'always' };
const RATINGS = { least: 300, most: 2300 };
/**
 * Presence that expires this late does not run out while the seeded database is in use.
 */
const FOR_EVER = Date.UTC(9999, 0);

/** As the local sign-in page makes it of a name. */
const addressOf = (name: string) => `${foldForSearch(name).replaceAll(' ', '.')}@quorravel.local`;

async function addPlayer(
  tx: Db,
  role: Role,
  now: number,
  email = addressOf(role.name),
): Promise<SeededPlayer> {
  const { name, country, activity, strikes = 0 } = role;
  // Derived from the address alone, so signing in locally with the same address leads to this
  // account.
  const sub = localSub(email);
  // `role.account` is spread last, which lets a role clear its editor terms or leave its settings
  // empty.
  await tx
    .insertInto('account')
    .values({
      sub,
      provider: 'google',
      email,
      name,
      publicName: name,
      searchText: foldForSearch(name),
      countryCode: country,
      settings: JSON.stringify({ ...USUAL_SETTINGS, ...role.settings }),
      editorTerms: JSON.stringify(termsAcceptedAt(SEED_EPOCH)),
      createdAt: SEED_EPOCH,
      ...role.account,
    })
    .execute();
  if (activity)
    await tx
      .insertInto('presence')
      .values({ sub, sessionId: 'seed', activity, expiresAt: FOR_EVER })
      .execute();
  // Strikes need the account, so they follow its insert, one at a time.
  for (let strike = 0; strike < strikes; strike++) await addStrike(tx, sub, 'other_unsafe', now);
  return { sub, name, country };
}

/** Of nine others: five friends, two who have asked, and two who were asked. */
async function befriend(tx: Db, dice: Dice, { sub }: SeededPlayer, others: SeededPlayer[]): Promise<void> {
  const rows = others.slice(0, 9).map((other, index) => {
    // Sorted, so that a pair has the same low and high sub whichever side is being seeded.
    const [lowSub, highSub] = [sub, other.sub].sort();
    // Indexes 0 to 4 are friends. In rows 5 and 6 the other one asked, in 7 and 8 this player did.
    const status = index < 5 ? ('accepted' as const) : ('outgoing' as const);
    return {
      id: dice.uuid(),
      lowSub,
      highSub,
      status,
      requester: index < 7 ? other.sub : sub,
      createdAt: dice.time(),
    };
  });
  await tx.insertInto('relationship').values(rows).execute();
}

/** Strikes count from `now`: they would have run out otherwise. */
export async function seedPlayers(
  tx: Db,
  dice: Dice,
  administratorEmail: string,
  now: number,
): Promise<Cast> {
  const ownedCards = JSON.stringify([...LEGENDARY_COLLECTION_CARD_IDS.slice(0, 3), 'card_unlock_classic']);
  // An empty address is passed on as undefined, because only then does `addPlayer` make one from
  // the name.
  const administrator = await addPlayer(
    tx,
    { name: 'Admin', country: 'ES', account: { ownedCards } },
    now,
    administratorEmail || undefined,
  );

  const regulars: SeededPlayer[] = [];
  for (const [index, role] of REGULARS.entries()) {
    // Ratings fall evenly from 2300 to 300: the second of twelve gets 2300 - 2000 / 11, rounded to
    // 2118. The role's own columns are spread in again because this object replaces `role.account`
    // below.
    const account = {
      elo: Math.round(RATINGS.most - ((RATINGS.most - RATINGS.least) * index) / (REGULARS.length - 1)),
      eloUpdatedAt: dice.time(),
      ratedMatches: dice.between(3, 120),
      avatarJpeg: (await drawAvatar(index * 30)).toString('base64'),
      ...role.account,
    };
    regulars.push(await addPlayer(tx, { ...role, account }, now));
  }
  const everybody = [administrator, ...regulars];
  for (const role of PASSERS_BY) everybody.push(await addPlayer(tx, role, now));

  // The first regular is kept out of `others`, so she is not befriended with herself. Both calls
  // take the first nine of the eleven left, and the demo friends are among the five accepted.
  const [first, ...others] = regulars;
  await befriend(tx, dice, administrator, others);
  await befriend(tx, dice, first, others);
  // `regulars` was filled in the order of `REGULARS`, so one index fits both.
  await appointDemoFriends(
    tx,
    regulars.filter((_, index) => REGULARS[index].isDemoFriend).map(({ sub }) => sub),
  );
  await raiseSocialRevision(tx);
  return { administrator, regulars, everybody };
}
