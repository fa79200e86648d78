/*
 * Runs attacks through both players' real senders, routers, queue, mirror and result receivers,
 * and checks what remains in the logs, outboxes and timers. The groups follow an attack's life:
 * sending, checking on arrival, the reply, the timing of the presentation and reflection by the
 * mirror. A typical case sends through `ATTACKS`, sets what the victim's `apply` answers, calls
 * `deliver` to pass packets and time, and then compares the whole log, so an extra effect fails as
 * surely as a missing one.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { AttackAnswer } from './attack-packets';
import { createPipelineDuel, type PipelinePlayer } from './pipeline.fixture';

// Has to run before createPipelineDuel, because the queue keeps the Date it is given at creation
// and must get the fake one.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Send = PipelinePlayer['send'];
const ID = '0123ABCD-0000-4000-8000-000000000000';
const MIRROR = 'vs_magic_mirror';

/**
 * The keys also feed the first test below, so an attack added here is checked there for leftovers
 * without further work.
 */
const ATTACKS = {
  xp: (send: Send) => send.stealXP(),
  item: (send: Send) => send.stealItem(),
  card: (send: Send) => send.stealCard(),
  combo: (send: Send) => send.missionSteal('combo'),
  swarm: (send: Send) => send.parasiteSwarm(),
  items: (send: Send) => send.objectExchange(),
  cards: (send: Send) => send.cardExchange(),
  board: (send: Send) => send.boardExchange(),
  reverse: (send: Send) => send.reverse(60),
};
type Attack = keyof typeof ATTACKS;

describe('sending', () => {
  test.each(Object.keys(ATTACKS) as Attack[])('%s leaves nothing behind when it is not sent', (attack) => {
    const { ana } = createPipelineDuel();
    // The attack is refused twice, first by a paused rival and then by a dead connection. Neither
    // may leave a packet or an expiry timer.
    ana.game.rival.activity = 1;
    expect(ATTACKS[attack](ana.send)).toBe(false);
    ana.game.rival.activity = 0;
    ana.game.connected = false;
    expect(ATTACKS[attack](ana.send)).toBe(false);
    expect([ana.outbox, vi.getTimerCount()]).toEqual([[], 0]);
    // Both refusals together may log a single undo, and only for the two exchanges named here. The
    // card comes back "without card" because it was never spent.
    const undone: Record<string, string[]> = {
      cards: ['cards back without card'],
      board: ['board plays on'],
    };
    expect(ana.log).toEqual(undone[attack] ?? []);
  });

  test('walls and deathmatch attacks reach a paused rival, and damage is capped', () => {
    const { ana } = createPipelineDuel();
    // Object.assign returns `ana.game` itself, so the same statement can go on to pause the rival.
    Object.assign(ana.game, { mode: 'deathmatch' }).rival.activity = 1;
    const { wallUp, deathmatchDamage, deathmatchFlail } = ana.send;
    expect([deathmatchDamage(0.5), deathmatchFlail(30)]).toEqual([false, false]);
    // The amount of 2.5e9 is accepted but leaves as 1e9, whereas the flail of 30 above is refused
    // outright and not lowered to 25.
    expect([wallUp(), deathmatchDamage(2.5e9), deathmatchFlail(25)]).toEqual([true, true, true]);
    expect(ana.outbox).toMatchObject([{ kind: 'wallup' }, { amount: 1e9 }, { percent: 25 }]);
  });

  test('a card that could do nothing is not sent', () => {
    const { ana } = createPipelineDuel();
    Object.assign(ana.game.rival, { cols: 3, xp: 0 });
    // Accepts any kind of refusal, as long as none of the calls reports true. The rival already
    // stands at the minimum of 3 columns and has no XP to take.
    expect([ana.send.shrinkZone(), ana.send.stealXP(), ana.send.levelBack()]).not.toContain(true);
    ana.game.mode = 'campaign';
    expect([ana.send.parasiteSwarm(), ana.send.missionSteal('score')]).not.toContain(true);
  });

  test.each([
    ['items', 15600, ['items back with card', 'items swapped late']],
    ['cards', 22720, ['cards back with card', 'cards swapped late']],
    ['board', 12000, ['board back with card', 'boards swapped late']],
  ] as const)('%s lapses after %i ms, and a later reply still counts', async (attack, ms, log) => {
    const { ana, ben, deliver } = createPipelineDuel();
    ATTACKS[attack](ana.send);
    // One millisecond before the limit the expiry timer is still the only one running. The packet
    // waits in the outbox meanwhile, so Ben answers it only after the lapse.
    vi.advanceTimersByTime(ms - 1);
    expect(vi.getTimerCount()).toBe(1);
    vi.advanceTimersByTime(1);
    // One answer carries all three fields, so it suits whichever exchange the row sends.
    ben.apply.mockReturnValue({ items: [], cards: [], board: {} });
    await deliver();
    expect(ana.log).toEqual(log);
  });
});

