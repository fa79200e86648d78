/*
 * Decides which inventory items may change hands between players and turns them into plain,
 * size-limited copies. A single item passes through `normalizeItem`; the list functions build on
 * it and reject a whole list if one entry fails. The same normal form gives the keys by which held
 * items are compared with those sent away.
 */
import type { CardDefinition } from '../../../game/cards/types';
import type {
  VersusInventoryExchangeModel,
  VersusInventoryExchangeModelDeps,
} from '../../../inventory/gameplay-composition-types';
import type { CardItem, InventoryItem, PlainItemKind } from '../../../inventory/types';
import { without } from '../exchange-goods';

export const OBJECT_EXCHANGE_CARD = 'vs_object_exchange';
const MAX_CARD_PAYLOAD_CHARS = 8192;

const TRANSFERABLE_KINDS: readonly PlainItemKind[] = [
  'potion',
  'ice_boot',
  'hook_shield',
  'earthquake',
  'board_clear',
  'card_upgrade',
];

export const bareCardItem = (cardId: string): CardItem => ({ type: 'card', cardId, payload: {} });

export const isConsumableInventoryCard = (cards: readonly CardDefinition[], cardId: string): boolean =>
  cards.some((card) => card.id === cardId && card.inventory && card.consumable);

/**
 * The JSON round trip detaches the copy from the held item. A missing payload becomes `{}`, while
 * one that can't be serialized, such as a circular object, or that is too long gives null.
 */
function copyPayload(payload: unknown): CardItem['payload'] | null {
  try {
    const text = JSON.stringify(payload ?? {});
    return text.length <= MAX_CARD_PAYLOAD_CHARS ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

export function createVersusInventoryExchangeModel(
  deps: VersusInventoryExchangeModelDeps,
): VersusInventoryExchangeModel {
  // Potions are refused in deathmatch. A card passes only if its definition is both an inventory
  // card and consumable; an empty payload still counts, since `{}` is truthy.
  function normalizeItem(item: unknown): InventoryItem | null {
    if (item === 'potion' && deps.isDeathmatchMode()) return null;
    if (!deps.isInventoryCardItem(item)) return TRANSFERABLE_KINDS.find((kind) => kind === item) ?? null;
    const payload = isConsumableInventoryCard(deps.getCardDefs(), item.cardId) && copyPayload(item.payload);
    return payload ? { type: 'card', cardId: item.cardId, payload } : null;
  }

  function normalizeItems(items: unknown): InventoryItem[] | null {
    if (!Array.isArray(items) || items.length > deps.maxItems) return null;
    const normalized = items.map(normalizeItem);
    if (!normalized.every((item) => item !== null)) return null;
    // The 2 stands for the brackets and each 1 for a separator: `['potion']` counts 8 + 1 + 2 =
    // 11.
    const size = normalized.reduce((sum, item) => sum + JSON.stringify(item).length + 1, 2);
    return size <= deps.maxPayloadChars ? normalized : null;
  }

  // An item that can't be normalized keeps its raw form as key, so held items of that sort can
  // still be compared.
  const keyOf = (item: InventoryItem): string => JSON.stringify(normalizeItem(item) ?? item);

  return {
    normalizeItem,
    normalizeItems,
    keyOf,
    snapshot: () => normalizeItems(deps.getItems()),

    // Drops just the first such card. Null means that none is held or that the rest can't be sent.
    withoutUsedExchangeCard() {
      const items = deps.getItems();
      const used = items.findIndex(
        (item) => deps.isInventoryCardItem(item) && item.cardId === OBJECT_EXCHANGE_CARD,
      );
      return used < 0 ? null : normalizeItems(items.filter((_, index) => index !== used));
    },

    // Stacks are regrouped as items come, so the new ones need not be the last.
    earnedDuring: (outgoingItems) => without(deps.getItems(), outgoingItems, keyOf),
  };
}
