/*
 * Builds what surrounds a game, from the social screens, attract cycle and settings to the game
 * exit, menu shell and menu music, and returns it under the names of its contract. The pieces
 * depend on each other in circles, which arrows, a getter and a hoisted function break by reading
 * their target when used. So the order of construction counts: social before the attractor, both
 * before the settings and the exit, and the menu shell before the return to the menu. A game ends
 * through showStartScreen, which winds up the inferno, then shows the menu shell, which has the
 * game exit clear the rest.
 */
import { createMenuMusicSession } from '../../../audio/menu-music-session';
import { createInfernoMenuReturnRuntime } from '../../../inferno/ending/menu-return';
import { createAdminEndgamePreview } from '../../../menu/admin-endgame-preview';
import { findStartScreen, isStartScreenShown } from '../../../menu/child-screens';
import { copyText } from '../../../menu/copy-text';
import { createClientErrorLogController } from '../../../menu/error-log/client-error-log';
import { releaseMainMenuView } from '../../../menu/main-menu-view';
import { renderMenuNetworkAvailability } from '../../../menu/menu-network-view';
import { createMenuRuntimeShell, type ShowMenuOptions } from '../../../menu/menu-runtime-shell';
import { createPlayerStatisticsSource } from '../../../menu/player-statistics-source';
import { createMenuAttractor, type MenuAttractor } from '../../../menu/title/menu-attractor';
import { releaseSplashPromptView } from '../../../menu/title/splash-prompt-view';
import { createDeferredDomainCalls } from '../../../runtime/deferred-domain-calls';
import { extendPorts } from '../../../runtime/extend-ports';
import { onlineFriendsVisible } from '../../../runtime/lobby-window';
import { createRuntimeDomainSlot } from '../../../runtime/runtime-domain-slot';
import { createSettingsRuntimeDomain } from '../../../settings/settings-runtime-domain';
import { createSettingsRuntimePorts } from '../../../settings/settings-runtime-ports';
import type {
  NavigationRuntimeAssembly,
  NavigationRuntimeAssemblyPorts,
} from '../../ports/navigation-runtime';
import { createNavigationGameExit } from './navigation-game-exit';
import { createSocialRuntimeComposition, type SocialRuntimeComposition } from './social-runtime-composition';

type Api = NavigationRuntimeAssemblyPorts;

/**
 * The const assertion keeps the names as literals, from which the type of the deferred calls is
 * taken, and satisfies rejects a name that the social composition doesn't have. A name listed here
 * reaches the result through socialCalls and needs no line of its own in the returned object.
 */
const socialCallsNames = [
  '_alignVolverToChip',
  '_cancelPendingCommunityOpen',
  '_closeOnlineDetail',
  '_refreshRankingCursor',
  '_qvLoadingBar',
  'closeOnlineScreen',
  'escHtml',
  'openCommunityRankings',
  'openOnlineScreen',
] as const satisfies readonly (keyof SocialRuntimeComposition)[];

/** A game runs, waits, or is about to appear; or the trailer leads through the screens. */
function isGameplayActive({ _runMode: mode, window, document }: Api): boolean {
  const isPlayed =
    mode.running || mode.paused || mode.demo || mode.versus || mode.coop || mode.trailerCapture;
  // The loader may be missing from the page; then the chain gives undefined, and the fallback
  // turns that into a plain no.
  const loader = document.getElementById('gameplay-transition-loader');
  return (
    isPlayed || Boolean(window.QuorravelActiveChallenge) || (loader?.classList.contains('active') ?? false)
  );
}

function isErrorLogOpen(document: Document): boolean {
  // The null test has to come first: a page without the dialog gives no object whose hidden could
  // be read, and a missing dialog counts as closed.
  const dialog = document.getElementById('client-error-log-dialog');
  return dialog !== null && !dialog.hidden;
}

