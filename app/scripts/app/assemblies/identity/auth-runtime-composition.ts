/*
 * Assembles the services around the signed-in player from an auth domain that already exists, and
 * returns them as one flat record for the rest of the game. The domain's identity object is
 * shared: sign-in and restore change it, and the other services read it through functions when
 * they need it. Permissions and view helpers come first, then the profile, the sign-in flow, the
 * desktop bridge, the statistics and the loader for a remembered session. Some of these need each
 * other, so a few functions refer to values that are assigned further down and may be called only
 * after that.
 */
import {
  type AdminPermissionSession,
  createAdminPermissionSession,
} from '../../../auth/admin-permission-session';
import type { AuthIdentitySession } from '../../../auth/auth-identity-session';
import type { AuthIdentityState } from '../../../auth/auth-identity-state';
import {
  type AuthProfileRuntimeDomain,
  createAuthProfileRuntimeDomain,
} from '../../../auth/auth-profile-runtime-domain';
import { type AuthViewHelpers, createAuthViewHelpers } from '../../../auth/auth-view-helpers';
import type { AuthWriteQueue } from '../../../auth/auth-write-queue';
import type { AuthenticatedBackendClient } from '../../../auth/authenticated-backend-client';
import { createCountryLookup } from '../../../auth/country-lookup';
import type { CredentialRules } from '../../../auth/credential-rules';
import { findDesktopBridge } from '../../../auth/desktop-bridge';
import {
  createDesktopGoogleCredentialBridge,
  type DesktopGoogleCredentialBridge,
} from '../../../auth/desktop-google-credential-bridge';
import type { AuthWindowController } from '../../../auth/dialog/auth-window-controller';
import type { WebAuthBridge } from '../../../auth/dialog/web-auth-bridge';
import { createDirectAccountSession } from '../../../auth/direct-account-session';
import { createPlayerActivity } from '../../../auth/player-activity';
import type { ProfileStateSession } from '../../../auth/profile-state-session';
import { createRememberedIdentity } from '../../../auth/remembered-identity';
import {
  createRememberedSessionLoader,
  type RememberedSessionLoader,
} from '../../../auth/remembered-session-loader';
import { createGoogleSignInFlow, type GoogleSignInFlow } from '../../../auth/sign-in-flow';
import { createCommunityLevelProgress } from '../../../community/runs/level-progress';
import { createCommunityRecentWorlds } from '../../../community/runs/recent-worlds';
import type { HelperProgress } from '../../../game/launch/intros/helper-progress';
import { createMenuItemAvailability, type MenuItemAvailability } from '../../../menu/menu-item-availability';
import { COUNTRY_LOOKUP_URL } from '../../../runtime/service-origins';
import type { GameplayStatsRuntime } from '../../../settings/statistics/gameplay-stats-runtime';
import type { VersusOnlineAuthSession } from '../../../versus/online-account-types';
import type { AuthRuntimeParts, AuthRuntimePorts } from './auth-runtime-parts';

/** The identity's operations, for the rest of the game. */
export interface AuthRuntimeComposition {
  /**
   * The shared record of who is signed in, changed in place, so read it anew instead of keeping a
   * user from it. Steam players are held in `googleUser` as well, with a `sub` such as `steam:77`.
   */
  _identity: AuthIdentityState;
  _authIdentitySession: AuthIdentitySession;
  _isSteamSessionActive: CredentialRules['isSteamSessionActive'];
  _isGoogleSessionValid: CredentialRules['isGoogleSessionValid'];
  /**
   * The same function as `_isGoogleSessionValid` under a second name, so the two can't disagree.
   */
  _isGoogleCredentialUsable: CredentialRules['isGoogleSessionValid'];
  _removeStoredGoogleToken: AuthIdentitySession['removeStoredGoogleToken'];
  /**
   * Returns false for an empty credential and throws on one that it can't read, so a caller has to
   * be ready for both.
   */
  _completeGoogleSignIn: GoogleSignInFlow['complete'];
  _desktopGoogleCredentialBridge: DesktopGoogleCredentialBridge;
  /**
   * Only built here. The remembered player appears once the caller has awaited its `restore`.
   */
  _rememberedSessionLoader: RememberedSessionLoader;

