/*
 * Builds a real lobby on the test page and plays the service and the surrounding app for it. The
 * lobby's requests go through one function that logs them and answers from a mutable world object,
 * so a test changes the world and then drives the lobby by clicks or by calls. Time is faked, so
 * nothing delayed happens until the test moves the clock with pass, press or open. Each bench
 * cleans up after itself when its test finishes.
 */
import { onTestFinished, vi } from 'vitest';
import type { VersusRules } from '../../rules/versus/versus-rules';
import type { Challenge } from '../../rules/wire/challenge';
import type { Player } from '../../rules/wire/social';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import type { SocialRequestOptions } from '../match/social-request-client';
import type { LobbyUser, VersusLobbyBridge } from './lobby-types';
import type { SocialAnswer } from './players/player-directory';
import { part } from './screen/screen-parts';
import { createVersusLobby } from './versus-lobby';

export const player = (id: string, changes: Partial<Player> = {}): Player => ({
  id,
  name: id,
  avatar: '',
  elo: 300,
  provider: 'google',
  status: 'available',
  public: true,
  canInvite: true,
  invitationPolicy: 'always',
  friendship: 'none',
  relationshipId: null,
  ...changes,
});

/**
 * Moves the fake clock and lets promise callbacks run between timers. The default of 1 ms is
 * enough for timers started with a delay of 0.
 */
export const pass = (ms = 1) => vi.advanceTimersByTimeAsync(ms);

