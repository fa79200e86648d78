/*
 * Works out, from the player's own active cards, which parts of the rival's belongings they may
 * see, and builds the item list and title for that view. Each answer goes back to `active`, which
 * asks `deps` anew on every call, so nothing is cached and a card that starts or runs out counts
 * at once. `canViewItems` adds the state of the game and of the rival to that check. `items`
 * doesn't ask it: with no reveal card at work the list is simply empty.
 */
import { cardFamilyId } from '../../../game/cards/card-families';
import type { ActiveCard } from '../../../game/cards/types';
import type { GameplayItems } from '../../../inventory/gameplay-items';
import { ITEM_META } from '../../../inventory/item-kinds';
import type { InventoryItem, PlainItemKind } from '../../../inventory/types';
import type { Challenge } from '../../../rules/wire/challenge';
import { bareCardItem } from '../../exchanges/inventory/inventory-exchange-model';
import type { NormalizedIntel } from '../../stream/intel-types';

export const REVEAL_CARDS = 'vs_reveal_cards';
export const REVEAL_ITEMS = 'vs_reveal_items';

export interface RevealKinds {
  cards: boolean;
  items: boolean;
}

export interface VersusOpponentRevealDeps {
  getMode(): { versus: boolean; running: boolean; paused: boolean; demo: boolean };
  getActiveCards(): readonly ActiveCard[];
  getChallenge(): Challenge | null;
  getSelectedId(): string;
  getIntel(): NormalizedIntel | null;
  inventoryCardDef: GameplayItems['cardDefinition'];
  translate(key: string): string;
}

/** What the player's own cards let them see of the rival's. */
export interface VersusOpponentRevealAccess {
  /** A card of this family is at work in a match. */
  active(family: string): boolean;
  kinds(): RevealKinds;
  hasAccess(): boolean;
  /** The items view may be open now. */
  canViewItems(): boolean;
  /** What the items view lists, and its title. */
  items(): InventoryItem[];
  label(): string;
}

const CARD_PREFIX = 'card:';

/**
 * `Object.hasOwn` keeps inherited names out: `toString` is no item kind, though `in` would find
 * it.
 */
const isItemKind = (text: string): text is PlainItemKind => Object.hasOwn(ITEM_META, text);

/** The items that a rival's texts stand for, without those that this game doesn't know. */
export function itemsOfIntel(texts: readonly string[]): InventoryItem[] {
  return texts.flatMap((text): InventoryItem[] => {
    if (isItemKind(text)) return [text];
    // `card:abc` gives the id `abc`. A bare `card:` gives an empty id, which is falsy like the
    // `false` of a missing prefix, so both yield no item.
    const cardId = text.startsWith(CARD_PREFIX) && text.slice(CARD_PREFIX.length);
    return cardId ? [bareCardItem(cardId)] : [];
  });
}

/** The rival's active cards, then the inventory; the item panel stacks duplicates. */
export function opponentInventoryItems(
  reveal: RevealKinds,
  intel: Pick<NormalizedIntel, 'cards' | 'items'> | null,
  inventoryCardDef: GameplayItems['cardDefinition'],
): InventoryItem[] {
  if (!intel) return [];
  const cards = reveal.cards ? intel.cards.map(({ id }) => bareCardItem(id)) : [];
  return [
    ...cards.filter((card) => inventoryCardDef(card)),
    ...(reveal.items ? itemsOfIntel(intel.items) : []),
  ];
}

export function createVersusOpponentRevealAccess(deps: VersusOpponentRevealDeps): VersusOpponentRevealAccess {
  // Compares families, not ids, so a higher grade such as `vs_reveal_items_2` also counts. A card
  // that still waits for its activation doesn't.
  const active = (family: string): boolean =>
    deps.getMode().versus &&
    deps.getActiveCards().some((card) => !card.pendingActivation && cardFamilyId(card.id) === family);
  const kinds = (): RevealKinds => ({ cards: active(REVEAL_CARDS), items: active(REVEAL_ITEMS) });
  const hasAccess = () => active(REVEAL_CARDS) || active(REVEAL_ITEMS);

  return {
    active,
    kinds,
    hasAccess,
    canViewItems() {
      const { running, paused, demo } = deps.getMode();
      if (!running || paused || demo || !hasAccess()) return false;
      const rivalId = deps.getSelectedId();
      // Without a challenge or a match there are no players, so the view stays shut, as it does
      // when the selected rival isn't among them.
      const players = deps.getChallenge()?.match?.players ?? [];
      return players.some(({ id, status }) => id === rivalId && status === 'alive');
    },
    items: () => opponentInventoryItems(kinds(), deps.getIntel(), deps.inventoryCardDef),
    label() {
      const { cards, items } = kinds();
      // Also the title when neither kind is revealed.
      if (!cards) return deps.translate('pause.opponentItems');
      return deps.translate(items ? 'pause.opponentCardsAndItems' : 'pause.opponentCards');
    },
  };
}
