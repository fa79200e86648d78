export type PlainItemKind =
  'potion' | 'ice_boot' | 'hook_shield' | 'earthquake' | 'board_clear' | 'card_upgrade' | 'secret_goggles';

export interface CardItem {
  type: 'card';
  cardId: string;
  /** Laid over the card's definition when the card is used. */
  payload: Record<string, unknown>;
}

export type InventoryItem = PlainItemKind | CardItem;

export interface InventoryState {
  /** Items of the stacks shown in the nine slots. */
  visible: InventoryItem[];
  queued: InventoryItem[];
  selectedIdx: number;
}
