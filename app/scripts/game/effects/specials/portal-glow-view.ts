/*
 * Paints one ring of coloured light onto a canvas and lays it as an additive glow behind portal
 * meshes. The first attach draws the texture and later ones reuse it, while each glow gets its own
 * material. attach stores the glow in the group's userData, where update finds it to set size and
 * opacity from the group's rotation.
 */
import { AdditiveBlending, Mesh, MeshBasicMaterial, type PlaneGeometry, type Texture } from 'three';
import type { SceneObject } from '../../board/types';
import { type CanvasMaker, createTile } from '../../render/textures/tile-canvas';

export interface PortalGlowDeps {
  document: CanvasMaker;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  getPlaneGeometry(): PlaneGeometry;
}

type PortalGlow = Mesh<PlaneGeometry, MeshBasicMaterial>;

/** The ring of light behind every portal. */
export interface PortalGlowView {
  attach(group: SceneObject, frontMesh: Mesh): PortalGlow;
  /** Call it when the portal has turned: the ring breathes once per turn. */
  update(group: SceneObject): void;
  /** Shared by every portal; null before the first. */
  texture(): Texture | null;
  /** Forgets the picture; the next portal draws it anew. */
  release(): void;
}

const SIZE = 256;
/**
 * The first and last colours match, so a conic gradient closes without a seam.
 */
const COLORS = [
  [0, '#8d35ff'],
  [0.22, '#ff4fdb'],
  [0.48, '#9a48ff'],
  [0.72, '#28c6ff'],
  [1, '#8d35ff'],
] as const;
/**
 * Offsets run from the inner radius, 0.24 of SIZE, to the outer one, 0.5. The peak at 0.64 thus
 * lies about 104 px from the middle.
 */
const RING = [
  [0, 0],
  [0.36, 0.05],
  [0.64, 0.9],
  [0.82, 0.52],
  [1, 0],
] as const;

const GLOW_Z = -0.03;
const GLOW_RENDER_ORDER = 69;

function drawRing(context: CanvasRenderingContext2D): void {
  const middle = SIZE / 2;
  const colors =
    typeof context.createConicGradient === 'function'
      ? context.createConicGradient(-Math.PI / 2, middle, middle)
      : context.createLinearGradient(0, 0, SIZE, SIZE);
  for (const [offset, color] of COLORS) colors.addColorStop(offset, color);
  context.fillStyle = colors;
  context.fillRect(0, 0, SIZE, SIZE);

  const ring = context.createRadialGradient(middle, middle, 0.24 * SIZE, middle, middle, 0.5 * SIZE);
  for (const [offset, alpha] of RING) ring.addColorStop(offset, `rgba(255,255,255,${alpha})`);
  // Keeps the painted colours only as far as the next fill is opaque, so the ring's alpha counts
  // and its white doesn't.
  context.globalCompositeOperation = 'destination-in';
  context.fillStyle = ring;
  context.fillRect(0, 0, SIZE, SIZE);
}

export function createPortalGlowView(deps: PortalGlowDeps): PortalGlowView {
  let texture: Texture | null = null;

  function ringTexture(): Texture {
    if (!texture) {
      const context = createTile(deps.document, SIZE);
      drawRing(context);
      texture = deps.textureFromCanvas(context.canvas);
    }
    return texture;
  }

  return {
    attach(group, frontMesh) {
      // One material per portal, because update changes its opacity by that portal's own rotation.
      const material = new MeshBasicMaterial({
        map: ringTexture(),
        transparent: true,
        opacity: 0.28,
        depthWrite: false,
        depthTest: false,
        blending: AdditiveBlending,
      });
      const glow: PortalGlow = new Mesh(deps.getPlaneGeometry(), material);
      glow.position.z = GLOW_Z;
      glow.scale.setScalar(1.18);
      glow.renderOrder = GLOW_RENDER_ORDER;
      // Neither depth test nor depth write applies to the glow, so draw order has to put the front
      // mesh on top.
      frontMesh.renderOrder = GLOW_RENDER_ORDER + 1;
      group.add(glow);
      group.userData.portalGlow = glow;
      return glow;
    },
    update(group) {
      const glow = group.userData.portalGlow as PortalGlow | undefined;
      if (!glow) return;
      // Maps the sine to 0..1. At rotation 0 the pulse is 0.5, giving scale 1.205 and opacity 0.3;
      // a quarter turn gives 1.27 and 0.42.
      const pulse = (Math.sin(group.rotation.z) + 1) / 2;
      glow.scale.setScalar(1.14 + 0.13 * pulse);
      glow.material.opacity = 0.18 + 0.24 * pulse;
    },
    texture: () => texture,
    release() {
      // Glows already attached keep the old picture, since their materials hold it.
      texture = null;
    },
  };
}
