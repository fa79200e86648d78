import type { RuntimeEnvironment, RuntimeWindow } from '../../runtime/runtime-environment-types';
import { WEB_ORIGIN } from '../../runtime/service-origins';

export interface WebAuthBridgeDeps extends Pick<RuntimeEnvironment, 'window' | 'crypto'> {
  PageBroadcastChannel: RuntimeWindow['BroadcastChannel'];
  language(): string;
  isDesktopApp: boolean;
  onCredential(credential: string): unknown;
  onCancelled(): void;
}

/** The sign-in in a window of its own, for a game that is served from this machine. */
export interface WebAuthBridge {
  /** False when the browser allowed no window. */
  open(): boolean;
  /** Ends the attempt. */
  clear(): void;
  /** The page's own origin when none is given. */
  isLocalOrigin(origin?: string): boolean;
  release(): void;
}

type Answer = { state: unknown } & ({ type: 'cancel' } | { type: 'credential'; credential: string });

/** Where the sign-in page stands. */
export const AUTH_ORIGIN = WEB_ORIGIN;

/** The name of the window, of its channel, and of the sender in its messages. */
const SIGN_IN_PAGE = 'quorravel-auth';
const POPUP_FEATURES = 'popup=yes,width=460,height=620';
const LOCAL_HOSTS = ['localhost', '127.0.0.1', '[::1]'];

function readAnswer(data: unknown): Answer | null {
  const { source, type, state, credential } = (data ?? {}) as Record<string, unknown>;
  if (source !== SIGN_IN_PAGE) return null;
  if (type === 'cancel') return { type, state };
  const hasCredential = type === 'credential' && typeof credential === 'string' && credential !== '';
  return hasCredential ? { type, state, credential } : null;
}

export function createWebAuthBridge(deps: WebAuthBridgeDeps): WebAuthBridge {
  const { window } = deps;
  let popup: Window | null = null;
  let channel: InstanceType<RuntimeWindow['BroadcastChannel']> | null = null;
  /** Known to the open attempt's window only; empty between attempts. */
  let state = '';

  function isLocalOrigin(origin = window.location.origin): boolean {
    try {
      const { protocol, hostname } = new URL(origin);
      return ['http:', 'https:'].includes(protocol) && LOCAL_HOSTS.includes(hostname);
    } catch {
      return false;
    }
  }

  function closePopup(): void {
    try {
      popup?.close();
    } catch {
      // The player can close it.
    }
    popup = null;
  }

  function clear(): void {
    channel?.close();
    channel = null;
    state = '';
    closePopup();
  }

  function handOn(answer: Answer): void {
    if (answer.type === 'credential') deps.onCredential(answer.credential);
    else deps.onCancelled();
  }

  function acceptForAttempt(answer: Answer | null): void {
    if (!state || answer?.state !== state) return;
    channel?.postMessage({ source: 'quorravel-game', type: 'received', state });
    handOn(answer);
  }

  function onWindowMessage({ origin, data }: MessageEvent): void {
    const answer = readAnswer(data);
    if (!answer) return;
    const isOwn = origin === window.location.origin;
    if (isLocalOrigin() && !deps.isDesktopApp) {
      if (isOwn || origin === AUTH_ORIGIN) acceptForAttempt(answer);
    } else if (isOwn) {
      handOn(answer);
      if (answer.type === 'credential') closePopup();
    }
  }

  function openPopup(): boolean {
    state = deps.crypto.randomUUID();
    channel = new deps.PageBroadcastChannel(`${SIGN_IN_PAGE}:${state}`);
    channel.onmessage = ({ data }) => acceptForAttempt(readAnswer(data));
    const query = new URLSearchParams({ lang: deps.language(), returnOrigin: window.location.origin, state });
    popup = window.open(`${AUTH_ORIGIN}/auth.html?${query}`, SIGN_IN_PAGE, POPUP_FEATURES);
    popup?.focus?.();
    return Boolean(popup);
  }

  window.addEventListener('message', onWindowMessage);

  return {
    open() {
      clear();
      try {
        if (openPopup()) return true;
      } catch {
        // The dialog offers its button instead.
      }
      clear();
      return false;
    },
    clear,
    isLocalOrigin,
    release() {
      clear();
      window.removeEventListener('message', onWindowMessage);
    },
  };
}
