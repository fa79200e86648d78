import type { GameplayControlAssemblyPorts } from '../../app/ports/gameplay-control';
import { BOARD_FLIP_TYPE } from '../../rules/block-table';
import { BOARD_ROWS } from '../../rules/board-tuning';
import { matchStream } from '../../runtime/lobby-window';
import { type BoardFlipSession, createBoardFlipSession } from '../blocks/board-flip/session';
import { cancelHookSteals } from '../blocks/hook-steal-end';
import type { Grid } from '../board/types';
import { clipToBoard } from '../effects/board-turn-clip';
import type { FallingPiece } from '../piece/types';

/** The earliest time after a turn at which the settled board goes out to the rivals. */
const SETTLED_TURN_DELAY_MS = 500;

export interface SettledTurnCaptureDeps {
  now(): number;
  /** Whether a versus match runs and no turn is under way. */
  canCapture(): boolean;
  boardAtRest(): boolean;
  capture(now: number): void;
}

/** Sends one full picture of a turned board to the rivals, once it has come to rest. */
export interface SettledTurnCapture {
  readonly pending: boolean;
  /** A turn has been written to the grid. */
  arm(): void;
  cancel(): void;
  tick(now: number): void;
}

function createSettledTurnCapture(deps: SettledTurnCaptureDeps): SettledTurnCapture {
  let pending = false;
  let notBefore = 0;
  return {
    get pending() {
      return pending;
    },
    arm() {
      pending = true;
      notBefore = deps.now() + SETTLED_TURN_DELAY_MS;
    },
    cancel() {
      pending = false;
    },
    tick(now) {
      if (!pending || now < notBefore || !deps.canCapture() || !deps.boardAtRest()) return;
      pending = false;
      deps.capture(now);
    },
  };
}

const isStillFallingAfterTurn = (grid: Grid) => grid.some((row) => row.some((cell) => cell?._boardFlipFall));

export interface BoardTurn {
  session: BoardFlipSession;
  capture: SettledTurnCapture;
}

/** The turn of the board, wired to the board, to the canvas and to the rivals who watch. */
export function createBoardTurn(api: GameplayControlAssemblyPorts): BoardTurn {
  const now = () => api.performance.now();

  /** Whether nothing on the board is left to be resolved. */
  const boardResolved = () =>
    api.boardGravitySettledReady() &&
    !api._pushedBoardState.pendingBoardMatch &&
    !api._pushedBoardState.cascade &&
    !api._boardLevelState.resolvingCombo;

  /** A blow holds its support and the anvils on it where it began. */
  const anvilStrikes = () =>
    Boolean(api._gameBoard.current?._anvilResistanceImpactFx) ||
    api._anvilChains.sequences.some(({ resistanceImpactFx }) => resistanceImpactFx);

  function canFlip() {
    const piece: FallingPiece | null = api._gameBoard.current;
    return (
      boardResolved() &&
      !anvilStrikes() &&
      !api._earthquakeSession.state &&
      api._jokerTransformSession.transforms.length === 0 &&
      api._mysteryRevealSession.reveals.length === 0 &&
      !piece?.portalAnim &&
      !piece?.iceSlide
    );
  }

  const capture = createSettledTurnCapture({
    now,
    canCapture: () => !session.active && api._runMode.versus && api._runMode.running,
    boardAtRest: () => !isStillFallingAfterTurn(api._gameBoard.grid) && boardResolved(),
    capture(time) {
      api._invalidateAdminBotPlanAfterBoardChange();
      matchStream(api.window)?.captureFullNow(time);
    },
  });

  const session: BoardFlipSession = createBoardFlipSession({
    grid: () => api._gameBoard.grid,
    current: () => api._gameBoard.current,
    ghost: () => api._gameBoard.ghostObj,
    peer: () => api._coopPeerPieceSession.piece,
    rows: BOARD_ROWS,
    cols: () => api._boardDimensions.cols,
    boardFlipType: BOARD_FLIP_TYPE,
    boardVisual: () => api._boardGridVisuals.group,
    canFlip,
    onBegin() {
      cancelHookSteals(api._gameBoard.grid, { shield: api._hookShieldView, awards: api._hudAwards }, now());
      // Both are drawn anew once the board has turned.
      api._bombBlastOverlay.release();
      api._blackHoleVisuals.clear();
    },
    riders: () => api._versusParasiteSession.objects({ sitting: true }),
    setTurnClip: (active) => clipToBoard(api, active ? api._boardDimensions.cols : null),
    onCommitted() {
      capture.arm();
      api._invalidateAdminBotPlanAfterBoardChange();
    },
    cellPos: api.cellPos,
    now,
    markLanding: api._markBoardGravityLanding,
    markMotion: api._markBoardGravityMotion,
    applyGravity: api.applyGravity,
    pendingBoardMatch() {
      api._pushedBoardState.pendingBoardMatch = true;
      api._pushedBoardState.settleReadyAt = 0;
    },
    protectCoveredSkulls: () => api._skullShieldRetention.retainCovered({ untilUncovered: true }),
    rotateBoardEffects() {
      api._blackHoleField.rotate180();
      api._blackHoleField.syncCores();
    },
  });

  return { session, capture };
}
