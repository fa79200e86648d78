/*
 * Reddens the materials under one scene object and lays an additive glow over its meshes. Creating
 * the tint records the cold colours and adds the glows; `show` then mixes from those records, and
 * `release` writes them back and takes the glows away. The tint must therefore be created while
 * the materials still have their own colours, and a block that heats up again after `release`
 * needs a new one.
 */
import { AdditiveBlending, Color, type Material, Mesh, type MeshBasicMaterial, type Texture } from 'three';
import type { SceneObject } from '../../board/types';
import { createArtworkMaterial } from '../../render/artwork-material';
import { blockLook } from '../../render/block-look';

const HOT = new Color(0xff2a12);
const HOT_EMISSIVE = new Color(0xff2600);
const BLACK = new Color(0x000000);
const OVERLAY_Z = 0.035;
const SHOWN_OPACITY = 0.01;

/** A material as it was before the heat. */
interface ColdMaterial {
  material: Material & { color?: Color; emissive?: Color; emissiveIntensity?: number };
  color?: Color;
  emissive?: Color;
  emissiveIntensity?: number;
}

interface Overlay {
  face: Mesh;
  glow: Mesh;
  material: MeshBasicMaterial;
}

/** The faces of a heated block turn red and glow. */
export interface LavaHeatTint {
  /** From 0, cold, to 1. */
  show(live: number): void;
  /** Gives every material its own colours back. */
  release(): void;
}

const materialsOf = ({ material }: Mesh): Material[] => (Array.isArray(material) ? material : [material]);

const pictureOf = (mesh: Mesh): Texture | null =>
  (materialsOf(mesh)[0] as MeshBasicMaterial | undefined)?.map ?? null;

function coldMaterial(material: ColdMaterial['material']): ColdMaterial {
  return {
    material,
    color: material.color?.clone(),
    emissive: material.emissive?.clone(),
    emissiveIntensity: material.emissiveIntensity,
  };
}

function createOverlay(face: Mesh): Overlay {
  const material = createArtworkMaterial(pictureOf(face), {
    color: HOT,
    transparent: true,
    opacity: 0,
    alphaTest: 0.04,
    depthWrite: false,
    depthTest: false,
    blending: AdditiveBlending,
  });
  // The glow borrows the geometry of the face, so `release` disposes its material alone. As a
  // sibling of the face it can copy the local transform as it is.
  const glow = new Mesh(face.geometry, material);
  glow.renderOrder = face.renderOrder;
  glow.userData.lavaHeatTintOverlay = true;
  face.parent?.add(glow);
  return { face, glow, material };
}

/** The face turns, sways toward black holes and changes its picture; its glow stays on it. */
function followFace({ face, glow, material }: Overlay): void {
  glow.position.copy(face.position);
  glow.position.z += OVERLAY_Z;
  glow.quaternion.copy(face.quaternion);
  glow.scale.copy(face.scale);
  const picture = pictureOf(face);
  if (material.map === picture) return;
  material.map = picture;
  // Going from no picture to a picture changes the shader, so the material has to be rebuilt.
  material.needsUpdate = true;
}

export function createLavaHeatTint(obj: SceneObject): LavaHeatTint {
  const faces: Mesh[] = [];
  // All blocks share the material of their depth card: it must never turn red.
  const { depthCard } = blockLook(obj);
  obj.traverse((part) => {
    const mesh = part as Mesh;
    // The mark on a glow keeps it from being taken for a face if a tint is made while another
    // one's glows still hang there.
    if (mesh.isMesh && mesh !== depthCard && !mesh.userData.lavaHeatTintOverlay) faces.push(mesh);
  });
  // Cloned before `show` changes anything, so two faces that share a material record the same cold
  // colours.
  const cold = faces.flatMap(materialsOf).map(coldMaterial);
  const overlays = faces.map(createOverlay);

  return {
    show(live) {
      for (const { material, color, emissive, emissiveIntensity = 0 } of cold) {
        // Mixing starts from the cold colour on each call, so frames do not add up. At `live` 0.5
        // the colour goes 0.04 + 0.23 = 0.27 of the way to hot; at 0 a trace of red remains.
        if (color) material.color?.copy(color).lerp(HOT, 0.04 + 0.46 * live);
        if (!material.emissive) continue;
        material.emissive.copy(emissive ?? BLACK).lerp(HOT_EMISSIVE, 0.16 + 0.58 * live);
        material.emissiveIntensity = emissiveIntensity + 0.05 + 0.72 * live;
      }
      const opacity = 0.035 + 0.34 * live;
      for (const overlay of overlays) {
        followFace(overlay);
        overlay.material.opacity = opacity;
        overlay.glow.visible = overlay.face.visible && opacity > SHOWN_OPACITY;
      }
    },
    release() {
      for (const { material, color, emissive, emissiveIntensity } of cold) {
        if (color) material.color?.copy(color);
        if (emissive) material.emissive?.copy(emissive);
        if (emissiveIntensity !== undefined) material.emissiveIntensity = emissiveIntensity;
      }
      for (const { glow, material } of overlays) {
        glow.removeFromParent();
        material.dispose();
      }
    },
  };
}
