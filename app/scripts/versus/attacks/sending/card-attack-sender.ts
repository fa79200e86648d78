/*
 * Turns a played card or a deathmatch hit into a message to the rival and answers whether it left.
 * Walls and deathmatch attacks are sent and forgotten. Thefts, swarms and exchanges go through one
 * common path that files an entry in the pending maps, where the rival's answer will look for it.
 * Exchanges also start a session on the player's side and a timer that gives the goods back if the
 * rival is slow.
 */
import {
  VERSUS_ATTACK_RESULT_TIMEOUT_MS,
  VERSUS_CARD_EXCHANGE_MAX_CARDS,
  VERSUS_CARD_EXCHANGE_STAGGER_MS,
  VERSUS_INVENTORY_EXCHANGE_ITEM_MS,
} from '../../../rules/versus/attack-tuning';
import type { VersusCardAttackSender, VersusCardAttackSenderDeps } from '../../card-attack-types';
import { wholeOf } from '../../stream/wire-values';
import { type AttackBody, FLAIL_PERCENTS, MAX_DEATHMATCH_DAMAGE, MISSION_THEFTS } from '../attack-packets';
import { type AttackTarget, attackTarget } from './attack-target';
import type { PendingAttack } from './pending-attacks';

/** The rival shows these two exchanges before answering. */
const INVENTORY_EXCHANGE_LAPSE_MS =
  VERSUS_ATTACK_RESULT_TIMEOUT_MS + 2 * VERSUS_INVENTORY_EXCHANGE_ITEM_MS + 3000;
/**
 * Allows for the largest possible exchange, however few cards are really sent.
 */
const CARD_EXCHANGE_LAPSE_MS =
  VERSUS_ATTACK_RESULT_TIMEOUT_MS + VERSUS_CARD_EXCHANGE_MAX_CARDS * VERSUS_CARD_EXCHANGE_STAGGER_MS + 4000;

const BOOST_FAMILY = 'vs_parasite_boost';

/** An attack that waits for its reply. */
interface AwaitedAttack<Entry> {
  id: string;
  body: AttackBody;
  entries: Map<string, Entry>;
  entry: Entry;
  /** An exchange holds the player up, though not for ever. */
  lapse?: { afterMs: number; restore(): unknown };
  /** The player's own side of it; false when that can't begin. */
  begin?(): boolean;
  onNotSent?(): unknown;
}

