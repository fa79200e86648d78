import type { CanvasMaker } from '../../render/textures/tile-canvas';

/** Side of a tile's picture in pixels, and the room for the glow around it. */
const IMAGE_SIZE = 256;
const MARGIN = 28;
const CONTOUR_SIZE = IMAGE_SIZE + 2 * MARGIN;

/** How much larger than its tile a contour is. */
export const CONTOUR_SCALE = CONTOUR_SIZE / IMAGE_SIZE;

const COLOR = '#ff334d';
const GLOWS = [
  ['rgba(255,46,67,.74)', 36],
  ['rgba(255,40,65,.9)', 12],
] as const;
const RIM = [
  [-3, 0],
  [3, 0],
  [0, -3],
  [0, 3],
  [-2, -2],
  [2, -2],
  [-2, 2],
  [2, 2],
] as const;

function newContext(document: CanvasMaker): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = CONTOUR_SIZE;
  canvas.height = CONTOUR_SIZE;
  return canvas.getContext('2d')!;
}

/**
 * A rim of red light around everything visible of a tile's picture, its openings too. Without a picture the tile
 * is a plain square.
 */
export function drawStealContour(document: CanvasMaker, image: CanvasImageSource | null): HTMLCanvasElement {
  const drawTile = (context: CanvasRenderingContext2D) => {
    if (image) context.drawImage(image, MARGIN, MARGIN, IMAGE_SIZE, IMAGE_SIZE);
    else context.fillRect(MARGIN, MARGIN, IMAGE_SIZE, IMAGE_SIZE);
  };

  const mask = newContext(document);
  mask.fillStyle = COLOR;
  drawTile(mask);
  mask.globalCompositeOperation = 'source-in';
  mask.fillRect(0, 0, CONTOUR_SIZE, CONTOUR_SIZE);

  const contour = newContext(document);
  contour.globalAlpha = 0.65;
  for (const [color, blur] of GLOWS) {
    contour.shadowColor = color;
    contour.shadowBlur = blur;
    contour.drawImage(mask.canvas, 0, 0);
  }
  contour.shadowColor = 'transparent';
  contour.shadowBlur = 0;
  for (const [x, y] of RIM) contour.drawImage(mask.canvas, x, y);

  contour.globalAlpha = 1;
  contour.globalCompositeOperation = 'destination-out';
  drawTile(contour);
  return contour.canvas;
}
