/*
 * Fails when the built samples file differs in any character from what its sources give now.
 */
import { readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { buildSamples, SAMPLES_FILE } from './build-samples.ts';

it('has the sample worlds built from their sources as they stand', () => {
  expect(
    readFileSync(SAMPLES_FILE, 'utf8') === buildSamples(),
    'run node tools/launch.mjs build-samples',
  ).toBe(true);
});
