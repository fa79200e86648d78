import { type CopyStore, writeForGood } from '../../../runtime/board-copies';
import type { SoloMode, SoloSave } from './types';

const KEYS: ReadonlyMap<string, string> = new Map([
  ['campaign', 'qv_solo_save_v1_campaign'],
  ['survival', 'qv_solo_save_v1_survival'],
]);
/** Where a record goes that can't be read. A newer one takes its place. */
const SET_ASIDE = '_unreadable';

/** One interrupted game for each mode. Nothing here fails. */
export interface SoloSaveStore {
  /** Reading doesn't use a record up. One that can't be played is set aside. */
  read(mode: string): SoloSave | null;
  /**
   * False when the record is refused; the one before it stays then. A game that stands still isn't written again:
   * in a forgotten window, it would replace one that has been played on elsewhere.
   */
  write(save: SoloSave): boolean;
  remove(mode: string): boolean;
  /** Keeps a record that can't be played out of the way. */
  setAside(mode: string): void;
  /** True once after a record of the mode was set aside. */
  takeSetAsideNotice(mode: SoloMode): boolean;
}

export function createSoloSaveStore(
  storage: CopyStore & Pick<Storage, 'getItem' | 'setItem'>,
  validate: (save: unknown) => save is SoloSave,
): Readonly<SoloSaveStore> {
  const notices = new Set<string>();
  /** By mode: the last game that was written here, whenever that was. */
  const lastGames = new Map<SoloMode, string>();

  function attempt(action: () => void): boolean {
    try {
      action();
      return true;
    } catch {
      return false;
    }
  }

  function setAside(mode: string): void {
    const key = KEYS.get(mode);
    const text = key && readText(key);
    if (!key || !text) return;
    notices.add(mode);
    // The key is free first: both texts together may not fit into the store.
    if (attempt(() => storage.removeItem(key))) attempt(() => storage.setItem(key + SET_ASIDE, text));
  }

  function parse(text: string): unknown {
    try {
      return JSON.parse(text);
    } catch {
      return null;
    }
  }

  function readText(key: string): string | null {
    try {
      return storage.getItem(key);
    } catch {
      return null;
    }
  }

  return Object.freeze<SoloSaveStore>({
    read(mode) {
      const key = KEYS.get(mode);
      const text = key && readText(key);
      if (!key || !text) return null;
      const save = parse(text);
      if (validate(save) && save.mode === mode) return save;
      setAside(mode);
      return null;
    },
    write(save) {
      const key = KEYS.get(save.mode);
      if (!key || !validate(save)) return false;
      const game = JSON.stringify({ ...save, savedAt: 0 });
      if (game === lastGames.get(save.mode) && readText(key)) return true;
      if (!attempt(() => writeForGood(storage, key, JSON.stringify(save)))) return false;
      lastGames.set(save.mode, game);
      return true;
    },
    remove(mode) {
      const key = KEYS.get(mode);
      return key !== undefined && attempt(() => storage.removeItem(key));
    },
    setAside,
    takeSetAsideNotice: (mode) => notices.delete(mode),
  });
}
