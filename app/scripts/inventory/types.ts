import type { NoticePickup } from '../game/effects/floating-notice-element';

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

/** A stack as a slot shows it. */
export interface InventoryStack {
  /** The oldest of them: the one that the slot shows and uses. */
  item: InventoryItem;
  /** Where that item stands in its list. */
  index: number;
  count: number;
}

/** Where a pickup's picture sets off: a point of the board, or a rectangle of the screen. */
export type PickupSource = { x: number; y: number } | { sourceRect: NonNullable<NoticePickup['sourceRect']> };
