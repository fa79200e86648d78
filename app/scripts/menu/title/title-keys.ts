import { hasModifier } from '../../runtime/dialog-keys';
import type { RuntimeEnvironment, TimerHandle } from '../../runtime/runtime-environment-types';

/** Which keys "any key" means. */
export interface TitleKeys {
  leavesTitle(event: KeyboardEvent): boolean;
  release(): void;
}

/** The key that brings the player back to the window isn't meant for the game. */
const FOCUS_GUARD_MS = 400;
/** They belong to the browser and to the screens above. */
const IGNORED_KEYS: ReadonlySet<string> = new Set(['F5', 'Tab', 'Escape']);

export function watchTitleKeys({
  window,
  startTimeout,
  cancelTimeout,
}: Pick<RuntimeEnvironment, 'window' | 'startTimeout' | 'cancelTimeout'>): TitleKeys {
  let focusGuard = false;
  let focusGuardTimer: TimerHandle | null = null;

  function endFocusGuard(): void {
    cancelTimeout(focusGuardTimer);
    focusGuardTimer = null;
    focusGuard = false;
  }

  function guardFocus(): void {
    cancelTimeout(focusGuardTimer);
    focusGuard = true;
    focusGuardTimer = startTimeout(endFocusGuard, FOCUS_GUARD_MS);
  }

  window.addEventListener('focus', guardFocus);
  return {
    leavesTitle: (event) => !focusGuard && !hasModifier(event) && !IGNORED_KEYS.has(event.key),
    release() {
      window.removeEventListener('focus', guardFocus);
      endFocusGuard();
    },
  };
}
