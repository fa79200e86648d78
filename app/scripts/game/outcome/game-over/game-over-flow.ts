import { type EliminationCause, isAnnouncedCause, isFinishingCause, isTransportLoss } from './death-causes';
import { continueAfterLostGame, lostGameRecord } from './game-over-ranking';
import type { GameOverDeps, GameOverFlow, GameOverState } from './game-over-types';

interface Loss {
  cause: EliminationCause;
  causeLabel: string;
  coopRemote: boolean;
  state: GameOverState;
}

/** Decides whether a loss stands, ends the game, and leads on to the next screen. */
export function createGameOverFlow(deps: GameOverDeps): GameOverFlow {
  /** The death that is being announced. A second loss has to wait for none, unless play goes on meanwhile. */
  let presented: { next: () => void } | null = null;

  /** A potion or a completed level wins over the loss. */
  function isSaved({ cause, coopRemote, state }: Loss): boolean {
    if (coopRemote || isTransportLoss(cause) || (state.survival && cause === 'timeout')) return false;
    return (
      state.autoPotionRescueActive ||
      state.potionUseFxPending ||
      state.levelCompletePendingCascade ||
      Boolean(state.pendingLevelAdvance) ||
      deps.tryAutoPotionRescue()
    );
  }

  function endCoopGame({ cause, causeLabel, coopRemote }: Loss): void {
    deps.beginCoopDefeat(cause);
    if (!coopRemote) deps.sendCoopDefeat({ cause, causeLabel });
    deps.abortSpecialIntro();
    if (deps.controlsIntroActive()) deps.closeControlsIntro();
    deps.hideCreatorHint();
  }

  function endPlay(loss: Loss, skipSetup: boolean): void {
    const { cause, state } = loss;
    deps.discardSavedGame();
    if (isFinishingCause(cause) && !state.demo && !state.editorPlay) deps.recordGameFinished();
    if (state.coop) endCoopGame(loss);
    if (state.versus) deps.clearVersusInvasion();
    deps.stopAdminBot();
    deps.setSocialGameplay(false);
    deps.resetLegendaryResonance();
    deps.dropRewards();
    // A reward may have set play going again while a skull pulsed.
    if (!skipSetup || state.running) deps.setupDefeat();
    // The demo plays on by itself.
    if (!state.demo) deps.endRun();
  }

  /** Readies what follows the announcement; the answer starts it. */
  function prepareNextScreen({ cause, causeLabel, state }: Loss): () => void {
    const imageThen = (next: () => unknown) => () =>
      deps.showGameover(causeLabel, state.score, () => {
        deps.hideGameover();
        next();
      });

    // A film goes on with its next scene, which may have begun by then.
    if (state.demo) return state.trailerCapture ? () => {} : deps.restartDemo;
    if (state.editorPlay) {
      deps.prepareCommunityRating();
      return imageThen(() =>
        deps.ratingPending() ? deps.openRating(deps.returnToEditor) : deps.returnToEditor(),
      );
    }
    if (!state.inferno) deps.reportLevelFinished(false);
    if (state.coop) {
      deps.invalidateCoopHighscores();
      return imageThen(() => deps.continueCoopRankings(cause, causeLabel));
    }
    if (state.versus) {
      const matchGoesOn = deps.eliminateVersusPlayer(cause) || deps.versusMatchVisible();
      return matchGoesOn ? () => {} : imageThen(() => deps.leaveMatch(deps.showStartScreen));
    }
    if (state.practice) return imageThen(() => deps.returnFromPractice(`game_over_${cause}`));
    if (state.inferno) {
      const { wonCampaign } = state;
      if (!wonCampaign) return imageThen(deps.showStartScreen);
      // Without a cause, the rankings would show the boss's gem.
      const record = { ...wonCampaign.record, cause, causeLabel };
      return imageThen(() => continueAfterLostGame(deps, wonCampaign.score, record, null));
    }
    if (state.survival) return imageThen(() => deps.continueSurvivalRankings(cause, causeLabel));

    const { onlineWorld } = state;
    deps.prepareCommunityRating();
    const record = lostGameRecord(state, cause, causeLabel, deps.currentHighscoreDuration());
    return imageThen(() => continueAfterLostGame(deps, state.score, record, onlineWorld));
  }

  function afterDeath(loss: Loss, next: () => void): void {
    const { cause, coopRemote, state } = loss;
    if (!isAnnouncedCause(cause)) {
      next();
      return;
    }
    const own = {
      next() {
        presented = null;
        next();
      },
    };
    presented = own;
    deps.presentDeath(cause, { coopRemote, coop: state.coop, versus: state.versus }, (completed) => {
      // Play has gone on in the meantime, up to another loss.
      if (presented !== own) return;
      presented = null;
      // Who cancels an announcement takes over from there.
      if (completed !== false) next();
    });
  }

  return {
    gameOver(cause, causeLabel, skipSetup = false, coopRemote = false) {
      const loss: Loss = { cause, causeLabel, coopRemote, state: deps.state() };
      if (presented && !loss.state.running) return;
      presented = null;
      if (loss.state.coop && loss.state.coopGameOverActive) return;
      if (isSaved(loss)) return;
      endPlay(loss, skipSetup);
      afterDeath(loss, prepareNextScreen(loss));
    },
    following: () => presented?.next ?? null,
  };
}
