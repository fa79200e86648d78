/*
 * Gathers sign-in, profile, helper progress and menu operations into one flat interface whose
 * signatures come from the types that define them. Every import is type-only and vanishes at run
 * time, so this module can refer to GamePorts without loading anything; just the two name arrays
 * remain. The first array names operations and leaves out whole objects and flags, and the second
 * records what is used from outside. That second array does not narrow the ports type, which is
 * GamePorts without this interface's own keys, so the compiler won't notice when the array falls
 * behind the code.
 */
import type { AdminPermissionSession } from '../../auth/admin-permission-session';
import type { AuthIdentitySession } from '../../auth/auth-identity-session';
import type { AuthIdentityState } from '../../auth/auth-identity-state';
import type { AuthRuntimeDomain } from '../../auth/auth-runtime-domain';
import type { AuthWriteQueue } from '../../auth/auth-write-queue';
import type { AuthenticatedBackendClient } from '../../auth/authenticated-backend-client';
import type { DesktopGoogleCredentialBridge } from '../../auth/desktop-google-credential-bridge';
import type { AuthModalController } from '../../auth/dialog/auth-modal-controller';
import type { GoogleIdentityButton } from '../../auth/dialog/google-identity-button';
import type { ProfileStateSession } from '../../auth/profile-state-session';
import type { HelperProgress } from '../../game/launch/intros/helper-progress';
import type { MenuItemAvailability } from '../../menu/menu-item-availability';
import type { StartCarousel } from '../../menu/title/start-carousel-types';
import type { GameplayStatsRuntime } from '../../settings/statistics/gameplay-stats-runtime';
import type { AuthRuntimeComposition } from '../assemblies/identity/auth-runtime-composition';
import type { MenuSessionComposition } from '../assemblies/identity/menu-session-composition';
import type { GamePorts } from './game-ports';

