/*
 * Takes an earned item into the inventory and tells the player about it. An award passes through
 * fixed steps: a potion may be refused, the item is then spent at once or stored in the slots or
 * the queue, the panel is redrawn, and unless the award is silent a pickup picture or a floating
 * notice follows. The session keeps no state of its own; the items live in the arrays that `deps`
 * hands out.
 */
import { isCardItem } from './gameplay-items';
import { VISIBLE_SLOTS } from './slot-state';
import type { InventoryItem, PickupSource, PlainItemKind } from './types';

export interface AwardOptions {
  isDeathmatch(): boolean;
  isVersus(): boolean;
  isPotionAvailable(): boolean;
  /** True when parasites sat on the board. */
  releaseParasites(): boolean;
  updatePanel(): void;
  showPickup(item: InventoryItem, source: PickupSource | null, options?: { stationary?: boolean }): void;
  playEarnedSound(): void;
  translate(key: string): string;
  showFloatingText(text: string, x: number, y: number, kind: string, delayMs: number): void;
}

export interface InventoryAwardDeps extends AwardOptions {
  /**
   * `store` pushes straight into the array it gets from here or from `queuedItems`, so both must
   * return the live lists. An item pushed into a copy would be lost.
   */
  visibleItems(): InventoryItem[];
  queuedItems(): InventoryItem[];
}

export interface ItemAwardOptions {
  /** Shows nothing. */
  silent?: boolean;
  source?: PickupSource | null;
  /** The pickup's picture grows in place. */
  stationaryPickup?: boolean;
}

export interface InventoryAwardSession {
  /** False when the item was refused. */
  award(item: InventoryItem, options?: ItemAwardOptions): boolean;
}

const PARASITE_GUARD_CARD = 'vs_parasite_guard';
const NOTICE = { x: 0, y: 2.2, delayMs: 80 };

const EARNED_KEYS: Readonly<Record<PlainItemKind, string>> = {
  potion: 'items.earnedPotion',
  ice_boot: 'items.earnedIceBoot',
  hook_shield: 'items.earnedHookShield',
  earthquake: 'items.earnedEarthquake',
  board_clear: 'items.earnedBoardClear',
  card_upgrade: 'items.earnedUpgradeCard',
  secret_goggles: 'items.earnedSecretGoggles',
};

export function createInventoryAwardSession(deps: InventoryAwardDeps): InventoryAwardSession {
  /** A guard that comes while parasites cling to the board works at once. */
  const isSpentAtOnce = (item: InventoryItem): boolean =>
    deps.isVersus() && isCardItem(item) && item.cardId === PARASITE_GUARD_CARD && deps.releaseParasites();

  function store(item: InventoryItem): void {
    const visible = deps.visibleItems();
    // The limit counts single items, not stacks. With nine slots and eight visible items the new
    // one becomes the ninth; the next goes to the end of the queue.
    (visible.length < VISIBLE_SLOTS ? visible : deps.queuedItems()).push(item);
  }

  function present(item: InventoryItem, source: PickupSource | null, stationaryPickup: boolean): void {
    const isLarge = item === 'earthquake' || item === 'board_clear';
    // The short notice is left for small plain items outside versus that have no source. Large
    // items take the picture even then, and without a source it grows in place.
    if (source || stationaryPickup || isLarge || typeof item !== 'string' || deps.isVersus()) {
      deps.showPickup(item, source, { stationary: stationaryPickup || (isLarge && !source) });
      return;
    }
    deps.playEarnedSound();
    const text = deps.translate(EARNED_KEYS[item] ?? EARNED_KEYS.potion);
    deps.showFloatingText(text, NOTICE.x, NOTICE.y, 'item', NOTICE.delayMs);
  }

  return {
    award(item, { silent = false, source = null, stationaryPickup = false } = {}) {
      // Comes before any change, so a false answer means that nothing was stored, drawn or shown.
      if (item === 'potion' && (deps.isDeathmatch() || !deps.isPotionAvailable())) return false;
      // This check also releases the parasites, so it must run just once per award. A guard spent
      // here skips the slots but is still presented, and the award still answers true.
      if (!isSpentAtOnce(item)) store(item);
      deps.updatePanel();
      if (!silent) present(item, source, stationaryPickup);
      return true;
    },
  };
}
