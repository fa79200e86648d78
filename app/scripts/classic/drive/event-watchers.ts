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

function watchEvents<Event>(
  timers: DriveTimers,
  read: () => Promise<Event[]>,
  identify: (event: Event) => number,
  deliver: (event: Event) => void,
): DriveWatcher {
  const delivered = new Set<number>();
  const { stop } = pollDrive(timers, async () => {
    for (const event of await read()) {
      if (delivered.has(identify(event))) continue;
      deliver(event);
      delivered.add(identify(event));
    }
  });
  return Object.freeze({ stop });
}

const readEventFile = async (drive: DosDrive, file: string) =>
  (await readRootFile(drive, file, MAX_EVENT_FILE_BYTES)) ?? new Uint8Array();
const sequenceOf = ({ sequence }: ClassicFinish) => sequence;

export function watchClassicRecords(
  instance: DosDrive,
  options: { window: DriveTimers; onRecord(record: ClassicRecord): void },
): DriveWatcher {
  let isLeaving = false;
  const read = async () => {
    // Whoever leaves before signing has his record all the same. One that was signed bears the same number.
    const files = isLeaving ? ['QVRECS.DAT', 'QVOPEN.DAT'] : ['QVRECS.DAT'];
    const records: ClassicRecord[] = [];
    for (const file of files) records.push(...readClassicRecords(await readEventFile(instance, file)));
    return records;
  };
  const watcher = watchEvents<ClassicRecord>(options.window, read, sequenceOf, options.onRecord);
  return Object.freeze({
    stop() {
      isLeaving = true;
      return watcher.stop();
    },
  });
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
      const marker = /^QVPORT([1-4])\.DAT$/i.exec(name);
      return marker && !nodes ? [Number(marker[1])] : [];
    });
  return watchEvents(options.window, read, (portal) => portal, options.onPortalCompleted);
}
