/*
 * Builds the session half of the game in stages over one port object that grows as it goes: the
 * desktop flag, the auth domain, the auth composition, the menu composition and last the start
 * carousel. Each stage gets the same object, so a callback given to an early stage can reach a
 * member that a later one adds, as sign-in and menu need each other. This holds only while such
 * callbacks look the member up when called, and are not called before it exists. The result is a
 * flat list of members picked from the stages.
 */
import { getAchievementRuntime } from '../../../achievements/achievement-service';
import { type AuthRuntimeDomain, createAuthRuntimeDomain } from '../../../auth/auth-runtime-domain';
import { findDesktopBridge } from '../../../auth/desktop-bridge';
import { GOOGLE_CLIENT_ID } from '../../../auth/google-sign-in-settings';
import { createClassicIntroHistory } from '../../../classic/intro-history';
import { createLazyClassicScreen } from '../../../classic/lazy-classic-screen';
import { restoreWebSplashView } from '../../../menu/title/splash-prompt-view';
import { createStartCarousel } from '../../../menu/title/start-carousel';
import type { StartCarouselDeps } from '../../../menu/title/start-carousel-types';
import { rememberPersonalBest } from '../../../rankings/personal-bests';
import { createGrowingPorts } from '../../../runtime/growing-ports';
import { createGameplayStatsRuntime } from '../../../settings/statistics/gameplay-stats-runtime';
import type { UserSessionRuntimeShell, UserSessionRuntimeShellPorts } from '../../ports/user-session';
import { type AuthRuntimeComposition, createAuthRuntimeComposition } from './auth-runtime-composition';
import type { AuthRuntimeParts } from './auth-runtime-parts';
import { createMenuSessionComposition, type MenuSessionComposition } from './menu-session-composition';

/** Everything from outside and everything of this shell. */
type SessionPorts = Omit<
  UserSessionRuntimeShellPorts,
  keyof AuthRuntimeComposition | keyof MenuSessionComposition
> &
  AuthRuntimeComposition &
  MenuSessionComposition &
  Pick<UserSessionRuntimeShell, 'IS_DESKTOP_APP' | 'StartCarousel' | '_authDomain'>;

/**
 * Goes to the auth composition as an argument, so that composition receives these functions from
 * its caller along with the ports.
 */
const AUTH_PARTS: AuthRuntimeParts = {
  createClassicIntroHistory,
  createGameplayStatsRuntime,
  getAchievementRuntime,
  rememberPersonalBest,
  restoreWebSplashView,
};

/**
 * Runs before the auth and menu compositions exist. The plain values are copied here and must
 * already be on the ports, while the actions are arrows that look their target up at each call.
 * Writing "initGoogle: api._initGoogle" would read the member before it had been added.
 */
function createDomain(api: SessionPorts): AuthRuntimeDomain {
  // Looked up at each use and not kept. With no bridge, or a bridge that lacks the method, the
  // optional calls below give undefined instead of throwing.
  const desktop = () => findDesktopBridge(api.window);
  return createAuthRuntimeDomain({
    window: api.window,
    document: api.document,
    navigator: api.navigator,
    crypto: api.crypto,
    // The request function is replaced while the game runs.
    fetch: (...request) => api.fetch(...request),
    persistentStore: api.persistentStore,
    windowStore: api.windowStore,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    PageBroadcastChannel: api.PageBroadcastChannel,
    googleClientId: GOOGLE_CLIENT_ID,
    editorApi: api.EDITOR_API,
    isDesktopApp: api.IS_DESKTOP_APP,
    isDirectDistribution: api.IS_QUORRAVEL_DIRECT,
    directAccess: api._directAccess,
    // Read at each call, so a change of language is followed without rebuilding the domain.
    language: () => api._languagePreferences.language || 'en',
    actions: {
      isSteamActive: () => api._isSteamSessionActive(),
      isGoogleValid: () => api._isGoogleSessionValid(),
      initGoogle: () => api._initGoogle(),
      openAuthModal: () => api.openAuthModal(),
      updateUserChip: () => api.updateUserChip(),
      loadCachedUserState: () => api._loadCachedUserState(),
      clearProfileState: () => api._profileStateSession.clear(),
      isFullscreenActive: () => api._isFullscreenActive(),
      requestFullscreenRoot: () => api._requestFullscreenRoot(),
      isOnlineAvailable: () => api._isOnlineFeatureAvailable(),
      updateModeButton: () => api._updateVersusModeBtn(),
      fetchEditor: (...request) => api._editorFetch(...request),
      // Only the loss of the network is reported by this route. Nothing here sets it back to
      // available.
      onNetworkFailure: () => api._setNetworkAvailable(false),
      getSteamTicket: () => desktop()?.steam?.getSteamAuthTicket?.(),
      directAccessToken: () => desktop()?.directAuth?.getAccessToken?.(),
      refreshDirectAccessToken: () => desktop()?.directAuth?.refreshAccessToken?.(),
      // The access is marked as refused before the chip is updated, so the chip is drawn from the
      // new state. Only an interactive request goes on to open the sign-in dialog, and it waits
      // for that. A background request ends after the chip.
      async onDirectUnauthorized({ interactive }) {
        api._directAccess.unauthorized();
        api.updateUserChip();
        if (interactive) await api.openAuthModal();
      },
      completeGoogleSignIn: (credential) => api._completeGoogleSignIn(credential),
      // The dialog is closed and the focus given back before the modal is settled with false, and
      // fullscreen is tried only after that. Keep the order, as whatever settling sets off then
      // finds the dialog already gone.
      cancelWebAuth() {
        api._closeAuthModal();
        api._restoreAuthWindowFocus();
        api._authModal.settle(false);
        api._tryRestoreFullscreenAfterAuth();
      },
    },
  });
}

