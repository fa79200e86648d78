/*
 * Puts off loading the classic screen until it is first opened, and passes calls on once it is
 * there. A flag remembers that an opening is still wanted; closing or cancelling clears it, so
 * code that arrives later is kept but not shown. A failed load marks the menu entry and gives the
 * focus back.
 */
import { markOutOfReach } from '../menu/menu-network-view';
import type { ClassicScreenDeps, LazyClassicScreen } from '../menu/title/start-carousel-types';
import { createLazyRuntimeResource } from '../runtime/lazy-runtime-resource';

/** The classic screen, whose code is fetched when it is first opened. */
export function createLazyClassicScreen(deps: ClassicScreenDeps): LazyClassicScreen {
  const screen = createLazyRuntimeResource({
    loadModule: () => import('./classic-screen'),
    create: ({ createClassicScreen }) => createClassicScreen(deps),
  });
  /** Opened, and not left again, while the code is on its way. */
  let isAwaited = false;

  async function openWhenLoaded(): Promise<void> {
    isAwaited = true;
    markOutOfReach(deps.document, 'classic', false);
    deps.stopAttractor();
    try {
      const loaded = await screen.load();
      if (isAwaited) loaded?.open();
    } catch (failure) {
      console.error('Classic screen failed to load', failure);
      markOutOfReach(deps.document, 'classic', true);
      deps.returnFocus();
    } finally {
      // Cleared after the screen was opened, so `isOpen` has no gap between waiting and showing.
      isAwaited = false;
    }
  }

  return {
    open() {
      const loaded = screen.current();
      if (loaded) loaded.open();
      else void openWhenLoaded();
    },
    close() {
      // During the load there is no screen to close yet, so the focus is returned from here.
      if (isAwaited) deps.returnFocus();
      isAwaited = false;
      return screen.current()?.close();
    },
    cancelOpening() {
      isAwaited = false;
    },
    isOpen: () => isAwaited || (screen.current()?.isOpen() ?? false),
  };
}
