import type { RuntimeWindow } from '../../runtime/runtime-environment-types';

export interface SyntheticGamepadKeyDeps {
  document: Pick<Document, 'dispatchEvent'>;
  window: Pick<RuntimeWindow, 'KeyboardEvent'>;
}

/** Presses keys for a controller, on screens that only know keys. */
export interface SyntheticGamepadKey {
  /** Down and up again. */
  dispatch(key: string): void;
}

export function createSyntheticGamepadKey({
  document,
  window,
}: SyntheticGamepadKeyDeps): SyntheticGamepadKey {
  function send(type: 'keydown' | 'keyup', key: string): void {
    const code = key === ' ' ? 'Space' : key;
    const event = new window.KeyboardEvent(type, { key, code, bubbles: true, cancelable: true });
    // Whoever follows the real keyboard passes these over.
    Object.defineProperty(event, '_qvGamepadSynthetic', { value: true });
    document.dispatchEvent(event);
  }

  return {
    dispatch(key) {
      send('keydown', key);
      send('keyup', key);
    },
  };
}
