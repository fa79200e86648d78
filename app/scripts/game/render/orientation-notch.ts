import { type CanvasMaker, createTile, type TileImage } from './textures/tile-canvas';

/** Half the notch's width at the tile's top edge, as a fraction of the tile. */
export const ORIENTATION_NOTCH_HALF_WIDTH = 0.058;
/** How far the notch reaches down, as a fraction of the tile. */
export const ORIENTATION_NOTCH_DEPTH = 0.105;

type Point = readonly [x: number, y: number];

function trace(context: CanvasRenderingContext2D, points: readonly Point[]): void {
  context.beginPath();
  points.forEach(([x, y], index) => {
    if (index === 0) context.moveTo(x, y);
    else context.lineTo(x, y);
  });
}

function fill(context: CanvasRenderingContext2D, color: string, points: readonly Point[]): void {
  context.fillStyle = color;
  trace(context, points);
  context.closePath();
  context.fill();
}

/**
 * A copy of a face with a V cut into its top edge, through which the dark card behind the face shows. It turns
 * with the face and so tells where a block's top is.
 */
export function makeOrientationNotchedCanvas(
  document: CanvasMaker,
  source: TileImage,
  size: number = source.width || 256,
): HTMLCanvasElement {
  const context = createTile(document, size);
  context.drawImage(source, 0, 0, size, size);

  const middle = 0.5 * size;
  const left = middle - ORIENTATION_NOTCH_HALF_WIDTH * size;
  const right = middle + ORIENTATION_NOTCH_HALF_WIDTH * size;
  const apex = ORIENTATION_NOTCH_DEPTH * size;
  const notch: readonly Point[] = [
    [left, 0],
    [middle, apex],
    [right, 0],
  ];
  context.globalCompositeOperation = 'destination-out';
  fill(context, '#000', notch);
  context.globalCompositeOperation = 'source-over';

  const bevel = 0.018 * size;
  fill(context, 'rgba(55,62,68,0.96)', [
    [left, 0],
    [middle, apex],
    [middle - 0.72 * bevel, apex + bevel],
    [left - bevel, 0],
  ]);
  fill(context, 'rgba(31,37,43,0.96)', [
    [middle, apex],
    [right, 0],
    [right + bevel, 0],
    [middle + 0.72 * bevel, apex + bevel],
  ]);

  context.strokeStyle = 'rgba(226,232,235,0.78)';
  context.lineWidth = Math.max(1.5, 0.007 * size);
  context.lineCap = 'square';
  context.lineJoin = 'miter';
  trace(context, notch);
  context.stroke();
  return context.canvas;
}
