/*
 * Decides what happens when a swarm of parasites is sent at the player: it is ignored, blocked by
 * a guard, or handed to the session to land on the board. A guard may be an active card or an
 * inventory item, and the first one found is used up. The board, its size and the tuning are
 * gathered from the dependencies at the moment of the attack and passed on as one swarm.
 */
import type { Grid } from '../../game/board/types';
import type { ActiveCard } from '../../game/cards/types';
import type { InventoryItem, InventoryState } from '../../inventory/types';
import type { ParasiteSession, ParasiteSwarm } from './parasite-session';

export interface ParasiteAttackDeps
  extends Pick<
    ParasiteSwarm,
    'isHostCell' | 'drainPointsForHost' | 'cellPos' | 'minCount' | 'maxCount' | 'fallMs' | 'scale'
  > {
  /** Whether the run knows such attacks. */
  isAttackMode(): boolean;
  isValidAttackId(id: string): boolean;
  activeCards(): readonly ActiveCard[];
  cardFamilyId(id: string): string;
  consumeActiveCard(id: string): unknown;
  inventory: Pick<InventoryState, 'visible' | 'queued'>;
  fillItemSlots(): void;
  updateItems(): void;
  session: Pick<ParasiteSession, 'releaseAll' | 'attachSwarm'>;
  playRelease(reason: string): void;
  playArrival(): void;
  showBlocked(): void;
  grid(): Grid;
  rows: number;
  cols(): number;
}

export type ParasiteAttackResult = { attached: number; blocked?: true };

export interface ParasiteAttackController {
  /** Uses up a guard; false when the player has none. */
  consumeGuard(): boolean;
  applySwarm(sourceAttackId: string, attackerId: string, boosted?: boolean): ParasiteAttackResult;
}

const GUARD = 'vs_parasite_guard';

export function createVersusParasiteAttackController(deps: ParasiteAttackDeps): ParasiteAttackController {
  function takeGuardItem(items: InventoryItem[]): boolean {
    const index = items.findIndex((item) => typeof item === 'object' && item.cardId === GUARD);
    if (index < 0) return false;
    // Removes the item from the very array that was passed in, so the caller has to hand over the
    // live inventory list, not a copy.
    items.splice(index, 1);
    return true;
  }

  function consumeGuard(): boolean {
    // Active cards are tried before items. One that still waits for its activation doesn't protect
    // yet and is passed over.
    const card = deps
      .activeCards()
      .find(({ id, pendingActivation }) => !pendingActivation && deps.cardFamilyId(id) === GUARD);
    if (card) {
      deps.consumeActiveCard(card.id);
      return true;
    }
    const { visible, queued } = deps.inventory;
    // Taking a visible item leaves a gap that is filled from the queue; taking a queued one leaves
    // the visible slots as they are. The panel is redrawn in both cases.
    if (takeGuardItem(visible)) deps.fillItemSlots();
    else if (!takeGuardItem(queued)) return false;
    deps.updateItems();
    return true;
  }

  return {
    consumeGuard,
    applySwarm(sourceAttackId, attackerId, boosted = false) {
      // These checks come before the guard, so an attack that wouldn't count doesn't use one up.
      if (!deps.isAttackMode() || !deps.isValidAttackId(sourceAttackId) || !attackerId)
        return { attached: 0 };
      if (consumeGuard()) {
        // A guard also drives off the parasites already there. When there are none, `releaseAll`
        // answers false and the session reports no release, so the sound is played from here;
        // otherwise it would be missing or heard twice.
        if (!deps.session.releaseAll('guard')) deps.playRelease('guard');
        deps.showBlocked();
        return { blocked: true, attached: 0 };
      }
      return deps.session.attachSwarm({
        sourceAttackId,
        attackerId,
        boosted,
        grid: deps.grid(),
        rows: deps.rows,
        cols: deps.cols(),
        isHostCell: deps.isHostCell,
        drainPointsForHost: deps.drainPointsForHost,
        cellPos: deps.cellPos,
        minCount: deps.minCount,
        maxCount: deps.maxCount,
        fallMs: deps.fallMs,
        scale: deps.scale,
        onArrival: deps.playArrival,
      });
    },
  };
}
