import type { StagePoint } from '../../../game/render/stage-projection';
import { clamp } from '../../../rules/numbers';
import type { OpponentCanvasPoint } from '../../opponent-input-types';
import { type BoardEntity, type BoardStreamState, ENTITY } from '../../stream/board-frame';
import { colAt, rowAt } from './miniature-geometry';
import { opponentSpriteBlocksFall } from './sprite-name';

type Entities = Pick<BoardStreamState, 'entities'> | null | undefined;

/** Null while the miniature isn't laid out. */
export function opponentCanvasPointToStage(point: OpponentCanvasPoint): StagePoint | null {
  const { canvas, stage } = point;
  const box = canvas.getBoundingClientRect();
  if (!box.width || !box.height || !canvas.width || !canvas.height || !stage) return null;
  const onBody = point.clientToBodyPoint(
    box.left + (point.canvasX / canvas.width) * box.width,
    box.top + (point.canvasY / canvas.height) * box.height,
  );
  const stageBox = point.rectToBodyRect(stage.getBoundingClientRect());
  return { x: onBody.x - stageBox.left, y: onBody.y - stageBox.top };
}

/** The player's piece in the rival's board. Frames don't name pieces, so it is the invader that moved last. */
export function latestLiveOpponentInvader(
  state: BoardStreamState,
  activePieceId: string | null | undefined,
): BoardEntity | null {
  if (!activePieceId) return null;
  const movedAt = (entity: BoardEntity) => state.entityTimes.get(entity[ENTITY.id]) ?? 0;
  let latest: BoardEntity | null = null;
  for (const entity of state.entities.values()) {
    const falls = entity[ENTITY.sprite].startsWith('invader:') && entity[ENTITY.velocityY] < 0;
    if (falls && (!latest || movedAt(entity) > movedAt(latest))) latest = entity;
  }
  return latest;
}

/** The rows of a column in which a block rests. */
function occupiedRows(col: number, state: Entities, cols: number, rows: number, ignoredId: number): number[] {
  const occupied: number[] = [];
  for (const entity of state?.entities.values() ?? []) {
    if (entity[ENTITY.id] === ignoredId || entity[ENTITY.velocityY] !== 0) continue;
    if (Math.round(colAt(entity[ENTITY.x], cols)) !== col) continue;
    const row = Math.round(rowAt(entity[ENTITY.y], rows));
    if (row >= 0 && row < rows && opponentSpriteBlocksFall(entity[ENTITY.sprite])) occupied.push(row);
  }
  return occupied;
}

/** The row above the column's highest resting block, or the bottom row. */
export function opponentAimLandingRow(
  col: number,
  state: Entities,
  cols: number,
  rows: number,
  ignoreEntityId = 0,
): number {
  return clamp(Math.min(rows, ...occupiedRows(col, state, cols, rows, ignoreEntityId)) - 1, 0, rows - 1);
}

/** Everything outside the board is blocked too. */
export function opponentAimCellBlocked(
  col: number,
  row: number,
  state: Entities,
  cols: number,
  rows: number,
  ignoreEntityId = 0,
): boolean {
  if (col < 0 || col >= cols || row < 0 || row >= rows) return true;
  return occupiedRows(col, state, cols, rows, ignoreEntityId).includes(row);
}
