/** Hand on each event of a run once. An event whose callback fails is offered again by the next read. */
import type { ClassicFinish, ClassicRecord } from '../classic-record';
import {
  type DosDrive,
  type DriveTimers,
  type DriveWatcher,
  listRoot,
  pollDrive,
  readRootFile,
} from './drive-poll';
import { readClassicFinishes, readClassicRecords } from './event-files';

const MAX_EVENT_FILE_BYTES = 1 << 20;

/**
 * Each poll reads the whole list anew, and the numbers from `identify` tell which events are new.
 * For one number the first event delivered wins, whatever a later one with that number holds.
 */
function watchEvents<Event>(
  timers: DriveTimers,
  read: () => Promise<Event[]>,
  identify: (event: Event) => number,
  deliver: (event: Event) => void,
  /** What counts only once the players leave. */
  readLeftovers: () => Promise<Event[]> = async () => [],
): DriveWatcher {
  const delivered = new Set<number>();
  function handOn(events: Event[]): void {
    for (const event of events) {
      if (delivered.has(identify(event))) continue;
      // The number is noted only after the callback returns. If it throws, the loop ends here, so
      // this event and those behind it wait for the next read.
      deliver(event);
      delivered.add(identify(event));
    }
  }
  const { stop } = pollDrive(timers, async () => handOn(await read()));
  return Object.freeze({
    async stop() {
      // The poll has to end first: its events take their numbers before the leftovers are looked
      // at.
      await stop();
      // A failure here is swallowed, so leftovers can't make stopping reject.
      await readLeftovers()
        .then(handOn)
        .catch(() => {});
    },
  });
}

/**
 * A null result counts as an empty file, which gives the readers no bytes.
 */
const readEventFile = async (drive: DosDrive, file: string) =>
  (await readRootFile(drive, file, MAX_EVENT_FILE_BYTES)) ?? new Uint8Array();
const sequenceOf = ({ sequence }: ClassicFinish) => sequence;

export function watchClassicRecords(
  instance: DosDrive,
  options: { window: DriveTimers; onRecord(record: ClassicRecord): void },
): DriveWatcher {
  const read = async (file: string) => readClassicRecords(await readEventFile(instance, file));
  return watchEvents<ClassicRecord>(
    options.window,
    () => read('QVRECS.DAT'),
    sequenceOf,
    options.onRecord,
    // Whoever leaves before signing has his record all the same. One that was signed bears the same number.
    () => read('QVOPEN.DAT'),
  );
}

export function watchClassicFinishes(
  instance: DosDrive,
  options: { window: DriveTimers; onGameFinished(result: ClassicFinish): void },
): DriveWatcher {
  const read = async () => readClassicFinishes(await readEventFile(instance, 'QVFIN.DAT'));
  return watchEvents(options.window, read, sequenceOf, options.onGameFinished);
}

export function watchClassicPortals(
  instance: DosDrive,
  options: { window: DriveTimers; onPortalCompleted(portal: number): void },
): DriveWatcher {
  const read = async () =>
    (await listRoot(instance)).flatMap(({ name, nodes }) => {
      // QVPORT3.DAT gives 3 and QVPORT5.DAT nothing. Case doesn't matter, and an entry with
      // `nodes` is passed over.
      const marker = /^QVPORT([1-4])\.DAT$/i.exec(name);
      return marker && !nodes ? [Number(marker[1])] : [];
    });
  // The portal number is its own identity, so a marker that stays on the drive is reported once.
  return watchEvents(options.window, read, (portal) => portal, options.onPortalCompleted);
}
