/*
 * Takes a requested game from the cleared stage to a prepared level: it applies the level, resets
 * score, time and rewards, refreshes the displays and chooses the next piece. It then hands the
 * start to the level activation, which calls the activator once the waits are over. The
 * coordinator keeps no state between starts; everything it changes lies behind its deps. The order
 * of the steps matters, since later ones read what earlier ones have set.
 */
import type { NextPieceChoice } from '../piece/types';
import type { OnlineWorldRun } from '../stage/world-run-content';
import type { LevelActivationController, LevelActivationInput } from './level-activation-controller';
import type { createPreparedLevelActivator, PreparedLevelServices } from './prepared-level-activator';
import type { canTrackCampaignProgress } from './session-options';
import type { GameplayStartOptions } from './start-options';
import type { GameplayStartPreparation } from './start-preparation';
import type { GameplayStartRuntimeAdapter } from './start-runtime-adapter';

/** What a start goes through once the last game is cleared away. */
export interface GameplayStartCoordinatorServices {
  applyLevelConfig(options: { resetBoard: boolean }): void;
  /** Lays the stage out again. */
  resize(): void;
  /** Hides the board's blocks, which then come in with the level intro. */
  prepareBoardArrival(options: GameplayStartOptions): void;
  canTrackCampaignProgress: typeof canTrackCampaignProgress;
  setProgressEligible(eligible: boolean): void;
  resetSkullTriplePotionProgress(): void;
  clearCurrent(): void;
  score(): number;
  setScore(score: number): void;
  activeLevelTimeMs(): number | null;
  /** Starts the level's overtime anew as well. */
  setTimeLeftMs(timeMs: number | null): void;
  resetMissionProgress(): void;
  resetTimeWarningState(): void;
  resetExperience(): void;
  resetCards(): void;
  clearInventory(): void;
  updateXPUI(): void;
  updateItemsPanel(): void;
  applyPracticeUpgradeCards(cards: readonly unknown[], run: { practice: boolean; editorPlay: boolean }): void;
  updateRankDisplay(): void;
  refreshLeaderboard(): unknown;
  resetLeaderboard(): void;
  resetScoreDisplay(): void;
  /** The score from which awards fly on. */
  syncHudScore(score: number): void;
  setHudScore(score: number): void;
  hideOverlay(): void;
  updateUI(): void;
  randomNextType(): NextPieceChoice;
  setNextChoice(choice: NextPieceChoice): void;
  refreshNextDisplay(): void;
  isLegalCampaignProgressSession(): boolean;
  activeGlobalLevel(): number;
  markCampaignLevelReached(globalLevel: number): void;
  recordUserProgress(event: string): unknown;
  createPreparedLevelActivator: typeof createPreparedLevelActivator;
  isDemo(): boolean;
  /**
   * Compared with the token that prepare returned, to tell one demo from a later one.
   */
  demoStartToken(): number;
  trailerActive(): boolean;
  /** Tells friends that the player plays. */
  setSocialGameplaySession(active: boolean): void;
  /**
   * begin is enough here, because it drops an earlier start by itself.
   */
  readonly levelActivation: Pick<LevelActivationController, 'begin'>;
  activator: PreparedLevelServices;
  /**
   * The omitted members belong to a single start, so start fills them in each time.
   */
  activation: Omit<
    LevelActivationInput,
    'options' | 'versusContinuation' | 'isDemoCurrent' | 'activateLevel'
  >;
}

export type GameplayStartCoordinatorDeps = GameplayStartCoordinatorServices &
  GameplayStartPreparation &
  Pick<GameplayStartRuntimeAdapter, 'progressContext' | 'initialScore' | 'shouldRefreshLeaderboard'>;

export interface GameplayStart {
  /** Prepares a game. Its level becomes active later, when its gate, intro and hints have passed. */
  start(onlineWorld?: OnlineWorldRun | null, startLevel?: number, options?: GameplayStartOptions): void;
}

