/*
 * Builds, bends and frees a flat glowing strip that runs from a cell to a black hole. Creation
 * fixes the triangles and texture coordinates and borrows the cell's artwork; shaping then
 * rewrites only the vertex positions for the given time. A new ribbon has all its vertices at the
 * origin, so it must be shaped before it shows anything.
 */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DoubleSide,
  DynamicDrawUsage,
  Mesh,
  MeshBasicMaterial,
  type Plane,
  type Texture,
} from 'three';
import type { SceneObject, ScenePoint } from '../../board/types';
import { blockLook } from '../../render/block-look';
import { FRONT_SIDE } from '../../render/fixed-block-visuals';

/** A strip of light and artwork that a black hole draws out of a neighbouring cell. */
export interface BlackHoleRibbon {
  mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  /** A ribbon without artwork is a thin one. */
  widthFactor: number;
}

/**
 * Cross-sections along the strip: 13 with two vertices each make 26 vertices, 12 quads and 24
 * triangles.
 */
const STATIONS = 13;
const SIDES = 2;
const RIBBON_Z = 0.63;
const RENDER_ORDER = 73;
const PLAIN_COLOR = 0xffc88b;
const PLAIN_WIDTH = 0.35;

/**
 * The first coordinate runs along the strip and the second across it. All ribbons share this
 * array, so it must not be written to.
 */
const STRIP_UVS = new Float32Array(
  Array.from({ length: STATIONS }, (_, station) => {
    const along = station / (STATIONS - 1);
    return [along, 0, along, 1];
  }).flat(),
);
/**
 * Two triangles per quad, sharing vertices with the next one: the first quad uses 0, 1, 2 and 2,
 * 1, 3, the second starts at 2.
 */
const STRIP_TRIANGLES = Array.from({ length: STATIONS - 1 }, (_, quad) => {
  const first = quad * SIDES;
  return [first, first + 1, first + 2, first + 2, first + 1, first + 3];
}).flat();

/**
 * Finds the texture on the block's front, skipping the depth card. A mesh with several materials
 * gives the one for its front side; null leads to a thin, plain ribbon.
 */
function artworkOf(obj: SceneObject): Texture | null {
  const { blockFrontMesh, depthCard } = blockLook(obj);
  const face =
    blockFrontMesh ??
    (obj.children.find((part) => (part as Mesh).isMesh && part !== depthCard) as Mesh | undefined);
  const material = Array.isArray(face?.material) ? face.material[FRONT_SIDE] : face?.material;
  return (material as MeshBasicMaterial | undefined)?.map ?? null;
}

export function createBlackHoleRibbon(obj: SceneObject, clippingPlanes: Plane[]): BlackHoleRibbon {
  const map = artworkOf(obj);
  const geometry = new BufferGeometry();
  const position = new BufferAttribute(new Float32Array(STATIONS * SIDES * 3), 3);
  position.setUsage(DynamicDrawUsage);
  geometry.setAttribute('position', position);
  geometry.setAttribute('uv', new BufferAttribute(STRIP_UVS, 2));
  geometry.setIndex(STRIP_TRIANGLES);
  const mesh = new Mesh(
    geometry,
    new MeshBasicMaterial({
      map,
      color: map ? 0xffffff : PLAIN_COLOR,
      transparent: true,
      opacity: 0.28,
      depthWrite: false,
      depthTest: false,
      side: DoubleSide,
      blending: AdditiveBlending,
      clippingPlanes,
    }),
  );
  mesh.renderOrder = RENDER_ORDER;
  // It moves with every frame; its bounds would have to follow.
  mesh.frustumCulled = false;
  return { mesh, widthFactor: map ? 1 : PLAIN_WIDTH };
}

/** Lays the ribbon from the cell's centre to the target, with ripples that run into the hole. */
export function shapeBlackHoleRibbon(
  { mesh, widthFactor }: BlackHoleRibbon,
  x: number,
  y: number,
  target: ScenePoint,
  nowMs: number,
): void {
  const dx = target.x - x;
  const dy = target.y - y;
  // At the target itself the distance is 0; dividing by 1 instead gives a strip shrunk to a point
  // and not NaN.
  const distance = Math.hypot(dx, dy) || 1;
  const position = mesh.geometry.attributes.position as BufferAttribute;
  for (let station = 0; station < STATIONS; station++) {
    const along = station / (STATIONS - 1);
    // The ripple fades to nothing at the hole. Its phase falls with time, which moves the crests
    // towards the target; it repeats about every 1571 ms.
    const wave = Math.sin(5 * Math.PI * along - 0.004 * nowMs) * 0.045 * (1 - along);
    // Narrows from 0.322 at the cell to 0.012 at the hole, or from about 0.113 to 0.004 without
    // artwork.
    const halfWidth = (0.31 * (1 - along) + 0.012) * widthFactor;
    for (let side = 0; side < SIDES; side++) {
      // The offset is applied along the normal of the line to the target, so the strip keeps its
      // width in any direction.
      const aside = wave + (side === 0 ? -halfWidth : halfWidth);
      position.setXYZ(
        station * SIDES + side,
        x + dx * along - (dy / distance) * aside,
        y + dy * along + (dx / distance) * aside,
        RIBBON_Z,
      );
    }
  }
  // Without this flag three.js would keep drawing the positions uploaded earlier.
  position.needsUpdate = true;
}

export function releaseBlackHoleRibbon({ mesh }: BlackHoleRibbon): void {
  mesh.removeFromParent();
  mesh.geometry.dispose();
  // The artwork belongs to the cell.
  mesh.material.dispose();
}
