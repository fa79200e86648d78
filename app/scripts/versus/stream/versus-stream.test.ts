/*
 * Drives whole streams through the fixture and checks what leaves them by socket and by data
 * channel, and what reaches the bridge. Time moves in two ways that must not be confused:
 * advancing the fake timers runs timeouts and moves the clock, while `stream.tick(now)` merely
 * tells the stream a time. The order of the roster matters in the setups, because the first living
 * rival is the one that gets watched and the first id is the host.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { encodeBoard } from './board-codec';
import { block, frameOf, matchOf, playing } from './stream.fixture';

// Starting at 0 makes the clock read 150 once `playing` has returned.
beforeEach(() => void vi.useFakeTimers({ now: 0 }));
afterEach(() => void vi.useRealTimers());

/**
 * A whole frame, since it is encoded without a predecessor.
 */
const board = (sequence: number) => encodeBoard(frameOf(0, block(1)), null, sequence)?.packet;

// Nothing ticks here, so the repeats come from timers alone. The fourth subscription is the one
// `reconnect` makes, and the board that answers it stops further repeats.
it('subscribes three times to a silent rival, and no more once one answers', () => {
  const { stream, sentAs, signal } = playing(matchOf(['me', 'ann']));
  vi.advanceTimersByTime(60_000);
  expect(sentAs('stream.subscribe')).toHaveLength(3);
  stream.reconnect();
  signal('ann', 'board', board(1));
  vi.advanceTimersByTime(60_000);
  expect(sentAs('stream.subscribe')).toHaveLength(4);
});

// Sequence 1 is lower than the 7 on show. It is accepted because reconnecting forgets the base
// that sequences are compared with, though the picture stays.
it("keeps a rival's last picture while the socket is renewed, and takes any whole frame after it", () => {
  const { stream, bridge, signal } = playing(matchOf(['me', 'ann']));
  const shown = () => bridge.onBoard.mock.lastCall?.[0]?.current.sequence;
  signal('ann', 'board', board(7));
  stream.reconnect();
  expect(shown()).toBe(7);
  signal('ann', 'board', board(1));
  expect(shown()).toBe(1);
});

// Two streams face each other, and both call themselves "me". The test carries the offers of one
// to the other under the name "ann". The watcher plays co-op, so the event it sent over the lost
// channel has to be said again through the socket.
it('finds its watcher again when the socket is renewed before their channel has opened', async () => {
  const watched = playing(matchOf(['me', 'ann']));
  const watcher = playing({ ...matchOf(['me', 'ann']), gameMode: 'coop' });
  const offers = () => watched.sentAs('stream.send');
  /** As the service does, which names the sender's socket. */
  async function passOffer(connectionId: string): Promise<void> {
    // Offers and answers are made in promises, which need a turn before and after the handover.
    await vi.advanceTimersByTimeAsync(0);
    watcher.receive({ ...offers().at(-1), type: 'stream.message', from: 'ann', connectionId });
    await vi.advanceTimersByTimeAsync(0);
  }
  watched.watchedBy('ann', '0-0-0-0-1');
  await passOffer('old');
  // Only this end knows a channel that is lost.
  watcher.channels[0].open();
  watcher.stream.sendAttackTo('ann', { kind: 'coop_modal' });
  watched.stream.reconnect();
  await passOffer('new');
  // From another window of the same player.
  watcher.signal('ann', 'offer', { sdp: '' });
  // The new socket replaces the old one under the same watch, but a further offer from a third
  // connection is turned away with a close.
  expect(watcher.sentAs('stream.send')).toMatchObject([
    { connectionId: 'old', kind: 'answer' },
    { connectionId: 'new', kind: 'answer' },
    { connectionId: 'ann-socket', kind: 'close' },
  ]);
  expect(watcher.sentAs('match.event')).toMatchObject([{ payload: { kind: 'coop_modal' } }]);

  // Once the channel is open it no longer depends on the socket, so this renewal makes no third
  // offer.
  watched.channels.at(-1)?.open();
  watched.stream.reconnect();
  await vi.advanceTimersByTimeAsync(0);
  expect(offers()).toHaveLength(2);
});

// Neither a watcher outside the roster nor the same watch asked for twice gets a channel of its
// own, hence the single one. A frame that wasn't whole would show up in the final list as
// something other than its time, and the congested capture at 10 200 must be absent from it.
it('publishes a still board once in 10 s, whole on a resync, and not into a congested channel', () => {
  const { stream, channels, watchedBy, receive } = playing(matchOf(['me', 'ann']));
  stream.setCapture((now) => frameOf(now, block(1)));
  watchedBy('stranger', 'other', 'elsewhere');
  watchedBy('ann');
  watchedBy('ann');
  expect(channels).toHaveLength(1);
  channels[0].open();
  for (let now = 0; now <= 10_000; now += 100) stream.tick(now);
  receive({ type: 'stream.message', watchId: 'watch', connectionId: 'theirs', from: 'ann', kind: 'resync' });
  stream.tick(10_100);
  channels[0].bufferedAmount = 65_536;
  stream.captureFullNow(10_200);
  expect(channels[0].sent.map(({ p }) => p?.full && p.t)).toEqual([0, 10_000, 10_100]);
});

