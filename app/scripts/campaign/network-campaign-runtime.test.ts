/*
 * Tests where the campaign data comes from and how the game notices that its backend is away or
 * back. A bench builds the real runtime around a fake window, store, fetch and clock, and records
 * requests, stored campaigns and changes of availability. Time passes only when a test runs the
 * timers, and a test can swap the backend's answer halfway. The cases cover the order of sources,
 * slow backends, shared refreshes and the listeners' release.
 */
import { expect, it, vi } from 'vitest';
import { createNetworkCampaignRuntime } from './network-campaign-runtime';
import { createStoreDouble } from './store.fixture';

const CACHE = 'cache';
const world = (name: string) => ({ worlds: [{ name }] });
/**
 * Offers the body both as JSON and as text, so the double serves either way of reading a response.
 */
const answer = (body: unknown, ok = true) => ({
  ok,
  json: async () => body,
  text: async () => JSON.stringify(body),
});

type Answer = () => Promise<unknown>;
/**
 * Rejects as fetch does when the network fails; a backend that answers with an error resolves with
 * ok set to false instead.
 */
const offline: Answer = () => Promise.reject(new TypeError('Failed to fetch'));
const gives =
  (body: unknown, ok = true): Answer =>
  async () =>
    answer(body, ok);

function bench({ backend = offline, cached }: { backend?: Answer; cached?: unknown } = {}) {
  // The cached copy is dated 1 and the clock below says 5, so a test can tell an entry that was
  // rewritten from one left alone.
  const { store, read } = createStoreDouble(
    cached === undefined ? {} : { [CACHE]: { cachedAt: 1, data: cached } },
  );
  const asked: string[] = [];
  const stored: unknown[] = [];
  const timers = new Map<number, () => void>();
  const state = { backend, playing: false, changes: [] as boolean[][] };
  const window = new EventTarget();
  const startScreen = { classList: { contains: (name: string) => name === 'campaign-worlds-open' } };
  const renderCampaignMap = vi.fn();
  const setRefreshActive = vi.fn();
  const runtime = createNetworkCampaignRuntime({
    window: window as never,
    document: Object.assign(new EventTarget(), { getElementById: () => startScreen }) as never,
    navigator: { onLine: true } as Navigator,
    // The first handle is 0, so code that tests a handle for truth rather than for null would fail
    // to cancel it.
    startTimeout: (callback) => timers.set(timers.size, callback).size - 1,
    cancelTimeout: (handle) => void timers.delete(handle!),
    fetch: ((address: string) => {
      // Noted before the answer is given, so requests that never finish are counted too.
      asked.push(address);
      return address === 'backend' ? state.backend() : gives(world('shipped'))();
    }) as typeof fetch,
    persistentStore: store,
    campaignApi: 'backend',
    bundledUrl: 'shipped',
    cacheKey: CACHE,
    now: () => 5,
    setCampaignData: (data) => stored.push(data),
    isGameplayActive: () => state.playing,
    renderCampaignMap,
    setRefreshActive,
    onNetworkChange: (next, changed) => state.changes.push([next, changed]),
  });
  const runTimers = () => {
    // Walks over a copy, so a timer set by a callback waits for the next call. The delete skips
    // timers that an earlier callback has cancelled. Delays are ignored.
    for (const [handle, callback] of [...timers]) if (timers.delete(handle)) callback();
  };
  return {
    ...runtime,
    state,
    asked,
    stored,
    read,
    window,
    timers,
    runTimers,
    renderCampaignMap,
    setRefreshActive,
  };
}

// Each row gives the title, the bench's setup, the world expected, the addresses asked in order,
// and whether the network counts as available. A backend that answers without a campaign, or with
// an error, still counts as available; only an unreachable one doesn't.
it.each<[string, Parameters<typeof bench>[0], string, string[], boolean]>([
  [
    'the backend',
    { backend: gives({ found: true, data: world('fresh') }), cached: world('old') },
    'fresh',
    ['backend'],
    true,
  ],
  ['the cache without a network', { cached: world('old') }, 'old', ['backend'], false],
  [
    'the cache when the backend has none',
    { backend: gives({ found: false }), cached: world('old') },
    'old',
    ['backend'],
    true,
  ],
  [
    'the cache when the backend fails',
    { backend: gives({}, false), cached: world('old') },
    'old',
    ['backend'],
    true,
  ],
  ['the shipped file', { cached: { worlds: [] } }, 'shipped', ['backend', 'shipped'], false],
])('loads the campaign from %s', async (_, given, name, asked, available) => {
  const { loader, availability, ...page } = bench(given);
  await loader.load({ useCache: true });
  expect(page.stored).toEqual([world(name)]);
  expect(page.asked).toEqual(asked);
  expect(availability.isAvailable()).toBe(available);
  // Only the backend's answer is kept: a copy of the shipped file would hide the next version's.
  if (name === 'fresh') expect(page.read(CACHE)).toEqual({ cachedAt: 5, data: world(name) });
  else expect(page.read(CACHE)).toMatchObject({ cachedAt: 1 });
});

