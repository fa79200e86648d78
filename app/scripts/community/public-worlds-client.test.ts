/*
 * Runs the catalogue client against a scripted fetch, which notes every URL and hands out the
 * prepared answers in turn. Their order is therefore the order in which the client has to ask. The
 * tests compare the noted URLs with what should have been requested, and the snapshot and cache
 * with what should have been kept.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createPublicWorldsClient } from './public-worlds-client';

/**
 * Marked as a summary, or detail would return it without a request.
 */
const world = (worldId: string, name = worldId) => ({ worldId, name, isSummary: true });
const page = (worlds: object[], nextCursor?: string) => ({ ok: true, worlds, nextCursor });

function clientOf(...answers: unknown[]) {
  const asked: string[] = [];
  const owner = new AbortController();
  const onChange = vi.fn();
  async function fetch(url: string) {
    asked.push(url);
    // The status is 200 throughout, so the failures in these tests come from the body alone.
    return Response.json(await answers.shift());
  }
  const client = createPublicWorldsClient({ fetch, apiUrl: '', signal: owner.signal, onChange });
  return {
    client,
    asked,
    owner,
    onChange,
    ids: () => client.snapshot().worlds.map(({ worldId }) => worldId),
  };
}

afterEach(() => vi.useRealTimers());

test('a search follows the cursor over empty pages, and hides what does not match', async () => {
  // The first page is empty but has a cursor, so the search must go on by itself. It stops at the
  // second page, although cursor b offers more.
  const { client, asked, ids } = clientOf(
    page([], 'a'),
    page([world('1', 'Río Frío'), world('2', 'Sea')], 'b'),
  );
  await client.search(' rio fr', { immediate: true });
  expect(asked).toEqual(['?limit=25&q=rio+fr', '?limit=25&q=rio+fr&cursor=a']);
  // The accents don't matter, and "Sea" is filtered out here although the service sent it.
  expect(ids()).toEqual(['1']);
  expect(client.snapshot()).toMatchObject({ busy: false, hasMore: true, error: null });
});

// In turn: a cursor that doesn't move, a refusal with its own code, and an empty body, which gets
// the general message.
test.each([
  [page([], 'a'), 'public-worlds-stalled-cursor'],
  [{ ok: false, code: 'BUSY' }, 'BUSY'],
  [null, 'public-catalog-load'],
])('a page that fails is asked for again: %j', async (answer, message) => {
  const { client, asked, ids } = clientOf(page([world('1')], 'a'), answer, page([world('2')]));
  // The second call joins the first; a request of its own would use up the failing answer too
  // early.
  await Promise.all([client.loadMore(), client.loadMore()]);
  await client.loadMore();
  expect(client.snapshot()).toMatchObject({ busy: false, hasMore: true, error: { message } });
  await client.loadMore();
  // The failed page left the cursor at a, so the same URL is sent twice.
  expect(asked.slice(1)).toEqual(['?limit=25&cursor=a', '?limit=25&cursor=a']);
  expect([ids(), client.snapshot().hasMore]).toEqual([['1', '2'], false]);
});

test('typing narrows the known worlds at once, drops the late page and sends only the last text', async () => {
  vi.useFakeTimers();
  const { client, asked, ids } = clientOf(
    page([world('ice'), world('fire')], 'a'),
    page([world('iron')]),
    page([]),
  );
  await client.loadMore();
  const late = client.loadMore();
  client.search('ic');
  // One millisecond short of the pause of 250; the next text starts it afresh.
  await vi.advanceTimersByTimeAsync(249);
  client.search('i c');
  await late;
  // "ice" is found among the remembered worlds without a request. "iron" came with the overtaken
  // page and wasn't even remembered.
  expect([ids(), client.get('iron'), asked.length]).toEqual([['ice'], undefined, 2]);
  await vi.advanceTimersByTimeAsync(250);
  expect(asked.slice(2)).toEqual(['?limit=25&q=i+c']);
});

test('known ids are fetched 25 at a time, and a summary gives way to its full record', async () => {
  const all = Array.from({ length: 26 }, (_, index) => `w${index}`);
  const full = { worldId: 'w25', levels: [] };
  const { client, asked } = clientOf(page([world('w0')]), page([world('w25')]), { ok: true, world: full });
  // The 26 ids make requests of 25 and 1; the repeated w0 and the campaign's id are left out. Ids
  // that the service doesn't answer are missing from the result.
  expect(await client.ensure([...all, 'w0', 'community-campaign:1'])).toEqual([world('w0'), world('w25')]);
  // The outer call gets the full record, which is no summary, and so sends nothing.
  await client.detail(await client.detail(world('w25')));
  expect(asked).toEqual([`?ids=${all.slice(0, 25).join('%2C')}`, '?ids=w25', '?worldId=w25']);
  expect(client.get('w25')).toEqual(full);
});

test('once its owner has gone it asks, keeps and tells nothing', async () => {
  const { client, asked, owner, onChange } = clientOf(page([world('1')], 'a'));
  const late = client.loadMore();
  owner.abort();
  await Promise.all([late, client.loadMore(), client.ensure(['2'])]);
  // The one notice told of the load's start, before the abort.
  expect([asked.length, onChange.mock.calls.length, client.get('1')]).toEqual([1, 1, undefined]);
});
