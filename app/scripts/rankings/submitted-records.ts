import { isRecord } from '../rules/is-record';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { boardOf } from './board-order';
import { PENDING_PREFIX } from './pending-highscores';
import type { ScoreRow, SubmittedRecordSession } from './record-types';

const MOST_IDS = 100;

const storeKey = (owner: string): string => `qv_personal_record_ids_v1:${encodeURIComponent(owner)}`;

/** What this machine remembers of a player's records, as one text: it differs once there is a new one. */
export function personalRecordHistorySignature(storage: Pick<Storage, 'getItem'>, owner: string): string {
  if (!owner) return '';
  try {
    return storage.getItem(storeKey(owner)) ?? '';
  } catch {
    return '';
  }
}

function readRecordIds(storage: Pick<Storage, 'getItem'>, owner: string): Record<string, unknown> {
  try {
    const stored: unknown = JSON.parse(personalRecordHistorySignature(storage, owner) || '{}');
    return isRecord(stored) ? stored : {};
  } catch {
    return {};
  }
}

function idsOf(ids: Record<string, unknown>, worldId: string): string[] {
  const list = Object.hasOwn(ids, worldId) ? ids[worldId] : null;
  return Array.isArray(list) ? list.map(String) : [];
}

/** The ids of the records that the player has handed in from this machine, newest first. */
export const readPersonalRecordIds = (
  storage: Pick<Storage, 'getItem'>,
  owner: string,
  worldId: string,
): readonly string[] => (owner && worldId ? idsOf(readRecordIds(storage, owner), worldId) : []);

export const isSubmittedHighscore = (last: ScoreRow | null | undefined, row: ScoreRow): boolean =>
  Boolean(last?.scoreId && row.scoreId) && String(last?.scoreId) === String(row.scoreId);

export interface SubmittedRecordDeps extends Pick<RuntimeEnvironment, 'persistentStore'> {
  /** Empty for a guest. */
  getOwner(): string;
}

/** The record that was handed in last, and the ids of all. */
export function createSubmittedRecordSession({
  persistentStore,
  getOwner,
}: SubmittedRecordDeps): SubmittedRecordSession {
  let last: ScoreRow | null = null;

  return {
    remember(record, fallback) {
      last = record ?? fallback ?? null;
      const owner = getOwner();
      const id = String(record?.scoreId ?? '');
      if (!owner || !id || id.startsWith(PENDING_PREFIX)) return;
      const worldId = boardOf({ worldId: record?.worldId || fallback?.worldId });
      const ids = readRecordIds(persistentStore, owner);
      const list = [id, ...idsOf(ids, worldId).filter((other) => other !== id)].slice(0, MOST_IDS);
      try {
        persistentStore.setItem(storeKey(owner), JSON.stringify({ ...ids, [worldId]: list }));
      } catch {
        // The server knows whose record it is.
      }
    },
    matches: (row) => isSubmittedHighscore(last, row),
  };
}