function createAttractor(
  api: Api,
  social: SocialRuntimeComposition,
  showStartScreen: (options?: ShowMenuOptions) => void,
): MenuAttractor {
  // What is named directly is read now, the arrows read at each call. _challengePauseSession in
  // particular is built after the navigation, so it may be touched only inside its arrow.
  return createMenuAttractor({
    document: api.document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    requestFrame: api.requestFrame,
    isBootPreloadActive: () => api._bootPreloadIsActive(),
    isGameplayActive: () => isGameplayActive(api) || api._challengePauseSession.isRoomActive(),
    onlineFriendsVisible: () => onlineFriendsVisible(api.globalWindow),
    hasBlockingOverlayOpen: () => api._hasBlockingOverlayOpen(),
    isErrorLogOpen: () => isErrorLogOpen(api.document),
    mainIdleMs: social.ATTRACTOR_MAIN_IDLE_MS,
    rankingsMs: social.ATTRACTOR_RANKINGS_MS,
    // There is something to show when the online feature is available or campaign highscores are
    // cached. Offline with a cache of null the answer is no; an empty cached list would still
    // count, since the test is against null alone.
    hasRankings: () => api._isOnlineFeatureAvailable() || api._readHighscoresCache('campaign') !== null,
    openRankings: () => social.openRankings(),
    closeRankings: social.closeRankings,
    stopRankingsAutoScroll: social.stopRankingsAutoScroll,
    stopRankingsReturnTimer: social.stopRankingsReturnTimer,
    isAppAudioActive: () => api.isAppAudioActive(),
    pauseInactiveAudio() {
      api.ZUZeziz.pause();
      api._appAudio.suspend();
    },
    startGameplayDemo: () => api._startGameplayDemo(),
    stopGameplayDemo: (options) => api._stopGameplayDemo(options),
    showStartScreen,
    isDemoMode: () => api._runMode.demo,
    // Raises the counter, say from 3 to 4, and does nothing else; ending a demo that already runs
    // is left to stopGameplayDemo. Code that kept the old number can tell from the difference that
    // its start is out of date.
    invalidateDemoStart() {
      api._runMode.demoStartToken += 1;
    },
  });
}

/**
 * Translates api and the social screens into what the settings ask for. The public name
 * controller, the identity and the pause view controller are passed as getters because they are
 * built after the navigation; taking their values here would fail during the build.
 */
function createSettingsPorts(api: Api, social: SocialRuntimeComposition, onClose: () => void) {
  return createSettingsRuntimePorts({
    window: api.window,
    document: api.document,
    requestFrame: api.requestFrame,
    cancelFrame: api.cancelFrame,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    playMoveSound: () => api.playCampaignPracticeAdvanceSound(),
    getPublicNameController: () => api._publicNameController,
    savePublicNameEdit: () => api._savePublicNameEdit(),
    cancelPublicNameEdit: () => api._cancelPublicNameEdit(),
    buttonEdge: (pad, index) => api._gamepadButtonEdge(pad, index),
    buttonPressed: (pad, index) => api._gamepadButtonPressed(pad, index),
    axisDir: (value) => api._gamepadAxisDir(value),
    controllerInputState: api._controllerInputState,
    runMode: api._runMode,
    levelCompletionState: api._levelCompletionState,
    showPauseMenu: (options) => api.showPauseMenu(options),
    displayControls: api._settingsDisplayControls,
    playRuleSelectionSound: () => api.playMenuRuleSelectionSound(),
    setDisplayMode: (mode, options) => api.setDisplayMode(mode, options),
    setOnlineVisibility: (visibility) => api.setOnlineVisibility(visibility),
    setTipsEnabled: (enabled) => api.setTipsEnabled(enabled),
    setLanguage: (language) => api.setLang(language),
    openCredits: social.openCredits,
    resetSeenHelpers: () => api._resetSeenHelpers(),
    bindSessionView: (section, options) => api._bindSettingsSessionView(section, options),
    applyI18n: () => api.applyI18n(),
    translate: (key) => api.t(key),
    applySettings: () => api.applySettings(),
    getIdentity: () => api._identity,
    isCredentialUsable: () => api._isGoogleCredentialUsable(),
    isSteamSessionActive: () => api._isSteamSessionActive(),
    currentPublicName: () => api._currentPublicName(),
    currentAvatarUrl: () => api._currentUserAvatarDisplayUrl(),
    syncVersionLabels: () => api.syncVersionLabels(),
    releaseSplashPrompt: releaseSplashPromptView,
    closeInventory: () => api.closeInventoryScreen(),
    // The result is dropped: the settings neither wait for the community screen to close nor learn
    // how it went.
    closeCommunity: () => void social.closeOnlineScreen(),
    closeSignoutDialog: (options) => api._closeSettingsSignOutDialog(options),
    pauseSelect: (index) => api._pauseSelect(index),
    getPauseViewController: () => api._pauseViewController,
    onClose,
    statistics: createPlayerStatisticsSource(api),
  });
}