/** A whole lobby on the test's page, before a service that the test plays. */
export function lobbyBench(users: Player[] = []) {
  // Comes before createVersusLobby, so that a timer started during creation is already on the fake
  // clock.
  vi.useFakeTimers();
  // The bridge reads these fields at the time of each call, so a test may change them after the
  // lobby exists.
  const world = {
    user: { sub: 'me', name: 'Me', email: 'me@example.com' } as LobbyUser | null,
    reachable: true,
    revision: 1,
    rules: {} as Partial<VersusRules>,
    /** By mode. */
    quickMessages: {} as Record<string, string[]>,
    social: {
      users,
      socialRevision: 1,
      relationships: {},
      incomingCount: 0,
      outgoingCount: 0,
    } as SocialAnswer,
    hosted: null as Challenge | null,
    /** By the challenge's action, else by the route. */
    answers: {} as Record<string, () => unknown>,
  };
  const requests: { key: string; path: string; options: SocialRequestOptions }[] = [];

  async function request(path: string, options: SocialRequestOptions = {}): Promise<unknown> {
    // An action in the body replaces the empty default; a request without a body keeps it.
    const { action } = { action: '', ...options.body };
    // Strips the prefix and the query: '/social/users?view=public' becomes 'users'.
    const route = path.replace(/^\/social\/|\?.*/g, '');
    // A challenge with the action 'resolve_email' gets that as its key, while one without an
    // action stays 'challenges'. Friend actions stay under 'friends'.
    const key = route === 'challenges' && action ? action : route;
    // Logged before the answer is chosen, so requests that then fail are counted too.
    requests.push({ key, path, options });
    // A test's own answer goes before the defaults, even for 'realtime'. It may throw or return a
    // promise to play a failure or a slow service.
    if (world.answers[key]) return world.answers[key]();
    if (route === 'realtime') throw new Error('No socket here');
    // A copy, as parsed JSON would be, so that what the lobby does to an answer doesn't change the
    // world.
    if (route !== 'challenges') return structuredClone(world.social);
    return { hosted: world.hosted, challenge: world.hosted, incoming: [], ignoredIds: [] };
  }

  const nothing = () => {};
  const host = document.body.appendChild(document.createElement('div'));
  const bridge = {
    environment: {
      window: window as RuntimeWindow,
      document,
      navigator,
      performance,
      crypto,
      persistentStore: localStorage,
      windowStore: sessionStorage,
      // A frame is a 16 ms timer, so advancing the fake clock also runs animation steps. Number
      // turns a timer object, as Node returns, into a numeric handle.
      requestFrame: (step) => Number(setTimeout(step, 16)),
      cancelFrame: (frame) => clearTimeout(frame),
      startTimeout: (callback, ms) => Number(setTimeout(callback, ms)),
      // A null handle stands for no timer; clearing undefined does nothing.
      cancelTimeout: (timer) => clearTimeout(timer ?? undefined),
      startInterval: (callback, ms) => Number(setInterval(callback, ms)),
      cancelInterval: (timer) => clearInterval(timer ?? undefined),
      enqueueMicrotask: (callback) => queueMicrotask(callback),
    },
    host,
    request,
    user: () => world.user,
    // With reachable false this turns false while user and accountState still report a signed-in
    // player, which lets a test part the two.
    authenticated: () => world.user !== null && world.reachable,
    accountState: () => (world.user ? 'authenticated' : 'signed-out'),
    authRevision: () => world.revision,
    authenticate: () => true,
    rulePreferences: () => world.rules,
    onRulePreferencesChange(rules) {
      world.rules = rules;
    },
    quickMessages: (mode) => world.quickMessages[mode] ?? null,
    operational: () => true,
    activity: () => 'available',
    language: () => 'en',
    displayName: () => 'Me',
    profileElo: () => 300,
    contentSummary: () => Object.assign(document.createElement('div'), { className: 'vs-community-content' }),
    contentName: ({ id }) => id,
    contentImage: () => '',
    controlsGuide: () => ({}),
    botScores: () => ({}),
    worlds: () => [],
    gameplayActive: () => false,
    inMatch: () => false,
    isPressUsed: () => false,
    gamepad: () => false,
    keyboardActive: () => false,
    modalActive: () => false,
    onAuthRejected: vi.fn(),
    onQuickMessage: vi.fn(),
    onQuickMessagesChange: vi.fn(),
    onIncomingCountChange: nothing,
    onOpen: nothing,
    onClose: nothing,
    showStartScreen: nothing,
    releaseFocusWithin: nothing,
    physicalKeyboard: nothing,
    openKeyboard: nothing,
    confirm: nothing,
    navigate: nothing,
    ruleSelect: nothing,
    playDeathSound: nothing,
    onRankUpdate: nothing,
    onConnectionState: nothing,
    onOpponentBoard: nothing,
    onOpponentIntel: nothing,
    onBotRank: nothing,
    onAttack: nothing,
    onAttackResult: nothing,
    onAttackNotice: nothing,
    onChallengeRulesUpdated: nothing,
    onNotificationFocus: nothing,
    onChallengeStarted: nothing,
    onChallengeRoomActive: nothing,
    onInvitationReceived: nothing,
    onWorldStarted: nothing,
    onPreaccepted: nothing,
    onMatchUpdate: nothing,
    onMatchEliminated: nothing,
    onMatchResult: nothing,
    onMatchExit: nothing,
    onBack: nothing,
  } satisfies VersusLobbyBridge;

  const lobby = createVersusLobby(bridge);
  // The lobby is released while its host and the fake clock still exist, since its timer handles
  // belong to that clock. Real timers come back last.
  onTestFinished(() => {
    lobby.release();
    host.remove();
    document.body.className = '';
    vi.useRealTimers();
  });

  const $ = <Part extends HTMLElement>(selector: string) => part<Part>(host, selector);
  async function press(selector: string): Promise<void> {
    $(selector).click();
    await pass();
  }

  return {
    lobby,
    bridge,
    world,
    host,
    $,
    press,
    // act('add', 'p1') clicks [data-action="add"][data-uid="p1"]; without a uid the action alone
    // selects the control.
    act: (action: string, uid?: string) =>
      press(`[data-action="${action}"]${uid ? `[data-uid="${uid}"]` : ''}`),
    // In the order sent, under the key worked out in request.
    sent: (key: string) => requests.filter((entry) => entry.key === key),
    ids: (selector: string) =>
      [...host.querySelectorAll<HTMLElement>(`${selector}[data-uid]`)].map((node) => node.dataset.uid),
    isOpen: () => host.classList.contains('versus-lobby-open'),
    // Moves on by 200 ms rather than 1, so that short delays after opening have also run out
    // before the test looks.
    async open(...options: Parameters<typeof lobby.open>) {
      lobby.open(...options);
      await pass(200);
    },
  };
}
