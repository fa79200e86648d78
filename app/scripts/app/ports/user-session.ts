import type { HelperProgress } from '../../game/launch/helper-progress';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the user session gives to the rest of the game. */
export interface UserSessionRuntimeShell {
  _accumulateGameplayStatsPlayTime: Unbuilt;
  _adminPermissions: Unbuilt;
  _authDomain: Unbuilt;
  _authenticatedBackendClient: Unbuilt;
  _authenticatedJsonWrite: Unbuilt;
  _authenticateVersusSession: Unbuilt;
  _authIdentitySession: Unbuilt;
  _bindMainMenuActions: Unbuilt;
  _bindSettingsSessionView: Unbuilt;
  _cacheUserState: Unbuilt;
  _cancelPublicNameEdit: Unbuilt;
  _canUseCampaignUnlockPreview: Unbuilt;
  _canUseTestingShortcuts: Unbuilt;
  _closeSettingsSignOutDialog: Unbuilt;
  _currentPublicName: Unbuilt;
  _currentUserAvatarDisplayUrl: Unbuilt;
  _desktopGoogleCredentialBridge: Unbuilt;
  _enqueueAuthWrite: Unbuilt;
  _flushAuthWriteQueue: Unbuilt;
  _gameplayStats: Unbuilt;
  _getSettingsSignOutDialogSelection: Unbuilt;
  _googleIdentityButton: Unbuilt;
  _hasSeenHelper: HelperProgress['has'];
  _hasSeenHelpersToReset: HelperProgress['hasToReset'];
  _identity: Unbuilt;
  _initGoogle: Unbuilt;
  _invalidateVersusOnlineSession: Unbuilt;
  IS_DESKTOP_APP: Unbuilt;
  _isAdminModeActive: Unbuilt;
  _isDesktopSignInRequest: Unbuilt;
  _isGoogleCredentialUsable: Unbuilt;
  _isGoogleSessionValid: Unbuilt;
  _isLocalModerationUser: Unbuilt;
  _isMainMenuScreenActive: Unbuilt;
  _isRealAdminUser: Unbuilt;
  _isSteamSessionActive: Unbuilt;
  _isVersusOnlineAuthenticated: Unbuilt;
  _loadCachedUserState: Unbuilt;
  _loadUserStateFromServer: Unbuilt;
  _markSeenHelper: HelperProgress['mark'];
  _menuItemAvailability: Unbuilt;
  openAuthModal: Unbuilt;
  _profilePublicName: Unbuilt;
  _profileStateSession: Unbuilt;
  _publicNameController: Unbuilt;
  _recordGameplayStatsGameStart: Unbuilt;
  _refreshModerationBadge: Unbuilt;
  _releaseMainMenuActions: Unbuilt;
  _renderDesktopAuthButton: Unbuilt;
  _resetSeenHelpers: HelperProgress['reset'];
  _restoreWebSplashOnBoot: Unbuilt;
  _savePublicNameEdit: Unbuilt;
  _setLevelEditorModerationBadge: Unbuilt;
  _setPendingFriendRequestCount: Unbuilt;
  _setSettingsSignOutDialogSelection: Unbuilt;
  _settingsSignOutDialogButtons: Unbuilt;
  StartCarousel: Unbuilt;
  _syncPlayMenuNotificationBadges: Unbuilt;
  _updateCampaignEditorBtn: Unbuilt;
  updateSettingsSessionPanel: Unbuilt;
  updateUserChip: Unbuilt;
  _updateVersusModeBtn: Unbuilt;
  _userChipController: Unbuilt;
  _validateVersusOnlineSession: Unbuilt;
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
  '_isDesktopSignInRequest',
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

/** What it takes from the shared port map. */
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
  'clearMainMenuMusicTimer',
  'cancelTimeout',
  'crypto',
  'document',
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

/** What it takes besides. */
export const localRuntimePortsForUserSessionRuntimeShell = [
  'PageBroadcastChannel',
  'windowStore',
  'ATTRACTOR_RANKINGS_MS',
  'MENU_KEY_NAV_COOLDOWN_MS',
  'USER_STATE_CACHE_PREFIX',
  'CAMPAIGN_EDITOR_EMAIL',
  'CAMPAIGN_EDITOR_STEAM_ID',
  'IS_QUORRAVEL_DIRECT',
  '_applyRemoteSettings',
  '_scheduleUserSettingsSave',
  'gameplayStatsCategory',
  '_editorAccess',
  '_editorTermsSession',
  '_menuNotificationBadges',
  'openInventoryScreen',
  '_isEscapeBackKey',
  '_isFullscreenActive',
  '_requestFullscreenRoot',
  '_communitySlot',
  '_eloRankingsStore',
  '_menuAttractor',
  '_menuMusicSession',
  '_rankingsScreen',
  'closeCredits',
  'closeRankings',
  'openCredits',
  'openRankings',
  'scheduleRankingsReturnToMenu',
  '_gameplayStats',
  'openCampaignWorldsScreen',
  'startSurvivalMode',
  'activateCampaignPracticePopoverAction',
  'campaignPracticeWorldSwitchDelta',
  'closeCampaignWorldsScreen',
  'isCampaignPracticeMode',
  'isCampaignWorldStartKey',
  'selectCampaignPracticeLevel',
  'selectCampaignPracticeWorld',
  'setCampaignPracticePopoverAction',
  'startCampaignPracticeLevelByNumberKey',
  'startSelectedCampaignWorld',
  'toggleCampaignUnlockAllPreview',
  '_applyEditorAccessPayload',
  '_applyEditorTermsStatus',
  '_buildCurrentAuthHeader',
  '_syncEditorAccessUi',
  'openWorldsScreen',
  'showImageModerationDialog',
  'submitClassicRecord',
  '_closeOnlineDetail',
  '_refreshRankingCursor',
  'openOnlineScreen',
  'openSettings',
  '_unlockLegendaryHunterIfComplete',
] as const satisfies readonly (keyof GamePorts)[];

export type UserSessionRuntimeShellPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForUserSessionRuntimeShell)[number]
  | (typeof localRuntimePortsForUserSessionRuntimeShell)[number]
>;
