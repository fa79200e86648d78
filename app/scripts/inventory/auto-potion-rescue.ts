import type { PotionGates } from './item-use';
import type { InventoryItem, PickupSource } from './types';

export interface AutoPotionRescueOptions extends PotionGates {
  hasCard(id: string): boolean;
  isDemo(): boolean;
  /** Calls back as soon as the card is spent, before what its removal does; false when there was none. */
  consumeCard(id: string, onConsumed: () => void): boolean;
  reportError?(message: string, error: unknown): void;
}

export interface AutoPotionRescueDeps extends AutoPotionRescueOptions {
  visibleItems(): InventoryItem[];
  queuedItems(): InventoryItem[];
  fillSlotsFromQueue(): void;
  updatePanel(): void;
}

export interface AutoPotionRescue {
  /** Asked before a game ends. True when the death is absorbed. */
  rescue(): boolean;
}

export const AUTO_POTION_CARD = 'auto_potion';

export function createAutoPotionRescue(deps: AutoPotionRescueDeps): AutoPotionRescue {
  /** What is only shown must not cost the player the rescue. */
  function guard<Result>(step: () => Result): Result | null {
    try {
      return step();
    } catch (error) {
      report(error);
      return null;
    }
  }

  function report(error: unknown): void {
    const message = 'Auto Potion presentation failed; preserving rescue';
    if (deps.reportError) deps.reportError(message, error);
    else console.error(message, error);
  }

  /** Throws only while nothing has been spent. */
  function spendCard(): boolean {
    let consumed = false;
    try {
      const answer = deps.consumeCard(AUTO_POTION_CARD, () => {
        consumed = true;
      });
      return consumed || answer;
    } catch (error) {
      if (!consumed) throw error;
      report(error);
      return true;
    }
  }

  function takePotion(): { source: PickupSource | null; putBack(): void } | null {
    const visible = deps.visibleItems();
    const list = [visible, deps.queuedItems()].find((items) => items.includes('potion'));
    if (!list) return null;
    const index = list.indexOf('potion');
    const source = guard(() => deps.potionUseSource(list === visible ? deps.itemSlotImageAt(index) : null));
    list.splice(index, 1);
    return { source, putBack: () => list.splice(index, 0, 'potion') };
  }

  return {
    rescue() {
      // The second death of a frame finds the first one's rescue under way.
      if (deps.potionUsePending()) return true;
      if (deps.isDeathmatch() || !deps.isPotionAvailable() || deps.objectExchangeActive()) return false;
      if (deps.isDemo()) return false;
      if (deps.pendingCascade() || deps.pendingAdvance() || deps.missionsComplete()) {
        deps.completeFinishedMissions('auto-potion-rescue');
        return true;
      }
      if (!deps.hasCard(AUTO_POTION_CARD)) return false;
      const potion = takePotion();
      if (!potion) return false;

      let spent = false;
      try {
        spent = spendCard();
      } finally {
        if (!spent) potion.putBack();
      }
      if (!spent) return false;

      const rescued = deps.completeLevelWithPotion(potion.source, { auto: true });
      guard(() => {
        deps.fillSlotsFromQueue();
        deps.updatePanel();
      });
      return rescued;
    },
  };
}
