/*
 * Runs the identity domain and the composition on top of it without a browser. `createAuthBench`
 * builds an in-memory store, a bare window and document, and a fetch whose answers the test
 * decides. The domain is made first and then handed to the composition as `_authDomain`; since the
 * domain's actions also call back into the composition, they look `auth` up only when they run.
 * Requests, dialogs and noted calls land in one `log`, so a test can check their order across both
 * halves.
 */
import { createAuthRuntimeComposition } from '../app/assemblies/identity/auth-runtime-composition';
import type { AuthRuntimeParts, AuthRuntimePorts } from '../app/assemblies/identity/auth-runtime-parts';
import { createClassicIntroHistory } from '../classic/intro-history';
import type { RuntimeWindow } from '../runtime/runtime-environment-types';
import { type AuthRuntimeDomain, createAuthRuntimeDomain } from './auth-runtime-domain';
import type { DesktopIdentityBridge } from './desktop-bridge';
import { createDirectAccessState } from './direct-access-state';

export interface AuthBenchOptions {
  /** What the browser's store holds: texts as they are, anything else as JSON. */
  stored?: Record<string, unknown>;
  /** Makes it the desktop app. */
  desktop?: DesktopIdentityBridge;
  /**
   * Told to the domain and the composition alike. It doesn't bring a desktop bridge with it:
   * `desktop` has to be given as well for the app.
   */
  isDirect?: boolean;
  /**
   * Reaches only the composition's ports; the domain isn't told.
   */
  botRunner?: boolean;
  /** The page's address from the question mark on. */
  search?: string;
  /** The backend's answer to "METHOD /path": a record for a success, or a status. None is no network. */
  answer?(request: string, body: Record<string, unknown>): object | number | Promise<object>;
  /** The rest of the game, where the test has more of it than notes. */
  game?: Partial<AuthRuntimePorts>;
}

const nothing = () => {};

/**
 * `entries` is the very Map behind the store, so a test sees each write at once and can change
 * what is stored between two steps. The cast hides that `length`, `key` and `clear` don't exist
 * here.
 */
function createStore(stored: Record<string, unknown> = {}) {
  // Text isn't encoded a second time: 'x' is stored as x, while {a: 1} becomes {"a":1}. A value
  // given as undefined reads back as null, like a missing key.
  const entries = new Map(
    Object.entries(stored).map(([key, value]) => [
      key,
      typeof value === 'string' ? value : JSON.stringify(value),
    ]),
  );
  const store = {
    // With `||` a stored empty text would come back as null; only a missing key may.
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => void entries.set(key, value),
    removeItem: (key: string) => void entries.delete(key),
  };
  return { entries, store: store as Storage };
}

