import { isTallyRunning } from '../level-complete-banner-input';
import { type BonusPhase, bonusSeconds } from './tally';

export interface BonusSettlementDeps {
  phase(): BonusPhase;
  bannerVisible(): boolean;
  /** Drops a start of the tally that is only scheduled. */
  cancelStart(): void;
  startTimeBonus(seconds: number): void;
  timeLeftMs(): number;
  skipAll(): void;
  allDone(): void;
}

/** Ends the tally at once when the partner goes on. */
export interface BonusSettlement {
  /** True when there was a tally to end. */
  settleForContinue(): boolean;
}

export function createLevelBonusSettlement(deps: BonusSettlementDeps): BonusSettlement {
  function finish(): void {
    deps.skipAll();
    deps.allDone();
  }

  return {
    settleForContinue() {
      const phase = deps.phase();
      if (isTallyRunning(phase)) {
        finish();
        return true;
      }
      if (phase === 'done' || !deps.bannerVisible()) return false;
      deps.cancelStart();
      deps.startTimeBonus(bonusSeconds(deps.timeLeftMs()));
      if (deps.phase() !== 'done') finish();
      return true;
    },
  };
}
