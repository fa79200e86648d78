import { TRANSLATIONS, type TranslationKey } from '../app/scripts/i18n/tables';
import { translateMountedDom } from '../app/scripts/i18n/translate-mounted-dom';
import { createKeyboardGuards } from '../app/scripts/input/keyboard-guards';
import { createMainMenuActionSession } from '../app/scripts/menu/main-menu-action-session';
import { mountMainMenuView, releaseMainMenuView } from '../app/scripts/menu/main-menu-view';
import { createMenuItemAvailability } from '../app/scripts/menu/menu-item-availability';
import { renderMainDataRefresh, renderMenuNetworkAvailability } from '../app/scripts/menu/menu-network-view';
import { createMenuNotificationBadges } from '../app/scripts/menu/menu-notification-badges';
import { createMenuRuntimeShell } from '../app/scripts/menu/menu-runtime-shell';
import { installSplashController } from '../app/scripts/menu/title/splash-controller';
import {
  mountSplashPromptView,
  releaseSplashPromptView,
  restoreWebSplashView,
} from '../app/scripts/menu/title/splash-prompt-view';
import { createStartCarousel } from '../app/scripts/menu/title/start-carousel';
import type { StartCarousel, StartCarouselDeps } from '../app/scripts/menu/title/start-carousel-types';
import { createUserChipController } from '../app/scripts/menu/user-chip-controller';
import type { UserChipIdentity } from '../app/scripts/menu/user-chip-view';
import { createUserChipView } from '../app/scripts/menu/user-chip-view';
import type { RuntimeWindow } from '../app/scripts/runtime/runtime-environment-types';

/** What the bench answers for the rest of the game. */
const GUEST = {
  isDesktop: false,
  isOnline: true,
  isClassicUnlocked: false,
  isCampaignEditor: false,
  isAdmin: false,
  isAccountAccepted: false,
  isPreloading: false,
  isPractice: false,
  isIdleRankings: false,
  displayMode: 'window',
  inputSource: 'keyboard',
  editorAccess: null as unknown,
  waitingWorlds: [] as unknown[],
  identity: {
    googleUser: null,
    steamUser: null,
    credentialUsable: false,
    avatarUrl: '',
    steamSessionActive: false,
  } as UserChipIdentity,
};

