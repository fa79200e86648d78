/*
 * Finds the mesh to rotate when a block turns, preferring the one registered in its look over a
 * search of its children.
 */
import type { Mesh } from 'three';
import type { SceneObject } from '../../board/types';
import { blockLook } from '../../render/block-look';

/** The face of a block, which shows its orientation. */
export function findFrontMesh(obj: SceneObject | null | undefined): Mesh | null {
  if (!obj) return null;
  const { blockFrontMesh, depthCard } = blockLook(obj);
  if (blockFrontMesh) return blockFrontMesh;
  // Without a registered face the first child mesh serves, passing over the depth card and halos,
  // which must not turn in its place.
  const face = obj.children.find(
    (child) => (child as Mesh).isMesh && child !== depthCard && !blockLook(child).luckyHalo,
  );
  return (face as Mesh | undefined) ?? null;
}
