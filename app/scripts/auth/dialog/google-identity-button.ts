/*
 * Loads Google's sign-in script when the page lacks it, prepares the client once for the page and
 * draws the button into the open dialog's holder. The work runs from initialize through start to
 * loadScript, prepare and offerButton; once this game has succeeded, later calls go straight to
 * offerButton. Games on one page share the state object kept on the window, so a second game finds
 * the client prepared and puts in its own credential callback. On the desktop the caller's
 * renderDesktopAuthButton takes the place of all this.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { findGoogleIdentity, type GoogleIdentityClient } from '../google-identity';
import type { GOOGLE_GSI_STATE_KEY } from '../google-sign-in-settings';
import { findButtonHolder } from './auth-view';

/** What a page knows of Google's sign-in. It outlives the games on it, as Google's client does. */
export interface GoogleIdentityState {
  initialized: boolean;
  /** The holder into which Google drew its button last. */
  renderedWrap: HTMLElement | null;
  /** That of the game which showed the button last: Google keeps the first callback that it is given. */
  onCredential?(credential: string): unknown;
}

export interface GoogleIdentityButtonDeps
  extends Pick<RuntimeEnvironment, 'window' | 'document' | 'startTimeout' | 'cancelTimeout'> {
  clientId: string;
  scriptUrl: string;
  /** The window's property that holds the page's GoogleIdentityState. */
  stateKey: typeof GOOGLE_GSI_STATE_KEY;
  isDesktopApp: boolean;
  renderDesktopAuthButton(): unknown;
  onCredential(credential: string): unknown;
}

/** Google's own button. */
export interface GoogleIdentityButton {
  /** False when Google's script couldn't be loaded. */
  initialize(): Promise<boolean>;
  readonly initialized: boolean;
}

const SCRIPT_TIME_LIMIT_MS = 8000;
const BUTTON_LOOK = { theme: 'filled_black', size: 'large', text: 'signin_with', shape: 'pill', width: 260 };

export function createGoogleIdentityButton(deps: GoogleIdentityButtonDeps): GoogleIdentityButton {
  const { window, document, stateKey } = deps;
  let initialized = false;
  let underWay: Promise<boolean> | null = null;

  function pageState(): GoogleIdentityState {
    const state = window[stateKey] ?? { initialized: false, renderedWrap: null };
    window[stateKey] = state;
    return state;
  }

  function loadScript(): Promise<GoogleIdentityClient | undefined> {
    return new Promise((resolve) => {
      const script = document.createElement('script');
      const timer = deps.startTimeout(() => end(), SCRIPT_TIME_LIMIT_MS);
      // Load, error and time limit all end here. A script that loads without bringing the client
      // counts as a failure too. The handlers are dropped so that a late load can't run this
      // again, and the failed element goes because the next attempt appends a new one.
      function end(client?: GoogleIdentityClient): void {
        deps.cancelTimeout(timer);
        script.onload = script.onerror = null;
        if (!client) script.remove();
        resolve(client);
      }
      script.onload = () => end(findGoogleIdentity(window));
      script.onerror = () => end();
      script.async = true;
      script.src = deps.scriptUrl;
      document.head.append(script);
    });
  }

  function prepare(client: GoogleIdentityClient): void {
    const state = pageState();
    if (state.initialized) return;
    // Set before the client is called and taken back if it throws, so that a failed preparation
    // can be tried again.
    state.initialized = true;
    try {
      client.initialize({
        client_id: deps.clientId,
        // Reads onCredential from the shared state at sign-in, so the credential goes to the game
        // that offered the button last, not to the one that prepared the client.
        callback: ({ credential }: { credential: string }) => state.onCredential?.(credential),
        auto_select: false,
        use_fedcm_for_button: true,
        button_auto_select: false,
        cancel_on_tap_outside: false,
      });
      client.disableAutoSelect();
    } catch (error) {
      state.initialized = false;
      throw error;
    }
  }

  function offerButton(): void {
    const state = pageState();
    state.onCredential = deps.onCredential;
    const holder = findButtonHolder(document);
    if (!holder || state.renderedWrap === holder) return;
    holder.replaceChildren();
    findGoogleIdentity(window)?.renderButton(holder, { ...BUTTON_LOOK });
    state.renderedWrap = holder;
  }

  async function start(): Promise<boolean> {
    const client = findGoogleIdentity(window) ?? (await loadScript());
    if (!client) return false;
    prepare(client);
    offerButton();
    initialized = true;
    return true;
  }

  return {
    async initialize() {
      if (deps.isDesktopApp) {
        deps.renderDesktopAuthButton();
        return true;
      }
      if (initialized) {
        offerButton();
        return true;
      }
      // Calls made during a start share its promise, and so one script. Clearing it afterwards
      // lets a failed start be repeated.
      underWay ??= start().finally(() => {
        underWay = null;
      });
      return underWay;
    },
    get initialized() {
      return initialized;
    },
  };
}
