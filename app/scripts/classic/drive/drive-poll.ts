/** Looking at the emulated drive again and again, as every watcher of a run does. */

export interface DriveEntry {
  name: string;
  size: number | null;
  /** Only a directory has them. */
  nodes?: DriveEntry[] | null;
}

/** The part of an emulator instance that is its drive. */
export interface DosDrive {
  fsTree(): Promise<{ nodes?: DriveEntry[] | null }>;
  fsReadFile(name: string): Promise<Uint8Array>;
}

export interface DriveTimers {
  setTimeout(callback: () => void, milliseconds: number): number;
  clearTimeout(timer: number): void;
}

export interface DriveWatcher {
  /** Settles after one last read, so that what was written just before the end still counts. */
  stop(): Promise<void>;
}

export const DRIVE_POLL_MS = 750;

export const listRoot = async (drive: DosDrive): Promise<DriveEntry[]> => (await drive.fsTree()).nodes ?? [];

/** Lists first: the emulator never answers the read of a file that isn't there. */
export async function readRootFile(
  drive: DosDrive,
  file: string,
  maxBytes: number,
): Promise<Uint8Array | undefined> {
  const entry = (await listRoot(drive)).find(({ name }) => name.toUpperCase() === file);
  if (!entry || entry.nodes || !entry.size || entry.size > maxBytes) return undefined;
  return drive.fsReadFile(entry.name);
}

/** Runs `read` 750 ms after the last one ended, and never two at once. */
export function pollDrive(
  timers: DriveTimers,
  read: () => Promise<void>,
  onFailure: (failure: unknown) => void = () => {},
): DriveWatcher & { readNow(): Promise<void> } {
  let inFlight: Promise<void> | undefined;
  let stopped = false;
  let timer = timers.setTimeout(tick, DRIVE_POLL_MS);

  function readNow(): Promise<void> {
    inFlight ??= read()
      .catch(onFailure)
      .finally(() => {
        inFlight = undefined;
      });
    return inFlight;
  }

  async function tick(): Promise<void> {
    await readNow();
    if (!stopped) timer = timers.setTimeout(tick, DRIVE_POLL_MS);
  }

  return {
    readNow,
    async stop() {
      stopped = true;
      timers.clearTimeout(timer);
      await inFlight;
      await readNow();
    },
  };
}
