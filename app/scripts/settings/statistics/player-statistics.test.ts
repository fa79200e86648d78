/*
 * Checks the statistics figures with plain inputs, mostly at the borders where a result changes
 * and with entries that must not count.
 */
import { expect, test } from 'vitest';
import { buildPlayerStatistics, statisticsClockAsset, statisticsEloAsset } from './player-statistics';

// Silver takes in both of its borders, exactly 8 and exactly 24 hours.
test.each([
  [8 * 3600 - 1, 'bronze'],
  [8 * 3600, 'silver'],
  [24 * 3600, 'silver'],
  [24 * 3600 + 1, 'gold'],
])('%i s make a %s hourglass', (seconds, material) => {
  expect(statisticsClockAsset(seconds)).toBe(`assets/blocks/special/hourglass_${material}.png`);
});

test.each([
  [500, 'pawn'],
  [501, 'knight'],
  [1000, 'bishop'],
  [1500, 'rook'],
  [2000, 'queen'],
  [3000, 'king'],
])('a rating of %i is a %s', (elo, piece) => {
  expect(statisticsEloAsset(elo)).toBe(`assets/player_${piece}_blue.png`);
});

test('nothing known makes a beginner', () => {
  expect(buildPlayerStatistics({})).toMatchObject({
    seconds: 0,
    games: 0,
    elo: 300,
    percent: 0,
    totalLevels: 0,
  });
});

test('counts of the profile, of this machine and of what is not confirmed come together', () => {
  const statistics = buildPlayerStatistics({
    profile: {
      profile: { elo: 1499.6 },
      gameStats: { gamesPlayed: { total: 40 }, hoursPlayed: { total: 2 } as object },
    },
    pendingSeconds: 5,
    achievements: { unlocked: { WORLD_1: 1, gone: 1 }, gamesPlayed: 42, classicGamesFinished: 3 },
  });
  // 2 hours and 5 s make 7205 s. The larger game total, 42, and 3 classic games make 45. The id
  // gone isn't among the known achievements.
  expect(statistics).toMatchObject({ seconds: 7205, games: 45, elo: 1500, unlockedAchievements: 1 });
});

test("only the campaign's own levels are completed, each once", () => {
  const level = { type: 'campaign', globalLevel: 1, timesCompleted: 1 };
  // a and b are the same level. c belongs to another mode, d lies beyond the last level, and e was
  // never completed.
  const levels = {
    a: level,
    b: { ...level, mode: 'campaign' },
    c: { ...level, globalLevel: 2, mode: 'coop' },
    d: { ...level, globalLevel: 5 },
    e: { ...level, globalLevel: 3, timesCompleted: 0 },
  };
  // 3 levels and 1 level make 4, of which one completed is 25 percent.
  const worlds = [{ levelCount: 3 }, { levels: [{}] }];
  expect(buildPlayerStatistics({ profile: { progress: { levels } }, worlds })).toMatchObject({
    completed: 1,
    totalLevels: 4,
    percent: 25,
  });
});

test('a best is the highest of all, its place that of a record on the board', () => {
  const { bests, positions } = buildPlayerStatistics({
    owner: 'ann',
    personalBests: { classic: 70, coop: 5 },
    scores: {
      campaign: [
        { score: 9000, userSub: 'ann', pendingSync: true },
        { score: 8500, userSub: 'ben' },
        { score: 8000, userSub: 'ann' },
      ],
      coop: [{ score: 50 }, { score: 40, userSub: 'ben', coopPlayers: [{ id: 'ann' }] }],
    },
  });
  // The 40 counts for ann as one of the coopPlayers; the 50 has no owner.
  expect(bests).toEqual({ campaign: 9000, coop: 40, survival: null, classic: 70 });
  // The campaign's best still waits to be sent, and the classic best has no row on the board.
  expect(positions).toEqual({ campaign: null, coop: 2, survival: null, classic: null });
});
