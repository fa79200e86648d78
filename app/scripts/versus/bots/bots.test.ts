// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { versusBot } from '../../rules/versus/versus-bots';
import type { Challenge } from '../../rules/wire/challenge';
import type { ClientMessage } from '../../rules/wire/socket';
import { clockedPage } from '../clocked-page.fixture';
import { snapshot } from '../match/session/match.fixture';
import type { BotSummary, RankRecord } from '../stream/intel-types';
import { block, frameOf } from '../stream/stream.fixture';
import { createBotHostTransport } from './host/host-transport';
import type { BotHostTransportBridge } from './host/hosted-match';
import { createBotChallengeLaunch } from './runner/challenge-launch';
import { createBotRunnerLobby } from './runner/runner-lobby';
import type { BotRunnerStatus } from './runtime/memory-runner';
import { selectBotAttackTarget } from './standings';

const [BIP, HAL] = ['bot:beginner', 'bot:expert'];
/**
 * The order counts: the table of draws near the end expects targets along it, with the shooter
 * left out.
 */
const ROSTER = ['ana', 'ben', BIP, HAL];
const SCOPE = { challengeId: 'm1', round: 1 };
const RANK: RankRecord = { level: 1, score: 10, effects: [], iceBootActive: false, hookShieldActive: false };
/**
 * Also lets settled promises run their callbacks, so `wait(0)` is enough to pass a packet on
 * without moving the clock.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A bot's real lobby, before a game that only takes notes. */
function createBot(emit: (packet: unknown) => void) {
  const bot = {
    state: 'ready' as BotRunnerStatus['state'],
    closed: false,
    rank: RANK,
    // A placeholder until the lobby subscribes and puts its own receiver here.
    receive(_: unknown) {},
    onAttack: vi.fn((): unknown => ({ taken: 3 })),
    onAttackResult: vi.fn(),
  };
  // The spread copies values once. The mocks stay the same functions, so tests can inspect them,
  // but a later change of `rank` reaches the lobby only through the closure given to
  // `setCaptureRank`.
  const lobby = createBotRunnerLobby({
    ...bot,
    environment: { ...clockedPage(), enqueueMicrotask: (task) => void Promise.resolve().then(task) },
    channel: {
      send(packet) {
        emit(packet);
        return true;
      },
      subscribe(receive) {
        bot.receive = receive;
        return () => {};
      },
    },
    onChallenge() {},
    onRank() {},
    filterIntel: (intel) => ({ ...intel, items: [] }),
    random: () => 0,
  });
  lobby.stream.setCaptureRank(() => bot.rank);
  // The block varies with the time, so captures at 100, 200 and 300 differ from each other and
  // leave a change to send.
  lobby.stream.setCapture((now) => frameOf(now, block(1, now % 500)));
  // Hands back `bot` itself, not a copy: the closures above read `rank` from it and write
  // `receive` to it, so a test's change has to land on this very object.
  return Object.assign(bot, lobby);
}

/** Ana's page hosts the match. */
async function hosting(
  challenge = snapshot({ roster: ROSTER }),
  bridge: Partial<BotHostTransportBridge> = {},
) {
  const bots: Record<string, ReturnType<typeof createBot>> = {};
  const socket: ClientMessage[] = [];
  const page = {
    onAction: vi.fn(async (): Promise<Challenge | false> => false),
    onQuickMessage: vi.fn(),
    isMatchShown: vi.fn(() => true),
  };
  const host = createBotHostTransport({
    ...page,
    environment: clockedPage(),
    ownerId: () => 'ana',
    connected: () => true,
    // `push` answers the new length, which is at least 1, so each message counts as sent.
    send: (message) => socket.push(message) > 0,
    createRunner(botId, emit) {
      const bot = createBot(emit);
      bots[botId] = bot;
      return {
        postMessage(packet) {
          // Looked up at the time of the call, since the lobby replaces `receive` after the object
          // is made.
          bot.receive(packet);
          return true;
        },
        close: () => void Object.assign(bot, { closed: true }),
        // Read live, so a test can make a runner fail later by setting `state`.
        status: () => ({ state: bot.state, error: '' }),
      };
    },
    ...bridge,
  });
  host.update(challenge);
  // Gives the promises started by the first snapshot a chance to settle before the test goes on.
  await wait(0);
  return {
    host,
    bots,
    ...page,
    sent: (action: string) => socket.filter((message) => message.action === action),
  };
}

