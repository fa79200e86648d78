import type { DesktopIdentityBridge } from './desktop-bridge';

export interface DesktopGoogleCredentialBridgeDeps {
  /** Absent outside the desktop app: then there is nothing to listen to. */
  desktopBridge: DesktopIdentityBridge | undefined;
  onCredential(credential: string): unknown;
  onCancelled(): void;
}

/** Brings the credentials of a sign-in in the system's browser to this instance of the game. */
export interface DesktopGoogleCredentialBridge {
  start(): void;
  release(): void;
}

export function createDesktopGoogleCredentialBridge({
  desktopBridge,
  onCredential,
  onCancelled,
}: DesktopGoogleCredentialBridgeDeps): DesktopGoogleCredentialBridge {
  /** One object for each start; what belongs to an earlier one is dropped. */
  let active: object | null = null;
  let unsubscribe: (() => void)[] = [];

  function take(credential: string): void {
    if (!active || !credential) return;
    try {
      onCredential(credential);
    } catch {
      // It isn't a token. The player can try again.
    }
  }

  async function takePending(start: object): Promise<void> {
    await undefined;
    const credential = await desktopBridge?.consumePendingGoogleAuthCredential?.().catch(() => '');
    if (active === start) take(credential ?? '');
  }

  return {
    start() {
      if (!desktopBridge || active) return;
      active = {};
      void takePending(active);
      unsubscribe = [
        desktopBridge.onGoogleAuthCredential?.(take),
        desktopBridge.onGoogleAuthCancelled?.(() => {
          if (active) onCancelled();
        }),
      ].filter((end) => end !== undefined);
    },
    release() {
      active = null;
      for (const end of unsubscribe) end();
      unsubscribe = [];
    },
  };
}
