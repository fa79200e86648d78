export interface NavigationScrollOptions {
  /** Brings the item to the middle instead of just into view. */
  center?: boolean;
  /** Stays in view with the first item below it. */
  heading?: Element | null;
  /** Free space above and below the item, in surface pixels. */
  padding?: number;
  /** False once the selection has moved on or its screen has closed. */
  isCurrent?(): boolean;
}

/** Keeps the selected item of one list in view. */
export interface NavigationScroll {
  to(
    item: Element | null | undefined,
    list: HTMLElement | null | undefined,
    options?: NavigationScrollOptions,
  ): void;
  /** The list stays where it is. */
  stop(): void;
}

const SCROLL_MS = 150;

const easeOut = (progress: number): number => 1 - (1 - progress) ** 3;

/** Where the list has to stand; the page's scale is taken out of everything measured. */
function scrollTarget(
  item: Element,
  list: HTMLElement,
  { center = false, heading = null, padding = 0 }: NavigationScrollOptions,
): number {
  const listRect = list.getBoundingClientRect();
  const scale = listRect.height / list.offsetHeight;
  if (!(scale > 0)) return list.scrollTop;
  const itemRect = item.getBoundingClientRect();
  const inList = (y: number): number => (y - listRect.top) / scale - list.clientTop;
  const top = inList(Math.min(itemRect.top, heading?.getBoundingClientRect().top ?? itemRect.top));
  const bottom = inList(itemRect.bottom);
  const visible = list.clientHeight;

  let change = Math.max(0, bottom - visible + padding);
  if (center) change = (top + bottom - visible) / 2;
  else if (top < padding) change = top - padding;
  return Math.max(0, Math.min(list.scrollTop + change, list.scrollHeight - visible));
}

export function createNavigationScroll(
  window: Pick<Window, 'requestAnimationFrame' | 'cancelAnimationFrame'> & { performance: { now(): number } },
): NavigationScroll {
  let frame: number | null = null;

  function stop(): void {
    if (frame !== null) window.cancelAnimationFrame(frame);
    frame = null;
  }

  return {
    stop,

    to(item, list, options = {}) {
      stop();
      if (!item || !list?.offsetHeight) return;
      const from = list.scrollTop;
      const target = scrollTarget(item, list, options);
      if (target === from) return;
      const startedAt = window.performance.now();

      function step(): void {
        frame = null;
        if (!list?.isConnected || options.isCurrent?.() === false) return;
        const progress = Math.min(1, (window.performance.now() - startedAt) / SCROLL_MS);
        list.scrollTop = from + (target - from) * easeOut(progress);
        if (progress < 1) frame = window.requestAnimationFrame(step);
      }
      frame = window.requestAnimationFrame(step);
    },
  };
}
