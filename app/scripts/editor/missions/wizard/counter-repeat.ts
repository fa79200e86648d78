import { capturePointer } from '../../events';

const REPEAT_DELAY_MS = 360;
const REPEAT_PERIOD_MS = 110;
const PRESS_ENDS = ['pointerup', 'pointercancel', 'pointerleave', 'lostpointercapture'];

/** Buttons that go on stepping while they are held; one at a time. */
export interface CounterRepeat {
  /** The repeat ends by itself when `step` answers false. */
  bind(button: HTMLElement, step: () => boolean): void;
  stop(): void;
}

export function createCounterRepeat(window: Window): CounterRepeat {
  let delay: number | undefined;
  let repeat: number | undefined;

  function stop(): void {
    window.clearTimeout(delay);
    window.clearInterval(repeat);
    delay = repeat = undefined;
  }

  function bind(button: HTMLElement, step: () => boolean): void {
    button.addEventListener('pointerdown', (event) => {
      if (event.button > 0) return;
      capturePointer(button, event.pointerId);
      stop();
      step();
      delay = window.setTimeout(() => {
        repeat = window.setInterval(() => step() || stop(), REPEAT_PERIOD_MS);
      }, REPEAT_DELAY_MS);
    });
    for (const type of PRESS_ENDS) button.addEventListener(type, stop);
    // A pointer has stepped with its press; keys and controllers only click.
    button.addEventListener('click', (event) => {
      if (!event.detail) step();
    });
  }

  return { bind, stop };
}
