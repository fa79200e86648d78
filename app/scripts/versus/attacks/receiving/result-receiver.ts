/*
 * Matches a rival's answer to the attack that is waiting for it, then credits the loot, shows that
 * it was blocked, or finishes or undoes an exchange. The pending maps are shared with the sending
 * side, which files each attack under its id before sending. An answer counts only when it comes
 * from the attacked rival and its id is new. Most answers use up their entry, but a swarm that
 * attached stays on file, because its later drains are checked against it. Exchanges that the
 * player has stopped waiting for go to the late path.
 */
import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import {
  VERSUS_PARASITE_BOOST_MULTIPLIER,
  VERSUS_PARASITE_MAX_COUNT,
} from '../../../rules/versus/attack-tuning';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BoardExchangeSnapshot } from '../../exchanges/board/board-exchange-model';
import { textOf, wholeOf } from '../../stream/wire-values';
import {
  countUpTo,
  type DuelMissionKind,
  type UncheckedPacket,
  VERSUS_PARASITE_MAX_DRAIN_POINTS,
} from '../attack-packets';
import type {
  PendingAttack,
  PendingAttackMaps,
  PendingCardExchange,
  PendingExchange,
  PendingInventoryExchange,
} from '../sending/pending-attacks';
import type { ExchangeNormalizers } from './attack-check';
import type { PacketReceiver } from './attack-router';
import type { ExchangeShortfalls } from './exchange-shortfalls';
import type { LateExchanges } from './late-exchanges';

/** Whatever credits answers how much it credited, or whether it did. */
type Credited = number | boolean;

export interface StandardResultReceiverDeps
  extends ExchangeNormalizers,
    Pick<RuntimeEnvironment, 'cancelTimeout'> {
  pending: PendingAttackMaps;
  /** True the first time. */
  rememberResultId(id: string): boolean;
  /** Shows the text of a translation key. */
  showStatus(key: string): void;
  playStealGuardSound(): void;
  playParasiteReleaseSound(reason: 'guard'): void;

  creditXp(amount: number): Credited;
  creditMission(kind: DuelMissionKind, amount: number): Credited;
  creditParasiteDrain(amount: number): Credited;
  normalizeItem(item: unknown): InventoryItem | null;
  isCardItem(item: InventoryItem): boolean;
  creditItem(item: InventoryItem): Credited;
  creditCard(item: InventoryItem): Credited;
  /** Gives back an attack card that found nothing. */
  returnCard(cardId: string): unknown;

  completeInventoryExchange(attackId: string, items: InventoryItem[]): unknown;
  restoreInventoryExchange(pending: PendingInventoryExchange): unknown;
  completeCardExchange(attackId: string, cards: ExchangedCard[]): boolean;
  restoreCardExchange(pending: PendingCardExchange): unknown;
  completeBoardExchange(attackId: string, board: BoardExchangeSnapshot): boolean;
  restoreBoardExchange(pending: PendingExchange): unknown;
  late: LateExchanges;
  receiveShortfall: ExchangeShortfalls['receive'];
}

/** Does what a rival's answer means for the attacker. An answer that can't be read is one that brought nothing. */
export interface VersusStandardAttackResultReceiver {
  receive: PacketReceiver<boolean>;
}

/**
 * One message as the helpers see it: its own id, its sender, and fields that nobody has checked
 * yet.
 */
interface Reply {
  id: string;
  from: string;
  fields: UncheckedPacket;
}

