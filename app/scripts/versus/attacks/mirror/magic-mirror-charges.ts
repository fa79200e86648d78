import type { ActiveCard } from '../../../game/cards/types';

export interface MagicMirrorDeps {
  activeCards(): ActiveCard[];
  syncLookahead(): void;
  updateItems(): void;
  /** Draws the pause menu's cards anew, if it is open. */
  renderUpgrades(): void;
}

const MIRROR = 'vs_magic_mirror';

/** Spends one of the player's mirrors. False when none is in force. */
export function consumeMagicMirror(deps: MagicMirrorDeps): boolean {
  const cards = deps.activeCards();
  const index = cards.findIndex(({ id, pendingActivation }) => id === MIRROR && !pendingActivation);
  if (index < 0) return false;
  cards.splice(index, 1);
  deps.syncLookahead();
  deps.updateItems();
  deps.renderUpgrades();
  return true;
}