export function createVersusCardAttackSender(deps: VersusCardAttackSenderDeps): VersusCardAttackSender {
  const newId = (): string => deps.crypto.randomUUID();

  // Sets the timer, files the entry, starts the player's side and only then sends. If either of
  // the last two fails, the timer and the entry are undone before onNotSent runs, so no lapse can
  // follow an attack that never left.
  function sendAwaited<Entry extends PendingAttack>(
    { stream }: AttackTarget,
    attack: AwaitedAttack<Entry>,
  ): boolean {
    const { id, body, entries, entry, lapse, begin } = attack;
    if (lapse) {
      entry.timeout = deps.startTimeout(() => {
        // An entry that was answered or cleared meanwhile is no longer in the map, and there is
        // nothing to restore.
        if (entries.get(id) !== entry) return;
        // The entry stays filed. The flag tells the receiver that the goods are back with the
        // player, so a late answer has to take them again.
        Object.assign(entry, { lapsed: true });
        lapse.restore();
      }, lapse.afterMs);
    }
    // First, since a bot may answer before the stream has returned.
    entries.set(id, entry);
    if ((!begin || begin()) && stream.sendAttack({ id, ...body })) return true;

    deps.cancelTimeout(entry.timeout);
    entries.delete(id);
    attack.onNotSent?.();
    return false;
  }

  // Without a lapse there is no timer: the entry waits until an answer comes or the registry is
  // cleared.
  function steal(
    kind: 'steal_xp' | 'steal_item' | 'steal_card',
    entries: Map<string, PendingAttack>,
  ): boolean {
    const target = attackTarget(deps);
    if (!target) return false;
    return sendAwaited(target, {
      id: newId(),
      body: { kind },
      entries,
      entry: { targetId: target.targetId },
    });
  }

  function rivalHasExperience(): boolean {
    const board = attackTarget(deps)?.board;
    const most = Number(board?.xpMax);
    // Without a target xpMax is undefined, which becomes NaN and fails the first test.
    return Number.isFinite(most) && most > 0 && wholeOf(board?.xp) > 0;
  }

  // A boost card that still waits for its activation doesn't count.
  const parasiteBoostActive = (): boolean =>
    deps.isVersus() &&
    deps
      .activeCards()
      .some(({ id, pendingActivation }) => !pendingActivation && deps.cardFamilyId(id) === BOOST_FAMILY);

  const hasScoreToDrain = (): boolean => deps.isDuel() && deps.duelObjective() !== 'combos';

  return {
    wallUp(offer) {
      const wallRows = deps.wallRowsForOffer(offer);
      if (wallRows.length === 0 || !deps.isVersus()) return false;
      // No reply is awaited, so nothing is filed. The first row goes along a second time as
      // wallTypes, which the receiving side reads when wallRows is missing or empty.
      return deps.stream()?.sendAttack({ kind: 'wallup', wallRows, wallTypes: wallRows[0] }) ?? false;
    },

    stealXP: () => rivalHasExperience() && steal('steal_xp', deps._pendingVersusXPStealAttacks),
    stealItem: () => steal('steal_item', deps._pendingVersusItemStealAttacks),
    stealCard: () => steal('steal_card', deps._pendingVersusCardStealAttacks),

    missionSteal(kind) {
      if (!deps.isVersus() || !deps.isDuel()) return false;
      const theft = MISSION_THEFTS[kind];
      const capacity = deps._versusDuelMissionCapacity(kind, theft.limit);
      // With no room left for the loot, no target is looked up and nothing is sent.
      const target = capacity > 0 && attackTarget(deps);
      if (!target) return false;
      return sendAwaited(target, {
        id: newId(),
        body: { kind: theft.attackKind, capacity },
        entries: deps._pendingVersusMissionStealAttacks,
        entry: { targetId: target.targetId, ...theft },
      });
    },

    deathmatchDamage(points, requestedTargetId) {
      const amount = Math.floor(points);
      // 2.9 points become 2, while 0.5 becomes 0 and is refused, as are NaN and infinity. Damage
      // above the maximum is cut to it, not refused.
      if (!deps.isDeathmatch() || !Number.isSafeInteger(amount) || amount < 1) return false;
      const stream = deps.stream();
      const targetId = requestedTargetId || stream?.selected();
      if (!stream || !targetId) return false;
      return stream.sendAttackTo(targetId, {
        kind: 'deathmatch_damage',
        amount: Math.min(amount, MAX_DEATHMATCH_DAMAGE),
      });
    },

    deathmatchFlail(share) {
      const percent = Math.floor(share);
      if (!deps.isDeathmatch() || !FLAIL_PERCENTS.includes(percent)) return false;
      const stream = deps.stream();
      return stream?.selected() ? stream.sendAttack({ kind: 'deathmatch_flail', percent }) : false;
    },

    parasiteBoostActive,
    parasiteSwarm() {
      const target = attackTarget(deps);
      if (!target || !(deps.allowParasiteShowcase() || hasScoreToDrain())) return false;
      // Read once, so that the message and the entry agree. The entry's value later sets the
      // ceiling for drains, even if the boost has run out by then.
      const boosted = parasiteBoostActive();
      return sendAwaited(target, {
        id: newId(),
        body: { kind: 'parasite_swarm', ...(boosted && { boosted }) },
        entries: deps._pendingVersusParasiteSwarmAttacks,
        entry: { targetId: target.targetId, attached: 0, boosted },
      });
    },

    objectExchange() {
      const target = attackTarget(deps);
      // One exchange of this sort at a time: a running session refuses the next.
      if (!target || deps._versusInventoryExchangeSession.state()) return false;
      const items = deps._versusInventoryWithoutUsedExchangeCard();
      if (!items) return false;
      const id = newId();
      const entry = { attackId: id, targetId: target.targetId, outgoingItems: items };
      return sendAwaited(target, {
        id,
        body: { kind: 'object_exchange', items },
        entries: deps._pendingVersusInventoryExchangeAttacks,
        entry,
        begin: () => deps._startVersusInventoryExchangeSender(id, items),
        lapse: {
          afterMs: INVENTORY_EXCHANGE_LAPSE_MS,
          restore: () => deps._restoreFailedVersusInventoryExchange(entry),
        },
        // Starting may have failed because of another session, so only one that carries this
        // attack's id is finished.
        onNotSent() {
          const exchange = deps._versusInventoryExchangeSession.state();
          if (exchange?.attackId === id) deps._finishVersusInventoryExchange(exchange);
        },
      });
    },

    cardExchange() {
      const target = attackTarget(deps);
      if (!target || deps._versusCardExchangeSession.state()) return false;
      const cards = deps.activeCardSnapshot();
      if (!cards) return false;
      const id = newId();
      const entry = { attackId: id, targetId: target.targetId, outgoingCards: cards };
      return sendAwaited(target, {
        id,
        body: { kind: 'card_exchange', cards },
        entries: deps._pendingVersusCardExchangeAttacks,
        entry,
        begin: () => deps._startVersusCardExchangeSender(id, cards),
        lapse: {
          afterMs: CARD_EXCHANGE_LAPSE_MS,
          restore: () => deps._restoreFailedVersusCardExchange(entry),
        },
        // A card whose effect fails isn't used up.
        onNotSent: () => deps._restoreFailedVersusCardExchange(entry, { returnCard: false }),
      });
    },

    boardExchange() {
      const target = attackTarget(deps);
      if (!target || deps._versusBoardExchangeSession.state()) return false;
      const id = newId();
      // Starting the session yields the board to be sent, so it has to come before the common path
      // instead of in begin. That is why a failed send cancels the sender's session.
      const board = deps._startVersusBoardExchangeSender(id);
      if (!board) return false;
      const entry = { attackId: id, targetId: target.targetId };
      return sendAwaited(target, {
        id,
        body: { kind: 'board_exchange', board },
        entries: deps._pendingVersusBoardExchangeAttacks,
        entry,
        lapse: {
          afterMs: VERSUS_ATTACK_RESULT_TIMEOUT_MS,
          restore: () => deps._restoreFailedVersusBoardExchange(entry),
        },
        onNotSent: () => deps._versusBoardExchangeSession.cancelSender(id),
      });
    },
  };
}
