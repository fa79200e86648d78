/*
 * Predicts, for the pointer's column, the line the player's piece will follow: across the player's
 * own board to the portal, then over the rival's miniature to its resting place. A call to predict
 * gathers the pointer, the outbound piece and the latest rival frame, runs a small simulation of
 * the fall in board cells, and converts the result to stage points. Nothing is kept between calls,
 * so the route follows the state of the moment. Null means there is nothing to draw.
 */
import type { StagePoint } from '../../../game/render/stage-projection';
import type { AimRouteOnStage, OpponentAimRoute } from '../../../input/pointer/mouse-aim-controller';
import { clamp } from '../../../rules/numbers';
import { VERSUS_INVASION_TARGET_STEP_MS } from '../../invasion/incoming-motion';
import { outsideX } from '../../invasion/invasion-session';
import type {
  OutboundInvasion,
  VersusOpponentAimRoute,
  VersusOpponentAimRouteDeps,
  VersusTransferPlan,
} from '../../opponent-input-types';
import { ENTITY, META, UNITS_PER_CELL } from '../../stream/board-frame';
import { colAt, miniatureBoard, rowAt, surfaceX, surfaceY } from './miniature-geometry';
import { findOpponentCanvas } from './opponent-view';
import { canAim, entryColOf } from './pointer-transfer';

/**
 * The simulation advances in fixed steps of its own, so the route does not depend on the frame
 * rate.
 */
const STEP_SECONDS = 1 / 60;
/**
 * Twelve simulated seconds at most. A very slow piece may not get down in that time, but its route
 * still ends at the landing row of the column it has reached.
 */
const MAX_STEPS = 720;
const MOVE_SECONDS = VERSUS_INVASION_TARGET_STEP_MS / 1000;

type Side = VersusTransferPlan['side'];

interface Place {
  col: number;
  /** Fractional in a fall. */
  row: number;
}

interface Descent extends Place {
  targetCol: number;
  cellsPerSecond: number;
  /**
   * Asked again after each side step, since another column may have a higher or lower stack.
   */
  landingRow(col: number): number;
  blocked(col: number, row: number): boolean;
}

/** Where the piece is after each of its side steps, and where it comes to rest. */
function simulateDescent(descent: Descent): { moves: Place[]; landing: Place } {
  const { targetCol, cellsPerSecond, landingRow, blocked } = descent;
  const moves: Place[] = [];
  let { col, row } = descent;
  let landing = landingRow(col);
  let moveTimer = 0;
  // The small tolerance keeps a rounding remainder from costing another step. A piece that starts
  // at its landing row makes no moves at all.
  for (let step = 0; step < MAX_STEPS && row < landing - 0.001; step++) {
    // The timer starts at zero, so the first side step comes before any fall. The tolerance
    // absorbs what repeated subtraction leaves over.
    if (col !== targetCol && moveTimer <= 0.0001) {
      const next = col + Math.sign(targetCol - col);
      // A falling piece lies between two rows: at row 3.4 both 3 and 4 must be free in the next
      // column.
      if (!blocked(next, Math.floor(row)) && !blocked(next, Math.ceil(row))) {
        col = next;
        moves.push({ col, row });
        landing = landingRow(col);
      }
      // Also restarted after a blocked try, so the piece falls for a while before it tries the
      // same column again.
      moveTimer = MOVE_SECONDS;
    }
    row = Math.min(landing, row + cellsPerSecond * STEP_SECONDS);
    moveTimer -= STEP_SECONDS;
  }
  return { moves, landing: { col, row: landing } };
}

const distance = (a: StagePoint, b: StagePoint): number => Math.hypot(a.x - b.x, a.y - b.y);

const withoutRepeats = (points: readonly StagePoint[]): StagePoint[] =>
  points.filter((point, index) => {
    const before = points[index - 1];
    // Points within half a unit of their predecessor are dropped, as when the last move already
    // ends at the landing.
    return !before || distance(before, point) > 0.5;
  });

