/*
 * Builds the parts of identity that the player sees outside a game, from the sign-in dialog and
 * user chip to the sign-out and quit dialogs, and hands out their functions as one flat object.
 * The parts share state through the api object, above all api._identity, which sign-out changes in
 * place. The order of building matters: the chip's update goes into the sign-out flow, that flow
 * into the sign-out dialog, and the Google button's initialize into the sign-in dialog, whose open
 * then serves the menu actions. Ports wrapped in arrow functions are looked up at each call; those
 * passed directly must already exist when the composition is built.
 */
import { findDesktopBridge } from '../../../auth/desktop-bridge';
import {
  type AuthModalController,
  createAuthModalController,
} from '../../../auth/dialog/auth-modal-controller';
import {
  createGoogleIdentityButton,
  type GoogleIdentityButton,
} from '../../../auth/dialog/google-identity-button';
import { findGoogleIdentity } from '../../../auth/google-identity';
import {
  GOOGLE_CLIENT_ID,
  GOOGLE_GSI_SCRIPT_URL,
  GOOGLE_GSI_STATE_KEY,
} from '../../../auth/google-sign-in-settings';
import type { ProfileStateSession } from '../../../auth/profile-state-session';
import { createSignOutFlow } from '../../../auth/sign-out-flow';
import {
  createDesktopQuitController,
  type DesktopQuitController,
} from '../../../menu/desktop-quit-controller';
import {
  createMainMenuActionSession,
  type MainMenuActionSession,
} from '../../../menu/main-menu-action-session';
import type { MenuItemAvailability } from '../../../menu/menu-item-availability';
import type { MenuNotificationBadges } from '../../../menu/menu-notification-badges';
import { createUserChipController, type UserChipController } from '../../../menu/user-chip-controller';
import { createUserChipView, type UserChipIdentity } from '../../../menu/user-chip-view';
import { publishedLobby } from '../../../runtime/lobby-window';
import {
  createPublicNameController,
  type PublicNameController,
} from '../../../settings/public-name-controller';
import { bindSettingsSessionView } from '../../../settings/session-view';
import { createSignoutController, type SignoutController } from '../../../settings/signout-controller';
import type { UserSessionRuntimeShellPorts } from '../../ports/user-session';
import type { AuthRuntimeComposition } from './auth-runtime-composition';

/** The identity's own operations hide those of the same name from outside. */
export type MenuSessionPorts = Omit<UserSessionRuntimeShellPorts, keyof AuthRuntimeComposition> &
  AuthRuntimeComposition & { IS_DESKTOP_APP: boolean };

/** What the player sees of the identity outside a game. */
export interface MenuSessionComposition {
  /**
   * These four are the controllers themselves. Several members below are their methods, so both
   * routes act on the same state.
   */
  _authModal: AuthModalController;
  _googleIdentityButton: GoogleIdentityButton;
  _publicNameController: PublicNameController;
  _userChipController: UserChipController;

  openAuthModal: AuthModalController['open'];
  /** Doesn't settle the attempt. */
  _closeAuthModal: AuthModalController['close'];
  _ensureAuthView: AuthModalController['ensureView'];
  _releaseAuthModalViewOnly: AuthModalController['releaseView'];
  _initGoogle: GoogleIdentityButton['initialize'];

  /** For every change of identity, profile or language. */
  updateUserChip: UserChipController['update'];
  /** Does nothing while the settings screen is closed. */
  updateSettingsSessionPanel(): void;
  _bindSettingsSessionView(section: HTMLElement, options: { openStats(): void; signal: AbortSignal }): void;
  _profilePublicName: PublicNameController['profileName'];
  _currentPublicName: PublicNameController['currentName'];
  _savePublicNameEdit: PublicNameController['save'];
  _cancelPublicNameEdit: PublicNameController['cancel'];
  /**
   * This and the next member are the profile session's own functions, passed through unchanged.
   */
  _loadUserStateFromServer: ProfileStateSession['loadFromServer'];
  _syncProfileToServer: ProfileStateSession['syncToServer'];
  _settingsSignOutDialogButtons: SignoutController['buttons'];
  _getSettingsSignOutDialogSelection: SignoutController['getSelection'];
  _setSettingsSignOutDialogSelection: SignoutController['setSelection'];
  _closeSettingsSignOutDialog: SignoutController['close'];
  openDesktopQuitDialog: DesktopQuitController['open'];
  _closeDesktopQuitDialog: DesktopQuitController['close'];