/** What the user session gives to the rest of the game. */
export interface UserSessionRuntimeShell {
  _accumulateGameplayStatsPlayTime: AuthRuntimeComposition['_accumulateGameplayStatsPlayTime'];
  _adminPermissions: AdminPermissionSession;
  _authDomain: AuthRuntimeDomain;
  _authenticatedBackendClient: AuthenticatedBackendClient;
  /**
   * Comes from the same AuthWriteQueue type as _enqueueAuthWrite and _flushAuthWriteQueue. The
   * three belong on one instance: a flush on a second queue would know nothing of writes handed to
   * the first.
   */
  _authenticatedJsonWrite: AuthWriteQueue['writeJson'];
  _authenticateVersusSession: AuthRuntimeComposition['_authenticateVersusSession'];
  _authIdentitySession: AuthIdentitySession;
  /**
   * Narrowed to close and settle, so holders of this port can end the dialog but not open it.
   * Opening goes through openAuthModal, which is typed from the same controller.
   */
  _authModal: Pick<AuthModalController, 'close' | 'settle'>;
  _bindMainMenuActions: MenuSessionComposition['_bindMainMenuActions'];
  _bindSettingsSessionView: MenuSessionComposition['_bindSettingsSessionView'];
  /**
   * Not named in userCallsNames, and neither is _loadCachedUserState, while
   * _loadUserStateFromServer is. Code that relies on that list to hold operations early therefore
   * gets the server load but not these two.
   */
  _cacheUserState: ProfileStateSession['cache'];
  _cancelPublicNameEdit: MenuSessionComposition['_cancelPublicNameEdit'];
  /**
   * Has the signature of isAdmin, whereas _isAdminModeActive, _isLocalModerationUser and
   * _isRealAdminUser follow isModeActive, isLocalModerator and isRealAdmin. These are four
   * separate checks, so one must not be swapped for another because the names read alike.
   */
  _canUseCampaignUnlockPreview: AdminPermissionSession['isAdmin'];
  _canUseTestingShortcuts: MenuSessionComposition['_canUseTestingShortcuts'];
  /**
   * Stays outside userCallsNames, unlike _closeSettingsSignOutDialog just below, so it should be
   * reached only once the assembly exists.
   */
  _closeDesktopQuitDialog: MenuSessionComposition['_closeDesktopQuitDialog'];
  _closeSettingsSignOutDialog: MenuSessionComposition['_closeSettingsSignOutDialog'];
  _currentPublicName: MenuSessionComposition['_currentPublicName'];
  _currentUserAvatarDisplayUrl: AuthRuntimeComposition['_currentUserAvatarDisplayUrl'];
  _desktopGoogleCredentialBridge: DesktopGoogleCredentialBridge;
  _enqueueAuthWrite: AuthWriteQueue['enqueue'];
  _flushAuthWriteQueue: AuthWriteQueue['flush'];
  /**
   * The play-time and game-start ports for these statistics take their types from
   * AuthRuntimeComposition and not from this object, so look there for their parameters.
   */
  _gameplayStats: GameplayStatsRuntime;
  _getSettingsSignOutDialogSelection: MenuSessionComposition['_getSettingsSignOutDialogSelection'];
  _googleIdentityButton: GoogleIdentityButton;
  /**
   * One of four ports cut from HelperProgress, with hasToReset, mark and reset. A method held as a
   * loose function loses its receiver, so if the implementation uses this, the provider has to
   * bind or wrap it before handing it out. The same goes for the other ports typed from a single
   * method.
   */
  _hasSeenHelper: HelperProgress['has'];
  _hasSeenHelpersToReset: HelperProgress['hasToReset'];
  /**
   * The versus interaction lists this port among those it takes, so a change to the shape of
   * AuthIdentityState reaches that code as well.
   */
  _identity: AuthIdentityState;
  _initGoogle: GoogleIdentityButton['initialize'];
  _invalidateVersusOnlineSession: AuthRuntimeComposition['_invalidateVersusOnlineSession'];
  /**
   * A boolean to be read, not called. The is-ports around it are functions, and leaving off their
   * parentheses in a condition would test the function itself, which is always truthy.
   */
  IS_DESKTOP_APP: boolean;
  _isAdminModeActive: AdminPermissionSession['isModeActive'];
  _isDesktopSignInPageRequest: AuthRuntimeComposition['_isDesktopSignInPageRequest'];
  _isGoogleCredentialUsable: AuthRuntimeComposition['_isGoogleCredentialUsable'];
  _isGoogleSessionValid: AuthRuntimeComposition['_isGoogleSessionValid'];
  _isLocalModerationUser: AdminPermissionSession['isLocalModerator'];
  _isMainMenuScreenActive: MenuSessionComposition['_isMainMenuScreenActive'];
  _isRealAdminUser: AdminPermissionSession['isRealAdmin'];
  _isSteamSessionActive: AuthRuntimeComposition['_isSteamSessionActive'];
  /**
   * Shares its source type with _authenticateVersusSession, _invalidateVersusOnlineSession and
   * _validateVersusOnlineSession. Change the four together in AuthRuntimeComposition, since this
   * interface only repeats what is declared there.
   */
  _isVersusOnlineAuthenticated: AuthRuntimeComposition['_isVersusOnlineAuthenticated'];
  _loadCachedUserState: ProfileStateSession['loadCached'];
  _loadUserStateFromServer: ProfileStateSession['loadFromServer'];
  _markSeenHelper: HelperProgress['mark'];
  _menuItemAvailability: MenuItemAvailability;
  openAuthModal: AuthModalController['open'];
  _profilePublicName: MenuSessionComposition['_profilePublicName'];
  _profileStateSession: ProfileStateSession;
  /**
   * Typed through MenuSessionComposition, as is _userChipController, so the controller's own type
   * is named there and needs no import here.
   */
  _publicNameController: MenuSessionComposition['_publicNameController'];
  _recordGameplayStatsGameStart: AuthRuntimeComposition['_recordGameplayStatsGameStart'];
  _refreshModerationBadge: MenuSessionComposition['_refreshModerationBadge'];
  _releaseMainMenuActions: MenuSessionComposition['_releaseMainMenuActions'];
  _renderDesktopAuthButton: AuthRuntimeComposition['_renderDesktopAuthButton'];
  _resetSeenHelpers: HelperProgress['reset'];
  _restoreWebSplashOnBoot: AuthRuntimeComposition['_restoreWebSplashOnBoot'];
  _savePublicNameEdit: MenuSessionComposition['_savePublicNameEdit'];
  _setLevelEditorModerationBadge: MenuSessionComposition['_setLevelEditorModerationBadge'];
  _setPendingFriendRequestCount: MenuSessionComposition['_setPendingFriendRequestCount'];
  _setSettingsSignOutDialogSelection: MenuSessionComposition['_setSettingsSignOutDialogSelection'];
  _settingsSignOutDialogButtons: MenuSessionComposition['_settingsSignOutDialogButtons'];
  /**
   * The port and its type share one name, which is legal because property keys and type names do
   * not clash. The type describes the value held here directly.
   */
  StartCarousel: StartCarousel;
  _syncPlayMenuNotificationBadges: MenuSessionComposition['_syncPlayMenuNotificationBadges'];
  _updateCampaignEditorBtn: MenuSessionComposition['_updateCampaignEditorBtn'];
  updateSettingsSessionPanel: MenuSessionComposition['updateSettingsSessionPanel'];
  updateUserChip: MenuSessionComposition['updateUserChip'];
  _updateVersusModeBtn: MenuSessionComposition['_updateVersusModeBtn'];
  _userChipController: MenuSessionComposition['_userChipController'];
  _validateVersusOnlineSession: AuthRuntimeComposition['_validateVersusOnlineSession'];
}

