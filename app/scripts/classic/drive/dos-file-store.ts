/** Keeps a file of the DOS drive from one run to the next, in the persistent store. */
import { HIGH_SCORES_MAX_BYTES, SETTINGS_BYTES } from '../../rules/classic/dos-formats';
import { textOf } from './dos-bytes';
import { type DosDrive, type DriveTimers, type DriveWatcher, pollDrive, readRootFile } from './drive-poll';
import { createDosFileOverlay } from './file-overlay';
import { isValidClassicHighScores, isValidClassicSettings } from './stored-file-rules';

/** The emulator page's window. */
export interface DosFileStoreWindow extends DriveTimers {
  readonly localStorage: Pick<Storage, 'getItem' | 'setItem'>;
  readonly document: Pick<EventTarget, 'addEventListener' | 'removeEventListener'> & {
    readonly hidden: boolean;
  };
}

export interface StoredDosFile {
  /** In capitals. */
  file: string;
  key: string;
  maxBytes: number;
  /**
   * Applied both ways: to what comes from the store and to what is about to go into it.
   */
  validate(bytes: Uint8Array): boolean;
  /** For the console, when saving fails. */
  warning?: string;
}

export interface DosFileStore {
  /** The archives with the stored file laid over them; the very same value when nothing valid is stored. */
  restoreInto(bundle: Uint8Array | Uint8Array[]): Uint8Array | Uint8Array[];
  /** Stores each valid version of the file that appears on the drive. */
  observe(instance: DosDrive): DriveWatcher;
}

/**
 * Before a run, restoreInto decodes the stored copy and adds it to the archives. During the run,
 * observe polls the drive and hands each read to capture, which writes the copy back.
 */
export function createClassicDosFileStore(
  page: DosFileStoreWindow,
  { file, key, maxBytes, validate, warning = `Classic ${file} save failed` }: StoredDosFile,
): DosFileStore {
  function load(): Uint8Array | undefined {
    // Covers every way to have no usable copy: an absent key becomes an empty string that
    // JSON.parse rejects, and broken Base64 or blocked storage throws too. The game then starts
    // without it.
    try {
      const { version, data } = JSON.parse(page.localStorage.getItem(key) ?? '');
      // Base64 needs 4 characters for 3 bytes, so 300 bytes make 400 characters, within the limit
      // of 600. This only turns away huge values before decoding.
      if (version !== 1 || typeof data !== 'string' || data.length > 2 * maxBytes) return undefined;
      const bytes = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
      return validate(bytes) ? bytes : undefined;
    } catch {
      return undefined;
    }
  }

  async function capture(instance: DosDrive): Promise<void> {
    const bytes = await readRootFile(instance, file, maxBytes);
    // A missing, empty or oversized file gives undefined, and a half-written one should fail
    // validation; either way the earlier copy stays.
    if (!bytes || !validate(bytes)) return;
    const value = JSON.stringify({ version: 1, data: btoa(textOf(bytes)) });
    // The poll comes round every 750 ms, so an unchanged file is compared and not written again.
    if (page.localStorage.getItem(key) !== value) page.localStorage.setItem(key, value);
  }

  return Object.freeze<DosFileStore>({
    restoreInto(bundle) {
      const bytes = load();
      // Makes a new array and leaves the caller's bundle as it was.
      return bytes
        ? [...(Array.isArray(bundle) ? bundle : [bundle]), createDosFileOverlay(file, bytes)]
        : bundle;
    },
    observe(instance) {
      // Kept for each observation: a full store would fail at every changed read, but warns once,
      // and the polling goes on.
      let warned = false;
      const poll = pollDrive(
        page,
        () => capture(instance),
        (failure) => {
          if (!warned) console.warn(warning, failure);
          warned = true;
        },
      );
      // A hidden window may never come back.
      const readIfHidden = () => void (page.document.hidden && poll.readNow());
      page.document.addEventListener('visibilitychange', readIfHidden);
      return Object.freeze({
        stop() {
          // The listener goes first, then poll.stop() reads the drive one last time.
          page.document.removeEventListener('visibilitychange', readIfHidden);
          return poll.stop();
        },
      });
    },
  });
}

export const createClassicHighScoreStore = (page: DosFileStoreWindow): DosFileStore =>
  createClassicDosFileStore(page, {
    file: 'HISCORES.DAT',
    key: 'qv_classic_hiscores_v1',
    maxBytes: HIGH_SCORES_MAX_BYTES,
    validate: isValidClassicHighScores,
    warning: 'Classic high-score save failed',
  });

export const createClassicSettingsStore = (page: DosFileStoreWindow): DosFileStore =>
  createClassicDosFileStore(page, {
    file: 'QX3.DAT',
    key: 'qv_classic_settings_v1',
    maxBytes: SETTINGS_BYTES,
    validate: isValidClassicSettings,
  });
