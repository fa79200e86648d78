/*
 * Wires the real caches, references, reward loader, compositor and session together, with doubles
 * for the canvas maker and the image loader. All of them share one document and one set of caches,
 * so a test can load through one part and look at the result through another. `missing` names the
 * assets that fail to load, and `bot` switches both loader and session to the headless path.
 */
import { CanvasTexture } from 'three';
import { BLOCK_DEFS } from '../../../rules/block-table';
import type { BoardCell, GameBoard } from '../../board/types';
import { createBlockTextureCaches } from './block-texture-caches';
import { createBlockTextureCompositor } from './block-texture-compositor';
import { createBlockTextureSession } from './block-texture-session';
import { createCanvasMakerDouble, createImageLoaderDouble } from './canvas.fixture';
import { createGameplayTextureReferences } from './gameplay-texture-references';
import { createHiddenRewardArt } from './hidden-reward-art';
import { createHiddenRewardTextureLoader } from './hidden-reward-texture-loader';

/** For tests: everything that makes block pictures, over canvases that draw nothing. */
export function createBlockTextureBench({ missing = [] as string[], bot = false } = {}) {
  const document = createCanvasMakerDouble();
  const caches = createBlockTextureCaches(BLOCK_DEFS.length);
  const textureRefs = createGameplayTextureReferences();
  // Tests fill this same object after the session is made; the session reads it through a callback
  // and sees the change.
  const board: GameBoard = { grid: [], current: null, ghostObj: null };
  const calls = { overlays: [] as BoardCell[], nextDisplays: 0 };
  const drawing = {
    document,
    caches,
    textureFromCanvas: (canvas: HTMLCanvasElement) => new CanvasTexture(canvas),
    loadAssetImage: createImageLoaderDouble(new Set(missing)),
  };
  const art = createHiddenRewardArt(document);
  const loader = createHiddenRewardTextureLoader({ ...drawing, art, isBotRunner: () => bot });
  const compositor = createBlockTextureCompositor(drawing);
  const session = createBlockTextureSession({
    ...compositor,
    caches,
    textureRefs,
    isBotRunner: () => bot,
    preloadHoles: loader.preloadHoles,
    board: () => board,
    // An empty grid gives 0 columns, so an exchange visits no cells.
    columns: () => board.grid[0]?.length ?? 0,
    // Simplified rule for tests: the kind `brick` alone makes a container.
    isHiddenRewardContainerCell: (cell) => cell.kind === 'brick',
    syncBrickRewardOverlay: (cell) => calls.overlays.push(cell),
    refreshNextDisplay() {
      calls.nextDisplays += 1;
    },
  });
  return { document, caches, textureRefs, board, calls, loader, compositor, session };
}
