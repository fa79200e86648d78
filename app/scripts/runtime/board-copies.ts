// Copies of leaderboards, which can be had again from the server: they make room for what only this machine has.

const PREFIX = 'qv_highscores_cache_v2_';

export type CopyStore = Pick<Storage, 'length' | 'key' | 'removeItem'>;

export const boardCopyKey = (worldId: string): string => PREFIX + worldId;

/** The boards of which the store holds a copy. */
export function copiedBoards(store: CopyStore): string[] {
  const keys = Array.from({ length: store.length }, (_, index) => store.key(index) ?? '');
  return keys.filter((key) => key.startsWith(PREFIX)).map((key) => key.slice(PREFIX.length));
}

/** Writes what nobody can give back. Where the store is full, the copies go. Fails when that isn't enough. */
export function writeForGood(store: CopyStore & Pick<Storage, 'setItem'>, key: string, text: string): void {
  try {
    store.setItem(key, text);
  } catch {
    for (const worldId of copiedBoards(store)) store.removeItem(boardCopyKey(worldId));
    store.setItem(key, text);
  }
}
