import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

type WindowStore = RuntimeEnvironment['windowStore'];

/** It outlives a reload of the page, and ends with its window. */
const STORE_KEY = 'qv_left_match';

/** The page goes while this player is in a match. */
export function noteLeftMatch(store: WindowStore, playerId: string): void {
  try {
    store.setItem(STORE_KEY, playerId);
  } catch {
    // A full store only costs the player a word.
  }
}

/** Whether the page went while this player was in a match. True once. */
export function takeLeftMatch(store: WindowStore, playerId: string): boolean {
  try {
    if (store.getItem(STORE_KEY) !== playerId) return false;
    store.removeItem(STORE_KEY);
    return true;
  } catch {
    return false;
  }
}
