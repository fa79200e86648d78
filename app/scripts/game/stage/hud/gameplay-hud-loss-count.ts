import type { RuntimeWindow } from '../../../runtime/runtime-environment-types';
import { lostPointsText } from '../../effects/points-text';

const COUNT_MS = 300;
const FRAME_MS = 16;

export interface LossCount {
  /** Shows a text instead of counting. */
  show(text: string): void;
  /** Settles when the count is there, or when another has taken over. */
  countTo(amount: number, locale: string): Promise<void>;
  /** Settles with the running count. */
  done(): Promise<void>;
  stop(): void;
}

/** Counts a number that is being lost, such as "−250". Nothing shows while there is nothing to lose. */
export function createLossCount(element: Pick<HTMLElement, 'textContent'>, window: RuntimeWindow): LossCount {
  const hasFrames = typeof window.requestAnimationFrame === 'function';
  let shown = 0;
  let goal = 0;
  let running = Promise.resolve();
  let stop = (): void => {};

  const nextFrame = (step: () => void): (() => void) => {
    if (!hasFrames) {
      const timer = window.setTimeout(step, FRAME_MS);
      return () => window.clearTimeout(timer);
    }
    const frame = window.requestAnimationFrame(step);
    return () => window.cancelAnimationFrame(frame);
  };

  return {
    done: () => running,
    stop: () => stop(),
    show(text) {
      stop();
      // Whatever amount comes next is news.
      goal = Number.NaN;
      element.textContent = text;
    },
    countTo(amount, locale) {
      const next = Math.max(0, Math.round(amount) || 0);
      if (next === goal) return running;
      stop();
      goal = next;
      running = new Promise((settle) => {
        const from = shown;
        const start = window.performance.now();
        let cancelFrame = (): void => {};
        stop = () => {
          cancelFrame();
          settle();
        };
        const step = (): void => {
          const progress = Math.min(1, (window.performance.now() - start) / COUNT_MS);
          shown = Math.round(from + (next - from) * progress);
          element.textContent = shown ? lostPointsText(shown, locale) : '';
          if (progress < 1) cancelFrame = nextFrame(step);
          else settle();
        };
        cancelFrame = nextFrame(step);
      });
      return running;
    },
  };
}
