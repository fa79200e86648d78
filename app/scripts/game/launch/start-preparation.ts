import type { GameplayBodyModes } from '../engine/gameplay-mode-views';
import type { OnlineWorldRun } from '../stage/world-run-content';
import type { GameplaySession, resolveGameplaySession } from './session-options';
import type { GameplayStartOptions } from './start-options';
import type { GameplayStartRuntimeAdapter } from './start-runtime-adapter';

/** What ends the last game's leftovers, in the order in which `prepare` uses it. */
export interface GameplayStartPreparationServices {
  /** Announcements of a death or a victory, and the way to the rankings. */
  cancelPreviousResult(): void;
  releaseHighscorePrompt(): void;
  cancelSkullDeath(): void;
  resolveSession: typeof resolveGameplaySession;
  /** Nothing for a guest. */
  userSub(): string | null | undefined;
  resetHorizontalMotion(): void;
  /** Gives the new game a frame session of its own. */
  mountFrame(): void;
  beginVersusCapture(options: { versus: boolean; continuation: boolean }): void;
  resetVersusBoardSnapshot(): void;
  /** Mounts the stage as well. */
  ensureRenderer(): void;
  botRunnerMode(): boolean;
  warmVersusGpuTextures(): void;
  /** True when the HUD wasn't there before. */
  mountHud(): boolean;
  applyI18n(): void;
  resetAdminBot(): void;
  clearInvasion(options: { preservePendingOutcomes: boolean }): void;
  resetCoopRuntime(): void;
  setRunning(running: boolean): void;
  /** The clock by which records are ranked. */
  resetHighscoreDuration(): void;
  resetLegendaryResonance(): void;
  clearMainMenuMusicTimer(): void;
  cancelLevelIntro(): void;
  cancelDemoAutoExit(): void;
  resetSurvivalProgress(): void;
  resetSurvivalHazards(): void;
  resetBombDrought(): void;
  installVersusMode(versus: boolean): void;
  activateModeViews(game: { demo: boolean; versus: boolean; coop: boolean }): void;
  clearVersusRank(): void;
  configureVersusPieceSequence(options: GameplayStartOptions): void;
  configureVersusMissionRules(options: GameplayStartOptions): void;
  resetDeathmatch(): void;
  isDeathmatch(): boolean;
  setDeathmatchMusicIntensity(): void;
  setBodyModes(modes: GameplayBodyModes): void;
  clearQuickMessages(): void;
  resetGamepadState(): void;
  hideGamepadDisconnectDialog(): void;
  resetHelperSession(): void;
  clearDemoAudioPending(): void;
  setDemoPromptVisible(visible: boolean): void;
  trailerActive(): boolean;
  resetPotionCompletion(): void;
  resetGameplayInput(): void;
  clearBufferedMove(): void;
  hideLevelCompleteBanner(): void;
  closePauseOverlay(): void;
}

export type GameplayStartPreparationDeps = GameplayStartPreparationServices &
  Pick<
    GameplayStartRuntimeAdapter,
    | 'beginDemoStart'
    | 'installPrimaryModes'
    | 'installCoopMode'
    | 'configureExperienceRules'
    | 'clearEditorPlayContext'
    | 'resetRunState'
  >;

export interface PreparedStart {
  session: GameplaySession;
  /** What the run mode's demo token has to be for this start to go on as a demo. */
  startDemoToken: number;
}

/** Clears whatever the last game, a dialog, the demo or the menu left behind, and sets the new game's modes. */
export interface GameplayStartPreparation {
  prepare(
    onlineWorld: OnlineWorldRun | null,
    startLevel: number,
    options: GameplayStartOptions,
  ): PreparedStart;
}

export function createGameplayStartPreparation(deps: GameplayStartPreparationDeps): GameplayStartPreparation {
  return {
    prepare(onlineWorld, startLevel, options) {
      deps.cancelPreviousResult();
      deps.releaseHighscorePrompt();
      deps.cancelSkullDeath();

      const session = deps.resolveSession(options, deps.userSub());
      const { demo, versus, coop, survival, inferno, versusContinuation: continuation } = session;

      deps.resetHorizontalMotion();
      deps.mountFrame();
      deps.beginVersusCapture({ versus, continuation });
      if (!continuation) deps.resetVersusBoardSnapshot();
      // The HUD stands beside the stage, which comes with the renderer.
      deps.ensureRenderer();
      if (versus && !deps.botRunnerMode()) deps.warmVersusGpuTextures();
      if (deps.mountHud()) deps.applyI18n();

      deps.resetAdminBot();
      deps.clearInvasion({ preservePendingOutcomes: continuation });
      deps.resetCoopRuntime();
      deps.setRunning(false);
      if (!options.restoredSnapshot && !continuation) deps.resetHighscoreDuration();
      deps.resetLegendaryResonance();
      const startDemoToken = deps.beginDemoStart(demo);
      deps.clearMainMenuMusicTimer();
      deps.cancelLevelIntro();
      deps.cancelDemoAutoExit();

      deps.installPrimaryModes(session);
      deps.resetSurvivalProgress();
      deps.resetSurvivalHazards();
      deps.resetBombDrought();
      deps.installVersusMode(versus);
      deps.activateModeViews({ demo, versus, coop });
      deps.installCoopMode(session);
      deps.clearVersusRank();
      // The match's seed and rules come before the level: a duel takes its time limit from them.
      deps.configureVersusPieceSequence(options);
      deps.configureVersusMissionRules(options);
      deps.resetDeathmatch();
      const deathmatch = deps.isDeathmatch();
      if (deathmatch) deps.setDeathmatchMusicIntensity();
      deps.configureExperienceRules(options);
      deps.setBodyModes({ versus, coop, deathmatch, survival, inferno });

      if (!versus && !coop) deps.clearQuickMessages();
      deps.resetGamepadState();
      deps.hideGamepadDisconnectDialog();
      deps.resetHelperSession();
      if (!demo) deps.clearDemoAudioPending();
      deps.setDemoPromptVisible(demo && !deps.trailerActive());
      if (!options.editorPlay) deps.clearEditorPlayContext();
      // Which statistics start anew depends on all the modes above.
      deps.resetRunState(onlineWorld, startLevel, options);

      deps.resetPotionCompletion();
      deps.resetGameplayInput();
      deps.clearBufferedMove();
      deps.hideLevelCompleteBanner();
      deps.closePauseOverlay();
      return { session, startDemoToken };
    },
  };
}