/** Joins the screens outside a game with each other, and every game with the way back to them. */
export function createNavigationRuntimeAssembly(api: Api): NavigationRuntimeAssembly {
  const { window, document } = api;
  // Taken once and given to both the menu music and the end preview, so the music has to exist
  // before the navigation is built.
  const music = api.ZUZeziz;

  // These calls look up social when they are used, because the constant is set just after them.
  // Reading it now would throw, since a const has no value until its declaration has run.
  const socialCalls = createDeferredDomainCalls<SocialRuntimeComposition, (typeof socialCallsNames)[number]>(
    () => social,
    socialCallsNames,
  );
  // Social and the attractor need each other. Social comes first and gets arrows that lead to the
  // attractor; the attractor then gets the finished social. While social is being created, it
  // mustn't call any of these attractor ports.
  const social = createSocialRuntimeComposition(
    extendPorts(api, {
      // A getter, because a plain property would read attractor while this object is being made,
      // before the const has its value, and throw.
      get _menuAttractor() {
        return attractor;
      },
      _attractorStop: () => attractor.stop(),
      _attractorReset: () => attractor.reset(),
      _attractorTick: () => attractor.tick(),
      _attractorSchedule: (delay: number, callback: () => void) => attractor.schedule(delay, callback),
      showStartScreen,
    }),
  );

  // showStartScreen can be passed this early because it is hoisted, but it can't run yet: it uses
  // returnToMenu, which is set further down. So neither creating nor installing the attractor may
  // go to the menu on the spot.
  const attractor = createAttractor(api, social, showStartScreen);
  attractor.install();

  // The callback mentions settingsSlot before that const is set. This works because it runs when
  // the settings close, and they have to be built through the slot first.
  const settingsPorts = createSettingsPorts(api, social, () => settingsSlot.clear());
  // The slot gets a way to make the domain, not the domain itself. The ports are made once and
  // serve again when the slot has been cleared on closing and openSettings fills it anew.
  const settingsSlot = createRuntimeDomainSlot(() => createSettingsRuntimeDomain(settingsPorts));
  // Goes through the slot instead of holding on to a screen, because the screen is replaced once
  // the slot has been cleared and filled again.
  const closeSettings = (): void => settingsSlot.close(({ screen }) => screen.close());

  // The spread supplies the rankings, the community slot, the alignment and the idle time; the
  // settings and attractor members don't come from social and are named one by one. schedule and
  // tick are passed without their object, so they must work detached from the attractor.
  const gameExit = createNavigationGameExit(api, {
    ...social,
    _settingsSlot: settingsSlot,
    _attractorSchedule: attractor.schedule,
    _attractorTick: attractor.tick,
    closeSettings,
  });

  // The log and the attractor are tied in both directions: the log gets stop and reset here, while
  // the attractor learns from the dialog in the page whether the log is open.
  const errorLog = createClientErrorLogController({
    document,
    window,
    requestFrame: api.requestFrame,
    startTimeout: api.startTimeout,
    editorApi: api.EDITOR_API,
    fetchErrors: (url, options) => api._editorFetch(url, options),
    copyText: (text) => copyText(text, api),
    stopAttractor: attractor.stop,
    resetAttractor: attractor.reset,
    isAdminActive: () => api._isAdminModeActive(),
    isRealAdmin: () => api._isRealAdminUser(),
    isMainMenuActive: () => api._isMainMenuScreenActive(),
    language: () => api._languagePreferences.language,
  });

  const menuShell = createMenuRuntimeShell({
    document,
    // Mounting comes first, since the availability is rendered onto the same page, into the view
    // that has just been put there.
    mountView(page) {
      api._runtimeShell.mountMainMenuView(page);
      renderMenuNetworkAvailability(page, api._isOnlineFeatureAvailable());
    },
    releaseView: releaseMainMenuView,
    bindActions: () => api._bindMainMenuActions(),
    releaseActions: () => api._releaseMainMenuActions(),
    // The carousel, the item availability and the user chip controller are built after the
    // navigation, hence the arrows; the test throws if one of them is read during the build.
    carousel: () => api.StartCarousel,
    applyI18n: () => api.applyI18n(),
    updateUserChip: () => api.updateUserChip(),
    syncNotificationBadges: () => api._syncPlayMenuNotificationBadges(),
    errorLog: () => errorLog,
    resumeStartCubes: () => api.resumeStartCubes(),
    releaseStartCubes: () => api.releaseStartCubes(),
    cancelPostGameRanking: () => api._postGameRankingTransition.cancel(),
    releaseHighscorePrompt: () => api._highscorePrompt.release(),
    showGameSessionMenu: gameExit.showMenu,
    stopAttractor: attractor.stop,
    cancelPendingCommunityOpen: social._cancelPendingCommunityOpen,
    resetCampaignWorldsScreenState: () => api.resetCampaignWorldsScreenState(),
    clearItemAvailability: () => api._menuItemAvailability.clear(),
    releaseUserChipView: () => api._userChipController.release(),
  });

  // Wraps the menu's own show, so that the inferno is wound up before the menu and the game exit
  // do their part. The navigation test expects the four inferno calls ahead of the others.
  const returnToMenu = createInfernoMenuReturnRuntime({
    runMode: api._runMode,
    inferno: () => api._inferno,
    victoryView: () => api._infernoVictoryView,
    victoryFlow: () => api._infernoVictoryFlow,
    intro: () => api._infernoIntro,
    showMainMenu: menuShell.show,
  });
  // A function declaration instead of a const, so that it is hoisted and can be given to social
  // and the attractor above. In return, calling it before returnToMenu is set throws.
  function showStartScreen(options?: ShowMenuOptions): void {
    returnToMenu(options);
  }

  const menuMusic = createMenuMusicSession({
    document,
    startTimeout: (callback, delay) => window.setTimeout(callback, delay),
    // A null timer becomes undefined, which clearTimeout ignores, so cancelling with nothing
    // pending has no effect.
    cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
    bootPreloadActive: () => api._bootPreloadIsActive(),
    openAudioContext: () => api.getAudioCtx(),
    music,
  });
  // Asks the music routing of api instead of menuMusic. The end preview and the returned object
  // share this same function.
  const playMainMenuMusic = (): void => api._runtimeMusicRouting.playMenu();

  // The preview gets the means to quiet what could disturb it: the attractor, the two rankings
  // timers and any held or buffered input.
  const endgamePreview = createAdminEndgamePreview({
    music,
    menuMusic,
    runMode: api._runMode,
    rankingDuration: api._rankingDuration,
    // The play statistics are built later.
    gameplayStats: { accumulate: (frameTime) => api._gameplayStats.accumulate(frameTime) },
    now: () => api.performance.now(),
    isMainMenuActive: () => api._isMainMenuScreenActive(),
    // True when the start screen isn't shown and no demo runs. Opened from the menu, with the
    // start screen visible, it answers false.
    useLiveData: () => !isStartScreenShown(findStartScreen(document)) && !api._runMode.demo,
    stopAttractor: attractor.stop,
    resetAttractor: attractor.reset,
    stopRankings: [social.stopRankingsAutoScroll, social.stopRankingsReturnTimer],
    stopInput: [
      () => api._stopHeldMove(),
      () => api._stopFastDropHold(),
      () => api._stopMouseFastDrop(),
      () => api._finishTouchGameplayGesture(),
      () => api._clearBufferedMove(),
    ],
    unlockAudio: () => api.getAudioCtx(),
    preview: (restore, options) => api._infernoVictoryFlow.preview(restore, options),
    // Without an online world the chain gives undefined, and the comparison makes that false; the
    // flag counts only when it is exactly true.
    communityCampaign: () => api._worldRunContent.onlineWorld?.isCommunityCampaign === true,
    communityPreview: (restore) => api.previewCommunityCampaignEnding(restore),
    playMainMenuMusic,
  });

  // The test compares these keys with the NavigationRuntimeAssembly contract, so a member added or
  // dropped here needs the same change there. The names deferred above come in with the spread;
  // the other social members are direct references, possible now that social is finished. Its two
  // functions that stop the rankings' timers are left out, because they serve within this
  // assembly.
  return {
    ...socialCalls,
    ATTRACTOR_DEMO_MS: social.ATTRACTOR_DEMO_MS,
    ATTRACTOR_MAIN_IDLE_MS: social.ATTRACTOR_MAIN_IDLE_MS,
    ATTRACTOR_RANKINGS_MS: social.ATTRACTOR_RANKINGS_MS,
    _communitySlot: social._communitySlot,
    _creditsScreen: social._creditsScreen,
    _eloRankingsStore: social._eloRankingsStore,
    _rankingCursorController: social._rankingCursorController,
    _rankingsScreen: social._rankingsScreen,
    _sharedBackHeaderAlignment: social._sharedBackHeaderAlignment,
    closeCredits: social.closeCredits,
    closeRankings: social.closeRankings,
    openCredits: social.openCredits,
    openRankings: social.openRankings,
    openRankingsAfterRecord: social.openRankingsAfterRecord,
    renderWorldScores: social.renderWorldScores,
    scheduleRankingsReturnToMenu: social.scheduleRankingsReturnToMenu,

    _clientErrorLog: errorLog,
    _menuAttractor: attractor,
    _isAttractorMainMenuEligible: attractor.eligible,
    _attractorSchedule: attractor.schedule,
    _attractorStop: attractor.stop,
    _attractorTick: attractor.tick,
    _attractorReset: attractor.reset,

    _settingsSlot: settingsSlot,
    // An open that is still loading is called off first; otherwise the community or the worlds
    // screen could arrive over the settings. ensure then provides the domain again if an earlier
    // close has cleared the slot. Without an argument, the settings lead back to the menu.
    openSettings(returnTarget = 'menu') {
      social._cancelPendingCommunityOpen();
      settingsSlot.ensure().screen.open(returnTarget);
    },
    closeSettings,

    _gameSessionExit: gameExit,
    _menuRuntimeShell: menuShell,
    showStartScreen,
    hideStartScreen: menuShell.hide,

    _menuMusicSession: menuMusic,
    playMainMenuMusic,
    clearMainMenuMusicTimer: menuMusic.clear,
    _adminEndgamePreview: endgamePreview,
  };
}
