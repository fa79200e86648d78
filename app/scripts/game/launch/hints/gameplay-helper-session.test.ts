/*
 * Checks the helper session by itself: which versions count as shown, what a reset forgets and a
 * restore brings back, and how a secret hint is drawn. The hasSeenHelper passed in knows the key
 * 'known' at any version, so that key still counts after the reset.
 */
import { expect, test } from 'vitest';
import { createGameplayHelperSession } from './gameplay-helper-session';
import { SECRET_HINTS } from './secret-hints';

const createSession = () => createGameplayHelperSession({ hasSeenHelper: (key) => key === 'known' });

test('remembers the highest version that this game has shown', () => {
  const session = createSession();
  session.markPresented('xpIntro', 2);
  session.markPresented('xpIntro', 1);
  session.markPresented('late', 500);
  session.markPresented('odd', Number.NaN);
  expect([session.hasShown('xpIntro', 2), session.hasShown('xpIntro', 3)]).toEqual([true, false]);
  expect([session.hasShown('late', 99), session.hasShown('odd'), session.hasShown('odd', 2)]).toEqual([
    true,
    true,
    false,
  ]);
  const saved = session.snapshot();
  session.reset();
  expect([session.hasShown('xpIntro'), session.hasShown('known'), session.hasShown('')]).toEqual([
    false,
    true,
    false,
  ]);
  session.restore(saved);
  expect(session.hasShown('xpIntro', 2)).toBe(true);
});

test('never gives the same secret twice in a row, and each of the others', () => {
  const session = createSession();
  const draw = (...draws: number[]) => {
    session.lastSecretHintIndex = 7;
    return SECRET_HINTS.indexOf(session.randomSecretHint(SECRET_HINTS, () => draws.shift()!)!);
  };
  expect(draw(0.3)).toBe(2);
  // With eight hints, 0.99 gives floor(7.92) = 7, the index just set as the last one, so the
  // second draw decides. It adds 0 to 6, and (7 + 1 + added) % 8 gives 0 to 6 again.
  const others = Array.from({ length: 7 }, (_, index) => draw(0.99, (index + 0.5) / 7));
  expect(others).toEqual([0, 1, 2, 3, 4, 5, 6]);
  const only = SECRET_HINTS.slice(0, 1);
  expect([session.randomSecretHint(only), session.randomSecretHint(only)]).toEqual([only[0], only[0]]);
  expect(session.queueSecretHint([])).toBe(false);
});
