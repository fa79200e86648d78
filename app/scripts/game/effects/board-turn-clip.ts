/**
 * The clip path that cuts a canvas to the playable rectangle while the board turns over. Empty when a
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
