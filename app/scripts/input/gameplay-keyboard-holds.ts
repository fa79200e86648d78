import {
  type GameplayHoldKey,
  type GameplayHoldKind,
  gameplayHoldKey,
  isAnswer,
  isControllerKeyEvent,
  physicalKeyId,
} from '../runtime/gameplay-keys';

export interface GameplayKeyboardHold extends GameplayHoldKey {
  /** The latest press has the highest. */
  order: number;
  press: KeyboardEvent;
}

/** Which gameplay keys are down, whoever took their events: a key held through a dialog still counts after it. */
export interface GameplayKeyboardHoldSession {
  bind(): void;
  release(): void;
  /** Forgets the keys and goes on listening. */
  clear(): void;
  /** The key of this kind that was pressed last and is still down. */
  latest(kind: GameplayHoldKind): GameplayKeyboardHold | null;
  /** Whether Ctrl was down at the last key. */
  control(): boolean;
  /** Whether it listens. */
  active(): boolean;
}

export function createGameplayKeyboardHoldSession({
  window,
}: {
  window: Pick<Window, 'addEventListener' | 'removeEventListener'>;
}): GameplayKeyboardHoldSession {
  const holds = new Map<string, GameplayKeyboardHold>();
  let presses = 0;
  let control = false;
  let bound = false;

  function onKeyDown(event: KeyboardEvent): void {
    if (!isControllerKeyEvent(event)) control = event.ctrlKey;
    const key = gameplayHoldKey(event);
    if (!key || (event.repeat && holds.has(key.id))) return;
    holds.set(key.id, { ...key, order: ++presses, press: event });
  }

  function onKeyUp(event: KeyboardEvent): void {
    if (isControllerKeyEvent(event)) return;
    control = event.ctrlKey;
    // While Command is down, macOS tells of no other key's release.
    if (event.key === 'Meta') holds.clear();
    else holds.delete(physicalKeyId(event));
  }

  return {
    bind() {
      if (bound) return;
      bound = true;
      window.addEventListener('keydown', onKeyDown, true);
      window.addEventListener('keyup', onKeyUp, true);
    },
    release() {
      bound = false;
      window.removeEventListener('keydown', onKeyDown, true);
      window.removeEventListener('keyup', onKeyUp, true);
      holds.clear();
    },
    clear() {
      control = false;
      holds.clear();
    },
    latest(kind) {
      let latest: GameplayKeyboardHold | null = null;
      for (const hold of holds.values()) {
        if (hold.kind !== kind || isAnswer(hold.press)) continue;
        if (hold.order > (latest?.order ?? 0)) latest = hold;
      }
      return latest;
    },
    control: () => control,
    active: () => bound,
  };
}
