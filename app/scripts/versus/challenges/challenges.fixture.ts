/*
 * Builds challenge snapshots and runs the real challenge service against a fake lobby and server
 * inside the test's page. A test changes the `server` object or gives `answer` an implementation,
 * then drives the service; requests pass through `bridge.request` into `respond`, which reads that
 * object afresh each time. Posted actions are answered by the test and stored, so the next inbox
 * shows them. The match, the worlds and the lobby's callbacks are mocks, and collaborators passed
 * in replace the default ones.
 */
import { type Mock, vi } from 'vitest';
import { DEFAULT_VERSUS_RULES } from '../../rules/versus/versus-rules';
import type { Challenge, MatchWorld, Participant, ParticipantStatus } from '../../rules/wire/challenge';
import type { RuntimeWindow } from '../../runtime/runtime-environment-types';
import { createChallengeService } from './challenge-service';
import type { ChallengeBridge } from './challenge-types';
import type { ChallengeCollaborators } from './collaborators';

/**
 * The id decides who is a bot: 'bot:1' is one, 'Ana' isn't.
 */
export const guest = (id: string, status: ParticipantStatus = 'pending'): Participant => ({
  id,
  name: id,
  avatar: '',
  elo: 1200,
  piece: 'pawn',
  status,
  bot: id.startsWith('bot:'),
});

/** Ana invites the player, whose id is "me". */
export const invitation = (changes: Partial<Challenge> = {}): Challenge => ({
  id: 'c1',
  revision: 1,
  state: 'waiting',
  gameMode: 'versus',
  createdAt: 1,
  host: guest('Ana'),
  participants: [guest('me')],
  roster: [],
  rules: DEFAULT_VERSUS_RULES,
  content: null,
  preflight: true,
  ...changes,
});

/**
 * `world` is merged into the default world, but `changes` is laid over the whole challenge and not
 * merged deeply: a `match` given there replaces the entire match, `world` and `guideOpen`
 * included.
 */
export const started = (
  world: Partial<MatchWorld>,
  changes: Partial<Challenge> = {},
  guideOpen = false,
): Challenge =>
  invitation({
    state: 'started',
    roster: ['Ana', 'me'],
    participants: [guest('me', 'accepted')],
    match: {
      pieceSeed: 1,
      controlsGuide: { required: guideOpen, closed: false },
      players: ['Ana', 'me'].map((id) => ({
        id,
        name: id,
        status: 'alive',
        score: 0,
        finishedLevels: 0,
        completedLevels: 0,
        eloAtStart: 300,
      })),
      world: {
        round: 1,
        phase: 'preparing',
        id: 'deathmatch',
        mode: 'deathmatch',
        readyIds: [],
        completed: [],
        ...world,
      },
    },
    ...changes,
  });

/**
 * Has the shape of a failed lobby request, which carries `status` and `code` on the error.
 */
export const refusal = (status: number, code?: string): Error =>
  Object.assign(new Error('Refused'), { status, code });

type Body = Record<string, unknown>;

