/** One player's seconds in the community's content: all that were played, and those the backend hasn't got yet. */
import { isRecord } from '../../rules/is-record';
import { readJson, type TextStore, writeJson } from './player-store';

const KEY = 'qv_community_play_time_v1';
const LONGEST_CHUNK_S = 300;

/** Where time is played. */
export interface PlayRoute {
  worldId: string;
  /** The score id; empty for a world on its own. */
  campaignId: string;
}

export interface PlayTimeChunk extends PlayRoute {
  /** Stays the same until the backend has confirmed it, so that a repeat counts once. */
  operationId: string;
  playTimeSeconds: number;
}

export interface PlayTimeLedger {
  readonly owner: string;
  add(route: PlayRoute, seconds: number): void;
  total(contentId: string): number;
  /** Whole seconds become ready to be sent. False when the store refused. */
  save(): boolean;
  /** The chunk that waits for its confirmation, else a new one. */
  nextChunk(newOperationId: () => string): PlayTimeChunk | null;
  /** False when another chunk waits by now. */
  confirm(chunk: PlayTimeChunk): boolean;
}

const secondsOf = (stored: unknown): Map<string, number> =>
  new Map(
    Object.entries(isRecord(stored) && !Array.isArray(stored) ? stored : {}).map(([key, seconds]) => [
      key,
      Number(seconds) || 0,
    ]),
  );

const isChunk = (stored: unknown): stored is PlayTimeChunk =>
  isRecord(stored) && typeof stored.operationId === 'string';

function addTo(counts: Map<string, number>, key: string, seconds: number): void {
  counts.set(key, (counts.get(key) ?? 0) + seconds);
}

function routeOf(name: string): PlayRoute | null {
  try {
    const [worldId, campaignId] = JSON.parse(name);
    return worldId ? { worldId, campaignId: campaignId || '' } : null;
  } catch {
    return null;
  }
}

export function loadPlayTimeLedger(storage: TextStore, owner: string): PlayTimeLedger {
  const totalsKey = `${KEY}:${owner}`;
  const syncKey = `${totalsKey}:sync`;
  const stored = [readJson(storage, totalsKey), readJson(storage, syncKey)];
  const [storedTotals, storedSync] = stored.includes(undefined) ? [] : stored;
  const sync = isRecord(storedSync) ? storedSync : {};

  const totals = secondsOf(storedTotals);
  /** By route: whole seconds not yet sent, and what was played since the last save. */
  const drafts = secondsOf(sync.drafts);
  const fractions = new Map<string, number>();
  let pending = isChunk(sync.pending) ? sync.pending : null;
  /** A window in which nothing is played must not write its old figures over another's. */
  let hasChanged = false;

  function store(): boolean {
    hasChanged = !(
      writeJson(storage, totalsKey, Object.fromEntries(totals)) &&
      writeJson(storage, syncKey, { drafts: Object.fromEntries(drafts), pending })
    );
    return !hasChanged;
  }

  return {
    owner,
    add({ worldId, campaignId }, seconds) {
      addTo(fractions, JSON.stringify([worldId, campaignId]), seconds);
      addTo(totals, worldId, seconds);
      if (campaignId) addTo(totals, campaignId, seconds);
      hasChanged = true;
    },
    total: (contentId) => Math.floor(totals.get(contentId) ?? 0),
    save() {
      for (const [route, seconds] of fractions) {
        if (seconds >= 1) addTo(drafts, route, Math.floor(seconds));
        fractions.set(route, seconds % 1);
      }
      return !hasChanged || store();
    },
    nextChunk(newOperationId) {
      if (pending) return pending;
      for (const [name, unsent] of drafts) {
        const route = unsent >= 1 && routeOf(name);
        if (!route) continue;
        const playTimeSeconds = Math.min(LONGEST_CHUNK_S, Math.floor(unsent));
        if (unsent - playTimeSeconds < 1) drafts.delete(name);
        else drafts.set(name, unsent - playTimeSeconds);
        pending = { operationId: newOperationId(), ...route, playTimeSeconds };
        store();
        break;
      }
      return pending;
    },
    confirm({ operationId }) {
      if (pending?.operationId !== operationId) return false;
      pending = null;
      store();
      return true;
    },
  };
}