export function createVersusStandardAttackResultReceiver(
  deps: StandardResultReceiverDeps,
): VersusStandardAttackResultReceiver {
  const { pending } = deps;

  /** The id is remembered last, so that a stranger can't spoil it for the true reply. */
  const answers = (reply: Reply, entry: PendingAttack): boolean =>
    entry.targetId === reply.from && deps.rememberResultId(reply.id);

  // Every answer to a single attack passes through here. A wrong sender or a repeated id leaves
  // the entry and its timer untouched. Otherwise the timer is cancelled and the entry removed
  // before any goods move, so the lapse can't give back what the caller is about to trade.
  function take<Entry extends PendingAttack>(entries: Map<string, Entry>, reply: Reply): Entry | null {
    const entry = entries.get(reply.id);
    if (!entry || !answers(reply, entry)) return null;
    deps.cancelTimeout(entry.timeout);
    entries.delete(reply.id);
    return entry;
  }

  // Shared course of the thefts. Only a literal true in blocked counts as a guard; anything else
  // goes to collect. The entry is gone by then, so a credit of 0 or false answers false but can't
  // be tried again.
  function theft<Entry extends PendingAttack>(
    entries: Map<string, Entry>,
    reply: Reply,
    collect: (entry: Entry) => Credited,
  ): boolean {
    const entry = take(entries, reply);
    if (!entry) return false;
    if (reply.fields.blocked !== true) return Boolean(collect(entry));
    deps.playStealGuardSound();
    deps.showStatus('versus.stealBlocked');
    return true;
  }

  // Answers true because a theft that found nothing is still a reply that has been dealt with.
  function giveBack(cardId: string): true {
    deps.returnCard(cardId);
    return true;
  }

  function missionTheft(reply: Reply): boolean {
    // Score and combo thefts share one map, so the kind is compared before the entry is taken. A
    // mismatch uses up neither the entry nor the id, and the true reply can still arrive.
    if (pending.mission.get(reply.id)?.attackKind !== reply.fields.kind) return false;
    return theft(pending.mission, reply, ({ kind, limit, cardId }) => {
      // The ceiling comes from the player's own entry, not from the message. Both null and 0
      // return the card.
      const amount = countUpTo(reply.fields.amount, limit);
      if (!amount) return giveBack(cardId);
      deps.creditMission(kind, amount);
      return true;
    });
  }

  // The first answer to a swarm. Blocked, unreadable or 0 attached leaves no entry behind, so
  // later drains that name this swarm are refused.
  function swarmLanded(reply: Reply): boolean {
    const swarm = take(pending.parasite, reply);
    if (!swarm) return false;
    if (reply.fields.blocked === true) {
      deps.showStatus('versus.parasiteBlocked');
      deps.playParasiteReleaseSound('guard');
      return true;
    }
    const attached = countUpTo(reply.fields.attached, VERSUS_PARASITE_MAX_COUNT);
    // It stays for as long as it drains.
    if (attached)
      pending.parasite.set(reply.id, { targetId: swarm.targetId, attached, boosted: swarm.boosted });
    return true;
  }

  // Drains and the final clear carry ids of their own and name the swarm in sourceAttackId. The
  // entry survives each drain, while the remembered message id keeps a repeated drain from being
  // credited twice.
  function swarmNews(reply: Reply): boolean {
    const swarmId = textOf(reply.fields.sourceAttackId);
    const swarm = pending.parasite.get(swarmId);
    if (!swarm || !answers(reply, swarm)) return false;
    if (reply.fields.kind === 'parasite_clear') return pending.parasite.delete(swarmId);
    const boost = swarm.boosted ? VERSUS_PARASITE_BOOST_MULTIPLIER : 1;
    // With 3 parasites attached the ceiling is 3 times the points for one, times the multiplier if
    // the swarm was boosted when it left. Before the landing is reported, attached is 0 and so is
    // the ceiling.
    const amount = countUpTo(reply.fields.amount, swarm.attached * VERSUS_PARASITE_MAX_DRAIN_POINTS * boost);
    return amount !== null && Boolean(deps.creditParasiteDrain(amount));
  }

  function inventoryExchange(reply: Reply): boolean {
    const exchange = take(pending.inventoryExchange, reply);
    if (!exchange) return false;
    // A busy rival gives false here. An empty list is truthy, so a rival who had nothing to give
    // still completes the exchange.
    const items = reply.fields.busy !== true && deps.normalizeItems(reply.fields.items);
    if (items && exchange.lapsed) deps.late.swapItems(exchange, items);
    else if (items) deps.completeInventoryExchange(reply.id, items);
    else deps.restoreInventoryExchange(exchange);
    return true;
  }

  // Unlike the inventory, completing can fail here, and then the player's cards are restored just
  // as for a busy or unreadable answer.
  function cardExchange(reply: Reply): boolean {
    const exchange = take(pending.cardExchange, reply);
    if (!exchange) return false;
    const cards = reply.fields.busy !== true && deps.normalizeCards(reply.fields.cards);
    // After a lapse the player already has the cards back, so the normal completion no longer
    // fits. The late path may file the entry again while it retries; the id is remembered by then,
    // so a second copy of the reply is refused.
    if (cards && exchange.lapsed) deps.late.swapCards(exchange, cards);
    else if (!cards || !deps.completeCardExchange(reply.id, cards)) deps.restoreCardExchange(exchange);
    return true;
  }

  function boardExchange(reply: Reply): boolean {
    const exchange = take(pending.boardExchange, reply);
    if (!exchange) return false;
    const board = reply.fields.busy !== true && deps.normalizeBoard(reply.fields.board);
    if (board && exchange.lapsed) deps.late.swapBoard(exchange, board);
    else if (!board || !deps.completeBoardExchange(reply.id, board)) deps.restoreBoardExchange(exchange);
    return true;
  }

  return {
    receive(fields, { from }, id) {
      const reply = { id, from, fields };
      switch (fields.kind) {
        case 'steal_xp':
          return theft(pending.xp, reply, () => deps.creditXp(wholeOf(fields.amount)));
        case 'steal_item':
          return theft(pending.item, reply, () => {
            const item = deps.normalizeItem(fields.item);
            return item ? deps.creditItem(item) : giveBack('vs_steal_item');
          });
        case 'steal_card':
          return theft(pending.card, reply, () => {
            const item = deps.normalizeItem(fields.item);
            // A readable item that isn't a card counts as nothing found.
            return item && deps.isCardItem(item) ? deps.creditCard(item) : giveBack('vs_steal_card');
          });
        case 'steal_mission_score':
        case 'steal_mission_combo':
          return missionTheft(reply);
        case 'parasite_swarm':
          return swarmLanded(reply);
        case 'parasite_drain':
        case 'parasite_clear':
          return swarmNews(reply);
        case 'object_exchange':
          return inventoryExchange(reply);
        case 'card_exchange':
          return cardExchange(reply);
        case 'board_exchange':
          return boardExchange(reply);
        case 'exchange_shortfall':
          // This goes to the side that was attacked, which holds no pending entry for the
          // exchange, so it bypasses the maps.
          return deps.receiveShortfall(fields, { from });
        default:
          return false;
      }
    },
  };
}
