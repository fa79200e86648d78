/*
 * Checks what happens between asking for the classic screen and having its code. The real module
 * is replaced by a mock whose `open` is counted, and each bench builds a lazy screen around a fake
 * menu that records its marks. The tests open it, may cancel or let creation fail, and wait until
 * loading has settled before they look.
 */
import { expect, test, vi } from 'vitest';
import type { ClassicScreenDeps } from '../menu/title/start-carousel-types';
import { createLazyClassicScreen } from './lazy-classic-screen';

/**
 * Hoisted because the module mock is moved above the imports and needs these to exist by then.
 */
const open = vi.hoisted(() => vi.fn());
const createClassicScreen = vi.hoisted(() => vi.fn(() => ({ open, isOpen: () => false })));
vi.mock('./classic-screen', () => ({ createClassicScreen }));

function bench() {
  const marks = new Set<string>();
  const classList = {
    toggle: (mark: string, isSet: boolean) => void (isSet ? marks.add(mark) : marks.delete(mark)),
  };
  const returnFocus = vi.fn();
  const screen = createLazyClassicScreen({
    document: { querySelector: () => ({ classList }) } as unknown as Document,
    stopAttractor() {},
    returnFocus,
  } as unknown as ClassicScreenDeps);
  // The mock is shared by all tests, so earlier calls must not be counted.
  open.mockClear();
  const settle = async () => {
    await vi.dynamicImportSettled();
    await vi.waitUntil(() => !screen.isOpen());
  };
  return { screen, marks, returnFocus, settle };
}

test.each([
  { choice: 'nothing else', opened: 1 },
  { choice: 'another game', opened: 0 },
])('after $choice was chosen meanwhile, the cabinet opens $opened times', async ({ opened }) => {
  const { screen, settle } = bench();
  screen.open();
  if (!opened) screen.cancelOpening();
  await settle();
  expect(open).toHaveBeenCalledTimes(opened);
});

test('a cabinet that could not be fetched says so in the menu, and opens when it is tried again', async () => {
  const { screen, marks, returnFocus, settle } = bench();
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  createClassicScreen.mockImplementationOnce(() => {
    throw new TypeError('Failed to fetch');
  });
  screen.open();
  await settle();
  expect([...marks]).toEqual(['out-of-reach']);
  expect(returnFocus).toHaveBeenCalledOnce();

  screen.open();
  await settle();
  expect(open).toHaveBeenCalledOnce();
  // The mark of the failed try is taken away by the second opening.
  expect(marks.size).toBe(0);
});
