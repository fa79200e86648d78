/*
 * Checks the lists of recent worlds and campaigns and the record of reached levels. Each bench
 * puts them on one shared store and one changeable user, so the tests can see entries move between
 * lists and players kept apart. The last test makes the store throw, to show what still works
 * without it.
 */
import { expect, test } from 'vitest';
import { createPassingStore } from '../../runtime/page-store';
import { buildCommunityCampaignRun } from './campaign-run';
import { createCommunityLevelProgress } from './level-progress';
import { createCommunityRecentWorlds } from './recent-worlds';
import { CAMPAIGN, textOf, worldOf } from './runs.fixture';

/**
 * Changing `user.sub` switches the player for all three at once, because each asks `getUser`
 * again.
 */
function bench() {
  const user = { sub: 'ana' };
  const deps = { storage: createPassingStore(), getUser: () => user };
  return {
    ...deps,
    user,
    worlds: createCommunityRecentWorlds(deps),
    campaigns: createCommunityRecentWorlds({ ...deps, campaigns: true }),
    progress: createCommunityLevelProgress(deps),
  };
}

test('recent lists put the latest first, route campaigns and refuse what is no id', () => {
  const { worlds, campaigns, user } = bench();
  // `' a '` is trimmed and moves `a` back to the front. Inner spaces, colons and 101 characters
  // are refused, and the prefixed id goes to the campaigns without its prefix.
  for (const id of ['a', 'b', ' a ', 'x y', 'x:y', 'x'.repeat(101), 'community-campaign:abc'])
    worlds.remember(id);
  expect([worlds.all(), campaigns.all()]).toEqual([['a', 'b'], ['abc']]);
  for (const id of 'cdefghijkl') worlds.remember(id);
  // Twelve ids are remembered by now, but the order shows the latest nine.
  expect(worlds.order().join('')).toBe('lkjihgfed');
  // `b` is too old for those nine, yet it is found when asked for, so the choice is made before
  // the cut.
  expect(worlds.order(new Set('bk'))).toEqual(['k', 'b']);

  const anas = worlds.ownerKey();
  user.sub = 'ben';
  // The key was taken while Ana played, so nothing may land in Ben's list.
  worlds.remember('z', anas);
  expect(worlds.all()).toEqual([]);
});

test('campaigns filed among the worlds move to their own list', () => {
  const { worlds, campaigns, storage } = bench();
  storage.setItem('qv_community_recent_worlds:ana', '["community-campaign:abc","w",7]');
  storage.setItem('qv_community_finished_worlds:ana', '["old","community-campaign:def"]');
  storage.setItem('qv_community_recent_campaigns:ana', '["first"]');
  // Reading is enough to trigger the move; the number 7 is dropped.
  expect(worlds.all()).toEqual(['w', 'old']);
  expect(storage.getItem('qv_community_finished_worlds:ana')).toBe('["old"]');
  expect(campaigns.all()).toEqual(['first', 'abc', 'def']);
});

test('levels are reached by id, for each campaign and player apart', () => {
  const { progress, storage, user } = bench();
  const run = buildCommunityCampaignRun(CAMPAIGN, textOf);
  // 0, 16 and 8.5 are refused. 7 fills the first world's five levels and two of the second, and
  // the later 2 takes nothing away.
  for (const level of [0, 16, 8.5, 7, 2]) progress.rememberRunReached(run, level);
  expect(JSON.parse(storage.getItem('qv_community_campaign_reached_levels:ana') ?? '')).toEqual({
    '["saga","maker","a"]': ['l1', 'l2', 'l3', 'l4', 'l5'],
    '["saga","maker","b"]': ['l1', 'l2'],
  });
  const reversed = { ...worldOf('b', 4), levels: worldOf('b', 4).levels?.reverse() };
  const inSaga = progress.forCampaign(CAMPAIGN);
  // Reversed, `l2` and `l1` stand third and fourth, so those places are open: the id counts, not
  // the position.
  expect([1, 2, 3, 4, 5].filter((level) => inSaga.canPractice(reversed, level))).toEqual([3, 4]);
  expect(progress.canPractice(reversed, 4)).toBe(false);
  expect(progress.forCampaign({ campaignId: 'other' }).canPractice(reversed, 4)).toBe(false);

  const anas = inSaga.ownerKey();
  user.sub = 'ben';
  // Ana's key no longer matches the current player, so the call is ignored.
  progress.rememberCampaignReached(CAMPAIGN, 9, anas);
  expect(inSaga.unlockedIds(reversed).size).toBe(0);
});

test('the profile and the memory serve where the store fails', () => {
  const refuse = () => {
    throw new Error('blocked');
  };
  // `l3` counts as reached; `l4` was only practised and doesn't.
  const levels = {
    'user:maker:a:l3': { timesPlayed: 1 },
    'user:maker:a:l4': { timesPlayed: 1, mode: 'practice-coop' },
  };
  const progress = createCommunityLevelProgress({
    storage: { getItem: refuse, setItem: refuse },
    getUser: () => null,
    getProfileState: () => ({ progress: { levels } }),
  });
  const [world] = CAMPAIGN.worlds;
  progress.rememberReached(world, 1);
  // `l3` comes from the profile and `l1` from memory, as neither reading nor writing works.
  expect([...progress.unlockedIds(world)]).toEqual(['l3', 'l1']);
  expect(progress.forCampaign(CAMPAIGN).unlockedIds(world).size).toBe(0);
});
