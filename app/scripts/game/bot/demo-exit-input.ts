/*
 * Lets whoever is at the page end a running demo with a key, a press, a click or a touch, and can
 * end it by itself after a delay. While active, one capture handler swallows the input, unlocks
 * the audio and calls stopDemo. The session doesn't switch itself off then: stopDemo has to lead
 * back to setActive(false), or further input stays swallowed.
 */
import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';
import { isForVersusNotice } from '../../runtime/versus-notices';
import type { DemoExitInput } from './automated-play-types';

export interface DemoExitDeps
  extends Pick<RuntimeEnvironment, 'document' | 'startTimeout' | 'cancelTimeout'> {
  unlockAudio(): void;
  /** Back to the menu and its music. */
  stopDemo(): void;
}

const INPUTS = ['keydown', 'pointerdown', 'click', 'touchstart'];

export function createDemoExitInputSession(deps: DemoExitDeps): DemoExitInput {
  const { document } = deps;
  let listening: AbortController | null = null;
  let spentPress: AbortController | null = null;
  let timer: TimerHandle | null = null;

  /** The press has ended the demo. Its touch and its click aren't for the menu that now lies under it. */
  function spendPress(): void {
    spentPress?.abort();
    spentPress = new AbortController();
    const { signal } = spentPress;
    const end = () => spentPress?.abort();
    // Browsers may treat a touchstart listener on the document as passive, and then the touch
    // couldn't be cancelled.
    document.addEventListener('touchstart', consumeKey, { capture: true, passive: false, signal });
    document.addEventListener(
      'click',
      (event) => {
        // A click that no pointer made belongs to no press.
        if (event.detail > 0) consumeKey(event);
        end();
      },
      { capture: true, signal },
    );
    // A press that turns into a drag may bring no click, so the next pointerdown also lifts the
    // block.
    document.addEventListener('pointerdown', end, { capture: true, signal });
  }

  function takeInput(event: Event): void {
    // An invitation can be answered during the demo, too.
    if (isForVersusNotice(event)) return;
    consumeKey(event);
    if (event.type === 'pointerdown') spendPress();
    deps.unlockAudio();
    deps.stopDemo();
  }

  function cancelAutoExit(): void {
    deps.cancelTimeout(timer);
    timer = null;
  }

  function setActive(active: boolean): void {
    if (!active) {
      cancelAutoExit();
      // One abort removes the listeners of all four inputs. The spent press stays, since its click
      // is still to come.
      listening?.abort();
      listening = null;
      return;
    }
    if (listening) return;
    listening = new AbortController();
    const { signal } = listening;
    for (const input of INPUTS) {
      document.addEventListener(input, takeInput, { capture: true, passive: false, signal });
    }
  }

  return Object.freeze<DemoExitInput>({
    get active() {
      return listening !== null;
    },
    get autoExitArmed() {
      return timer !== null;
    },
    setActive,
    cancelAutoExit,
    armAutoExit(delayMs) {
      cancelAutoExit();
      if (!listening) return false;
      timer = deps.startTimeout(() => {
        // Cleared first, so autoExitArmed is already false when stopDemo runs.
        timer = null;
        if (listening) deps.stopDemo();
      }, delayMs);
      return true;
    },
    release() {
      setActive(false);
      // Unlike setActive(false), this also lets the rest of a spent press through.
      spentPress?.abort();
      spentPress = null;
    },
  });
}
