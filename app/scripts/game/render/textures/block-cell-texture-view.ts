/*
 * Puts a given picture on the meshes of one cell, or the cell's own look when none is given. `set`
 * picks one of four ways by type and kind: mystery block, gear, ice, or a box for the rest. Each
 * finds the mesh, settles on a picture, writes it to the materials and notes picture and mesh on
 * the cell. Except for gears, a call whose picture and mesh match that note does nothing. The view
 * keeps no state of its own: it lies on the cell and on the look of its object.
 */
import { type Material, Mesh, type MeshBasicMaterial, type Object3D, type PlaneGeometry } from 'three';
import type { BlockType, BoardCell, SceneObject } from '../../board/types';
import { createArtworkMaterial } from '../artwork-material';
import { blockLook } from '../block-look';
import type { TextureSlot } from './block-texture-caches';

type Picture = TextureSlot | undefined;

/** A cell of the board, or the falling piece. */
export type FacedCell = { obj: SceneObject } & Partial<
  Pick<
    BoardCell,
    | 'type'
    | 'kind'
    | 'resistance'
    | 'brickColor'
    | 'hiddenRewardType'
    | '_gearActive'
    | '_curseActive'
    | '_brickTexture'
    | '_brickTextureMesh'
  >
>;

/** The pictures are read at every call. */
export interface BlockCellTextureViewDeps {
  planeGeometry: PlaneGeometry;
  mysteryType: BlockType;
  iceType: BlockType;
  readonly blockTextures: readonly TextureSlot[];
  readonly hiddenRewardGearObjectTextures: Readonly<Record<number, Picture>>;
  readonly steampunkGearTexture: Picture;
  readonly steampunkGearActiveTexture: Picture;
  readonly lavaTexture: Picture;
  readonly woodenCrateTexture: Picture;
  readonly cursedStatueTexture: Picture;
  readonly cursedStatueAwakenedTexture: Picture;
  brickTextureForColor(color: string | undefined, damaged: boolean): Picture;
}

export interface BlockCellTextureView {
  /** Shows the picture on a container's or mystery block's faces; without one, the cell's own look. */
  set(cell: FacedCell, picture?: Picture): void;
}

/** Every side of a box but its top, which keeps the picture that it was made with. */
const CHANGING_SIDES = [0, 1, 3, 4, 5];
/**
 * Lower render orders are drawn first. Among transparent objects the reward at 69 is therefore
 * painted before the gear at 70, which covers it wherever the gear's picture isn't see-through.
 */
const GEAR_RENDER_ORDER = 70;
const REWARD_RENDER_ORDER = 69;
const REWARD_Z = -0.01;

const isPainted = (child: Object3D): child is Mesh =>
  (child as Mesh).isMesh && Boolean((child as Mesh).material);
/**
 * Here an array of materials is what tells a box from a plane.
 */
const isPaintedBox = (child: Object3D): child is Mesh => isPainted(child) && Array.isArray(child.material);

