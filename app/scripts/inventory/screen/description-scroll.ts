/*
 * Scrolls an overflowing text down and up in an endless round of pause and glide. `start` waits
 * two frames, measures, and hands over to `travel`, which pauses and lets `glide` move frame by
 * frame before the next `travel` in the other direction. One run exists per instance: each start
 * or stop raises `run`, which silences callbacks of the run before.
 */
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

type Environment = Pick<
  RuntimeEnvironment,
  'performance' | 'requestFrame' | 'cancelFrame' | 'startTimeout' | 'cancelTimeout'
>;

/** Lets a text that is too long for its box go down and up by itself. */
export interface DescriptionAutoScroll {
  start(viewport: HTMLElement | null): void;
  stop(): void;
}

const PAUSE_MS = 1000;
/**
 * The distance sets the duration within the two limits below: 100 pixels take 2800 ms, 40 would
 * take 1120 and get 1500, 300 would take 8400 and get 6500.
 */
const MS_PER_PIXEL = 28;
const SHORTEST_MS = 1500;
const LONGEST_MS = 6500;

/**
 * Slow at both ends and fastest in the middle: 0.25 gives about 0.16, 0.5 gives 0.5, and 1 gives
 * 1.
 */
const smoothstep = (progress: number): number => progress * progress * (3 - 2 * progress);

const maxScrollOf = ({ scrollHeight, clientHeight }: HTMLElement): number =>
  Math.max(0, scrollHeight - clientHeight);

/** Tells the style on which side the text goes on. */
function markEdges(viewport: HTMLElement): void {
  // One pixel of tolerance, because `scrollTop` can be fractional while the two heights are
  // rounded.
  const maxScroll = maxScrollOf(viewport);
  const overflows = maxScroll > 1;
  viewport.classList.toggle('has-overflow', overflows);
  viewport.classList.toggle('at-top', overflows && viewport.scrollTop <= 1);
  viewport.classList.toggle('at-bottom', overflows && viewport.scrollTop >= maxScroll - 1);
}

export function createDescriptionAutoScroll(environment: Environment): DescriptionAutoScroll {
  const { performance, requestFrame, cancelFrame, startTimeout, cancelTimeout } = environment;
  let run = 0;
  let frame: number | null = null;
  let timer: TimerHandle | null = null;

  function stop(): void {
    run++;
    if (frame !== null) cancelFrame(frame);
    cancelTimeout(timer);
    frame = null;
    timer = null;
  }

  function start(viewport: HTMLElement | null): void {
    stop();
    if (!viewport) return;
    const own = run;
    // A detail taken off the page ends its run here, even if nobody calls `stop`.
    const whileShown = (step: () => void) => () => {
      if (own === run && viewport.isConnected) step();
    };
    const onFrame = (step: () => void): void => {
      frame = requestFrame(whileShown(step));
    };

    function moveTo(position: number): void {
      viewport!.scrollTop = position;
      markEdges(viewport!);
    }

    function glide(target: number, arrive: () => void): void {
      const from = viewport!.scrollTop;
      const distance = Math.abs(target - from);
      // Already there, so no frames are spent on it; the target is still set exactly and the edges
      // are marked.
      if (distance < 1) {
        moveTo(target);
        arrive();
        return;
      }
      const duration = Math.min(LONGEST_MS, Math.max(SHORTEST_MS, distance * MS_PER_PIXEL));
      const startedAt = performance.now();
      onFrame(function advance() {
        const progress = Math.min(1, (performance.now() - startedAt) / duration);
        moveTo(from + (target - from) * smoothstep(progress));
        if (progress < 1) onFrame(advance);
        else arrive();
      });
    }

    function travel(towards: 'bottom' | 'top'): void {
      timer = startTimeout(
        whileShown(() => {
          // Measured anew for each trip, as the text or box may have changed during the pause. If
          // the text fits by now, the round ends until the next `start`.
          const maxScroll = maxScrollOf(viewport!);
          if (maxScroll <= 1) return;
          const isDown = towards === 'bottom';
          glide(isDown ? maxScroll : 0, () => travel(isDown ? 'top' : 'bottom'));
        }),
        PAUSE_MS,
      );
    }

    viewport.scrollTop = 0;
    // A detail that has just been built gets its measures with the second frame.
    onFrame(() =>
      onFrame(() => {
        markEdges(viewport);
        if (maxScrollOf(viewport) > 1) travel('bottom');
      }),
    );
  }

  return { start, stop };
}
