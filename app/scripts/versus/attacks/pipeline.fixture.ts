/*
 * Builds two complete players of the attack pipeline and joins them in memory, with the
 * surrounding game replaced by small stubs. An attack leaves the sender through the fake stream
 * into `outbox`, and `deliver` hands it to the rival's router, which checks it before mirror or
 * queue bring it to `apply`. The answer runs back through the rival's stream into the attacker's
 * result receiver, which settles the pending entry and leaves a line in `log`. Tests steer a
 * player by changing `game` while attacks are under way. The fake clock has to be installed before
 * the players are made.
 */
import { vi } from 'vitest';
import type { ActiveCard } from '../../game/cards/types';
import type { InventoryItem } from '../../inventory/types';
import { isRecord } from '../../rules/is-record';
import type { VersusCardAttackSenderDeps } from '../card-attack-types';
import type { BoardExchangeSnapshot } from '../exchanges/board/board-exchange-model';
import { type BoardStreamState, META } from '../stream/board-frame';
import type { OutgoingAttack } from '../stream/stream-types';
import { isList } from '../stream/wire-values';
import type { AttackAnswer, CheckedAttack, UncheckedPacket } from './attack-packets';
import { createVersusAttackSessionState } from './attack-session-state';
import { createVersusMagicMirrorSession } from './mirror/magic-mirror-session';
import { createAttackPresentationQueue } from './presentation/presentation-queue';
import { createVersusAttackPresentationRunner } from './presentation/presentation-runner';
import { createVersusStandardAttackReceiver } from './receiving/attack-receiver';
import { createVersusAttackRouter, type VersusAttackRouter } from './receiving/attack-router';
import { createVersusStandardAttackResultReceiver } from './receiving/result-receiver';
import { createVersusCardAttackSender } from './sending/card-attack-sender';
import { createVersusPendingAttackRegistry } from './sending/pending-attacks';
import { createSimpleVersusCardAttacks } from './sending/simple-attacks';

export const timers = {
  // The global is looked up at call time, so a fake clock installed later still applies. Node
  // returns a Timeout object here; Number turns it into the numeric id that clearTimeout accepts
  // too.
  startTimeout: (callback: () => void, ms?: number) => Number(setTimeout(callback, ms)),
  cancelTimeout: (handle?: number | null) => clearTimeout(handle ?? undefined),
};

/**
 * The JSON round trip drops undefined fields and gives the receiver its own copy, so neither
 * player can change the other's objects through a packet.
 */
const overTheWire = (packet: object): UncheckedPacket => JSON.parse(JSON.stringify(packet));