/** Operations that others may hold before this assembly exists. */
export const userCallsNames = [
  '_accumulateGameplayStatsPlayTime',
  '_authenticateVersusSession',
  '_authenticatedJsonWrite',
  '_bindMainMenuActions',
  '_bindSettingsSessionView',
  '_canUseCampaignUnlockPreview',
  '_canUseTestingShortcuts',
  '_cancelPublicNameEdit',
  '_closeSettingsSignOutDialog',
  '_currentPublicName',
  '_currentUserAvatarDisplayUrl',
  '_enqueueAuthWrite',
  '_flushAuthWriteQueue',
  '_getSettingsSignOutDialogSelection',
  '_hasSeenHelper',
  '_hasSeenHelpersToReset',
  '_initGoogle',
  '_invalidateVersusOnlineSession',
  '_isAdminModeActive',
  '_isDesktopSignInPageRequest',
  '_isGoogleCredentialUsable',
  '_isGoogleSessionValid',
  '_isLocalModerationUser',
  '_isMainMenuScreenActive',
  '_isRealAdminUser',
  '_isSteamSessionActive',
  '_isVersusOnlineAuthenticated',
  '_loadUserStateFromServer',
  '_markSeenHelper',
  '_profilePublicName',
  '_recordGameplayStatsGameStart',
  '_refreshModerationBadge',
  '_releaseMainMenuActions',
  '_renderDesktopAuthButton',
  '_resetSeenHelpers',
  '_restoreWebSplashOnBoot',
  '_savePublicNameEdit',
  '_setLevelEditorModerationBadge',
  '_setPendingFriendRequestCount',
  '_setSettingsSignOutDialogSelection',
  '_settingsSignOutDialogButtons',
  '_syncPlayMenuNotificationBadges',
  '_updateCampaignEditorBtn',
  '_updateVersusModeBtn',
  '_validateVersusOnlineSession',
  'openAuthModal',
  'updateSettingsSessionPanel',
  'updateUserChip',
] as const satisfies readonly (keyof UserSessionRuntimeShell)[];

/** What it names of the game around it; it may read any port. */
export const sharedRuntimePortsForUserSessionRuntimeShell = [
  'ATTRACTOR_MAIN_IDLE_MS',
  'EDITOR_API',
  'ZUZeziz',
  '_attractorReset',
  '_attractorSchedule',
  '_attractorStop',
  '_attractorTick',
  '_botRunnerMode',
  '_campaignSession',
  '_cancelPendingCommunityOpen',
  '_classicUnlock',
  '_editorFetch',
  '_gameplayHelperSession',
  '_isAttractorMainMenuEligible',
  '_isBackActionKey',
  '_isOnlineFeatureAvailable',
  '_languagePreferences',
  '_runMode',
  '_runProgress',
  '_setNetworkAvailable',
  '_settingsSlot',
  '_webglRecovery',
  '_worldRunContent',
  'applyI18n',
  'cancelFrame',
  'cancelInterval',
  'clearMainMenuMusicTimer',
  'cancelTimeout',
  'crypto',
  'document',
  'enqueueMicrotask',
  'fetch',
  'getAudioCtx',
  'computedStyle',
  'isAppAudioActive',
  'persistentStore',
  'navigator',
  'performance',
  'playCampaignPracticeAdvanceSound',
  'playMainMenuMusic',
  'playMenuConfirmSound',
  'playMenuRuleSelectionSound',
  'requestFrame',
  'startInterval',
  'startTimeout',
  't',
  'window',
] as const satisfies readonly (keyof GamePorts)[];

/** The rest of the game, as it stands when it is asked. */
export type UserSessionRuntimeShellPorts = Omit<GamePorts, keyof UserSessionRuntimeShell>;
