/*
 * Builds a page and stub dependencies on which the ending's views can be tested without a browser.
 * The window is a bare event target with the global timers, and sound, translation and previews
 * are replaced by empty answers. A test hands deps to a view, sends keys with press and reads from
 * opacity.grid what the view did to the board.
 */
import { vi } from 'vitest';
import { createStagePage } from '../../game/stage/stage-page.fixture';
import type { InfernoVictoryViewDeps } from './story-view-types';

/** A page with a stage for the boss's views, without a layout. Use fake timers. */
export function storyPage(around = '') {
  const page = createStagePage(`<div id="stage"><canvas id="game-canvas"></canvas>${around}</div>`);
  // The timer functions are copied here, so fake timers must be installed before storyPage is
  // called.
  const window = Object.assign(new EventTarget(), {
    setTimeout: globalThis.setTimeout,
    clearTimeout: globalThis.clearTimeout,
    setInterval: globalThis.setInterval,
    clearInterval: globalThis.clearInterval,
    performance: globalThis.performance,
    requestAnimationFrame: (callback: () => void) => globalThis.setTimeout(callback, 16),
  });
  const opacity = { grid: 1 };
  const deps = {
    document: page.document,
    window,
    rectToBodyRect: (rect: DOMRect) => rect,
    setBoardGridOpacity(factor: number) {
      opacity.grid = factor;
    },
    translate: (key: string) => key,
    isGamepadMode: () => false,
    getAudioCtx: () => null,
    getFxGain: () => null,
    createLinkPreviewAnimation: () => ({ render: vi.fn(), stop: vi.fn() }),
  } as unknown as InfernoVictoryViewDeps & { setBoardGridOpacity(factor: number): void };

  return {
    ...page,
    deps,
    opacity,
    /** Answers whether the key was kept from the rest of the game. */
    press(key = 'a', repeat = false): boolean {
      const event = Object.assign(new Event('keydown', { cancelable: true }), { key, repeat });
      let reached = false;
      const notice = () => {
        reached = true;
      };
      // This listener is added last and so runs after those of the view. It stays silent only if
      // one of them stops the event at once; preventDefault alone does not make press answer true.
      window.addEventListener('keydown', notice);
      window.dispatchEvent(event);
      window.removeEventListener('keydown', notice);
      return event.defaultPrevented && !reached;
    },
  };
}
