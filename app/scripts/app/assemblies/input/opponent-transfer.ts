/*
 * Turns a column chosen on the rival's board into a plan for the player's piece, and starts the
 * move once a side is known. Both steps read the boards and the outbound invasion anew at each
 * call and keep nothing, so a plan holds only for the moment it was made.
 */
import type { OutboundInvasion, VersusTransferPlan } from '../../../versus/opponent-input-types';
import {
  moveIntoVersusOpponentFromPointer,
  planVersusOpponentPointerTransfer,
} from '../../../versus/rival/board/pointer-transfer';
import { type BoardStreamState, META } from '../../../versus/stream/board-frame';
import type { GameplayControlPorts } from '../engine/gameplay-control-assembly';

/** The way of the player's piece into the rival's board, as both boards stand now. */
export interface OpponentTransfer {
  outbound(): OutboundInvasion | null;
  opponentBoard(): BoardStreamState | null | undefined;
  plan(targetCol: number): VersusTransferPlan;
  /** True when the piece is on its way. */
  moveInto(side: VersusTransferPlan['side']): boolean;
}

export function createOpponentTransfer(api: GameplayControlPorts): OpponentTransfer {
  const { _runMode: runMode, _boardDimensions: dimensions, _gameBoard: gameBoard } = api;
  const outbound = (): OutboundInvasion | null => api._versusInvasionState.outbound ?? null;
  const opponentBoard = (): BoardStreamState | null | undefined =>
    api._versusOpponentUiSession.sample()?.current;

  return {
    outbound,
    opponentBoard,
    plan(targetCol) {
      // A missing or zero width falls back to the player's own, which ?? would not do for zero: 0
      // with an own width of 10 gives 10. The result is at least 1.
      const opponentCols = Math.max(1, opponentBoard()?.meta[META.cols] || dimensions.cols);
      // Prefers the piece on the player's board, then the snapshot of the outbound one. Column 0
      // counts as a real column; with neither piece it stays undefined.
      const sourceCol = gameBoard.current?.col ?? outbound()?.activePieceSnapshot?.col;
      return planVersusOpponentPointerTransfer(targetCol, dimensions.cols, opponentCols, sourceCol);
    },
    moveInto: (side) =>
      moveIntoVersusOpponentFromPointer(side, {
        state: outbound(),
        running: runMode.running,
        current: () => gameBoard.current,
        cols: dimensions.cols,
        moveRight: () => api.moveRight(),
        moveLeft: () => api.moveLeft(),
      }),
  };
}
