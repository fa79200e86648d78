/*
 * Shows one short notice, kept as a text key, and clears it after 6500 ms unless a newer one
 * replaces it and starts the time again.
 */
import type { TimerHandle } from '../../../runtime/runtime-environment-types';
import type { LobbyContext } from '../lobby-context';
import { setText } from './screen-parts';

const TOAST_MS = 6500;

/** The one short notice under the list. */
export interface LobbyToast {
  show(key: string): void;
  render(): void;
  clear(): void;
}

export function createLobbyToast({ bridge: { environment }, state, t }: LobbyContext): LobbyToast {
  let current = '';
  let timer: TimerHandle | null = null;

  // An empty key gives an empty text, which is how clear removes the notice.
  const render = () => setText(state.screen?.root, '.vs-toast', current && t(current));

  function clear(): void {
    environment.cancelTimeout(timer);
    current = '';
    render();
  }

  return {
    render,
    clear,

    show(key) {
      environment.cancelTimeout(timer);
      current = key;
      // Without a screen only the key is kept, for a later render.
      if (!state.screen) return;
      render();
      const { emailLayer } = state.screen;
      // An open email dialog shows the text as well.
      if (!emailLayer.hidden) setText(emailLayer, '.vs-email-error', t(key));
      timer = environment.startTimeout(clear, TOAST_MS);
    },
  };
}
