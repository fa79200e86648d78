/*
 * Keeps one border element inside the inventory list and moves it over a tile by copying the
 * tile's size, corner radius, colour and offset into inline styles. `sync` finds the active card
 * and leaves the rest to `position`, which refuses until `mount` has run. A window resize
 * schedules an immediate `sync` for the next frame. Frames that are still pending are kept in one
 * set, so `release` can call them off together with the listener and the element.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

export type SelectionIndicatorDeps = Pick<
  RuntimeEnvironment,
  'document' | 'window' | 'requestFrame' | 'cancelFrame'
>;

/** The border that glides to the selected tile. */
export interface InventorySelectionIndicator {
  mount(): void;
  release(): void;
  /** False when it couldn't be placed. With `immediate` it jumps. */
  position(tile: HTMLElement | null | undefined, options?: { immediate?: boolean }): boolean;
  /** Places it on the tile whose details show. */
  sync(options?: { immediate?: boolean }): void;
}

const DEFAULT_COLOR = '160,80,255';

/** The element's place within `ancestor`, in its own pixels; null when it isn't positioned in there. */
function offsetWithin(element: HTMLElement, ancestor: Element): { left: number; top: number } | null {
  let left = 0;
  let top = 0;
  let at: Element | null = element;
  // Adds up the offsets along the chain of offset parents: a tile at 10 in a box that lies at 20
  // in the list gives 30. The walk ends at null if it never meets `ancestor`, as happens when the
  // list isn't positioned or the tile isn't rendered.
  while (at && at !== ancestor) {
    const box = at as HTMLElement;
    left += box.offsetLeft;
    top += box.offsetTop;
    at = box.offsetParent;
  }
  return at ? { left, top } : null;
}

export function createInventorySelectionIndicator({
  document,
  window,
  requestFrame,
  cancelFrame,
}: SelectionIndicatorDeps): InventorySelectionIndicator {
  const frames = new Set<number>();
  let isMounted = false;
  let resizeFrame: number | null = null;
  let settleFrame: number | null = null;

  function onNextFrame(step: () => void): number {
    // The callback has to come later, never from within `requestFrame`, because `frame` has no
    // value until that call returns.
    const frame = requestFrame(() => {
      frames.delete(frame);
      step();
    });
    frames.add(frame);
    return frame;
  }

  function cancel(frame: number | null): void {
    if (frame === null) return;
    cancelFrame(frame);
    frames.delete(frame);
  }

  function ensureIndicator(list: Element): HTMLElement {
    const existing = list.querySelector<HTMLElement>('.inventory-selection-indicator');
    if (existing) return existing;
    const indicator = document.createElement('div');
    indicator.className = 'inventory-selection-indicator';
    indicator.setAttribute('aria-hidden', 'true');
    list.prepend(indicator);
    return indicator;
  }

  /** What has been written must take effect before the next frame lets it glide again. */
  function settle(indicator: HTMLElement): void {
    void indicator.offsetWidth;
    // Two jumps in quick succession share one wait; otherwise the frame of the first would take
    // the class away too early for the second.
    cancel(settleFrame);
    settleFrame = onNextFrame(() => indicator.classList.remove('is-resizing'));
  }

  function position(
    tile: HTMLElement | null | undefined,
    { immediate = false }: { immediate?: boolean } = {},
  ): boolean {
    const list = document.querySelector('.inv-list');
    if (!isMounted || !list || !tile) return false;
    const indicator = ensureIndicator(list);
    if (immediate) {
      indicator.classList.add('is-resizing');
      // Transitions already under way would go on from their old values, so they are ended before
      // the new place is written.
      for (const animation of indicator.getAnimations()) animation.cancel();
    }
    const offset = offsetWithin(tile, list);
    if (!offset) return false;
    const style = window.getComputedStyle(tile);
    indicator.style.setProperty('--br', style.getPropertyValue('--br').trim() || DEFAULT_COLOR);
    indicator.style.width = `${tile.offsetWidth}px`;
    indicator.style.height = `${tile.offsetHeight}px`;
    indicator.style.borderRadius = style.borderRadius;
    indicator.style.transform = `translate(${offset.left}px, ${offset.top}px)`;
    if (immediate) settle(indicator);
    // The class follows one frame after the first placement, when the position is already in the
    // styles.
    if (!indicator.classList.contains('is-ready')) {
      onNextFrame(() => indicator.classList.add('is-ready'));
    }
    return true;
  }

  function sync(options?: { immediate?: boolean }): void {
    position(document.querySelector<HTMLElement>('.inv-list .inventory-card.active'), options);
  }

  function handleResize(): void {
    // A burst of resize events ends in a single placement, as each event replaces the frame of the
    // one before.
    cancel(resizeFrame);
    resizeFrame = onNextFrame(() => sync({ immediate: true }));
  }

  function release(): void {
    window.removeEventListener('resize', handleResize);
    isMounted = false;
    for (const frame of frames) cancelFrame(frame);
    frames.clear();
    document.querySelector('.inventory-selection-indicator')?.remove();
  }

  return {
    mount() {
      // Mounting twice starts over, without frames or a border left from the earlier time.
      release();
      isMounted = true;
      window.addEventListener('resize', handleResize);
    },
    release,
    position,
    sync,
  };
}
