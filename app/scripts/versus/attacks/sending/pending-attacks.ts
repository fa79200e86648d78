import type { ExchangedCard } from '../../../game/cards/card-exchange-model';
import type { InventoryItem } from '../../../inventory/types';
import type { RuntimeEnvironment, TimerHandle } from '../../../runtime/runtime-environment-types';
import type { MissionTheft } from '../attack-packets';

/**
 * An attack that has left and isn't answered yet. It is kept however late the answer comes: the victim has paid by
 * then.
 */
export interface PendingAttack {
  /** A reply counts only from this rival. */
  targetId: string;
  /** Only an exchange has one. */
  timeout?: TimerHandle;
}

export interface PendingMissionTheft extends PendingAttack, MissionTheft {}

export interface PendingSwarm extends PendingAttack {
  /** 0 until the victim has told. */
  attached: number;
  boosted: boolean;
}

export interface PendingExchange extends PendingAttack {
  attackId: string;
  /** The player has stopped waiting, and has the goods and the card back. */
  lapsed?: boolean;
}

export interface PendingInventoryExchange extends PendingExchange {
  outgoingItems: InventoryItem[];
}

export interface PendingCardExchange extends PendingExchange {
  outgoingCards: ExchangedCard[];
}

interface PendingByCategory {
  xp: PendingAttack;
  item: PendingAttack;
  card: PendingAttack;
  mission: PendingMissionTheft;
  parasite: PendingSwarm;
  inventoryExchange: PendingInventoryExchange;
  cardExchange: PendingCardExchange;
  boardExchange: PendingExchange;
}

export type PendingCategory = keyof PendingByCategory;
/** Each by attack id. */
export type PendingAttackMaps = { readonly [C in PendingCategory]: Map<string, PendingByCategory[C]> };
export type SettledAttack<Category extends PendingCategory = PendingCategory> = {
  [C in Category]: { category: C; pending: PendingByCategory[C] };
}[Category];

/** The attacks that wait for a reply. Clearing gives nothing back to the player. */
export interface VersusPendingAttackRegistry extends PendingAttackMaps {
  /** Takes out the entry of an attack that will never be answered; null when it has none. */
  settleMirrored(kind: string, attackId: string): SettledAttack | null;
  clear(...categories: PendingCategory[]): void;
  clearSteals(): void;
  clearParasites(): void;
  clearInventoryExchange(): void;
  clearCardExchange(): void;
  clearBoardExchange(): void;
  /** At a new level: a board that comes late belongs to the old one. */
  clearLapsedBoardExchanges(): void;
}

const CATEGORY_OF_KIND: ReadonlyMap<string, PendingCategory> = new Map([
  ['steal_xp', 'xp'],
  ['steal_item', 'item'],
  ['steal_card', 'card'],
  ['steal_mission_score', 'mission'],
  ['steal_mission_combo', 'mission'],
  ['parasite_swarm', 'parasite'],
  ['object_exchange', 'inventoryExchange'],
  ['card_exchange', 'cardExchange'],
  ['board_exchange', 'boardExchange'],
]);

export function createVersusPendingAttackRegistry({
  cancelTimeout,
}: Pick<RuntimeEnvironment, 'cancelTimeout'>): Readonly<VersusPendingAttackRegistry> {
  const maps: PendingAttackMaps = {
    xp: new Map(),
    item: new Map(),
    card: new Map(),
    mission: new Map(),
    parasite: new Map(),
    inventoryExchange: new Map(),
    cardExchange: new Map(),
    boardExchange: new Map(),
  };

  function settle<C extends PendingCategory>(category: C, attackId: string): SettledAttack<C> | null {
    const pending = maps[category].get(attackId);
    if (!pending) return null;
    cancelTimeout(pending.timeout);
    maps[category].delete(attackId);
    return { category, pending };
  }

  function clear(...categories: PendingCategory[]): void {
    for (const category of categories) {
      if (!Object.hasOwn(maps, category)) throw new Error(`Unknown Versus attack category: ${category}`);
      for (const attackId of maps[category].keys()) settle(category, attackId);
    }
  }

  return Object.freeze({
    ...maps,
    settleMirrored(kind: string, attackId: string) {
      const category = CATEGORY_OF_KIND.get(kind);
      return category ? settle(category, attackId) : null;
    },
    clear,
    clearSteals: () => clear('xp', 'item', 'card', 'mission'),
    clearParasites: () => clear('parasite'),
    clearInventoryExchange: () => clear('inventoryExchange'),
    clearCardExchange: () => clear('cardExchange'),
    clearBoardExchange: () => clear('boardExchange'),
    clearLapsedBoardExchanges() {
      for (const { attackId, lapsed } of maps.boardExchange.values())
        if (lapsed) settle('boardExchange', attackId);
    },
  });
}