  _authenticatedBackendClient: AuthenticatedBackendClient;
  /**
   * A write that names a `queueType` and meets a failing backend stays in the queue, and its
   * content is kept when a profile arrives without it.
   */
  _authenticatedJsonWrite: AuthWriteQueue['writeJson'];
  _enqueueAuthWrite: AuthWriteQueue['enqueue'];
  _flushAuthWriteQueue: AuthWriteQueue['flush'];
  _readAuthWriteQueue: AuthWriteQueue['read'];
  _writeAuthWriteQueue: AuthWriteQueue['write'];

  _profileStateSession: ProfileStateSession;
  _cacheUserState: ProfileStateSession['cache'];
  _loadCachedUserState: ProfileStateSession['loadCached'];
  /**
   * The key of a player's stored state, made from the cache prefix and the `sub`, so players on
   * one device keep separate copies.
   */
  _userStateCacheKey: ProfileStateSession['cacheKey'];
  _helperProgress: HelperProgress;
  _hasSeenHelper: HelperProgress['has'];
  _markSeenHelper: HelperProgress['mark'];
  /** With them the intro of the classic mode. */
  _resetSeenHelpers: HelperProgress['reset'];
  /**
   * Looks at the same two histories that `_resetSeenHelpers` clears.
   */
  _hasSeenHelpersToReset: HelperProgress['hasToReset'];

  _validateVersusOnlineSession: VersusOnlineAuthSession['validate'];
  /** Signs the player in if need be, then asks whether the backend lets them play online. */
  _authenticateVersusSession(returnFocusElement?: Element | null): Promise<boolean>;
  _invalidateVersusOnlineSession: VersusOnlineAuthSession['invalidate'];
  _isVersusOnlineAuthenticated: VersusOnlineAuthSession['authenticated'];
  _setVersusOnlineAuthState: VersusOnlineAuthSession['setState'];

  _adminPermissions: AdminPermissionSession;
  _isAdminModeActive: AdminPermissionSession['isModeActive'];
  /**
   * Tells whether the account is the administrator's, whether or not the tools are switched on.
   * The two entries below also need the switch.
   */
  _isRealAdminUser: AdminPermissionSession['isRealAdmin'];
  _isCampaignEditor: AdminPermissionSession['isAdmin'];
  /**
   * Shares one check with `_isCampaignEditor`; whoever may edit may also preview.
   */
  _canUseCampaignUnlockPreview: AdminPermissionSession['isAdmin'];

  _gameplayStats: GameplayStatsRuntime;
  _accumulateGameplayStatsPlayTime: GameplayStatsRuntime['accumulate'];
  _recordGameplayStatsGameStart: GameplayStatsRuntime['recordStart'];
  _commitGameplayStatsFractions: GameplayStatsRuntime['commit'];
  _persistGameplayStatsPendingState: GameplayStatsRuntime['persist'];

  _authWindowController: AuthWindowController;
  _restoreAuthWindowFocus: AuthWindowController['restoreFocus'];
  _tryRestoreFullscreenAfterAuth: AuthWindowController['tryRestoreFullscreen'];
  _isLocalWebOrigin: WebAuthBridge['isLocalOrigin'];
  _clearLocalWebAuth: WebAuthBridge['clear'];
  _openLocalWebAuthWindow: WebAuthBridge['open'];
  _canUseDirectLocalGoogleAuth: AuthViewHelpers['canUseDirectLocalGoogleAuth'];
  _renderLocalWebAuthButton: AuthViewHelpers['renderLocalWebAuthButton'];
  _renderDesktopAuthButton: AuthViewHelpers['renderDesktopAuthButton'];
  _currentUserProfilePictureUrl: AuthViewHelpers['profilePictureUrl'];
  _currentUserAvatarDisplayUrl: AuthViewHelpers['avatarDisplayUrl'];
  _isDesktopSignInPageRequest: AuthViewHelpers['isDesktopSignInPageRequest'];
  _restoreWebSplashOnBoot: AuthViewHelpers['restoreWebSplashOnBoot'];

  _menuItemAvailability: MenuItemAvailability;
}

/**
 * Creates the profile services and connects what they load to achievements, settings and the
 * editor. `flushStats` comes in as a function because the statistics are built later and need the
 * profile state that is made here.
 */
