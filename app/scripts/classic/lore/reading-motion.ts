/*
 * Moves the scroller down a little in each animation frame once 5.5 seconds have passed without a
 * gesture. While the wait, a drag, a selection or a hidden page holds it back, the position is
 * read from the element again, so the motion goes on from where the reader has left it. The frames
 * go on at the bottom too, until the signal aborts.
 */
import type { ClassicPage } from '../stage/stage-types';

const WAIT_MS = 5500;
const PIXELS_PER_MS = 0.024;
const LONGEST_STEP_MS = 50;

/** Scrolls the story at a reader's pace until the signal ends it. Gives the way to make it wait. */
export function startReadingMotion(
  { window, document }: ClassicPage,
  scroller: HTMLElement,
  signal: AbortSignal,
): () => void {
  // On the same clock as the time that an animation frame is given, so step can compare the two.
  let resumeAt = window.performance.now() + WAIT_MS;
  /** The element's own is rounded, and would never get past a fraction of a pixel. */
  let position = 0;
  let lastTime: number | null = null;
  let isDragging = false;

  function pause(): void {
    resumeAt = window.performance.now() + WAIT_MS;
    position = scroller.scrollTop;
  }

  function startDrag(): void {
    isDragging = true;
  }

  function endDrag(): void {
    isDragging = false;
    pause();
  }

  function step(time: number): void {
    // The first frame counts as 0 ms and a late one as 50 at most, so no step is longer than 50 ×
    // 0.024 = 1.2 pixels.
    const elapsed = Math.min(LONGEST_STEP_MS, time - (lastTime ?? time));
    lastTime = time;
    const isSelecting = window.getSelection()?.isCollapsed === false;
    if (time < resumeAt || isDragging || document.hidden || isSelecting) {
      position = scroller.scrollTop;
    } else {
      const bottom = Math.max(0, scroller.scrollHeight - scroller.clientHeight);
      position = Math.min(bottom, position + elapsed * PIXELS_PER_MS);
      scroller.scrollTop = position;
    }
    frame = window.requestAnimationFrame(step);
  }

  for (const type of ['pointermove', 'wheel', 'touchstart', 'touchmove'])
    scroller.addEventListener(type, pause, { passive: true, signal });
  scroller.addEventListener('pointerdown', startDrag, { signal });
  // Heard on the window, because the pointer may be let go outside the scroller.
  for (const type of ['pointerup', 'pointercancel', 'blur'])
    window.addEventListener(type, endDrag, { signal });
  document.addEventListener('visibilitychange', pause, { signal });

  let frame = window.requestAnimationFrame(step);
  // Reads `frame` only when the abort comes, and so cancels the latest request and not the first.
  signal.addEventListener('abort', () => window.cancelAnimationFrame(frame));
  return pause;
}