describe('the host and its bots', () => {
  test('only the host runs bots, and only the living ones', async () => {
    expect((await hosting(undefined, { ownerId: () => 'ben' })).bots).toEqual({});
    const { host, bots } = await hosting();
    // Only this bot reports its rank, hence 10 points for it and 0 for the other. Its score
    // outlives its runner, which the next snapshot closes.
    bots[BIP].stream.tick(Date.now());
    host.update(snapshot({ roster: ROSTER, out: { [BIP]: 'overflow' } }));
    expect([bots[BIP].closed, bots[HAL].closed, host.scores()]).toEqual([
      true,
      false,
      { [BIP]: 10, [HAL]: 0 },
    ]);
    host.close();
    // The count takes in the fake timers of ben's page as well, so a page without bots mustn't
    // leave one running either.
    expect([bots[HAL].closed, vi.getTimerCount()]).toEqual([true, 0]);
  });

  test('attacks find bots, the local player and remote players, and their results come back', async () => {
    const { host, bots, sent } = await hosting(undefined, { onAttack: async () => ({ taken: 1 }) });
    const { stream, onAttackResult } = bots[HAL];
    // One attack for each route: another bot answers 3 from its own mock, ana's page answers 1
    // through the bridge, and ben has to be asked over the socket.
    for (const id of [BIP, 'ana', 'ben']) stream.sendAttackTo(id, { id: `to-${id}`, kind: 'mess' });
    await wait(0);
    const answer = { ...SCOPE, type: 'bot.attack_result', botId: HAL, from: 'ben' } as const;
    // The match is in round 1, so an answer from round 2 is refused and doesn't show up among the
    // results below.
    expect(host.handleNetworkMessage({ ...answer, round: 2, payload: { id: 'old' } })).toBe(false);
    host.handleNetworkMessage({ ...answer, payload: { id: 'to-ben' } });

    // Ben's result comes last because his answer is fed in by hand after the two local ones have
    // settled.
    expect(onAttackResult.mock.calls.map(([result, { from }]) => [from, result])).toEqual([
      [BIP, { id: `to-${BIP}`, kind: 'mess', taken: 3 }],
      ['ana', { id: 'to-ana', kind: 'mess', taken: 1 }],
      ['ben', { id: 'to-ben' }],
    ]);
    expect(sent('bot.attack')).toMatchObject([{ ...SCOPE, botId: HAL, targetId: 'ben' }]);
    expect(sent('bot.attack_notice')).toHaveLength(3);
    // A sent attack can be claimed once; the second claim finds nothing.
    expect([1, 2].map(() => stream.consumeSentAttack('to-ben', 'ben'))).toEqual([true, false]);
  });

  test('a remote player attacks a bot without watching it, and is answered', async () => {
    const { host, sent } = await hosting();
    const event = {
      ...SCOPE,
      type: 'match.event',
      kind: 'attack',
      from: 'ben',
      targetId: 'ana',
      payload: { id: 'far', kind: 'mess' },
    } as const;
    // Without a `botId` the event is aimed at ana herself and isn't the host's to handle. The
    // method is passed bare, so it has to work without `this`.
    expect([event, { ...event, botId: HAL }].map(host.handleNetworkMessage)).toEqual([false, true]);
    await wait(0);
    expect(sent('bot.attack_result')).toMatchObject([
      { botId: HAL, targetId: 'ben', payload: { id: 'far' } },
    ]);
  });

  test('in a race a bot attacks only whom it sees playing, and sees no hidden items', async () => {
    const { host, bots } = await hosting(snapshot({ roster: ROSTER, world: { mode: 'campaign_race' } }));
    const { stream } = bots[HAL];
    const tell = (activity: number, now: number) =>
      host.sendLocalState({ activity, intel: { items: ['bomb'] } } as BotSummary, RANK, now);
    tell(5, 1000);
    expect(stream.sendAttack({ kind: 'mess' })).toBe(false);
    // The state told at 1000 starts a pause of 400 ms: 1399 is refused and 1400 goes through.
    // Until then the bot still goes by activity 5 and has nobody to attack.
    expect([tell(0, 1399), tell(0, 1400)]).toEqual([false, true]);
    // The bomb was sent, but `filterIntel` in `createBot` empties the items before the bot can see
    // them.
    expect([stream.selected(), stream.opponentSummary()?.intel]).toEqual(['ana', { items: [] }]);
  });

  test('a rank goes out once a second, unchanged every ten, and with a new effect at once', async () => {
    const { bots, sent } = await hosting();
    // Answers the total so far, not the number since the last call. Only HAL is ticked, so the
    // other bot adds nothing.
    const published = async (afterMs: number, change: Partial<RankRecord>) => {
      await wait(afterMs);
      // A new object instead of a write into the old one, because `RANK` is shared by all the
      // tests.
      bots[HAL].rank = { ...bots[HAL].rank, ...change };
      bots[HAL].stream.tick(Date.now());
      return sent('bot.rank.update').length;
    };
    expect(await published(0, {})).toBe(1);
    // The new score is held back at 400 ms and goes out at 1000. The effect at 1400 doesn't wait,
    // and it restarts the ten seconds: 10,400 is too early, 11,400 is due.
    expect(await published(400, { score: 20 })).toBe(1);
    expect(await published(600, {})).toBe(2);
    expect(await published(400, { iceBootActive: true })).toBe(3);
    expect(await published(9000, {})).toBe(3);
    expect(await published(1000, {})).toBe(4);
  });

  test('a remote viewer gets a full frame, then changes, and may attack until it leaves', async () => {
    const { host, bots, sent } = await hosting();
    const peer = { ...SCOPE, watchId: 'w', connectionId: 'c' };
    const say = (kind: 'attack' | 'close' | 'resync', connectionId = 'c') =>
      host.handleNetworkMessage({
        ...peer,
        connectionId,
        type: 'stream.message',
        from: 'ben',
        kind,
        payload: { id: 'a', kind: 'mess' },
      });
    // With nobody watching, a capture is refused.
    expect(bots[HAL].stream.captureNow(1)).toBe(false);
    host.handleNetworkMessage({ ...peer, type: 'stream.watch', watcherId: 'ben', targetId: HAL });
    bots[HAL].stream.captureNow(100);
    bots[HAL].stream.captureNow(200);
    // The viewer asks to start over, so the third frame is full again where a change would have
    // been due.
    say('resync');
    bots[HAL].stream.captureNow(300);
    expect(sent('stream.send').map((message) => JSON.stringify(message).includes('"full"'))).toEqual([
      true,
      false,
      true,
    ]);

    // The watch is the same but the connection isn't, so this attack is dropped and the bot is hit
    // once, by the next line.
    say('attack', 'another');
    say('attack');
    expect(bots[HAL].onAttack).toHaveBeenCalledOnce();
    say('close');
    expect(bots[HAL].stream.isObserved()).toBe(false);
  });

  test('bots greet in turn after the countdown, and say farewell once', async () => {
    const { host, sent, onQuickMessage } = await hosting(
      snapshot({ roster: ROSTER, launchAt: Date.now() + 3000 }),
    );
    // Ana's lines arrive through the callback and ben's through the socket; two bots greeting two
    // humans make four in all.
    const lines = () => onQuickMessage.mock.calls.length + sent('bot.quick_message').length;
    // Added up, the lines fall at 3300, 3480, 4000 and 4180 ms, the first of them 300 ms after the
    // launch at 3000. Each is checked 1 ms early to show that it isn't there yet.
    for (const [spoken, gapMs] of [3300, 180, 520, 180].entries()) {
      await wait(gapMs - 1);
      expect(lines()).toBe(spoken);
      await wait(1);
      // Another snapshot between two lines must neither start the greetings over nor cancel those
      // still to come.
      host.update(snapshot({ roster: ROSTER }));
    }
    // The same result comes twice, yet each bot says farewell once: HAL as the winner, the other
    // as a loser.
    for (const _ of [1, 2]) host.update(snapshot({ roster: ROSTER, result: { winnerId: HAL } }));
    expect(onQuickMessage.mock.calls.map(([{ category }]) => category)).toEqual([
      'start',
      'start',
      'finalLose',
      'finalWin',
    ]);
  });

  test('a greeting waits for a page that is slow to show the match', async () => {
    const { isMatchShown, onQuickMessage } = await hosting(
      snapshot({ roster: ROSTER, launchAt: Date.now() }),
    );
    // There is still time to hide the match here, because a greeting isn't said at the very moment
    // of the launch.
    isMatchShown.mockReturnValue(false);
    await wait(10_000);
    expect(onQuickMessage).not.toHaveBeenCalled();
    isMatchShown.mockReturnValue(true);
    await wait(10_000);
    expect(onQuickMessage.mock.calls.map(([{ category }]) => category)).toEqual(['start', 'start']);
  });

  test('a report is answered by the service, or false after 15 s', async () => {
    const { bots, onAction } = await hosting();
    const { worlds } = bots[HAL].challenges;
    // The first report gets a snapshot and counts as true. The second one fails, and the bot is
    // told false instead of seeing the error.
    onAction.mockResolvedValueOnce(snapshot({ roster: ROSTER })).mockRejectedValueOnce(new Error('lost'));
    expect([await worlds.reportLevel(2, 10.6), await worlds.reportFinish(2)]).toEqual([true, false]);
    expect(onAction).toHaveBeenCalledWith(HAL, 'level_complete', 'm1', { round: 1, level: 2, score: 11 });
    onAction.mockReturnValueOnce(new Promise(() => {}));
    // Not awaited yet: the clock is fake and stands still until `wait` moves it, so awaiting here
    // would hang.
    const unanswered = worlds.reportFinish(3);
    await wait(15_000);
    expect(await unanswered).toBe(false);
  });

  test("a bot goes by the service's clock, not by that of its host's machine", async () => {
    // A minute ahead of the page, so a bot that read the local clock would be off by 60,000 ms.
    const serverNow = () => Date.now() + 60_000;
    const { bots } = await hosting(undefined, { serverNow });
    await wait(2000);
    expect(bots[HAL].challenges.serverNow()).toBe(serverNow());
  });

  test.each([
    ['eliminate', { cause: 'skull', score: 10, health: 900 }],
    ['forfeit', { cause: 'disconnect' }],
  ])('"%s" is repeated every 10 s until a snapshot shows it', async (action, data) => {
    const { host, bots, onAction } = await hosting();
    // The bot itself does nothing here; the host sees the failed status and gives up the match on
    // its behalf.
    if (action === 'forfeit') bots[HAL].state = 'failed';
    else {
      bots[HAL].rank = { ...RANK, health: 900 };
      bots[HAL].challenges.match.eliminate('eliminate', 'skull');
      // Its game is cleared soon after.
      bots[HAL].rank = RANK;
    }
    // `onAction` answers false by default, so the host keeps trying, and three tries 10 s apart
    // fit into 25 s. Once the snapshot lists the bot as out, whatever the cause, the next 25 s add
    // none.
    await wait(25_000);
    const fallen = snapshot({ roster: ROSTER, out: { [HAL]: 'skull' } });
    host.update(fallen);
    await wait(25_000);
    expect(onAction.mock.calls).toEqual(Array(3).fill([HAL, action, 'm1', data]));
  });
});

