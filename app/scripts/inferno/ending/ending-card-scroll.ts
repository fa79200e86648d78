import type { RuntimeWindow, TimerHandle } from '../../runtime/runtime-environment-types';

const STEP_MS = 32;
const PIXELS_PER_MS = 0.055;
const REST_AT_START_MS = 3000;
const REST_AT_END_MS = 2000;
const REST_AFTER_TOUCH_MS = 3000;
const END_TOLERANCE = 0.5;

/** What tells that the player scrolls the list himself. */
const TOUCHES = ['wheel', 'touchstart', 'touchmove', 'pointerdown'] as const;

/** Lets a list that is too long for its page wander down and up again. Answers what stops it. */
export function startCardScroll(window: RuntimeWindow, list: HTMLElement): () => void {
  let timer: TimerHandle | undefined;
  let direction = 1;
  let steppedAt: number | null = null;
  /** The browser keeps whole pixels on some screens: slow steps would get lost. */
  let position = 0;

  const bottom = (): number => list.scrollHeight - list.clientHeight;

  function rest(forMs: number): void {
    window.clearTimeout(timer);
    steppedAt = null;
    timer = window.setTimeout(() => {
      position = list.scrollTop;
      step();
    }, forMs);
  }

  function step(): void {
    if (bottom() <= END_TOLERANCE) return;
    const now = window.performance.now();
    position += direction * PIXELS_PER_MS * (now - (steppedAt ?? now));
    steppedAt = now;
    const end = direction > 0 ? bottom() : 0;
    if ((end - position) * direction <= END_TOLERANCE) {
      list.scrollTop = end;
      direction = -direction;
      rest(REST_AT_END_MS);
      return;
    }
    list.scrollTop = position;
    timer = window.setTimeout(step, STEP_MS);
  }

  function yieldToPlayer(): void {
    if (list.scrollTop >= bottom() - END_TOLERANCE) direction = -1;
    else if (list.scrollTop <= END_TOLERANCE) direction = 1;
    rest(REST_AFTER_TOUCH_MS);
  }

  for (const touch of TOUCHES) list.addEventListener(touch, yieldToPlayer, { passive: true });
  rest(REST_AT_START_MS);

  return () => {
    window.clearTimeout(timer);
    for (const touch of TOUCHES) list.removeEventListener(touch, yieldToPlayer);
  };
}
