/*
 * Feeds the queue 20 ms chunks and plays 20 ms blocks.
 */
import { expect, test } from 'vitest';
import { createSampleQueue } from './sample-queue';

test('sound that comes in chunks at another rate plays without a gap, and falls silent at its end', () => {
  const queue = createSampleQueue(48_000);
  const block = new Float32Array(960);
  queue.init(44_100);
  for (let chunk = 0; chunk < 200; chunk++) {
    queue.push(new Float32Array(882).fill(0.5));
    queue.play(block);
    // The lead is 0.06 × 44,100 = 2,646 samples, exactly three chunks of 882, so two blocks stay
    // silent.
    expect(new Set(block)).toEqual(new Set([chunk < 2 ? 0 : 0.5]));
  }
  for (let rest = 0; rest < 5; rest++) queue.play(block);
  expect(new Set(block)).toEqual(new Set([0]));
});
