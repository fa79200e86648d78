/*
 * Joins the parts of the trailer: a loader for the board staging, the scenes, the tour and the
 * capture runtime that receives them all. The staging module is imported only on demand, so scenes
 * and runtime reach it through a function that fails while nothing is loaded. Loading has to
 * finish before a scene is set up.
 */
import { WORLD_DEFS } from '../../../rules/worlds/world-defs';
import {
  createTrailerCaptureRuntime,
  TRAILER_CAPTURE_SCENE_MS,
} from '../../../trailer/capture/capture-runtime';
import type { TrailerBoardSetup, TrailerBoardSetupDeps } from '../../../trailer/scenes/board-setup';
import { createTrailerBoardSetupLoader } from '../../../trailer/scenes/board-setup-loader';
import { createTrailerSceneSetup } from '../../../trailer/scenes/scene-setup';
import { createTrailerShowcase } from '../../../trailer/tour/showcase';
import type { TrailerCapture } from '../../../trailer/trailer-types';
import type { GamePorts } from '../../ports/game-ports';
import { tourPorts } from './tour-wiring';

const boardPorts = (game: GamePorts): TrailerBoardSetupDeps => ({
  getActiveWorldData: game.getActiveWorldData,
  // Read through a function, so that a grid array assigned later is still found. The other members
  // are handed over as they are when this object is made.
  getGrid: () => game._gameBoard.grid,
  scene: game.scene,
  createBlockGroup: game.createBlockGroup,
  removeSceneObject: game.removeSceneObject,
  cellPos: game.cellPos,
  applyPosTilt: game.applyPosTilt,
  blackHoleField: game._blackHoleField,
  isStandardBlockCell: game._isStandardBlockCell,
  updateGearIndicators: game._updateGearIndicators,
  cursedStatueCanWake: game._cursedStatueCanWake,
  cursedStatueCurseIntervalMs: game._cursedStatueCurseIntervalMs,
  cursedStatueRefreshTexture: game._cursedStatueRefreshTexture,
  lavaHeatEligibleCell: game._lavaHeatEligibleCell,
  lavaHeatBurnThreshold: game._lavaHeatBurnThreshold,
  lavaHeatStepForCell: game._lavaHeatStepForCell,
  setLavaHeatVisual: game._setLavaHeatVisual,
  clearLavaHeatBeforeCellRemoval: game._clearLavaHeatBeforeCellRemoval,
});

/**
 * One reason is enough: a jackpot under way, an experience dialog that is open, queued or closing,
 * or a gear with a rotation pending. The grid is searched last, only if no flag is set, and empty
 * cells are passed over by the optional access.
 */
const isSceneBusy = ({ _jackpotRuntimeState: jackpot, _xpState: xp, _gameBoard }: GamePorts): boolean =>
  Boolean(jackpot.round || jackpot.sequence) ||
  xp.dialogOpen ||
  xp.rewardQueued ||
  xp.dialogClosing ||
  _gameBoard.grid.flat().some((cell) => cell?._gearRotationPending);

/** The trailer films the whole game, so it is built when all of that stands. */
export function createTrailerComposition(game: GamePorts): TrailerCapture {
  const loader = createTrailerBoardSetupLoader({
    loadModule: () => import('../../../trailer/scenes/board-setup'),
    // The ports are collected when the loader asks for them, not while the trailer is being
    // composed.
    dependencies: () => boardPorts(game),
  });
  // Gives synchronous access to a module that loads asynchronously. The error turns a use before
  // loading, or after a reset, into a clear message.
  function boardSetup(): TrailerBoardSetup {
    const setup = loader.current();
    if (!setup) throw new Error('The board is staged only during a trailer capture');
    return setup;
  }
  // The function itself is passed, not its result: nothing is loaded yet, so calling it here would
  // throw.
  const scenes = createTrailerSceneSetup(game, boardSetup);
  const tour = createTrailerShowcase(tourPorts(game));
  // The window and the capture runtime share this one tour object, so both act on the same state.
  game.window.QuorravelTrailerTour = tour;

  return createTrailerCaptureRuntime({
    window: game.window,
    document: game.document,
    startTimeout: game.startTimeout,
    cancelTimeout: game.cancelTimeout,
    tour,
    runMode: game._runMode,
    menuAttractor: game._menuAttractor,
    sceneDurationMs: TRAILER_CAPTURE_SCENE_MS,
    levelsPerWorld: game.LEVELS_PER_WORLD,
    worldDefinitions: WORLD_DEFS,
    campaignMapWorlds: () => game.getCampaignMapWorlds(),
    canUseTestingShortcuts: game._canUseTestingShortcuts,
    isMainMenuScreenActive: game._isMainMenuScreenActive,
    loadBoardSetup: loader.load,
    resetBoardSetup: loader.reset,
    // Goes through `boardSetup()` and so throws if it is asked before the staging module has
    // loaded.
    preferredLevelOffset: (world, sceneIndex) => boardSetup().preferredLevelOffset(world, sceneIndex),
    preloadWorldUiAssets: game.preloadWorldUiAssets,
    prepareWorldUiForDisplay: game.prepareWorldUiForDisplay,
    sceneTransitionBusy: () => isSceneBusy(game),
    setupScene: scenes.setup,
    prepareVersusBoard: scenes.prepareVersusBoard,
    stopAttractor: game._attractorStop,
    clearCurrent: game.clearCurrent,
    isAudioActive: game.isAppAudioActive,
    getAudioCtx: game.getAudioCtx,
    stopGameplayDemo: () => game._stopGameplayDemo({ showMenu: true, playMusic: true }),
    hideStartScreen: game.hideStartScreen,
    startGame: (globalLevel, options) => game.startGame(null, globalLevel, options),
  });
}
