/*
 * Fills the whole automated play contract with members that do nothing, so callers need no check
 * for a missing bot. Two parts have an effect: the forecast, which works on the game's own state
 * through `api`, and `_setDemoMode`, which writes the run mode.
 */
import type { AutomatedPlayComposition } from '../../game/bot/automated-play-types';
import type { AutomatedPlayPorts } from '../../game/launch/launch-runtime-composition-parts';
import {
  ADMIN_BOT_LOOKAHEAD_LIMIT,
  createAdminBotForecastSession,
} from '../../game/piece/next-piece-forecast';

/**
 * Stands in for the bot, the demo and the trailer until they are built: nobody plays but the player. The
 * forecast is the real one, because every new piece of the game comes from it.
 */
export function createAutomatedPlayComposition(api: AutomatedPlayPorts): AutomatedPlayComposition {
  // Config and level are functions, so they are read from the run at the time of use and not
  // frozen when this object is built.
  const forecast = createAdminBotForecastSession({
    config: () => api._runProgress.activeLevelConfig,
    level: () => api._runProgress.level,
    active: () => false,
    limit: () => ADMIN_BOT_LOOKAHEAD_LIMIT,
    visibleCount: () => 0,
    normalize: (choice) => api._normalizeSpawnChoice(choice),
    randomNextType: () => api.randomNextType(),
    previewCovered: () => true,
    visibleChoices: () => [],
  });
  // The shared answers: commands do nothing, and whatever reports success says false, so a caller
  // sees that no mode, level or plan was changed.
  const nothing = (): void => {};
  const no = (): boolean => false;
  const mode = {
    levels: [],
    announcement: () => '',
    setLevel: no,
    setMode: no,
    cycle: no,
    reset: nothing,
    update: nothing,
  };
  const movement = {
    reset: nothing,
    invalidatePiece: nothing,
    setPlan: nothing,
    invalidateAfterBoardChange: no,
    update: nothing,
    snapshot: () => ({}),
  };
  const trailer = {
    active: false,
    // Async like the demo's start below, so a caller that awaits it gets a promise that resolves
    // at once.
    start: async () => {},
    stop: nothing,
    cancel: nothing,
    prepareVersusBoard: nothing,
    timeout: nothing,
  };

  // `ensure` and `consume` are handed out apart from the forecast object, so they mustn't depend
  // on `this`.
  return {
    _adminBotModeController: mode,
    _setAdminBotMode: no,
    _setAdminBotLevel: no,
    _cycleAdminBotMode: no,
    _resetAdminBotState: nothing,
    _updateAdminBot: nothing,
    _updateAdminBotDecisions: nothing,
    _botMovement: movement,
    _invalidateAdminBotPlanAfterBoardChange: no,
    _botDebugApi: { setLevel: no, level: () => 'expert', levels: [] },
    _adminBotForecast: forecast,
    _adminBotEnsureForecastChoices: forecast.ensure,
    _adminBotConsumeForecastChoice: forecast.consume,

    _startGameplayDemo: async () => {},
    _stopGameplayDemo: nothing,
    _restartGameplayDemoLevel: nothing,
    _demoRandomCampaignLevel: () => 1,
    _updateDemoBot: nothing,
    // Sets the flag alone; no demo starts or stops with it.
    _setDemoMode(active) {
      api._runMode.demo = active;
    },
    _setDemoPromptVisible: nothing,
    _demoExitInput: {
      active: false,
      autoExitArmed: false,
      setActive: nothing,
      armAutoExit: no,
      cancelAutoExit: nothing,
      release: nothing,
    },

    _trailerCapture: trailer,
    _startTrailerCapture: trailer.start,
    _cancelTrailerCaptureState: nothing,
    _trailerSceneTimeout: nothing,
  };
}
