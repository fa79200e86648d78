import { consumeKey } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { findStartScreen } from '../child-screens';
import { beginDeparture } from './title-departure';
import { watchTitleKeys } from './title-keys';

export interface EarlyAnswerDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'navigator' | 'startTimeout' | 'cancelTimeout'> {
  displayMode(): string | null;
  /** Stands in the prompt's place for as long as an answer waits. */
  waitingText: string;
}

/** The key, click or button that answers the title while the game is still on its way. */
export interface EarlyAnswer {
  /** The departure that the answer has begun; null while there is none. */
  readonly departure: Promise<void> | null;
  /** Controllers send no events: to be called in every frame. */
  pollGamepads(): void;
  release(): void;
}

export function keepEarlyAnswer(deps: EarlyAnswerDeps): EarlyAnswer {
  const { document } = deps;
  const startScreen = findStartScreen(document);
  const keys = watchTitleKeys(deps);
  const waiting = document.createElement('div');
  waiting.className = 'splash-prompt splash-waiting';
  waiting.textContent = deps.waitingText;
  let departure: Promise<void> | null = null;
  let wasButtonDown = false;

  function answer(): void {
    if (departure) return;
    departure = beginDeparture(deps, deps.displayMode());
    document.getElementById('start-center')?.append(waiting);
  }

  function take(event: Event): void {
    consumeKey(event);
    answer();
  }

  function takeKey(event: KeyboardEvent): void {
    if (keys.leavesTitle(event)) take(event);
  }

  function isButtonDown(): boolean {
    try {
      return deps.navigator.getGamepads().some((pad) => pad?.buttons.some(({ pressed }) => pressed));
    } catch {
      // A page may be denied the controllers.
      return false;
    }
  }

  document.addEventListener('keydown', takeKey, true);
  startScreen?.addEventListener('click', take, true);

  return {
    get departure() {
      return departure;
    },

    // A button counts when it comes up. One that is still down when the game arrives is the game's to take, and
    // would else count twice.
    pollGamepads() {
      const isDown = isButtonDown();
      if (wasButtonDown && !isDown) answer();
      wasButtonDown = isDown;
    },

    release() {
      document.removeEventListener('keydown', takeKey, true);
      startScreen?.removeEventListener('click', take, true);
      keys.release();
      waiting.remove();
    },
  };
}
