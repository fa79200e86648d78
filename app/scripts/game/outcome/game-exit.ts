/**
 * Takes a finished or interrupted game apart in a fixed order, one guarded step after the other,
 * so that a failure is logged and the next step still runs. Both ways out share one path: the game
 * ends first, then open screens close and the menu returns if it is wanted, and the stage goes
 * last. Conditions are asked when their step is reached, so they see what earlier steps have
 * changed. Nothing is remembered between calls.
 */
type Step = () => unknown;

/** Each releases one thing of the finished game. Absent ones are passed over. */
export interface GameSessionExitDeps {
  /**
   * The steps are mostly handed on as bare functions and called without their object, so an
   * implementation must not rely on "this".
   */
  document: Pick<Document, 'getElementById'>;
  console: Pick<Console, 'error'>;

  cancelUnfinishedGame?: Step;
  cancelGameplayTransition?: Step;
  /** Drops a solo game that was set aside for an online match. */
  releaseInterruptedGame?: Step;
  cancelLevelActivation: Step;
  closePracticeUpgrade: Step;
  cancelLevelIntro: Step;
  cancelMissionAnimations: Step;
  resetCoopMissionCards: Step;
  clearFloatingTexts: Step;
  clearVersusMatchCaptureEffects: Step;
  abortExperienceReward: Step;
  abortSpecialIntro: Step;
  /**
   * Asked during the exit, before the Versus session is released.
   */
  multiplayerActive(): boolean;
  /** Reports a match that still runs as given up. */
  leaveOnlineMatch: Step;
  releaseVersusSession: Step;
  resetAdminBot: Step;
  setSocialGameplaySession(active: boolean): void;
  jackpotActive(): boolean;
  cancelJackpot: Step;
  stopGameplayState: Step;
  releaseDeathmatchRunState: Step;
  cancelSkullDeath: Step;
  resetGameplayInput: Step;
  releaseGameplayFrame: Step;
  hideLevelCompleteBanner: Step;
  resetScoreDisplay: Step;
  resetLegendaryResonance: Step;
  hideGamepadDisconnect: Step;
  stopDemo: Step;
  releaseMouseAim: Step;
  resetSoloModes: Step;
  releaseVersusViewSession: Step;
  stopCoopMode: Step;
  resetCoopRuntime: Step;
  resetCards: Step;
  clearItemSlots: Step;
  clearCurrent: Step;
  resetGrid: Step;
  releaseBoardResetController?: Step;
  releaseCoopGlow: Step;
  releaseBlockVisuals: Step;
  releaseWorldUi: Step;
  clearGameplayLayout: Step;
  resize: Step;
  resetReturnState: Step;
  resetTimeWarning: Step;
  resetCampaignMap: Step;
  /**
   * While this holds, the exit starts no menu music, leaves the splash prompt up and schedules no
   * attractor.
   */
  bootPreloadActive(): boolean;
  appAudioActive(): boolean;
  playMainMusic: Step;
  pauseMusic: Step;
  hideOverlay: Step;
  hideGameoverImage: Step;
  closePauseMenu: Step;

  closeRankings: Step;
  forceSettingsMenuReturn: Step;
  closeSettings: Step;
  releaseSplashPrompt: Step;
  closeInventory: Step;
  alignCommunityBack: Step;
  resumeStartCubes: Step;
  scheduleAttractor: Step;
  refreshCommunityDetail: Step;

  releaseGameplayHud: Step;
  clearOnlineWorld: Step;
  releasePreparedVersusWorld: Step;
  releaseRenderer: Step;
  releaseGameplayStage: Step;
  resetGameplayLeaderboard: Step;
  releaseDecodedGameplayImages: Step;
  releaseGameplayIntro?: Step;
}

export interface GameSessionExitOptions {
  /** True unless the caller brings music of its own, or wants silence. */
  playMusic?: boolean;
}

/** The one way out of a game. It does no harm where no game is. */
export interface GameSessionExit {
  /** Clears the game away and shows the main menu. */
  showMenu(options?: GameSessionExitOptions): void;
  /** Clears the game away for good, in silence. */
  dispose(): void;
}

/**
 * The classes by which the start screen shows a screen on top of itself. "online-open" is left out
 * on purpose of the exit: the community screen stays open after a game.
 */
const CHILD_SCREENS = ['rankings-open', 'settings-open', 'campaign-worlds-open'] as const;

