/*
 * Runs the swap of two inventories for one side, with at most one exchange active at a time. A
 * sender starts locked and waits until the reply completes it or a failure restores it, while a
 * receiver goes straight into the swap. Both then share `run`, which animates the old items out,
 * replaces the inventory and animates the new ones in. The `active` object is also the token by
 * which late steps notice that their exchange is over.
 */
import type { VersusInventoryExchangeModel } from '../../../inventory/gameplay-composition-types';
import type { InventoryItem } from '../../../inventory/types';
import type { ExchangeBusy, ExchangeRole, RestoreOptions } from '../exchange-types';
import type { PageEffects } from '../page-effects';
import { bareCardItem, OBJECT_EXCHANGE_CARD } from './inventory-exchange-model';
import type { VersusInventoryExchangeView } from './inventory-exchange-view';

export interface InventoryExchangeState {
  readonly role: ExchangeRole;
  readonly attackId: string;
  /**
   * Kept for the whole exchange: it tells what was held at the start from what was earned since,
   * and it is what a failed exchange gives back.
   */
  readonly outgoingItems: InventoryItem[];
  readonly effects: PageEffects;
  /** The other side's items are known: there is no way back. */
  running: boolean;
}

export interface VersusInventoryExchangeSessionDeps {
  model: Pick<VersusInventoryExchangeModel, 'normalizeItems' | 'snapshot' | 'earnedDuring'>;
  view: VersusInventoryExchangeView;
  visibleItemCount(): number;
  replaceInventory(items: InventoryItem[]): void;
  clearPending(): void;
  showHit(): void;
  showReturn(): void;
}

/** Two players swap their whole inventories. Meanwhile items can be earned, but not used. */
export interface VersusInventoryExchangeSession {
  state(): InventoryExchangeState | null;
  /** Does nothing for an exchange that is over. */
  finish(state: InventoryExchangeState | null): void;
  /** The victim's side. It answers at once, so that both players see the swap together. */
  apply(attackId: string, incomingItems: unknown): { items: InventoryItem[] } | ExchangeBusy;
  /** Locks the inventory, which stays as it is until the reply. */
  startSender(attackId: string, outgoingItems: InventoryItem[]): boolean;
  completeSender(attackId: string, incomingItems: unknown): boolean;
  restoreFailed(
    pending: Pick<InventoryExchangeState, 'attackId' | 'outgoingItems'>,
    options?: RestoreOptions,
  ): boolean;
  clear(options?: { clearPending?: boolean }): void;
}

export function createVersusInventoryExchangeSession(
  deps: VersusInventoryExchangeSessionDeps,
): VersusInventoryExchangeSession {
  const { model, view } = deps;
  let active: InventoryExchangeState | null = null;

  // The page is locked only after the `active` check, so a refused start leaves the running
  // exchange and its lock alone.
  function begin(role: ExchangeRole, attackId: string, outgoingItems: InventoryItem[]) {
    if (active) return null;
    active = { role, attackId, outgoingItems, effects: view.lock(), running: false };
    return active;
  }

  function finish(state: InventoryExchangeState | null): void {
    // Comparing by identity keeps a late call for an old exchange from unlocking a newer one.
    if (!state || state !== active) return;
    active = null;
    view.finish(state.effects);
  }

  // A receiver never matches, because `apply` starts `run` at once and that sets `running` before
  // its first await.
  const waitingSender = (attackId: string) =>
    active?.attackId === attackId && !active.running ? active : null;

  async function run(state: InventoryExchangeState, incomingItems: InventoryItem[]): Promise<void> {
    const { effects, outgoingItems } = state;
    state.running = true;
    try {
      const visibleCount = Math.min(deps.visibleItemCount(), outgoingItems.length);
      await view.animateOut(effects, outgoingItems, { visibleCount });
      // `clear` may have ended the exchange during the animation; going on would overwrite an
      // inventory that is no longer part of it.
      if (state !== active) return;
      // Incoming items come first, then those earned since the start: having sent a potion and
      // picked up an ice boot meanwhile, the player keeps the ice boot.
      deps.replaceInventory([...incomingItems, ...model.earnedDuring(outgoingItems)]);
      view.endExitPhase();
      await view.animateIn(effects, incomingItems);
    } finally {
      // Also reached when an animation rejects, so the panel doesn't stay locked. After a `clear`
      // it does nothing.
      finish(state);
    }
  }

  return {
    state: () => active,
    finish,
    startSender: (attackId, outgoingItems) => Boolean(begin('sender', attackId, outgoingItems)),

    apply(attackId, incomingItems) {
      const incoming = model.normalizeItems(incomingItems);
      const items = model.snapshot();
      // `begin` comes last in the chain: unusable incoming items or an inventory that can't be
      // sent answer busy without locking anything.
      const state = incoming && items && begin('receiver', attackId, items);
      if (!state) return { busy: true };
      deps.showHit();
      void run(state, incoming);
      return { items };
    },

    completeSender(attackId, incomingItems) {
      const state = waitingSender(attackId);
      const incoming = model.normalizeItems(incomingItems);
      if (!state || !incoming) return false;
      void run(state, incoming);
      return true;
    },

    restoreFailed({ attackId, outgoingItems }, { returnCard = true, showFeedback = true } = {}) {
      // Once the swap is running the old items must not come back, or they would exist on both
      // sides.
      if (!waitingSender(attackId)) return false;
      const card = returnCard ? [bareCardItem(OBJECT_EXCHANGE_CARD)] : [];
      // Replaced before `finish`, while the panel is still locked. The exchange card returns at
      // the end, with an empty payload.
      deps.replaceInventory([...outgoingItems, ...model.earnedDuring(outgoingItems), ...card]);
      finish(active);
      if (showFeedback) deps.showReturn();
      return true;
    },

    clear({ clearPending = true } = {}) {
      finish(active);
      if (clearPending) deps.clearPending();
    },
  };
}