/** Runs in the page: the whole main menu on its start screen. Whatever it would open is written down instead. */
function createMenuBench(language: keyof typeof TRANSLATIONS = 'en', given: Partial<typeof GUEST> = {}) {
  const page = window as unknown as RuntimeWindow;
  // A copy for each bench, but a shallow one: identity and waitingWorlds are still the objects of
  // GUEST unless given. Replace them whole instead of changing them inside, or the next bench on
  // the page inherits the change.
  const facts = { ...GUEST, ...given };
  // The recorders hold on to this very array, so take() empties it with splice and does not put a
  // new one in its place.
  const calls: string[] = [];
  // Does nothing until the menu asks for the account; each such request then puts its own resolve
  // here, so an answer goes to the latest one.
  let answerAccount = (_: boolean) => {};
  const note =
    (name: string) =>
    (...values: unknown[]): void => {
      // Elements, functions, null and undefined leave no trace in the line; plain objects are
      // picked out below by their prototype.
      const shown = values.filter((value) => /string|number|boolean/.test(typeof value));
      const options = values.filter((value) => value && Object.getPrototypeOf(value) === Object.prototype);
      // Simple values come first and objects last, whatever their order in the call: note('x')({
      // b: 1 }, 'a') writes x a {"b":1}.
      calls.push([name, ...shown, ...options.map((value) => JSON.stringify(value))].join(' '));
    };
  // A key without a text comes back as itself, so a gap in the tables is visible on the screen.
  const translate = (key: string) => TRANSLATIONS[language][key as TranslationKey] ?? key;
  const applyI18n = () => translateMountedDom(document, translate);
  // setTimeout is looked up on window at each call, so a clock that a test puts there later is
  // used too. Clearing an absent timer does nothing.
  const timers = {
    startTimeout: (run: () => void, ms?: number) => window.setTimeout(run, ms),
    cancelTimeout: (timer?: number | null) => window.clearTimeout(timer ?? undefined),
  };
  const computedStyle = (element: Element) => window.getComputedStyle(element);
  // Both halves are needed: a googleUser whose credential is no longer usable counts as signed
  // out.
  const isSignedIn = () => facts.identity.googleUser !== null && facts.identity.credentialUsable;
  const guards = createKeyboardGuards({
    window: page,
    document,
    navigator,
    isDesktopApp: () => facts.isDesktop,
    isShortcutBlocked: () => false,
    canUseTestingShortcuts: () => facts.isAdmin,
    isPlaying: () => false,
  });

  const lobby = {
    open: note('lobby.open'),
    // Records the request, then tells the menu whether the player is signed in; a guest gets
    // false.
    openPreparing(options: object) {
      note('lobby.openPreparing')(options);
      return isSignedIn();
    },
    completePreparation: note('lobby.completePreparation'),
    close: note('lobby.close'),
  };
  Object.assign(page, { QuorravelVersusLobby: lobby });

  // The views go in before the controllers are made, so that a controller finds its elements from
  // the start.
  mountMainMenuView(document);
  mountSplashPromptView(document);

  // Availability has to rebuild the carousel, and the carousel asks availability which items are
  // disabled. Declaring the variable first breaks that circle; a rebuild asked for before the
  // carousel exists is skipped by the ?. below.
  let carousel: StartCarousel | undefined;
  const availability = createMenuItemAvailability({
    ...timers,
    window: page,
    document,
    computedStyle,
    requestFrame: (run) => window.requestAnimationFrame(run),
    cancelFrame: (frame) => window.cancelAnimationFrame(frame),
    rebuildCarousel: () => carousel?.rebuild(),
    isCampaignEditor: () => facts.isCampaignEditor,
    hasProviderIdentity: isSignedIn,
    isOnlineAvailable: () => facts.isOnline,
    onlineAuthState: () => (facts.isAccountAccepted ? 'authenticated' : 'signed-out'),
    isClassicUnlocked: () => facts.isClassicUnlocked,
  });
  const badges = createMenuNotificationBadges({
    document,
    isGoogleSignedIn: isSignedIn,
    isLocalModerationUser: () => facts.isCampaignEditor,
    editorTermsRequired: () => false,
    // A new Response for each request, because the body of one can be read only once.
    fetchModeration: async () => Response.json({ moderationWorlds: facts.waitingWorlds }),
  });
  // Signing in does not succeed here: the request is noted with the id of the element it came
  // from, and the answer is false. To play a signed-in player, a test sets facts.identity.
  const openAuthModal = async (element?: Element | null) => {
    note('openAuthModal')(element?.id ?? '');
    return false;
  };
  const actions = createMainMenuActionSession({
    document,
    hasSteamSession: () => facts.identity.steamSessionActive,
    hasGoogleSession: isSignedIn,
    openAuth: openAuthModal,
  });
  actions.bind();
  // The chip receives the real update functions of availability and badges, so a change of
  // identity can travel from it to the menu items and the moderation badge.
  const chip = createUserChipController({
    refreshRankingCursor() {},
    syncLobbySession() {},
    refreshCommunity() {},
    updateVersusButton: availability.updateMultiplayer,
    createView: () =>
      createUserChipView({ document, translate, setMenuItemVisible: availability.setDynamicItemVisible }),
    identity: () => facts.identity,
    updatePracticeButton: availability.updatePractice,
    updateCampaignEditorButton: availability.updateCampaignEditor,
    refreshModerationBadge: badges.refreshModeration,
    setModerationBadge: badges.setModerationCount,
    clearEditorAccess() {},
    resetEditorTerms() {},
    syncEditorAccessUi() {},
    updateSettingsSessionPanel() {},
  });

  // Names of functions that the carousel receives as mere recorders. They are joined and split at
  // spaces, so a new name needs a space between it and its neighbours.
  const opened = [
    'openCampaignWorldsScreen closeCampaignWorldsScreen startSelectedCampaignWorld selectCampaignPracticeLevel',
    'selectCampaignPracticeWorld setCampaignPracticePopoverAction activateCampaignPracticePopoverAction',
    'startCampaignPracticeLevelByNumberKey toggleCampaignUnlockAllPreview startSurvivalMode openOnlineScreen',
    'openInventoryScreen openRankings closeRankings openSettings openCredits closeCredits openWorldsScreen',
    'showImageModerationDialog scheduleRankingsReturnToMenu _closeOnlineDetail _attractorStop',
    '_attractorSchedule',
  ]
    .join(' ')
    .split(' ');
  // Partial together with the cast at createStartCarousel silences the type checker about a
  // dependency left out. A new one has to be added by hand, here or in the names above.
  // IS_DESKTOP_APP is read once, so isDesktop must be given when the bench is created; changing
  // the fact later does not reach it.
  const deps: Partial<StartCarouselDeps> = {
    ...timers,
    window: page,
    document,
    performance,
    computedStyle,
    MENU_KEY_NAV_COOLDOWN_MS: 0,
    IS_DESKTOP_APP: facts.isDesktop,
    EDITOR_API: '',
    ATTRACTOR_MAIN_IDLE_MS: 5000,
    ATTRACTOR_RANKINGS_MS: 10_000,
    ZUZeziz: null,
    _attractorReset() {},
    _attractorTick() {},
    _cancelPendingCommunityOpen() {},
    _isBackActionKey: guards.isBackActionKey,
    _isEscapeBackKey: guards.isEscapeBackKey,
    _isMainMenuItemDisabled: availability.isItemDisabled,
    _syncMainMenuIconLayout: availability.syncLayout,
    _isOnlineFeatureAvailable: () => facts.isOnline,
    _isVersusOnlineAuthenticated: () => facts.isAccountAccepted,
    // The promise stays open until the test calls answerAccount, which leaves time to look at the
    // menu while it waits.
    _authenticateVersusSession: () =>
      new Promise((resolve) => {
        answerAccount = resolve;
      }),
    _isGoogleCredentialUsable: isSignedIn,
    _isCampaignEditor: () => facts.isCampaignEditor,
    _canUseTestingShortcuts: () => facts.isAdmin,
    openAuthModal,
    openDesktopQuitDialog() {
      note('openDesktopQuitDialog')();
      return true;
    },
    isCampaignPracticeMode: () => facts.isPractice,
    isCampaignAdminSelection: () => false,
    // Any key will do unless Alt, Ctrl or Meta is held; Shift does not matter.
    isCampaignWorldStartKey: ({ altKey, ctrlKey, metaKey }) => !(altKey || ctrlKey || metaKey),
    campaignPracticeWorldSwitchDelta: ({ key }) => (key === 'PageDown' ? 1 : 0),
    getAudioCtx() {},
    playMenuConfirmSound: () => calls.push('confirm'),
    playCampaignPracticeAdvanceSound: () => calls.push('move'),
    t: translate,
    language: () => language,
    // A getter, like the two after it, so that each read sees the present facts; a plain property
    // would keep the value from creation.
    get _googleUser() {
      return facts.identity.googleUser;
    },
    get _editorAccessState() {
      return facts.editorAccess;
    },
    get _rankingsFromAttractor() {
      return facts.isIdleRankings;
    },
    createClassicScreen: () => ({
      open: () => calls.push('openClassic'),
      close() {},
      cancelOpening() {},
      isOpen: () => false,
    }),
    _rankingsReturnTimer: null,
    _onlineDetailState: null,
    _campaignPracticePopoverActionIdx: 0,
    _campaignWorldAllowBack: true,
  };
  // Has to come before createStartCarousel, which may take its functions out of deps at once.
  for (const name of opened) Object.assign(deps, { [name]: note(name) });
  carousel = createStartCarousel(deps as StartCarouselDeps);

  // The sound request is noted with the type of the event being handled. Begun inside a keydown it
  // reads "getAudioCtx keydown"; begun from a timer, when window.event is undefined, it reads
  // "getAudioCtx too late".
  const splash = installSplashController({
    ...timers,
    window: page,
    document,
    isBootPreloadActive: () => facts.isPreloading,
    isDesktopApp: () => facts.isDesktop,
    getControlInputSource: () => facts.inputSource,
    setCursorHidden: note('setCursorHidden'),
    loadSettings: () => ({ displayMode: facts.displayMode }),
    // Some browsers let sound begin only while the player's own event lasts.
    getAudioCtx: () => note('getAudioCtx')(window.event?.type ?? 'too late'),
    playMainMenuMusic: note('playMainMenuMusic'),
    refreshHighscoresInBackground() {},
    scheduleAttractor() {},
    releaseSplashPrompt: () => releaseSplashPromptView(document),
    releaseGameplayRenderer() {},
    onMainMenuReady: note('onMainMenuReady'),
  });
  // The shell gets both halves of each pair, mounting and releasing, bind and release, so a test
  // can take the menu down and put it up again with the same controllers.
  const shell = createMenuRuntimeShell({
    document,
    mountView: mountMainMenuView,
    releaseView: releaseMainMenuView,
    bindActions: actions.bind,
    releaseActions: actions.release,
    carousel: () => carousel!,
    applyI18n,
    updateUserChip: chip.update,
    syncNotificationBadges: badges.sync,
    errorLog: () => ({ mount() {}, release() {} }),
    resumeStartCubes() {},
    releaseStartCubes() {},
    cancelPostGameRanking() {},
    releaseHighscorePrompt() {},
    showGameSessionMenu() {
      // Relies on the mounted view: without #start-screen this throws.
      document.getElementById('start-screen')!.style.display = 'flex';
    },
    stopAttractor() {},
    cancelPendingCommunityOpen() {},
    resetCampaignWorldsScreenState() {},
    clearItemAvailability: availability.clear,
    releaseUserChipView: chip.release,
  });
  applyI18n();
  chip.update();

  // facts is handed out itself, not a copy. Nothing watches it, so after changing it a test calls
  // the matching update, such as chip.update() for a new identity.
  return {
    facts,
    availability,
    badges,
    carousel,
    chip,
    shell,
    splash,
    isActive: actions.isActive,
    restoreSplash: () => restoreWebSplashView(document),
    setOnline(isOnline: boolean) {
      // The fact changes first, because updateMultiplayer asks isOnlineAvailable, which reads it.
      facts.isOnline = isOnline;
      renderMenuNetworkAvailability(document, isOnline);
      availability.updateMultiplayer();
    },
    showRefresh: (isActive: boolean) =>
      renderMainDataRefresh(document, isActive, translate('boot.refreshing')),
    // Wrapped because the variable is reassigned at each request; handing out its present value
    // would give tests the first, empty function forever.
    answerAccount: (isAccepted: boolean) => answerAccount(isAccepted),
    /** What was asked of the rest of the game since the last time. */
    take: () => calls.splice(0),
  };
}

/**
 * Lets a test name the type of the bench although the bench itself lives in the page.
 */
export type MenuBench = ReturnType<typeof createMenuBench>;

// Code evaluated in the page cannot import this module, so it finds the function on window.
Object.assign(window, { createMenuBench });
