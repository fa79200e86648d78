import type { CardDefinition, LocalizedText, OfferedCard } from '../game/cards/types';
import { fillText } from '../i18n/fill-text';
import { type ItemKindMeta, itemKindMeta } from './item-kinds';
import type { CardItem, InventoryItem, InventoryStack } from './types';

/** What a slot shows of an item, in the current language. */
export interface ItemMeta extends Pick<ItemKindMeta, 'src' | 'backSrc'> {
  label: string;
  /** Empty when the label says it all. */
  detail: string;
  card: boolean;
}

export interface GameplayItemsDeps {
  cardDefinitions(): readonly CardDefinition[];
  cardText(text: LocalizedText | undefined): string;
  cardDescriptionText(card: CardDefinition): string;
  /** How long the card lasts, for the gap in its description. */
  cardDurationLabel(card: CardDefinition): string;
  translate(key: string): string;
  ownsAnyLegendaryCreature(): boolean;
}

export interface GameplayItems {
  isCard(item: unknown): item is CardItem;
  cardDefinition(item: unknown): CardDefinition | undefined;
  stackKey(item: InventoryItem): string;
  stacks(items: readonly InventoryItem[]): InventoryStack[];
  /** −1 when the list holds none of its kind. */
  stackIndex(item: InventoryItem, items: readonly InventoryItem[]): number;
  itemMeta(item: InventoryItem): ItemMeta;
}

export function isCardItem(item: unknown): item is CardItem {
  const card = item as Partial<CardItem> | null | undefined;
  return typeof card === 'object' && card?.type === 'card' && Boolean(card.cardId);
}

/** Cards of one kind share a stack, whatever was drawn for each of them. */
export const stackKey = (item: InventoryItem): string =>
  typeof item === 'string' ? `item:${item}` : `card:${item.cardId}`;

/** In the order in which their first items stand. */
export function stacksOf(items: readonly InventoryItem[]): InventoryStack[] {
  const stacks = new Map<string, InventoryStack>();
  items.forEach((item, index) => {
    const stack = stacks.get(stackKey(item));
    if (stack) stack.count++;
    else stacks.set(stackKey(item), { item, index, count: 1 });
  });
  return [...stacks.values()];
}

/** The card as it is kept for later, with what its offer drew. */
export const makeInventoryCardItem = (card: CardDefinition): CardItem => ({
  type: 'card',
  cardId: card.id ?? '',
  payload: card.inventoryPayload?.(card as OfferedCard) ?? {},
});

export function createGameplayItems(deps: GameplayItemsDeps): GameplayItems {
  const cardDefinition = (item: unknown): CardDefinition | undefined =>
    isCardItem(item) ? deps.cardDefinitions().find((card) => card.id === item.cardId) : undefined;

  function cardMeta(item: CardItem): ItemMeta {
    const card = cardDefinition(item);
    const ownText = item.payload?.desc as LocalizedText | undefined;
    const detail = ownText ? deps.cardText(ownText) : card && deps.cardDescriptionText(card);
    return {
      src: card?.asset ?? '',
      label: deps.cardText(card?.label) || deps.translate('item.generic'),
      detail: fillText(detail ?? '', { duration: card ? deps.cardDurationLabel(card) : '' }),
      card: true,
    };
  }

  function plainMeta(kind: string): ItemMeta {
    const { src, backSrc, labelKey, detailKey } = itemKindMeta(kind);
    const isSecret = kind === 'secret_goggles' && !deps.ownsAnyLegendaryCreature();
    const key = isSecret ? 'block.secret_goggles.descLocked' : detailKey;
    return {
      src,
      ...(backSrc && { backSrc }),
      label: deps.translate(labelKey),
      detail: key ? deps.translate(key) : '',
      card: false,
    };
  }

  return {
    isCard: isCardItem,
    cardDefinition,
    stackKey,
    stacks: stacksOf,
    stackIndex(item, items) {
      const key = stackKey(item);
      return stacksOf(items).findIndex((stack) => stackKey(stack.item) === key);
    },
    itemMeta: (item) => (typeof item === 'string' ? plainMeta(item) : cardMeta(item)),
  };
}
