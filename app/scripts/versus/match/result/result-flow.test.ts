/*
 * Runs the result flow against recorded dependencies and checks which were called, with what and
 * in which order. By default the player is ana, in match m1, with a rating of 2000 stamped 5; a
 * test overrides just what its case needs. Callbacks given by hand, these defaults included, don't
 * show up in the recorded calls.
 */
import { expect, it } from 'vitest';
import { recorder, snapshot, standing } from '../session/match.fixture';
import { createMatchResultFlow, type MatchResultFlowDeps } from './result-flow';

function flowOf(given: Partial<MatchResultFlowDeps> = {}) {
  const { deps, calls } = recorder<MatchResultFlowDeps>({
    activeChallenge: () => ({ id: 'm1' }),
    ownPlayerId: () => 'ana',
    profileState: () => ({ profile: { name: 'Ana', elo: 2000, eloUpdatedAt: 5 } }),
    ...given,
  });
  return { ...createMatchResultFlow(deps), calls, names: () => calls.map(([name]) => name) };
}

it('stores the new rating with its achievements', () => {
  const { result, calls } = flowOf();
  // 2000 plus 150 makes 2150, which reaches the thresholds 500, 1000 and 2000 but not 3000: hence
  // three achievements.
  result(snapshot({ result: { winnerId: 'ana', standings: standing(1, 2000, 150) } }));
  expect(calls).toContainEqual([
    'saveProfileState',
    { profile: { name: 'Ana', elo: 2150, eloUpdatedAt: 10 } },
  ]);
  expect(calls.filter(([name]) => name === 'steamAchievement')).toHaveLength(3);
  expect(calls).toContainEqual(['playVictory']);
});

it('only announces an older result', () => {
  const { result, names } = flowOf();
  // The stamp 4 is older than the stored 5, so the rating stays, and the foreign id keeps the
  // running match untouched.
  result(snapshot({ id: 'old', result: { winnerId: 'ana', standings: standing(1, 300, 9, 4) } }));
  expect(names()).toEqual(['emitFinished']);
});

// The last recorded call tells how far the exit got. A restored solo game stops it after the
// clean-up, and another active match stops it before anything happens.
it.each<[Partial<MatchResultFlowDeps>, string | undefined]>([
  [{}, 'openLobby'],
  [{ ownPlayerId: () => 'ben' }, 'showStartScreen'],
  [{ restoreInterruptedGame: () => true }, 'clearActiveChallenge'],
  [{ activeChallenge: () => ({ id: 'm2' }) }, undefined],
])('an exit with %o ends with %s', (given, last) => {
  const { exit, names } = flowOf(given);
  exit(snapshot());
  expect(names().at(-1)).toBe(last);
});

it('leaves a lost co-op game to its own end', () => {
  const { result, names } = flowOf({ isCoopLost: () => true });
  result(snapshot({ result: { cooperative: true } }));
  expect(names()).toEqual(['emitFinished']);
});

it.each([
  [false, ['showStartScreen', 'openLobby', 'emitFinished']],
  [true, ['emitFinished']],
])('without a partner, one is back in the lobby, or in a game that waits (%s)', (waits, last) => {
  const { result, names } = flowOf({ restoreInterruptedGame: () => waits });
  result(snapshot({ result: { cooperative: true } }));
  expect(names().slice(names().indexOf('clearActiveChallenge') + 1)).toEqual(last);
});
