/*
 * Guards the way out of the lobby: without a hosted challenge it closes at once, otherwise a layer
 * asks first and confirming cancels the challenge before leaving. The flags busy and failed live
 * in the closure, and render copies them into the buttons and the error text, so they must be set
 * before it runs. A failed cancellation leaves the layer open for another try.
 */
import type { LobbyContext } from '../lobby-context';
import { all, part, setText } from './screen-parts';

const DISMISS = '[data-action="exit-dismiss"]';

/** A host who leaves the lobby cancels the challenge, and is asked first. */
export interface ExitConfirmation {
  requestLobbyClose(): void;
  confirm(): Promise<void>;
  close(restoreFocus?: boolean): void;
  render(): void;
}

export function createExitConfirmation(lobby: LobbyContext): ExitConfirmation {
  const { state, t } = lobby;
  const { environment } = lobby.bridge;
  let busy = false;
  let failed = false;
  let focusFrame: number | null = null;

  function render(): void {
    if (!state.screen) return;
    const { exitLayer } = state.screen;
    setText(exitLayer, '#vs-exit-title', t('exitChallengeTitle'));
    setText(exitLayer, '#vs-exit-body', t('exitChallengeBody'));
    setText(exitLayer, '.vs-exit-error', failed ? t('exitChallengeError') : '');
    setText(exitLayer, '[data-action="exit-confirm"]', t('exitAnyway'));
    setText(exitLayer, DISMISS, t('cancel'));
    for (const button of all<HTMLButtonElement>(exitLayer, 'button')) button.disabled = busy;
  }

  function setShown(shown: boolean): void {
    // Dropping the pending frame keeps a layer that closes right after opening from pulling focus
    // back to its dismiss button.
    if (focusFrame !== null) environment.cancelFrame(focusFrame);
    focusFrame = null;
    busy = failed = false;
    if (state.screen) state.screen.exitLayer.hidden = !shown;
    lobby.shell.syncInert();
    render();
  }

  function focusDismiss(): void {
    if (state.screen) lobby.focus.focusControl(part(state.screen.exitLayer, DISMISS));
  }

  return {
    render,

    requestLobbyClose() {
      if (!lobby.challenges.hosted()) return lobby.shell.close();
      lobby.popover.close();
      setShown(true);
      focusFrame = environment.requestFrame(focusDismiss);
    },

    async confirm() {
      if (busy) return;
      const run = state.lobbyRunEpoch;
      busy = true;
      render();
      // The last guest may have declined while the question stood.
      const cancelled = !lobby.challenges.hosted() || (await lobby.challenges.cancel());
      // The lobby may have moved on to another run during the wait; the answer then belongs to the
      // old one and must not close or redraw the new.
      if (run !== state.lobbyRunEpoch) return;
      if (cancelled) return lobby.shell.close();
      busy = false;
      failed = true;
      render();
      // Only after render, which enables the buttons again: a disabled one can't take focus.
      focusDismiss();
    },

    close(restoreFocus = true) {
      setShown(false);
      if (restoreFocus) lobby.focus.focusControl(state.screen?.back);
    },
  };
}
