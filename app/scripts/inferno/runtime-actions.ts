/*
 * Carries out what the encounter decides about the board and about play: which symbols a mission
 * may name, how obstacles land, when a story interrupts and how the board is emptied for the
 * finale. The grid, the level and the run are looked up through `api` at each call, so replaced
 * objects are picked up. Freezing stops play and credits the last cascade a little later, while
 * clearing drops a combo that is still resolving, so the credit has to come first.
 */
import type { GamePorts } from '../app/ports/game-ports';
import { typeOfCell } from '../game/board/cell-type';
import type { BlockType, BoardCell, SceneObject } from '../game/board/types';
import type { ObstacleRainSettings } from '../game/piece/obstacle-rain-types';
import {
  ANVIL_TYPE,
  BLOCK_DEFS,
  BRICK_BLOCK_TYPE,
  ICE_TYPE,
  isFixedEditorBlockType,
  NORMAL_BLOCK_COUNT,
  SKULL_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../rules/block-table';
import { BOARD_ROWS } from '../rules/board-tuning';
import type { BoardBurst } from './boss-view-types';
import type { InfernoPhase, InfernoStoryName } from './encounter-types';
import type { InfernoStoryScene } from './ending/story-view-types';

const OBSTACLE_TYPES = [BRICK_BLOCK_TYPE, WOODEN_CRATE_BLOCK_TYPE, ICE_TYPE, ANVIL_TYPE] as const;

/** How many of a symbol must lie on the board before a mission may name it. */
const LEAST_TO_NAME = 2;

const STORY_SCENES: Readonly<Record<InfernoStoryName, InfernoStoryScene>> = {
  half: {
    title: 'inferno.intro.name',
    lines: ['inferno.half.1', 'inferno.half.2', 'inferno.half.3'],
    portrait: 'demon',
    hideBoss: true,
    finale: false,
  },
  ko: {
    title: 'inferno.ko.name',
    lines: ['inferno.ko.1', 'inferno.ko.2'],
    portrait: 'portal',
    hideBoss: false,
    finale: false,
  },
  finale: {
    title: 'inferno.intro.name',
    lines: ['inferno.finale.1', 'inferno.finale.2', 'inferno.finale.3'],
    portrait: 'none',
    hideBoss: false,
    finale: true,
  },
};

/** All of it is read when an action runs. */
export interface InfernoRuntimeActionsDeps
  extends Pick<
    GamePorts,
    | '_abortExperienceRewardFlowForMatchEnd'
    | '_abortSpecialIntroForMatchEnd'
    | '_boardDimensions'
    | '_boardLevelState'
    | '_finalizeCascadeScore'
    | '_gameBoard'
    | '_hudAwards'
    | '_infernoIntro'
    | '_invalidateAdminBotPlanAfterBoardChange'
    | '_playGate'
    | '_pushedBoardState'
    | '_runMode'
    | '_runProgress'
    | '_skullDeathSequence'
    | '_specialIntroSession'
    | '_stopFastDropHold'
    | '_stopHeldMove'
    | 'applyPosTilt'
    | 'cellPos'
    | 'clearCurrent'
    | 'createBlockGroup'
    | 'createFixedObstacleCell'
    | 'currentTouchedCols'
    | 'enqueueMicrotask'
    | 'removeSceneObject'
    | 'scene'
  > {
  phase(): InfernoPhase;
}

/** What the encounter does to the board and to play. */
export interface InfernoRuntimeActions {
  eligibleBlockTypes(): BlockType[];
  obstacleRain: ObstacleRainSettings;
  showStory(scene: InfernoStoryName, complete: () => void): void;
  freezeGameplay(): void;
  clearBoard(): BoardBurst;
}

export function createInfernoRuntimeActions(api: InfernoRuntimeActionsDeps): InfernoRuntimeActions {
  // Makes the board's record of an obstacle that has come down. Each kind is marked as dropped and
  // subject to gravity; fixed blocks are built by their own factory, without the automatic hidden
  // reward, and an anvil starts with a strength of 1.
  function landedCell(type: BlockType, obj: SceneObject): BoardCell {
    const falling = { gravity: true, _dropped: true };
    if (isFixedEditorBlockType(type)) {
      return api.createFixedObstacleCell(type, obj, { ...falling, suppressAutomaticHiddenReward: true });
    }
    if (type === ANVIL_TYPE) return { type, kind: 'anvil', obj, ...falling, anvilStrength: 1 };
    return { type, kind: 'block', obj, ...falling };
  }

  /** The last link belongs to a cascade that still has to be counted before its blocks go. */
  function creditCascade(): void {
    // Asked when the microtask runs, not when play was frozen, so the phase must be the finale by
    // then.
    if (!api._runMode.inferno || api.phase() !== 'finale') return;
    const { _boardLevelState: level, _pushedBoardState: pushed } = api;
    // The resolving combo goes before the pushed one. Both places are emptied before the scoring,
    // so the same cascade can't be counted twice.
    const cascade = level.resolvingCombo ?? pushed.cascade;
    level.resolvingCombo = null;
    pushed.cascade = null;
    if (cascade) api._finalizeCascadeScore(cascade);
  }

  return {
    eligibleBlockTypes() {
      // Types from 0 up to, but not including, this limit count as nameable symbols; empty slots
      // and types beyond it are passed over.
      const limit = Math.min(NORMAL_BLOCK_COUNT, api._runProgress.activeLevelConfig.maxTypes);
      const counts = new Map<BlockType, number>();
      for (const cell of api._gameBoard.grid.flat()) {
        const type = cell ? typeOfCell(cell) : undefined;
        if (type === undefined || !Number.isInteger(type) || type < 0 || type >= limit) continue;
        counts.set(type, (counts.get(type) ?? 0) + 1);
      }
      // With two cells of type 3 and one of type 5, only 3 is returned. The order is that in which
      // the types were first met on the grid.
      return [...counts].filter(([, count]) => count >= LEAST_TO_NAME).map(([type]) => type);
    },

    obstacleRain: {
      // A function rather than the array itself, because `clearBoard` puts a new grid in place of
      // the old one.
      grid: () => api._gameBoard.grid,
      rows: BOARD_ROWS,
      cols: () => api._boardDimensions.cols,
      skullType: SKULL_TYPE,
      obstacleTypes: () => OBSTACLE_TYPES,
      // Without a falling piece no column is blocked.
      blockedCols: () => (api._gameBoard.current ? api.currentTouchedCols() : []),
      createVisual(type) {
        const object = api.createBlockGroup(type);
        object.userData.typeIdx = type;
        api.scene.add(object);
        return object;
      },
      removeVisual: (object) => api.removeSceneObject(object),
      landVisual(type, object, row, col) {
        // The object that fell becomes the cell's own, so it must not be removed after landing.
        // Nothing checks the slot: the row has to exist, and a cell already there would be
        // overwritten while its object stayed in the scene.
        api._gameBoard.grid[row]![col] = landedCell(type, object);
        api._invalidateAdminBotPlanAfterBoardChange();
      },
      cellPos: (row, col) => api.cellPos(row, col),
      applyPosTilt: (object) => api.applyPosTilt(object),
    },

    // `complete` is called once the story is over, but not when the story is refused here or the
    // inferno run has ended in the meantime.
    showStory(name, complete) {
      // A blow takes its time to show, in which the player can lose.
      if (name !== 'finale' && api._playGate.isHeldBy('skull death', 'game over')) return;
      api._runMode.running = false;
      if (api._specialIntroSession.active) api._abortSpecialIntroForMatchEnd();
      api._infernoIntro.show(() => {
        if (!api._runMode.inferno) return;
        complete();
        // Play resumes after `complete` has done its work; the finale leaves it standing.
        if (name !== 'finale') api._playGate.setRunning(true);
      }, STORY_SCENES[name]);
    },

    freezeGameplay() {
      api._runMode.running = false;
      api._hudAwards.cancelFlights();
      api._hudAwards.releaseFlights();
      api._abortExperienceRewardFlowForMatchEnd();
      api._skullDeathSequence.cancel();
      api._stopHeldMove();
      api._stopFastDropHold();
      // Waits until the code now running has returned, and only then looks at the phase and the
      // cascade.
      api.enqueueMicrotask(creditCascade);
    },

    clearBoard() {
      const { cols } = api._boardDimensions;
      const cells: BoardBurst['cells'] = [];
      api._runMode.running = false;
      api.clearCurrent();
      api._gameBoard.grid.forEach((slots, row) => {
        slots.forEach((cell, col) => {
          if (!cell) return;
          // A cell without a type is looked up as -1 and gets an empty asset. It still counts
          // among the cells, but the burst draws no tile for it.
          cells.push({ row, col, asset: BLOCK_DEFS[cell.type ?? -1]?.asset ?? '' });
          api.removeSceneObject(cell.obj);
        });
      });
      // Each row gets an array of its own; with a shared one, a block set in one row would show up
      // in all of them.
      api._gameBoard.grid = Array.from({ length: BOARD_ROWS }, () => Array(cols).fill(null));
      // The blocks of this combo are gone, so nothing may go on resolving it.
      api._boardLevelState.resolvingCombo = null;
      return { rows: BOARD_ROWS, cols, cells };
    },
  };
}
