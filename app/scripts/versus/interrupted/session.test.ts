/*
 * Exercises the session with stubbed dependencies, from the room that captures a game to the match
 * that gives it back. Each test starts from roomOverGame, whose session already holds a game for
 * challenge c, and some then change single stubs. A relaunch is asynchronous, so those tests wait
 * until restoring is false before they check the result.
 */
import { expect, test, vi } from 'vitest';
import { createVersusInterruptedGameSession, type HeldGame } from './session';

const STARTED = { id: 'c', state: 'started' };

function roomOverGame() {
  const deps = {
    canCapture: () => true,
    settleScore() {},
    captureSnapshot: (challenge?: { id?: string } | null) => ({
      challengeId: challenge?.id ?? '',
      detached: false,
    }),
    detachSnapshot: () => true,
    disposeDetachedSnapshot: vi.fn(),
    resumePausedGame: vi.fn(),
    restoreDetachedGame: vi.fn(async (_: HeldGame, onStarted: () => void) => {
      // Yields once before onStarted, so the game is still held when a second restore comes in.
      await Promise.resolve();
      onStarted();
    }),
    onRestoreError: vi.fn(),
  };
  const session = createVersusInterruptedGameSession(deps);
  session.roomActive(true, { id: 'c' });
  return { deps, session };
}

// In the third row, a start for another match neither begins this one nor discards what waits for
// c. In the last, null names no match, and the game is dropped.
test.each([
  [STARTED, true, true],
  [{ id: 'c', state: 'cancelled' }, false, false],
  [{ id: 'other', state: 'started' }, false, true],
  [null, false, false],
])('a room that closes with %o: starting %s, game held %s', (challenge, starting, held) => {
  const { session } = roomOverGame();
  expect([session.roomActive(false, challenge), session.snapshot !== null]).toEqual([starting, held]);
});

test('a detached game outlives other rooms and comes back once, for its own match', async () => {
  const { deps, session } = roomOverGame();
  session.detach();
  session.roomActive(true, { id: 'other' });
  session.roomActive(false, null);
  // The second STARTED finds the relaunch under way and answers true without starting another.
  expect([{ id: 'other' }, STARTED, STARTED].map(session.restore)).toEqual([false, true, true]);
  await vi.waitUntil(() => !session.restoring);
  expect(deps.restoreDetachedGame).toHaveBeenCalledOnce();
  expect(session.release()).toBe(false);
  expect(deps.disposeDetachedSnapshot).not.toHaveBeenCalled();
});

test('a game waits for the last of several matches in a row', async () => {
  const { deps, session } = roomOverGame();
  session.detach();
  // The held game stays, but the room id changes, and the next detach moves the game over to that
  // match.
  session.roomActive(true, { id: 'next' });
  session.detach();
  expect([STARTED, { id: 'next' }].map(session.restore)).toEqual([false, true]);
  await vi.waitUntil(() => !session.restoring);
  expect(deps.restoreDetachedGame).toHaveBeenCalledOnce();
});

test('a game that begins behind the room waits for its match too', () => {
  const { deps, session } = roomOverGame();
  session.release();
  deps.canCapture = () => false;
  // Nothing can be captured yet, but the room id is remembered and names the game that detach
  // takes.
  session.roomActive(true, { id: 'late' });
  deps.canCapture = () => true;
  session.detach();
  expect(session.snapshot).toEqual({ challengeId: 'late', detached: true });
});

test.each([true, false])('a match takes the game as it is by then, while it is on screen: %s', (isShown) => {
  const { deps, session } = roomOverGame();
  const atRoom = session.snapshot;
  deps.canCapture = () => isShown;
  session.detach();
  expect(session.snapshot !== atRoom).toBe(isShown);
  expect(session.snapshot).toEqual({ challengeId: 'c', detached: true });
});

test('a game that is still in place is only resumed', () => {
  const { deps, session } = roomOverGame();
  // Needs no wait: without a detached game, restore reaches resumePausedGame before it returns.
  session.restore(STARTED);
  expect(deps.resumePausedGame).toHaveBeenCalledOnce();
  expect(deps.restoreDetachedGame).not.toHaveBeenCalled();
});

test('a failed relaunch releases the game and is reported', async () => {
  const { deps, session } = roomOverGame();
  session.detach();
  // The rejection comes without onStarted, so the session still holds the game and has to dispose
  // of it.
  deps.restoreDetachedGame.mockRejectedValue(new Error('no level'));
  session.restore(STARTED);
  await vi.waitUntil(() => !session.restoring);
  expect(session.snapshot).toBeNull();
  expect(deps.disposeDetachedSnapshot).toHaveBeenCalledOnce();
  expect(deps.onRestoreError).toHaveBeenCalledOnce();
});
