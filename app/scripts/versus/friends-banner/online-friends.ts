/*
 * Collects a player's accepted friends who are available or playing, page after page, since each
 * request needs the cursor of the answer before. The result is the whole list, null once it is no
 * longer wanted, or an error, but not a part of the list.
 */
import type { Player, SocialSnapshot } from '../../rules/wire/social';

export type FriendsRequest = (path: string, options: { signal: AbortSignal }) => Promise<unknown>;

const PAGE_SIZE = '24';

const isOnlineFriend = ({ id, bot, friendship, status }: Player, ownId: string): boolean =>
  Boolean(id) &&
  id !== ownId &&
  !bot &&
  friendship === 'accepted' &&
  ['available', 'playing'].includes(status);

/** Reads every page of the player's friends. Null when the answer was no longer wanted. */
export async function lookUpOnlineFriends(
  request: FriendsRequest,
  ownId: string,
  signal: AbortSignal,
  wanted: () => boolean,
): Promise<Player[] | null> {
  // Keyed by id, so a friend who moves between pages during the reading counts once, with the
  // later record.
  const friends = new Map<string, Player>();
  const usedCursors = new Set<string>();
  const query = new URLSearchParams({ view: 'friends', limit: PAGE_SIZE });
  for (;;) {
    const page = (await request(`/social/users?${query}`, { signal })) as Partial<SocialSnapshot> | null;
    // Asked before the answer is examined, so a cancelled lookup neither fails on it nor requests
    // another page.
    if (!wanted()) return null;
    if (!Array.isArray(page?.users)) throw new Error('The answer holds no friends');
    for (const player of page.users) if (isOnlineFriend(player, ownId)) friends.set(player.id, player);
    if (!page.nextCursor) return [...friends.values()];
    // Without this check, a cursor that comes back would keep the loop requesting for ever.
    if (usedCursors.has(page.nextCursor)) throw new Error('The pages of friends go round in a circle');
    usedCursors.add(page.nextCursor);
    query.set('cursor', page.nextCursor);
  }
}
