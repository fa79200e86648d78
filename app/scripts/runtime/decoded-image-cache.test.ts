/*
 * Checks the picture cache with fake images that load, fail or get aborted when a test says so.
 * Setting `src` puts an image into `loading`, in the order of the requests, and the tests finish
 * or fail it from there. That makes shared loads, eviction and releases in mid-load repeatable
 * without a network.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createDecodedImageCache } from './decoded-image-cache';

/** Pictures whose loading the test ends by hand. */
let loading: FakeImage[] = [];
class FakeImage {
  onload: (() => void) | null = null;
  onerror: (() => void) | null = null;
  complete = false;
  naturalWidth = 0;
  address = '';
  set src(address: string) {
    this.address = address;
    loading.push(this);
  }
  removeAttribute() {
    this.address = '';
  }
  decode() {
    // Sends each finished load through the cache's `catch`: a picture that fails to decode early
    // must still be delivered.
    return Promise.reject(new Error('decoded later'));
  }
  finish() {
    // Both fields are set before `onload`, as a preload takes a cached picture for ready only when
    // it is complete and has a width.
    this.complete = true;
    this.naturalWidth = 8;
    this.onload?.();
  }
}

beforeEach(() => {
  loading = [];
});
const create = (maxEntries?: number) =>
  createDecodedImageCache({ Image: FakeImage as unknown as typeof Image, maxEntries });
const finishAll = () => {
  // `splice(0)` empties the list, so the next request stands at index 0 again.
  for (const image of loading.splice(0)) image.finish();
};

test('calls at the same time share a load; the picture used longest ago goes first', async () => {
  const cache = create(2);
  const both = [cache.loadAssetImage('a'), cache.loadAssetImage('a')];
  expect(loading).toHaveLength(1);
  finishAll();
  const [first, second] = await Promise.all(both);
  expect(first).toBe(second);
  for (const address of ['b', 'c']) {
    const load = cache.loadAssetImage(address);
    finishAll();
    await load;
    // Using `a` after each load keeps it young. With room for two, the order is b, a when `c`
    // arrives, so `b` is dropped.
    cache.get('a');
  }
  expect(['a', 'b', 'c'].map((address) => cache.get(address) !== null)).toEqual([true, false, true]);
});

test('a picture released while it loads reaches its caller but not the cache', async () => {
  const cache = create();
  const loads = ['assets/cards/x.png', 'assets/blocks/x.png'].map((address) => cache.loadAssetImage(address));
  // Raises the card generation between request and arrival: the card's store operation then
  // refuses it, while the block picture is kept, hence a size of 1.
  cache.releaseCards();
  finishAll();
  expect((await Promise.all(loads)).every(Boolean)).toBe(true);
  expect([cache.get('assets/cards/x.png'), cache.size()]).toEqual([null, 1]);
});

test('a missing file answers null and is asked for again', async () => {
  const cache = create();
  const load = cache.loadAssetImage('a');
  loading[0]!.onerror?.();
  expect(await load).toBeNull();
  cache.loadAssetImage('a');
  expect(loading).toHaveLength(2);
});

test('a preload tries every picture, a few at a time, and counts them', async () => {
  const cache = create();
  const onProgress = vi.fn();
  await cache.preloadAssets(['', null], { onProgress });
  expect(onProgress.mock.calls).toEqual([[1, 1]]);
  onProgress.mockClear();

  // Trimming makes the two `a` entries one, so the total is 3. The failed `a` still counts as
  // tried, but only `b` and `c` are cached.
  const preload = cache.preloadAssets(['a', ' a ', 'b', 'c'], { concurrency: 2, onProgress });
  expect(loading.map((image) => image.address)).toEqual(['a', 'b']);
  loading[0]!.onerror?.();
  loading[1]!.finish();
  await vi.waitFor(() => expect(loading).toHaveLength(3));
  loading[2]!.finish();
  await preload;
  expect(onProgress.mock.calls).toEqual([
    [1, 3],
    [2, 3],
    [3, 3],
  ]);
  expect(cache.size()).toBe(2);
});

test('an abort ends a preload at once', async () => {
  const cache = create();
  const abort = new AbortController();
  const preload = cache.preloadAssets(['a', 'b', 'c'], { concurrency: 1, signal: abort.signal });
  abort.abort();
  await preload;
  // The one load begun has lost its address, and the worker asked for no further picture.
  expect([loading.length, loading[0]!.address, cache.size()]).toEqual([1, '', 0]);
});
