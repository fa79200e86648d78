/*
 * Resolves environments from fake windows whose members answer with the window's name, so each
 * result tells where it came from. The tests cover the choice of window, the late lookup of
 * `fetch` and the stores that stand in for refused ones.
 */
import { expect, test } from 'vitest';
import { resolveRuntimeEnvironment } from './runtime-environment';
import type { RuntimeWindow } from './runtime-environment-types';

function fakeWindow(name: string) {
  const page: Record<string, unknown> = { document: { name }, localStorage: { name }, fetch: () => name };
  for (const scheduler of [
    'requestAnimationFrame',
    'cancelAnimationFrame',
    'setTimeout',
    'clearTimeout',
    'setInterval',
    'clearInterval',
    'queueMicrotask',
  ]) {
    // A plain function rather than an arrow, because its `this` shows whether the scheduler was
    // bound to its window; real browsers refuse some of these calls on a foreign `this`.
    page[scheduler] = function (this: unknown) {
      return this === page ? `${name} ${scheduler}` : 'unbound';
    };
  }
  return page as unknown as RuntimeWindow;
}

test('an instance of another window takes everything from that window, bound to it', () => {
  const host = fakeWindow('host');
  const bot = fakeWindow('bot');
  const { document, persistentStore, requestFrame, enqueueMicrotask } = resolveRuntimeEnvironment(
    { window: bot },
    host,
  );
  expect([document, persistentStore]).toEqual([{ name: 'bot' }, { name: 'bot' }]);
  expect(requestFrame(() => {})).toBe('bot requestAnimationFrame');
  expect(enqueueMicrotask(() => {})).toBe('bot queueMicrotask');
});

test('requests reach the function that the window has now, and never an override', () => {
  const host = fakeWindow('host');
  // The type of the overrides leaves `fetch` out, hence the cast to get one past the compiler.
  const environment = resolveRuntimeEnvironment({ fetch: () => 'override' } as object, host);
  const { fetch } = environment;
  expect(fetch('/')).toBe('host');
  host.fetch = (() => 'desktop') as unknown as typeof host.fetch;
  // The same function, taken out before the replacement, finds the new one because it reads the
  // window's member at each call.
  expect(fetch('/')).toBe('desktop');
});

test('a browser that refuses its stores starts the game all the same, with stores that forget', () => {
  const host = fakeWindow('host');
  const refuse = () => {
    throw new DOMException('Access is denied for this document.', 'SecurityError');
  };
  // The getters throw on the mere read of the property, before any store method is called.
  Object.defineProperties(host, { localStorage: { get: refuse }, sessionStorage: { get: refuse } });
  const { persistentStore, windowStore } = resolveRuntimeEnvironment({}, host);
  persistentStore.setItem('qv_lang', 'es');
  expect([persistentStore.getItem('qv_lang'), persistentStore.length]).toEqual(['es', 1]);
  expect(windowStore.getItem('qv_lang')).toBeNull();
});
