import type { GameSessionExit } from '../../game/outcome/game-exit';
import type { GamePorts } from './game-ports';
import type { Unbuilt } from './unbuilt';

/** What the navigation runtime gives to the rest of the game. */
export interface NavigationRuntimeAssembly {
  _adminEndgamePreview: Unbuilt;
  _alignVolverToChip: Unbuilt;
  ATTRACTOR_DEMO_MS: Unbuilt;
  ATTRACTOR_MAIN_IDLE_MS: Unbuilt;
  ATTRACTOR_RANKINGS_MS: Unbuilt;
  _attractorReset: Unbuilt;
  _attractorSchedule: Unbuilt;
  _attractorStop: Unbuilt;
  _attractorTick: Unbuilt;
  _cancelPendingCommunityOpen: Unbuilt;
  clearMainMenuMusicTimer: Unbuilt;
  closeCredits: Unbuilt;
  _closeOnlineDetail: Unbuilt;
  closeOnlineScreen: Unbuilt;
  closeRankings: Unbuilt;
  closeSettings: Unbuilt;
  _communitySlot: Unbuilt;
  _creditsScreen: Unbuilt;
  _eloRankingsStore: Unbuilt;
  escHtml: Unbuilt;
  _gameSessionExit: GameSessionExit;
  hideStartScreen: Unbuilt;
  _isAttractorMainMenuEligible: Unbuilt;
  _menuAttractor: Unbuilt;
  _menuMusicSession: Unbuilt;
  _menuRuntimeShell: Unbuilt;
  openCommunityRankings: Unbuilt;
  openCredits: Unbuilt;
  openOnlineScreen: Unbuilt;
  openRankings: Unbuilt;
  openRankingsAfterRecord: Unbuilt;
  openSettings: Unbuilt;
  playMainMenuMusic: Unbuilt;
  _qvLoadingBar: Unbuilt;
  _rankingCursorController: Unbuilt;
  _rankingsScreen: Unbuilt;
  _refreshRankingCursor: Unbuilt;
  renderWorldScores: Unbuilt;
  scheduleRankingsReturnToMenu: Unbuilt;
  _settingsSlot: Unbuilt;
  _sharedBackHeaderAlignment: Unbuilt;
  showStartScreen: Unbuilt;
}

/** Operations that others may hold before this assembly exists. */
export const navigationCallsNames = [
  '_alignVolverToChip',
  '_attractorReset',
  '_attractorSchedule',
  '_attractorStop',
  '_attractorTick',
  '_cancelPendingCommunityOpen',
  '_closeOnlineDetail',
  '_isAttractorMainMenuEligible',
  '_refreshRankingCursor',
  '_qvLoadingBar',
  'clearMainMenuMusicTimer',
  'closeOnlineScreen',
  'closeSettings',
  'escHtml',
  'hideStartScreen',
  'openCommunityRankings',
  'openOnlineScreen',
  'openSettings',
  'playMainMenuMusic',
  'showStartScreen',
] as const satisfies readonly (keyof NavigationRuntimeAssembly)[];

/** What it takes from the shared port map. */
export const sharedRuntimePortsForNavigationRuntimeAssembly = [
  'EDITOR_API',
  'STATS_API',
  'StartCarousel',
  'ZUZeziz',
  'URL',
  '_abortExperienceRewardFlowForMatchEnd',
  '_abortSpecialIntroForMatchEnd',
  '_appAudio',
  '_bombDrought',
  '_bootPreloadIsActive',
  '_cacheUserState',
  '_campaignSession',
  '_cancelGameplayTransition',
  '_cancelJackpotSequenceForExit',
  '_cancelLevelIntro',
  '_cancelMissionDoneAnimations',
  '_clampEditorCols',
  '_clearBufferedMove',
  '_clearFloatingTexts',
  '_clearVersusInvasionState',
  '_clearVersusParasiteState',
  '_clearVersusQuickMessagesUI',
  '_clearVersusShrinkZoneAttackState',
  '_clearVersusWallAttackState',
  '_controllerInputState',
  '_coopMissionPlayerCards',
  '_cssAssetUrl',
  '_currentPublicName',
  '_currentUserAvatarDisplayUrl',
  '_deathmatchRunState',
  '_editorFetch',
  '_editorMode',
  '_finishTouchGameplayGesture',
  '_gamepadButtonEdge',
  '_gamepadButtonPressed',
  '_gameplayLeaderboard',
  '_gameplayModeViews',
  '_hasBlockingOverlayOpen',
  '_hideGamepadDisconnectDialog',
  '_horizontalMotionState',
  '_identity',
  '_inferno',
  '_infernoIntro',
  '_infernoVictoryView',
  '_inventoryState',
  '_isAdminModeActive',
  '_isBackActionKey',
  '_isGoogleCredentialUsable',
  '_isMainMenuScreenActive',
  '_isOnlineFeatureAvailable',
  '_isRealAdminUser',
  '_jackpotRuntimeState',
  '_languagePreferences',
  '_launchPreparedGameplay',
  '_levelCompletionState',
  '_levelDisplayName',
  '_loadCachedUserState',
  '_pauseSessionController',
  '_potionLevelCompletion',
  '_profileStateSession',
  '_releaseGameplayRenderer',
  '_releasePauseView',
  '_resetCards',
  '_resetCoopRuntime',
  '_resetGameplayInputState',
  '_resetLegendaryResonance',
  '_resetVersusMessAttackForLevel',
  '_runMode',
  '_setSocialGameplaySession',
  '_skullDeathSequence',
  '_stopFastDropHold',
  '_stopGameplayDemo',
  '_stopHeldMove',
  '_stopMouseFastDrop',
  '_survivalRun',
  '_versusAttackState',
  '_versusBoardSnapshot',
  '_versusHallucinations',
  '_versusMatchCaptureEffects',
  '_versusPieceRain',
  '_versusRandom',
  '_versusWorldShift',
  '_worldRunContent',
  'applyI18n',
  'blockAssetUrl',
  'cancelFrame',
  'clearCurrent',
  'cancelInterval',
  'cancelTimeout',
  'clientToBodyPoint',
  'document',
  'fetch',
  'getAudioCtx',
  'getCampaignMapWorlds',
  'hideGameoverImg',
  'hideLevelCompleteBanner',
  'hideOverlay',
  'isAppAudioActive',
  'localeForLang',
  'localizedContentText',
  'onResize',
  'performance',
  'playCampaignPracticeAdvanceSound',
  'playMenuConfirmSound',
  'playMenuRuleSelectionSound',
  'enqueueMicrotask',
  'rectToBodyRect',
  'requestFrame',
  'resetGrid',
  'resetScoreDisplay',
  'resetTimeWarningState',
  'startInterval',
  'startTimeout',
  'showPauseMenu',
  't',
  'tLabel',
  'window',
  'worldUiAsset',
] as const satisfies readonly (keyof GamePorts)[];

