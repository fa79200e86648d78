/*
 * Wraps the two draws of new pieces so that neither yields a board flip while another one is
 * about. A level draw looks at the pieces in play and at those to come; a draw from a given pool
 * looks at those in play only. The state is read at each draw, so nothing has to be reset.
 */
import { BOARD_FLIP_TYPE } from '../../../rules/block-table';
import type { BlockType, GameBoard, Grid } from '../../board/types';
import type { LevelSpawnChoice } from './level-spawn-choice';
import type { LookaheadQueues } from './next-piece-choices';

/** Two clocks that turn the board would leave no turn to play in: one at a time. */
export const boardHoldsFlip = (grid: Grid): boolean =>
  grid.some((cells) => cells.some((cell) => cell?.type === BOARD_FLIP_TYPE));

export interface SingleBoardFlipDeps
  extends Pick<LevelSpawnChoice, 'randomLevelSpawnChoice' | 'randomTypeFromPool'> {
  gameBoard: GameBoard;
  coopPeerPiece(): { type: BlockType } | null | undefined;
  nextType(): BlockType;
  lookahead(): Pick<LookaheadQueues, 'lookaheadQueue'>;
}

/** The draws of new pieces, without a second board flip. */
export function createSingleBoardFlipDraws(
  deps: SingleBoardFlipDeps,
): Pick<LevelSpawnChoice, 'randomLevelSpawnChoice' | 'randomTypeFromPool'> {
  // Three places count: the falling piece, the partner's piece, which may be absent, and the cells
  // of the board.
  const isInPlay = (): boolean =>
    deps.gameBoard.current?.type === BOARD_FLIP_TYPE ||
    deps.coopPeerPiece()?.type === BOARD_FLIP_TYPE ||
    boardHoldsFlip(deps.gameBoard.grid);

  const isToCome = (): boolean =>
    deps.nextType() === BOARD_FLIP_TYPE || deps.lookahead().lookaheadQueue.includes(BOARD_FLIP_TYPE);

  return {
    randomLevelSpawnChoice(options = {}) {
      if (!isInPlay() && !isToCome()) return deps.randomLevelSpawnChoice(options);
      // A new set, so the caller's own exclusions still hold and their collection is not changed.
      const excludeTypes = new Set(options.excludeTypes ?? []).add(BOARD_FLIP_TYPE);
      return deps.randomLevelSpawnChoice({ ...options, excludeTypes });
    },
    randomTypeFromPool(pool, options) {
      // Filtering copies the pool. One that held nothing but flips arrives empty, and the wrapped
      // draw has to cope with that.
      const allowed = isInPlay() ? pool.filter((type) => type !== BOARD_FLIP_TYPE) : pool;
      return deps.randomTypeFromPool(allowed, options);
    },
  };
}
