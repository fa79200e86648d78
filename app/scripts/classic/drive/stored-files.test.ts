/*
 * Checks the rules for stored files, the ZIP overlay, and the store that carries the high scores
 * from one run to the next. Tables are written as text, with the last row chosen by the test. The
 * store is driven by a fake page and a fake drive: time moves on, the file changes or the page is
 * hidden, and what reached `localStorage` is looked at.
 */
import { unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SETTINGS_CHECK_MASK } from '../../rules/classic/dos-formats';
import { viewOf } from './dos-bytes';
import { createClassicHighScoreStore } from './dos-file-store';
import { ascii, checked, fakeDrive, fakePage, words } from './drive.fixture';
import { createDosFileOverlay, createHighScoreOverlay } from './file-overlay';
import { isValidClassicHighScores, isValidClassicSettings } from './stored-file-rules';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const KEY = 'qv_classic_hiscores_v1';
/**
 * Four valid rows with mixed line ends and tabs, and a blank line that doesn't count; `last` has
 * to bring the fifth.
 */
const table = (last: string) => ascii(`A 5 1 1\r\nB 4 1 1\n \t\nC 3 1 1\r\tD\t2 1 1 \r\n${last}`);
const bundle = Uint8Array.of(1);

// In the last case the two zero bytes make a sixth row, since they are not blanks.
test.each([
  ['\xa0\x82 1 1 1\r\n', true],
  ['', false],
  ['E F 1 1 1', false],
  ['E 1 1', false],
  ['E 1 1 1\nF 1 1 1', false],
  ['E 1 1 1\n\0\0', false],
])('a table that ends in %j is valid: %s', (last, valid) => {
  expect(isValidClassicHighScores(table(last))).toBe(valid);
});

// 257 is 0x101: its low byte is fine, but word 1 may not use the high byte. The last case is
// spoilt by its check word alone.
test.each([
  [3, 0x4b01, SETTINGS_CHECK_MASK, true],
  [7, 0, SETTINGS_CHECK_MASK, true],
  [1, 257, SETTINGS_CHECK_MASK, false],
  [0, 0x4b00, SETTINGS_CHECK_MASK, false],
  [7, 2, SETTINGS_CHECK_MASK, false],
  [7, 1, 0, false],
])('settings with word %i = %i under mask %i are valid: %s', (index, value, mask, valid) => {
  const body = checked(words(...[1, 2, 3, 4, 5, 6, 7, 1].with(index, value)), mask);
  expect(isValidClassicSettings(Uint8Array.of(...ascii('QX3'), 1, ...body))).toBe(valid);
});

test('an overlay is a ZIP archive of its one file', () => {
  const overlay = createDosFileOverlay('QVTEST.DAT', Uint8Array.of(1));
  // 41 bytes of entry (30 of header, 10 of name, 1 of data), 56 of directory and 22 of end record.
  // The checksum stands at 14 in the entry and at 41 + 16 = 57 in the directory.
  expect(overlay).toHaveLength(119);
  expect([14, 57].map((at) => viewOf(overlay).getUint32(at, true))).toEqual([0xa505df1b, 0xa505df1b]);
  expect(unzipSync(overlay)).toEqual({ 'QVTEST.DAT': Uint8Array.of(1) });
});

test('the last valid table of a run is laid over the next; an unchanged or half-written one is not stored', async () => {
  const page = fakePage();
  const setItem = vi.spyOn(page.localStorage, 'setItem');
  const files = { 'HISCORES.DAT': table('E 1 1 1') };
  const observer = createClassicHighScoreStore(page).observe(fakeDrive(files));
  await vi.advanceTimersByTimeAsync(2000);
  files['HISCORES.DAT'] = table('F 1');
  await vi.advanceTimersByTimeAsync(2000);
  // One write in four seconds: the same table isn't stored twice, and the row 'F 1' lacks two
  // numbers.
  expect(setItem).toHaveBeenCalledTimes(1);
  files['HISCORES.DAT'] = table('\x82 1 1 1');
  await observer.stop();
  expect(createClassicHighScoreStore(page).restoreInto(bundle)).toEqual([
    bundle,
    createHighScoreOverlay(table('\x82 1 1 1')),
  ]);
});

// QQ== is good base64 but decodes to a single byte, and the last value holds five valid rows under
// a version that isn't accepted.
test.each([
  '{',
  'null',
  '{"version":1,"data":"%"}',
  '{"version":1,"data":"QQ=="}',
  JSON.stringify({ version: 2, data: btoa('A 1 1 1\n'.repeat(5)) }),
])('the stored value %s is ignored', (value) => {
  const page = fakePage();
  page.stored.set(KEY, value);
  expect(createClassicHighScoreStore(page).restoreInto(bundle)).toBe(bundle);
});

test('a page that is hidden saves at once, and a full store is warned of only once', async () => {
  const page = fakePage();
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const setItem = vi.spyOn(page.localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  const observer = createClassicHighScoreStore(page).observe(fakeDrive({ 'HISCORES.DAT': table('E 1 1 1') }));
  page.document.hidden = true;
  page.document.dispatchEvent(new Event('visibilitychange'));
  // No time passes, so the save comes from the event and not from the next poll.
  await vi.advanceTimersByTimeAsync(0);
  expect(setItem).toHaveBeenCalledTimes(1);
  await observer.stop();
  expect(setItem).toHaveBeenCalledTimes(2);
  expect(warn.mock.calls).toEqual([['Classic high-score save failed', expect.any(Error)]]);
});
