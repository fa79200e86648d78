import { findCard } from './card-catalog';
import type { VersusCardExchangeModel } from './card-exchange-model';
import type { ActiveCard, CardDefinition } from './types';

export interface VersusCardOwnershipDeps extends Pick<VersusCardExchangeModel, 'normalize'> {
  definitions(): readonly CardDefinition[];
  /** The list itself: it is changed in place. */
  activeCards(): ActiveCard[];
  maxCards: number;
  syncLookahead(): void;
  updateItems(): void;
  renderPauseUpgrades(): void;
  reportError(...details: unknown[]): void;
}

/** Active cards that change their owner, with their effects. Those still waiting take effect later. */
export interface VersusCardOwnershipSession {
  deactivate(entries: readonly ActiveCard[]): void;
  activate(entries: readonly ActiveCard[]): void;
  /** Every card of this player for others. False, with nothing changed, for a list that can't be true. */
  replace(cards: unknown): boolean;
  append(cards: unknown): boolean;
}

export function createVersusCardOwnershipSession(deps: VersusCardOwnershipDeps): VersusCardOwnershipSession {
  /** One card that fails must not keep the others from changing hands. */
  function forEachInEffect(
    entries: readonly ActiveCard[],
    failure: string,
    act: (card: CardDefinition) => void,
  ): void {
    for (const entry of entries) {
      const card = entry.pendingActivation ? undefined : findCard(deps.definitions(), entry.id);
      if (!card) continue;
      try {
        act(card);
      } catch (error) {
        deps.reportError(failure, entry.id, error);
      }
    }
  }

  const deactivate = (entries: readonly ActiveCard[]): void =>
    forEachInEffect(entries, 'Failed to remove exchanged card effect', (card) => card.removeEffect?.());

  /** What is paid at level starts was paid to the owner before. */
  const activate = (entries: readonly ActiveCard[]): void =>
    forEachInEffect(entries, 'Failed to activate exchanged card effect', (card) => {
      if (!card.levelStartEffect) card.effect?.();
    });

  function refresh(): void {
    deps.syncLookahead();
    deps.updateItems();
    deps.renderPauseUpgrades();
  }

  return Object.freeze({
    deactivate,
    activate,
    replace(cards: unknown) {
      const incoming = deps.normalize(cards);
      if (!incoming) return false;
      const entries = deps.activeCards();
      deactivate(entries);
      entries.splice(0, entries.length, ...incoming);
      activate(incoming);
      refresh();
      return true;
    },
    append(cards: unknown) {
      const incoming = deps.normalize(cards);
      const entries = deps.activeCards();
      if (!incoming || entries.length + incoming.length > deps.maxCards) return false;
      entries.push(...incoming);
      activate(incoming);
      refresh();
      return true;
    },
  });
}
