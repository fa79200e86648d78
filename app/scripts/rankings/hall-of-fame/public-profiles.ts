/*
 * Looks up public profiles by player id and remembers the results for as long as the object lives,
 * with null for a player without one. withAvatars builds on load, which sends the ids not yet
 * remembered in one request.
 */
import { isRecord } from '../../rules/is-record';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import type { HighscoreStore, PublicProfile, ScoreRow } from '../record-types';

const MOST_PLAYERS = 100;

export interface PublicProfiles {
  load: HighscoreStore['loadPublicProfileMap'];
  /** The rows with the pictures that their players show to everyone. */
  withAvatars(rows: readonly ScoreRow[]): Promise<ScoreRow[]>;
}

/**
 * Empty and missing ids are dropped before the cut to 100: ['a', null, 'a', 7] gives 'a' and '7'.
 * Ids beyond the first 100 are absent from load's result, not null in it.
 */
const distinctIds = (ids: readonly unknown[]): string[] =>
  [...new Set(ids.map((id) => String(id ?? '')).filter(Boolean))].slice(0, MOST_PLAYERS);

/** Asks for each player once: who has no profile now will have none until the game starts anew. */
export function createPublicProfiles(
  { fetch }: Pick<RuntimeEnvironment, 'fetch'>,
  editorApi: string,
): PublicProfiles {
  const known = new Map<string, PublicProfile | null>();

  // Doesn't reject: a network failure or an answer of another shape gives an empty record, which
  // load takes as no profile for the players asked about.
  async function ask(ids: readonly string[], signal?: AbortSignal): Promise<Record<string, unknown>> {
    try {
      const address = `${editorApi}/worlds/public?profileIds=${encodeURIComponent(ids.join(','))}`;
      const answer: unknown = await (await fetch(address, { cache: 'no-store', signal })).json();
      return isRecord(answer) && isRecord(answer.profiles) ? answer.profiles : {};
    } catch {
      return {};
    }
  }

  const load: PublicProfiles['load'] = async (userIds, { signal } = {}) => {
    const ids = distinctIds(userIds);
    const asked = ids.filter((id) => !known.has(id));
    if (asked.length > 0) {
      const profiles = await ask(asked, signal);
      // After an abort the empty answer says nothing about the players, so none is remembered and
      // a later call asks again.
      if (signal?.aborted) return new Map();
      for (const id of asked) {
        // Own keys only, since an id like __proto__ would otherwise find an inherited object.
        const profile = Object.hasOwn(profiles, id) ? profiles[id] : null;
        known.set(id, isRecord(profile) ? profile : null);
      }
    }
    return new Map(ids.map((id) => [id, known.get(id) ?? null]));
  };

  return {
    load,
    async withAvatars(rows) {
      const profiles = await load(rows.map(({ userSub }) => userSub ?? ''));
      return rows.map((row) => {
        const profile = profiles.get(String(row.userSub ?? ''));
        // Without a picture in the profile the same row object comes back, so an avatarUrl it
        // already had stays.
        if (!profile?.avatar) return row;
        return { ...row, avatarUrl: profile.avatar, avatarProvider: profile.provider ?? '' };
      });
    },
  };
}
