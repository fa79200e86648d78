/*
 * Sets up the swaps of inventories and of active cards between two players, and the handling of
 * swaps whose reply came late. Each session is put together from a model looked up when it is
 * called, a view that draws on the page, and callbacks that change what the player holds. The late
 * handling and the shortfalls share one description of those goods, and they ask both sessions
 * whether a swap is running. Each session clears only its own kind in the pending registry.
 */
import {
  VERSUS_CARD_EXCHANGE_FADE_MS,
  VERSUS_CARD_EXCHANGE_MOVE_MS,
  VERSUS_CARD_EXCHANGE_STACK_HOLD_MS,
  VERSUS_CARD_EXCHANGE_STAGGER_MS,
  VERSUS_INVENTORY_EXCHANGE_ITEM_MS,
} from '../../../../rules/versus/attack-tuning';
import { createDeferredDomainCalls } from '../../../../runtime/deferred-domain-calls';
import { matchStream } from '../../../../runtime/lobby-window';
import {
  createExchangeShortfalls,
  type ExchangeShortfallDeps,
  type ExchangeShortfalls,
} from '../../../../versus/attacks/receiving/exchange-shortfalls';
import { createLateExchanges, type LateExchanges } from '../../../../versus/attacks/receiving/late-exchanges';
import {
  createVersusCardExchangeSession,
  type VersusCardExchangeSession,
} from '../../../../versus/exchanges/cards/card-exchange-session';
import { createVersusCardExchangeView } from '../../../../versus/exchanges/cards/card-exchange-view';
import { bareCardItem } from '../../../../versus/exchanges/inventory/inventory-exchange-model';
import {
  createVersusInventoryExchangeSession,
  type VersusInventoryExchangeSession,
} from '../../../../versus/exchanges/inventory/inventory-exchange-session';
import { createVersusInventoryExchangeView } from '../../../../versus/exchanges/inventory/inventory-exchange-view';
import type { VersusCombatComposition } from './combat-composition';
import { effectPage, statusNotices } from './combat-page';
import type { CombatPorts } from './combat-ports';

const CARD_EXCHANGE_CARD = 'vs_card_exchange';
/**
 * Given in place of the default of 80 in `statusNotices`, so the text for a hit is asked for with
 * 76 ms, while the text for a returned item keeps 80 ms.
 */
const HIT_DELAY_MS = 76;

/**
 * The two kinds of exchange differ only in the text for a hit. A return has the same sound and
 * text for both.
 */
function exchangeNotices(api: CombatPorts, hitKey: string) {
  const showStatus = statusNotices(api);
  return {
    showHit: () => showStatus(hitKey, HIT_DELAY_MS),
    showReturn() {
      api.playVersusEmptyStealSound();
      showStatus('versus.itemReturned');
    },
  };
}

/**
 * The model may not exist yet while this runs, so its calls are deferred. Only the method names
 * listed are forwarded: if the session comes to need another one, it has to be added to the list.
 */
export const wireInventoryExchange = (api: CombatPorts): VersusInventoryExchangeSession =>
  createVersusInventoryExchangeSession({
    ...exchangeNotices(api, 'versus.objectExchangeHit'),
    model: createDeferredDomainCalls(
      () => api._versusInventoryExchangeModel,
      ['normalizeItems', 'snapshot', 'earnedDuring'],
    ),
    view: createVersusInventoryExchangeView({
      ...effectPage(api),
      itemMeta: (item) => api._inventoryItemMeta(item),
      stacks: (items) => api._inventoryStacks(items),
      stackIndex: (item) => api._inventoryStackIndex(item),
      playBlup: (direction) => api.playVersusInventoryExchangeBlup(direction),
      itemMs: VERSUS_INVENTORY_EXCHANGE_ITEM_MS,
    }),
    // Counts the visible items only, whereas `held` in the late exchanges takes in the queued ones
    // too.
    visibleItemCount: () => api._inventoryState.visible.length,
    replaceInventory: (items) => api._replaceVersusInventory(items),
    clearPending: api._versusPendingAttacks.clearInventoryExchange,
  });