test.each([
  ['ben', [0, 0.24, 0.25, 0.74, 0.75, 1], ['ana', 'ana', 'ben', 'ben', BIP, BIP]],
  [HAL, [0.33, 0.34, 0.66, 0.67], ['ana', 'ben', 'ben', BIP]],
])('when %s leads in health, the draws %j aim at %j', (leader, draws, targets) => {
  const challenge = snapshot({ roster: ROSTER, world: { mode: 'deathmatch' } });
  // The leader in health weighs double, and ana's 9000 points don't matter. With ben ahead the
  // weights are 1, 2, 1, so the limits lie at 0.25 and 0.75. With HAL ahead, who is the shooter
  // and no target, the other three share equally, with limits at 1/3 and 2/3. Players without a
  // rank can still be drawn.
  const ranks = new Map([
    ['ana', { health: 1, score: 9000 }],
    [leader, { health: 2, score: 0 }],
  ]);
  expect(draws.map((draw) => selectBotAttackTarget(challenge, HAL, ranks, () => draw))).toEqual(targets);
});

describe("a bot's world", () => {
  function launching() {
    const game = {
      isBooting: vi.fn(() => false),
      launchWorld: vi.fn(async () => {}),
      setBotMode: vi.fn(),
      reportError: vi.fn(),
    };
    const nothing = () => {};
    const launch = createBotChallengeLaunch({
      ...clockedPage(),
      ...game,
      profileForBot: versusBot,
      setIdentity: nothing,
      setSkill: nothing,
      setActiveChallenge: nothing,
      renderOpponents: nothing,
      syncLevelAdvance: nothing,
      prepareWorldUi: nothing,
    });
    // It is 5000 for the server and the start is at 7500, which leaves 2500 ms to wait; `scene`
    // comes last and can override any of it.
    const tell = (scene: Parameters<typeof snapshot>[0] = {}) =>
      launch.handle(snapshot({ roster: ROSTER, launchAt: 7500, ...scene }), 5000, HAL);
    return { ...game, tell };
  }

  test("starts once, at the server's time, and not before the bot has booted", async () => {
    const [prompt, slow] = [launching(), launching()];
    slow.isBooting.mockReturnValue(true);
    // The prompt bot hears the same snapshot twice, yet the mode is set once.
    for (const bot of [prompt, prompt, slow]) bot.tell();
    await wait(2499);
    expect(prompt.launchWorld).not.toHaveBeenCalled();
    await wait(1);
    expect(prompt.setBotMode.mock.calls).toEqual([[true]]);
    expect(slow.launchWorld).not.toHaveBeenCalled();
    slow.isBooting.mockReturnValue(false);
    // The start time has long come, so the slow bot launches within 25 ms of having booted.
    await wait(25);
    expect(slow.launchWorld).toHaveBeenCalledOnce();
  });

  test.each([{ result: {} }, { world: { round: 2, phase: 'preparing' } }] as const)(
    'is called off by %j',
    async (scene) => {
      const { tell, launchWorld } = launching();
      tell();
      tell(scene);
      await wait(5000);
      expect(launchWorld).not.toHaveBeenCalled();
    },
  );

  test('is tried again by the next snapshot after a failure', async () => {
    const { tell, launchWorld, setBotMode, reportError } = launching();
    launchWorld.mockRejectedValueOnce(new Error('no world'));
    for (const _ of [1, 2]) {
      tell();
      await wait(2500);
    }
    // One report for the failed launch and one `setBotMode(true)` for the good one: the mode isn't
    // switched when the launch fails.
    expect([reportError.mock.calls.length, setBotMode.mock.calls]).toEqual([1, [[true]]]);
  });
});
