import type { Texture } from 'three';
import { BLOCK_BASE_ASSET } from '../../../rules/block-assets';
import { BLOCK_DEFS, type BlockDef } from '../../../rules/block-table';
import { makeOrientationNotchedCanvas } from '../orientation-notch';
import { blockAssetUrl } from './block-artwork';
import type { BlockTextureCaches } from './block-texture-caches';
import { once, setOnFirstUse, textureOnFirstUse } from './on-first-use';
import { type CanvasMaker, createTile, TILE_SIZE, type TileImage } from './tile-canvas';

export interface BlockTextureCompositorDeps {
  document: CanvasMaker;
  /** Null when the picture doesn't load. */
  loadAssetImage(address: string, size?: number): Promise<TileImage | null>;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  caches: BlockTextureCaches;
}

export interface BlockTextureCompositor {
  /** One picture as it is; null when it doesn't load. */
  textureFromAsset(address: string, size?: number): Promise<Texture | null>;
  /** A special block's face in the light of a lucky piece, painted on first use; null when the face has no picture. */
  luckyTexture(face: Texture): Texture | null;
  /**
   * Composes the face of a block, and gives the caches its other looks, which are painted on first use. Null, with
   * the caches as they were, when the artwork doesn't load.
   */
  blockTextureFromAsset(def: BlockDef, size?: number): Promise<Texture | null>;
}

const OUTLINE_COLOR = '#343A42';
const STANDARD_INSET = 0.05;
const SPECIAL_GLOW_INSET = 0.08;

const luckyGreen = (opacity: number): string => `rgba(70,255,132,${opacity})`;

/** Blur in pixels and opacity: three soft rings make one glow that fades out evenly. */
const LUCKY_GLOW = [
  [4, 0.54],
  [10, 0.34],
  [18, 0.2],
] as const;

const LUCKY_COLORS = 'brightness(1.1) saturate(1.08)';

const OUTLINE_DIRECTIONS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, 1],
  [-1, 1],
  [1, -1],
  [-1, -1],
] as const;

/**
 * Lays a shadow of everything drawn so far under it. What canvas filters call a drop shadow, but several times as
 * fast, and known to every browser.
 */
function castShadow(context: CanvasRenderingContext2D, color: string, blur: number): void {
  const { canvas } = context;
  context.save();
  context.globalCompositeOperation = 'destination-over';
  context.shadowColor = color;
  context.shadowBlur = blur;
  // The copy itself lands beside the canvas: only its shadow falls into it.
  context.shadowOffsetX = canvas.width;
  context.drawImage(canvas, -canvas.width, 0);
  context.restore();
}

/**
 * Lays the picture's dark silhouette under it, a step away. The silhouette grows with each step, which spreads the
 * rim in every direction. Plain copies cost a fraction of what a canvas's shadows do.
 */
function castOutline(document: CanvasMaker, context: CanvasRenderingContext2D, size: number): void {
  const silhouette = createTile(document, size);
  silhouette.drawImage(context.canvas, 0, 0);
  silhouette.globalCompositeOperation = 'source-in';
  silhouette.fillStyle = OUTLINE_COLOR;
  silhouette.fillRect(0, 0, size, size);
  silhouette.globalCompositeOperation = 'source-over';

  const step = Math.max(2, Math.round(size / 128));
  context.globalCompositeOperation = 'destination-over';
  for (const [x, y] of OUTLINE_DIRECTIONS) {
    context.drawImage(silhouette.canvas, x * step, y * step);
    silhouette.drawImage(silhouette.canvas, x * step, y * step);
  }
}

function castLuckyLight(context: CanvasRenderingContext2D): void {
  // Here a blur counts as the deviation of the light, of which a canvas's shadow blur is the double.
  for (const [blur, opacity] of LUCKY_GLOW) castShadow(context, luckyGreen(opacity), 2 * blur);
}

