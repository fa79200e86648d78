/*
 * Lays a curtain over the page, types a thank-you on it letter by letter, runs the caller's
 * callback underneath and then lifts the curtain. Each step schedules the next through one timer
 * or an animation frame, and a scheduled step does nothing once the curtain has left the document.
 * While a curtain is held, key presses are swallowed before other handlers get them.
 */
import { playInfernoLetterTick } from '../../audio/cues/contextual-cues';
import type { TimerHandle } from '../../runtime/runtime-environment-types';
import type { InfernoStoryViewDeps } from './story-view-types';

const BLACK_MS = 2500;
const LETTER_MS = 110;
const READING_MS = 3000;
const MESSAGE_FADE_MS = 1100;
const REVEAL_MS = 2400;

export type EndingOutroDeps = Pick<
  InfernoStoryViewDeps,
  'document' | 'window' | 'translate' | 'getAudioCtx' | 'getFxGain'
>;

export interface EndingOutro {
  /** Fades to black, says thanks, calls back under the black and lifts it. */
  play(uncover: () => void): void;
  /** Stops the steps to come; `keep` leaves the black where it is. */
  release(keep: boolean): void;
  /** Until the last of the black is gone, input is nobody's. */
  readonly present: boolean;
}

export function createEndingOutro(deps: EndingOutroDeps): EndingOutro {
  const { document, window } = deps;
  let curtain: HTMLElement | null = null;
  // One handle is enough, because a timer is set only after the one before it has fired.
  let timer: TimerHandle | undefined;

  function swallowKey(event: KeyboardEvent): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  function remove(): void {
    // The listener comes off only with the same function and capture flag that it was added with.
    window.removeEventListener('keydown', swallowKey, { capture: true });
    curtain?.remove();
    curtain = null;
  }

  /** A step runs only while the curtain still hangs. */
  const whileShown = (step: () => void) => (): void => {
    if (curtain?.isConnected) step();
  };
  const after = (delayMs: number, step: () => void): void => {
    timer = window.setTimeout(whileShown(step), delayMs);
  };
  const nextFrame = (step: () => void): void => void window.requestAnimationFrame(whileShown(step));

  // Shows one more letter per step and calls done right after the last; an empty text calls done
  // at once.
  function type(message: HTMLElement, letters: readonly string[], done: () => void): void {
    let typed = 0;
    function next(): void {
      const letter = letters[typed];
      if (letter === undefined) {
        done();
        return;
      }
      typed++;
      message.textContent = letters.slice(0, typed).join('');
      // The rest keeps its place, so that the line doesn't wander while it grows.
      message.dataset.rest = letters.slice(typed).join('');
      playInfernoLetterTick(deps.getAudioCtx, deps.getFxGain, letter, typed);
      if (typed < letters.length) after(LETTER_MS, next);
      else done();
    }
    next();
  }

  return {
    play(uncover) {
      // Playing again clears an earlier curtain first, so two never hang together.
      remove();
      const element = document.createElement('div');
      element.className = 'inferno-endgame-outro';
      const message = document.createElement('p');
      message.className = 'inferno-endgame-outro-message';
      message.setAttribute('aria-live', 'polite');
      element.append(message);
      document.body.append(element);
      curtain = element;
      window.addEventListener('keydown', swallowKey, { capture: true });

      function reveal(): void {
        uncover();
        // The callback's changes get a frame before the curtain starts to lift.
        nextFrame(() => {
          element.classList.add('is-revealing');
          after(REVEAL_MS, remove);
        });
      }
      function sayThanks(): void {
        // Spreading splits by code point, so a character outside the basic plane isn't typed in
        // halves.
        type(message, [...deps.translate('inferno.victory.outroThanks')], () =>
          after(READING_MS, () => {
            element.classList.add('is-hiding-message');
            after(MESSAGE_FADE_MS, reveal);
          }),
        );
      }
      // Two frames let the curtain be styled once without is-black; a CSS transition needs that
      // earlier state to start from.
      nextFrame(() =>
        nextFrame(() => {
          element.classList.add('is-black');
          after(BLACK_MS, sayThanks);
        }),
      );
    },

    release(keep) {
      window.clearTimeout(timer);
      // With keep, the key listener stays as well, so present remains true and keys are still
      // swallowed until a later release(false) or play.
      if (!keep) remove();
    },

    get present() {
      return curtain !== null;
    },
  };
}
