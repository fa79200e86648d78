/** While the player leaves a long list of levels alone, it drifts to its end and back. */
import type { CommunityRuntimePorts } from '../visit-ports';

const IDLE_MS = 5000;
const REST_AT_END_MS = 3000;
const PIXELS_PER_SECOND = 48;
/**
 * After a stalled frame the list moves by 64 ms at most, about 3 pixels, instead of jumping.
 */
const LONGEST_FRAME_MS = 64;

/** Calling it ends the scrolling for good. */
export interface LevelAutoScroll {
  (): void;
  pause?(): void;
  /** The list moves again once it has been left alone for a while. */
  resume?(): void;
}

export function _setupOnlineLevelAutoScroll(
  list: HTMLElement | null | undefined,
  clock: Pick<CommunityRuntimePorts, 'startTimeout' | 'cancelTimeout' | 'requestFrame' | 'cancelFrame'>,
): LevelAutoScroll {
  if (!list) return () => {};
  const listeners = new AbortController();
  const { signal } = listeners;
  let timer: ReturnType<typeof clock.startTimeout> | undefined;
  let frame: number | undefined;
  let lastTime: number | undefined;
  let direction = 1;
  let isPressed = false;
  let isPaused = false;
  /** The page may keep whole pixels only, and a frame's step is less than one. */
  let position = 0;
  // What the list reported after the last write. A scroll event at another offset counts as the
  // player's.
  let written: number | undefined;

  const range = () => Math.max(0, list.scrollHeight - list.clientHeight);
  const isHeld = () => signal.aborted || isPressed || isPaused;
  /** A level that the keys have selected stays in sight. */
  const mayMove = () => range() > 1 && !list.contains(list.ownerDocument.activeElement);

  function stop(): void {
    clock.cancelTimeout(timer);
    if (frame !== undefined) clock.cancelFrame(frame);
    // Without a last time the next frame counts as 0 ms, so a wait is never turned into distance.
    timer = frame = lastTime = undefined;
  }

  // Restarts the countdown. While the list is held it only stops, so whoever ends the hold has to
  // call this again.
  function wait(ms = IDLE_MS): void {
    stop();
    if (!isHeld()) timer = clock.startTimeout(start, ms);
  }

  const start = (): void => {
    if (isHeld() || !list.isConnected) return;
    // Looks again after each idle spell, because a list that grows or loses its focus doesn't call
    // in here.
    if (!mayMove()) {
      wait();
      return;
    }
    position = list.scrollTop;
    // Between the ends the direction stays, so an interrupted way back goes on upwards.
    if (position <= 1) direction = 1;
    else if (position >= range() - 1) direction = -1;
    frame = clock.requestFrame(step);
  };

  const step = (time: number): void => {
    if (isHeld() || !list.isConnected) {
      stop();
      return;
    }
    if (!mayMove()) {
      wait();
      return;
    }
    const end = range();
    const elapsed = Math.min(LONGEST_FRAME_MS, time - (lastTime ?? time));
    lastTime = time;
    const next = position + (direction * PIXELS_PER_SECOND * elapsed) / 1000;
    position = Math.min(end, Math.max(0, next));
    list.scrollTop = position;
    // Read back, since the browser may round the offset; comparing with the unrounded one would
    // take our own scroll for the player's.
    written = list.scrollTop;
    if (direction > 0 ? next >= end : next <= 0) {
      direction = -direction;
      wait(REST_AT_END_MS);
    } else frame = clock.requestFrame(step);
  };

  function onPress(): void {
    isPressed = true;
    stop();
  }

  function onLetGo(): void {
    // The window reports every release; one that didn't begin on the list must not restart the
    // wait.
    if (!isPressed) return;
    isPressed = false;
    wait();
  }

  list.addEventListener('wheel', () => wait(), { signal, passive: true });
  list.addEventListener('keydown', () => wait(), { signal });
  list.addEventListener('scroll', () => list.scrollTop === written || wait(), { signal, passive: true });
  list.addEventListener('pointerdown', onPress, { signal });
  // Listened for on the window, as the pointer may leave the list before it is let go.
  for (const type of ['pointerup', 'pointercancel'])
    list.ownerDocument.defaultView?.addEventListener(type, onLetGo, { signal });
  wait();

  function release(): void {
    listeners.abort();
    stop();
  }

  return Object.assign(release, {
    pause() {
      isPaused = true;
      stop();
    },
    // Has no effect after the release, because the aborted signal still holds the list.
    resume() {
      isPaused = false;
      wait();
    },
  });
}
