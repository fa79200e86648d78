/*
 * Tests the classic campaign's rules and its binary form by building small valid campaigns,
 * breaking one thing at a time and expecting the exact message. Because validation stops at the
 * first broken rule, several cases also pin the order of the checks. Binary faults are made by
 * patching an encoded file, so that each reaches the check it is meant for.
 */
import { expect, test } from 'vitest';
import { emptyClassicBoard, smallClassicCampaign } from './campaign.fixture.ts';
import {
  classicCampaignSignature,
  decodeClassicLevels,
  encodeClassicLevels,
  loadClassicDraft,
  unifyClassicBoards,
  validateClassicLevels,
} from './campaign-file.ts';

/**
 * Changes row 9, column 1, which is byte 9 × 8 + 1 = 73 of an encoded board.
 */
const boardWith = (tile: number) => emptyClassicBoard().with(9, [0, tile, 0, 0, 0, 0, 0, 0]);

// Five levels give 20 + 5 × 168 = 860 bytes. The first entry starts at 20 and its boards at 28 and
// 108, after 8 bytes of parameters.
test('the file is laid out as the DOS program reads it, and decodes to the same campaign', () => {
  const campaign = smallClassicCampaign({ speed: 77, boards: [boardWith(255), boardWith(22)] });
  campaign.worlds[1].levels.push({ ...campaign.worlds[0].levels[0], timer: 0 });
  const file = encodeClassicLevels(campaign, { world: 2, level: 2 });
  const sum = file.subarray(8).reduce((total, byte) => total + byte, 0);
  expect([...file.subarray(0, 8)]).toEqual([81, 86, 76, 49, 860 & 255, 860 >> 8, sum & 255, sum >> 8]);
  expect([...file.subarray(8, 28)]).toEqual([1, 0, 2, 0, 1, 0, 1, 0, 2, 0, 2, 0, 65, 0, 10, 0, 3, 0, 5, 77]);
  expect([file[28 + 73], file[108 + 73]]).toEqual([255, 22]);
  expect(decodeClassicLevels(file)).toEqual(campaign);
  expect(() => encodeClassicLevels(campaign, { world: 1, level: 2 })).toThrow('Invalid Classic start');
});

// Cases with two faults fix which is reported first: speed before timer, timer before target, a
// tile of the first board before the rows of the second. A null speed is refused, since only
// undefined counts as absent.
test.each([
  [{ speed: null, timer: -1 }, 'Invalid Classic speed'],
  [{ timer: 256, target: 0 }, 'Invalid Classic timer'],
  [{ target: '3' }, 'Invalid Classic target'],
  [{ spawnColumn: 8 }, 'Invalid Classic spawnColumn'],
  [{ pool: 3.5 }, 'Invalid Classic pool'],
  [{ boards: [emptyClassicBoard()] }, 'Expected two Classic boards'],
  [{ boards: [emptyClassicBoard(), []] }, 'Expected ten Classic rows'],
  [{ boards: [boardWith(27), []] }, 'Invalid Classic tile'],
  [{ boards: [emptyClassicBoard(), boardWith(254)] }, 'Invalid Classic tile'],
])('a faulty level is refused (%#)', (fault, message) => {
  // The fault sits in the last world, so validation must get through all four to find it.
  const campaign = smallClassicCampaign();
  Object.assign(campaign.worlds[3].levels[0], fault);
  expect(() => validateClassicLevels(campaign)).toThrow(message);
});

test('a campaign is four worlds in order, of 1 to 64 levels', () => {
  const { worlds } = smallClassicCampaign();
  const ofLength = (length: number) =>
    worlds.with(0, { id: 1, levels: new Array(length).fill(worlds[0].levels[0]) });
  for (const data of [null, { version: 2, worlds }, { version: 1, worlds: worlds.slice(1) }])
    expect(() => validateClassicLevels(data)).toThrow('Invalid Classic worlds');
  // Reversed worlds fail on their ids, which share a message with the level count.
  for (const faulty of [worlds.toReversed(), ofLength(0), ofLength(65)])
    expect(() => validateClassicLevels({ version: 1, worlds: faulty })).toThrow(
      'Invalid Classic level count',
    );
  // 64 levels in the first world and one in each of the other three make 67.
  expect(encodeClassicLevels({ version: 1, worlds: ofLength(64) })).toHaveLength(20 + 67 * 168);
});

/** A file with some bytes changed, and length and checksum made to fit. */
function tampered(changes: Record<number, number>, length = 692): Uint8Array {
  // 692 is 20 + 4 × 168, the untouched size. The changes go in before the sum is taken, so the
  // checksum covers them.
  const file = Object.assign(encodeClassicLevels(smallClassicCampaign()).slice(0, length), changes);
  const sum = file.subarray(8).reduce((total, byte) => total + byte, 0);
  // The byte array keeps the low eight bits of each number, so length and sum need no masking.
  file.set([length, length >> 8, sum, sum >> 8], 4);
  return file;
}

// 43,029 is one byte over 256 full levels. Setting byte 100 after the checksum makes it stale.
// Counts 0 and 2 keep the total at four, so only the zero is at fault. Byte 21 is the timer's high
// byte: 65 + 256 = 321.
test.each([
  ['Invalid LEVELS.DAT size', new Uint8Array(19)],
  ['Invalid LEVELS.DAT size', new Uint8Array(43_029)],
  ['Invalid LEVELS.DAT header', tampered({ 3: 50 })],
  ['Invalid LEVELS.DAT header', tampered({}).with(100, 1)],
  ['Invalid LEVELS.DAT counts', tampered({}, 691)],
  ['Invalid LEVELS.DAT counts', tampered({ 8: 0, 10: 2 })],
  ['Invalid LEVELS.DAT start', tampered({ 18: 2 })],
  ['Invalid Classic timer', tampered({ 21: 1 })],
])('a damaged file: %s', (message, file) => {
  expect(() => decodeClassicLevels(file)).toThrow(message);
});

test('no speed, a speed byte of 0 and a speed of 50 are the same', () => {
  const signature = classicCampaignSignature(smallClassicCampaign({ speed: 50 }));
  expect(classicCampaignSignature(smallClassicCampaign())).toBe(signature);
  // Byte 27 is the first level's speed, at 20 + 7.
  expect(classicCampaignSignature(decodeClassicLevels(tampered({ 27: 0 })))).toBe(signature);
});

test('unifying copies the first board, keeps foreign fields and leaves its argument alone', () => {
  const make = () => ({ ...smallClassicCampaign({ boards: [boardWith(1), boardWith(2)] }), note: 'mine' });
  const campaign = make();
  const unified = unifyClassicBoards(campaign);
  expect(unified).toEqual({
    ...smallClassicCampaign({ speed: 50, boards: [boardWith(1), boardWith(1)] }),
    note: 'mine',
  });
  // Compared with a fresh build, as a changed campaign would still equal itself.
  expect(campaign).toEqual(make());
});

test('a local draft goes before the fallback, and a damaged one is an error', () => {
  const load = (text: string | null) =>
    loadClassicDraft({ localStorage: { getItem: () => text } }, smallClassicCampaign());
  // The fallback's timer is 65, so 9 below can only come from the draft.
  expect(load(null).worlds[0].levels[0].timer).toBe(65);
  expect(load(JSON.stringify(smallClassicCampaign({ timer: 9 }))).worlds[0].levels[0].timer).toBe(9);
  expect(() => load('{')).toThrow();
});
