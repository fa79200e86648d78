/*
 * Drives the achievement service through its public methods, with a store double and a changeable
 * player. It covers unlocking and keeping, milestones and the award policy, progress by owner,
 * listeners, and the exchange with Steam.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createStoreDouble } from '../campaign/store.fixture';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { getAchievementRuntime } from './achievement-service';

afterEach(() => void vi.useRealTimers());

/**
 * Each page() is a new window over the same store. Services are kept by window, so a second page
 * acts as a restart that knows only what was stored.
 */
function createBench({ sub = 'ann', steam = undefined as object | undefined } = {}) {
  const { store } = createStoreDouble();
  const player = { sub };
  const page = () =>
    ({
      localStorage: store,
      setInterval,
      clearInterval,
      QuorravelDesktop: { steam },
    }) as unknown as RuntimeWindow;
  const window = page();
  const service = getAchievementRuntime(window);
  // The player is read anew on each call, so a test switches players by changing sub.
  service.setUserReader(() => player);
  return { service, player, window, page };
}

test('an achievement is unlocked once, for whoever plays, and stays', () => {
  const { service, player, window, page } = createBench();
  const unlocks: unknown[] = [];
  service.onUnlock((unlock) => void unlocks.push(unlock));
  // The second award is no longer new, and WORLD_9 is not among the ids; neither reaches the
  // listener.
  expect([service.award('WORLD_1'), service.award('WORLD_1'), service.award('WORLD_9')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(unlocks).toEqual([{ id: 'WORLD_1', owner: 'ann' }]);
  // An empty sub counts as the guest, who has unlocked nothing.
  player.sub = '';
  expect(service.snapshot().unlocked).toEqual({});
  expect(getAchievementRuntime(window)).toBe(service);
  // The next start.
  const later = getAchievementRuntime(page());
  later.setUserReader(() => ({ sub: 'ann' }));
  expect(Object.keys(later.snapshot().unlocked)).toEqual(['WORLD_1']);
});

test('games bring their milestones, but nothing is awarded against the policy', () => {
  const { service } = createBench();
  // 998 and one more make 999, still short. The 1000th game falls under the refusing policy: it is
  // counted but earns nothing.
  service.syncProfileGames(998, 'ann', { awardMilestones: true });
  service.recordGamePlayed();
  service.setAwardPolicy(() => false);
  service.recordGamePlayed();
  expect(service.snapshot()).toMatchObject({ gamesPlayed: 1000, unlocked: {} });
  service.setAwardPolicy(() => true);
  // A smaller total never lowers the count, so it stays at 1000; without awardMilestones the due
  // milestone still waits.
  service.syncProfileGames(5, 'ann', { awardMilestones: false });
  expect(service.snapshot().unlocked).toEqual({});
  service.syncProfileGames(5, 'ann', { awardMilestones: true });
  expect(Object.keys(service.snapshot().unlocked)).toEqual(['GAMES_1000']);
  // Enough for RETRO_NOSTALGIC, but they are ben's, and the snapshot is ann's.
  for (let game = 0; game < 50; game++) service.recordClassicGameFinished('ben');
  expect(service.snapshot().classicGamesFinished).toBe(0);
});

test("a profile's progress brings the achievements it proves, to its owner", () => {
  const { service, player } = createBench();
  const progress = { levels: { a: { type: 'campaign', worldNumber: 2, levelNumber: 1, timesPlayed: 1 } } };
  // Stored for ben although ann is playing, so it shows only once sub is ben.
  service.syncCampaignProgress(progress, [], 'ben', { awardMilestones: true });
  expect(service.snapshot().unlocked).toEqual({});
  player.sub = 'ben';
  expect(Object.keys(service.snapshot().unlocked)).toEqual(['WORLD_1']);
});

test('a listener that fails stops nobody, and a sign-out is told', () => {
  vi.useFakeTimers();
  const { service, player } = createBench();
  const change = vi.fn();
  const ends = [
    service.subscribe(() => {
      throw new Error('broken view');
    }),
    service.subscribe(change),
  ];
  // True although the first subscriber throws; the second is told all the same.
  expect(service.award('HOURGLASS')).toBe(true);
  player.sub = '';
  vi.advanceTimersByTime(3000);
  // Once for the award and once for the sign-out. The owner is checked every second, but only the
  // check that finds a difference tells.
  expect(change).toHaveBeenCalledTimes(2);
  for (const end of ends) end();
  // The last one to leave also stops the owner check.
  expect(vi.getTimerCount()).toBe(0);
});

// Only an owner that begins with steam: is matched. There the 1200 games read from Steam bring
// GAMES_1000 as well.
test.each([
  ['steam:7', 1200, ['GAMES_1000', 'HOURGLASS']],
  ['ann', 1200, []],
])('Steam learns what its own player has: %s', async (sub, games, expected) => {
  const told = new Set<string>();
  const steam = {
    isAvailable: async () => true,
    getStatInt: async () => games,
    setStatInt: async () => true,
    unlockAchievement: async (id: string) => void told.add(id),
  };
  const { service } = createBench({ sub, steam });
  service.award('HOURGLASS');
  await service.syncSteam();
  // Forgets what the award and the first run told, so the result shows that a later run repeats
  // everything.
  told.clear();
  await service.syncSteam();
  expect([...told].sort()).toEqual(expected);
});
