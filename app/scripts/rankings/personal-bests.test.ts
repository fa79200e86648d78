/*
 * Checks that stored bests only rise, survive damaged values and stay with their owner, and that a
 * co-op partner counts as a maker of the record.
 */
import { expect, test } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { isPlayerScore, readPersonalBests, rememberPersonalBest } from './personal-bests';

const KEY = 'qv_personal_bests_v1:steam%3A7';

// A score is converted and rounded down, so '1300' counts and 1200.9 doesn't beat 1200. The stored
// '500' is no number and is dropped on reading.
test.each([
  ['campaign', 1200.9, 1200],
  ['campaign', 1201, 1201],
  ['campaign', '1300', 1300],
  ['campaign', -1, 1200],
  ['campaign', null, 1200],
  ['versus', 9000, 1200],
])('a best only grows: %s %s', (mode, score, best) => {
  const { store } = createStoreDouble({ [KEY]: { campaign: 1200, survival: 5, coop: '500' } });
  rememberPersonalBest(store, 'steam:7', mode, score);
  expect(readPersonalBests(store, 'steam:7')).toEqual({ campaign: best, survival: 5 });
  expect(readPersonalBests(store, '')).toEqual({});
});

test('a partner owns the record, too', () => {
  expect(isPlayerScore({ userSub: 'ann', coopPlayers: [{ id: 'ben' }] }, 'ben')).toBe(true);
  expect(isPlayerScore({ userSub: '' }, '')).toBe(false);
});