/** What it takes besides. */
export const localRuntimePortsForNavigationRuntimeAssembly = [
  'GAMEPAD_DEAD_ZONE',
  'HS_API',
  'globalWindow',
  '_runtimeShell',
  '_runtimeMusicRouting',
  '_settingsDisplayControls',
  'syncVersionLabels',
  'releaseStartCubes',
  'resumeStartCubes',
  '_decodedImageCache',
  '_gameplayIntroSlot',
  'blockPreviewMarkup',
  'brickPreviewMarkup',
  'lavaPreviewMarkup',
  'steelPreviewMarkup',
  '_blockVisuals',
  '_coopOwnerGlow',
  '_boardResetSlot',
  'communityAssetUrl',
  'communityBackgroundUrl',
  'communityMapUrl',
  '_startGameplayDemo',
  'previewCommunityCampaignEnding',
  'closeInventoryScreen',
  '_fetchCommunityRatingEligibility',
  '_fetchHighscoresTop',
  '_hasPlayedCommunityWorld',
  '_highscorePrompt',
  '_infernoVictoryFlow',
  '_isHighscoresCacheFresh',
  '_loadPublicProfileMap',
  '_postGameRankingTransition',
  '_rankingDuration',
  '_communityPlayTime',
  '_readHighscoresCache',
  '_readHighscoresCacheMeta',
  '_savePendingRating',
  'openRatingModal',
  'refreshHighscoresInBackground',
  '_levelActivation',
  'applySettings',
  'setDisplayMode',
  'setOnlineVisibility',
  '_worldUi',
  '_pauseViewController',
  '_gameplayStats',
  '_menuItemAvailability',
  '_publicNameController',
  '_userChipController',
  '_versusInterruptedGameSession',
  '_versusWorldLaunch',
  'openCampaignWorldsScreen',
  'levelSketchMarkup',
  'resetCampaignWorldsScreenState',
  'setLang',
  'setTipsEnabled',
  '_pauseSelect',
  '_releaseGameplayFrameSession',
  '_releaseMouseAimSessionView',
  '_resetAdminBotState',
  '_setDemoMode',
  '_setDemoPromptVisible',
  '_formatRankingDuration',
  '_formatSurvivalRankingDuration',
  '_isLastSubmittedHighscore',
  '_rankingDurationSeconds',
  '_clearVersusCardExchangeState',
  '_clearVersusInventoryExchangeState',
  '_dispatchGamepadKey',
  '_gamepadAxisDir',
  '_releaseGameplayStage',
  'showPracticeUpgradesDialog',
  'cancelPracticeUpgradesDialog',
  '_closePracticeUpgradeDialog',
  '_bindMainMenuActions',
  '_bindSettingsSessionView',
  '_cancelPublicNameEdit',
  '_closeSettingsSignOutDialog',
  '_isSteamSessionActive',
  '_loadUserStateFromServer',
  '_releaseMainMenuActions',
  '_resetSeenHelpers',
  '_savePublicNameEdit',
  '_syncPlayMenuNotificationBadges',
  'updateUserChip',
] as const satisfies readonly (keyof GamePorts)[];

export type NavigationRuntimeAssemblyPorts = Pick<
  GamePorts,
  | (typeof sharedRuntimePortsForNavigationRuntimeAssembly)[number]
  | (typeof localRuntimePortsForNavigationRuntimeAssembly)[number]
>;
