import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import type { RuntimeEnvironment } from '../../../runtime/runtime-environment-types';
import type { BoardExchangeSnapshot } from '../../exchanges/board/board-exchange-model';
import { bareCardItem, OBJECT_EXCHANGE_CARD } from '../../exchanges/inventory/inventory-exchange-model';
import type {
  PendingAttackMaps,
  PendingCardExchange,
  PendingExchange,
  PendingInventoryExchange,
} from '../sending/pending-attacks';

const RETRY_MS = 250;

export interface LateExchangesDeps extends Pick<RuntimeEnvironment, 'startTimeout'> {
  pending: PendingAttackMaps;
  /** Items or cards are promised to somebody else just now. */
  isExchanging(): boolean;
  /** The inventory, less one of each of these. */
  itemsWithout(items: InventoryItem[]): InventoryItem[];
  replaceInventory(items: InventoryItem[]): void;
  activeCards(): ExchangedCard[] | null;
  replaceCards(cards: ExchangedCard[]): boolean;
  /** False while the board is busy. */
  takeBoard(attackId: string, board: BoardExchangeSnapshot): boolean;
}

/**
 * The rival has swapped after the player gave up waiting. The player's half follows as soon as it can: what was
 * given back goes again, the card too, as far as it is still there.
 */
export interface LateExchanges {
  swapItems(exchange: PendingInventoryExchange, items: InventoryItem[]): void;
  swapCards(exchange: PendingCardExchange, cards: ExchangedCard[]): void;
  swapBoard(exchange: PendingExchange, board: BoardExchangeSnapshot): void;
}

function cardsWithout(held: ExchangedCard[], given: ExchangedCard[]): ExchangedCard[] {
  const kept = [...held];
  for (const { id } of given) {
    const index = kept.findIndex((card) => card.id === id);
    if (index >= 0) kept.splice(index, 1);
  }
  return kept;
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
      deps.replaceInventory(deps.itemsWithout([bareCardItem(cardId)]));
      return;
    }
    entries.set(exchange.attackId, exchange);
    exchange.timeout = deps.startTimeout(() => settle(entries, exchange, cardId, swap), RETRY_MS);
  }

  return {
    swapItems: (exchange, items) =>
      settle(deps.pending.inventoryExchange, exchange, OBJECT_EXCHANGE_CARD, () => {
        deps.replaceInventory([...items, ...deps.itemsWithout(exchange.outgoingItems)]);
        return true;
      }),
    swapCards: (exchange, cards) =>
      settle(deps.pending.cardExchange, exchange, 'vs_card_exchange', () => {
        const held = deps.activeCards();
        return held !== null && deps.replaceCards([...cardsWithout(held, exchange.outgoingCards), ...cards]);
      }),
    swapBoard: (exchange, board) =>
      settle(deps.pending.boardExchange, exchange, 'vs_board_exchange', () =>
        deps.takeBoard(exchange.attackId, board),
      ),
  };
}
