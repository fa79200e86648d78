/*
 * Checks the readers of the record and finish files, and the watchers that deliver what they read.
 * The helpers below build slots byte by byte with a matching check word, so a test can spoil one
 * detail and leave the rest valid. The watcher tests lay files on a fake drive and move fake time
 * forward; `stop` brings the final read, and the calls of the callback show what got through.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FINISH_CHECK_MASK, RECORD_CHECK_MASK } from '../../rules/classic/dos-formats';
import { awardClassicPortal } from '../classic-record';
import { ascii, checked, fakeDrive, fakePage, words } from './drive.fixture';
import { readClassicFinishes, readClassicRecords } from './event-files';
import { watchClassicPortals, watchClassicRecords } from './event-watchers';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Low word first: 70,000 is 0x11170, so it gives 0x1170 and then 1.
 */
const long = (value: number) => words(value, value >>> 16);
const ending = (cause: number, start: number, end: number) => [cause, 0, ...long(start), ...long(end)];
/**
 * Extra fields make it version 2; without them it is version 1, and the reader then gives no cause
 * or duration.
 */
const record = (
  sequence: number,
  { score = 70_000, level = 3, initials = 'AB', added = [] as number[] } = {},
) =>
  checked(
    [
      ...ascii('QVR'),
      added.length ? 2 : 1,
      ...words(sequence, 2),
      ...long(score),
      ...words(2, level),
      ...ascii(initials.padEnd(12, '\0')),
      ...added,
    ],
    RECORD_CHECK_MASK,
  );
const file = (...slots: number[][]) => Uint8Array.from(slots.flat());

// The end count, 40, is below the start, 1,573,000, and the duration still comes out as 4 seconds.
// The blank and the byte 0xA0 around the initials are dropped.
test('both versions of a record are read from one file, also across midnight', () => {
  const common = { player: 2, score: 70_000, world: 2, level: 3, initials: 'AB' };
  expect(
    readClassicRecords(file(record(1), record(2, { initials: ' AB\xa0', added: ending(2, 1_573_000, 40) }))),
  ).toEqual([
    { sequence: 1, ...common },
    { sequence: 2, ...common, cause: 'skull', durationSeconds: 4 },
  ]);
});

// Byte 9 belongs to the score, so changing it breaks the check word. Records 1 and 3 lie on both
// sides of the damaged one, which shows that reading goes on behind it; level 64 is still allowed.
test.each([
  ['a wrong check word', record(2).with(9, 1)],
  ['an unknown magic', new Array<number>(30).fill(7)],
  ['no points', record(2, { score: 0 })],
  ['a level beyond 64', record(2, { level: 65 })],
  ['initials beyond ASCII', record(2, { initials: 'A\x82' })],
])('a record with %s is passed over, and so is an unfinished last one', (_, damaged) => {
  const unfinished = record(4, { added: ending(1, 0, 0) }).slice(0, 39);
  const read = readClassicRecords(file(record(1), damaged, record(3, { level: 64 }), unfinished));
  expect(read.map(({ sequence }) => sequence)).toEqual([1, 3]);
});

// Cause 7 reads as `unknown`, and equal start and end counts give 1 second, not 0.
test('a finish may have no points', () => {
  const finish = (version: number, added: number[]) =>
    checked(
      [...ascii('QVF'), version, ...words(version), ...long(0), ...words(4, 10), ...added],
      FINISH_CHECK_MASK,
    );
  expect(readClassicFinishes(file(finish(2, []), finish(3, ending(7, 5, 5))))).toEqual([
    { sequence: 2, score: 0, world: 4, level: 10 },
    { sequence: 3, score: 0, world: 4, level: 10, cause: 'unknown', durationSeconds: 1 },
  ]);
});

test('each sequence is delivered once, again after a failed callback, and by the final read', async () => {
  // Both slots bear number 1, so the one with score 5 is never handed on.
  const files = { 'qvrecs.dat': file(record(1), record(1, { score: 5 })) };
  const onRecord = vi.fn().mockImplementationOnce(() => {
    throw new Error('not now');
  });
  const watcher = watchClassicRecords(fakeDrive(files), { window: fakePage(), onRecord });
  await vi.advanceTimersByTimeAsync(749);
  expect(onRecord).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(3000);
  // No timer runs between this change and `stop`, so only the final read can find record 2.
  files['qvrecs.dat'] = file(record(1), record(2));
  await watcher.stop();
  expect(onRecord.mock.calls.map(([{ sequence, score }]) => [sequence, score])).toEqual([
    [1, 70_000],
    [1, 70_000],
    [2, 70_000],
  ]);
  expect(vi.getTimerCount()).toBe(0);
});

test('a record that its player has not signed counts once he leaves', async () => {
  const files = {
    'QVRECS.DAT': file(record(1)),
    'QVOPEN.DAT': file(record(1, { initials: '' }), record(2, { initials: '' })),
  };
  const onRecord = vi.fn();
  const watcher = watchClassicRecords(fakeDrive(files), { window: fakePage(), onRecord });
  const delivered = () => onRecord.mock.calls.map(([{ sequence, initials }]) => [sequence, initials]);
  await vi.advanceTimersByTimeAsync(750);
  expect(delivered()).toEqual([[1, 'AB']]);
  // Number 1 is taken by then, so the unsigned copy can't replace 'AB'.
  await watcher.stop();
  expect(delivered()).toEqual([
    [1, 'AB'],
    [2, ''],
  ]);
});

test('only files that mark one of the four portals count, and unlock its achievement', async () => {
  const empty = new Uint8Array();
  const drive = fakeDrive({ 'qvport3.dat': empty, 'QVPORT5.DAT': empty, 'QVPORT1.DAT': null });
  const unlockAchievement = vi.fn();
  const onPortalCompleted = (portal: number) => awardClassicPortal({ unlockAchievement }, portal);
  const watcher = watchClassicPortals(drive, { window: fakePage(), onPortalCompleted });
  await vi.advanceTimersByTimeAsync(750);
  await watcher.stop();
  // Even the string '1' is refused; the single call expected below comes from the watcher.
  expect([0, 5, '1'].map((portal) => awardClassicPortal({ unlockAchievement }, portal))).toEqual([
    false,
    false,
    false,
  ]);
  expect(unlockAchievement.mock.calls).toEqual([['CLASSIC_PORTAL_3']]);
});
