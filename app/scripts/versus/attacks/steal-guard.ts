import type { CardActivationRules } from '../../game/cards/card-activation-rules';
import type { StealGuardResult } from './attack-dispatcher';

export const STEAL_GUARD_FAMILY = 'vs_stealguard';

export interface StealGuardDeps {
  /** Guards in force. */
  count(): number;
  cards: Pick<CardActivationRules, 'consumeSoonestActiveFamily'>;
  /** Draws the pause menu's cards anew, if it is open. */
  renderUpgrades(): void;
}

/** Spends the guard that would run out first; null when the player has none. */
export function useStealGuard({ count, cards, renderUpgrades }: StealGuardDeps): StealGuardResult | null {
  if (count() <= 0) return null;
  const guardCardId = cards.consumeSoonestActiveFamily(STEAL_GUARD_FAMILY, renderUpgrades);
  return guardCardId ? { blocked: true, guardCardId } : null;
}