function createProfile(
  api: AuthRuntimePorts,
  parts: AuthRuntimeParts,
  views: AuthViewHelpers,
  admin: AdminPermissionSession,
  flushStats: () => unknown,
): AuthProfileRuntimeDomain {
  const { identity, backend } = api._authDomain;
  // Looked up at each use, since the achievement runtime may not be there. The `?.` below then
  // skips the sync without an error.
  const achievements = () => parts.getAchievementRuntime(api.window);
  // Makes a new object for each sync, so switching admin mode on or off counts from the next one.
  // While it is on, no milestones are awarded.
  const awards = () => ({ awardMilestones: !admin.isModeActive() });

  return createAuthProfileRuntimeDomain({
    persistentStore: api.persistentStore,
    windowStore: api.windowStore,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    identity,
    remembered: createRememberedIdentity(api),
    editorApi: api.EDITOR_API,
    cachePrefix: api.USER_STATE_CACHE_PREFIX,
    backend,
    hooks: {
      // A profile without statistics counts as 0 games played, so a new player doesn't pass
      // undefined on.
      gameStats: (stats, sub) =>
        achievements()?.syncProfileGames(stats?.gamesPlayed?.total ?? 0, sub, awards()),
      // Uses the campaign worlds that are loaded at the moment. Before they are there, the sync
      // runs with an empty list.
      campaignProgress: (progress, sub) =>
        achievements()?.syncCampaignProgress(
          progress,
          api._worldRunContent.campaignData?.worlds ?? [],
          sub,
          awards(),
        ),
      // This hook and those below call through `api` when they fire, so the ports they name need
      // not be ready while the profile is being built.
      applySettings: (settings) => api._applyRemoteSettings(settings),
      updateUserChip: () => api.updateUserChip(),
      applyEditorAccess: (access) => api._applyEditorAccessPayload(access),
      applyEditorTerms: (status, state) => api._applyEditorTermsStatus(status, state),
      awardLegendaryHunter: (cards) => api._unlockLegendaryHunterIfComplete(cards),
      flushStats,
      scheduleSettingsSave: () => api._scheduleUserSettingsSave(),
      watchSettings: () => api._watchSettingsChoices(),
    },
    lookUpCountry: createCountryLookup({
      url: COUNTRY_LOOKUP_URL,
      fetch: api.fetch,
      startTimeout: api.startTimeout,
      cancelTimeout: api.cancelTimeout,
    }),
    pictureUrl: views.profilePictureUrl,
    mergeConfirmedProgress: (progress, sub) => api._mergeConfirmedUserProgress(progress, sub),
    clearPresentedHelpers: () => api._gameplayHelperSession.clearPresented(),
    applyLanguage: () => api.applyI18n(),
  });
}

/**
 * Creates the statistics runtime and the activity record that feeds it. Both read the player from
 * the shared identity, so what is counted goes to whoever is signed in at that moment.
 */
function createGameplayStats(
  api: AuthRuntimePorts,
  parts: AuthRuntimeParts,
  profileState: ProfileStateSession,
  admin: AdminPermissionSession,
): GameplayStatsRuntime {
  const { identity, backend } = api._authDomain;
  // A function and not a value, because the level progress and the recent worlds outlive a change
  // of player.
  const getUser = () => identity.googleUser;
  const levelProgress = createCommunityLevelProgress({ storage: api.persistentStore, getUser });
  const recentWorlds = createCommunityRecentWorlds({ storage: api.persistentStore, getUser });

  const activity = createPlayerActivity({
    // This and the next two are getters, so the activity record sees the current object each time
    // it looks. A plain property would hold on to the one present while this is built.
    get runMode() {
      return api._runMode;
    },
    get runProgress() {
      return api._runProgress;
    },
    get runContent() {
      return api._worldRunContent;
    },
    botRunner: api._botRunnerMode,
    // Gives an empty string when nobody is signed in, so the activity record can treat the result
    // as text without a null check.
    currentSub: () => identity.googleUser?.sub ?? '',
    isAdminModeActive: admin.isModeActive,
    statsCategory: () => api.gameplayStatsCategory(),
    rememberLevelReached: (world, level) => levelProgress.rememberRunReached(world, level),
    rememberPlayed: (worldId) => recentWorlds.remember(worldId),
    // Without an achievement runtime the game simply isn't counted there; the statistics
    // themselves don't depend on it.
    countGamePlayed: () => parts.getAchievementRuntime(api.window)?.recordGamePlayed(),
    offerPersonalBest: (sub, mode, score) =>
      parts.rememberPersonalBest(api.persistentStore, sub, mode, score),
  });

  // The activity's members are spread first, so an entry named below would replace a member of the
  // same name.
  return parts.createGameplayStatsRuntime({
    ...activity,
    window: api.window,
    document: api.document,
    persistentStore: api.persistentStore,
    performance: api.performance,
    crypto: api.crypto,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    startInterval: api.startInterval,
    cancelInterval: api.cancelInterval,
    identity,
    profileState,
    runMode: api._runMode,
    recovery: api._webglRecovery,
    category: () => api.gameplayStatsCategory(),
    authHeader: backend.authHeader,
    fetch: backend.request,
    apiBase: api.EDITOR_API,
    cacheProfile: profileState.cache,
  });
}

