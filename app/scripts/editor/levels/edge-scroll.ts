import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';

/** Window pixels for each frame, upwards negative: 3 where an edge zone begins, 20 at the list's edge. */
export function edgeScrollSpeed(y: number, { top, bottom }: Pick<DOMRect, 'top' | 'bottom'>): number {
  const zone = Math.min(82, Math.max(44, 0.18 * (bottom - top)));
  const speed = (depth: number) => 3 + 17 * Math.min(1, depth / zone) ** 1.7;
  if (y < top + zone) return -speed(top + zone - y);
  return y > bottom - zone ? speed(y - (bottom - zone)) : 0;
}

export interface EdgeScrollDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  getBodyTransformInfo(): { scale: number };
}

export interface EdgeScroll {
  /** The pointer is at this height of the window now. */
  follow(y: number): void;
  stop(): void;
}

/** Scrolls a list while a drag stays near its top or bottom. */
export function createEdgeScroll(
  deps: EdgeScrollDeps,
  list: HTMLElement,
  onScrolled: (y: number) => void,
): EdgeScroll {
  let frame = 0;
  let speed = 0;
  let pointerY = 0;

  function step(): void {
    frame = 0;
    if (!list.isConnected) return;
    const before = list.scrollTop;
    list.scrollTop += speed;
    if (Math.abs(list.scrollTop - before) <= 0.1) return;
    onScrolled(pointerY);
    frame = deps.requestFrame(step);
  }

  function stop(): void {
    if (frame) deps.cancelFrame(frame);
    frame = 0;
  }

  return {
    follow(y) {
      pointerY = y;
      speed = edgeScrollSpeed(y, list.getBoundingClientRect()) / (deps.getBodyTransformInfo().scale || 1);
      if (speed === 0) stop();
      else frame ||= deps.requestFrame(step);
    },
    stop,
  };
}
