import type { LevelCompleteWait } from '../level-complete-banner-view';

export interface BonusCompletionDeps {
  markBonusDone(): void;
  /** A level of a match waits for the other players. */
  versusWaiting(): boolean;
  isVersusRace(): boolean;
  setLevelCompleteHint(wait: LevelCompleteWait, visible: boolean): void;
  setWaitingForSpace(): void;
  /** True in co-op, when the partners go on together. */
  markCoopReady(): boolean;
  syncVersusAdvance(): void;
}

/** The bonuses are counted: from here on the player says when it goes on, or the match does. */
export function createBonusCompletionRuntime(deps: BonusCompletionDeps): () => void {
  return () => {
    deps.markBonusDone();
    const versusWaiting = deps.versusWaiting();
    deps.setLevelCompleteHint(deps.isVersusRace() ? 'race' : versusWaiting, true);
    deps.setWaitingForSpace();
    if (deps.markCoopReady()) return;
    if (versusWaiting) deps.syncVersusAdvance();
  };
}
