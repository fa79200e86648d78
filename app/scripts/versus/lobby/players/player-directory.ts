/*
 * Keeps the shared player cache, the relationships and the request counts in step with the
 * service's answers. Answers pass through ingest, which turns away old revisions, merges players,
 * applies relationships and then clears selections that no longer hold. Friend actions send one
 * change, take in its answer the same way and ask for a fresh status snapshot. Since the list and
 * the draft work from this cache, a player who is dropped or starts refusing invitations also
 * leaves the selection.
 */
import { isRecord } from '../../../rules/is-record';
import { VERSUS_BOTS } from '../../../rules/versus/versus-bots';
import type { FriendAction, FriendRequest, Friendship, SocialSnapshot } from '../../../rules/wire/social';
import type { SocialRequestOptions } from '../../match/social-request-client';
import { isSafeInteger, wholeOf } from '../../stream/wire-values';
import type { LobbyContext } from '../lobby-context';
import { isCoop } from '../lobby-state';
import type { LobbyPlayer } from '../lobby-types';
import { errorKey, isUnauthorized, refusesInvitations } from '../player-rules';

/** An older service leaves out revision and relationships, and answers a friend action with `friendship`. */
export interface SocialAnswer extends Partial<SocialSnapshot> {
  friendship?: Friendship;
}

/** The players that the lobby knows, and this player's ties to them. */
export interface PlayerDirectory {
  /** Asks for a snapshot, without taking it in. */
  fetch(path: string, options?: SocialRequestOptions): Promise<SocialAnswer>;
  /**
   * Replaces the cached entries of these players, and deselects those who now refuse invitations.
   */
  merge(users: readonly LobbyPlayer[]): void;
  /** False for a snapshot older than what is known. */
  ingest(snapshot: SocialAnswer): boolean;
  /**
   * Puts the bots into the cache, except in co-op.
   */
  seedBots(): void;
  friendAction(uid: string, action: FriendAction): Promise<void>;
  reset(): void;
}

