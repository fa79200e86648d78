import type { LiveRank } from '../matches/rules/record';
import type { Clock } from '../services';
import type { Fields, RelayedMatch } from './routing';

const LAST_WORDS_MS = 30_000;
const LARGEST_RANK_VALUE = 1e9;

/** The matches whose messages are relayed, in memory: a message costs no look into the database. */
export interface RunningMatches {
  get(id: string): RelayedMatch | undefined;
  /** Takes news of a match unless it has newer ones. */
  track(match: RelayedMatch): void;
  noteRank(id: string, update: Fields): void;
  /** The last ranks that came through this process, by player. */
  ranksOf(id: string): ReadonlyMap<string, LiveRank>;
  forgetEnded(): void;
}

const rankValue = (value: unknown): number =>
  typeof value === 'number' ? Math.min(LARGEST_RANK_VALUE, Math.max(0, Math.round(value))) : 0;

export function createRunningMatches(clock: Clock): RunningMatches {
  const entries = new Map<string, { match: RelayedMatch; trackedAt: number; ranks: Map<string, LiveRank> }>();
  return {
    get: (id) => entries.get(id)?.match,
    track(match) {
      const known = entries.get(match.id);
      if (known ? known.match.revision >= match.revision : match.over) return;
      entries.set(match.id, { match, trackedAt: clock(), ranks: known?.ranks ?? new Map() });
    },
    noteRank(id, { from, score, health }) {
      entries
        .get(id)
        ?.ranks.set(String(from), { score: rankValue(score), health: rankValue(health), at: clock() });
    },
    ranksOf: (id) => entries.get(id)?.ranks ?? new Map(),
    forgetEnded() {
      for (const [id, { match, trackedAt }] of entries) {
        if (match.over && clock() >= trackedAt + LAST_WORDS_MS) entries.delete(id);
      }
    },
  };
}
