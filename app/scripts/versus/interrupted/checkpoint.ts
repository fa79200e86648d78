/*
 * Moves a solo game out of the live game objects and back again. Capture gathers board, visuals,
 * effects, hazards, parasites and run state into one snapshot without changing the game; detach
 * then takes the captured objects out of the scene and empties the live records; restore puts
 * everything onto a newly launched game. The snapshot holds live objects and not copies of them,
 * so detach must remove them without releasing them. Steps within detach and restore depend on
 * their order.
 */
import type { SavedBoardEffectsSession, SavedParasitesSession } from '../../game/outcome/solo-save/effects';
import type { SavedHazardsSession } from '../../game/outcome/solo-save/hazards';
import type { RunFieldCheckpoint } from '../../game/outcome/solo-save/interrupted-game-fields';
import { BOARD_ROWS } from '../../rules/board-tuning';
import type { InterruptedGameRuntime } from './records';
import {
  captureTiming,
  captureTransientState,
  detachTransientState,
  restoreTiming,
  restoreTransientState,
} from './run-state';
import { collectVersusSnapshotSceneRoots } from './scene-roots';
import type {
  BoardFields,
  InterruptedGameSnapshot,
  InterruptedState,
  InterruptingChallenge,
} from './snapshot';
import type { InterruptedGameVisuals } from './visuals';

export interface InterruptedGameParts {
  fields: RunFieldCheckpoint;
  visuals: InterruptedGameVisuals;
  boardEffects: SavedBoardEffectsSession;
  hazards: SavedHazardsSession;
  parasites: SavedParasitesSession;
  /**
   * Null means that the game comes back in its pause menu.
   */
  wayBack(): (() => void) | null;
  /** Gives bombs and skulls the look that the cards ask for. */
  restoreCardTextures(): void;
}

/** Takes a solo game out of the live records in one piece, and puts it back. */
export interface InterruptedGameCheckpoint {
  /** Leaves the game as it is. */
  capture(challenge: InterruptingChallenge): InterruptedGameSnapshot;
  /** Leaves an empty game for the match. */
  detach(snapshot: InterruptedGameSnapshot): boolean;
  /** Onto a freshly launched game of the same level. It comes back in its pause menu, unless it has a way of its own. */
  restore(snapshot: InterruptedGameSnapshot): void;
}

/**
 * Forced, and with its own source, so that both ways back into a solo game open the same menu.
 */
export const showReturnPause = (game: Pick<InterruptedGameRuntime, 'showPauseMenu'>): unknown =>
  game.showPauseMenu({ force: true, source: 'versus_return' });

/**
 * The first that exists wins: the world of the current level, then the first world of the online
 * content, then the configuration of the active level.
 */
const currentWorldRef = (game: InterruptedGameRuntime): InterruptedGameSnapshot['worldRef'] =>
  game._activeWorldLevelInfo(game._runProgress.level)?.world ??
  game._worldRunContent.onlineWorld?.data?.worlds?.[0] ??
  game._runProgress.activeLevelConfig;

/**
 * The grid is passed on as it is, because detachBoard puts a new one in its place. The list of
 * dying blocks is copied, because detachBoard empties that same array.
 */
function captureBoard(game: InterruptedGameRuntime): BoardFields {
  const { grid, current, ghostObj } = game._gameBoard;
  const bombBlastObjs = game._bombBlastOverlay.objects;
  return { grid, current, ghostObj, bombBlastObjs, dyingBlocks: [...game.dyingBlocks] };
}

/** Blocks that came after the capture, from a landing that was still being resolved. */
function detachRemainingBoardObjects(game: InterruptedGameRuntime): void {
  // Blocks are known by a whole number in typeIdx. The filter yields a separate array, so removing
  // objects does not disturb the loop.
  const strays = game.scene.children.filter(({ userData }) => Number.isInteger(userData.typeIdx));
  for (const object of strays) game.removeSceneObject(object);
}

function detachBoard(game: InterruptedGameRuntime): void {
  const { _gameBoard: board, _boardDimensions: dimensions } = game;
  // Each row gets an array of its own, as wide as the board is at this moment.
  board.grid = Array.from({ length: BOARD_ROWS }, () => Array(dimensions.cols).fill(null));
  board.current = null;
  board.ghostObj = null;
  game._bombBlastOverlay.detach();
  game.dyingBlocks.length = 0;
  game._boardClearSession.reset();
}

