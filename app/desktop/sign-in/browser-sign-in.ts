import type { GameWindow } from '../game-window';
import { messageOf, parseAddress } from '../helpers';
import { APP_SCHEME } from '../settings';
import { type AuthLoopback, startAuthLoopback, validGoogleCredential } from './auth-loopback';

export interface BrowserSignInDeps {
  webOrigin: string;
  gameWindow: Pick<GameWindow, 'exists' | 'push' | 'whenLoaded' | 'refocusGameWindow'>;
  openExternal(address: string): Promise<unknown>;
  isSteamActive(): boolean;
}

/** Signing in through the system's browser, and the credential's way from there to the page. */
export interface BrowserSignIn {
  /** False when there is no window, or the server or the browser didn't start. */
  openAuthWindow(lang?: unknown): Promise<boolean>;
  /** Takes a deep link; false for one that is ignored. */
  sendAuthCredential(address: string): boolean;
  /** The credential that hasn't reached the page yet, or an empty text. */
  consumePendingCredential(): string;
  close(): void;
}

export function normalizeAuthLang(lang?: unknown): 'en' | 'es' | 'zh-CN' {
  const tag = String(lang || Intl.DateTimeFormat().resolvedOptions().locale || 'en')
    .trim()
    .toLowerCase();
  if (['zh', 'zh-cn', 'zh-hans'].includes(tag) || tag.startsWith('zh-hans-')) return 'zh-CN';
  return tag.startsWith('es') ? 'es' : 'en';
}

export const findProtocolUrl = (commandLine: readonly unknown[]) =>
  commandLine.find((word): word is string => typeof word === 'string' && word.startsWith(`${APP_SCHEME}://`));

export function createBrowserSignIn(deps: BrowserSignInDeps): BrowserSignIn {
  const { webOrigin, gameWindow } = deps;
  /** Held from before it listens, so that a second start finds the first one to close. */
  let flow: Promise<AuthLoopback> | null = null;
  /** The sign-in that a link has answered. */
  let linkedFlow: Promise<AuthLoopback> | null = null;
  let kept = '';

  function close(): void {
    flow?.then((open) => open.close()).catch(() => {});
    flow = null;
  }

  function consumePendingCredential(): string {
    const credential = kept;
    kept = '';
    return credential;
  }

  function deliverAuthCredential(credential: string): void {
    kept = credential;
    gameWindow.whenLoaded(() => {
      if (!kept || !gameWindow.exists()) return;
      gameWindow.push('authCredential', consumePendingCredential());
      gameWindow.refocusGameWindow();
    });
  }

  return {
    close,
    consumePendingCredential,

    async openAuthWindow(lang) {
      if (!gameWindow.exists()) return false;
      close();
      const started = startAuthLoopback({
        webOrigin,
        onCredential(credential) {
          flow = null;
          deliverAuthCredential(credential);
          gameWindow.refocusGameWindow();
        },
        onCancel() {
          flow = null;
          gameWindow.push('authCancelled');
          gameWindow.refocusGameWindow();
        },
      });
      flow = started;
      try {
        const { callbackUrl, state } = await started;
        const query = new URLSearchParams({
          lang: normalizeAuthLang(lang),
          desktopReturn: callbackUrl,
          state,
        });
        if (flow === started) await deps.openExternal(`${webOrigin}/auth.html?${query}`);
        return true;
      } catch (error) {
        if (flow === started) close();
        console.warn('[Auth] Could not start browser login:', messageOf(error));
        return false;
      }
    },

    sendAuthCredential(address) {
      const link = parseAddress(address);
      if (link?.protocol !== `${APP_SCHEME}:`) return false;
      if (link.hostname === 'auth-complete') {
        gameWindow.refocusGameWindow();
        return true;
      }
      // Any web page can send a link. It may answer a sign-in that the player began, once, and no more.
      const credential = link.searchParams.get('credential');
      const isAwaited = flow !== null && flow !== linkedFlow;
      if (
        link.hostname !== 'auth' ||
        !isAwaited ||
        deps.isSteamActive() ||
        !validGoogleCredential(credential)
      )
        return false;
      linkedFlow = flow;
      deliverAuthCredential(credential);
      return true;
    },
  };
}
