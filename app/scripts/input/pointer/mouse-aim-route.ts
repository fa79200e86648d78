import type { BlockType, ScenePoint } from '../../game/board/types';
import type { FallingPiece } from '../../game/piece/types';
import { CURRENT_LANDING_GRACE_SECONDS } from '../../rules/board-tuning';

/** A place of the piece's centre, at a height in scene units. */
export interface MouseAimPoint {
  col: number;
  y: number;
  /** Only where the piece starts: it may still be on its way to the column's centre. */
  x?: number;
}

/** The way of the piece: the start, every sideways step, the slot where it lands. */
export interface MouseAimRoute {
  finalCol: number;
  finalRow: number;
  points: MouseAimPoint[];
}

export interface MouseAimPrediction {
  current: Pick<FallingPiece, 'col' | 'type' | 'obj'> | null;
  targetCol: number;
  cols: number;
  startingY: number;
  /** Cells per second. */
  fallSpeed: number;
  /** A piece that pushes moves the board as it goes: its way can't be foretold. */
  pushEffectEnabled: boolean;
  canMoveAtY(col: number, y: number): boolean;
  touchesPortal(col: number, y: number): boolean;
  /** The row in which a piece that falls from this height comes to rest. */
  landingRow(col: number, fromY: number): number;
  cellPos(row: number, col: number): ScenePoint;
  /** The first height on the way down at which the piece fits into the column. */
  findOpenY(col: number, fromY: number, toY: number): number | null;
  bufferedMoveDurationMs: number;
  clickMoveIntervalMs: number;
  anvilType: BlockType;
}

const FRAME_SECONDS = 1 / 60;
const MAX_FRAMES = 480;
const TIME_TOLERANCE = 0.0001;
const REST_TOLERANCE = 0.001;

/**
 * Plays the move to a column frame by frame on the board as it stands now. Null when nobody can tell where
 * it ends.
 */
export function predictMouseAimRoute(prediction: MouseAimPrediction): MouseAimRoute | null {
  const { current, targetCol, cols, fallSpeed, cellPos, landingRow } = prediction;
  if (!current || targetCol < 0 || targetCol >= cols || prediction.pushEffectEnabled) return null;

  const stepSeconds = prediction.clickMoveIntervalMs / 1000;
  const bufferSeconds = prediction.bufferedMoveDurationMs / 1000;
  const direction = Math.sign(targetCol - current.col);
  let col = current.col;
  let y = prediction.startingY;
  let elapsed = 0;
  let nextStepAt = 0;
  let bufferedUntil = -1;
  let rested = 0;
  // While the piece falls in one column it is always bound for the same slot.
  let finalRow = landingRow(col, y);
  const points: MouseAimPoint[] = [{ col, y, x: current.obj.position.x }];

  /** Answers whether the piece is still in sight: a portal takes it anywhere. */
  function stepAside(height: number): boolean {
    col += direction;
    y = height;
    points.push({ col, y });
    bufferedUntil = -1;
    finalRow = landingRow(col, y);
    return !prediction.touchesPortal(col, y);
  }

  for (let frame = 0; frame < MAX_FRAMES && col !== targetCol; frame++) {
    if (elapsed + TIME_TOLERANCE >= nextStepAt) {
      nextStepAt += stepSeconds;
      if (!prediction.canMoveAtY(col + direction, y)) bufferedUntil = elapsed + bufferSeconds;
      else if (!stepAside(y)) return null;
    }
    const landingY = cellPos(finalRow, col).y;
    const nextY = Math.max(landingY, y - fallSpeed * FRAME_SECONDS);
    const opening =
      col !== targetCol && elapsed <= bufferedUntil ? prediction.findOpenY(col + direction, y, nextY) : null;
    if (opening === null) y = nextY;
    else if (!stepAside(opening)) return null;
    if (prediction.touchesPortal(col, y)) return null;

    if (y <= landingY + REST_TOLERANCE) {
      if (current.type === prediction.anvilType) break;
      rested += FRAME_SECONDS;
      if (rested >= CURRENT_LANDING_GRACE_SECONDS) break;
    } else {
      rested = 0;
    }
    elapsed += FRAME_SECONDS;
  }

  const landingY = cellPos(finalRow, col).y;
  for (let height = y; height > landingY; height--) {
    if (prediction.touchesPortal(col, height)) return null;
  }
  if (prediction.touchesPortal(col, landingY)) return null;
  points.push({ col, y: landingY });
  return { finalCol: col, finalRow, points };
}