  _bindMainMenuActions: MainMenuActionSession['bind'];
  _releaseMainMenuActions: MainMenuActionSession['release'];
  _isMainMenuScreenActive: MainMenuActionSession['isActive'];
  /**
   * Tied to admin mode: the very same function answers both questions, so a change to one changes
   * the other.
   */
  _canUseTestingShortcuts: AuthRuntimeComposition['_isAdminModeActive'];
  /**
   * Answered by the admin permissions, apart from the admin mode that decides about testing
   * shortcuts.
   */
  _isLocalModerationUser(): boolean;
  /**
   * From here on the members belong to the badge and menu item objects that api brings along; they
   * aren't built here.
   */
  _syncPlayMenuNotificationBadges: MenuNotificationBadges['sync'];
  _setPendingFriendRequestCount: MenuNotificationBadges['setFriendCount'];
  _setLevelEditorModerationBadge: MenuNotificationBadges['setModerationCount'];
  _refreshModerationBadge: MenuNotificationBadges['refreshModeration'];
  _syncMainMenuIconLayout: MenuItemAvailability['syncLayout'];
  _isMainMenuItemDisabled: MenuItemAvailability['isItemDisabled'];
  _updateCampaignEditorBtn: MenuItemAvailability['updateCampaignEditor'];
  _updatePracticeModeBtn: MenuItemAvailability['updatePractice'];
  _updateVersusModeBtn: MenuItemAvailability['updateMultiplayer'];
}

/** A Steam player counts as a Google user, too. */
function readChipIdentity(api: MenuSessionPorts): UserChipIdentity {
  // The derived fields are asked for only when googleUser is set. With googleUser null and
  // steamUser set, for example, the result has credentialUsable false, an empty avatarUrl and
  // steamSessionActive false, and none of the three api functions is called.
  const { googleUser, steamUser } = api._identity;
  const isSignedIn = googleUser !== null;
  return {
    googleUser,
    steamUser,
    credentialUsable: isSignedIn && api._isGoogleCredentialUsable(),
    avatarUrl: isSignedIn ? api._currentUserAvatarDisplayUrl() : '',
    steamSessionActive: isSignedIn && api._isSteamSessionActive(),
  };
}

/**
 * Users, profile state and online world go in as getters, so a sign-in or sign-out after
 * construction shows at the next call. The functions passed without a wrapper, such as adopt, lose
 * their object on the way and must not depend on `this`.
 */
function createNameController(api: MenuSessionPorts, updateSessionPanel: () => void): PublicNameController {
  return createPublicNameController({
    document: api.document,
    window: api.window,
    translate: (key) => api.t(key),
    isGoogleCredentialUsable: api._isGoogleCredentialUsable,
    getGoogleUser: () => api._identity.googleUser,
    getSteamUser: () => api._identity.steamUser,
    getProfileState: () => api._profileStateSession.state,
    adoptProfile: api._profileStateSession.adopt,
    getOnlineWorld: () => api._worldRunContent.onlineWorld,
    editorFetch: (url, options) => api._editorFetch(url, options),
    editorApi: api.EDITOR_API,
    profilePictureUrl: api._currentUserProfilePictureUrl,
    playSelectionSound: () => api.playMenuRuleSelectionSound(),
    // Without an open settings screen the slot is empty and the call does nothing.
    syncKeyboardFocus: () => api._settingsSlot.current?.navigation.syncKeyboardFocus(),
    updateSessionPanel,
  });
}

/**
 * Supplies the steps of a sign-out; createSignOutFlow decides their order. The function returned
 * is what the sign-out dialog later gets as signOutUser.
 */