describe('reception', () => {
  const brick = (count: number) => Array(count).fill('brick');
  // The last column holds what the checked attack contains besides id and kind; null means it
  // never reaches `apply`. A capacity of 5.9 is cut to 5 while 6 is refused, and the string '90'
  // passes as the number 90. The kind 'constructor' is a name plain objects inherit, so a careless
  // lookup would find it.
  test.each<[string, object, object | null]>([
    ['duel', { kind: 'fall_speed', amount: 99 }, { durationSeconds: 30, levelGeneration: 9 }],
    ['duel', { kind: 'fall_speed', durationSeconds: 90 }, null],
    ['duel', { kind: 'reverse', durationSeconds: '90' }, { durationSeconds: 90, levelGeneration: 9 }],
    ['duel', { kind: 'hallucinations' }, { durationSeconds: 15 }],
    ['duel', { kind: 'hallucinations', durationSeconds: { valueOf: 1 } }, null],
    ['duel', { kind: 'mess', levelGeneration: 2 }, { levelGeneration: 9 }],
    ['duel', { kind: 'steal_mission_combo', capacity: 5.9 }, { capacity: 5 }],
    ['duel', { kind: 'steal_mission_combo', capacity: 6 }, null],
    ['duel', { kind: 'parasite_swarm', boosted: 1 }, {}],
    ['duel', { kind: 'wallup', wallRows: [], wallTypes: brick(3) }, { wallRows: [brick(4)] }],
    ['duel', { kind: 'object_exchange', items: 3 }, null],
    ['duel', { kind: 'level_back' }, null],
    ['duel', { kind: 'deathmatch_flail', percent: 10 }, null],
    ['duel', { kind: 'constructor' }, null],
    ['duel', { kind: 'mess', id: ID.slice(1) }, null],
    ['campaign', { kind: 'level_back' }, {}],
    ['campaign', { kind: 'steal_mission_score', capacity: 10 }, null],
    ['deathmatch', { kind: 'deathmatch_flail', percent: 75 }, { percent: 75 }],
  ])('%s: %j, delivered twice', async (mode, fields, checked) => {
    const { ana, ben, deliver } = createPipelineDuel();
    const packet: Record<string, unknown> = { id: ID, ...fields };
    ben.game.mode = mode;
    // The same packet goes out twice under one id, and the second must be ignored, hence at most
    // one call below.
    ana.outbox.push(packet, packet);
    await deliver();
    expect(ben.apply.mock.calls.map(([attack]) => attack)).toEqual(
      checked ? [{ id: ID, kind: packet.kind, ...checked }] : [],
    );
  });

  test('a denied or unsound packet is not remembered; damage passes mirror and queue', () => {
    const { ben } = createPipelineDuel();
    // Each hit reuses one id, so the outcome shows which attempts were remembered.
    const hit = (amount: number) =>
      ben.router.receive({ id: ID, kind: 'deathmatch_damage', amount }, { from: 'ana' });
    ben.hold(MIRROR);
    Object.assign(ben.game, { mode: 'deathmatch', race: true, activity: 2 });
    expect(hit(5)).toEqual({ denied: true });
    ben.game.activity = 0;
    // The denied hit and the one above 1e9 left the id unused, so the 5 still counts. Only its
    // repeat is turned down as known.
    expect([hit(1e9 + 1), hit(5), hit(5)]).toEqual([false, true, false]);
    expect(ben.log).toEqual(['damage 5 ana']);
  });

  test('co-op and invasions go their own ways', () => {
    const { ben } = createPipelineDuel();
    ben.game.mode = 'coop';
    ben.router.receive({ kind: 'coop_move' }, { from: 'ana' });
    ben.router.receive({ id: ID, kind: 'invasion_close' }, { from: 'ana' });
    // Invasion messages are told apart by kind: the score lands as an outcome and the piece as a
    // reply, even though the mode is still co-op.
    for (const kind of ['invasion_score', 'invasion_piece'])
      ben.router.receiveResult({ id: ID, kind }, { from: 'ana' });
    expect(ben.log).toEqual(['coop', 'invasion', 'invasion outcome', 'invasion reply']);
  });
});

