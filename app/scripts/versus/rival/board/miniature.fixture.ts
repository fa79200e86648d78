/*
 * Builds board states and a mounted canvas for tests, with fixed sizes where a layout would write
 * them. Entities from entityAt go into stateOf, whose default meta is the same 8 × 14 board.
 */
import type { BoardEntity, BoardMeta, BoardStreamState } from '../../stream/board-frame';
import { findOpponentCanvas, mountVersusOpponentView } from './opponent-view';

/** A sprite at the centre of a cell of an 8 × 14 board. */
export const entityAt = (
  id: number,
  sprite: string,
  col: number,
  row: number,
  velocityY = 0,
): BoardEntity => [id, sprite, (col - 3.5) * 64, (6.5 - row) * 64, 0, 64, 64, 255, 0, velocityY];

/**
 * Entities are keyed by id, so a repeated id keeps the last one. With no entity times, each counts
 * as sent at the state's time, 0.
 */
export const stateOf = (entities: BoardEntity[], meta: BoardMeta = [8, 14, 1, 0, 0]): BoardStreamState => ({
  entities: new Map(entities.map((entity) => [entity[0], entity])),
  entityTimes: new Map(),
  meta,
  sequence: 1,
  time: 0,
});

/** Cells of 20 pixels: the board reaches from 20 to 180, and from 5 to 285. */
export function mountMiniature(): HTMLCanvasElement {
  document.body.innerHTML =
    '<div id="stage"><canvas id="game-canvas"></canvas><div id="game-frame"></div></div>';
  const { opponent } = mountVersusOpponentView(document);
  // Frame sizing reads these written values and gives up without a width and a canvas height.
  opponent.dataset.slotCols = '8';
  opponent.style.width = '240px';
  const canvas = findOpponentCanvas(document) as HTMLCanvasElement;
  canvas.width = 200;
  canvas.height = 290;
  canvas.style.height = '290px';
  canvas.getBoundingClientRect = () => new DOMRect(0, 0, 200, 290);
  return canvas;
}
