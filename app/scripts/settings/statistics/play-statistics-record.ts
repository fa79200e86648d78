import { isRecord } from '../../rules/is-record';
import {
  GAMEPLAY_STATS_CATEGORIES,
  GAMEPLAY_STATS_MAX_UPDATE_SECONDS,
  type GameplayStatsCategory,
} from '../../rules/play-categories';

export { GAMEPLAY_STATS_CATEGORIES, GAMEPLAY_STATS_MAX_UPDATE_SECONDS, type GameplayStatsCategory };

/** What was played of one category and isn't on its way yet. */
export interface PlayDraft {
  /** Whole. */
  playTimeSeconds: number;
  gamesPlayed: number;
  /** Milliseconds since the epoch; 0 while there is nothing. */
  lastPlayedAt: number;
}

/** An update on its way. The backend counts each operation once, however often it arrives. */
export interface PlayUpdate {
  operationId: string;
  category: GameplayStatsCategory;
  playTimeSeconds: number;
  gamesPlayed: number;
  playedAt: number;
}

/** What the backend hasn't confirmed of one player. */
export interface PendingPlay {
  draft: Record<GameplayStatsCategory, PlayDraft>;
  pending: PlayUpdate | null;
}

export const isStatsCategory = (category: unknown): category is GameplayStatsCategory =>
  GAMEPLAY_STATS_CATEGORIES.includes(category as GameplayStatsCategory);

/** Whole, and never negative. */
export function wholeCount(value: unknown): number {
  const count = Math.floor(Number(value));
  return Number.isFinite(count) ? Math.max(0, count) : 0;
}

export const isEmptyDraft = ({ playTimeSeconds, gamesPlayed }: PlayDraft): boolean =>
  playTimeSeconds === 0 && gamesPlayed === 0;

function readUpdate(value: unknown): PlayUpdate | null {
  if (!isRecord(value) || !isStatsCategory(value.category) || typeof value.operationId !== 'string') {
    return null;
  }
  const { operationId, category } = value;
  const playTimeSeconds = wholeCount(value.playTimeSeconds);
  const gamesPlayed = wholeCount(value.gamesPlayed);
  if (playTimeSeconds === 0 && gamesPlayed === 0) return null;
  return { operationId, category, playTimeSeconds, gamesPlayed, playedAt: wholeCount(value.playedAt) };
}

/** Makes a valid record of whatever was stored. */
export function readPendingPlay(text: string | null): PendingPlay {
  let stored: unknown = null;
  try {
    stored = JSON.parse(text ?? 'null');
  } catch {
    // Damaged: counts from nothing.
  }
  const record = isRecord(stored) ? stored : {};
  const drafts = isRecord(record.draft) ? record.draft : {};
  const draft = Object.fromEntries(
    GAMEPLAY_STATS_CATEGORIES.map((category) => {
      const held = isRecord(drafts[category]) ? drafts[category] : {};
      return [
        category,
        {
          playTimeSeconds: wholeCount(held.playTimeSeconds),
          gamesPlayed: wholeCount(held.gamesPlayed),
          lastPlayedAt: wholeCount(held.lastPlayedAt),
        },
      ];
    }),
  ) as PendingPlay['draft'];
  return { draft, pending: readUpdate(record.pending) };
}

/** Takes the next update out of the drafts. One that is on its way already stays as it is. */
export function stageUpdate(play: PendingPlay, operationId: () => string, now: number): PlayUpdate | null {
  if (play.pending) return play.pending;
  const category = GAMEPLAY_STATS_CATEGORIES.find((candidate) => !isEmptyDraft(play.draft[candidate]));
  if (!category) return null;
  const draft = play.draft[category];
  play.pending = {
    operationId: operationId(),
    category,
    playTimeSeconds: Math.min(GAMEPLAY_STATS_MAX_UPDATE_SECONDS, draft.playTimeSeconds),
    gamesPlayed: Math.min(1, draft.gamesPlayed),
    playedAt: draft.lastPlayedAt || now,
  };
  draft.playTimeSeconds -= play.pending.playTimeSeconds;
  draft.gamesPlayed -= play.pending.gamesPlayed;
  if (isEmptyDraft(draft)) draft.lastPlayedAt = 0;
  return play.pending;
}
