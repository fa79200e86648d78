import { isRecord } from '../rules/is-record';
import { type CopyStore, writeForGood } from '../runtime/board-copies';
import { boardOf } from './board-order';
import type { HighscorePayload, ScoreRow } from './record-types';

/** A record that the server hasn't got yet. */
export interface PendingHighscore {
  id: string;
  /** Wall-clock milliseconds. */
  queuedAt: number;
  /** Goes out without the player's credentials. */
  anonymous?: true;
  /** Whose it is. Older entries don't say, and belong to whoever is signed in when they are sent. */
  owner?: string;
  payload: HighscorePayload;
}

/** Every unsent record of this machine, in the order in which they were made. */
export interface PendingQueue {
  read(): PendingHighscore[];
  write(entries: readonly PendingHighscore[]): void;
  /** Without an owner it is a guest's. */
  add(payload: HighscorePayload, owner: string, anonymous: boolean): PendingHighscore;
  rowsOf(worldId: string): ScoreRow[];
}

const STORE_KEY = 'qv_pending_highscores_v1';
export const PENDING_PREFIX = 'pending:';

function isSendable(entry: unknown): entry is PendingHighscore {
  if (!isRecord(entry) || !isRecord(entry.payload)) return false;
  // Shared games once queued their records with the partners; no board takes those.
  return !(entry.payload.worldId === 'coop' && Array.isArray(entry.payload.coopPlayers));
}

export const pendingRow = ({ id, queuedAt, payload }: PendingHighscore): ScoreRow => ({
  ...payload,
  scoreId: PENDING_PREFIX + id,
  createdAt: queuedAt,
  pendingSync: true,
});

export function createPendingQueue(storage: CopyStore & Pick<Storage, 'getItem' | 'setItem'>): PendingQueue {
  function read(): PendingHighscore[] {
    try {
      const stored: unknown = JSON.parse(storage.getItem(STORE_KEY) ?? '[]');
      return Array.isArray(stored) ? stored.filter(isSendable) : [];
    } catch {
      return [];
    }
  }

  function write(entries: readonly PendingHighscore[]): void {
    try {
      writeForGood(storage, STORE_KEY, JSON.stringify(entries));
    } catch {
      // A full store keeps what it has.
    }
  }

  return {
    read,
    write,
    add(payload, owner, anonymous) {
      const queuedAt = Date.now();
      const entry: PendingHighscore = {
        id: `${queuedAt}-${Math.random().toString(36).slice(2, 10)}`,
        queuedAt,
        ...(anonymous && { anonymous }),
        ...(owner && { owner }),
        payload: { ...payload },
      };
      write([...read(), entry]);
      return entry;
    },
    rowsOf: (worldId) =>
      read()
        .filter(({ payload }) => boardOf(payload) === worldId)
        .map(pendingRow),
  };
}
