import type { GamePorts } from '../../app/ports/game-ports';
import { BOARD_ROWS } from '../../rules/board-tuning';

/**
 * The clip path that cuts a canvas to the playable rectangle while the board turns over or flies off. Empty when a
 * size is missing.
 */
export function boardTurnClipInset(
  width: number,
  height: number,
  rows: number,
  cols: number,
  cameraHeight: number,
): string {
  if (![width, height, rows, cols, cameraHeight].every((size) => Number.isFinite(size) && size > 0))
    return '';
  const cellPx = height / cameraHeight;
  const side = Math.max(0, (width - cols * cellPx) / 2);
  const top = Math.max(0, (height - rows * cellPx) / 2);
  return `inset(${top}px ${side}px ${top}px ${side}px)`;
}

/** Cuts the game's picture off at the edge of a board of so many columns. Null shows all of it again. */
export function clipToBoard(api: Pick<GamePorts, 'CAM_H' | 'document'>, cols: number | null): void {
  const canvas = api.document.getElementById('game-canvas');
  if (!canvas) return;
  const { clientWidth, clientHeight } = canvas;
  canvas.style.clipPath =
    cols === null ? '' : boardTurnClipInset(clientWidth, clientHeight, BOARD_ROWS, cols, api.CAM_H);
}
