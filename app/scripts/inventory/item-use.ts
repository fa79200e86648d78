import type { InventoryCardUseSession } from './card-use';
import type { GameplayItems } from './gameplay-items';
import type { InventoryItem, PickupSource, PlainItemKind } from './types';

/** What holds a potion back: the level may already be won. */
export interface PotionGates {
  isDeathmatch(): boolean;
  isPotionAvailable(): boolean;
  /** A potion is completing the level already. */
  potionUsePending(): boolean;
  objectExchangeActive(): boolean;
  pendingCascade(): boolean;
  pendingAdvance(): boolean;
  missionsComplete(): boolean;
  /** `source` names the caller in the log. */
  completeFinishedMissions(source: string): unknown;
  /** The picture in the slot that shows the visible item at this index. */
  itemSlotImageAt(index: number): Element | null;
  /** Where a potion flies from: the element, else the items panel. */
  potionUseSource(element: Element | null): PickupSource | null;
  completeLevelWithPotion(source: PickupSource | null, options?: { auto?: boolean }): boolean;
}

export interface ItemUseOptions extends PotionGates {
  isRunning(): boolean;
  /** The menu's show uses items, too, and earns the player nothing. */
  isDemo(): boolean;
  isCardLaunching(): boolean;
  isWallRising(): boolean;
  playEmptySlotSound(): void;
  /** `slot` counts from 1. */
  shakeSlot(slot: number): void;
  /** These answer whether they began. */
  activateIceBoot(): boolean;
  activateHookShield(): boolean;
  useBoardClear(): boolean;
  useUpgradeCard(): boolean;
  useSecretGoggles(): boolean;
  awardAchievement(id: string): void;
  showPickup(item: InventoryItem, source: PickupSource | null, options?: { priority?: boolean }): void;
  triggerEarthquake(): unknown;
  onUsed(item: InventoryItem): void;
}

export interface InventoryItemUseDeps
  extends ItemUseOptions,
    Pick<InventoryCardUseSession, 'useCard' | 'totalStackCount'> {
  visibleItems(): InventoryItem[];
  isInventoryCardItem: GameplayItems['isCard'];
  /** Among the visible stacks. */
  stackIndex(item: InventoryItem): number;
  fillSlotsFromQueue(): void;
  updatePanel(): void;
}

export interface InventoryItemUseSession {
  /** `index` counts visible items, not stacks. */
  useItem(index: number): void;
}

export function createInventoryItemUseSession(deps: InventoryItemUseDeps): InventoryItemUseSession {
  const activations: Partial<Record<PlainItemKind, () => boolean>> = {
    ice_boot: () => deps.activateIceBoot(),
    hook_shield: () => deps.activateHookShield(),
    board_clear: () => deps.useBoardClear(),
    card_upgrade: () => deps.useUpgradeCard(),
    secret_goggles: () => deps.useSecretGoggles(),
  };

  function deny(item: InventoryItem): void {
    deps.playEmptySlotSound();
    deps.shakeSlot(deps.stackIndex(item) + 1);
  }

  function spend(item: InventoryItem): void {
    // What the item has just done may have moved it.
    const visible = deps.visibleItems();
    const index = visible.indexOf(item);
    if (index >= 0) visible.splice(index, 1);
    deps.onUsed(item);
    deps.fillSlotsFromQueue();
    deps.updatePanel();
  }

  /** The level is won already: the potion only brings its end forward. */
  function finishWonLevel(): boolean {
    if (!deps.pendingCascade() && !deps.pendingAdvance() && !deps.missionsComplete()) return false;
    deps.completeFinishedMissions('potion-item');
    return true;
  }

  function usePlainItem(item: PlainItemKind, index: number): void {
    if (deps.isWallRising()) return;
    if (activations[item]?.() === false) {
      deny(item);
      return;
    }
    const flies = item === 'potion' || item === 'ice_boot' || item === 'hook_shield';
    const source = flies ? deps.potionUseSource(deps.itemSlotImageAt(index)) : null;
    if (item === 'potion' && finishWonLevel()) return;
    spend(item);
    if (item === 'potion') {
      if (!deps.isDemo()) deps.awardAchievement('USE_POTION');
      deps.completeLevelWithPotion(source);
    } else if (flies) {
      deps.showPickup(item, source, { priority: true });
    } else if (item === 'earthquake') {
      if (!deps.isDemo()) deps.awardAchievement('USE_EARTHQUAKE');
      deps.triggerEarthquake();
    }
  }

  return {
    useItem(index) {
      if (!deps.isRunning() || deps.potionUsePending()) return;
      if (deps.objectExchangeActive() || deps.isCardLaunching()) return;
      const item = deps.visibleItems()[index];
      if (!item) return;
      if (item === 'potion' && (deps.isDeathmatch() || !deps.isPotionAvailable())) return;

      if (!deps.isInventoryCardItem(item)) {
        usePlainItem(item as PlainItemKind, index);
        return;
      }
      const sourceEl = deps.itemSlotImageAt(index);
      if (deps.useCard(item, { sourceEl, totalCount: deps.totalStackCount(item) })) spend(item);
      else deny(item);
    },
  };
}
