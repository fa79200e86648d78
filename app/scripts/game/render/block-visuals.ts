/*
 * Builds the three.js groups for blocks on the board and for the faint preview of the landing
 * place. A type takes one of three ways: fixed obstacles come from a supplied factory, special and
 * hazard types become a flat picture, and the rest get a face with a depth card behind it. Groups
 * built here leave their type, face and any depth card in the record that `blockLook` gives for
 * them, and the ghost code and the tilt code find the parts there. The lucky halo's methods are
 * handed on in the same returned object.
 */
import { Group, type Material, Mesh, type MeshBasicMaterial, type Object3D } from 'three';
import type { BlockDef } from '../../rules/block-data';
import { BOARD_FLIP_TYPE, PORTAL_TYPE } from '../../rules/block-table';
import type { BlockType } from '../board/types';
import { createArtworkMaterial } from './artwork-material';
import { blockLook } from './block-look';
import { attachBoardFlipClock, type BoardFlipClockDeps } from './board-flip-clock';
import { createLuckyHalo, type LuckyHalo, type LuckyHaloDeps } from './lucky-halo';
import type { TextureSlot } from './textures/block-texture-caches';

/** What a fixed obstacle's look depends on beside its type. */
export interface BlockGroupDetails {
  brickColor?: string | null;
}

export interface BlockVisualsDeps extends LuckyHaloDeps, BoardFlipClockDeps {
  document: LuckyHaloDeps['document'] & BoardFlipClockDeps['document'];
  /**
   * One material shared by the depth cards of all standard blocks, so changing it in place changes
   * them all.
   */
  depthCardMaterial: Material;
  /**
   * Indexed by block type. A type without an entry is still drawn, as a standard block in
   * `UNKNOWN_BLOCK_COLOR` when it has no picture either.
   */
  BLOCK_DEFS: readonly BlockDef[];
  /** The face of each type; read whenever a block is made. */
  readonly blockTextures: readonly TextureSlot[];
  isFixedEditorBlockType(type: BlockType): boolean;
  createFixedObstacleGroup(type: BlockType, details?: BlockGroupDetails): Object3D;
  attachPortalGlow(group: Object3D, front: Mesh): void;
  enableFade(object: Object3D): void;
}

/** New groups stand at the origin, outside the scene: place them with `cellPos`, then `applyPosTilt`. */
export interface BlockVisuals extends LuckyHalo {
  createBlockGroup(type: BlockType, details?: BlockGroupDetails): Object3D;
  /** The translucent preview of where the falling piece will land. */
  createGhostGroup(type: BlockType, details?: BlockGroupDetails): Object3D;
}

const UNKNOWN_BLOCK_COLOR = 0x9ea8b4;
const DEPTH_CARD_Z = -0.05;
/** The board flip picture has a margin around it. */
const BOARD_FLIP_SCALE = 1.2;
const GHOST_SPECIAL_OPACITY = 0.13;
const GHOST_FACE_OPACITY = 0.28;
const GHOST_DEPTH_OPACITY = 0.58;

export function createBlockVisuals(deps: BlockVisualsDeps): BlockVisuals {
  const { planeGeometry } = deps;
  const halo = createLuckyHalo(deps);

  const isFlatPicture = (def: BlockDef | undefined) => Boolean(def?.special || def?.hazard);

  function newGroup(type: BlockType, faceMaterial: MeshBasicMaterial): { group: Group; face: Mesh } {
    const group = new Group();
    const face = new Mesh(planeGeometry, faceMaterial);
    const look = blockLook(group);
    look.typeIdx = type;
    look.blockFrontMesh = face;
    group.add(face);
    return { group, face };
  }

  function createSpecialGroup(type: BlockType, def: BlockDef): Group {
    const picture = deps.blockTextures[type];
    // Without a picture the block falls back to a plain square in its own colour, or white. With
    // one, depth writes are off so that the clear parts of the picture don't hide things drawn
    // later behind them.
    const material = picture
      ? createArtworkMaterial(picture, { transparent: true, depthWrite: false })
      : createArtworkMaterial(null, { color: def.color ?? 0xffffff });
    const { group, face } = newGroup(type, material);
    if (type === BOARD_FLIP_TYPE) {
      face.scale.set(BOARD_FLIP_SCALE, BOARD_FLIP_SCALE, 1);
      // The clock has a mesh of its own, so it needs the same scale as the face for its digits to
      // stay in place on the enlarged picture.
      attachBoardFlipClock(group, BOARD_FLIP_SCALE, deps);
    }
    if (type === PORTAL_TYPE) deps.attachPortalGlow(group, face);
    return group;
  }

  function createStandardGroup(type: BlockType, def: BlockDef | undefined): Group {
    const picture = deps.blockTextures[type];
    // Pixels with an alpha below 0.1 are discarded and so write no depth, which keeps the card
    // behind visible through the gaps.
    const material = picture
      ? createArtworkMaterial(picture, { transparent: true, alphaTest: 0.1 })
      : createArtworkMaterial(null, { color: def?.color ?? UNKNOWN_BLOCK_COLOR });
    const { group } = newGroup(type, material);
    const depthCard = new Mesh(planeGeometry, deps.depthCardMaterial);
    depthCard.position.z = DEPTH_CARD_Z;
    blockLook(group).depthCard = depthCard;
    group.add(depthCard);
    return group;
  }

  function createBlockGroup(type: BlockType, details: BlockGroupDetails = {}): Object3D {
    if (deps.isFixedEditorBlockType(type)) {
      const group = deps.createFixedObstacleGroup(type, details);
      // The other two ways record the type in `newGroup`; a group from the factory gets it here.
      blockLook(group).typeIdx = type;
      return group;
    }
    const def = deps.BLOCK_DEFS[type];
    return def && isFlatPicture(def) ? createSpecialGroup(type, def) : createStandardGroup(type, def);
  }

  function createGhostGroup(type: BlockType, details: BlockGroupDetails = {}): Object3D {
    const def = deps.BLOCK_DEFS[type];
    if (def && isFlatPicture(def)) {
      const picture = deps.blockTextures[type];
      const material = createArtworkMaterial(picture, {
        ...(picture ? { depthWrite: false } : { color: def.color ?? 0xffffff }),
        transparent: true,
        opacity: GHOST_SPECIAL_OPACITY,
      });
      // A flat ghost is the picture alone, with neither the running clock nor the portal glow that
      // `createSpecialGroup` adds.
      return newGroup(type, material).group;
    }

    const group = createBlockGroup(type, details);
    const { depthCard } = blockLook(group);
    group.traverse((part) => {
      const mesh = part as Mesh;
      if (!mesh.isMesh) return;
      // A group without a depth card has `undefined` here, so each of its meshes gets the face's
      // opacity.
      const opacity = mesh === depthCard ? GHOST_DEPTH_OPACITY : GHOST_FACE_OPACITY;
      // The opacity goes on a clone because the card's material is shared: set on the original,
      // 0.58 would show on the real blocks too.
      const ownCopy = (material: Material) => {
        const copy = material.clone();
        copy.opacity = opacity;
        return copy;
      };
      // A mesh may hold one material or a list; the same form is kept, since geometry groups pick
      // from a list by index.
      mesh.material = Array.isArray(mesh.material) ? mesh.material.map(ownCopy) : ownCopy(mesh.material);
      mesh.renderOrder = 0;
    });
    // Called last, when the group already holds its own material copies.
    deps.enableFade(group);
    return group;
  }

  return { createBlockGroup, createGhostGroup, ...halo };
}
