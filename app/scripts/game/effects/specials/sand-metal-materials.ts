/*
 * Holds what the sand and metal effects share: easing, colour choice, and the making and freeing
 * of their meshes. Parts from overlayMesh ignore depth, so their render order decides what covers
 * what.
 */
import {
  AdditiveBlending,
  type Blending,
  type BufferGeometry,
  type ColorRepresentation,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  NormalBlending,
} from 'three';
import { clamp01 } from '../../../rules/numbers';

export type PouredMaterial = 'sand' | 'metal';

const GROUP_Z = 0.82;
const GROUP_RENDER_ORDER = 34;

/**
 * Eases in and out with a flat slope at both ends: 0.25 gives 0.156, 0.5 gives 0.5.
 */
export const smoothstep = (value: number): number => {
  const at = clamp01(value);
  return at * at * (3 - 2 * at);
};

/** Picks the first colour whose limit lies above the draw. */
export function drawnColor(
  colors: readonly (readonly [limit: number, color: number])[],
  draw: number,
): number {
  // A draw at or above the last limit gets the last colour. The list must not be empty.
  return (colors.find(([limit]) => draw < limit) ?? colors[colors.length - 1])[1];
}

export function effectGroup({ x, y }: { x: number; y: number }): Group {
  const group = new Group();
  group.position.set(x, y, GROUP_Z);
  group.renderOrder = GROUP_RENDER_ORDER;
  return group;
}

/** A flat, unlit part that covers whatever lies behind it. */
export function overlayMesh(
  geometry: BufferGeometry,
  color: ColorRepresentation,
  renderOrder: number,
  { opacity = 0, blending = NormalBlending as Blending } = {},
): Mesh<BufferGeometry, MeshBasicMaterial> {
  const material = new MeshBasicMaterial({
    color,
    opacity,
    blending,
    transparent: true,
    depthWrite: false,
    depthTest: false,
  });
  const mesh = new Mesh(geometry, material);
  mesh.renderOrder = renderOrder;
  return mesh;
}

export const glowBlending = (kind: PouredMaterial): Blending =>
  kind === 'sand' ? NormalBlending : AdditiveBlending;

/** Takes an effect's group off the scene with everything that it made. */
export function disposeEffectGroup(group: Group): void {
  // Frees the geometry and material of all meshes below the group, so nothing put in it may be
  // shared with other objects.
  group.removeFromParent();
  group.traverse((part) => {
    const mesh = part as Mesh<BufferGeometry, Material>;
    if (!mesh.isMesh) return;
    mesh.geometry.dispose();
    mesh.material.dispose();
  });
}
