/*
 * Builds the parts of a run's inventory around one shared state object, which holds the visible
 * slots and the queue behind them. Items come in through `award`, are drawn by the panel and are
 * spent through `useSlot`, which turns a slot number into a stack and hands it to the item-use
 * session; that session is given `cardUse.useCard` for cards. The sessions read the lists through
 * functions over the state, so they see each other's changes. The panel and card use are built
 * before item use, which takes methods from both.
 */
import type { CardDefinition } from '../game/cards/types';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { type AutoPotionConsumeView, createAutoPotionConsumeView } from './auto-potion-card-view';
import {
  type AutoPotionRescue,
  type AutoPotionRescueOptions,
  createAutoPotionRescue,
} from './auto-potion-rescue';
import { type CardUseOptions, createInventoryCardUseSession, type InventoryCardUseSession } from './card-use';
import {
  createEnvironmentalItemPolicy,
  type EnvironmentalItemPolicy,
  type EnvironmentalOptions,
} from './environmental-items';
import {
  createGameplayItems,
  type GameplayItems,
  type GameplayItemsDeps,
  makeInventoryCardItem,
} from './gameplay-items';
import { type AwardOptions, createInventoryAwardSession, type ItemAwardOptions } from './item-award';
import { createInventoryItemUseSession, type InventoryItemUseSession, type ItemUseOptions } from './item-use';
import {
  createInventoryPanelController,
  type InventoryPanelController,
  type InventoryPanelOptions,
} from './panel-controller';
import { renderInventoryPanel, syncInventoryGamepadSelection } from './panel-view';
import { createGameplayInventoryState, type GameplayInventoryState } from './slot-state';
import type { InventoryItem } from './types';

/** Asks for nothing while the inventory is being built. */
export interface GameplayInventoryOptions
  extends GameplayItemsDeps,
    Pick<RuntimeEnvironment, 'document' | 'window'> {
  getAutoPotionCard(): CardDefinition | undefined;
  /** The face of a card, as markup. */
  cardMarkup(card: CardDefinition): string;
  playAutoPotionAppearSound(): void;
  /** For every item that was credited. */
  onAward(item: InventoryItem): void;
  awardOptions: AwardOptions;
  panelOptions: InventoryPanelOptions;
  cardUseOptions: CardUseOptions;
  itemUseOptions: ItemUseOptions;
  environmentalOptions: EnvironmentalOptions;
  autoPotionRescueOptions: AutoPotionRescueOptions;
}

/** What a run has collected and not yet used. */
export interface GameplayInventoryRuntime {
  state: GameplayInventoryState;
  items: GameplayItems;
  autoPotionView: AutoPotionConsumeView;
  panel: InventoryPanelController;
  cardUse: InventoryCardUseSession;
  itemUse: InventoryItemUseSession;
  /** `slot` counts from 1. */
  useSlot(slot: number): void;
  environmental: EnvironmentalItemPolicy;
  autoPotionRescue: AutoPotionRescue;
  award(item: InventoryItem, options?: ItemAwardOptions): boolean;
  /** Keeps a card for later. */
  storeCard(card: CardDefinition, options?: ItemAwardOptions): boolean;
}

export function createGameplayInventoryRuntime(options: GameplayInventoryOptions): GameplayInventoryRuntime {
  const { document, window, translate, itemUseOptions, panelOptions } = options;
  const state = createGameplayInventoryState();
  const items = createGameplayItems(options);
  const { isCard, stackKey, itemMeta, cardDefinition } = items;

  // Functions, not the arrays themselves, so a session sees what the state holds at the time of
  // each call. They are spread after the caller's options and so win over options of the same
  // name.
  const lists = {
    visibleItems: () => state.visible,
    queuedItems: () => state.queued,
  };
  const fillSlotsFromQueue = () => state.fillFromQueue(stackKey);
  const stacks = (list: readonly InventoryItem[] = state.visible) => items.stacks(list);

  const autoPotionView = createAutoPotionConsumeView({
    document,
    startTimeout: (callback, delayMs) => window.setTimeout(callback, delayMs),
    // A null timer is turned into undefined, for which `clearTimeout` does nothing.
    cancelTimeout: (timer) => window.clearTimeout(timer ?? undefined),
    getCard: options.getAutoPotionCard,
    cardMarkup: options.cardMarkup,
    playAppearSound: options.playAutoPotionAppearSound,
  });

  const awards = createInventoryAwardSession({ ...options.awardOptions, ...lists });

  // `onAward` runs only after the award session has accepted the item, so a refused one isn't
  // reported. Stored cards, and those that card use gives back, take this path too.
  function award(item: InventoryItem, awardOptions?: ItemAwardOptions): boolean {
    const credited = awards.award(item, awardOptions);
    if (credited) options.onAward(item);
    return credited;
  }

  // `useSlot` is passed before `itemUse` exists. That works because function declarations are
  // hoisted, but the panel must not call it while it is being built, or reading `itemUse` would
  // throw.
  const panel = createInventoryPanelController({
    ...panelOptions,
    document,
    requestFrame: (callback) => window.requestAnimationFrame(callback),
    translate,
    inventoryState: state,
    fillSlotsFromQueue,
    stacks,
    stackKey,
    itemMeta,
    useSlot,
    render: renderInventoryPanel,
    syncGamepadSelection: syncInventoryGamepadSelection,
  });

  const cardUse = createInventoryCardUseSession({
    ...options.cardUseOptions,
    ...lists,
    cardDefinition,
    stackKey,
    restoreItem: award,
  });

  const itemUse = createInventoryItemUseSession({
    ...itemUseOptions,
    visibleItems: lists.visibleItems,
    isInventoryCardItem: isCard,
    // Looks in the visible slots alone: an item whose kind stands only in the queue gives −1.
    stackIndex: (item) => items.stackIndex(item, state.visible),
    totalStackCount: cardUse.totalStackCount,
    useCard: cardUse.useCard,
    fillSlotsFromQueue,
    updatePanel: panel.update,
  });

  // Maps a slot to the first item of its stack. With visible items potion, potion, ice_boot the
  // stacks start at indexes 0 and 2, so slot 2 reads `stacks()[1]` and uses item 2.
  function useSlot(slot: number): void {
    // Outside a running game, or while the opponent's view is shown, the press is dropped without
    // the empty-slot sound or shake.
    if (!itemUseOptions.isRunning() || panelOptions.opponentViewActive()) return;
    const stack = stacks()[slot - 1];
    if (stack) {
      itemUse.useItem(stack.index);
      return;
    }
    itemUseOptions.playEmptySlotSound();
    itemUseOptions.shakeSlot(slot);
  }

  const environmental = createEnvironmentalItemPolicy({
    ...options.environmentalOptions,
    isInventoryCardItem: isCard,
    updateItemsPanel: panel.update,
  });

  const autoPotionRescue = createAutoPotionRescue({
    ...options.autoPotionRescueOptions,
    ...lists,
    fillSlotsFromQueue,
    updatePanel: panel.update,
  });

  return {
    state,
    items,
    autoPotionView,
    panel,
    cardUse,
    itemUse,
    useSlot,
    environmental,
    autoPotionRescue,
    award,
    // A card without an id is refused before an item is made from it, because `cardId` is what
    // later stacks the item and finds its definition.
    storeCard: (card, awardOptions) => Boolean(card?.id) && award(makeInventoryCardItem(card), awardOptions),
  };
}
