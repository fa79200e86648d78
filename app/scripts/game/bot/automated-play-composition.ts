/*
 * Wires the parts of one bot together: its mode, its decisions and forecast, the planning of a
 * placement, the movement that carries it out, the invasion pilot and the menu's demo. The parts
 * share the run mode and the board, which they mostly read through callbacks at the moment of use.
 * The mode controller is built first although it resets parts created further down, so it reaches
 * them through arrow functions and must not call these while it is being built.
 */
import type { AutomatedPlayPorts } from '../../app/assemblies/flow/launch-runtime-composition-parts';
import type { AutomatedPlayComposition, BotDebugApi } from './automated-play-types';
import { createAdminBotModeController } from './bot-mode-controller';
import { BOT_LEVELS, botSkill } from './bot-skills';
import { createDemoComposition } from './demo-composition';
import { createInvasionPilot } from './invasion-pilot';
import { createAdminBotMovementSession } from './movement-session';
import { createAdminBotPlanningRuntime } from './planning-runtime';
import { createTacticalComposition } from './tactical-composition';

/** Where the bot's announcements float over the board. */
const NOTICE = { x: 0, y: 1.8 } as const;
/** A step that is due waits for the next frame. */
const STEP_DELAY_SECONDS = 0.025;

/** One bot, which plays with a player's means: for administrators, as an opponent, and in the menu's demo. */
export function createAutomatedPlayComposition(api: AutomatedPlayPorts): AutomatedPlayComposition {
  const runMode = api._runMode;
  const trailer = api._trailerCapture;
  // Looked up at each call, so a new level takes effect without rebuilding the parts that use it.
  const skill = () => botSkill(runMode.adminBotLevel);
  const stepSeconds = () => (api.HORIZONTAL_REPEAT_INTERVAL_MS / 1000) * skill().moveIntervalScale;
  // How far the piece falls during one sideways step, the wait for the next frame included: at 4
  // cells per second and a step of 0.1 seconds, 4 × 0.125 = 0.5 rows.
  const rowsPerStep = () => api.currentFallCellsPerSecond() * (stepSeconds() + STEP_DELAY_SECONDS);

  const mode = createAdminBotModeController({
    document: api.document,
    runMode,
    isBotRunner: () => api._botRunnerMode,
    canUseTestingShortcuts: () => api._canUseTestingShortcuts(),
    resetMovement: () => movement.reset(),
    invalidatePiece: () => movement.invalidatePiece(),
    resetForecast: () => forecast.reset(),
    ensureForecast: () => forecast.ensure(),
    resetDecisions: () => decisions.reset(),
    clearOffers: () => decisions.clearOffers(),
    cancelKeyboard: () => api._cancelKeyboardGameplayForAdminBot(),
    cancelMouse: () => api._cancelMouseGameplayForAdminBot(),
    resetSimulationTime() {
      runMode.botSimulationNow = api.performance.now();
    },
    announce: (text) => api.showFloatingText(text, NOTICE.x, NOTICE.y, 'item'),
    // The invasion pilot goes first: a plan it sets through `movement.setPlan` is then in place
    // when the movement updates with the same delta.
    updateMovement(delta) {
      invasion.update(delta);
      movement.update(delta);
    },
  });
  const debugApi: BotDebugApi = Object.freeze({
    setLevel: mode.setLevel,
    // A function rather than a value: the object is frozen, while the level can still change.
    level: () => runMode.adminBotLevel,
    levels: BOT_LEVELS,
  });
  api.window.QuorravelBot = debugApi;

  const { situation, decisions, forecast } = createTacticalComposition(api, {
    trailerCapture: trailer,
    // Switches the bot off without a floating text.
    disableBot: () => void mode.setMode(false, { announce: false }),
  });
  const planning = createAdminBotPlanningRuntime({
    board: api._gameBoard,
    missions: api._missionState,
    runMode,
    situation,
    forecast,
    evaluation: { matchPlan: api._demoMatchPlan, neighborScore: api._demoNeighborScore },
    rowsPerStep,
  });
  // The moves that the movement session and the invasion pilot share. Both go through the player's
  // own actions, and `void` drops what a sideways move returns, so neither part can build on it.
  const hands = {
    current: () => api._gameBoard.current,
    random: Math.random,
    moveLeft: () => void api.moveLeft(),
    moveRight: () => void api.moveRight(),
    startFastDrop: () => api.startFastDrop(),
  };
  const movement = createAdminBotMovementSession({
    ...planning,
    ...hands,
    // A row or column outside the board, like an empty slot, gives undefined instead of throwing.
    typeAt: (row, col) => api._gameBoard.grid[row]?.[col]?.type,
    active: () => runMode.adminBot,
    running: () => runMode.running,
    iceInputLocked: () => api._iceInputLocked(),
    blockingOverlay: () => api._hasBlockingOverlayOpen(),
    skill,
    trailerCapture: () => trailer.active,
    opponentPressure: () => situation.opponentPressure(),
    visualCurrentRow: () => api.visualCurrentRow(),
    horizontalRepeatMs: () => api.HORIZONTAL_REPEAT_INTERVAL_MS,
    // Asks what a step in direction 1 turns into; a negative answer means that left and right are
    // swapped at present.
    controlsReversed: () => api._versusHorizontalInputDirection(1) < 0,
  });
  // Has to come after the movement session, because `movement.setPlan` is read here at once and
  // not through a callback.
  const invasion = createInvasionPilot({
    ...hands,
    setPlan: movement.setPlan,
    grid: () => api._gameBoard.grid,
    outbound: () => api._versusInvasionState.outbound,
    rowsPerStep,
    stepSeconds,
  });
  const demo = createDemoComposition(api, {
    cancelTrailerCapture: trailer.cancel,
    resetAdminBot: mode.reset,
  });

  // The demo's members are spread first, so a member named below wins over one of the same name.
  // Many methods are handed out detached from their objects, so they must work without `this`.
  return {
    ...demo,
    _adminBotModeController: mode,
    _setAdminBotMode: mode.setMode,
    _setAdminBotLevel: mode.setLevel,
    _cycleAdminBotMode: mode.cycle,
    _resetAdminBotState: mode.reset,
    _updateAdminBot: mode.update,
    _updateAdminBotDecisions: decisions.update,
    // In the demo the movement is driven directly, without the mode controller or the invasion
    // pilot.
    _updateDemoBot(delta) {
      if (runMode.demo) movement.update(delta);
    },
    _botMovement: movement,
    _invalidateAdminBotPlanAfterBoardChange: movement.invalidateAfterBoardChange,
    _botDebugApi: debugApi,
    _adminBotForecast: forecast,
    _adminBotEnsureForecastChoices: forecast.ensure,
    _adminBotConsumeForecastChoice: forecast.consume,
  };
}
