/** What draws and hands out 2D canvases: the page's document, or a stand-in. */
export type CanvasMaker = Pick<Document, 'createElement'>;

/** Side of a block's picture in pixels. */
export const TILE_SIZE = 256;

/** Anything that a block's picture can be drawn from. */
export type TileImage = HTMLImageElement | HTMLCanvasElement;

/**
 * A new, transparent, square canvas; it is the context's `canvas`. It lives in main memory, where the previews of
 * the page read it back at once. Hundreds of these stay for the life of the game, and the graphics card has a copy
 * of each as a texture anyway.
 */
export function createTile(document: CanvasMaker, size: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas');
  canvas.width = size;
  canvas.height = size;
  return canvas.getContext('2d', { willReadFrequently: true })!;
}