function createSignOut(api: MenuSessionPorts, updateUserChip: () => void): () => void {
  return createSignOutFlow({
    persistentStore: api.persistentStore,
    // Does nothing if no lobby has been published or the published one has no withdraw.
    withdrawPresence: () => publishedLobby(api.window)?.withdraw?.(),
    commitStats: api._commitGameplayStatsFractions,
    persistStats: api._persistGameplayStatsPendingState,
    cancelPendingHelperSave: api._helperProgress.cancelPendingSave,
    userStateCacheKey: api._userStateCacheKey,
    // Gives an empty string once clearMemory has run, because googleUser is null by then. A step
    // that needs the player's id must therefore read it before that.
    currentSub: () => api._identity.googleUser?.sub ?? '',
    // Forgets the player in one synchronous run. Object.assign changes the shared _identity object
    // instead of replacing it, so whoever holds a reference to it sees the null user as well.
    // steamUser stays as it is, but readChipIdentity reports no Steam session once googleUser is
    // null.
    clearMemory() {
      Object.assign(api._identity, { googleUser: null, googleToken: null });
      api._directAccess.reset();
      api._profileStateSession.clear();
      api._editorAccess.clear();
      api._editorTermsSession.reset();
      api._eloRankingsStore.clear();
      // What an administrator had opened to look at is no longer open, nor is the boss whom this player has reached.
      Object.assign(api._campaignSession, { unlockAllPreview: false, infernoUnlockPending: false });
      api._legendaryCollection.clearAdminPreview();
    },
    readQueue: api._readAuthWriteQueue,
    writeQueue: api._writeAuthWriteQueue,
    removeStoredGoogleToken: api._removeStoredGoogleToken,
    // The bridge is looked up only if IS_QUORRAVEL_DIRECT is set. Otherwise, or if the bridge
    // lacks directAuth or signOut, the result is undefined and the flow has nothing to wait for
    // here.
    signOutDirect: () =>
      api.IS_QUORRAVEL_DIRECT ? findDesktopBridge(api.window)?.directAuth?.signOut?.() : undefined,
    // Keeps Google's library from signing the player straight back in on the next visit. Skipped
    // when the library isn't there.
    disableAutoSelect: () => findGoogleIdentity(api.window)?.disableAutoSelect(),
    setOnlineState: api._setVersusOnlineAuthState,
    updateUserChip,
  });
}

/**
 * Gives the quit dialog its hold on the menu's attractor, music and focus. Whether the menu is
 * active comes in as a parameter, since only the menu action session knows it.
 */
function createQuitController(api: MenuSessionPorts, isMenuActive: () => boolean): DesktopQuitController {
  return createDesktopQuitController({
    document: api.document,
    requestFrame: api.requestFrame,
    // Asked anew each time. Outside the desktop app the first test already fails, and the menu
    // isn't consulted.
    isEligible: () => api.IS_DESKTOP_APP && isMenuActive(),
    isAttractorEligible: () => api._isAttractorMainMenuEligible(),
    stopAttractor: () => api._attractorStop(),
    scheduleAttractor: (delay, callback) => api._attractorSchedule(delay, callback),
    attractorIdleMs: api.ATTRACTOR_MAIN_IDLE_MS,
    attractorTick: () => api._attractorTick(),
    hasMusicTimer: () => api._menuMusicSession.hasTimer(),
    clearMainMenuMusicTimer: () => api.clearMainMenuMusicTimer(),
    playMainMenuMusic: () => api.playMainMenuMusic(),
    isAppAudioActive: () => api.isAppAudioActive(),
    getAudioCtx: () => api.getAudioCtx(),
    // If pause throws, the error is dropped, so the step of the controller that asked for silence
    // still goes on.
    pauseMusic() {
      try {
        api.ZUZeziz.pause();
      } catch {}
    },
    resumeMusic: () => api.ZUZeziz.resume(),
    applyI18n: () => api.applyI18n(),
    isEscapeBackKey: (event) => api._isEscapeBackKey(event),
    // Without the desktop bridge on the window, or without quitApp on it, this does nothing.
    quitApp: () => api.window.QuorravelDesktop?.quitApp?.(),
    focusMenuAfterReturn: () => api.window._focusMainMenuAfterReturn?.(),
  });
}

/**
 * Building has effects of its own: it binds the main menu's actions and queues the restoring of
 * the remembered session. A second call would do both again, with a second set of controllers.
 */
