import type { CardDefinition } from '../../cards/types';
import type { RunMode } from '../../engine/types';
import type { XpStateFields } from '../types';

export interface UpgradeCardItemUseDeps {
  runMode: Pick<RunMode, 'running'>;
  /** Something holds play, or is about to. */
  isPlayHeld(): boolean;
  xpState: Pick<XpStateFields, 'rewardQueued' | 'rerollAnimating'>;
  potionState: { readonly usePending: boolean };
  inventoryExchangeActive(): boolean;
  /** A rival's scrambling of the board, while it lasts. */
  attackState: { readonly mess?: unknown };
  hasPendingBoardResolution(): boolean;
  boardGravitySettledReady(): boolean;
  rollOffer(source: 'upgrade'): readonly CardDefinition[];
  /** Loads the pictures of the offered cards. */
  warmAssets(cards: readonly CardDefinition[]): unknown;
  /** True when the choice opened. */
  showDialog(cards: readonly CardDefinition[]): boolean;
}

/** Turns an upgrade card into a choice of cards, once play is settled. True when the choice opened. */
export function createUpgradeCardItemUse(deps: UpgradeCardItemUseDeps): () => boolean {
  function isBusy(): boolean {
    const { runMode, xpState } = deps;
    return (
      !runMode.running ||
      deps.isPlayHeld() ||
      xpState.rewardQueued ||
      xpState.rerollAnimating ||
      deps.potionState.usePending ||
      deps.inventoryExchangeActive() ||
      Boolean(deps.attackState.mess) ||
      deps.hasPendingBoardResolution() ||
      !deps.boardGravitySettledReady()
    );
  }

  return () => {
    if (isBusy()) return false;
    const cards = deps.rollOffer('upgrade');
    if (cards.length === 0) return false;
    deps.warmAssets(cards);
    return Boolean(deps.showDialog(cards));
  };
}
