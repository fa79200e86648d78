/*
 * Checks what the submission answers, queues and syncs, with a store of mocks in place of the real
 * one. Each case lays its changes over one valid record of player 1, and `submit` gathers the
 * outcome into a single object to compare.
 */
import { expect, test, vi } from 'vitest';
import { createClassicRecordSubmission } from './record-submission';

const RECORD = { sequence: 1, player: 1, score: 900, world: 2, level: 3, initials: 'AB' };

function submit(changes: object, { signedIn = true, admin = false } = {}) {
  // New for each call, so the first queued call is the one that this submission made.
  const store = { queuePendingHighscore: vi.fn(), syncPendingHighscores: vi.fn() };
  const taken = createClassicRecordSubmission({
    store,
    getUser: () => (signedIn ? {} : null),
    currentPublicName: () => 'Ana',
    translate: () => 'Anonymous',
    isAdminModeActive: () => admin,
  })({ ...RECORD, ...changes });
  return {
    taken,
    queued: store.queuePendingHighscore.mock.calls[0],
    synced: store.syncPendingHighscores.mock.calls.length,
  };
}

// The first row gives no duration, and 1170 is the estimate for world 2, level 3. In the second,
// player 2 stays anonymous although somebody is signed in. The third has no initials, so the name
// has no brackets.
test.each([
  [{}, true, { worldId: 'classic', name: 'Ana', cause: 'overflow', durationSeconds: 1170 }, false],
  [
    { player: 2, cause: 'skull', durationSeconds: 7 },
    true,
    { name: 'Anonymous (AB)', cause: 'skull', durationSeconds: 7 },
    true,
  ],
  [{ initials: '', cause: 'unknown' }, false, { name: 'Anonymous', cause: 'overflow' }, true],
])('%o, signed in: %s, is queued as %o', (changes, signedIn, payload, anonymous) => {
  expect(submit(changes, { signedIn })).toMatchObject({
    taken: true,
    queued: [payload, { anonymous }],
    synced: 1,
  });
});

test('no points, and any score in the administrators’ mode, are refused', () => {
  const refused = { taken: false, queued: undefined, synced: 0 };
  expect([submit({ score: 0 }), submit({}, { admin: true })]).toEqual([refused, refused]);
});
