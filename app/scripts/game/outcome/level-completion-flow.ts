import type { AdvancePlan } from './types';

export interface GameCompletionFlowApi {
  recordGameFinished(): void;
  pendingAdvance(): AdvancePlan | null;
  showLevelCompleteBanner(): void;
  clearPendingAdvance(): void;
  /** From here on the won level is left alone: nothing brings its completion up again. */
  dismissCompletion(): void;
  stopGame(): void;
  closeSocialSession(): void;
  resetLegendaryResonance(): void;
  playVictory(): void;
  updateUI(): void;
  prepareCommunityRating(): void;
  translate(key: string): string;
  score(): number;
  /** The result card. `action` follows its button. */
  showOverlay(title: string, message: string, score: number, button: string, action: () => void): void;
  hideOverlay(): void;
  isCoop(): boolean;
  continueCoopRanking(cause: string, label: string): void;
  /** A world of the community, a campaign included. */
  isCommunity(): boolean;
  isCommunityCampaign(): boolean;
  continueCommunityRanking(): void;
  ratingPending(): boolean;
  openRating(next: () => void): void;
  showStartScreen(): void;
}

/** Shows that a level is won, or the whole game. */
export interface GameCompletionFlow {
  /** False when no won level waits to be shown. */
  present(): boolean;
}

export function createGameCompletionFlow(api: GameCompletionFlowApi): Readonly<GameCompletionFlow> {
  function finish(): void {
    if (api.isCoop()) api.continueCoopRanking('complete', api.translate('gameover.complete'));
    else if (api.isCommunity()) api.continueCommunityRanking();
    else if (api.ratingPending()) api.openRating(api.showStartScreen);
    else api.showStartScreen();
  }

  /**
   * Without the mark, a frame that finds neither the plan nor the card would take the level for one that nobody
   * has ended yet.
   */
  function leaveLevel(): void {
    api.clearPendingAdvance();
    api.dismissCompletion();
  }

  function presentFinishedGame(): void {
    api.recordGameFinished();
    api.stopGame();
    api.closeSocialSession();
    api.resetLegendaryResonance();
    api.playVictory();
    api.updateUI();
    api.prepareCommunityRating();
    if (api.isCommunity() && !api.isCommunityCampaign()) {
      leaveLevel();
      finish();
      return;
    }
    api.showOverlay(
      api.translate('gameover.complete'),
      api.translate('gameover.completeMsg'),
      api.score(),
      api.translate('gameover.ok'),
      () => {
        // Left standing, the card would cover the record prompt, and its button would start all that again.
        api.hideOverlay();
        finish();
      },
    );
    leaveLevel();
  }

  return Object.freeze({
    present() {
      const plan = api.pendingAdvance();
      if (!plan) return false;
      if (plan.gameComplete) {
        presentFinishedGame();
        return true;
      }
      if (plan.practiceReturnReason) api.recordGameFinished();
      api.showLevelCompleteBanner();
      return true;
    },
  });
}