export function createGameplayStartCoordinator(deps: GameplayStartCoordinatorDeps): GameplayStart {
  function resetRewards(): void {
    deps.resetExperience();
    deps.resetCards();
    deps.clearInventory();
  }

  // Cards are applied only in practice or editor play, and only when they come as an array;
  // otherwise the call does nothing.
  function applyPracticeCards({ practice, editorPlay, practiceCards }: GameplayStartOptions): void {
    if (!(practice || editorPlay) || !Array.isArray(practiceCards)) return;
    deps.applyPracticeUpgradeCards(practiceCards, {
      practice: Boolean(practice),
      editorPlay: Boolean(editorPlay),
    });
  }

  // Gives the baseline and the shown number the same score, so that a game which opens with points
  // doesn't show them as a fresh award. Needs setScore to have run.
  function showScore(): void {
    const score = deps.score();
    deps.resetScoreDisplay();
    deps.syncHudScore(score);
    deps.setHudScore(score);
  }

  function recordProgress({ inferno, restoredSnapshot }: GameplayStartOptions): void {
    // Inferno and restored games don't report a level as started, whatever the session check would
    // say.
    if (inferno || restoredSnapshot || !deps.isLegalCampaignProgressSession()) return;
    deps.markCampaignLevelReached(deps.activeGlobalLevel());
    deps.recordUserProgress('started');
  }

  return {
    start(onlineWorld = null, startLevel = 1, options = {}) {
      // Comes first, because the session and the demo token that the rest relies on are its
      // result.
      const { session, startDemoToken } = deps.prepare(onlineWorld, startLevel, options);
      const { versusContinuation } = session;

      // The board asks while it fills itself whether the run counts, and it gets the answer of this run, not
      // of the last one. Only the level in force can tell for good.
      const progress = deps.progressContext(onlineWorld, options);
      // Uses the requested level, as the new one isn't applied yet: with level 4 unlocked, a start
      // at 5 is already refused while the board fills.
      deps.setProgressEligible(deps.canTrackCampaignProgress({ ...progress, globalLevel: startLevel }));
      deps.applyLevelConfig({ resetBoard: true });
      deps.resize();
      deps.prepareBoardArrival(options);
      // Asks again without the override, now that applyLevelConfig has run, and replaces the
      // provisional answer.
      deps.setProgressEligible(deps.canTrackCampaignProgress(deps.progressContext(onlineWorld, options)));

      deps.resetSkullTriplePotionProgress();
      deps.clearCurrent();
      deps.setScore(deps.initialScore(options));
      // Read after applyLevelConfig, so that the clock can take the time of the level just
      // applied.
      deps.setTimeLeftMs(deps.activeLevelTimeMs());
      deps.resetMissionProgress();
      deps.resetTimeWarningState();

      // A later round of a match keeps its experience, cards and inventory. The panels are
      // refreshed either way.
      if (!versusContinuation) resetRewards();
      deps.updateXPUI();
      deps.updateItemsPanel();
      // Has to follow resetRewards, which would clear the cards again.
      applyPracticeCards(options);

      if (deps.shouldRefreshLeaderboard(onlineWorld)) deps.refreshLeaderboard();
      else deps.resetLeaderboard();
      deps.updateRankDisplay();
      showScore();
      deps.hideOverlay();
      deps.updateUI();
      deps.setNextChoice(deps.randomNextType());
      deps.refreshNextDisplay();
      recordProgress(options);

      // A new activator for each start, since it remembers whether its music has begun. activate
      // relies on its closure and not on "this", so it can be taken out and passed on alone.
      const { activate } = deps.createPreparedLevelActivator({
        ...deps.activator,
        options,
        versusContinuation,
      });
      deps.setSocialGameplaySession(!session.demo && !options.editorPlay && !deps.trailerActive());
      // Stays last: without a gate, a restored game that skips the intro can reach activateLevel
      // before begin returns, and by then score, time and next piece must be set.
      deps.levelActivation.begin({
        ...deps.activation,
        options,
        versusContinuation,
        // Asked again before each step of the activation. Outside a demo it is true at once; a
        // demo must still be running and carry the token of this start, so a newer demo stops the
        // older one's way.
        isDemoCurrent: () => !session.demo || (deps.isDemo() && deps.demoStartToken() === startDemoToken),
        activateLevel: activate,
      });
    },
  };
}
