/** What the community keeps on this machine, for each player apart. A store that fails never stops play. */

export const GUEST = 'guest';

export type TextStore = Pick<Storage, 'getItem' | 'setItem'>;

export interface PlayerStoreDeps {
  storage: TextStore;
  getUser(): { sub: string } | null | undefined;
}

export const playerKey = (name: string, { getUser }: PlayerStoreDeps): string =>
  `${name}:${getUser()?.sub || GUEST}`;

/** Null when nothing is stored, undefined when it can't be read. */
export function readJson(storage: TextStore, key: string): unknown {
  try {
    return JSON.parse(storage.getItem(key) || 'null');
  } catch {
    return undefined;
  }
}

/** False when the store refused. */
export function writeJson(storage: TextStore, key: string, value: unknown): boolean {
  try {
    storage.setItem(key, JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}
