/*
 * Checks which records a session remembers for matching and which ids it writes to the store
 * double. The first test covers order, limit and separation by board and owner, the second the
 * records that leave no id.
 */
import { expect, test } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import { createSubmittedRecordSession, readPersonalRecordIds } from './submitted-records';

test('remembers the ids of sent records, newest first, a hundred for each board', () => {
  const { store } = createStoreDouble();
  const session = createSubmittedRecordSession({ persistentStore: store, getOwner: () => 'ann' });
  // Ids s0 to s101 are 102 entries, so the limit of 100 pushes out s0 and s1.
  for (let id = 0; id < 102; id++) session.remember({ scoreId: `s${id}` });
  session.remember({ scoreId: 's50' }, { worldId: 'elsewhere' });
  // Already listed, so s50 moves to the front instead of appearing twice.
  session.remember({ scoreId: 's50' });
  const ids = readPersonalRecordIds(store, 'ann', 'campaign');
  expect(ids.slice(0, 2)).toEqual(['s50', 's101']);
  expect(ids).toHaveLength(100);
  expect(ids).not.toContain('s1');
  expect(readPersonalRecordIds(store, 'ann', 'elsewhere')).toEqual(['s50']);
  expect(readPersonalRecordIds(store, 'bo', 'campaign')).toEqual([]);
});

test('knows the last record, also one that waits, but keeps no id of it', () => {
  const { store, entries } = createStoreDouble();
  const session = createSubmittedRecordSession({ persistentStore: store, getOwner: () => 'ann' });
  expect(session.matches({})).toBe(false);
  session.remember({ scoreId: 'pending:1' });
  expect(session.matches({ scoreId: 'pending:1' })).toBe(true);
  expect(entries.size).toBe(0);
  // The fallback becomes the last record, but without a scoreId it matches nothing.
  session.remember(null, { score: 5 });
  expect(session.matches({ score: 5 })).toBe(false);
});
