import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStagePage } from '../game/stage/stage-page.fixture';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import type { AchievementEntry } from './achievement-catalogue';
import { createAchievementNotifications } from './achievement-notifications';
import type { AchievementUnlock } from './achievement-service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function createBench({ hasSteam = false, failures = 0 } = {}) {
  const { document, find } = createStagePage();
  const player = { owner: 'ann' };
  // Both are replaced by the real listeners as soon as the notifications subscribe, which happens
  // while they are created.
  let unlock = (_: AchievementUnlock) => {};
  let change = () => {};
  let failuresLeft = failures;
  const notifications = createAchievementNotifications({
    document,
    window: {
      QuorravelDesktop: { steam: { isAvailable: async () => hasSteam } },
    } as unknown as RuntimeWindow,
    achievements: {
      scope: () => player.owner,
      onUnlock(listener) {
        unlock = listener;
        return () => {};
      },
      subscribe(listener) {
        change = listener;
        return () => {};
      },
    },
    translate: () => 'New',
    async loadCatalog() {
      // Counts down per call: with failures at 1 the first load throws and the second succeeds.
      if (failuresLeft-- > 0) throw new Error('offline');
      return ['a', 'b', 'c'].map(
        (id) =>
          ({
            id,
            iconUnlocked: '',
            translations: { en: { name: id, description: '' } },
          }) as unknown as AchievementEntry,
      );
    },
    startTimeout: (act, delay) => Number(setTimeout(act, delay)),
    cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
  });
  const shown = async (after = 0) => {
    // Even with 0 this lets pending promises settle, which a notice needs: it appears only after
    // the Steam check and the catalogue.
    await vi.advanceTimersByTimeAsync(after);
    // The text is label, name and description run together, so Newa becomes a; null means that no
    // notice is shown.
    return (find('.achievement-notice')?.textContent as string | undefined)?.replace('New', '') ?? null;
  };
  return {
    notifications,
    player,
    shown,
    earn: (...ids: string[]) => ids.forEach((id) => void unlock({ id, owner: 'ann' })),
    change: () => change(),
  };
}

test('notices follow each other, and an unknown one is left out', async () => {
  const { earn, shown, notifications } = createBench();
  earn('a', 'unknown', 'b', 'c');
  // The second notice comes after exactly 5000 ms, not at 4999. The unknown id takes up no time of
  // its own.
  expect([await shown(), await shown(4999), await shown(1), await shown(5000)]).toEqual(['a', 'a', 'b', 'c']);
  notifications.dispose();
  // No timer may outlive the notifications.
  expect([await shown(), vi.getTimerCount()]).toEqual([null, 0]);
});

test("a sign-out takes the player's notices along", async () => {
  const { earn, shown, player, change } = createBench();
  earn('a', 'b');
  await shown();
  player.owner = 'guest';
  change();
  // The waiting b belongs to ann as well, so it is dropped in its turn and doesn't follow a.
  expect([await shown(), await shown(9000)]).toEqual([null, null]);
});

test('Steam shows its own', async () => {
  const { earn, shown } = createBench({ hasSteam: true });
  earn('a');
  expect(await shown()).toBeNull();
});

test('after a failure the catalogue is asked for again', async () => {
  const { earn, shown } = createBench({ failures: 1 });
  // Lets the load that starts with the notifications fail first, so that the award has to start
  // another.
  await shown();
  earn('a');
  expect(await shown()).toBe('a');
});
