import { type CanvasMaker, createTile, TILE_SIZE, type TileImage } from '../../render/textures/tile-canvas';

const MARGIN = 32;
const SIZE = TILE_SIZE + 2 * MARGIN;

/** How much larger than its block a halo is drawn, so that the two silhouettes meet. */
export const HALO_SCALE = SIZE / TILE_SIZE;

const GLOWS = [
  { blur: 28, opacity: 0.62 },
  { blur: 17, opacity: 0.76 },
  { blur: 8, opacity: 0.92 },
];
const RIM_OPACITY = 0.94;
// biome-ignore format: the eight directions
const RIM_OFFSETS = [[-3, 0], [3, 0], [0, -3], [0, 3], [-2, -2], [2, -2], [-2, 2], [2, 2]];

function framed(document: CanvasMaker, picture: TileImage): CanvasRenderingContext2D {
  const context = createTile(document, SIZE);
  context.drawImage(picture, MARGIN, MARGIN, TILE_SIZE, TILE_SIZE);
  return context;
}

function tinted(context: CanvasRenderingContext2D, color: string): HTMLCanvasElement {
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = color;
  context.fillRect(0, 0, SIZE, SIZE);
  return context.canvas;
}

/** Translucent edges count as picture: no light may lie on them. */
function opaque(context: CanvasRenderingContext2D): HTMLCanvasElement {
  const pixels = context.getImageData(0, 0, SIZE, SIZE);
  const { data } = pixels;
  for (let alpha = 3; alpha < data.length; alpha += 4) if (data[alpha] > 0) data[alpha] = 255;
  context.putImageData(pixels, 0, 0);
  return context.canvas;
}

/** Light that leaves the picture's silhouette outwards, and never covers it. */
export function drawOwnerHalo(document: CanvasMaker, picture: TileImage, color: string): HTMLCanvasElement {
  const mask = tinted(framed(document, picture), color);
  const cutOut = opaque(framed(document, picture));
  const halo = createTile(document, SIZE);

  halo.shadowColor = color;
  for (const { blur, opacity } of GLOWS) {
    halo.shadowBlur = blur;
    halo.globalAlpha = opacity;
    halo.drawImage(mask, 0, 0);
  }
  // The rim casts the widest glow: at the size of a block, three pixels alone are hardly seen.
  halo.shadowBlur = GLOWS[0].blur;
  halo.globalAlpha = RIM_OPACITY;
  for (const [x, y] of RIM_OFFSETS) halo.drawImage(mask, x, y);

  halo.shadowColor = 'transparent';
  halo.globalAlpha = 1;
  halo.globalCompositeOperation = 'destination-out';
  halo.drawImage(cutOut, 0, 0);
  return halo.canvas;
}
