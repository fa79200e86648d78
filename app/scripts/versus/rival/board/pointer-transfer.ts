import { clamp } from '../../../rules/numbers';
import type { OutboundInvasion, VersusPointerTransfer, VersusTransferPlan } from '../../opponent-input-types';

const hasLeft = (outbound: OutboundInvasion): boolean =>
  outbound.phase === 'crossing' || outbound.phase === 'controlling';

/** From the portal's opening until the piece lands in the rival's board. */
export const canAim = (outbound: OutboundInvasion | null): outbound is OutboundInvasion =>
  outbound !== null && (outbound.phase === 'open' || hasLeft(outbound));

/** A piece that leaves by the right edge comes in at the left one. */
export const entryColOf = (side: VersusTransferPlan['side'], remoteCols: number): number =>
  side === 'right' ? 0 : remoteCols - 1;

/** The shorter way to a column of the rival's board; to the right when both are as long. */
export function planVersusOpponentPointerTransfer(
  targetCol: number,
  localCols: number,
  remoteCols: number | undefined,
  currentCol: number | undefined,
): VersusTransferPlan {
  const localWidth = Math.max(1, Math.floor(localCols || 1));
  const remoteWidth = Math.max(1, Math.floor(remoteCols || localWidth));
  const target = clamp(targetCol || 0, 0, remoteWidth - 1);
  const source = clamp(currentCol || 0, 0, localWidth - 1);
  const stepsRight = localWidth - source + target;
  const stepsLeft = source + 1 + (remoteWidth - 1 - target);
  const side = stepsLeft < stepsRight ? 'left' : 'right';
  return { side, targetCol: target, entryCol: entryColOf(side, remoteWidth) };
}

/** Walks the piece to the board's edge and over it. False when something is in the way. */
export function moveIntoVersusOpponentFromPointer(
  side: VersusTransferPlan['side'],
  { state, running, current, cols, moveRight, moveLeft }: VersusPointerTransfer,
): boolean {
  const piece = current();
  if (!running || state?.phase !== 'open' || !piece) return false;
  const [direction, move, moves] =
    side === 'right' ? [1, moveRight, cols - piece.col] : [-1, moveLeft, piece.col + 1];

  let col = piece.col;
  for (let step = 0; step < moves; step++) {
    move();
    if (hasLeft(state)) return true;
    const reached = current()?.col;
    if (reached === undefined || (reached - col) * direction <= 0) return false;
    col = reached;
  }
  return false;
}
