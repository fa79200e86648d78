/*
 * Sets the contract between the navigation assembly and the rest of the game: the start screen,
 * settings, credits, rankings, community screens and menu music go out, and the listed ports come
 * in. Control passes both ways, since match resolution names `showStartScreen` and
 * `_attractorStop` from here, while navigation names `hideOverlay` and `hideGameoverImg` from
 * there. navigationCallsNames holds the operations that may be handed round before the assembly is
 * built. The screens, stores and slots are absent from it and have to be looked up when used.
 */
import type { MenuMusicSession } from '../../audio/menu-music-session';
import type { CommunitySlot } from '../../community/community-slot-types';
import type { GameSessionExit } from '../../game/outcome/game-exit';
import type { AdminEndgamePreview } from '../../menu/admin-endgame-preview-types';
import type { SharedBackHeaderAlignment } from '../../menu/back-header-alignment';
import type { CreditsScreen } from '../../menu/credits/credits-screen';
import type { ClientErrorLogController } from '../../menu/error-log/client-error-log-types';
import type { MenuRuntimeShell, ShowMenuOptions } from '../../menu/menu-runtime-shell';
import type { MenuAttractor } from '../../menu/title/menu-attractor';
import type {
  EloRankingsStore,
  RankingCursorController,
  RankingsRuntimeDomain,
  RankingsScreen,
} from '../../rankings/hall-of-fame/hall-of-fame-types';
import type { RuntimeDomainSlot } from '../../runtime/runtime-domain-slot';
import type { SettingsRuntimeDomain } from '../../settings/settings-runtime-domain';
import type { SettingsReturnTarget } from '../../settings/settings-screen-controller';
import type { GamePorts } from './game-ports';

/** What the navigation runtime gives to the rest of the game. */
export interface NavigationRuntimeAssembly {
  _adminEndgamePreview: AdminEndgamePreview;
  _alignVolverToChip: SharedBackHeaderAlignment['align'];
  /**
   * The three ATTRACTOR values are plain numbers in milliseconds by their suffix. Reading one
   * copies it, so a copy taken earlier does not follow a later change.
   */
  ATTRACTOR_DEMO_MS: number;
  ATTRACTOR_MAIN_IDLE_MS: number;
  ATTRACTOR_RANKINGS_MS: number;
  /**
   * This and the four other attractor operations are picked off MenuAttractor as separate
   * functions. Called through the ports, `this` would be the ports object, so a method that relies
   * on `this` must be bound before it is placed here.
   */
  _attractorReset: MenuAttractor['reset'];
  _attractorSchedule: MenuAttractor['schedule'];
  _attractorStop: MenuAttractor['stop'];
  _attractorTick: MenuAttractor['tick'];
  /**
   * Maps to `cancelPending` of CommunitySlot, apart from `closeOnlineScreen` (`close`) and
   * `_closeOnlineDetail` (`closeDetail`). These are three distinct operations on the slot, so do
   * not swap one for another.
   */
  _cancelPendingCommunityOpen: CommunitySlot['cancelPending'];
  clearMainMenuMusicTimer: MenuMusicSession['clear'];
  _clientErrorLog: ClientErrorLogController;
  closeCredits: () => void;
  _closeOnlineDetail: CommunitySlot['closeDetail'];
  closeOnlineScreen: CommunitySlot['close'];
  /**
   * The four operations from RankingsScreen are not in navigationCallsNames, although
   * `openCommunityRankings` is. Only the latter is meant to be held before the assembly exists.
   */
  closeRankings: RankingsScreen['closeRankings'];
  closeSettings: () => void;
  _communitySlot: CommunitySlot;
  _creditsScreen: CreditsScreen;
  _eloRankingsStore: EloRankingsStore;
  /**
   * Accepts a string only, so a caller with a null or unknown value must turn it into text first.
   * Match resolution names this port too.
   */
  escHtml: (text: string) => string;
  _gameSessionExit: GameSessionExit;
  hideStartScreen: () => void;
  _isAttractorMainMenuEligible: MenuAttractor['eligible'];
  _menuAttractor: MenuAttractor;
  _menuMusicSession: MenuMusicSession;
  _menuRuntimeShell: MenuRuntimeShell<void>;
  /**
   * `worldName` is `unknown`, so the implementation has to narrow it before using it as text, and
   * a caller may leave it out. The boolean comes back at once, not as a promise.
   */
  openCommunityRankings: (worldId: string, worldName?: unknown) => boolean;
  openCredits: () => void;
  openOnlineScreen: CommunitySlot['open'];
  openRankings: RankingsScreen['openRankings'];
  openRankingsAfterRecord: RankingsScreen['openRankingsAfterRecord'];
  openSettings: (returnTarget?: SettingsReturnTarget) => void;
  playMainMenuMusic: () => void;
  /**
   * Returns a string and not an element, so the caller has to put it into the page itself.
   */
  _qvLoadingBar: () => string;
  _rankingCursorController: RankingCursorController;
  _rankingsScreen: RankingsScreen;
  _refreshRankingCursor: RankingCursorController['refresh'];
  /**
   * Reached through two levels of RankingsRuntimeDomain, its `renderer` and then the method. The
   * matching `closeWorldScoresModal` belongs to match resolution, so drawing and closing world
   * scores sit in different assemblies.
   */
  renderWorldScores: RankingsRuntimeDomain['renderer']['renderWorldScores'];
  scheduleRankingsReturnToMenu: RankingsScreen['scheduleRankingsReturnToMenu'];
  /**
   * Holds a RuntimeDomainSlot around the settings domain, not the domain itself. Code that names
   * this port, such as the player session, must go through the slot to reach the settings.
   */
  _settingsSlot: RuntimeDomainSlot<SettingsRuntimeDomain>;
  _sharedBackHeaderAlignment: SharedBackHeaderAlignment;
  /**
   * The options may be left out, so a bare call is valid. Match resolution also calls on this
   * port, which makes a new required option a change for both assemblies.
   */
  showStartScreen: (options?: ShowMenuOptions) => void;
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

/** What it names of the game around it; it may read any port. */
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

/** The rest of the game, as it stands when it is asked. */
export type NavigationRuntimeAssemblyPorts = Omit<GamePorts, keyof NavigationRuntimeAssembly>;
