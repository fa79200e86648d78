/*
 * Checks the board codec from both ends: which patches the encoder sends, which packets the
 * decoder refuses, and that both sides end with the same state. The last test covers how entities
 * are moved between packets.
 */
import { expect, it } from 'vitest';
import { decodeBoard, encodeBoard } from './board-codec';
import type { BoardEntity } from './board-frame';
import { clampFallingEntityToBoard, interpolateEntity } from './entity-motion';
import { block, frameOf } from './stream.fixture';

/**
 * Sends a full packet through the codec, so the tests start from a state with sequence 1 as a
 * watcher would hold it.
 */
const stateOf = (...entities: BoardEntity[]) =>
  decodeBoard(encodeBoard(frameOf(0, ...entities), null, 1)?.packet, null);

// One second passes between the frames, so a speed of -100 predicts -100. At -106 the error is 6
// and nothing is sent; at -107 mask 6 sends x (2) and y (4). Mask 262 adds 256 for the vertical
// velocity.
it.each<[string, BoardEntity, BoardEntity, unknown]>([
  ['a fall 6 units off its prediction', block(1, 0, -100), block(1, -106, -100), undefined],
  ['a fall 7 units off', block(1, 0, -100), block(1, -107, -100), [[1, 6, 32, -107]]],
  ['a new velocity', block(1), block(1, 0, -5), [[1, 262, 32, 0, -5]]],
  ['a new sprite', block(1), block(1, 0, 0, 'bomb'), [[1, 1, 'bomb']]],
  [
    'a fading burst',
    block(1, 0, 0, 'match:ff0000'),
    [1, 'match:ff0000', 32, 0, 0, 64, 64, 9, 0, 0],
    undefined,
  ],
])('patches %s', (_, before, after, patches) => {
  const held = stateOf(before);
  const encoded = encodeBoard(frameOf(1000, after), held, 2);
  expect(encoded?.packet.p).toEqual(patches);
  // With no news both sides are null, so the comparison holds there too.
  expect(decodeBoard(encoded?.packet, held)).toEqual(encoded?.state ?? null);
});

it.each<[string, object, boolean]>([
  ['a short tuple and a short meta', { full: [block(1).slice(0, 8)], m: [8, 14, 1, 0, 0] }, true],
  ['a removal of nothing', { d: [7] }, true],
  ['mask 0', { p: [[1, 0]] }, false],
  ['mask 512', { p: [[1, 512]] }, false],
  ['a value too many', { p: [[1, 2, 5, 5]] }, false],
  ['markup as a sprite', { p: [[1, 1, '<b>']] }, false],
  ['an id twice', { full: [block(1), block(1)] }, false],
  ['a 385th entity', { p: Array.from({ length: 384 }, (_, index) => block(index + 2)) }, false],
  ['another base', { b: 0 }, false],
  ['an old sequence', { s: 1 }, false],
  ['8 meta values', { m: [8, 14, 1, 0, 0, 0, 1, 0] }, false],
  ['experience above its threshold', { m: [8, 14, 1, 0, 0, 2, 1] }, false],
])('judges %s', (_, fields, accepted) => {
  // `fields` is spread last and can replace any part of a packet that fits the held state. In the
  // 385th case, 384 new entities join the one held.
  expect(decodeBoard({ v: 2, s: 2, t: 5, b: 1, ...fields }, stateOf(block(1))) !== null).toBe(accepted);
});

it('turns the short way, and lets no piece sink into the stack', () => {
  const turned = (angle: number): BoardEntity => [1, 'circle', 0, 0, angle * 1024, 64, 64, 255, 0, 0];
  // From 6.2 forward to 0.1 past the full turn is about 0.183; half of that gives 6.29.
  expect(interpolateEntity(turned(6.2), turned(0.1), 0.5)[4] / 1024).toBeCloseTo(6.29);
  expect(interpolateEntity(block(1, 0, -100), block(1, -50), 0, 0, 1)[3]).toBe(-50);
  const falling = block(1, 0, -100);
  // The numbers fit 14 rows of 64 units around zero: the lowest centre is -448 + 32 = -416, and a
  // block lying there stops the piece one row higher, at -352.
  expect(clampFallingEntityToBoard(block(1, -900), falling, new Map(), 14)[3]).toBe(-416);
  expect(clampFallingEntityToBoard(block(1, -900), falling, new Map([[2, block(2, -416)]]), 14)[3]).toBe(
    -352,
  );
});