export function createPlayerDirectory(lobby: LobbyContext): PlayerDirectory {
  const { bridge, state, draft } = lobby;
  const { cache } = state;

  async function fetchSnapshot(path: string, options?: SocialRequestOptions): Promise<SocialAnswer> {
    const answer = await lobby.request(path, options);
    // An answer that is no record becomes an empty one, so callers can read its fields without a
    // check.
    return isRecord(answer) ? answer : {};
  }

  function setIncomingCount(value: number): void {
    const count = wholeOf(value);
    // The bridge hears of changes alone, not of each snapshot.
    if (count === state.incoming) return;
    state.incoming = count;
    bridge.onIncomingCountChange(count);
  }

  function merge(users: readonly LobbyPlayer[]): void {
    for (const user of users) {
      // Entries without a text id are skipped, and so is the signed-in player, who must not appear
      // in their own list.
      if (typeof user?.id !== 'string' || user.id === lobby.user()?.sub) continue;
      // Stored as a copy, because applyRelationships later writes into the cached objects.
      cache.set(user.id, { ...user });
      if (!refusesInvitations(user) || !draft.opponents.has(user.id)) continue;
      draft.deselect(user.id);
      // A challenge already hosted was made with this player in it, so it can't stand after the
      // deselection.
      if (lobby.challenges.hosted()) lobby.challenges.invalidate();
    }
  }

  function seedBots(): void {
    if (isCoop(state)) return;
    for (const bot of VERSUS_BOTS) {
      const relationship = state.relationships?.get(bot.id);
      const cached = cache.get(bot.id);
      // The friendship comes from the relationships first, then from the earlier entry, so
      // reseeding doesn't lose a bot friend when the service sends no relationships.
      cache.set(bot.id, {
        ...bot,
        bot: true,
        provider: 'bot',
        public: true,
        status: 'available',
        friendship: relationship?.status ?? cached?.friendship ?? 'none',
        relationshipId: relationship?.id ?? cached?.relationshipId ?? null,
      });
    }
  }

  function forget(id: string): void {
    // A player found by address stays known, as no list need ever name them again.
    if (!draft.emailSelections.has(id)) cache.delete(id);
  }

  function applyRelationships(): void {
    // Without relationships, as from an older service, the friendship fields that came with the
    // players stand.
    if (!state.relationships) return;
    for (const player of cache.values()) {
      const relationship = state.relationships.get(player.id);
      // The map is taken as complete: a player missing from it has no tie, whatever their entry
      // said.
      player.friendship = relationship?.status ?? 'none';
      player.relationshipId = relationship?.id ?? null;
      // A private player is known through a tie alone. Deleting the current entry doesn't disturb
      // a Map's iteration.
      if (!relationship && player.public === false) forget(player.id);
    }
  }

  function deselectStrangers(): void {
    for (const id of draft.opponents) {
      // Someone who declined or left stays selected although the cache has dropped them, so that
      // their reply can still be shown.
      const known = cache.has(id) || draft.emailSelections.has(id) || draft.departedReplies.has(id);
      if (!known || id === lobby.user()?.sub) draft.deselect(id);
    }
  }

  function ingest(snapshot: SocialAnswer): boolean {
    const { socialRevision, relationships, incomingCount } = snapshot;
    if (isSafeInteger(socialRevision)) {
      // With revision 7 known, 6 is turned away before anything changes, while 7 is taken again.
      if (socialRevision < state.socialRevision) return false;
      // The revision moves on together with the relationships, so it tells how recent the kept map
      // is.
      if (relationships) {
        state.socialRevision = socialRevision;
        state.relationships = new Map(Object.entries(relationships));
      }
    }
    // The order matters: removals come after the merge, bots read the new relationships, and
    // deselectStrangers needs the finished cache.
    merge(snapshot.users ?? []);
    for (const id of snapshot.removedIds ?? []) forget(id);
    applyRelationships();
    if (state.open) seedBots();
    if (incomingCount !== undefined) setIncomingCount(incomingCount);
    state.outgoing = snapshot.outgoingCount ?? state.outgoing;
    // While a challenge is hosted its opponents stay selected, known or not.
    if (!lobby.challenges.hosted()) deselectStrangers();
    return true;
  }

  async function friendAction(uid: string, action: FriendAction): Promise<void> {
    // One action at a time for each player; a second click during the request does nothing.
    if (state.pending.has(uid) || !lobby.session.usable()) return;
    const epoch = state.accountEpoch;
    const before = cache.get(uid);
    // Changed before and after the action, so that a status snapshot overlapping it is discarded
    // by refreshStatuses.
    state.changeEpoch++;
    state.pending.add(uid);
    lobby.render();
    try {
      const answer = await fetchSnapshot('/social/friends', {
        method: 'POST',
        body: {
          targetId: uid,
          action,
          operationId: bridge.environment.crypto.randomUUID(),
          // A delayed operation touches only the relationship that the player saw.
          relationshipId: before?.relationshipId ?? '',
        } satisfies FriendRequest,
      });
      if (epoch !== state.accountEpoch) return;
      // Without relationships in the answer, its friendship field is the sole news of the result.
      // The earlier entry stands in if ingest has dropped the player.
      if (ingest(answer) && !answer.relationships && before) {
        cache.set(uid, { ...(cache.get(uid) ?? before), friendship: answer.friendship });
      }
      lobby.list.rebuild();
      if (action === 'request') lobby.toast.show(before?.bot ? 'botAddedFriend' : 'sent');
      bridge.confirm();
    } catch (error) {
      if (epoch !== state.accountEpoch) return;
      if (isUnauthorized(error)) state.authRequired = true;
      lobby.toast.show(errorKey(error));
    }
    state.changeEpoch++;
    state.pending.delete(uid);
    lobby.render();
    if (state.open) lobby.list.search(0, true);
    lobby.statuses.scheduleSync();
  }

  return {
    fetch: fetchSnapshot,
    merge,
    ingest,
    seedBots,
    friendAction,

    reset() {
      cache.clear();
      // Goes through the setter so that the bridge hears of the drop to 0.
      setIncomingCount(0);
      state.outgoing = 0;
      // Below zero, so that even revision 0 is accepted from the next account.
      state.socialRevision = -1;
      state.relationships = null;
    },
  };
}