it('gives up on a slow backend, and asks no backend that is known to be away', async () => {
  const page = bench({ backend: () => new Promise(() => {}), cached: world('old') });
  const loading = page.loader.load({ useCache: true });
  // Fires the time limit without waiting first, so the load has to set it before it first yields.
  page.runTimers();
  await loading;
  expect(page.stored).toEqual([world('old')]);
  expect(page.availability.isAvailable()).toBe(false);
  await page.loader.load({ useCache: true });
  // Still one request: the second load went past the backend that the first had found to be away.
  expect(page.asked).toEqual(['backend']);
});

it('finds a backend that is back, although it never answered the last probe', async () => {
  const page = bench({ backend: () => new Promise(() => {}) });
  page.availability.setAvailable(false);
  page.runTimers();
  await vi.waitFor(() => expect(page.asked).toHaveLength(1));
  page.state.backend = gives({ found: true, data: world('fresh') });
  // Repeated because each round only gets one stage further: first the hanging probe has to time
  // out, then the next one has to be due.
  await vi.waitFor(() => {
    page.runTimers();
    expect(page.availability.isAvailable()).toBe(true);
  });
  expect(page.asked).toHaveLength(2);
});

it('refreshes once for all who ask, and leaves the map alone while somebody plays', async () => {
  const page = bench({ backend: gives({ found: true, data: world('fresh') }) });
  // Started together, both calls share one request, one pair of activity signals and one drawing
  // of the map.
  const both = [page.loader.refreshInBackground(), page.loader.refreshInBackground()];
  expect(await Promise.all(both)).toEqual([true, true]);
  expect(page.asked).toEqual(['backend']);
  expect(page.setRefreshActive.mock.calls).toEqual([[true], [false]]);
  expect(page.renderCampaignMap.mock.calls).toEqual([[{ centerOnSelected: true }]]);
  page.state.playing = true;
  await page.loader.refreshInBackground();
  // The new data is taken even during play; only the drawing is left out.
  expect(page.stored).toHaveLength(2);
  expect(page.renderCampaignMap).toHaveBeenCalledOnce();
});

// The number is the count of requests up to the recovery. The offline event is believed without
// asking, so only the successful probe counts; a failed preload is first checked with the backend,
// which makes two.
it.each([
  ['the browser says so', 'offline', 1],
  ['neither a part of the game nor the backend can be had', 'vite:preloadError', 2],
])('is offline when %s; takes the campaign when the network comes back', async (_, loss, asked) => {
  const page = bench();
  page.window.dispatchEvent(new Event(loss));
  await vi.waitFor(() => expect(page.availability.isAvailable()).toBe(false));
  page.state.backend = gives({ found: true, data: world('fresh') });
  page.runTimers();
  await vi.waitFor(() => expect(page.availability.isAvailable()).toBe(true));
  // One entry shows that the answer of the successful probe is itself used as the campaign.
  expect(page.stored).toEqual([world('fresh')]);
  expect(page.state.changes).toEqual([
    [false, true],
    [true, true],
  ]);
  // Going offline first leaves a retry waiting, so the release has a timer to clear and the online
  // event would otherwise cause a probe.
  page.availability.setAvailable(false);
  page.availability.release();
  for (const news of ['online', loss]) page.window.dispatchEvent(new Event(news));
  expect(page.timers.size).toBe(0);
  expect(page.asked).toHaveLength(asked);
});

it('stays online when a part of the game is missing and the backend answers', async () => {
  const page = bench({ backend: gives({ found: true, data: world('fresh') }) });
  await vi.waitFor(() => {
    page.window.dispatchEvent(new Event('vite:preloadError'));
    // It asks again only once the first answer has been judged.
    expect(page.asked.length).toBeGreaterThan(1);
  });
  // Not even an unchanged state is reported when the backend dispels the doubt.
  expect(page.state.changes).toEqual([]);
});
