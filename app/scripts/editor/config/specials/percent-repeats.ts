/*
 * Turns presses, keys and clicks on a percentage button into steps of its tile. A press opens a
 * history group, steps once and starts a chain of timers: fine steps, then a snap to a whole
 * percentage, then whole steps. The chain ends when a step changes nothing, the button is disabled
 * or removed, or the pointer lets go. Each binding keeps its own current hold, and stop is the one
 * place that clears the timer and closes the group.
 */
import { isConfirmKey } from '../../../runtime/dialog-keys';
import { capturePointer, consume } from '../../events';
import type { SpecialPercentControls } from './percent-controls';
import { directionOf } from './tiles';

const FIRST_REPEAT_MS = 360;
const FINE_REPEAT_MS = 105;
/** Held this long, a button goes on in whole percentages. */
const COARSE_AFTER_MS = 900;
const COARSE_REPEAT_MS = 250;

export interface SpecialPercentRepeatsPorts {
  window: Pick<Window, 'setTimeout' | 'clearTimeout'>;
  now(): number;
  step: number;
  isReadOnly(): boolean;
  adjust: SpecialPercentControls['adjust'];
  snap: SpecialPercentControls['snapToInteger'];
  beginHistoryGroup(): void;
  endHistoryGroup(): void;
}

/** Press and hold on the − and + of a tile. One hold is one undo step. */
export interface SpecialPercentRepeats {
  /** Answers the binding's release, which the signal calls too. */
  bind(
    button: HTMLButtonElement,
    tile: HTMLElement,
    activeZone: HTMLElement,
    signal?: AbortSignal,
  ): () => void;
  /** Releases every binding. */
  clear(): void;
}

/**
 * One press. The object also serves as its identity: a callback compares it with the current hold
 * to see whether its own press is still going on.
 */
interface Hold {
  since: number;
  coarse: boolean;
  timer?: number;
}

export function createSpecialPercentRepeats(ports: SpecialPercentRepeatsPorts): SpecialPercentRepeats {
  const disposers = new Set<() => void>();

  const bind: SpecialPercentRepeats['bind'] = (button, tile, activeZone, panelSignal) => {
    const direction = directionOf(button);
    const listeners = new AbortController();
    const { signal } = listeners;
    let hold: Hold | null = null;

    const fineStep = (): boolean => ports.adjust(tile, direction * ports.step, activeZone);

    function stop(): void {
      // A pointerup is usually followed by lostpointercapture, so the second call must not close
      // the history group again.
      if (!hold) return;
      ports.window.clearTimeout(hold.timer);
      hold = null;
      ports.endHistoryGroup();
    }

    function repeatAfter(held: Hold, delay: number): void {
      // A change may render the panel anew, which ends the hold.
      if (hold === held) held.timer = ports.window.setTimeout(() => repeat(held), delay);
    }

    function nextStep(held: Hold): boolean {
      if (held.coarse) return ports.adjust(tile, direction, activeZone);
      // With the delays above, the timers at 360, 465 and so on to 885 ms make fine steps. The one
      // at 990 ms is the first past 900 and snaps, so the whole steps after it start from a whole
      // number.
      held.coarse = ports.now() - held.since >= COARSE_AFTER_MS;
      return held.coarse ? ports.snap(tile, direction, activeZone) : fineStep();
    }

    function repeat(held: Hold): void {
      // The step before may have disabled the button by reaching a limit, so this is checked anew
      // each time.
      if (button.disabled || !button.isConnected || !nextStep(held)) stop();
      else repeatAfter(held, held.coarse ? COARSE_REPEAT_MS : FINE_REPEAT_MS);
    }

    function onPress(event: PointerEvent): void {
      if (ports.isReadOnly() || button.disabled) return;
      consume(event);
      capturePointer(button, event.pointerId);
      // Closes a hold left over from an earlier press before a new group opens.
      stop();
      ports.beginHistoryGroup();
      const held: Hold = { since: ports.now(), coarse: false };
      // Set before the first step, because that step may dispose of this binding. repeatAfter then
      // finds another value here and starts no timer.
      hold = held;
      fineStep();
      repeatAfter(held, FIRST_REPEAT_MS);
    }

    function onKey(event: KeyboardEvent): void {
      if (!isConfirmKey(event) || ports.isReadOnly()) return;
      consume(event);
      fineStep();
    }

    /** A pointer has stepped with its press; navigation by keyboard or controller only clicks. */
    function onClick(event: MouseEvent): void {
      consume(event);
      // The detail of a click counts pointer clicks and is 0 when a key or a script raised it.
      // Without this check a mouse press would step twice.
      if (!event.detail && !ports.isReadOnly()) fineStep();
    }

    function dispose(): void {
      // Aborting the listeners would also cut off the pointerup, so the hold has to be ended
      // explicitly.
      stop();
      listeners.abort();
      panelSignal?.removeEventListener('abort', dispose);
      disposers.delete(dispose);
    }

    button.addEventListener('pointerdown', onPress, { signal });
    for (const type of ['pointerup', 'pointercancel', 'lostpointercapture']) {
      button.addEventListener(type, stop, { signal });
    }
    button.addEventListener('click', onClick, { signal });
    button.addEventListener('keydown', onKey, { signal });

    disposers.add(dispose);
    // A signal that has already aborted sends no further event.
    if (panelSignal?.aborted) dispose();
    else panelSignal?.addEventListener('abort', dispose);
    return dispose;
  };

  return {
    bind,
    clear() {
      // Each call deletes its own entry during the loop, which a Set permits.
      for (const dispose of disposers) dispose();
    },
  };
}
