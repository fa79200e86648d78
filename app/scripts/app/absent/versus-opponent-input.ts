/*
 * Answers questions about a pointer over a rival's board as if it never touched one. Lookups give
 * null or -1, and mounting or releasing a view leaves the document as it was. Nothing here keeps
 * state, so the calls may come in any order.
 */
import type {
  OpponentBoardState,
  OpponentCanvasPoint,
  VersusOpponentAimRoute,
  VersusOpponentAimRouteDeps,
  VersusOpponentPointerController,
  VersusOpponentPointerDeps,
  VersusPointerTransfer,
  VersusTransferPlan,
} from '../../versus/opponent-input-types';

/** Stands in for everything that a pointer does to a rival's board: no board is shown yet. */
export const createVersusOpponentAimRoute = (_: VersusOpponentAimRouteDeps): VersusOpponentAimRoute => ({
  predict: () => null,
});

export const createVersusOpponentPointerController = (
  _: VersusOpponentPointerDeps,
): VersusOpponentPointerController => ({
  bind() {},
  release() {},
  // Minus one means no column, as in pointerCol below; 0 would name a real one.
  columnAtClientPoint: () => -1,
  clearHover() {},
  pointerCol: -1,
});

/**
 * Passes the target column through and fixes the rest: a targetCol of 4 gives side right,
 * targetCol 4 and entryCol 0, whatever the other arguments are.
 */
export const planVersusOpponentPointerTransfer = (
  targetCol: number,
  _localCols: number,
  _remoteCols: number,
  _currentCol: number | undefined,
): VersusTransferPlan => ({ side: 'right', targetCol, entryCol: 0 });

export const moveIntoVersusOpponentFromPointer = (
  _side: VersusTransferPlan['side'],
  _transfer: VersusPointerTransfer,
): boolean => false;

export const latestLiveOpponentInvader = (
  _state: OpponentBoardState,
  _activePieceId: string | null | undefined,
): unknown => null;

export const opponentCanvasPointToStage = (_: OpponentCanvasPoint): null => null;

/**
 * Nothing was newly mounted, so fresh is false on the first call too.
 */
export const mountVersusOpponentView = (_: Document) => ({ fresh: false });
export const releaseVersusOpponentView = (_: Document): void => {};
export const mountVersusQuickWheelView = (_: Document): void => {};
export const releaseVersusQuickWheelView = (_: Document): void => {};
