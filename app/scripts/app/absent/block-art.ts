import type { Mesh, Object3D, Texture } from 'three';

/** Stand in for block art that isn't built yet. Delete each when the real one lands. */

/** Portals without their ring of light. */
export const createPortalGlowView = (_: object) => ({
  attach(_group: Object3D, _frontMesh: Mesh) {},
  update(_group: Object3D) {},
  texture: (): Texture | null => null,
  release() {},
});
export type PortalGlowView = ReturnType<typeof createPortalGlowView>;
