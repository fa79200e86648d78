/*
 * Checks how a lazy resource shares, discards and repeats its loads. The first test holds the
 * module promises open and settles them by hand, so that a reset can fall between the start of a
 * load and its arrival.
 */
import { expect, test, vi } from 'vitest';
import { createLazyRuntimeResource } from './lazy-runtime-resource';

test('callers share one load, and a reset discards the one under way', async () => {
  const arrivals: ((name: string) => void)[] = [];
  const create = vi.fn((name: string) => ({ name }));
  const loadModule = () => new Promise<string>((resolve) => arrivals.push(resolve));
  const resource = createLazyRuntimeResource({ loadModule, create });

  const early = resource.load();
  expect(resource.load()).toBe(early);
  // `loadModule` is called a microtask after `load`, so this lets the first load really begin
  // before the reset.
  await Promise.resolve();
  resource.reset();
  const late = resource.load();
  await Promise.resolve();
  arrivals[0]!('old');
  expect(await early).toBeNull();
  // The end of the discarded load must not clear the newer one that is pending.
  expect(resource.load()).toBe(late);
  arrivals[1]!('new');
  expect(await late).toEqual({ name: 'new' });
  expect(resource.current()).toBe(await late);
  expect(create).toHaveBeenCalledTimes(1);
});

test('a failed load is tried again', async () => {
  const loadModule = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue('module');
  const resource = createLazyRuntimeResource({ loadModule, create: (name: string) => name });
  await expect(resource.load()).rejects.toThrow('offline');
  expect(await resource.load()).toBe('module');
});
