import { expect, test, vi } from 'vitest';
import type { ClassicScreenDeps } from '../menu/title/start-carousel-types';
import { createLazyClassicScreen } from './lazy-classic-screen';

const open = vi.hoisted(() => vi.fn());
vi.mock('./classic-screen', () => ({ createClassicScreen: () => ({ open, isOpen: () => false }) }));

test.each([
  { choice: 'nothing else', opened: 1 },
  { choice: 'another game', opened: 0 },
])('after $choice was chosen meanwhile, the cabinet opens $opened times', async ({ opened }) => {
  open.mockClear();
  const screen = createLazyClassicScreen({ stopAttractor() {} } as ClassicScreenDeps);
  screen.open();
  if (!opened) screen.cancelOpening();
  await vi.dynamicImportSettled();
  await vi.waitUntil(() => !screen.isOpen());
  expect(open).toHaveBeenCalledTimes(opened);
});