/** The service on the test's page, before a server that answers what the test tells it to. */
export function setUpChallenges(collaborators: Partial<ChallengeCollaborators> = {}) {
  const page = window as RuntimeWindow;
  const server = {
    user: 'me',
    refuses: false,
    challenges: [] as Challenge[],
    ignoredIds: [] as string[],
    clockAhead: 0,
    fetches: 0,
    inboxDelay: Promise.resolve(),
    answer: vi.fn<(body: Body) => Challenge | Promise<Challenge>>(),
  };

  // Three cases: a reset names the ignored ids, another body is an action for `answer`, and no
  // body at all is a fetch of the inbox. As a bare mock gives undefined, a test that sends an
  // action must first say what comes back.
  async function respond(body?: Body): Promise<object> {
    if (body?.action === 'reset') return { ignoredIds: server.ignoredIds };
    if (body) {
      const challenge = await server.answer(body);
      // The answer takes the place of the challenge with the same id, so an inbox fetched later
      // agrees with it.
      server.challenges = [...server.challenges.filter(({ id }) => id !== challenge.id), challenge];
      return { challenge };
    }
    server.fetches++;
    const hosted = server.challenges.find(({ host }) => host.id === 'me');
    const incoming = server.challenges.filter((challenge) => challenge !== hosted);
    // The wait comes after the inbox was put together. With a pending `inboxDelay`, a test can
    // change the challenges meanwhile and have the older state arrive late.
    await server.inboxDelay;
    return { hosted, incoming };
  }

  // A mock that isn't told otherwise returns undefined, so questions such as `gameplayActive` or
  // `inMatch` count as no.
  const spies = <Name extends string>(...names: Name[]) =>
    Object.fromEntries(names.map((name) => [name, vi.fn()])) as Record<Name, Mock>;
  const lobby = spies(
    'navigate',
    'confirm',
    'playDeathSound',
    'onRulesUpdated',
    'onChange',
    'onSelectionReset',
    'onPreaccepted',
    'onInvitationReceived',
    'onRoomActive',
    'onFocus',
    'onStarted',
    'onWorldStarted',
    'onMatchUpdate',
    'onMatchEliminated',
    'onMatchResult',
    'onMatchExit',
    'selectMode',
    'prepareFriendLobby',
    'inviteToOpenLobby',
    'contentSummary',
    'contentName',
    'contentImage',
    'gameplayActive',
    'inMatch',
    'isPressUsed',
    'content',
    'botScores',
    'ownRank',
  );
  const bridge: ChallengeBridge = {
    ...lobby,
    environment: {
      window: page,
      document,
      navigator,
      crypto,
      persistentStore: localStorage,
      windowStore: sessionStorage,
      performance,
      // The global timer is looked up at each call, so fake timers that a test installs later
      // still apply. Node's timer object becomes its numeric id, which `clearTimeout` accepts too.
      requestFrame: (callback) => Number(setTimeout(callback, 16)),
      cancelFrame: clearTimeout,
      startTimeout: (callback, ms) => Number(setTimeout(callback, ms)),
      cancelTimeout: (handle) => clearTimeout(handle ?? undefined),
      startInterval: (callback, ms) => Number(setInterval(callback, ms)),
      cancelInterval: (handle) => clearInterval(handle ?? undefined),
      enqueueMicrotask: (callback) => void Promise.resolve().then(callback),
    },
    user: () => ({ sub: server.user }),
    // One flag drives both answers: setting `refuses` ends the account at the next check and marks
    // the end as a refusal.
    active: () => !server.refuses,
    refused: () => server.refuses,
    language: () => 'en',
    mode: () => 'versus',
    worlds: () => [],
    controlsGuide: () => ({ controlsGuideSupported: 1 }),
    // Each answer carries the server's time; `clockAhead` moves it away from the page's clock.
    request: async (_, { body }) => ({
      ...(await respond(body)),
      serverTimeMs: Date.now() + server.clockAhead,
    }),
  };
  // The two defaults below are overwritten while the service is built, as it calls `createMatch`
  // and `createWorlds` then. A test that passes its own factories gets these inert ones back.
  let onMatchExit = (_: Challenge) => {};
  let cancelSelection = async (_: string) => false;
  const overlay = () => spies('ingest', 'visible', 'handleGamepad', 'refreshLanguage', 'reset');
  const service = createChallengeService(bridge, {
    createMatch(match) {
      onMatchExit = match.onExit;
      // `joined` returns undefined here, so a change of account doesn't call `exit` unless the
      // test makes `joined` true.
      return { ...overlay(), ...spies('eliminate', 'leave', 'exit', 'joined'), canPlay: () => true };
    },
    createWorlds(worlds) {
      ({ cancelSelection } = worlds);
      return { ...overlay(), ...spies('syncInitial', 'reportFinish', 'reportLevel') };
    },
    competitiveLevel: ({ xpPerUpgrade }) => (xpPerUpgrade === 500 ? 100 : 75),
    pieces: {
      ...spies('remember', 'next', 'reconcile'),
      remembered: () => 'rook',
      selector: () => document.createElement('span'),
    },
    ...collaborators,
  });

  return {
    service,
    server,
    lobby,
    notice: document.getElementById('versus-challenge-notice')!,
    onMatchExit,
    cancelSelection,
    sent: () => server.answer.mock.calls.map(([body]) => body),
    // Replaces all that the server holds, then waits for the refresh.
    async deliver(...challenges: Challenge[]) {
      server.challenges = challenges;
      await service.refresh();
    },
  };
}