/**
 * Collects what decides which menu items can be used. The conditions are functions, so the menu
 * can ask again after a sign-in, a sign-out or an unlock.
 */
function createItemAvailability(api: AuthRuntimePorts, admin: AdminPermissionSession): MenuItemAvailability {
  const { identity, credentials, online } = api._authDomain;
  return createMenuItemAvailability({
    window: api.window,
    document: api.document,
    computedStyle: api.computedStyle,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    // The carousel may not exist yet; the call then does nothing.
    rebuildCarousel: () => api.StartCarousel?.rebuild(),
    isCampaignEditor: admin.isAdmin,
    // Needs both a player and a credential that is still valid. A remembered player whose session
    // has lapsed doesn't pass.
    hasProviderIdentity: () => identity.googleUser !== null && credentials.isGoogleSessionValid(),
    isOnlineAvailable: () => api._isOnlineFeatureAvailable(),
    onlineAuthState: () => online.state,
    isClassicUnlocked: () => api._classicUnlock.isUnlocked(),
  });
}

/**
 * Order matters here. `profileState` and `gameplayStats` are used inside functions above the lines
 * that assign them, and calling one of those functions too early would throw. When you add a
 * service, pass such values as functions or place it after them.
 */
export function createAuthRuntimeComposition(
  api: AuthRuntimePorts,
  parts: AuthRuntimeParts,
): AuthRuntimeComposition {
  const { identity, credentials, session, windowController, online, webBridge, backend } = api._authDomain;
  const isDesktopApp = api.IS_DESKTOP_APP;
  const isDirectDistribution = api.IS_QUORRAVEL_DIRECT;
  // Undefined on the web, where the bridge isn't looked for. Code that uses it has to allow for
  // that, as the `?.` chain in the sign-in flow does.
  const desktopBridge = isDesktopApp ? findDesktopBridge(api.window) : undefined;
  const remembered = createRememberedIdentity(api);
  // The wrapper looks up `api.updateUserChip` when it is called, so the chip's code may be added
  // to the ports after this point.
  const updateUserChip = () => api.updateUserChip();
  const validateOnline = (options?: { force?: boolean }) => online.validate(options);

  // With a second argument `toggle` sets or removes the class outright, so running this twice
  // gives the same result and a web page loses a class that was there.
  api.document.documentElement.classList.toggle('desktop-app', isDesktopApp);

  const admin = createAdminPermissionSession({
    ...credentials,
    // Passed as functions because sign-in and sign-out replace the user on `identity`; the
    // permissions must follow the current one.
    googleUser: () => identity.googleUser,
    steamUser: () => identity.steamUser,
    adminEmail: api.CAMPAIGN_EDITOR_EMAIL,
    adminSteamId: api.CAMPAIGN_EDITOR_STEAM_ID,
  });

  const views = createAuthViewHelpers({
    window: api.window,
    document: api.document,
    isDesktopApp,
    desktopBridge,
    // Translated at the call, so a button drawn after a change of language gets the new text.
    translate: (key) => api.t(key),
    language: () => api._languagePreferences.language,
    steamUser: () => identity.steamUser,
    googleUser: () => identity.googleUser,
    // `profileState` is assigned a few lines below, from a call that itself needs `views`. The
    // function delays the read until a picture is asked for, and `?.` covers a player whose
    // profile isn't loaded.
    profile: () => profileState.state?.profile,
    openWebPopup: webBridge.open,
    releaseDialogMarkup: () => api._authModal.releaseView(),
    restoreWebSplashView: parts.restoreWebSplashView,
  });

  // The same circle in the other direction: `gameplayStats` needs the profile state that comes out
  // of this call. The hook must therefore not fire before the statistics are assigned below.
  const profile = createProfile(api, parts, views, admin, () => gameplayStats.flush());
  const { profileState, helperProgress, writeQueue } = profile;

  /** Brings to the backend what has waited for the player's credential. */
  async function sendWhatWaits(): Promise<void> {
    // The queue goes first and the highscores wait for it. If the flush rejects, the highscores
    // aren't sent in this round and the error goes to the caller.
    await writeQueue.flush();
    await api._syncPendingHighscores();
  }

  // Shared by the sign-in flow and the remembered-session loader, so both work with the same
  // account session.
  const directAccount = createDirectAccountSession({
    identity,
    directAccess: api._directAccess,
    remembered,
    loadCachedUserState: profileState.loadCached,
  });

  const signIn = createGoogleSignInFlow({
    identity,
    directAccess: api._directAccess,
    directAccount,
    remembered,
    profileState,
    isDirectDistribution,
    isDesktopSignInPage: views.isDesktopSignInPageRequest,
    redirectDesktopSignIn: views.redirectDesktopSignInCredential,
    // Any missing link, be it the bridge, its `directAuth` or the method, gives undefined instead
    // of an exception. Because the function is async, an error thrown by the bridge becomes a
    // rejection that the flow can await.
    exchangeDirectCredential: async (credential) =>
      desktopBridge?.directAuth?.exchangeGoogleCredential?.(credential),
    loadCachedUserState: profileState.loadCached,
    updateUserChip,
    validateOnline,
    // The dialog and the menu are reached through `api` at the time of the sign-in. Their ports
    // need not be filled in while this flow is being built.
    returnFromAttractor: () => api._menuAttractor.returnAfterLogin(),
    closeAuthModal: () => api._authModal.close(),
    restoreFocus: () => windowController.restoreFocus(),
    settleAuthModal: (isSignedIn) => api._authModal.settle(isSignedIn),
    restoreFullscreen: windowController.tryRestoreFullscreen,
    ensureAuthView: () => api._authModal.ensureView(),
    renderDesktopAuthButton: views.renderDesktopAuthButton,
    syncProfile: profileState.syncToServer,
    flushQueue: sendWhatWaits,
    translate: (key) => api.t(key),
    warn: (message, error) => console.warn(message, error),
  });

  // Credentials that the desktop app receives go into the same `signIn.complete` as those from the
  // dialog, so both routes follow one set of rules.
  const credentialBridge = createDesktopGoogleCredentialBridge({
    desktopBridge,
    onCredential: signIn.complete,
    // Ends a cancelled sign-in as a whole: the dialog closes, the focus returns, and settling with
    // false tells whoever waits for the dialog that nobody signed in. Leaving that out could keep
    // them waiting.
    onCancelled() {
      api._authModal.close();
      windowController.restoreFocus();
      api._authModal.settle(false);
      windowController.tryRestoreFullscreen();
    },
  });
  // Needs `signIn`, so it comes after it. A credential that is already waiting arrives through a
  // promise, and so not before this function has finished building the services below.
  credentialBridge.start();

  // The classic mode's intro has a history of its own, apart from `helperProgress`. The two are
  // joined only in the reset operations at the end.
  const classicIntro = parts.createClassicIntroHistory({ persistentStore: api.persistentStore });
  // From here on the `flushStats` hook that was given to the profile has something to call.
  const gameplayStats = createGameplayStats(api, parts, profileState, admin);

  // Gets the same check, profile sync and `sendWhatWaits` as the sign-in flow, so a returning
  // player's waiting writes take the same route as those of a player who has just signed in.
  const rememberedSession = createRememberedSessionLoader({
    botRunner: api._botRunnerMode,
    isDesktopApp,
    isDirectDistribution,
    identity,
    remembered,
    desktopBridge,
    session,
    directAccount,
    isSteamActive: credentials.isSteamSessionActive,
    updateUserChip,
    validateOnline,
    syncProfile: profileState.syncToServer,
    loadProfile: profileState.loadFromServer,
    flushQueue: sendWhatWaits,
  });

  // Passes three gates in turn: a valid session or a completed dialog, a usable credential, and
  // the backend's consent. The first one that fails gives false, and the later ones aren't tried.
  async function authenticateVersusSession(returnFocusElement?: Element | null): Promise<boolean> {
    // The dialog opens only when the session isn't valid. Thanks to the short circuit, a player
    // with a valid session goes straight on to the credential.
    if (!credentials.isGoogleSessionValid() && !(await api.openAuthModal(returnFocusElement))) return false;
    // A credential that the backend has refused is renewed here: the check itself opens no sign-in.
    const { Authorization } = await backend
      .authHeader({ interactive: true })
      .catch(() => ({ Authorization: '' }));
    // A renewal that was given up and one that failed look the same here: the `catch` turns a
    // rejection into an empty header. Stopping now spares a check that would have no credential to
    // send.
    if (!Authorization) return false;
    return online.validate({ force: true });
  }

  return {
    _identity: identity,
    _authIdentitySession: session,
    _isSteamSessionActive: credentials.isSteamSessionActive,
    _isGoogleSessionValid: credentials.isGoogleSessionValid,
    _isGoogleCredentialUsable: credentials.isGoogleSessionValid,
    _removeStoredGoogleToken: session.removeStoredGoogleToken,
    _completeGoogleSignIn: signIn.complete,
    _desktopGoogleCredentialBridge: credentialBridge,
    _rememberedSessionLoader: rememberedSession,

    _authenticatedBackendClient: backend,
    _authenticatedJsonWrite: writeQueue.writeJson,
    _enqueueAuthWrite: writeQueue.enqueue,
    _flushAuthWriteQueue: writeQueue.flush,
    _readAuthWriteQueue: writeQueue.read,
    _writeAuthWriteQueue: writeQueue.write,

    _profileStateSession: profileState,
    _cacheUserState: profileState.cache,
    _loadCachedUserState: profileState.loadCached,
    _userStateCacheKey: profileState.cacheKey,
    _helperProgress: helperProgress,
    _hasSeenHelper: helperProgress.has,
    _markSeenHelper: helperProgress.mark,
    // Clears both histories together. If one were left out, `_hasSeenHelpersToReset` could still
    // answer true right after a reset.
    _resetSeenHelpers() {
      classicIntro.reset();
      helperProgress.reset();
    },
    // Either history is enough. The classic intro is asked only when the helpers have nothing to
    // reset.
    _hasSeenHelpersToReset: () => helperProgress.hasToReset() || classicIntro.hasSeen(),

    _validateVersusOnlineSession: validateOnline,
    _authenticateVersusSession: authenticateVersusSession,
    _invalidateVersusOnlineSession: online.invalidate,
    _isVersusOnlineAuthenticated: online.authenticated,
    _setVersusOnlineAuthState: online.setState,

    _adminPermissions: admin,
    _isAdminModeActive: admin.isModeActive,
    _isRealAdminUser: admin.isRealAdmin,
    _isCampaignEditor: admin.isAdmin,
    _canUseCampaignUnlockPreview: admin.isAdmin,

    _gameplayStats: gameplayStats,
    _accumulateGameplayStatsPlayTime: gameplayStats.accumulate,
    _recordGameplayStatsGameStart: gameplayStats.recordStart,
    _commitGameplayStatsFractions: gameplayStats.commit,
    _persistGameplayStatsPendingState: gameplayStats.persist,

    _authWindowController: windowController,
    _restoreAuthWindowFocus: windowController.restoreFocus,
    _tryRestoreFullscreenAfterAuth: windowController.tryRestoreFullscreen,
    _isLocalWebOrigin: webBridge.isLocalOrigin,
    _clearLocalWebAuth: webBridge.clear,
    _openLocalWebAuthWindow: webBridge.open,
    _canUseDirectLocalGoogleAuth: views.canUseDirectLocalGoogleAuth,
    _renderLocalWebAuthButton: views.renderLocalWebAuthButton,
    _renderDesktopAuthButton: views.renderDesktopAuthButton,
    _currentUserProfilePictureUrl: views.profilePictureUrl,
    _currentUserAvatarDisplayUrl: views.avatarDisplayUrl,
    _isDesktopSignInPageRequest: views.isDesktopSignInPageRequest,
    _restoreWebSplashOnBoot: views.restoreWebSplashOnBoot,

    _menuItemAvailability: createItemAvailability(api, admin),
  };
}
