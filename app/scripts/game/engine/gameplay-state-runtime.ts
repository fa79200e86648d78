/*
 * Builds the state of one game and returns it as a single object. The board record is made first,
 * since the arrival animation and the gravity session both work on its grid. They get a function
 * that looks the grid up, not the grid itself, so code that puts a whole new array into board.grid
 * needn't tell them. The other records are made independently of the board.
 */
import type { RuntimeEnvironment } from '../../runtime/runtime-environment-types';
import { createSkullPotionProgress, type SkullPotionProgress } from '../blocks/skull/potion-progress';
import { createGameBoardState } from '../board/game-board';
import { type BoardGravitySession, createBoardGravitySession } from '../board/gravity/session';
import type { GameBoard } from '../board/types';
import { type BoardArrivalAnimation, createBoardArrivalAnimation } from '../effects/board-arrival-animation';
import {
  createLevelActivationController,
  type LevelActivationController,
} from '../launch/level-activation-controller';
import type { ActiveLevelConfig } from '../launch/types';
import { createLevelCompletionRuntimeState } from '../outcome/level-completion-state';
import type { LevelCompletionState } from '../outcome/types';
import { createJackpotRuntimeState, type JackpotRuntimeState } from '../rewards/jackpot-runtime-state';
import { createGameplayTimingState, createRunProgressState } from './run-progress-state';
import type { GameplayTiming, RunProgress } from './types';

export interface GameplayStateRuntimeDeps extends Pick<RuntimeEnvironment, 'requestFrame' | 'cancelFrame'> {
  initialLevel: ActiveLevelConfig;
  rows: number;
  /**
   * Asked through a function, whereas rows is a plain number taken once when the state is made.
   */
  cols(): number;
  now(): number;
  hasWallRise(): boolean;
  /** Whether sand or metal is still pouring. */
  hasConversionEffect(): boolean;
  settleDelayMs(): number;
}

/** The game being played, in plain records that every room reads at the moment of use. */
export interface GameplayStateRuntime {
  board: GameBoard;
  arrival: BoardArrivalAnimation;
  timing: GameplayTiming;
  progress: RunProgress;
  gravity: BoardGravitySession;
  jackpot: JackpotRuntimeState;
  completion: LevelCompletionState;
  activation: LevelActivationController;
  skullPotion: SkullPotionProgress;
}

export function createGameplayStateRuntime(deps: GameplayStateRuntimeDeps): GameplayStateRuntime {
  const { rows, now, requestFrame, cancelFrame } = deps;
  const board = createGameBoardState();
  // Keep this a lookup: passing board.grid directly would tie both sessions to the first array,
  // and after an exchange they would go on judging cells that are no longer played.
  const grid = () => board.grid;
  return {
    board,
    arrival: createBoardArrivalAnimation({ grid, rows, requestFrame, cancelFrame, now }),
    timing: createGameplayTimingState(),
    progress: createRunProgressState(deps.initialLevel),
    gravity: createBoardGravitySession({
      getGrid: grid,
      getRows: () => rows,
      getCols: deps.cols,
      now,
      hasWallRise: deps.hasWallRise,
      hasConversionEffect: deps.hasConversionEffect,
      settleDelayMs: deps.settleDelayMs,
    }),
    jackpot: createJackpotRuntimeState(),
    completion: createLevelCompletionRuntimeState(),
    activation: createLevelActivationController(),
    skullPotion: createSkullPotionProgress(),
  };
}