// The channel opens at 150 ms, so the tick at 20 150 finds it silent for 20 s. Opening it asks for
// a whole frame first, which is why `resync` comes before the attack.
it('attacks over the open channel, and starts anew when that falls silent', () => {
  const { stream, channels, signal, sentAs } = playing(matchOf(['me', 'ann']));
  signal('ann', 'offer', { sdp: '' });
  channels[0].open();
  stream.sendAttack({ kind: 'mess' });
  expect(channels[0].sent.map(({ k }) => k)).toEqual(['resync', 'attack']);
  stream.tick(20_150);
  expect(sentAs('stream.send')).toMatchObject([{ kind: 'close' }]);
  expect(sentAs('stream.subscribe')).toHaveLength(2);
});

// The gaps between the attempts are 20, 40, 80 and 160 s, doubling with each failure. The
// candidates sent every second keep the subscription answered, so that what is measured is the
// wait for a channel and not the repeats to a silent rival.
it('tries a channel that does not open again, ever more patiently, and never the one of a bot', () => {
  const subscribedAt = (watched: string) => {
    const { stream, sentAs, receive } = playing(matchOf(['me', watched, 'ann']));
    const times: number[] = [];
    for (let now = 1000; now <= 400_000; now += 1000) {
      vi.advanceTimersByTime(1000);
      const before = sentAs('stream.subscribe').length;
      stream.tick(Date.now());
      const { watchId } = sentAs('stream.subscribe').at(-1) as { watchId?: string };
      // The rival answers each time, but no way leads to him.
      if (sentAs('stream.subscribe').length > before) times.push(now / 1000);
      const message = { type: 'stream.message', watchId, connectionId: 'theirs' };
      receive({ ...message, from: watched, kind: 'candidate', payload: {} });
    }
    return times;
  };
  expect(subscribedAt('bob')).toEqual([20, 60, 140, 300]);
  expect(subscribedAt('bot:1')).toEqual([]);
});

// 50 s of silence would end the channel of a versus match. The three packets are the `resync` of
// the opening and the two events. After the failure `coop_modal` is repeated through the socket,
// while `coop_piece_state` is not.
it('keeps the silent channel of a co-op game, and says again what a broken one may have swallowed', () => {
  const { stream, channels, signal, sentAs, connections } = playing({
    ...matchOf(['me', 'ann']),
    gameMode: 'coop',
  });
  signal('ann', 'offer', { sdp: '' });
  channels[0].open();
  stream.tick(50_000);
  for (const kind of ['coop_modal', 'coop_piece_state']) stream.sendAttackTo('ann', { kind });
  expect([channels[0].sent.length, sentAs('stream.subscribe').length]).toEqual([3, 1]);

  Object.assign(connections[0], { connectionState: 'failed' });
  connections[0].onconnectionstatechange?.();
  stream.tick(50_100);
  expect(sentAs('stream.subscribe')).toHaveLength(2);
  expect(sentAs('match.event')).toMatchObject([{ targetId: 'ann', payload: { kind: 'coop_modal' } }]);
});

// Bob falls while his attack is still waiting, so `b` is never sent. `a` can be consumed once, and
// only under the target it was sent to.
it('holds attacks in order while the socket is away, and drops those on a fallen rival', () => {
  const { stream, bridge, sentAs } = playing(matchOf(['me', 'ann', 'bob']));
  bridge.connected.mockReturnValue(false);
  for (const [target, id] of [
    ['ann', 'a'],
    ['bob', 'b'],
    ['ann', 'c'],
  ])
    stream.sendAttackTo(target, { id, kind: 'mess' });
  bridge.connected.mockReturnValue(true);
  stream.ingest(matchOf(['me', 'ann', 'bob'], ['bob']));
  stream.tick(300);
  expect(sentAs('match.event')).toMatchObject([{ payload: { id: 'a' } }, { payload: { id: 'c' } }]);
  expect(['bob', 'ann', 'ann'].map((target) => stream.consumeSentAttack('a', target))).toEqual([
    false,
    true,
    false,
  ]);
});

// Ann is the host and also the first rival, so neither target is the selected one. The attack on
// the bot is addressed to her and names the bot in `botId`.
it('reaches rivals who are not selected: a bot of another machine through its host', () => {
  const { stream, sentAs } = playing(matchOf(['ann', 'me', 'bob', 'bot:far']));
  for (const target of ['bot:far', 'bob']) stream.sendAttackTo(target, { kind: 'mess' });
  expect(sentAs('match.event')).toMatchObject([{ targetId: 'ann', botId: 'bot:far' }, { targetId: 'bob' }]);
});

