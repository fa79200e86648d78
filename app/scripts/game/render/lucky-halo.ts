/*
 * Gives a block the lucky look and takes it away again. Attaching swaps the picture on the block's
 * face and adds a glow as a child of its group; the block look remembers the face, its old picture
 * and the glow, so that detaching can undo it all. Once a frame the glow of the falling piece is
 * made to pulse. Types without a glow picture use a sprite whose picture is drawn once and shared
 * until release().
 */
import {
  AdditiveBlending,
  Mesh,
  type MeshBasicMaterial,
  type Object3D,
  type PlaneGeometry,
  Sprite,
  SpriteMaterial,
  type Texture,
} from 'three';
import type { FallingPiece } from '../piece/types';
import { createArtworkMaterial } from './artwork-material';
import { blockLook } from './block-look';
import type { TextureSlot } from './textures/block-texture-caches';

type Pictures = readonly TextureSlot[];

/** Pictures by block type are read when they are needed: they arrive while the game loads. */
export interface LuckyHaloDeps {
  document: Pick<Document, 'createElement'>;
  planeGeometry: PlaneGeometry;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  readonly blockOrientationLuckyTextures: Pictures;
  readonly blockLuckyTextures: Pictures;
  readonly blockGlowTextures: Pictures;
  current(): Pick<FallingPiece, 'obj'> | null | undefined;
}

export interface LuckyHalo {
  /** Gives a block the lucky look: the green face and a glow around it. */
  attachLuckyHalo(group: Object3D | null | undefined): Object3D | null;
  detachLuckyHalo(group: Object3D | null | undefined): void;
  /** Lets the falling piece's glow breathe. Once a frame; `now` in ms. */
  updateLuckyHalo(now: number): void;
  /** Drops the glow that blocks without a glow picture share. */
  release(): void;
}

const HALO_RENDER_ORDER = 80;
const HALO_Z = 0.12;
const SPRITE_SCALE = 1.38;
const PULSE_MS = 1550;
const SPRITE_PICTURE_SIZE = 192;
const SPRITE_STOPS = [
  [0, 'rgba(70,255,132,0.32)'],
  [0.42, 'rgba(70,255,132,0.16)'],
  [1, 'rgba(70,255,132,0)'],
] as const;