describe('replies', () => {
  // Each row pairs the victim's answer with the single log line it should cause. A combo steal of
  // 5 counts, but 6 exceeds the card's limit and returns the card. `busy` outweighs the items that
  // come with it.
  test.each<[Attack, AttackAnswer, string]>([
    ['xp', { amount: 30 }, 'xp 30'],
    ['xp', { blocked: true, amount: 30 }, 'status versus.stealBlocked'],
    ['item', { item: 'bomb' }, 'item bomb'],
    ['item', { denied: true }, 'returned vs_steal_item'],
    ['card', { item: { type: 'card' } }, 'card'],
    ['card', { item: 'bomb' }, 'returned vs_steal_card'],
    ['combo', { amount: 5 }, 'mission combo 5'],
    ['combo', { amount: 6 }, 'returned vs_steal_combo_5'],
    ['swarm', { blocked: true, attached: 0 }, 'status versus.parasiteBlocked'],
    ['items', { items: [] }, 'items swapped'],
    ['items', { busy: true, items: [] }, 'items back with card'],
    ['cards', { cards: [] }, 'cards swapped'],
    ['cards', { cards: 1 }, 'cards back with card'],
    ['board', { board: {} }, 'boards swapped'],
    ['board', { denied: true }, 'board back with card'],
  ])('%s answered with %j counts once, and only from the victim', async (attack, answer, outcome) => {
    const { ana, ben, deliver } = createPipelineDuel();
    ben.apply.mockReturnValue(answer);
    ATTACKS[attack](ana.send);
    // A stranger copies the id and kind of the real packet. The refusal must also leave the
    // pending entry alone, or Ben's true reply would no longer count.
    expect(ana.router.receiveResult({ ...ana.outbox[0] }, { from: 'eve' })).toBe(false);
    await deliver();
    // Replaying Ben's reply must fail, since the first one already settled the attack.
    expect(ana.router.receiveResult(ben.replies[0], { from: 'ben' })).toBe(false);
    expect([ana.log, vi.getTimerCount()]).toEqual([[outcome], 0]);
  });

  test.each([
    [false, 8, 320],
    [true, 8, 640],
    [false, 9, 0],
  ])(
    'boosted %s, %i attached: a drain takes %i at most, until the swarm is gone',
    async (boosted, attached, most) => {
      const { ana, ben, deliver } = createPipelineDuel();
      // The boost card is held in both cases. With `boosted` false it is still pending activation
      // and must not raise the limit.
      ana.hold('vs_parasite_boost', !boosted);
      ben.apply.mockReturnValue({ attached });
      ana.send.parasiteSwarm();
      // Read before `deliver` empties the outbox; later drain reports name the swarm by this id.
      const sourceAttackId = ana.outbox[0].id;
      await deliver(60000);
      const tell = (kind: string, amount = 1) =>
        ana.router.receiveResult({ id: crypto.randomUUID(), kind, sourceAttackId, amount }, { from: 'ben' });
      // With eight attached and no boost the limit is 320, or 40 for each. Claims of 321 and then
      // 320 may yield one credit of 320, and after the clear even a drain of 1 is worth nothing.
      tell('parasite_drain', most + 1);
      tell('parasite_drain', most);
      tell('parasite_clear');
      tell('parasite_drain');
      expect(ana.log).toEqual(most ? [`drain ${most}`] : []);
    },
  );
});

