/** Screens that are drawn with every snapshot: drawn anew under a press, a control would never hear of its click. */
import type { TimerHandle } from '../runtime/runtime-environment-types';
import type { ChallengeEnvironment } from './challenges/challenge-types';

/** A finger's click follows its release this late at most. */
const CLICK_DELAY_MS = 50;

export interface ControlPress {
  begin(): void;
  /** Its click has come. What the click does comes before the drawing that waits. */
  end(act?: () => void): void;
  /** True while a control is pressed: the drawing then comes by itself after the press. */
  holdsDrawing(): boolean;
  /** The screen was opened or closed: neither the press nor its drawing counts any more. */
  forget(): void;
}

/** Watches until the signal fires. */
export function createControlPress(
  environment: Pick<ChallengeEnvironment, 'window' | 'startTimeout' | 'cancelTimeout'>,
  signal: AbortSignal,
  draw: () => void,
): ControlPress {
  let press: 'none' | 'held' | 'drawing waits' = 'none';
  let clickWait: TimerHandle | null = null;

  function end(act?: () => void): void {
    const drawingWaits = press === 'drawing waits';
    forget();
    act?.();
    if (drawingWaits) draw();
  }

  function awaitClick(): void {
    if (press === 'none') return;
    environment.cancelTimeout(clickWait);
    clickWait = environment.startTimeout(() => end(), CLICK_DELAY_MS);
  }

  function forget(): void {
    environment.cancelTimeout(clickWait);
    press = 'none';
  }

  // A browser's menu opens at the press, and keeps its end to itself.
  for (const type of ['pointerup', 'pointercancel', 'contextmenu'])
    environment.window.addEventListener(type, awaitClick, { signal, capture: true });
  signal.addEventListener('abort', forget);

  return {
    end,
    forget,
    begin() {
      environment.cancelTimeout(clickWait);
      if (press === 'none') press = 'held';
    },
    holdsDrawing() {
      if (press !== 'none') press = 'drawing waits';
      return press !== 'none';
    },
  };
}
