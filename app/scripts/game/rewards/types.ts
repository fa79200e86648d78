/*
 * Declares the mutable record that the experience bar, its reward dialog and the features of a
 * match share.
 */
import type { TimerHandle } from '../../runtime/runtime-environment-types';

/** Fields of the experience state that others read and write directly. */
export interface XpStateFields {
  threshold: number;
  value: number;
  kbIdx: number;
  cardSelected: boolean;
  dialogOpen: boolean;
  rewardQueued: boolean;
  rewardTimer: TimerHandle | null;
  /**
   * Experience credited but not yet in the bar; a theft clears it together with `value`.
   */
  pendingValue: number;
  rewardDeferred: boolean;
  deferRewardUntilBoardSettled: boolean;
  /**
   * The skip countdown remembers this number and cancels itself once it differs.
   */
  dialogCycle: number;
  dialogClosing: boolean;
  rerollsRemaining: number;
  rerollAnimating: boolean;
  actionFocus: '' | 'xp-reroll' | 'xp-skip';
  levelBonusDeferredResolution: boolean;
  deferredRewardChoices: number;
  dialogUsesDeferredChoice: boolean;
  levelStartContinuation: (() => void) | null;
  forcedLegendaryCardId: string;
}
