import type { BlockDef } from '../../../rules/block-table';
import type { BlockType } from '../../board/types';
import { cssColor } from '../../effects/match-break-drawing';

/** Which co-op player a block belongs to. */
export type PreviewOwner = 0 | 1;

export interface PreviewBlock {
  def: BlockDef;
  /** The upper left corner, in pixels of the canvas. */
  x: number;
  y: number;
  owner?: PreviewOwner | undefined;
}

export interface PreviewStageDeps {
  blockIdToIndex(id: string): BlockType;
  /** The composed faces by block id; it fills while the game loads. */
  blockPreviewURLs: Readonly<Record<string, string | undefined>>;
  /** The light around an owner's block, null while it can't be made. */
  _coopOwnerGlowTexture(type: BlockType, owner: PreviewOwner): { image?: unknown } | null;
  _drawVersusOpponentMatch(
    context: CanvasRenderingContext2D,
    color: number,
    progress: number,
    cellSize: number,
  ): void;
}

/** A canvas measured for blocks, and what draws them. */
export interface PreviewStage {
  context: CanvasRenderingContext2D;
  width: number;
  height: number;
  /** A block's side. */
  size: number;
  /** From one block to the next in a grid. */
  pitch: number;
  /** The top of the lowest row. */
  floor: number;
  /** Pixels per second. */
  fallSpeed: number;
  /** The left edge of each of so many columns, in the middle of the canvas. */
  columns(count: number): number[];
  draw(block: PreviewBlock, y?: number, scale?: number, x?: number): void;
  /** A block that breaks: whole at 0, gone at 1. */
  drawBreak(block: PreviewBlock, progress: number): void;
}

const HALO_SIZE = 1.25;

export function createPreviewStage(
  canvas: HTMLCanvasElement,
  defs: readonly BlockDef[],
  deps: PreviewStageDeps,
): PreviewStage | null {
  const context = canvas.getContext('2d');
  if (!context) return null;
  const { width, height } = canvas;
  const size = Math.round(width / 5.5);
  const gap = Math.round(0.1 * size);

  const faces = new Map<string, HTMLImageElement>();
  for (const { id } of defs) {
    const url = deps.blockPreviewURLs[id];
    if (!url || faces.has(id)) continue;
    const face = canvas.ownerDocument.createElement('img');
    face.src = url;
    faces.set(id, face);
  }

  function drawFace({ id, color }: BlockDef): void {
    const face = faces.get(id);
    if (face?.complete && face.naturalWidth > 0) {
      context!.drawImage(face, -size / 2, -size / 2, size, size);
      return;
    }
    context!.fillStyle = cssColor(color);
    context!.beginPath();
    context!.roundRect(-size / 2, -size / 2, size, size, 0.15 * size);
    context!.fill();
  }

  function drawHalo({ id }: BlockDef, owner: PreviewOwner): void {
    const halo = deps._coopOwnerGlowTexture(deps.blockIdToIndex(id), owner)?.image as
      | HTMLCanvasElement
      | undefined;
    if (!halo?.width || !halo.height) return;
    const side = HALO_SIZE * size;
    context!.globalCompositeOperation = 'lighter';
    context!.drawImage(halo, -side / 2, -side / 2, side, side);
  }

  return {
    context,
    width,
    height,
    size,
    pitch: size + gap,
    floor: height - size - Math.round(0.08 * height),
    fallSpeed: 5.9 * size,

    columns(count) {
      const left = Math.round((width - (count * size + (count - 1) * gap)) / 2);
      return Array.from({ length: count }, (_, column) => left + column * (size + gap));
    },

    draw(block, y = block.y, scale = 1, x = block.x) {
      context.save();
      context.translate(x + size / 2, y + size / 2);
      context.scale(scale, scale);
      drawFace(block.def);
      if (block.owner !== undefined) drawHalo(block.def, block.owner);
      context.restore();
    },

    drawBreak({ def, x, y }, progress) {
      context.save();
      context.translate(x + size / 2, y + size / 2);
      deps._drawVersusOpponentMatch(context, def.color, progress, size);
      context.restore();
    },
  };
}
