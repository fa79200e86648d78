/** What the buttons of the session panel do. */
export interface SessionViewHandlers {
  signedIn(): boolean;
  beginNameEdit(): void;
  openStats(): void;
  /** Settles when the sign-in dialog closes; the focus returns to the button. */
  openAuth(button: HTMLElement): Promise<unknown>;
  /** Draws the panel anew. */
  update(): void;
  /** Asks first. */
  signOut(): void;
  saveName(): unknown;
  cancelName(): void;
  bindNameInput(section: HTMLElement): void;
}

/** The section may be shown again: `signal` ends with the visit. */
export function bindSettingsSessionView(
  section: HTMLElement,
  handlers: SessionViewHandlers,
  signal: AbortSignal,
): void {
  function onClick(id: string, act: (button: HTMLElement) => unknown): void {
    const button = section.querySelector<HTMLElement>(`#${id}`);
    button?.addEventListener('click', () => void act(button), { signal });
  }

  async function signIn(button: HTMLElement): Promise<void> {
    try {
      await handlers.openAuth(button);
    } finally {
      handlers.update();
    }
  }

  onClick('settings-session-btn', (button) => {
    if (handlers.signedIn()) handlers.openStats();
    else void signIn(button);
  });
  onClick('settings-public-name-info', () => {
    if (handlers.signedIn()) handlers.beginNameEdit();
  });
  onClick('settings-signout-btn', () => handlers.signOut());
  onClick('settings-public-name-confirm', () => handlers.saveName());
  onClick('settings-public-name-cancel', () => handlers.cancelName());
  handlers.bindNameInput(section);
}
