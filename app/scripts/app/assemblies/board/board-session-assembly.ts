/*
 * Assembles the live board from its block mechanics, the falling piece, the versus exchange and
 * the starting cells. The mechanics come first and supply the hidden rewards, the gear parts and
 * the black holes that the later parts use. They in turn need the starting cells to resolve a
 * random cell, and that link is a function read at call time. Grid and width are also read through
 * functions, so one session can serve levels of different widths.
 */
import {
  boardFlipInterval,
  chooseBoardFlipInterval,
  setBoardFlipInterval,
} from '../../../game/blocks/board-flip/timing';
import { type CampaignBoardCells, createCampaignBoardCells } from '../../../game/board/campaign-board-cells';
import { isRuntimeStructuralObstacleCell } from '../../../game/board/cell-type';
import { createInitialBoardPlacer } from '../../../game/board/initial-board-placer';
import type { SceneObject } from '../../../game/board/types';
import { secretGogglesAvailable } from '../../../game/cards/secret-guide';
import { createActivePieceLifecycle } from '../../../game/piece/active-piece-lifecycle';
import { SECRET_GOGGLES_TYPE } from '../../../rules/block-table';
import { BOARD_ROWS } from '../../../rules/board-tuning';
import { seededRandom } from '../../../rules/seeded-random';
import { extendPorts } from '../../../runtime/extend-ports';
import { createVersusBoardExchangeRuntime } from '../../../versus/exchanges/board/board-exchange-runtime';
import type { BoardSessionAssembly, BoardSessionAssemblyPorts } from '../../ports/board-session';
import { createBoardMechanicsRuntimeComposition } from './board-mechanics-runtime-composition';
import type { BoardMechanicsPorts } from './board-mechanics-types';

/** Everything that owns the live board of one game: its special blocks, its reset and its starting cells. */
export function createBoardSessionAssembly(api: BoardSessionAssemblyPorts): BoardSessionAssembly {
  // Captured once, so the board and its dimensions must be changed in place; a new grid is picked
  // up because `grid` reads the field each time.
  const { _gameBoard: board, _boardDimensions: dimensions, scene } = api;
  const grid = () => board.grid;
  const addToScene = (object: SceneObject) => scene.add(object);
  // One function serves the mechanics, the starting cells and the returned object, so all three
  // give the same answer.
  const gogglesAvailable = (): boolean =>
    secretGogglesAvailable({
      secretGogglesType: SECRET_GOGGLES_TYPE,
      officialCampaign: () => api._isOfficialCampaignCardSession(),
      // Both the active world and the owned guide are looked up on demand, so a change of world
      // needs no new session.
      ownedGuide: () => api._ownedSecretGuide(api._activeLegendaryWorldKey()),
    });

  const mechanics = createBoardMechanicsRuntimeComposition(
    extendPorts(api, {
      // `startingCells` is created below, from the hidden rewards of these very mechanics. The
      // lookup must therefore wait, and no random cell may be resolved during construction.
      _resolveRandomInitialCell: (type, row, col) => startingCells.resolveRandomInitialCell(type, row, col),
      _secretGogglesAvailableForActiveLevel: gogglesAvailable,
    } satisfies Partial<BoardMechanicsPorts>),
  );
  const hiddenRewards = mechanics._hiddenRewardCells;

  // Takes the gear mesh and gear animations from the mechanics, so that clearing the piece works
  // on the same ones the board uses.
  const piece = createActivePieceLifecycle({
    board,
    gearFrontMesh: mechanics._gearIndicatorFrontMesh,
    cancelGearAnimations: mechanics._gearAnimations.cancelFor,
    removeObject: api.removeSceneObject,
    bombBlastOverlay: api._bombBlastOverlay,
  });

  // Gets the mechanics together with `piece.clear`, so an exchange clears the falling piece in the
  // same way as the rest of the game.
  const exchange = createVersusBoardExchangeRuntime(
    extendPorts(api, { ...mechanics, clearCurrent: piece.clear }),
  );

  // The type is written out because the mechanics' callback refers to this constant while its own
  // initializer depends on the mechanics.
  const startingCells: CampaignBoardCells = createCampaignBoardCells(
    extendPorts(api, {
      ...hiddenRewards,
      rows: BOARD_ROWS,
      // A function, because the width can change between levels while the rows stay fixed.
      columns: () => dimensions.cols,
      grid,
      addToScene,
      secretGogglesAvailable: gogglesAvailable,
      boardFlipInterval,
      chooseBoardFlipInterval,
      setBoardFlipInterval,
      gameplayRandomForEvent: api._versusGameplayRandomForEvent,
      editorBlocksMustNotTouch: api._editorBlocksMustNotTouch,
    }),
  );
  // Builds on the starting cells and shares their grid and scene. Bricks are made by the
  // hidden-reward part, the same one that prepares the level's unique rewards.
  const placer = createInitialBoardPlacer(
    extendPorts(api, {
      ...startingCells,
      isDeathmatchMode: api._isDeathmatchMode,
      activeLevelConfig: () => api._runProgress.activeLevelConfig,
      campaignLevelKey: api._campaignLevelKey,
      activeWorldData: api.getActiveWorldData,
      prepareUniqueHiddenRewardsForLevel: hiddenRewards.prepareForLevel,
      cols: () => dimensions.cols,
      grid,
      addToScene,
      editorIsStructuralObstacleType: api._editorIsStructuralObstacleType,
      isRuntimeStructuralObstacleCell,
      seededRandom,
      createBrickCell: hiddenRewards.createBrickCell,
    }),
  );

  // The mechanics are spread first, so a member named below replaces one of the same name.
  return {
    ...mechanics,
    clearCurrent: piece.clear,
    placeFixedBricksForLevel: placer.place,
    _resolveInitialBlockGravity() {
      // Holes claim their squares first: they may carry what stands above.
      mechanics._blackHoleField.syncCores();
      startingCells.resolveInitialBlockGravity();
    },
    // Passes on the cell alone, so extra arguments, such as the index from an array callback, are
    // dropped.
    _isRuntimeStructuralObstacleCell: (cell) => isRuntimeStructuralObstacleCell(cell),
    _secretGogglesAvailableForActiveLevel: gogglesAvailable,

    _versusBoardExchangeBoard: exchange.board,
    _versusBoardExchangeSession: exchange.session,
    _startVersusBoardExchangeSender: exchange.session.startSender,
    _completeVersusBoardExchangeSender: exchange.session.completeSender,
    updateVersusBoardExchange: exchange.session.update,
    _applyVersusBoardExchangeAttack: exchange.applyAttack,
    _restoreFailedVersusBoardExchange: exchange.restoreFailed,
    _clearVersusBoardExchangeState: exchange.clearState,

    _registerSurvivalMatchPoints: (matchSize) => api._survivalRun.registerMatchPoints(matchSize),
    // Without an argument the survival level at the time of the call is used, because a default
    // value is worked out anew on each call.
    _survivalUnlockedHazards: (level = api._survivalProgress.level) => api._survivalHazards.unlocked(level),
    // A caller that needs a repeatable roll can pass its own source of random numbers.
    _rollSurvivalHazardForTurn: (random = Math.random) => api._survivalHazards.roll(random),
    _applyPendingSurvivalHazard: () => api._survivalHazards.apply(),
    resetSkullTriplePotionProgress: () => api._skullPotionProgress.reset(),
  };
}
