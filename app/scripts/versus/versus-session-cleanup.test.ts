/*
 * Runs the cleanup on fake dependencies in which one step throws, and reads from the recorded
 * calls that the steps after it still ran.
 */
import { expect, test, vi } from 'vitest';
import { createVersusSessionCleanup, type VersusSessionCleanupDeps } from './versus-session-cleanup';

test('what can’t be released is reported, and everything after it is released all the same', () => {
  const calls: string[] = [];
  const error = vi.fn();
  const failure = new Error('no wall');
  const known = {
    console: { error },
    clearWall() {
      throw failure;
    },
    clearInvasion: (options: object) => calls.push(`clearInvasion ${JSON.stringify(options)}`),
  };
  // A name that `known` lacks yields a function that records that name, so a step without special
  // behaviour needs no stub.
  const deps = new Proxy(known as unknown as VersusSessionCleanupDeps, {
    get: (target, name: string) => target[name as keyof typeof target] ?? (() => calls.push(name)),
  });
  const cleanup = createVersusSessionCleanup(deps);
  cleanup.release();
  expect(error.mock.calls).toEqual([['Gameplay exit cleanup failed: Versus wall', failure]]);
  expect([calls[0], calls.at(-1)]).toEqual(['releaseRandom', 'clearInvasion {"notify":true}']);
  // Emptied in place, because the closures above push to this same array.
  calls.length = 0;
  cleanup.releaseViews();
  expect(calls).toEqual(['clearMessages', 'releaseViews']);
});