export function createMenuSessionComposition(api: MenuSessionPorts): MenuSessionComposition {
  // The menu items and badges are taken out of api here, and their functions are passed on
  // directly below, so both objects must be complete before this call.
  const { document, _menuItemAvailability: items, _menuNotificationBadges: badges } = api;
  const translate = (key: string): string => api.t(key);
  // Stricter than asking for a googleUser: a player whose credential is no longer usable counts as
  // signed out in the settings panel.
  const isSignedIn = () => api._identity.googleUser !== null && api._isGoogleCredentialUsable();
  // The name controller, the chip and the settings handlers share this one function, so a change
  // in any of them refreshes the same panel.
  const updateSettingsSessionPanel = () => api._settingsSlot.current?.updateSessionPanel();

  const publicName = createNameController(api, updateSettingsSessionPanel);

  // Its update reaches beyond the chip: the hooks cover the lobby, the community, the menu
  // buttons, the moderation badge, editor access and the settings panel. Whoever changes the
  // identity without calling update leaves these behind.
  const userChip = createUserChipController({
    refreshRankingCursor: () => api._refreshRankingCursor(),
    syncLobbySession: () => publishedLobby(api.window)?.syncSession?.(),
    refreshCommunity: () => api._communitySlot.refreshReader(),
    updateVersusButton: items.updateMultiplayer,
    // Passed as a factory, which leaves it to the controller when the view is created.
    createView: () =>
      createUserChipView({ document, translate, setMenuItemVisible: items.setDynamicItemVisible }),
    // A fresh snapshot for each request, so the chip doesn't go on showing a player who has signed
    // out since.
    identity: () => readChipIdentity(api),
    updatePracticeButton: items.updatePractice,
    updateCampaignEditorButton: items.updateCampaignEditor,
    refreshModerationBadge: badges.refreshModeration,
    setModerationBadge: badges.setModerationCount,
    // This and the next hook repeat what clearMemory does on sign-out. As the flow is also given
    // the chip's update, both may run twice in one sign-out and must bear it.
    clearEditorAccess: () => api._editorAccess.clear(),
    resetEditorTerms: () => api._editorTermsSession.reset(),
    syncEditorAccessUi: () => api._syncEditorAccessUi(),
    updateSettingsSessionPanel,
  });

  // Not now: it may ask for the chip at once, and this composition isn't published yet.
  api.enqueueMicrotask(() => void api._rememberedSessionLoader.restore());

  // Must come after the chip, whose update it takes.
  const signOutUser = createSignOut(api, userChip.update);

  // Built before the dialog, which receives its initialize. A credential from Google goes to
  // api._completeGoogleSignIn, not through the dialog.
  const googleButton = createGoogleIdentityButton({
    window: api.window,
    document,
    clientId: GOOGLE_CLIENT_ID,
    scriptUrl: GOOGLE_GSI_SCRIPT_URL,
    stateKey: GOOGLE_GSI_STATE_KEY,
    isDesktopApp: api.IS_DESKTOP_APP,
    renderDesktopAuthButton: api._renderDesktopAuthButton,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    onCredential: api._completeGoogleSignIn,
  });
  // Uses the same state key as the Google button above. The two must stay equal, or the dialog and
  // the button would no longer refer to the same state.
  const authModal = createAuthModalController({
    window: api.window,
    document,
    stateKey: GOOGLE_GSI_STATE_KEY,
    stopAttractor: () => api._attractorStop(),
    resetAttractor: () => api._attractorReset(),
    applyI18n: () => api.applyI18n(),
    translate,
    rememberFocus: api._authWindowController.remember,
    restoreFocus: api._restoreAuthWindowFocus,
    tryRestoreFullscreen: api._tryRestoreFullscreenAfterAuth,
    isDesktopApp: api.IS_DESKTOP_APP,
    isLocalWebOrigin: api._isLocalWebOrigin,
    canUseDirectLocalGoogleAuth: api._canUseDirectLocalGoogleAuth,
    initGoogle: googleButton.initialize,
    openLocalWebAuthWindow: api._openLocalWebAuthWindow,
    renderLocalWebAuthButton: api._renderLocalWebAuthButton,
    clearLocalWebAuth: api._clearLocalWebAuth,
    // Read at each call, so a change of language needs no new dialog.
    language: () => api._languagePreferences.language,
  });
  // The default is worked out at each call, so without an argument the dialog gets whatever
  // element has the focus at that moment. An explicit null isn't replaced and goes through as
  // null.
  const openAuthModal: AuthModalController['open'] = (element = document.activeElement) =>
    authModal.open(element);

  const menuActions = createMainMenuActionSession({
    document,
    hasSteamSession: api._isSteamSessionActive,
    hasGoogleSession: api._isGoogleSessionValid,
    openAuth: openAuthModal,
  });
  // Binds at once, so the menu has its actions without anyone calling _bindMainMenuActions. That
  // member and _releaseMainMenuActions are there for letting go and binding again later.
  menuActions.bind();

  // Stands between the settings panel and the actual sign-out: the panel is given this
  // controller's open, and only the controller holds signOutUser.
  const signOut = createSignoutController({
    document,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    isSteamSessionActive: api._isSteamSessionActive,
    getGoogleUser: () => api._identity.googleUser,
    isGoogleCredentialUsable: api._isGoogleCredentialUsable,
    applyI18n: () => api.applyI18n(),
    signOutUser,
  });
  // Comes after the menu actions because it needs their isActive.
  const quit = createQuitController(api, menuActions.isActive);

  // Functions taken from the controllers are handed out without their object, so a controller
  // method that relied on `this` would break here.
  return {
    _authModal: authModal,
    _googleIdentityButton: googleButton,
    _publicNameController: publicName,
    _userChipController: userChip,

    openAuthModal,
    _closeAuthModal: authModal.close,
    _ensureAuthView: authModal.ensureView,
    _releaseAuthModalViewOnly: authModal.releaseView,
    _initGoogle: googleButton.initialize,

    updateUserChip: userChip.update,
    updateSettingsSessionPanel,
    // Joins the sign-in state, the sign-in and sign-out dialogs and the name editor into the
    // handlers of one panel. The caller adds just openStats and the signal, which is passed on to
    // the binding. As signOut is the dialog's open, pressing it doesn't run the sign-out flow
    // directly.
    _bindSettingsSessionView(section, { openStats, signal }) {
      const handlers = {
        signedIn: isSignedIn,
        openStats,
        openAuth: openAuthModal,
        update: updateSettingsSessionPanel,
        signOut: signOut.open,
        beginNameEdit: publicName.begin,
        saveName: publicName.save,
        cancelName: publicName.cancel,
        bindNameInput: publicName.bindInput,
      };
      bindSettingsSessionView(section, handlers, signal);
    },
    _profilePublicName: publicName.profileName,
    _currentPublicName: publicName.currentName,
    _savePublicNameEdit: publicName.save,
    _cancelPublicNameEdit: publicName.cancel,
    _loadUserStateFromServer: api._profileStateSession.loadFromServer,
    _syncProfileToServer: api._profileStateSession.syncToServer,
    _settingsSignOutDialogButtons: signOut.buttons,
    _getSettingsSignOutDialogSelection: signOut.getSelection,
    _setSettingsSignOutDialogSelection: signOut.setSelection,
    _closeSettingsSignOutDialog: signOut.close,
    openDesktopQuitDialog: quit.open,
    _closeDesktopQuitDialog: quit.close,

    _bindMainMenuActions: menuActions.bind,
    _releaseMainMenuActions: menuActions.release,
    _isMainMenuScreenActive: menuActions.isActive,
    _canUseTestingShortcuts: api._isAdminModeActive,
    _isLocalModerationUser: api._adminPermissions.isLocalModerator,
    _syncPlayMenuNotificationBadges: badges.sync,
    _setPendingFriendRequestCount: badges.setFriendCount,
    _setLevelEditorModerationBadge: badges.setModerationCount,
    _refreshModerationBadge: badges.refreshModeration,
    _syncMainMenuIconLayout: items.syncLayout,
    _isMainMenuItemDisabled: items.isItemDisabled,
    _updateCampaignEditorBtn: items.updateCampaignEditor,
    _updatePracticeModeBtn: items.updatePractice,
    _updateVersusModeBtn: items.updateMultiplayer,
  };
}
