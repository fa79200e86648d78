/*
 * Works out where an entity is drawn between two samples of the board, and keeps a falling one out
 * of the stack. interpolateEntity moves both samples along their own velocities and then blends
 * the two results field by field; clampFallingEntityToBoard takes an entity that was rendered so
 * and raises it where needed. Neither keeps state or changes its arguments.
 */
import { clamp } from '../../rules/numbers';
import {
  type BoardEntity,
  type BoardStreamState,
  ENTITY,
  UNITS_PER_CELL,
  UNITS_PER_RADIAN,
} from './board-frame';

const LONGEST_PREDICTION_SECONDS = 3;
const FULL_TURN = 2 * Math.PI * UNITS_PER_RADIAN;

const blend = (from: number, to: number, amount: number): number => from + (to - from) * amount;
/**
 * NaN counts as 0, so a missing time means no prediction; -1 gives 0 and 5 gives 3.
 */
const predictionTime = (seconds: number): number => clamp(seconds || 0, 0, LONGEST_PREDICTION_SECONDS);

function shortestTurn(from: number, to: number): number {
  // The remainder keeps its sign. From 0.9 to 0.1 of a turn it is -0.8, more than half, so a whole
  // turn is added and the entity rotates by +0.2.
  const turn = (to - from) % FULL_TURN;
  return Math.abs(turn) > FULL_TURN / 2 ? turn - Math.sign(turn) * FULL_TURN : turn;
}

/** A landing is a stop: a prediction that ran past the resting place doesn't come back from there. */
function blendStart(predicted: number, velocity: number, end: number, endVelocity: number): number {
  // Falling at -64 to a rest at 100, a prediction of 90 gives (90 - 100) * -64 > 0, so the blend
  // starts at 100.
  const overshot = endVelocity === 0 && (predicted - end) * velocity > 0;
  return overshot ? end : predicted;
}

/** What to draw between an entity's previous sample `a` and its current one `b`, each moved along its velocity. */
export function interpolateEntity<Current extends BoardEntity | null | undefined>(
  a: BoardEntity | null | undefined,
  b: Current,
  amount: number,
  extrapolateSeconds = 0,
  previousExtrapolateSeconds = 0,
): BoardEntity | Current {
  if (!b) return b;
  const continues = a && a[ENTITY.sprite] === b[ENTITY.sprite];
  const from: BoardEntity = continues ? a : b;
  const seconds = predictionTime(extrapolateSeconds);
  // Without a matching earlier sample both ends are `b` after the same time, so `amount` changes
  // nothing.
  const fromSeconds = continues ? predictionTime(previousExtrapolateSeconds) : seconds;

  const [, , fromX, fromY, fromAngle, fromScaleX, fromScaleY, fromOpacity, fromVelocityX, fromVelocityY] =
    from;
  const [id, sprite, x, y, angle, scaleX, scaleY, opacity, velocityX, velocityY] = b;
  const endX = x + velocityX * seconds;
  const endY = y + velocityY * seconds;
  return [
    id,
    sprite,
    blend(blendStart(fromX + fromVelocityX * fromSeconds, fromVelocityX, endX, velocityX), endX, amount),
    blend(blendStart(fromY + fromVelocityY * fromSeconds, fromVelocityY, endY, velocityY), endY, amount),
    fromAngle + shortestTurn(fromAngle, angle) * amount,
    blend(fromScaleX, scaleX, amount),
    blend(fromScaleY, scaleY, amount),
    blend(fromOpacity, opacity, amount),
    blend(fromVelocityX, velocityX, amount),
    blend(fromVelocityY, velocityY, amount),
  ];
}

/** Lifts a predicted falling entity so that it never shows below the stack that it will land on. */
export function clampFallingEntityToBoard<Rendered extends BoardEntity | null | undefined>(
  rendered: Rendered,
  authoritative: BoardEntity | null | undefined,
  entities: BoardStreamState['entities'],
  rows: number,
  isBlockingSprite: (sprite: string, entity: BoardEntity) => boolean = () => true,
): BoardEntity | Rendered {
  if (!rendered || !authoritative || authoritative[ENTITY.velocityY] >= 0) return rendered;
  if (!Number.isInteger(rows) || rows < 1) return rendered;

  const [id, , x, y] = authoritative;
  // The middle of the bottom row, with the origin at the board's centre: 20 rows give -9.5 cells.
  let landing = (0.5 - rows / 2) * UNITS_PER_CELL;
  for (const other of entities.values()) {
    // Compared with the authoritative height, since the rendered one may already have sunk past
    // the block.
    const isBelow = Math.abs(other[ENTITY.x] - x) < UNITS_PER_CELL / 2 && other[ENTITY.y] < y;
    if (isBelow && other[ENTITY.id] !== id && isBlockingSprite(other[ENTITY.sprite], other)) {
      landing = Math.max(landing, other[ENTITY.y] + UNITS_PER_CELL);
    }
  }
  if (rendered[ENTITY.y] >= landing) return rendered;
  const drawn: BoardEntity = rendered;
  const lifted: [...BoardEntity] = [...drawn];
  lifted[ENTITY.y] = landing;
  return lifted;
}
