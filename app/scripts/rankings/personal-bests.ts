import type { PersonalScoreMode } from '../auth/player-activity';
import { isRecord } from '../rules/is-record';
import type { ScoreRow } from './record-types';

/** In the order in which they are listed. */
export const PERSONAL_SCORE_MODES: readonly PersonalScoreMode[] = ['campaign', 'coop', 'survival', 'classic'];

export type PersonalBests = Partial<Record<PersonalScoreMode, number>>;

const storeKey = (owner: string): string => `qv_personal_bests_v1:${encodeURIComponent(owner)}`;

const isScore = (value: unknown): value is number => Number.isFinite(value) && Number(value) >= 0;

/** What this machine remembers; nothing for a guest. */
export function readPersonalBests(storage: Pick<Storage, 'getItem'>, owner: string): PersonalBests {
  if (!owner) return {};
  try {
    const stored: unknown = JSON.parse(storage.getItem(storeKey(owner)) ?? '{}');
    if (!isRecord(stored)) return {};
    return Object.fromEntries(
      PERSONAL_SCORE_MODES.filter((mode) => isScore(stored[mode])).map((mode) => [mode, stored[mode]]),
    );
  } catch {
    return {};
  }
}

/** Keeps only a score that beats the stored one. */
export function rememberPersonalBest(
  storage: Pick<Storage, 'getItem' | 'setItem'>,
  owner: string,
  mode: string,
  score: unknown,
): void {
  const known = PERSONAL_SCORE_MODES.find((personal) => personal === mode);
  const value = Math.floor(score === null || score === '' ? Number.NaN : Number(score));
  if (!owner || !known || !isScore(value)) return;
  const bests = readPersonalBests(storage, owner);
  if (value <= (bests[known] ?? -1)) return;
  try {
    storage.setItem(storeKey(owner), JSON.stringify({ ...bests, [known]: value }));
  } catch {
    // The board still has it.
  }
}

/** Whether the player made the record, alone or as one of two. */
export const isPlayerScore = ({ userSub, coopPlayers }: ScoreRow, owner: string): boolean =>
  Boolean(owner) &&
  (userSub === owner || (coopPlayers ?? []).some((player) => String(player.userSub || player.id) === owner));