/** The whole identity layer without a page. `log` tells what it did to the rest of the game, in order. */
export function createAuthBench({
  stored,
  desktop,
  isDirect = false,
  botRunner = false,
  search = '',
  answer = () => ({}),
  game,
}: AuthBenchOptions = {}) {
  const log: string[] = [];
  // The name comes first, then each argument as JSON: note('commit')({a: 1}) logs `commit
  // {"a":1}`, and a call without arguments just `commit`. An undefined argument leaves only its
  // space.
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void log.push([name, ...values.map((value) => JSON.stringify(value))].join(' '));
  const { store: persistentStore, entries } = createStore(stored);
  // Starts empty whatever `stored` says, and its entries aren't handed out.
  const { store: windowStore } = createStore();
  const isDesktopApp = desktop !== undefined;
  const window = {
    QuorravelDesktop: desktop,
    addEventListener: nothing,
    removeEventListener: nothing,
    location: { search, origin: 'https://quorravel.example', href: '' },
  } as unknown as RuntimeWindow;
  // Holds the last state of each class toggled on the root element: false once it was turned off,
  // missing if it was never touched.
  const rootClasses = new Map<string, boolean>();
  const document = {
    body: { replaceChildren: nothing },
    createElement: () => ({ lastElementChild: {} }),
    getElementById: () => null,
    documentElement: {
      classList: { toggle: (name: string, isOn: boolean) => void rootClasses.set(name, isOn) },
    },
  } as unknown as Document;
  // One instance for the domain, the ports and the test, so all three see the same state.
  const directAccess = createDirectAccessState();
  /** Whether the next sign-in dialog ends with a sign-in. */
  const dialog = { signIn: async () => false };
  // `dialog.signIn` is looked up at each call, so a test may replace it after the bench is built.
  const openAuthModal = () => {
    log.push('dialog');
    return dialog.signIn();
  };

  const fetch = async (url: string, { method = 'GET', body }: RequestInit = {}) => {
    const request = `${method} ${url.replace('https://api', '')}`;
    log.push(request);
    const result = await answer(request, body ? JSON.parse(String(body)) : {});
    // When `answer` gives undefined, Response.json throws a TypeError because there is nothing to
    // serialize, and the caller sees a failed fetch. A number such as 401 becomes that status with
    // {} as its content.
    return Response.json(typeof result === 'number' ? {} : result, {
      status: typeof result === 'number' ? result : 200,
    });
  };

  const domain: AuthRuntimeDomain = createAuthRuntimeDomain({
    window,
    document,
    navigator: { onLine: true } as Navigator,
    fetch: fetch as typeof globalThis.fetch,
    crypto: {} as Crypto,
    persistentStore,
    windowStore,
    // Every wait passes at once, and no time limit ever does.
    startTimeout: (callback, delayMs = 0) => {
      // The callback runs in a microtask, after the caller has received its timer id. 999 passes,
      // 1000 never fires. As cancelling does nothing, a short wait can't be called off.
      if (delayMs < 1000) void Promise.resolve().then(callback);
      return 1;
    },
    cancelTimeout: nothing,
    PageBroadcastChannel: class {} as unknown as RuntimeWindow['BroadcastChannel'],
    googleClientId: 'client',
    editorApi: 'https://api',
    isDesktopApp,
    isDirectDistribution: isDirect,
    directAccess,
    language: () => 'en',
    actions: {
      isSteamActive: () => domain.credentials.isSteamSessionActive(),
      isGoogleValid: () => domain.credentials.isGoogleSessionValid(),
      initGoogle: nothing,
      openAuthModal,
      updateUserChip: note('chip'),
      // `auth` is a const that is assigned further down. Inside a function it is read at the call;
      // passed directly, or called while the domain is still being made, it would throw a
      // ReferenceError.
      loadCachedUserState: () => auth._loadCachedUserState(),
      clearProfileState: () => auth._profileStateSession.clear(),
      isFullscreenActive: () => false,
      requestFullscreenRoot: nothing,
      isOnlineAvailable: () => true,
      updateModeButton: nothing,
      fetchEditor: (...request) => domain.backend.request(...request),
      onNetworkFailure: note('offline'),
      getSteamTicket: () => desktop?.steam?.getSteamAuthTicket?.(),
      directAccessToken: () => desktop?.directAuth?.getAccessToken?.(),
      refreshDirectAccessToken: () => desktop?.directAuth?.refreshAccessToken?.(),
      onDirectUnauthorized: directAccess.unauthorized,
      completeGoogleSignIn: (credential) => auth._completeGoogleSignIn(credential),
      cancelWebAuth: nothing,
    },
  });

  // Shares window, stores and fetch with the domain, so both halves work on one state. `game` is
  // spread last and replaces whatever it names.
  const api = {
    window,
    document,
    persistentStore,
    windowStore,
    fetch,
    // Unlike the domain's timers, these never run their callback, however short the delay.
    startTimeout: () => 1,
    cancelTimeout: nothing,
    EDITOR_API: 'https://api',
    USER_STATE_CACHE_PREFIX: 'qv_user_state_',
    CAMPAIGN_EDITOR_EMAIL: 'admin@example.com',
    CAMPAIGN_EDITOR_STEAM_ID: '77',
    IS_DESKTOP_APP: isDesktopApp,
    IS_QUORRAVEL_DIRECT: isDirect,
    _botRunnerMode: botRunner,
    _directAccess: directAccess,
    _authDomain: domain,
    _authModal: {
      close: note('close'),
      settle: note('settle'),
      ensureView: () => null,
      releaseView: nothing,
    },
    openAuthModal,
    updateUserChip: note('chip'),
    t: (key: string) => key,
    applyI18n: nothing,
    _languagePreferences: { language: 'en' },
    _worldRunContent: { campaignData: null },
    _menuAttractor: { returnAfterLogin: nothing },
    _mergeConfirmedUserProgress: note('progress'),
    _applyRemoteSettings: note('settings'),
    _watchSettingsChoices: () => () => null,
    _scheduleUserSettingsSave: note('save settings'),
    _applyEditorAccessPayload: nothing,
    _applyEditorTermsStatus: nothing,
    _unlockLegendaryHunterIfComplete: note('cards'),
    _gameplayHelperSession: { clearPresented: nothing },
    ...game,
  } as unknown as AuthRuntimePorts;

  const parts = {
    createClassicIntroHistory,
    // `commit` and `persist` show up in the log, `flush` doesn't.
    createGameplayStatsRuntime: () => ({ flush: nothing, commit: note('commit'), persist: note('persist') }),
    getAchievementRuntime: () => null,
    rememberPersonalBest: nothing,
    restoreWebSplashView: note('splash'),
  } as unknown as AuthRuntimeParts;

  // Has to follow the domain, which `api` carries. From here on the actions that name `auth` can
  // run.
  const auth = createAuthRuntimeComposition(api, parts);
  return { auth, domain, directAccess, dialog, log, entries, window, rootClasses };
}
