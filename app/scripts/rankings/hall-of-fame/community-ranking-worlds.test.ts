/*
 * Runs the community list against prepared answers, looked up by exact address, and checks beside
 * it how a campaign's level is placed in its world. The bench records each address asked for,
 * which lets the first test prove that a second load is served from the cache.
 */
import { expect, test } from 'vitest';
import { createStoreDouble } from '../../campaign/store.fixture';
import { communityCampaignLevel } from '../community-campaign-level';
import { createCommunityRankingWorlds } from './community-ranking-worlds';

function createBench(answers: Record<string, unknown>) {
  const asked: string[] = [];
  const fetch = async (address: string | URL | Request) => {
    asked.push(String(address));
    // An address without a prepared answer succeeds with no play and no scores, so a forgotten
    // entry shows up as a world left out, not as an error.
    return Response.json(answers[String(address)] ?? { ok: true, played: false, scores: [] });
  };
  const worlds = createCommunityRankingWorlds({
    persistentStore: createStoreDouble({ 'qv_personal_record_ids_v1:ann': { w2: ['mine'] } }).store,
    fetch: fetch as typeof globalThis.fetch,
    fetchUser: fetch,
    getUser: () => ({ sub: 'ann' }),
    editorApi: '',
    scoresApi: '',
    // Being recent, w2 is ranked without a question about whether it was played.
    recentWorldIds: () => ['w2'],
    recentCampaignIds: () => ['c2'],
    isLastSubmittedHighscore: () => false,
  });
  const load = () => worlds.load({ signal: new AbortController().signal });
  return { load, asked };
}

/**
 * Has to equal the address that the code builds to the letter; the colon in community-campaign:c2
 * becomes %3A.
 */
const top = (id: string) => `/highscores/top?limit=100&worldId=${encodeURIComponent(id)}`;

test('lists what the player has played and is ranked on, over all pages', async () => {
  const { load, asked } = createBench({
    '/worlds/public': { ok: true, worlds: [{ worldId: 'w1' }, { worldId: 'w2' }, { worldId: 'w3' }] },
    '/campaigns/public?limit=25': { ok: true, campaigns: [{ campaignId: 'c1' }, {}], nextCursor: 'n' },
    '/campaigns/public?limit=25&cursor=n': { ok: true, campaigns: [{ campaignId: 'c2' }] },
    '/highscores/rating-eligibility?worldId=w3': { ok: true, played: true },
    [top('w1')]: { ok: true, scores: [{ userSub: 'ann' }] },
    [top('w2')]: { ok: true, scores: [{ userSub: 'bo' }, { scoreId: 'mine' }] },
    [top('w3')]: { ok: true, scores: [{ userSub: 'bo' }] },
    [top('community-campaign:c2')]: { ok: true, scores: [{ userSub: 'ann' }] },
  });
  // w1 has ann on top but wasn't played, w3 was played but doesn't rank her, c1 gets the empty
  // answer, and {} has no id. w2 is found by the stored id 'mine' in its second row, and c2 comes
  // from the second page.
  const listed = await load();
  expect(listed.map(({ worldId, rank }) => [worldId, rank])).toEqual([
    ['w2', 2],
    ['community-campaign:c2', 1],
  ]);
  const count = asked.length;
  // The same array comes back, since the key is unchanged and the list is still fresh.
  expect(await load()).toBe(listed);
  expect(asked).toHaveLength(count);
});

test('gives up on a list of pages that never ends', async () => {
  const page = { ok: true, campaigns: [], nextCursor: 'n' };
  const { load } = createBench({
    '/worlds/public': { ok: true, worlds: [] },
    '/campaigns/public?limit=25': page,
    '/campaigns/public?limit=25&cursor=n': page,
  });
  // The second page names the very cursor it was asked with, which ends the loop.
  await expect(load()).rejects.toThrow('community-campaigns-stalled-cursor');
});

// In order: 12 - 8 = 4, with the 10 taken from the array's length; 9 lies beyond the 8 levels of
// world 1; a count of 0 in world 2 spoils world 1 too; and without worlds there is no place.
test.each([
  [{ world: 2, level: 12 }, [{ levelCount: 8 }, { levels: Array(10) }], { world: 2, level: 4 }],
  [{ world: 1, level: 9 }, [{ levelCount: 8 }, { levelCount: 10 }], null],
  [{ world: 1, level: 1 }, [{ levelCount: 8 }, { levelCount: 0 }], null],
  [{ world: 1, level: 1 }, null, null],
])('a campaign’s level %o lies within its world', (row, worlds, place) => {
  expect(communityCampaignLevel(row, worlds)).toEqual(place);
});