/** The menu's selection reads a few things under names of its own. */
function carouselPorts(api: SessionPorts): StartCarouselDeps {
  // The ports become the prototype, so whatever is not named below is read straight through to
  // them. The descriptors carry the getters over as getters. A spread or Object.assign would call
  // each one once and freeze its value. They have no setter, so assigning to one of them throws in
  // module code.
  return Object.create(
    api,
    Object.getOwnPropertyDescriptors({
      createClassicScreen: createLazyClassicScreen,
      fetchClassicLevels: (...request: Parameters<typeof api._editorFetch>) => api._editorFetch(...request),
      recordClassicPlayTime: (seconds: number) => api._gameplayStats.addExternalSeconds('classic', seconds),
      // All three conditions must hold, and practice mode alone is enough to rule it out. The
      // permission is asked for last, and only if the preview is switched on.
      isCampaignAdminSelection: () =>
        !api.isCampaignPracticeMode() &&
        api._campaignSession.unlockAllPreview &&
        api._canUseCampaignUnlockPreview(),
      language: () => api._languagePreferences.language || 'en',
      get _campaignPracticePopoverActionIdx() {
        return api._campaignSession.practicePopoverActionIdx;
      },
      get _campaignWorldAllowBack() {
        return api._campaignSession.allowBack;
      },
      get _editorAccessState() {
        return api._editorAccess.state;
      },
      // The identity starts with null, and a remembered player arrives in a later microtask. A
      // copy taken while the carousel is built would stay null.
      get _googleUser() {
        return api._identity.googleUser;
      },
      get _onlineDetailState() {
        return api._communitySlot.detailState;
      },
      get _rankingsFromAttractor() {
        return api._menuAttractor.fromRankings;
      },
      get _rankingsReturnTimer() {
        return api._rankingsScreen.returnTimer;
      },
    }),
  );
}

