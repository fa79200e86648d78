/*
 * Takes a random item from this player's inventory for a thief, and credits items that arrive from
 * a theft of one's own. Stealing draws over the visible and queued items together, then removes
 * the chosen one from the list it came from and refreshes the panel. An attack card that found
 * nothing to steal can be put back as well.
 */
import type {
  InventoryTheft,
  VersusInventoryStealDeps,
  VersusInventoryStealSession,
} from '../../../inventory/gameplay-composition-types';
import { VISIBLE_SLOTS } from '../../../inventory/slot-state';
import type { InventoryItem } from '../../../inventory/types';
import { clamp } from '../../../rules/numbers';
import { bareCardItem, isConsumableInventoryCard } from './inventory-exchange-model';

export function createVersusInventoryStealSession(
  deps: VersusInventoryStealDeps,
): VersusInventoryStealSession {
  /** Each item counts on its own: a stack of three is three times as likely to lose one. */
  const candidatesIn = (list: InventoryItem[], cardsOnly: boolean) =>
    list.flatMap((held, index) => {
      const item = deps.normalizeItem(held);
      // The index is that of the original list, so the later `splice` hits the right entry even
      // when items before it were filtered out.
      return item && (!cardsOnly || deps.isCardItem(item)) ? [{ item, list, index }] : [];
    });

  function steal(cardsOnly: boolean, randomValue = Math.random()): InventoryTheft {
    const visible = deps.visibleItems();
    const candidates = [...candidatesIn(visible, cardsOnly), ...candidatesIn(deps.queuedItems(), cardsOnly)];
    // What an exchange has promised to somebody can't go to a thief as well.
    if (candidates.length === 0 || deps.isExchanging())
      return {
        item: null,
        itemSrc: '',
        itemLabel: deps.translate(cardsOnly ? 'versus.noCard' : 'versus.noItem'),
      };

    // The upper bound keeps the index inside the list: with 4 candidates, a value of 1 gives
    // 3.999999996 and so index 3. NaN counts as 0.
    const draw = clamp(Number(randomValue) || 0, 0, 0.999999999);
    const { item, list, index } = candidates[Math.floor(draw * candidates.length)];
    // Must come before the `splice`, while the index still points to the slot that shows this
    // item.
    deps.breakItem(item, list === visible ? deps.visibleSourceElement(index) : deps.queuedSourceElement());
    list.splice(index, 1);
    // Only a theft from the visible items opens a gap for the queue to fill.
    if (list === visible) deps.fillFromQueue();
    deps.updatePanel();
    const { src, label } = deps.itemMeta(item);
    return { item, itemSrc: src, itemLabel: label };
  }

  function credit(item: InventoryItem): void {
    deps.awardItem(item);
    deps.showArrival(item);
  }

  return {
    stealItem: (randomValue) => steal(false, randomValue),
    stealCard: (randomValue) => steal(true, randomValue),

    creditItem(sent) {
      const item = deps.normalizeItem(sent);
      if (!item) return false;
      credit(item);
      return true;
    },

    creditCard(sent) {
      const item = deps.normalizeItem(sent);
      if (!deps.isCardItem(item)) return false;
      credit(item);
      deps.showCardShowcase(item);
      return true;
    },

    returnUnusedAttackCard(cardId) {
      if (!isConsumableInventoryCard(deps.cardDefs(), cardId)) return false;
      const item = bareCardItem(cardId);
      const visible = deps.visibleItems();
      // The card goes straight into the list, behind the visible items while there is room and
      // otherwise at the end of the queue.
      (visible.length < VISIBLE_SLOTS ? visible : deps.queuedItems()).push(item);
      deps.updatePanel();
      deps.showArrival(item);
      deps.playEmptyStealSound();
      deps.showReturnedNotice();
      return true;
    },
  };
}
