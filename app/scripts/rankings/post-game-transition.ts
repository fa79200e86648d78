/*
 * Guards the time between the end of one game and the screen that follows. begin() replaces both
 * the generation number and the AbortController, so an answer that still holds an older token
 * fails isCurrent(). closePrompt() uses up the stored action and runs it after the fade, unless
 * cancel() or begin() came in between.
 */
import type { RuntimeEnvironment, TimerHandle } from '../runtime/runtime-environment-types';
import type { PostGameRankingTransition } from './record-types';

export interface PostGameTransitionDeps extends Pick<RuntimeEnvironment, 'startTimeout' | 'cancelTimeout'> {
  AbortSource: typeof AbortController;
}

/** The prompt fades for as long. */
const PROMPT_FADE_MS = 260;

export function createPostGameRankingTransition(deps: PostGameTransitionDeps): PostGameRankingTransition {
  let generation = 0;
  let afterClose: (() => void) | null = null;
  let timer: TimerHandle | null = null;
  let abort: AbortController | null = null;

  function cancel(): void {
    generation++;
    abort?.abort();
    abort = null;
    deps.cancelTimeout(timer);
    timer = null;
    afterClose = null;
  }

  return Object.freeze({
    get signal() {
      return abort?.signal ?? null;
    },
    cancel,
    begin() {
      cancel();
      abort = new deps.AbortSource();
      return generation;
    },
    isCurrent: (token: number) => token === generation && abort !== null && !abort.signal.aborted,
    setAfterClose(action: (() => void) | null) {
      afterClose = typeof action === 'function' ? action : null;
    },
    closePrompt() {
      const action = afterClose;
      // Taken before the timer starts, so a second call answers false and can't run the same
      // action twice.
      afterClose = null;
      if (!action) return false;
      const closedAt = generation;
      deps.cancelTimeout(timer);
      timer = deps.startTimeout(() => {
        timer = null;
        if (generation === closedAt) action();
      }, PROMPT_FADE_MS);
      return true;
    },
  });
}
