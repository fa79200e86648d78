import { isConfirmKey } from '../runtime/dialog-keys';
import { findStartScreen, isCovered, isStartScreenShown } from './child-screens';

export interface MainMenuActionSessionDeps {
  document: Document;
  hasSteamSession(): boolean;
  hasGoogleSession(): boolean;
  /** Opens the sign-in dialog; the element gets the focus back. */
  openAuth(returnFocusElement: HTMLElement): unknown;
}

/** The two ways from the main menu to the sign-in, and whether the menu itself is in front. */
export interface MainMenuActionSession {
  bind(): void;
  release(): void;
  /** True also while the layer behind PLAY is open. */
  isActive(): boolean;
}

export function createMainMenuActionSession(deps: MainMenuActionSessionDeps): MainMenuActionSession {
  const { document } = deps;
  let listening: AbortController | null = null;

  function release(): void {
    listening?.abort();
    listening = null;
  }

  function bind(): void {
    release();
    listening = new AbortController();
    const { signal } = listening;

    const chip = document.getElementById('user-chip');
    chip?.addEventListener(
      'click',
      () => {
        if (chip.classList.contains('login-mode')) deps.openAuth(chip);
      },
      { signal },
    );

    const footer = document.getElementById('start-footer');
    const signIn = () => {
      if (footer && !deps.hasSteamSession() && !deps.hasGoogleSession()) deps.openAuth(footer);
    };
    footer?.addEventListener('click', signIn, { signal });
    footer?.addEventListener(
      'keydown',
      (event) => {
        if (!isConfirmKey(event)) return;
        event.preventDefault();
        // Otherwise the menu would also activate its selected item.
        event.stopPropagation();
        signIn();
      },
      { signal },
    );
  }

  return Object.freeze({
    bind,
    release,
    isActive() {
      const startScreen = findStartScreen(document);
      return (
        isStartScreenShown(startScreen) &&
        !startScreen.classList.contains('splash') &&
        !isCovered(startScreen)
      );
    },
  });
}
