/*
 * Builds the sign-in parts of one runtime instance around a single identity object and hands them
 * out together. The credential rules, the session, the online account and the backend client hold
 * that object or read it through functions, so a change made by one is seen by the others at once.
 * What they need from elsewhere comes in through `actions`. For a token the backend client turns
 * to the session's `ensureGoogleToken`.
 */
import { publishedLobby } from '../runtime/lobby-window';
import type { RuntimeEnvironment, RuntimeWindow } from '../runtime/runtime-environment-types';
import type { VersusOnlineAuthSession } from '../versus/online-account-types';
import { type AuthIdentitySession, createAuthIdentitySession } from './auth-identity-session';
import { type AuthIdentityState, createAuthIdentityState } from './auth-identity-state';
import {
  type AuthenticatedBackendClient,
  type AuthenticatedBackendClientDeps,
  createAuthenticatedBackendClient,
} from './authenticated-backend-client';
import { type CredentialRules, createCredentialRules } from './credential-rules';
import { findDesktopBridge } from './desktop-bridge';
import { type AuthWindowController, createAuthWindowController } from './dialog/auth-window-controller';
import { createWebAuthBridge, type WebAuthBridge } from './dialog/web-auth-bridge';
import type { DirectAccessState } from './direct-access-state';
import { createVersusOnlineAuthSession } from './online-account';
import { createRememberedIdentity } from './remembered-identity';

/** What the identity asks of parts that are built after it. */
export interface AuthRuntimeActions
  extends Pick<
    AuthenticatedBackendClientDeps,
    | 'onNetworkFailure'
    | 'getSteamTicket'
    | 'directAccessToken'
    | 'refreshDirectAccessToken'
    | 'onDirectUnauthorized'
  > {
  isSteamActive(): boolean;
  isGoogleValid(): boolean;
  initGoogle(): unknown;
  openAuthModal(): Promise<boolean>;
  updateUserChip(): void;
  loadCachedUserState(): unknown;
  clearProfileState(): void;
  isFullscreenActive(): boolean;
  requestFullscreenRoot(): unknown;
  isOnlineAvailable(): boolean;
  /** Shows on the menu whether the player may play against others. */
  updateModeButton(): void;
  /**
   * The online session sends through this, not directly through the `backend` that is built here.
   */
  fetchEditor: AuthenticatedBackendClient['request'];
  completeGoogleSignIn(credential: string): unknown;
  cancelWebAuth(): void;
}

export interface AuthRuntimeDomainDeps
  extends Pick<
    RuntimeEnvironment,
    | 'window'
    | 'document'
    | 'navigator'
    | 'fetch'
    | 'crypto'
    | 'persistentStore'
    | 'windowStore'
    | 'startTimeout'
    | 'cancelTimeout'
  > {
  PageBroadcastChannel: RuntimeWindow['BroadcastChannel'];
  googleClientId: string;
  /** The backend's address. */
  editorApi: string;
  isDesktopApp: boolean;
  isDirectDistribution: boolean;
  directAccess: DirectAccessState;
  /**
   * A function, so that the web sign-in can ask again after a change of language.
   */
  language(): string;
  actions: AuthRuntimeActions;
}

/** Everything that shares the one live identity of a runtime instance. */
export interface AuthRuntimeDomain {
  identity: AuthIdentityState;
  credentials: CredentialRules;
  session: AuthIdentitySession;
  windowController: AuthWindowController;
  online: VersusOnlineAuthSession;
  webBridge: WebAuthBridge;
  backend: AuthenticatedBackendClient;
  release(): void;
}

/**
 * `actions` must be complete by now: its functions are taken off here once and passed on, so a
 * later replacement in the object goes unnoticed. They can't count on `this` being `actions`
 * either. What they reach may still be built afterwards.
 */
export function createAuthRuntimeDomain(deps: AuthRuntimeDomainDeps): AuthRuntimeDomain {
  const { window, document, startTimeout, isDesktopApp, isDirectDistribution, actions } = deps;
  const identity = createAuthIdentityState();

  // The rules get functions instead of values, because sign-in, restore and sign-out swap the
  // identity's fields.
  const credentials = createCredentialRules({
    googleUser: () => identity.googleUser,
    googleToken: () => identity.googleToken,
    steamUser: () => identity.steamUser,
    isDirectDistribution: () => isDirectDistribution,
    isDirectAuthenticated: () => deps.directAccess.authenticated,
    isDesktopApp: () => isDesktopApp,
    googleClientId: deps.googleClientId,
  });

  // The session finds its callbacks in the spread. The keys after it win, so an action of the same
  // name can't displace the shared identity.
  const session = createAuthIdentitySession({
    ...actions,
    identity,
    remembered: createRememberedIdentity(deps),
    window,
    startTimeout,
    desktopBridge: findDesktopBridge(window),
    isDesktopApp,
    isDirectDistribution,
  });

  const windowController = createAuthWindowController({
    window,
    document,
    startTimeout,
    isDesktopApp,
    isFullscreenActive: actions.isFullscreenActive,
    requestFullscreenRoot: actions.requestFullscreenRoot,
  });

  const online = createVersusOnlineAuthSession({
    getUser: () => identity.googleUser,
    // Lets the online session notice a new credential even when the player is still the same.
    getRevision: () => identity.revision,
    isOnlineAvailable: actions.isOnlineAvailable,
    updateModeButton: actions.updateModeButton,
    // Looked up at each call, as the lobby may be published later than this.
    getLobby: () => publishedLobby(window),
    fetch: actions.fetchEditor,
    endpoint: deps.editorApi,
  });

  const webBridge = createWebAuthBridge({
    window,
    crypto: deps.crypto,
    PageBroadcastChannel: deps.PageBroadcastChannel,
    language: deps.language,
    isDesktopApp,
    onCredential: actions.completeGoogleSignIn,
    onCancelled: actions.cancelWebAuth,
  });

  // Has to come after the rules and the session, because it takes a function from each.
  const backend = createAuthenticatedBackendClient({
    now: Date.now,
    wait: (ms) => new Promise((resolve) => void startTimeout(resolve, ms)),
    startTimeout,
    cancelTimeout: deps.cancelTimeout,
    request: deps.fetch,
    // Compared strictly with false: where `onLine` is undefined, the player counts as online.
    offline: () => deps.navigator.onLine === false,
    onNetworkFailure: actions.onNetworkFailure,
    steamActive: credentials.isSteamSessionActive,
    getSteamTicket: actions.getSteamTicket,
    directDistribution: isDirectDistribution,
    directAccessToken: actions.directAccessToken,
    refreshDirectAccessToken: actions.refreshDirectAccessToken,
    ensureGoogleToken: session.ensureGoogleToken,
    googleToken: () => identity.googleToken,
    // Tells whether the game belongs to somebody else. With a former `ada`, a current `bob` gives
    // true, `ada` again false, and nobody signed in also true. While the former player is empty
    // the answer is false.
    isOtherPlayer: () => identity.formerSub !== '' && identity.formerSub !== identity.googleUser?.sub,
    onDirectUnauthorized: actions.onDirectUnauthorized,
  });

  return {
    identity,
    credentials,
    session,
    windowController,
    online,
    webBridge,
    backend,
    // The identity goes last, so the bridge and the window controller still find its fields while
    // they shut down. The object itself survives, emptied and with its revision back at 0, so
    // parts that hold it see nobody.
    release() {
      webBridge.release();
      windowController.release();
      identity.release();
    },
  };
}
