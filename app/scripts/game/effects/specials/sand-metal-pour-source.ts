import type { BufferAttribute, BufferGeometry, InterleavedBufferAttribute, Mesh } from 'three';
import type { SceneObject } from '../../board/types';

type VertexAttribute = BufferAttribute | InterleavedBufferAttribute;

/** One face of a sinking piece, with a geometry of its own that can be cut. */
export interface CropEntry {
  mesh: Mesh;
  position: VertexAttribute;
  uv: VertexAttribute;
  /** Heights and picture coordinates of the whole face. */
  baseY: number[];
  baseV: number[];
  minY: number;
  maxY: number;
  minV: number;
  maxV: number;
}

const EDGE_TOLERANCE = 0.001;

function cropEntry(mesh: Mesh): CropEntry | null {
  const { position, uv } = mesh.geometry.attributes;
  if (!position || !uv || position.count !== uv.count) return null;
  const baseY = Array.from({ length: position.count }, (_, vertex) => position.getY(vertex));
  const baseV = Array.from({ length: uv.count }, (_, vertex) => uv.getY(vertex));
  const minY = Math.min(...baseY);
  const maxY = Math.max(...baseY);
  const minV = Math.min(...baseV);
  const maxV = Math.max(...baseV);
  if (maxY - minY < EDGE_TOLERANCE || maxV - minV < EDGE_TOLERANCE) return null;
  // Blocks share their geometries: only a copy may be cut.
  const geometry: BufferGeometry = mesh.geometry.clone();
  mesh.geometry = geometry;
  return {
    mesh,
    position: geometry.attributes.position,
    uv: geometry.attributes.uv,
    baseY,
    baseV,
    minY,
    maxY,
    minV,
    maxV,
  };
}

/** Gives every face of the object a geometry of its own. The caller disposes them. */
export function prepareCrop(source: SceneObject | null | undefined): CropEntry[] {
  const entries: CropEntry[] = [];
  source?.traverse?.((part) => {
    const mesh = part as Mesh;
    const entry = mesh.isMesh && mesh.geometry ? cropEntry(mesh) : null;
    if (entry) entries.push(entry);
  });
  return entries;
}

/** Cuts this share off the bottom of each face, picture and all. */
export function cropFromBelow(entries: readonly CropEntry[], amount: number): void {
  const share = Math.min(1, Math.max(0, amount));
  for (const { position, uv, baseY, baseV, minY, maxY, minV, maxV } of entries) {
    const cutY = minY + (maxY - minY) * share;
    const cutV = minV + (maxV - minV) * share;
    for (let vertex = 0; vertex < baseY.length; vertex++) {
      if (baseY[vertex] - minY <= EDGE_TOLERANCE) position.setY(vertex, cutY);
      if (baseV[vertex] - minV <= EDGE_TOLERANCE) uv.setY(vertex, cutV);
    }
    position.needsUpdate = true;
    uv.needsUpdate = true;
  }
}
