/*
 * Tests the gate in front of the achievements: first which ids pass in versus and admin games when
 * a service exists, then how games are counted on Steam when there is none.
 */
import { expect, test, vi } from 'vitest';
import type { AchievementRuntime } from './coop-completion';
import { createSteamProgressRuntime } from './steam-progress';

test.each([
  ['SECRET_MATCH', {}, true],
  ['SECRET_MATCH', { isVersus: true }, false],
  ['VERSUS_ELO_1000', { isVersus: true }, true],
  ['VERSUS_WORLD_8', { isVersus: true }, true],
  ['VERSUS_WORLD_8', { isVersus: true, isAdmin: true }, false],
])('%s passes in %j: %s', (id, { isVersus = false, isAdmin = false }: Record<string, boolean>, passes) => {
  const award = vi.fn();
  const gate = { steam: () => undefined, isAdmin: () => isAdmin, isVersus: () => isVersus };
  createSteamProgressRuntime({ ...gate, achievements: { award } }).award(id);
  // `Number` turns true into one expected call and false into none.
  expect(award).toHaveBeenCalledTimes(Number(passes));
});

// The stored count is the one before this game: 998 becomes 999 and unlocks nothing, 999 reaches
// 1000, and 9999 unlocks only the higher achievement.
test.each([
  [998, []],
  [999, ['GAMES_1000']],
  [9999, ['GAMES_10000']],
])('without a service Steam counts the games: %i', async (stored, unlocked) => {
  const steam = {
    getStatInt: vi.fn(async () => stored),
    setStatInt: vi.fn(async () => true),
    unlockAchievement: vi.fn(async () => true),
  };
  const gate = { steam: () => steam, isAdmin: () => false, isVersus: () => false };
  const achievements = undefined as unknown as AchievementRuntime;
  await createSteamProgressRuntime({ ...gate, achievements }).recordGamePlayed();
  expect(steam.setStatInt.mock.calls).toEqual([['games_played', stored + 1]]);
  // Can be checked right after the await, because the unlock is called before `recordGamePlayed`
  // settles, even though nobody waits for its result.
  expect(steam.unlockAchievement.mock.calls.flat()).toEqual(unlocked);
});
