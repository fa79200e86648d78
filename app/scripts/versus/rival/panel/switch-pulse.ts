/*
 * Marks a switch button as pressed for a short time through a CSS class. `timers` holds at most
 * one running timer per button, and `letGo` ends a pulse the same way whether its time is up, a
 * new pulse begins or `release` is called.
 */
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';

const PULSE_MS = 130;
const PRESSED = 'is-pressed';

export interface SwitchPulseDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  document: Document;
}

/** Shows a switch button as pressed when a key or a trigger did its work. */
export interface SwitchPulse {
  pulse(direction: number): void;
  release(): void;
}

export function createSwitchPulse(deps: SwitchPulseDeps): SwitchPulse {
  const timers = new Map<HTMLElement, ReturnType<SwitchPulseDeps['startTimeout']>>();

  function letGo(button: HTMLElement): void {
    const timer = timers.get(button);
    if (timer !== undefined) deps.cancelTimeout(timer);
    timers.delete(button);
    button.classList.remove(PRESSED);
  }

  return {
    pulse(direction) {
      // Negative directions pick the left-hand value -1; 0 and positive ones pick 1.
      const button = deps.document.querySelector<HTMLElement>(
        `.versus-opponent-switch[data-direction="${direction < 0 ? -1 : 1}"]`,
      );
      if (!button || button.hidden) return;
      // Cancels the earlier timer first. With pulses at 0 and 100 ms, the old timer would
      // otherwise end the second one at 130 instead of 230.
      letGo(button);
      // Reading the layout starts a running pulse anew.
      void button.offsetWidth;
      button.classList.add(PRESSED);
      const timer = deps.startTimeout(() => letGo(button), PULSE_MS);
      timers.set(button, timer);
    },
    release() {
      // `letGo` deletes from the map during this loop, which a Map's iterator allows.
      for (const button of timers.keys()) letGo(button);
    },
  };
}
