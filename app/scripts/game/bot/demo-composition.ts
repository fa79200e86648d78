/*
 * Connects the demo's lifecycle and the input that ends it to the running game. The lifecycle
 * decides when things happen and reaches the game through the small callbacks given here, which
 * call the ports or write to their shared state. The exit input leads back to the lifecycle's
 * stop, while switching demo mode sets the run mode's flag and the exit input together.
 */
import type { AutomatedPlayPorts } from '../../app/assemblies/flow/launch-runtime-composition-parts';
import type { AutomatedPlayComposition } from './automated-play-types';
import { createDemoExitInputSession } from './demo-exit-input';
import { createGameplayDemoLifecycle } from './demo-lifecycle';

/**
 * The demo's regular update, _updateDemoBot, isn't among these members, so this composition
 * doesn't provide it.
 */
type DemoMembers = Pick<
  AutomatedPlayComposition,
  | '_startGameplayDemo'
  | '_stopGameplayDemo'
  | '_restartGameplayDemoLevel'
  | '_demoRandomCampaignLevel'
  | '_setDemoMode'
  | '_setDemoPromptVisible'
  | '_demoExitInput'
>;

/**
 * Spread into the lifecycle's dependencies below, so these names have to match the ones it
 * expects.
 */
interface DemoParts {
  cancelTrailerCapture(): void;
  resetAdminBot(): void;
}

/** The demo of the main menu, and what ends it. */
export function createDemoComposition(api: AutomatedPlayPorts, parts: DemoParts): DemoMembers {
  const unlockAudio = () => void api.getAudioCtx();

  function setDemoMode(active: boolean): void {
    api._runMode.demo = active;
    // The exit input is created further down, so this must not run before the whole composition
    // has been built.
    exitInput.setActive(active);
  }

  const setPromptVisible = (visible: boolean): void =>
    void api.document.body.classList.toggle('demo-mode', visible);

  const lifecycle = createGameplayDemoLifecycle({
    runMode: api._runMode,
    campaignWorlds: () => api.getCampaignJourneyWorlds(),
    campaignWorldForGlobalLevel: (globalLevel) => api.campaignWorldForGlobalLevel(globalLevel).world,
    levelConfig: (globalLevel) => api.getLevelConfig(globalLevel),
    preloadWorldUiAssets: (world) => api.preloadWorldUiAssets(world),
    prepareWorldUiForDisplay: (world) => api.prepareWorldUiForDisplay(world),
    audioActive: () => api.isAppAudioActive(),
    unlockAudio,
    playLevelMusic: () => api.playActiveLevelMusicTheme(),

    showStartScreen: (options) => api.showStartScreen(options),
    hideStartScreen: () => api.hideStartScreen(),
    mainMenuEligible: () => api._isAttractorMainMenuEligible(),
    stopAttractor: () => api._attractorStop(),
    clearRankingsAttractor() {
      api._menuAttractor.fromRankings = false;
    },
    // The delay and the tick are read from the ports at the time of the call, not when the demo is
    // composed.
    rescheduleAttractor: () => api._attractorSchedule(api.ATTRACTOR_MAIN_IDLE_MS, api._attractorTick),
    startGame: (globalLevel, options) => api.startGame(null, globalLevel, options),

    ...parts,
    cancelLevelIntro: () => api._cancelLevelIntro(),
    cancelSkullDeath: () => api._skullDeathSequence.cancel(),
    releaseHeldInput() {
      api._heldGameplayInput.downHeld = false;
    },
    clearBufferedMove: () => api._clearBufferedMove(),
    clearCurrent: () => api.clearCurrent(),
    setDemoMode,
    setPromptVisible,

    setLevel(globalLevel) {
      api._runProgress.level = globalLevel;
    },
    applyLevelConfig: (options) => void api.applyLevelConfig(options),
    prepareBoardArrival: () => void api._boardArrival.prepare(),
    finishBoardArrival: () => void api._boardArrival.finish(),
    resetMissionProgress: () => api.resetMissionProgress(),
    resetScore() {
      api._runProgress.score = 0;
    },
    resetTime() {
      // Reads the configuration that is active at this moment, so the demo level's must be in
      // place first. A level without a time gets 0.
      api._gameplayTiming.timeLeftMs = api._runProgress.activeLevelConfig.timeMs ?? 0;
    },
    chooseNextPiece: () => api._setNextChoice(api.randomNextType()),
    refreshNextDisplay: () => api.refreshNextDisplay(),
    resetScoreDisplay: () => api.resetScoreDisplay(),
    updateUI: () => api.updateUI(),
    showLevelIntro: (goOn) => api.showLevelIntro(goOn),
    startAfterLevelIntro: (goOn) => api._startAfterLevelIntro(goOn),
    spawnBlock: () => api.spawnBlock(),
  });

  // The two sessions need each other: the lifecycle switches demo mode, which uses this input, and
  // this input stops the lifecycle. Functions that look the other up when called make that
  // possible.
  const exitInput = createDemoExitInputSession({
    document: api.document,
    startTimeout: api.startTimeout,
    cancelTimeout: api.cancelTimeout,
    unlockAudio,
    // Stops without options, so the lifecycle's own defaults decide about the menu and the music.
    stopDemo: () => lifecycle.stop(),
  });

  return {
    _startGameplayDemo: lifecycle.start,
    _stopGameplayDemo: lifecycle.stop,
    _restartGameplayDemoLevel: lifecycle.restartLevel,
    _demoRandomCampaignLevel: lifecycle.randomCampaignLevel,
    _setDemoMode: setDemoMode,
    _setDemoPromptVisible: setPromptVisible,
    _demoExitInput: exitInput,
  };
}
