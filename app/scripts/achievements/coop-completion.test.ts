/*
 * Checks when `awardCoopCompletion` pays out. Each row changes one part of a valid finished game
 * and tells how many awards should follow.
 */
import { expect, test, vi } from 'vitest';
import { awardCoopCompletion } from './coop-completion';

const players = [
  { id: 'ann', status: 'alive' },
  { id: 'ben', status: 'alive' },
];
const challenge = { state: 'started', gameMode: 'coop', match: { players } };

test.each([
  [{}, 1],
  [{ cause: 'complete' }, 1],
  [{ cause: 'disconnect' }, 0],
  [{ isAdmin: true }, 0],
  [{ isCoop: false }, 0],
  [{ playerId: 'eve' }, 0],
  [{ challenge: null }, 0],
  [{ challenge: { ...challenge, match: { players: [players[0], { id: 'bot:1', status: 'alive' }] } } }, 0],
  [{ challenge: { ...challenge, match: { players: [players[0], { id: 'ben', status: 'left' }] } } }, 0],
  [{ challenge: { ...challenge, match: { players: [players[0], players[0]] } } }, 0],
])('two people who play to the end together are rewarded: %j', (own, times) => {
  const award = vi.fn(() => true);
  // `own` is spread last, so a row overrides just the fields it names; the empty row tests the
  // game as it stands.
  const game = { cause: 'skull', challenge, playerId: 'ann', isCoop: true, isAdmin: false, ...own };
  awardCoopCompletion({ achievements: { award }, ...game });
  // For 0 times the expected list is empty, so any award fails the row.
  expect(award.mock.calls).toEqual(Array(times).fill(['COOP_FIRST_GAME']));
});