function restoreBoard(game: InterruptedGameRuntime, saved: BoardFields): void {
  const { grid, current, ghostObj } = saved;
  // The launched game has a board of its own. It is cleared before the saved one is assigned, or
  // these calls would clear the saved piece and grid.
  game.clearCurrent();
  game.resetGrid();
  Object.assign(game._gameBoard, { grid, current, ghostObj });
  game._bombBlastOverlay.restore(saved.bombBlastObjs);
  game.dyingBlocks.push(...saved.dyingBlocks);
  // A hazard may have narrowed the board since its level began.
  if (game._boardDimensions.cols === grid[0].length) return;
  // If the level was launched with 10 columns and the saved rows have 8, the width becomes 8 and
  // the grid is drawn again.
  game._boardDimensions.cols = grid[0].length;
  game.buildGridVisuals();
}

/**
 * Clears the marks of the match first, then refreshes the displays from the restored values. The
 * pause menu comes last, after paused has been lifted and the jackpot round resumed. A game with a
 * wayBack gets no menu here, because the restorer calls that function once the launch is over.
 */
function restoreModesAndUi(game: InterruptedGameRuntime, { state, wayBack }: InterruptedGameSnapshot): void {
  const { _runMode: runMode, _runProgress: progress } = game;
  runMode.versus = false;
  runMode.coop = false;
  game._resetCoopRuntime();
  game._pauseSessionController.versusPauseOpen = false;
  game.document.body.classList.remove('versus-mode', 'coop-mode', 'deathmatch-mode');
  game._clearVersusQuickMessagesUI();
  game._setSocialGameplaySession(state.socialGameplaySessionActive);
  game._hudAwards.clearScoreCounter();
  game._hudAwards.syncScore(progress.score);
  game._gameplayHudController.setScore(progress.score);
  game._updateXPUI();
  game._updateItemsPanel();
  game.refreshNextDisplay();
  game.updateUI({ preserveScore: true });
  game._updateRankDisplay();
  game.onResize();
  runMode.paused = false;
  game._jackpotRoundController.resumeSuspended();
  if (!wayBack) showReturnPause(game);
}

export function createVersusInterruptedGameRuntimeAdapter(
  game: InterruptedGameRuntime,
  { fields, visuals, boardEffects, hazards, parasites, wayBack, restoreCardTextures }: InterruptedGameParts,
): InterruptedGameCheckpoint {
  return Object.freeze<InterruptedGameCheckpoint>({
    capture(challenge) {
      // The state part of the visuals joins the run's state below, while their other fields stand
      // beside it in the snapshot.
      const { state: visualState, ...visualFields } = visuals.capture();
      return {
        version: 1,
        challengeId: challenge?.id ?? '',
        capturedAt: Date.now(),
        detached: false,
        worldRef: currentWorldRef(game),
        onlineWorld: game._worldRunContent.onlineWorld,
        wayBack: wayBack(),
        ...captureBoard(game),
        boardEffects: boardEffects.capture(),
        hazards: hazards.capture(),
        parasites: parasites.capture(),
        ...visualFields,
        // The list of a run's fields knows their names but not their types.
        state: {
          ...fields.capture(),
          ...captureTiming(game),
          ...visualState,
          ...captureTransientState(game),
        } as InterruptedState,
      };
    },

    detach(snapshot) {
      // Collected while the board still holds its pieces, and kept in the snapshot for restore or
      // disposal.
      snapshot.sceneRoots = collectVersusSnapshotSceneRoots(snapshot, game.scene);
      for (const root of snapshot.sceneRoots) root.removeFromParent();
      // Must follow the removal of the roots: it releases what it finds, and would otherwise
      // destroy blocks that the snapshot needs.
      detachRemainingBoardObjects(game);
      detachBoard(game);
      visuals.detach();
      detachTransientState(game);
      return true;
    },

    restore(snapshot) {
      // A snapshot that was not detached has no roots.
      const { state, sceneRoots = [] } = snapshot;
      restoreBoard(game, snapshot);
      visuals.restore(snapshot);
      // Roots that the steps above have already attached keep their parent.
      for (const root of sceneRoots) if (!root.parent) game.scene.add(root);
      fields.restore(state);
      restoreTiming(game, state);
      restoreTransientState(game, state);
      restoreCardTextures();
      // Effects and parasites look up the grid when they need it, so the saved board has to be in
      // place by now.
      boardEffects.restore(snapshot.boardEffects);
      hazards.restore(snapshot.hazards);
      parasites.restore(snapshot.parasites);
      restoreModesAndUi(game, snapshot);
    },
  });
}
