/*
 * Checks the tune reader on one short line, with a `sounding` that halves held lengths but must
 * leave the start times alone.
 */
import { expect, test } from 'vitest';
import { melody } from './melody';

test('lengths and loudness hold until the next that is written, and rests only take time', () => {
  // The rest begins at beat 1 and lasts 2, which puts Bb3 at beat 3.
  expect(melody('D4:.5@60 F#4 | -:2 Bb3:1@80', (length) => length / 2)).toEqual([
    { name: 'D4', start: 0, length: 0.25, velocity: 0.6 },
    { name: 'F#4', start: 0.5, length: 0.25, velocity: 0.6 },
    { name: 'Bb3', start: 3, length: 0.5, velocity: 0.8 },
  ]);
});