export function createLuckyHalo(deps: LuckyHaloDeps): LuckyHalo {
  // The pattern for the sprite glows, made at the first need. Blocks get clones of it, not the
  // material itself.
  let spriteMaterial: SpriteMaterial | null = null;

  function makeSpriteMaterial(): SpriteMaterial {
    const size = SPRITE_PICTURE_SIZE;
    const canvas = deps.document.createElement('canvas');
    canvas.width = size;
    canvas.height = size;
    const context = canvas.getContext('2d');
    if (context) {
      const middle = size / 2;
      // With a size of 192 the gradient runs from a radius of 30.72 to 92.16 around the middle at
      // 96. It has faded out before the edge, so the square outline of the sprite doesn't show.
      const glow = context.createRadialGradient(middle, middle, size * 0.16, middle, middle, size * 0.48);
      for (const [stop, color] of SPRITE_STOPS) glow.addColorStop(stop, color);
      context.fillStyle = glow;
      context.fillRect(0, 0, size, size);
    }
    return new SpriteMaterial({
      map: deps.textureFromCanvas(canvas),
      color: 0xffffff,
      transparent: true,
      opacity: 0.34,
      depthWrite: false,
      depthTest: false,
      blending: AdditiveBlending,
    });
  }

  function makeHalo(glowPicture: TextureSlot | undefined): Object3D {
    if (glowPicture) {
      const material = createArtworkMaterial(glowPicture, {
        transparent: true,
        opacity: 0.42,
        depthWrite: false,
        depthTest: false,
        blending: AdditiveBlending,
      });
      return new Mesh(deps.planeGeometry, material);
    }
    spriteMaterial ??= makeSpriteMaterial();
    // The clone has its own opacity, so one glow can pulse or be disposed of without touching the
    // others, while they all use the same texture.
    const sprite = new Sprite(spriteMaterial.clone());
    sprite.scale.set(SPRITE_SCALE, SPRITE_SCALE, 1);
    return sprite;
  }

  /** The depth card is passed by too: every other block would turn green with it. */
  function findFace(group: Object3D): Mesh<PlaneGeometry, MeshBasicMaterial> | undefined {
    const { depthCard } = blockLook(group);
    return group.children.find((child) => {
      const { isMesh, material } = child as Mesh<PlaneGeometry, MeshBasicMaterial>;
      return isMesh && child !== depthCard && Boolean(material?.map) && !blockLook(child).luckyHalo;
    }) as Mesh<PlaneGeometry, MeshBasicMaterial> | undefined;
  }

  function attachLuckyHalo(group: Object3D | null | undefined): Object3D | null {
    if (!group) return null;
    const look = blockLook(group);
    // A second halo would remember the lucky face as the plain one.
    if (look.luckyHalo) detachLuckyHalo(group);
    // Has to follow the detach above, which sets it to false.
    look.luckyGlow = true;
    // A block without a type looks up index -1, finds no pictures, and so gets the sprite glow
    // with its face unchanged.
    const type = look.typeIdx ?? -1;
    const face = findFace(group);
    const luckyPicture = look.orientationNotched
      ? deps.blockOrientationLuckyTextures[type]
      : deps.blockLuckyTextures[type];
    // Without a lucky picture the face stays as it is and the glow alone marks the block.
    if (face && luckyPicture) {
      look.luckyFrontMesh = face;
      look.luckyOriginalMap = face.material.map;
      face.material.map = luckyPicture;
      face.material.needsUpdate = true;
    }
    const halo = makeHalo(deps.blockGlowTextures[type]);
    halo.position.z = HALO_Z;
    halo.renderOrder = HALO_RENDER_ORDER;
    // Marks the glow itself, so that findFace doesn't take it for the face: it can be a mesh with
    // a picture too. On the group, the same field holds the glow object.
    blockLook(halo).luckyHalo = true;
    look.luckyHalo = halo;
    group.add(halo);
    return halo;
  }

  // Does no harm to a block that isn't lucky: it has no face to restore and no glow to remove.
  function detachLuckyHalo(group: Object3D | null | undefined): void {
    if (!group) return;
    const look = blockLook(group);
    look.luckyGlow = false;
    if (look.luckyFrontMesh && look.luckyOriginalMap) {
      const material = look.luckyFrontMesh.material as MeshBasicMaterial;
      material.map = look.luckyOriginalMap;
      material.needsUpdate = true;
    }
    const halo = look.luckyHalo as Mesh | Sprite | null | undefined;
    if (!halo) return;
    halo.removeFromParent();
    // Frees this block's own glow material. The texture and the plane geometry are left alone, as
    // other blocks use them.
    (halo.material as MeshBasicMaterial | SpriteMaterial).dispose();
    look.luckyHalo = null;
    look.luckyFrontMesh = null;
    look.luckyOriginalMap = null;
  }

  return {
    attachLuckyHalo,
    detachLuckyHalo,
    updateLuckyHalo(now) {
      const group = deps.current()?.obj;
      if (!group) return;
      const look = blockLook(group);
      const halo = look.luckyHalo as Mesh | Sprite | null | undefined;
      if (!look.luckyGlow || !halo) return;
      // Runs from 0 to 1 and back in 1550 ms: 0.5 at 0 ms, 1 at 387.5 ms and 0 at 1162.5 ms.
      const pulse = (Math.sin((now * 2 * Math.PI) / PULSE_MS) + 1) / 2;
      const material = halo.material as MeshBasicMaterial | SpriteMaterial;
      // A sprite swings between scales 1.24 and 1.32 and opacities 0.2 and 0.38. A plane keeps its
      // size and changes its opacity between 0.18 and 0.4. Blocks other than the falling piece
      // keep the values they had last.
      if ((halo as Sprite).isSprite) {
        const scale = 1.24 + 0.08 * pulse;
        halo.scale.set(scale, scale, 1);
        material.opacity = 0.2 + 0.18 * pulse;
      } else {
        halo.scale.set(1, 1, 1);
        material.opacity = 0.18 + 0.22 * pulse;
      }
    },
    // The texture needs its own dispose(), since that of the material doesn't free it. With the
    // field back at null, the next sprite glow draws a new picture.
    release() {
      spriteMaterial?.map?.dispose();
      spriteMaterial?.dispose();
      spriteMaterial = null;
    },
  };
}