export function createBlockTextureCompositor(deps: BlockTextureCompositorDeps): BlockTextureCompositor {
  const { document, caches, loadAssetImage, textureFromCanvas } = deps;

  /** The light around a picture, without the picture. */
  function luckyGlow(image: TileImage, inset: number, size: number): HTMLCanvasElement {
    const mask = createTile(document, size);
    mask.drawImage(image, inset, inset, size - 2 * inset, size - 2 * inset);
    mask.globalCompositeOperation = 'source-in';
    mask.fillStyle = luckyGreen(1);
    mask.fillRect(0, 0, size, size);

    const light = createTile(document, size);
    for (const [blur, opacity] of LUCKY_GLOW) {
      light.shadowColor = luckyGreen(opacity);
      light.shadowBlur = blur;
      light.drawImage(mask.canvas, 0, 0);
    }
    light.shadowColor = 'transparent';
    light.globalCompositeOperation = 'destination-out';
    light.drawImage(mask.canvas, 0, 0);
    return light.canvas;
  }

  return {
    async textureFromAsset(address, size = TILE_SIZE) {
      const image = await loadAssetImage(address, size);
      if (!image) return null;
      const tile = createTile(document, size);
      tile.drawImage(image, 0, 0, size, size);
      return textureFromCanvas(tile.canvas);
    },

    luckyTexture(face) {
      const picture = face.image as HTMLCanvasElement | null;
      if (!picture) return null;
      return textureOnFirstUse(() => {
        const shining = createTile(document, picture.width);
        shining.filter = LUCKY_COLORS;
        shining.drawImage(picture, 0, 0);
        shining.filter = 'none';
        castLuckyLight(shining);
        return shining.canvas;
      });
    },

    async blockTextureFromAsset(def, size = TILE_SIZE) {
      const [base, symbol] = await Promise.all([
        loadAssetImage(BLOCK_BASE_ASSET, size),
        loadAssetImage(blockAssetUrl(def), size),
      ]);
      const isStandard = !def.special && !def.hazard;
      // Only standard blocks stand on a tile.
      const tile = isStandard ? base : null;
      if (!symbol || (isStandard && !tile)) return null;

      const type = BLOCK_DEFS.indexOf(def);
      const inset = ((def.symbolPadding ?? 0) + (isStandard ? STANDARD_INSET : 0)) * size;
      const side = size - 2 * inset;

      const symbolTile = (filter = 'none'): CanvasRenderingContext2D => {
        const context = createTile(document, size);
        context.filter = filter;
        context.drawImage(symbol, inset, inset, side, side);
        context.filter = 'none';
        return context;
      };

      const glowInset = inset + (isStandard ? 0 : Math.round(SPECIAL_GLOW_INSET * size));
      caches.blockGlowTextures[type] = textureOnFirstUse(() => luckyGlow(symbol, glowInset, size));

      const face = createTile(document, size);
      if (tile) {
        caches.blockSymbolTextures[type] = textureOnFirstUse(() => symbolTile().canvas);
        const outlined = symbolTile();
        castOutline(document, outlined, size);
        face.drawImage(tile, 0, 0, size, size);
        face.drawImage(outlined.canvas, 0, 0);
      }
      face.drawImage(symbol, inset, inset, side, side);

      const lucky = once(() => {
        const context = createTile(document, size);
        if (tile) context.drawImage(tile, 0, 0, size, size);
        const shining = symbolTile(LUCKY_COLORS);
        castLuckyLight(shining);
        context.drawImage(shining.canvas, 0, 0);
        return context.canvas;
      });
      caches.blockLuckyTextures[type] = textureOnFirstUse(lucky);

      if (tile) {
        const notched = once(() => makeOrientationNotchedCanvas(document, face.canvas, size));
        caches.blockOrientationTextures[type] = textureOnFirstUse(notched);
        caches.blockOrientationLuckyTextures[type] = textureOnFirstUse(() =>
          makeOrientationNotchedCanvas(document, lucky(), size),
        );
        setOnFirstUse(caches.blockOrientationPreviewURLs, def.id, () => notched().toDataURL('image/png'));
      }
      setOnFirstUse(caches.blockPreviewURLs, def.id, () => face.canvas.toDataURL('image/png'));
      return textureFromCanvas(face.canvas);
    },
  };
}
