import type { LineSegments, Material, Mesh, Object3D, Sprite } from 'three';

const isMesh = (object: Object3D): object is Mesh => (object as Mesh).isMesh === true;
const isLineSegments = (object: Object3D): object is LineSegments =>
  (object as LineSegments).isLineSegments === true;

/** Calls back with every material that the object itself draws with. */
export function eachMaterial(object: Object3D, visit: (material: Material) => void): void {
  const material = (object as Mesh | Sprite).material as Material | Material[] | undefined;
  if (Array.isArray(material)) {
    for (const entry of material) if (entry) visit(entry);
  } else if (material) visit(material);
}

/**
 * Fades everything under the object. Materials aren't copied, so whoever fades a single block first gives it
 * materials of its own.
 */
export function setObjectOpacity(object: Object3D, opacity: number): void {
  object.traverse((part) => {
    if (!isMesh(part) && !isLineSegments(part)) return;
    eachMaterial(part, (material) => {
      material.opacity = opacity;
    });
  });
}

/** Readies everything under the object for a fade. */
export function enableObjectFade(object: Object3D): void {
  object.traverse((part) => {
    const mesh = isMesh(part);
    if (!mesh && !isLineSegments(part)) return;
    eachMaterial(part, (material) => {
      if (!material.transparent) {
        material.transparent = true;
        // An opaque material's program ignores the opacity.
        material.needsUpdate = true;
      }
      if (mesh) material.depthWrite = false;
    });
  });
}
