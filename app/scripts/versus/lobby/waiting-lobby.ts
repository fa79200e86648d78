import type { LobbyOpenOptions, VersusLobby } from './lobby-types';

export interface WaitingLobbyDeps<Code> {
  isSignedIn(): boolean;
  load(): Promise<Code>;
  /** Makes the lobby and puts it in this one's place. */
  create(code: Code): Pick<VersusLobby, 'open' | 'syncSession'>;
  onError(error: unknown): void;
}

/** Holds the lobby's place until somebody signs in: a guest's page never loads the code of online play. */
export function createWaitingLobby<Code>(deps: WaitingLobbyDeps<Code>): Partial<VersusLobby> {
  let arrival: Promise<void> | null = null;
  let wanted: LobbyOpenOptions | null = null;
  let released = false;

  async function fetchLobby(): Promise<void> {
    try {
      const code = await deps.load();
      if (released) return;
      const lobby = deps.create(code);
      void lobby.syncSession(true);
      if (wanted) lobby.open(wanted);
    } catch (error) {
      arrival = null;
      deps.onError(error);
      // Whoever made way for the lobby comes back.
      wanted?.onClose?.();
    }
    wanted = null;
  }

  async function syncSession(): Promise<void> {
    if (deps.isSignedIn()) arrival ??= fetchLobby();
    await arrival;
  }

  return {
    syncSession,
    open(options = {}) {
      if (!deps.isSignedIn()) return false;
      wanted = options;
      void syncSession();
      return true;
    },
    close() {
      wanted = null;
    },
    release() {
      released = true;
    },
  };
}
