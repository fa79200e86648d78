/*
 * Draws a coloured halo from a block's own picture and hangs it on the block as an extra mesh.
 * attach finds the mesh that shows the front, gets a texture through textureFor, and sets up or
 * reuses the halo kept in the object's userData. Textures are shared between blocks of one type
 * and owner, while each halo has its own material. The previews use the same textures without
 * going through attach, which is why the co-op check sits there.
 */
import {
  AdditiveBlending,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  type PlaneGeometry,
  type Texture,
} from 'three';
import { findFrontMesh } from '../../blocks/gear/front-mesh';
import { FRONT_SIDE } from '../../render/fixed-block-visuals';
import type { BlockTextureCaches } from '../../render/textures/block-texture-caches';
import type { CanvasMaker, TileImage } from '../../render/textures/tile-canvas';
import { drawOwnerHalo, HALO_SCALE } from './owner-halo';

export interface CoopOwnerGlowDeps extends Pick<BlockTextureCaches, 'blockTextures' | 'blockSymbolTextures'> {
  document: CanvasMaker;
  planeGeometry: PlaneGeometry;
  normalBlockCount: number;
  textureFromCanvas(canvas: HTMLCanvasElement): Texture;
  /** The run is co-op. */
  isActive(): boolean;
}

type Halo = Mesh<PlaneGeometry, MeshBasicMaterial>;

/** The light around a block that tells whose it is. */
export interface CoopOwnerGlow {
  /** Null outside co-op, and while the block's picture hasn't loaded. */
  attach(obj: Object3D | null | undefined, ownerIndex: number, options?: { falling?: boolean }): Halo | null;
  /** In every mode: the previews of missions draw it too. `front` lends its picture to a type that has none. */
  textureFor(typeIdx: unknown, ownerIndex: number, front?: Object3D): Texture | null;
  release(): void;
  cacheSizes(): number[];
}

/**
 * Indexed by owner. The texture caches are built from this list, so the two always have the same
 * length.
 */
const OWNER_COLORS = ['rgb(176, 76, 255)', 'rgb(69, 232, 138)'];
const LANDED_OPACITY = 0.84;
const HALO_LIFT = 0.035;
const HALO_RENDER_ORDER = 78;

/**
 * Anything but 1 counts as player 0, which keeps the index within the two colours and caches.
 */
const ownerOf = (index: number): 0 | 1 => (index === 1 ? 1 : 0);

export function createCoopOwnerGlow(deps: CoopOwnerGlowDeps): CoopOwnerGlow {
  const caches = OWNER_COLORS.map(() => new Map<number, Texture>());

  // Standard types use their symbol picture and nothing else. Other types use their block picture,
  // or failing that the one on the front mesh. A picture without width or height counts as not
  // loaded.
  function pictureOf(type: number, front?: Object3D): TileImage | null {
    const materials: Material | Material[] | null = front instanceof Mesh ? front.material : null;
    // An obstacle is a box.
    const painted = Array.isArray(materials) ? materials[FRONT_SIDE] : materials;
    const face = (painted as MeshBasicMaterial | null)?.map;
    const isStandard = type >= 0 && type < deps.normalBlockCount;
    const source = isStandard ? deps.blockSymbolTextures[type] : (deps.blockTextures[type] ?? face);
    const image = source?.image as TileImage | null | undefined;
    return image?.width && image.height ? image : null;
  }

  const textureFor: CoopOwnerGlow['textureFor'] = (typeIdx, ownerIndex, front) => {
    const owner = ownerOf(ownerIndex);
    // A type that is not an integer becomes -1, which is not a standard type, so the front can
    // lend its picture.
    const type = Number.isInteger(typeIdx) ? Number(typeIdx) : -1;
    const cached = caches[owner].get(type);
    if (cached) return cached;
    const picture = pictureOf(type, front);
    // The failure isn't cached, so a later call tries again once the picture has loaded.
    if (!picture) return null;
    const texture = deps.textureFromCanvas(drawOwnerHalo(deps.document, picture, OWNER_COLORS[owner]));
    caches[owner].set(type, texture);
    return texture;
  };

  function hangHalo(carrier: Object3D): Halo {
    // Each halo needs a material of its own, because a falling and a landed block of the same type
    // differ in opacity. Without depth test or depth write, the halo is neither hidden by blocks
    // nor hides what is drawn later.
    const material = new MeshBasicMaterial({
      transparent: true,
      depthWrite: false,
      depthTest: false,
      blending: AdditiveBlending,
      toneMapped: false,
    });
    const halo = new Mesh(deps.planeGeometry, material);
    halo.position.z = HALO_LIFT;
    halo.renderOrder = HALO_RENDER_ORDER;
    halo.userData.coopOwnerHalo = true;
    carrier.add(halo);
    return halo;
  }

  return {
    attach(obj, ownerIndex, { falling = false } = {}) {
      if (!obj || !deps.isActive()) return null;
      const { userData } = obj;
      // The halo becomes a child of the front mesh, so it follows that mesh's turns. Without such
      // a mesh the object itself carries it.
      const carrier: Object3D = findFrontMesh(obj) ?? obj;
      const texture = textureFor(userData.typeIdx, ownerIndex, carrier);
      if (!texture) return null;
      // A second call reuses the mesh. A piece that lands thus goes from opacity 1 to 0.84 on the
      // same halo instead of gaining another.
      userData.coopOwnerHalo ??= hangHalo(carrier);
      userData.coopOwnerIndex = ownerOf(ownerIndex);
      const halo: Halo = userData.coopOwnerHalo;
      halo.material.map = texture;
      // The material starts without a map, and three.js has to rebuild its shader when one is
      // added.
      halo.material.needsUpdate = true;
      halo.material.opacity = falling ? 1 : LANDED_OPACITY;
      halo.scale.setScalar(HALO_SCALE);
      return halo;
    },
    textureFor,
    release() {
      for (const cache of caches) {
        // Disposing and clearing belong together: a texture left in the cache would be handed out
        // again after its release.
        for (const texture of cache.values()) texture.dispose();
        cache.clear();
      }
    },
    cacheSizes: () => caches.map(({ size }) => size),
  };
}