// Ann has fallen as a player, so the bot is the rival being watched, yet her machine still speaks
// for it. The attack has to go to the connection that was heard last.
it("sees and reaches a bot of another machine after its host's socket was renewed", () => {
  const { stream, receive, sentAs } = playing(matchOf(['ann', 'me', 'bot:1'], ['ann']));
  for (const [sequence, connectionId] of ['old', 'new'].entries()) {
    const message = { type: 'stream.message', watchId: '0-0-0-0-1', connectionId, from: 'ann' };
    receive({ ...message, kind: 'board', payload: board(sequence + 1) });
  }
  stream.sendAttack({ kind: 'mess' });
  expect(stream.state()?.sequence).toBe(2);
  expect(sentAs('stream.send')).toMatchObject([{ connectionId: 'new', kind: 'attack' }]);
});

// There is no bot transport here, so the message gets as far as the stream's own check of `botId`.
it('does not suffer an attack that is meant for a bot', () => {
  const { bridge, receive } = playing(matchOf(['me', 'ann', 'bot:1']));
  receive({
    type: 'match.event',
    from: 'ann',
    botId: 'bot:1',
    kind: 'attack',
    payload: { id: 'a', kind: 'mess' },
  });
  expect(bridge.onAttack).not.toHaveBeenCalled();
});

// Ann is selected. A board that comes from bob under her watch proves nothing about her, so the
// attack is still refused.
it('attacks in a race only a rival who is seen playing', () => {
  const { stream, signal } = playing(matchOf(['me', 'ann', 'bob'], [], 'campaign_race'));
  signal('bob', 'board', board(1));
  expect(stream.sendAttack({ kind: 'mess' })).toBe(false);
  signal('ann', 'board', board(1));
  expect(stream.sendAttack({ kind: 'mess' })).toBe(true);
});

// The handler answers with a promise, so the results leave a turn later. Towards a human the id of
// the attack, `a`, replaces the `own` of the answer; towards a bot the answer keeps its id and
// gains the kind.
it('answers a human and a bot of another machine through the socket', async () => {
  const { bridge, receive, sentAs } = playing(matchOf(['ann', 'me', 'bot:1']));
  bridge.onAttack.mockResolvedValue({ stolen: 3, id: 'own' });
  receive({ type: 'match.event', from: 'ann', kind: 'attack', payload: { id: 'a', kind: 'steal_xp' } });
  receive({ type: 'bot.attack', from: 'bot:1', payload: { id: 'b', kind: 'steal_xp' } });
  await vi.advanceTimersByTimeAsync(0);
  expect(sentAs('match.event')).toMatchObject([{ targetId: 'ann', payload: { id: 'a', stolen: 3 } }]);
  expect(sentAs('bot.attack_result')).toMatchObject([
    { botId: 'bot:1', payload: { id: 'own', kind: 'steal_xp' } },
  ]);
});

// The frame passes through the codec and must come out with its entity unchanged.
it('shows and attacks a bot of this machine without the network', () => {
  const yes = () => true;
  const sendAttack = vi.fn(yes);
  const { stream, sentAs } = playing(matchOf(['me', 'bot:1']), {
    handleNetworkMessage: yes,
    observe: yes,
    authoritative: yes,
    active: yes,
    sendAttack,
    sendAttackResult: yes,
    needsLocalState: yes,
    sendLocalState: yes,
  });
  stream.receiveBotFrame('bot:1', frameOf(0, block(4)));
  stream.sendAttack({ kind: 'mess' });
  expect(stream.state()?.entities.get(4)).toEqual(block(4));
  expect(sendAttack).toHaveBeenCalledOnce();
  expect(sentAs('stream.subscribe')).toEqual([]);
});

// The same object is changed in place, so a change has to be noticed by its contents. The last
// rank goes out at 11 001 because 10 s have passed since the one at 1001.
it('tells a new score once a second, a new effect at once and the same rank every 10 s', () => {
  const { stream, sentAs } = playing(matchOf(['me', 'ann']));
  const rank = { level: 1, score: 0, effects: [], iceBootActive: false, hookShieldActive: false };
  stream.setCaptureRank(() => rank);
  const sentBy = (now: number, change = {}) => {
    Object.assign(rank, change);
    stream.tick(now);
    return sentAs('rank.update').length;
  };
  expect([
    sentBy(0),
    sentBy(999, { score: 5 }),
    sentBy(1000),
    sentBy(1001, { iceBootActive: true }),
    sentBy(10_000),
    sentBy(11_001),
  ]).toEqual([1, 1, 2, 3, 3, 4]);
});