/** The whole pipeline of one player. What it does to the rest of the game is written into `log`. */
function createPlayer(id: string, rivalId: string, rivalRouter: () => VersusAttackRouter) {
  const log: string[] = [];
  // Objects are left out of the line, so a call with 5, a record and 'ana' under the name 'damage'
  // logs "damage 5 ana". Since push returns the new length, the result is always true, which
  // callers read as success.
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      log.push([name, ...values.filter((value) => typeof value !== 'object')].join(' ')) > 0;
  const restore = (name: string) => (_: unknown, options?: { returnCard?: boolean }) =>
    note(name)(options?.returnCard === false ? 'without card' : 'with card');
  // Closures read these fields at each call, so a test can pause the rival or cut the connection
  // halfway through an attack.
  const game = {
    mode: 'duel',
    race: false,
    activity: 0,
    boardIsCalm: true,
    boardIsLeaving: false,
    /** Whether the stream takes packets. */
    connected: true,
    rival: { activity: 0, cols: 7, xp: 30, xpMax: 100 },
    cards: [] as ActiveCard[],
  };
  const outbox: UncheckedPacket[] = [];
  const replies: UncheckedPacket[] = [];
  const sent = new Set<string>();

  const stream = {
    selected: () => rivalId,
    selectedIsActive: () => true,
    // Places each value at the index META assigns to it, and does so anew per call, so changes to
    // `game.rival` show at once.
    state() {
      const meta: number[] = [];
      for (const field of ['activity', 'cols', 'xp', 'xpMax'] as const) meta[META[field]] = game.rival[field];
      return { meta } as unknown as BoardStreamState;
    },
    sendAttack(attack: OutgoingAttack) {
      if (!game.connected) return false;
      // A given id is kept and only a missing one is made up, because the reply is matched to the
      // attack by this id.
      const packet = { ...attack, id: attack.id ?? crypto.randomUUID() };
      sent.add(packet.id);
      return outbox.push(overTheWire(packet)) > 0;
    },
    sendAttackTo: (_: string, attack: OutgoingAttack): boolean => stream.sendAttack(attack),
    sendAttackResultTo(_: string, result: object | null | undefined) {
      // Without the empty record, JSON.stringify would yield undefined for a missing result and
      // JSON.parse would throw.
      const packet = overTheWire(result ?? {});
      replies.push(packet);
      // The reply arrives synchronously at the rival, signed with this player's id. The router is
      // fetched only now, since the two players refer to each other.
      rivalRouter().receiveResult(packet, { from: id });
      return true;
    },
    // Deleting reports whether the id was there, so an attack can be claimed once. The target is
    // compared first, and a wrong one leaves the id in place.
    consumeSentAttack: (attackId: string, targetId: string) => targetId === rivalId && sent.delete(attackId),
  };

  const pending = createVersusPendingAttackRegistry(timers);
  const seen = createVersusAttackSessionState({ dedupLimit: 128 });
  // Stands for the attack taking effect on the board. Tests replace the plain true with whatever
  // answer the victim should give.
  const apply = vi.fn<(attack: CheckedAttack) => AttackAnswer>(() => true);
  // Sender, mirror, router and both receivers share this one set, and with it the same session
  // state from `seen`.
  const facts = {
    ...timers,
    ...seen,
    isVersus: () => true,
    isDuel: () => game.mode === 'duel',
    isDeathmatch: () => game.mode === 'deathmatch',
    isCampaign: () => game.mode === 'campaign',
    stream: () => stream,
    playingActivity: 0,
    activeCards: () => game.cards,
    normalizeItems: (items: unknown) => (isList(items) ? (items as InventoryItem[]) : null),
    // Any list becomes an empty one, so the tests exercise whether an answer has the right shape,
    // not which cards it holds.
    normalizeCards: (cards: unknown) => (isList(cards) ? [] : null),
    normalizeBoard: (board: unknown) =>
      isRecord(board) ? (board as unknown as BoardExchangeSnapshot) : null,
    creditXp: note('xp'),
    creditMission: note('mission'),
    restoreInventoryExchange: restore('items back'),
    restoreCardExchange: restore('cards back'),
  };

  const queue = createAttackPresentationQueue({
    ...timers,
    performance: Date,
    // The queue needs the runner and the runner spreads the queue, so this arrow puts off reading
    // `runner` until a presentation starts. The written return type keeps the two inferred types
    // from depending on each other.
    run: (run): Promise<void> => runner(run),
    clearNotices() {},
    removePopovers() {},
    clearIncomingNotices() {},
  });
  const runner = createVersusAttackPresentationRunner({
    ...queue,
    now: () => Date.now(),
    createPopover: () => null,
    launch: () => true,
    playIncomingSound() {},
    boardIsCalm: () => game.boardIsCalm,
    boardIsLeaving: () => game.boardIsLeaving,
    boardIsOffered: () => false,
    apply,
    // Sent through the same spy as the other kinds, so tests can count strikes in one place.
    applyCardExchange: async (attackId, cards) => apply({ id: attackId, kind: 'card_exchange', cards }),
    renderStolenItem() {},
  });
  const mirror = createVersusMagicMirrorSession({
    ...facts,
    syncLookahead() {},
    updateItems() {},
    renderUpgrades() {},
    playSound: note('mirror'),
    showReflection() {},
    pendingAttacks: pending,
    // The outer arrow swallows the arguments, which keeps extra values out of the log line.
    cancelBoardExchange: () => note('board plays on')(),
    randomUUID: () => crypto.randomUUID(),
    // Reads `router` late, because the router is built below and takes the mirror as a part.
    receiveAttack: (payload, context) => router.receive(payload, context),
  });
  const router: VersusAttackRouter = createVersusAttackRouter({
    ...facts,
    isCoop: () => game.mode === 'coop',
    isCampaignRace: () => game.race,
    boardActivity: () => game.activity,
    receiveCoopPacket: () => note('coop')(),
    receiveInvasionAttack: () => note('invasion')(),
    receiveInvasionOutcome: () => note('invasion outcome')(),
    receiveInvasionReply: () => note('invasion reply')(),
    mirror,
    attacks: createVersusStandardAttackReceiver({
      ...facts,
      cols: () => 4,
      levelGeneration: () => 9,
      applyDamage: note('damage'),
      // The mirror is asked first. Only when it answers null or undefined does the attack join the
      // queue.
      enqueue: (attack, context) => mirror.intercept(attack, context) ?? queue.enqueue(attack, context),
    }),
    results: createVersusStandardAttackResultReceiver({
      ...facts,
      pending,
      showStatus: note('status'),
      playStealGuardSound() {},
      playParasiteReleaseSound() {},
      creditParasiteDrain: note('drain'),
      normalizeItem: (item) => (item ?? null) as InventoryItem | null,
      isCardItem: isRecord,
      creditItem: note('item'),
      creditCard: note('card'),
      returnCard: note('returned'),
      completeInventoryExchange: () => note('items swapped')(),
      completeCardExchange: () => note('cards swapped')(),
      completeBoardExchange: () => note('boards swapped')(),
      restoreBoardExchange: restore('board back'),
      receiveShortfall: () => note('shortfall')(),
      late: {
        // These lines differ from the ones for a swap in time, so the log shows which path a reply
        // took.
        swapItems: () => note('items swapped late')(),
        swapCards: () => note('cards swapped late')(),
        swapBoard: () => note('boards swapped late')(),
      },
    }),
  });

  const idle = { state: () => null };
  // The pending registers go in one by one, and they are the same objects the result receiver
  // holds. That is how a reply finds the attack that was sent.
  const sender = createVersusCardAttackSender({
    ...facts,
    crypto,
    duelObjective: () => 'mixed',
    allowParasiteShowcase: () => false,
    activeCardSnapshot: () => [],
    cardFamilyId: (card: string) => card,
    wallRowsForOffer: () => [['brick', 'brick', 'brick']],
    // Grants the full limit, so the amount a mission steal may take is set by the card alone.
    _versusDuelMissionCapacity: (_: string, limit: number) => limit,
    _pendingVersusXPStealAttacks: pending.xp,
    _pendingVersusItemStealAttacks: pending.item,
    _pendingVersusCardStealAttacks: pending.card,
    _pendingVersusMissionStealAttacks: pending.mission,
    _pendingVersusParasiteSwarmAttacks: pending.parasite,
    _pendingVersusInventoryExchangeAttacks: pending.inventoryExchange,
    _pendingVersusCardExchangeAttacks: pending.cardExchange,
    _pendingVersusBoardExchangeAttacks: pending.boardExchange,
    _versusInventoryExchangeSession: idle,
    _versusCardExchangeSession: idle,
    _versusBoardExchangeSession: { ...idle, cancelSender: () => note('board plays on')() },
    _versusInventoryWithoutUsedExchangeCard: () => [],
    _startVersusInventoryExchangeSender: () => true,
    _startVersusCardExchangeSender: () => true,
    _startVersusBoardExchangeSender: () => ({ cols: 7 }),
    _restoreFailedVersusInventoryExchange: facts.restoreInventoryExchange,
    _restoreFailedVersusCardExchange: facts.restoreCardExchange,
    _restoreFailedVersusBoardExchange: restore('board back'),
  } as unknown as VersusCardAttackSenderDeps);

  return {
    game,
    log,
    outbox,
    replies,
    apply,
    pending,
    queue,
    router,
    send: { ...sender, ...createSimpleVersusCardAttacks({ ...facts, minBoardCols: 3 }) },
    hold: (cardId: string, pendingActivation = false) =>
      game.cards.push({ id: cardId, pendingActivation } as ActiveCard),
    /** Takes the rival's packet and answers it, as the stream does. */
    async receive(packet: UncheckedPacket) {
      // A plain true or false sends no reply. For a record, id and kind are written last, so they
      // come from the packet whatever the answer contains.
      const result = await router.receive(packet, { from: rivalId });
      if (isRecord(result))
        stream.sendAttackResultTo(rivalId, { ...result, id: packet.id, kind: packet.kind });
    },
  };
}

export type PipelinePlayer = ReturnType<typeof createPlayer>;

/** Ana attacks Ben. Needs fake timers. */
export function createPipelineDuel() {
  // `ben` does not exist yet at this point; the arrow is called only once a reply travels.
  const ana: PipelinePlayer = createPlayer('ana', 'ben', (): VersusAttackRouter => ben.router);
  const ben: PipelinePlayer = createPlayer('ben', 'ana', (): VersusAttackRouter => ana.router);
  /** Hands Ana's packets over and lets the time pass. */
  async function deliver(ms = 6000) {
    // Emptying the outbox prevents a second delivery. The calls are not awaited, because they
    // settle only when the clock below moves on.
    for (const packet of ana.outbox.splice(0)) void ben.receive(packet);
    await vi.advanceTimersByTimeAsync(ms);
  }
  return { ana, ben, deliver };
}