describe('presentation', () => {
  // The three numbers are the moments of strike, reply and end. A plain XP steal strikes at 1320
  // and both answers and ends at 1740; when blocked it lasts until 2800. An item exchange replies
  // at the strike and ends later.
  test.each<[Attack, object, number[]]>([
    ['xp', { amount: 1 }, [1320, 1740, 1740]],
    ['xp', { blocked: true }, [1320, 2800, 2800]],
    ['item', { item: null }, [1580, 2800, 2800]],
    ['items', { items: [] }, [1320, 1320, 1740]],
    ['cards', { cards: [] }, [1320, 1320, 1320]],
    ['cards', { busy: true }, [1320, 1740, 1740]],
  ])('%s with %j strikes, answers and ends at %j ms', async (attack, answer, expected) => {
    const { ana, ben, deliver } = createPipelineDuel();
    ben.apply.mockReturnValue(answer);
    ATTACKS[attack](ana.send);
    const moments: number[] = [];
    // Steps of 20 ms set the precision, so an expected moment has to be a multiple of 20.
    for (let ms = 20; ms <= 3000; ms += 20) {
      await deliver(20);
      [ben.apply.mock.calls.length, ben.replies.length, !ben.queue.active()].forEach((isPast, index) => {
        // The first step at which a condition holds is kept; later steps cannot overwrite it.
        if (isPast) moments[index] ??= ms;
      });
    }
    expect(moments).toEqual(expected);
  });

  // The number counts strikes after 20 seconds of a restless board. The kinds with 0 hold back
  // until it is calm, while those with 1 strike regardless and must not strike again afterwards.
  test.each([
    ['level_back', 0],
    ['hallucinations', 0],
    ['reverse', 1],
    ['board_flip', 1],
  ])('%s meets a busy board %i times', async (kind, times) => {
    const { ana, ben, deliver } = createPipelineDuel();
    // Campaign mode is needed because a duel refuses level_back.
    Object.assign(ben.game, { mode: 'campaign', boardIsCalm: false });
    ana.outbox.push({ id: ID, kind });
    await deliver(20_000);
    expect(ben.apply).toHaveBeenCalledTimes(times);
    ben.game.boardIsCalm = true;
    await deliver();
    expect([ben.apply.mock.calls.length, ben.queue.active()]).toEqual([1, null]);
  });

  test('rain waits while the board leaves for a rival, and strikes the next one', async () => {
    const { ana, ben, deliver } = createPipelineDuel();
    ben.game.boardIsLeaving = true;
    ana.outbox.push({ id: ID, kind: 'piece_rain' });
    await deliver(4000);
    expect(ben.apply).not.toHaveBeenCalled();
    ben.game.boardIsLeaving = false;
    await deliver();
    expect([ben.apply.mock.calls.length, ben.queue.active()]).toEqual([1, null]);
  });

  test('one at a time, past one that fails; a clear drops the rest unanswered', async () => {
    const { ana, ben, deliver } = createPipelineDuel();
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // The one-time failure comes before the lasting answer, so the first attack throws and the
    // later ones return 1.
    ben.apply.mockReturnValue({ amount: 1 }).mockImplementationOnce(() => {
      throw new Error('broken');
    });
    for (let count = 0; count < 4; count++) ana.send.stealXP();
    // The first attack breaks at 1320, which frees the queue. The second then runs its full 1740
    // and replies at 3060. At 3160 the third is under way and the fourth is waiting.
    await deliver(1320 + 1740 + 100);
    expect([ben.replies.length, ben.queue.queued()]).toEqual([1, 1]);
    ben.queue.clear();
    // The four steals still wait for replies at Ana's end. Their expiry timers have to go too
    // before the timer count can be 0.
    ana.pending.clearSteals();
    expect(vi.getTimerCount()).toBe(0);
    await deliver();
    expect([ben.replies.length, ben.apply.mock.calls.length, ben.queue.active()]).toEqual([1, 2, null]);
    warn.mockRestore();
  });
});