export function createGameSessionExit(deps: GameSessionExitDeps): GameSessionExit {
  /** One failure never keeps the rest of a game alive. */
  function step(label: string, release: Step | undefined): void {
    // Only what is thrown during the call is caught. The result is dropped, so a step that returns
    // a promise isn't waited for.
    try {
      release?.();
    } catch (error) {
      deps.console.error(`Gameplay exit cleanup failed: ${label}`, error);
    }
  }

  // The condition runs inside the guarded step too: if it throws, the error is logged under the
  // same label and the release is skipped.
  function stepIf(condition: () => boolean, label: string, release: Step): void {
    step(label, () => {
      if (condition()) release();
    });
  }

  // The order carries meaning: pending transitions and intros are cancelled first, then the match
  // is left, play stops, and only then are piece, board and visuals cleared.
  function endGame(playMusic: boolean): void {
    step('unfinished game count', deps.cancelUnfinishedGame);
    step('gameplay transition', deps.cancelGameplayTransition);
    step('interrupted game', deps.releaseInterruptedGame);
    step('level activation', deps.cancelLevelActivation);
    step('practice upgrade', deps.closePracticeUpgrade);
    step('level intro', deps.cancelLevelIntro);
    step('mission animations', deps.cancelMissionAnimations);
    step('cooperative mission cards', deps.resetCoopMissionCards);
    step('floating texts', deps.clearFloatingTexts);
    step('Versus capture', deps.clearVersusMatchCaptureEffects);
    step('experience reward', deps.abortExperienceReward);
    step('special intro', deps.abortSpecialIntro);
    stepIf(deps.multiplayerActive, 'online match', deps.leaveOnlineMatch);
    step('Versus session', deps.releaseVersusSession);
    step('admin bot', deps.resetAdminBot);
    // Wrapped because it needs an argument; passed bare, it would be called without one.
    step('social presence', () => deps.setSocialGameplaySession(false));
    stepIf(deps.jackpotActive, 'Jackpot', deps.cancelJackpot);
    step('gameplay state', deps.stopGameplayState);
    step('Deathmatch run', deps.releaseDeathmatchRunState);
    step('Skull defeat', deps.cancelSkullDeath);
    step('gameplay input', deps.resetGameplayInput);
    step('gameplay frame', deps.releaseGameplayFrame);
    step('level banner', deps.hideLevelCompleteBanner);
    step('score display', deps.resetScoreDisplay);
    step('legendary resonance', deps.resetLegendaryResonance);
    step('gamepad disconnect', deps.hideGamepadDisconnect);
    step('demo', deps.stopDemo);
    step('mouse aim', deps.releaseMouseAim);
    step('solo modes', deps.resetSoloModes);
    step('Versus view session', deps.releaseVersusViewSession);
    step('cooperative mode', deps.stopCoopMode);
    step('cooperative session', deps.resetCoopRuntime);
    step('cards', deps.resetCards);
    step('item slots', deps.clearItemSlots);
    step('falling piece', deps.clearCurrent);
    step('board', deps.resetGrid);
    step('board reset controller', deps.releaseBoardResetController);
    step('cooperative glow', deps.releaseCoopGlow);
    step('block visuals', deps.releaseBlockVisuals);
    step('world visuals', deps.releaseWorldUi);
    step('gameplay layout', deps.clearGameplayLayout);
    step('viewport resize', deps.resize);
    step('return state', deps.resetReturnState);
    step('time warning', deps.resetTimeWarning);
    step('campaign map', deps.resetCampaignMap);
    // Two reasons for silence meet here: the caller's wish, and a preload that is still going on.
    stepIf(
      () => playMusic && !deps.bootPreloadActive(),
      'main menu music',
      () => {
        // Started first even if it is paused at once, so the main music is the one that is
        // current, not that of the game.
        deps.playMainMusic();
        // A demo may end while nobody looks. Its music isn't to come back with the player.
        if (!deps.appAudioActive()) deps.pauseMusic();
      },
    );
    step('overlay', deps.hideOverlay);
    step('gameover image', deps.hideGameoverImage);
    step('pause menu', deps.closePauseMenu);
  }

  function closeChildScreens(startScreen: HTMLElement): void {
    // Gives back a question, not an answer: the class is looked up when the step runs. The
    // settings are therefore checked a second time after their forced return.
    const shows = (name: string) => () => startScreen.classList.contains(name);
    stepIf(shows('rankings-open'), 'rankings', deps.closeRankings);
    // First: settings that were opened from the pause menu would bring it back.
    stepIf(shows('settings-open'), 'settings menu return', deps.forceSettingsMenuReturn);
    stepIf(shows('settings-open'), 'settings', deps.closeSettings);
    // The class and the prompt go together, in one step, and both stay while the preload runs.
    stepIf(
      () => !deps.bootPreloadActive(),
      'splash prompt',
      () => {
        startScreen.classList.remove('splash');
        deps.releaseSplashPrompt();
      },
    );
  }

  function showStartScreen(startScreen: HTMLElement): void {
    step('menu visibility', () => {
      // Taken off here even if the screen's own closing step has failed, so no child screen can
      // cover the menu.
      startScreen.classList.remove(...CHILD_SCREENS);
      startScreen.style.display = 'flex';
    });
    // Comes after the start screen is displayed, so the button is aligned on a visible screen.
    stepIf(() => startScreen.classList.contains('online-open'), 'community back', deps.alignCommunityBack);
  }

  function wakeMenu(): void {
    step('menu cubes', deps.resumeStartCubes);
    stepIf(() => !deps.bootPreloadActive(), 'menu attractor', deps.scheduleAttractor);
    step('community detail', deps.refreshCommunityDetail);
  }

  /** Last: what came before may still touch the stage. */
  function releaseStage(): void {
    step('gameplay HUD', deps.releaseGameplayHud);
    step('online world', deps.clearOnlineWorld);
    step('prepared Versus world', deps.releasePreparedVersusWorld);
    step('renderer', deps.releaseRenderer);
    step('gameplay stage', deps.releaseGameplayStage);
    step('gameplay leaderboard', deps.resetGameplayLeaderboard);
    step('decoded gameplay images', deps.releaseDecodedGameplayImages);
    step('gameplay intro controller', deps.releaseGameplayIntro);
  }

  function exit(playMusic: boolean, restoreMenu: boolean): void {
    // Null when the game is disposed of, and also on a page without the element; the steps that
    // need it are then passed over.
    const startScreen = restoreMenu ? deps.document.getElementById('start-screen') : null;
    endGame(playMusic);
    if (startScreen) closeChildScreens(startScreen);
    // Closed on both ways out, unlike the screens around it, which belong to the menu.
    step('inventory', deps.closeInventory);
    if (startScreen) showStartScreen(startScreen);
    // Depends on the wish for a menu and not on the element, so it runs even where no start screen
    // was found.
    if (restoreMenu) wakeMenu();
    releaseStage();
  }

  return {
    // Both defaults are needed: a call without options and one with an empty object each play the
    // music.
    showMenu: ({ playMusic = true } = {}) => exit(playMusic, true),
    dispose: () => exit(false, false),
  };
}
