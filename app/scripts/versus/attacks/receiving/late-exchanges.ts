import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BoardExchangeSnapshot } from '../../exchanges/board/board-exchange-model';
import { type ExchangeGoods, without } from '../../exchanges/exchange-goods';
import { bareCardItem, OBJECT_EXCHANGE_CARD } from '../../exchanges/inventory/inventory-exchange-model';
import type { ExchangeShortfall } from '../attack-packets';
import type {
  PendingAttackMaps,
  PendingCardExchange,
  PendingExchange,
  PendingInventoryExchange,
} from '../sending/pending-attacks';
import type { ExchangeShortfallDeps } from './exchange-shortfalls';

const RETRY_MS = 250;

export interface LateExchangesDeps extends ExchangeShortfallDeps, Pick<RuntimeEnvironment, 'startTimeout'> {
  pending: PendingAttackMaps;
  /** False while the board is busy. */
  takeBoard(attackId: string, board: BoardExchangeSnapshot): boolean;
  sendShortfall(targetId: string, shortfall: Omit<ExchangeShortfall, 'id'>): unknown;
}

/**
 * The rival has swapped after the player gave up waiting. The player's half follows as soon as it can: what was
 * given back goes again, the card too, as far as it is still there. The rival is told what isn't.
 */
export interface LateExchanges {
  swapItems(exchange: PendingInventoryExchange, items: InventoryItem[]): void;
  swapCards(exchange: PendingCardExchange, cards: ExchangedCard[]): void;
  swapBoard(exchange: PendingExchange, board: BoardExchangeSnapshot): void;
}

export function createLateExchanges(deps: LateExchangesDeps): LateExchanges {
  /** Between two tries the exchange waits in the registry, so that the end of the match ends it too. */
  function settle<Exchange extends PendingExchange>(
    entries: Map<string, Exchange>,
    exchange: Exchange,
    cardId: string,
    swap: () => boolean,
  ): void {
    if (!deps.isExchanging() && swap()) {
      entries.delete(exchange.attackId);
      const held = deps.items.held();
      if (held) deps.items.replace(without(held, [bareCardItem(cardId)], deps.items.keyOf));
      return;
    }
    entries.set(exchange.attackId, exchange);
    exchange.timeout = deps.startTimeout(() => settle(entries, exchange, cardId, swap), RETRY_MS);
  }

  function trade<Good>(
    exchange: PendingExchange,
    goods: ExchangeGoods<Good>,
    given: Good[],
    got: Good[],
  ): boolean {
    const held = goods.held();
    if (!held || !goods.replace([...got, ...without(held, given, goods.keyOf)])) return false;
    const used = without(given, held, goods.keyOf);
    if (used.length > 0)
      deps.sendShortfall(exchange.targetId, {
        kind: 'exchange_shortfall',
        sourceAttackId: exchange.attackId,
        goods: used,
      });
    return true;
  }

  return {
    swapItems: (exchange, items) =>
      settle(deps.pending.inventoryExchange, exchange, OBJECT_EXCHANGE_CARD, () =>
        trade(exchange, deps.items, exchange.outgoingItems, items),
      ),
    swapCards: (exchange, cards) =>
      settle(deps.pending.cardExchange, exchange, 'vs_card_exchange', () =>
        trade(exchange, deps.cards, exchange.outgoingCards, cards),
      ),
    swapBoard: (exchange, board) =>
      settle(deps.pending.boardExchange, exchange, 'vs_board_exchange', () =>
        deps.takeBoard(exchange.attackId, board),
      ),
  };
}
