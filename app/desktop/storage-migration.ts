/*
 * Reads the `localStorage` of the page as loaded from its file and keeps it in memory for the
 * app's page to copy. A hidden window loads the old address, and its script sends all entries back
 * in one request. The capture waits for that answer, a failure or the time limit, whichever is
 * first. Once the page reports its copy, a marker file in the profile makes later captures return
 * null at once.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { isRecord, writeJsonFile } from './helpers';
import { type PageLink, pageScript, type Shell } from './shell/shell';

const STORAGE_MIGRATION_VERSION = 1;
const CAPTURE_MS = 3000;

type Snapshot = Record<string, unknown>;

/** Brings over, once for each profile, what the page stored while it was loaded straight from its file. */
export interface StorageMigration {
  captureLegacyFileStorage(shell: Pick<Shell, 'openHiddenWindow'>): Promise<Snapshot | null>;
  /** What was captured, until the page reports its copy. */
  snapshot(): Snapshot | null;
  markStorageMigrationCompleted(migratedKeys: unknown): void;
}

/** Runs in the hidden window. */
function sendLegacyStore(link: PageLink): void {
  // Collected outside the `try`, so that entries read before a failure are still sent.
  const entries: [string, string | null][] = [];
  try {
    for (let index = 0; index < localStorage.length; index++) {
      const key = localStorage.key(index);
      if (key !== null) entries.push([key, localStorage.getItem(key)]);
    }
  } catch {
    // What was read by now is still worth having.
  }
  link.invoke('snapshot', Object.fromEntries(entries)).catch(() => {});
}

export function createStorageMigration(deps: {
  profileFolder: string;
  pageFolder: string;
  development: boolean;
}): StorageMigration {
  const channel = deps.development ? 'dev' : 'release';
  // Development and release each have their own marker, such as `storage-migration-dev-v1.json`. A
  // higher version looks for a new name, so the capture would run again.
  const marker = join(deps.profileFolder, `storage-migration-${channel}-v${STORAGE_MIGRATION_VERSION}.json`);
  const storageMigrationCompleted = () => existsSync(marker);
  let kept: Snapshot | null = null;

  return {
    snapshot: () => kept,

    async captureLegacyFileStorage(shell) {
      if (storageMigrationCompleted()) return null;
      let finish: (snapshot?: unknown) => void = () => {};
      const outcome = new Promise<unknown>((resolve) => {
        finish = resolve;
      });
      // A promise settles once, so the first call of `finish` decides and later ones do nothing.
      // The timer passes no snapshot, which ends as null.
      const timer = setTimeout(finish, CAPTURE_MS);
      const opening = shell.openHiddenWindow({
        script: pageScript(sendLegacyStore, null),
        onRequest: (_sender, _channel, [snapshot]) => finish(snapshot),
      });
      // `localStorage` belongs to an origin, so the old entries can't be read from the app's own
      // address.
      const legacyPage = pathToFileURL(join(deps.pageFolder, 'index.html')).href;
      opening.then((window) => window.load(legacyPage)).catch(() => finish());

      const snapshot = await outcome;
      clearTimeout(timer);
      // Goes through `opening`, so a window that opens after the time limit is destroyed too, and
      // the start doesn't wait for it.
      opening.then((window) => window.destroy()).catch(() => {});
      kept = isRecord(snapshot) ? snapshot : null;
      return kept;
    },

    markStorageMigrationCompleted(migratedKeys) {
      try {
        writeJsonFile(marker, {
          version: STORAGE_MIGRATION_VERSION,
          migratedKeys: Math.max(0, Number(migratedKeys) || 0),
          completedAt: Date.now(),
        });
      } catch {
        // The next start copies again.
      }
      // Dropped even when the marker couldn't be written: the copy is then repeated at the next
      // start, not in this run.
      kept = null;
    },
  };
}