export function createBlockCellTextureView(deps: BlockCellTextureViewDeps): BlockCellTextureView {
  // Without a picture the map is cleared, and without an `alphaTest` the material keeps the one it
  // has. The update flag is needed because gaining or losing a map, or a first alpha test, changes
  // the shader program.
  function show(material: Material | undefined, picture: Picture, alphaTest?: number): void {
    if (!material) return;
    (material as MeshBasicMaterial).map = picture ?? null;
    if (alphaTest !== undefined) material.alphaTest = alphaTest;
    material.needsUpdate = true;
  }

  // Both have to match: a cell that got a new object may still remember the right picture, but for
  // a mesh that is gone. A map changed elsewhere goes unnoticed unless these fields change too.
  const alreadyShows = (cell: FacedCell, mesh: Mesh, picture: Picture) =>
    cell._brickTexture === picture && cell._brickTextureMesh === mesh;

  function remember(cell: FacedCell, mesh: Mesh, picture: Picture): void {
    cell._brickTexture = picture;
    cell._brickTextureMesh = mesh;
  }

  function faceMaterials(mesh: Mesh): Material[] {
    return Array.isArray(mesh.material) ? mesh.material : [mesh.material];
  }

  function setMystery(cell: FacedCell, given: Picture): void {
    const mesh = blockLook(cell.obj).blockFrontMesh ?? cell.obj.children.find(isPainted);
    const picture = given ?? deps.blockTextures[deps.mysteryType];
    // While the picture hasn't loaded, the mesh stays as it is and nothing is remembered, so a
    // later call tries again.
    if (!mesh || !picture || alreadyShows(cell, mesh, picture)) return;
    for (const material of faceMaterials(mesh)) {
      show(material, picture);
      material.transparent = true;
      material.depthWrite = false;
    }
    remember(cell, mesh, picture);
  }

  function setIce(cell: FacedCell, given: Picture): void {
    const mesh = cell.obj.children.find(isPainted);
    const picture = given ?? deps.blockTextures[deps.iceType];
    if (!mesh || !picture || alreadyShows(cell, mesh, picture)) return;
    for (const material of faceMaterials(mesh)) {
      // Drops pixels with an alpha below 0.1, so they leave no mark in the depth buffer either.
      show(material, picture, 0.1);
      material.transparent = true;
    }
    remember(cell, mesh, picture);
  }

  function setRewardBehindGear(cell: FacedCell, revealed: boolean): void {
    const look = blockLook(cell.obj);
    const type = cell.hiddenRewardType;
    // Without a whole-number type the lookup uses -1. A lookup that finds nothing has the same
    // effect as a gear that isn't revealed: the plane goes.
    const reward = revealed
      ? deps.hiddenRewardGearObjectTextures[Number.isInteger(type) ? (type as BlockType) : -1]
      : null;
    let plane = look.hiddenRewardObjectMesh;
    if (!reward) {
      if (!plane) return;
      plane.removeFromParent();
      // Only the material belongs to this plane. The geometry is shared and the texture comes from
      // the caches, so neither is disposed of here.
      for (const material of faceMaterials(plane)) material.dispose();
      // Forgetting the plane makes the next reveal build a new one instead of using a disposed
      // material.
      delete look.hiddenRewardObjectMesh;
      return;
    }
    if (plane) {
      show(faceMaterials(plane)[0], reward);
    } else {
      // With depth test and depth writing off, the depth buffer has no say, and the render order
      // decides what covers the plane.
      const material = createArtworkMaterial(reward, {
        transparent: true,
        depthWrite: false,
        depthTest: false,
      });
      plane = new Mesh(deps.planeGeometry, material);
      plane.position.z = REWARD_Z;
      plane.renderOrder = REWARD_RENDER_ORDER;
      plane.userData.hiddenRewardObject = true;
      look.hiddenRewardObjectMesh = plane;
      cell.obj.add(plane);
    }
    plane.visible = true;
  }

  // Has no early return for a remembered picture, so each call also brings the reward plane up to
  // date. If no gear picture has loaded, the map is cleared.
  function setGear(cell: FacedCell, given: Picture): void {
    // Looking for a box here keeps the reward plane, a child with a single material, from being
    // taken for the gear.
    const mesh = blockLook(cell.obj).brickMesh ?? cell.obj.children.find(isPaintedBox);
    if (!mesh) return;
    // An active gear shows the ordinary picture until the active one is there.
    const own = (cell._gearActive && deps.steampunkGearActiveTexture) || deps.steampunkGearTexture;
    const picture = given ?? own;
    for (const material of faceMaterials(mesh)) show(material, picture);
    mesh.renderOrder = GEAR_RENDER_ORDER;
    setRewardBehindGear(cell, Boolean(given));
    remember(cell, mesh, picture);
  }

  function ownBoxPicture(cell: FacedCell): Picture {
    switch (cell.kind) {
      case 'lava':
        return deps.lavaTexture;
      case 'woodencrate':
        return deps.woodenCrateTexture;
      case 'cursed_statue':
        return (cell._curseActive && deps.cursedStatueAwakenedTexture) || deps.cursedStatueTexture;
      default: {
        // A resistance that isn't a number counts as 2. So 1 gives the damaged brick, while 2, 3
        // or a missing value gives the whole one.
        const hitsLeft = Number.parseInt(String(cell.resistance), 10) || 2;
        return deps.brickTextureForColor(cell.brickColor, hitsLeft <= 1);
      }
    }
  }

  function setBox(cell: FacedCell, given: Picture): void {
    const mesh = blockLook(cell.obj).brickMesh ?? cell.obj.children.find(isPaintedBox);
    // The sides are addressed by index below, which needs one material per side.
    if (!mesh || !Array.isArray(mesh.material)) return;
    const picture = given ?? ownBoxPicture(cell);
    if (!picture || alreadyShows(cell, mesh, picture)) return;
    for (const side of CHANGING_SIDES) show(mesh.material[side], picture, 0.1);
    remember(cell, mesh, picture);
  }

  return {
    set(cell, picture) {
      if (!cell?.obj) return;
      // The type is asked before the kind, so a mystery block is treated as one whatever its kind.
      if (cell.type === deps.mysteryType) setMystery(cell, picture);
      else if (cell.kind === 'steampunk_gear') setGear(cell, picture);
      else if (cell.type === deps.iceType) setIce(cell, picture);
      else setBox(cell, picture);
    },
  };
}
