/** The notice is drawn with every snapshot. Drawn anew under a press, a button would never hear of its click. */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { ChallengeEnvironment } from '../challenge-types';

/** A finger's click follows its release this late at most. */
const CLICK_DELAY_MS = 50;

export interface NoticePress {
  begin(): void;
  /** Its click has come. */
  end(): void;
  /** True while a button is pressed: the drawing then comes by itself after the press. */
  holdsDrawing(): boolean;
  release(): void;
}

export function createNoticePress(
  environment: ChallengeEnvironment,
  signal: AbortSignal,
  draw: () => void,
): NoticePress {
  let press: 'none' | 'held' | 'drawing waits' = 'none';
  let clickWait: TimerHandle | null = null;

  function end(): void {
    environment.cancelTimeout(clickWait);
    const drawingWaits = press === 'drawing waits';
    press = 'none';
    if (drawingWaits) draw();
  }

  function awaitClick(): void {
    if (press === 'none') return;
    environment.cancelTimeout(clickWait);
    clickWait = environment.startTimeout(end, CLICK_DELAY_MS);
  }

  // A browser's menu opens at the press, and keeps its end to itself.
  for (const type of ['pointerup', 'pointercancel', 'contextmenu'])
    environment.window.addEventListener(type, awaitClick, { signal, capture: true });

  return {
    end,
    begin() {
      environment.cancelTimeout(clickWait);
      if (press === 'none') press = 'held';
    },
    holdsDrawing() {
      if (press !== 'none') press = 'drawing waits';
      return press !== 'none';
    },
    release: () => environment.cancelTimeout(clickWait),
  };
}