/**
 * The card model is deferred in the same way as the inventory's, with its own list of method
 * names.
 */
export const wireCardExchange = (api: CombatPorts): VersusCardExchangeSession =>
  createVersusCardExchangeSession({
    ...exchangeNotices(api, 'versus.cardExchangeHit'),
    model: createDeferredDomainCalls(() => api._versusCardExchangeModel, ['normalize', 'snapshot']),
    view: createVersusCardExchangeView({
      ...effectPage(api),
      logicalWidth: api.GAME_W,
      logicalHeight: api.GAME_H,
      // An id without a definition gives undefined, so the view has to cope with a card that has
      // no picture.
      cardAsset: (id) => api.CARD_DEFS.find((card) => card.id === id)?.asset,
      playBlup: (direction) => api.playVersusInventoryExchangeBlup(direction),
      staggerMs: VERSUS_CARD_EXCHANGE_STAGGER_MS,
      moveMs: VERSUS_CARD_EXCHANGE_MOVE_MS,
      stackHoldMs: VERSUS_CARD_EXCHANGE_STACK_HOLD_MS,
      fadeMs: VERSUS_CARD_EXCHANGE_FADE_MS,
    }),
    replaceCards: (cards) => api._replaceVersusActiveCards(cards),
    appendCards: (cards) => api._appendVersusActiveCards(cards),
    // The answer of the award is dropped, so the session does not learn whether the card was taken
    // in.
    awardReturnCard: () => void api._awardItem(bareCardItem(CARD_EXCHANGE_CARD)),
    clearPending: api._versusPendingAttacks.clearCardExchange,
    playBlup: (direction) => api.playVersusInventoryExchangeBlup(direction),
    enqueueMicrotask: api.enqueueMicrotask,
  });

/** Both sides of an exchange whose reply came after its sender had stopped waiting. */
export function wireLateExchanges(
  api: CombatPorts,
  combat: VersusCombatComposition,
): { late: LateExchanges; shortfalls: ExchangeShortfalls } {
  // Passed whole to the shortfalls and spread into the late exchanges, so both normalize and
  // compare goods by the same rules.
  const goods: ExchangeShortfallDeps = {
    items: {
      // Makes a new array at each call, visible items first and queued ones after, so sorting or
      // cutting it leaves the inventory's own lists alone.
      held: () => [...api._inventoryState.visible, ...api._inventoryState.queued],
      // Answers true whatever the replacement returns, whereas the cards pass on the answer of
      // theirs.
      replace(items) {
        api._replaceVersusInventory(items);
        return true;
      },
      normalize: (items) => api._versusInventoryExchangeModel.normalizeItems(items),
      keyOf: (item) => api._versusInventoryExchangeModel.keyOf(item),
    },
    cards: {
      held: () => api._versusCardExchangeModel.snapshot(),
      replace: (cards) => api._replaceVersusActiveCards(cards),
      normalize: (cards) => api._versusCardExchangeModel.normalize(cards),
      // Cards are told apart by id alone, so two with the same id have the same key.
      keyOf: ({ id }) => id,
    },
    // The card session is asked only when the inventory session has no state, so one running
    // exchange of either kind is enough.
    isExchanging: () =>
      Boolean(combat._versusInventoryExchangeSession.state() ?? combat._versusCardExchangeSession.state()),
  };
  return {
    shortfalls: createExchangeShortfalls(goods),
    late: createLateExchanges({
      ...goods,
      startTimeout: api.startTimeout,
      pending: api._versusPendingAttacks,
      // Null from `startReceiver` means that the board was not taken, and becomes false here.
      takeBoard: (id, board) => api._versusBoardExchangeSession.startReceiver(id, board) !== null,
      // Each message gets a fresh random id, but an `id` inside the shortfall would replace it,
      // because the spread comes after. Without a match stream nothing is sent and the answer is
      // undefined.
      sendShortfall: (targetId, shortfall) =>
        matchStream(api.window)?.sendAttackResultTo(targetId, { id: api.crypto.randomUUID(), ...shortfall }),
    }),
  };
}