/** Foresees the way of the player's piece to the column of the rival's board that the pointer is on. */
export function createVersusOpponentAimRoute(deps: VersusOpponentAimRouteDeps): VersusOpponentAimRoute {
  // A piece that is already active in the rival's board keeps the side it came by; before that,
  // the side follows from the plan for the pointed column.
  function sideOf(outbound: OutboundInvasion, targetCol: number): Side {
    const taken = outbound.activePieceId ? outbound.activePieceSide : null;
    return taken === 'left' || taken === 'right' ? taken : deps.transferPlan(targetCol).side;
  }

  function routeToPortal(outbound: OutboundInvasion, side: Side): AimRouteOnStage | null {
    const piece = deps.getCurrent();
    // During the crossing there may be no current piece, and the crossing visual stands in for it,
    // with its own height.
    const position = (piece ?? outbound.crossingVisual)?.obj?.position;
    if (!position) return null;
    const y = piece ? deps.currentY() : position.y;
    const edge = deps.halfWidth();
    const at = (x: number) => deps.stagePointFromWorld(x, y);
    // Both points share one world height. A column is one world unit wide, so its width on the
    // stage is measured between the board's left edge and one unit further in, and is never below
    // 24.
    return {
      points: [at(position.x), at(outsideX(side, edge))],
      colWidth: Math.max(24, distance(at(-edge), at(1 - edge))),
    };
  }

  function predict(now: number): OpponentAimRoute | null {
    const targetCol = deps.getPointerCol();
    const outbound = deps.getOutbound();
    if (targetCol < 0 || !deps.isRunning() || !canAim(outbound)) return null;
    const canvas = findOpponentCanvas(deps.document);
    const state = deps.getOpponentSample()?.current;
    if (!canvas || !state) return null;
    // A frame that reports zero or no size falls back to the configured one, so later divisions
    // have at least one column and row to work with.
    const cols = Math.max(1, state.meta[META.cols] || deps.colsFallback());
    const rows = Math.max(1, state.meta[META.rows] || deps.rowsFallback);
    if (targetCol >= cols) return null;

    const board = miniatureBoard(canvas, deps.camHeight, {
      cols,
      rows,
      shownCols: deps.displayedCols(now, cols),
    });
    // Half a cell is added to reach the centre. With the board at x 20 and columns 20 wide, column
    // 2 is at 70.
    const onStage = (col: number, row: number) =>
      deps.canvasPointToStage(
        canvas,
        board.x + (col + 0.5) * board.colWidth,
        board.y + (row + 0.5) * board.cell,
      );

    const side = sideOf(outbound, targetCol);
    // Row 0 is a valid row, hence ?? and not ||.
    const entryRow = clamp(outbound.activePieceSnapshot?.row ?? deps.getCurrent()?.row ?? 0, 0, rows - 1);
    const invader = deps.latestInvader(state);
    const ownId = invader?.[ENTITY.id] ?? 0;
    // A visible invader supplies the real place and speed, with its row left fractional. Until one
    // shows up, the piece is assumed to enter at the edge column with the normal speed of fall.
    const start = invader
      ? {
          col: clamp(Math.round(colAt(invader[ENTITY.x], cols)), 0, cols - 1),
          row: clamp(rowAt(invader[ENTITY.y], rows), 0, rows - 1),
          cellsPerSecond: Math.max(0.01, Math.abs(invader[ENTITY.velocityY]) / UNITS_PER_CELL),
        }
      : { col: entryColOf(side, cols), row: entryRow, cellsPerSecond: deps.normalFallCellsPerSecond() };
    const { moves, landing } = simulateDescent({
      ...start,
      targetCol,
      landingRow: (col) => deps.landingRow(col, state, cols, rows, ownId),
      blocked: (col, row) => deps.cellBlocked(col, row, state, cols, rows, ownId),
    });

    const end = onStage(landing.col, landing.row);
    // The line begins on the board's outer edge: -0.5 cancels the half cell in onStage for a piece
    // coming in at the left, and cols - 0.5 does the same at the right. The invader's own point
    // uses its exact position, not its rounded column.
    const points = withoutRepeats(
      [
        onStage(side === 'right' ? -0.5 : cols - 0.5, entryRow),
        invader &&
          deps.canvasPointToStage(
            canvas,
            surfaceX(board, invader[ENTITY.x]),
            surfaceY(board, invader[ENTITY.y]),
          ),
        ...moves.map(({ col, row }) => onStage(col, row)),
        end,
      ].filter((point) => point !== null),
    );
    // A single point makes no line, and without an end there is no target to show.
    if (!end || points.length < 2) return null;

    const left = onStage(landing.col - 0.5, landing.row);
    const right = onStage(landing.col + 0.5, landing.row);
    const colWidth = Math.max(8, left && right ? distance(left, right) : 0);
    // The player's half may be null while the rival's half is still drawn.
    return { player: routeToPortal(outbound, side), opponent: { points, colWidth } };
  }

  return { predict };
}