describe('magic mirror', () => {
  // The columns are what the reflected attack does to Ana, what she must undo and what Ben gains.
  // Null marks attacks that are not played back on her, so her `apply` stays unused.
  test.each<[Attack, AttackAnswer | null, string[], string[]]>([
    ['reverse', true, [], []],
    ['xp', { amount: 30 }, [], ['xp 30']],
    ['xp', { blocked: true, amount: 30 }, [], []],
    ['combo', { amount: 4 }, [], ['mission combo 4']],
    ['combo', { amount: 6 }, [], []],
    ['item', null, [], []],
    ['items', null, ['items back without card'], []],
    ['cards', null, ['cards back without card'], []],
    ['board', null, ['board plays on'], []],
  ])('%s, which does %j to its sender', async (attack, suffered, undone, gained) => {
    const { ana, ben, deliver } = createPipelineDuel();
    // Ana holds a mirror as well, and it must survive: a reflected attack is not reflected again.
    // The final card counts of 1 and 0 check this.
    ana.hold(MIRROR);
    ben.hold(MIRROR);
    ana.apply.mockReturnValue(suffered ?? true);
    ATTACKS[attack](ana.send);
    await deliver();
    expect(ana.router.receiveResult(ben.replies[0], { from: 'ben' })).toBe(false);
    // What Ana sent back for the reflected attack was already booked for Ben on arrival, so a
    // second delivery must be refused.
    for (const transfer of ana.replies)
      expect(ben.router.receiveResult(transfer, { from: 'ana' })).toBe(false);
    await deliver(30000);
    expect(ana.apply).toHaveBeenCalledTimes(suffered ? 1 : 0);
    expect(ben.apply).not.toHaveBeenCalled();
    expect(ana.log).toEqual([...undone, 'mirror reflected']);
    expect(ben.log).toEqual(['mirror activated', ...gained]);
    expect([ana.game.cards.length, ben.game.cards.length]).toEqual([1, 0]);
  });

  test("a reflected swarm drains for the mirror's owner", async () => {
    const { ana, ben, deliver } = createPipelineDuel();
    ben.hold(MIRROR);
    ana.apply.mockReturnValue({ attached: 3 });
    ana.send.parasiteSwarm();
    // The reflected swarm keeps the id of Ana's original attack, which is why her own packet
    // supplies the source of the drain.
    const sourceAttackId = ana.outbox[0].id;
    await deliver(60000);
    ben.router.receiveResult(
      { id: ID, kind: 'parasite_drain', sourceAttackId, amount: 120 },
      { from: 'ana' },
    );
    // Ben may collect 120 from three attached, and Ana's own register must be empty, so she cannot
    // collect from the same swarm.
    expect([ben.log.at(-1), ana.pending.parasite.size]).toEqual(['drain 120', 0]);
  });

  test('nobody can send back an attack that was never sent', () => {
    const { ana } = createPipelineDuel();
    const attack = { id: ID, kind: 'mess' };
    // The reply claims to mirror an attack, but its id was never recorded by Ana's stream, so
    // nothing may enter her queue.
    expect(
      ana.router.receiveResult({ ...attack, mirrored: true, reflectedAttack: attack }, { from: 'ben' }),
    ).toBe(false);
    expect(ana.queue.active()).toBeNull();
  });
});