/** Joins everything that depends on who the player is, from the sign-in to the main menu. */
export function createUserSessionRuntimeShell(
  outside: UserSessionRuntimeShellPorts,
): UserSessionRuntimeShell {
  // Starts from the outside ports. Each call of add puts new members on the same object and hands
  // them back with their types, so the stages below must stay in order.
  const { ports: api, add } = createGrowingPorts<SessionPorts>(outside);

  // Only the literal true counts. A bridge with the value 1 gives false, and so does no bridge at
  // all, since undefined is not true. It has to be added first because the auth domain copies the
  // flag when it is created.
  const { IS_DESKTOP_APP } = add({
    IS_DESKTOP_APP: findDesktopBridge(outside.window)?.isQuorravelDesktop === true,
  });
  const { _authDomain } = add({ _authDomain: createDomain(api) });
  const auth = add(createAuthRuntimeComposition(api, AUTH_PARTS));
  // Comes after the auth composition, so the members of the identity are on the ports when the
  // menu is put together.
  const menu = add(createMenuSessionComposition(api));
  // Built last of the stages, when the auth and menu members can already be read through the
  // prototype.
  const { StartCarousel } = add({ StartCarousel: createStartCarousel(carouselPorts(api)) });

  // The identity may have changed them before there was a selection.
  menu._updatePracticeModeBtn();
  menu._updateVersusModeBtn();

  // Written out name by name, so that helpers which the compositions share through the ports don't
  // leak out. A new member of the contract has to be listed here too, as the test compares the two
  // sets of names. The functions are handed out as they are at this moment, so a later replacement
  // on the ports would not reach the holders of this object.
  return {
    IS_DESKTOP_APP,
    StartCarousel,
    _authDomain,
    _identity: auth._identity,
    _authIdentitySession: auth._authIdentitySession,
    _authenticatedBackendClient: auth._authenticatedBackendClient,
    _adminPermissions: auth._adminPermissions,
    _profileStateSession: auth._profileStateSession,
    _cacheUserState: auth._cacheUserState,
    _loadCachedUserState: auth._loadCachedUserState,
    _menuItemAvailability: auth._menuItemAvailability,
    _gameplayStats: auth._gameplayStats,
    _desktopGoogleCredentialBridge: auth._desktopGoogleCredentialBridge,
    _googleIdentityButton: menu._googleIdentityButton,
    _publicNameController: menu._publicNameController,
    _userChipController: menu._userChipController,

    _bindMainMenuActions: menu._bindMainMenuActions,
    _bindSettingsSessionView: menu._bindSettingsSessionView,
    _canUseTestingShortcuts: menu._canUseTestingShortcuts,
    _cancelPublicNameEdit: menu._cancelPublicNameEdit,
    _authModal: menu._authModal,
    _closeDesktopQuitDialog: menu._closeDesktopQuitDialog,
    _closeSettingsSignOutDialog: menu._closeSettingsSignOutDialog,
    _currentPublicName: menu._currentPublicName,
    _getSettingsSignOutDialogSelection: menu._getSettingsSignOutDialogSelection,
    _initGoogle: menu._initGoogle,
    _isLocalModerationUser: menu._isLocalModerationUser,
    _isMainMenuScreenActive: menu._isMainMenuScreenActive,
    _loadUserStateFromServer: menu._loadUserStateFromServer,
    _profilePublicName: menu._profilePublicName,
    _refreshModerationBadge: menu._refreshModerationBadge,
    _releaseMainMenuActions: menu._releaseMainMenuActions,
    _savePublicNameEdit: menu._savePublicNameEdit,
    _setLevelEditorModerationBadge: menu._setLevelEditorModerationBadge,
    _setPendingFriendRequestCount: menu._setPendingFriendRequestCount,
    _setSettingsSignOutDialogSelection: menu._setSettingsSignOutDialogSelection,
    _settingsSignOutDialogButtons: menu._settingsSignOutDialogButtons,
    _syncPlayMenuNotificationBadges: menu._syncPlayMenuNotificationBadges,
    _updateCampaignEditorBtn: menu._updateCampaignEditorBtn,
    _updateVersusModeBtn: menu._updateVersusModeBtn,
    openAuthModal: menu.openAuthModal,
    updateSettingsSessionPanel: menu.updateSettingsSessionPanel,
    updateUserChip: menu.updateUserChip,

    _accumulateGameplayStatsPlayTime: auth._accumulateGameplayStatsPlayTime,
    _authenticateVersusSession: auth._authenticateVersusSession,
    _authenticatedJsonWrite: auth._authenticatedJsonWrite,
    _canUseCampaignUnlockPreview: auth._canUseCampaignUnlockPreview,
    _currentUserAvatarDisplayUrl: auth._currentUserAvatarDisplayUrl,
    _enqueueAuthWrite: auth._enqueueAuthWrite,
    _flushAuthWriteQueue: auth._flushAuthWriteQueue,
    _hasSeenHelper: auth._hasSeenHelper,
    _hasSeenHelpersToReset: auth._hasSeenHelpersToReset,
    _invalidateVersusOnlineSession: auth._invalidateVersusOnlineSession,
    _isAdminModeActive: auth._isAdminModeActive,
    _isDesktopSignInPageRequest: auth._isDesktopSignInPageRequest,
    _isGoogleCredentialUsable: auth._isGoogleCredentialUsable,
    _isGoogleSessionValid: auth._isGoogleSessionValid,
    _isRealAdminUser: auth._isRealAdminUser,
    _isSteamSessionActive: auth._isSteamSessionActive,
    _isVersusOnlineAuthenticated: auth._isVersusOnlineAuthenticated,
    _markSeenHelper: auth._markSeenHelper,
    _recordGameplayStatsGameStart: auth._recordGameplayStatsGameStart,
    _renderDesktopAuthButton: auth._renderDesktopAuthButton,
    _resetSeenHelpers: auth._resetSeenHelpers,
    _restoreWebSplashOnBoot: auth._restoreWebSplashOnBoot,
    _validateVersusOnlineSession: auth._validateVersusOnlineSession,
  };
}
