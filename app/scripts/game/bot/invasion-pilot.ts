import { SKULL_TYPE } from '../../rules/block-table';
import type { OutboundSession } from '../../versus/invasion/invasion-session';
import type { Grid } from '../board/types';
import type { FallingPiece } from '../piece/types';
import type { BotMovementSession, BotStep } from './automated-play-types';
import { isInTime, reachableLandingsOnBoard, routeMoves } from './landing-routes';

export interface InvasionPilotDeps extends Pick<BotMovementSession, 'setPlan'> {
  current(): FallingPiece | null;
  grid(): Grid;
  /** The portal that the bot has opened. */
  outbound(): Pick<OutboundSession, 'phase' | 'activePieceSide'> | null;
  /** How far a piece falls between two sideways steps. */
  rowsPerStep(): number;
  stepSeconds(): number;
  random(): number;
  moveLeft(): void;
  moveRight(): void;
  startFastDrop(): void;
}

/**
 * Takes a piece through the bot's portal and down the rival's board. Only ever a skull: a bot doesn't see that board,
 * and any other piece might come down on a skull there, which would end the bot's own game.
 */
export interface InvasionPilot {
  /** Takes seconds. Comes before the bot's own steering. */
  update(delta: number): void;
}

/** Columns that an invader walks into the rival's board, at most. */
const FARTHEST_WALK = 5;

/** The shortest way to an edge of the board and one step beyond it; null when both are out of reach. */
function wayOut(grid: Grid, piece: FallingPiece, rowsPerStep: number): BotStep[] | null {
  const lastCol = grid[0].length - 1;
  const [edge] = reachableLandingsOnBoard(grid, piece.row, piece.col)
    .filter((at) => (at.col === 0 || at.col === lastCol) && isInTime(grid, at, piece, rowsPerStep))
    .sort((a, b) => a.horizontalMoves - b.horizontalMoves);
  return edge ? [...routeMoves(edge), { row: 0, col: edge.col === 0 ? -1 : lastCol + 1 }] : null;
}

export function createInvasionPilot(deps: InvasionPilotDeps): InvasionPilot {
  /** The last piece for which it has looked for a way out. */
  let considered: FallingPiece | null = null;
  let walk: { stepsLeft: number; nextStepIn: number } | null = null;

  function sendOut(piece: FallingPiece): void {
    considered = piece;
    const path = wayOut(deps.grid(), piece, deps.rowsPerStep());
    if (path) deps.setPlan({ current: piece, path });
  }

  function steer(side: string, delta: number): void {
    // It waits a step first: the piece has to have entered over there.
    walk ??= { stepsLeft: 1 + Math.floor(deps.random() * FARTHEST_WALK), nextStepIn: deps.stepSeconds() };
    walk.nextStepIn -= delta;
    if (walk.nextStepIn > 0) return;
    if (walk.stepsLeft === 0) {
      walk.nextStepIn = Infinity;
      deps.startFastDrop();
      return;
    }
    walk.stepsLeft--;
    walk.nextStepIn = deps.stepSeconds();
    if (side === 'left') deps.moveLeft();
    else deps.moveRight();
  }

  return {
    update(delta) {
      const portal = deps.outbound();
      if (portal?.phase === 'controlling') return steer(portal.activePieceSide, delta);
      walk = null;
      const piece = deps.current();
      if (piece?.type === SKULL_TYPE && piece !== considered && portal?.phase === 'open') sendOut(piece);
    },
  };
}
