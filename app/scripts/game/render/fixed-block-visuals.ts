/*
 * Builds the three.js objects for the obstacles of the board. The box-shaped ones share one
 * builder, which makes a material for each side, adds a depth card where one is given, and notes
 * the parts in the group's block look, where other code can find them. The gear is a single flat
 * plane, and the black hole comes from a maker handed in. An obstacle made before its picture has
 * arrived gets plain colours, and nothing here goes back to change it afterwards.
 */
import {
  type BoxGeometry,
  Group,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  type PlaneGeometry,
} from 'three';
import { BRICK_BLOCK_TYPE } from '../../rules/block-table';
import { normalizeBrickColor } from '../../rules/brick-colors';
import type { BlockType } from '../board/types';
import { createArtworkMaterial } from './artwork-material';
import { blockLook } from './block-look';
import type { BlockMaterials } from './block-materials';
import type { BlockGroupDetails } from './block-visuals';
import type { TextureSlot } from './textures/block-texture-caches';
import type { GameplayTextureReferences } from './textures/gameplay-texture-references';

/** The obstacles' artwork; read whenever an obstacle is made, since it arrives while the game loads. */
export type FixedBlockPictures = Readonly<
  Pick<
    GameplayTextureReferences,
    | 'brick'
    | 'brickDamaged'
    | 'brickColors'
    | 'brickDamagedColors'
    | 'steel'
    | 'lava'
    | 'woodenCrate'
    | 'cursedStatue'
    | 'steampunkGear'
  >
>;

export interface FixedBlockVisualsDeps {
  boxGeometry: BoxGeometry;
  planeGeometry: PlaneGeometry;
  materials: Pick<
    BlockMaterials,
    | 'brickDepthCardMaterialFor'
    | 'steelDepthCardMaterial'
    | 'woodenCrateDepthCardMaterial'
    | 'cursedStatueDepthCardMaterial'
  >;
  /**
   * The ids are keys of one lookup table, so they must differ: of two equal ones the later entry
   * would win. The whole brick is missing here because its id is the constant BRICK_BLOCK_TYPE.
   */
  types: {
    brickDamaged: BlockType;
    steel: BlockType;
    lava: BlockType;
    woodenCrate: BlockType;
    cursedStatue: BlockType;
    steampunkGear: BlockType;
    blackHole: BlockType;
  };
  /**
   * Taken from the deps once and later called as a bare function, so it must not rely on `this`.
   */
  createBlackHoleGroup(): Object3D;
  readonly pictures: FixedBlockPictures;
}

export interface FixedBlockVisuals {
  createFixedBrickGroup(options?: BlockGroupDetails): Object3D;
  createFixedBrickDamagedGroup(options?: BlockGroupDetails): Object3D;
  createFixedSteelGroup(): Object3D;
  createFixedLavaGroup(): Object3D;
  createFixedWoodenCrateGroup(): Object3D;
  createFixedCursedStatueGroup(): Object3D;
  createFixedSteampunkGearGroup(): Object3D;
  /** Any obstacle by its id; an unknown one is a brick. */
  createFixedObstacleGroup(type: BlockType, options?: BlockGroupDetails): Object3D;
}

/**
 * Describes the five sides that take light. The front is not among them: it gets an artwork
 * material of its own in boxMaterials.
 */
interface BoxLook {
  /** Tints of the right, left, top, bottom and back side. */
  sides: readonly [number, number, number, number, number];
  /** How the lit sides take the light, with the picture on them and without. */
  pictured: MeshStandardMaterialParameters;
  /**
   * Needs no alphaTest, since without a picture there are no transparent pixels to drop.
   */
  plain: MeshStandardMaterialParameters;
}

const BRICK: BoxLook = {
  sides: [0x4a535d, 0x737d87, 0x9aa3ab, 0x343c45, 0x5a646e],
  pictured: { roughness: 0.7, metalness: 0.03, alphaTest: 0.1 },
  plain: { roughness: 0.72, metalness: 0.03 },
};
const BRICK_DAMAGED: BoxLook = {
  sides: [0x3a4249, 0x636c74, 0x7a8289, 0x242c33, 0x4a535c],
  pictured: { roughness: 0.85, metalness: 0.02, alphaTest: 0.1 },
  plain: { roughness: 0.87, metalness: 0.02 },
};
/**
 * The one look whose pictured sides have no alphaTest, so transparent pixels in the steel picture
 * would not be cut out of them.
 */
const STEEL: BoxLook = {
  sides: [0x5a6370, 0x8e9ba8, 0xb0bcc8, 0x3e4850, 0x6a7580],
  pictured: { roughness: 0.4, metalness: 0.55 },
  plain: { roughness: 0.42, metalness: 0.55 },
};
/**
 * Part of both lava looks, so the sides have the same glow of their own whether or not the picture
 * was there in time.
 */
const EMBERS = { emissive: 0x2a0500, emissiveIntensity: 0.22 };
const LAVA: BoxLook = {
  sides: [0x6e2514, 0xc7481d, 0xff8a2a, 0x40130b, 0x8a2d17],
  pictured: { roughness: 0.55, metalness: 0.08, alphaTest: 0.1, ...EMBERS },
  plain: { roughness: 0.58, metalness: 0.06, ...EMBERS },
};
const WOODEN_CRATE: BoxLook = {
  sides: [0x70421f, 0xa96832, 0xc88945, 0x4c2a14, 0x8b5428],
  pictured: { roughness: 0.68, metalness: 0.02, alphaTest: 0.1 },
  plain: { roughness: 0.7, metalness: 0.02 },
};
const OLD_GOLD = { emissive: 0x1c140b, emissiveIntensity: 0.1 };
const CURSED_STATUE: BoxLook = {
  sides: [0x665033, 0x846b45, 0xa98a59, 0x443522, 0x715a3a],
  pictured: { roughness: 0.72, metalness: 0.06, alphaTest: 0.1, ...OLD_GOLD },
  plain: { roughness: 0.74, metalness: 0.05, ...OLD_GOLD },
};

/** Where the side that faces the player stands among a box's materials. */
export const FRONT_SIDE = 4;

const GEAR_COLOR = 0x9a8a60;
/**
 * Slightly farther from the camera than the middle of the group, as the camera looks down the z
 * axis from the positive side.
 */
const DEPTH_CARD_Z = -0.05;
/**
 * Below the default of 0, so three.js puts the card ahead of the other meshes in the list it is
 * sorted with.
 */
const DEPTH_CARD_RENDER_ORDER = -10;

export function createFixedBlockVisuals(deps: FixedBlockVisualsDeps): FixedBlockVisuals {
  const { materials, types } = deps;

  /** In the box's own order: right, left, top, bottom, front, back. */
  function boxMaterials({ sides, pictured, plain }: BoxLook, picture: TextureSlot): Material[] {
    // These are new for each box, so a change to one box's sides leaves the others alone. The name
    // hides the outer `materials`, which holds the depth cards.
    const materials: Material[] = sides.map((color) => {
      const side = new MeshStandardMaterial(
        picture ? { color, map: picture, ...pictured } : { color, ...plain },
      );
      // The camera looks straight at the front. Drawn all the same, the sides cost five calls a box.
      side.visible = false;
      return side;
    });
    // The picture's pixels with an alpha below 0.1 are dropped altogether. Without a picture the
    // front is plain white, whatever the tints of the sides.
    const front = picture
      ? createArtworkMaterial(picture, { transparent: true, alphaTest: 0.1 })
      : createArtworkMaterial(null, { color: 0xffffff });
    // `sides` has no front, so its back stands at index 4. Putting the front in there moves the
    // back to 5, which gives the six materials in the order the box geometry expects. With four or
    // six tints in `sides`, the pictures would land on the wrong faces.
    materials.splice(FRONT_SIDE, 0, front);
    return materials;
  }

  // The type is noted on the group itself, because later steps such as the lucky halo choose their
  // pictures by it.
  function newGroup(type: BlockType): Group {
    const group = new Group();
    blockLook(group).typeIdx = type;
    return group;
  }

  // The geometries come from the deps and are shared by all the boxes, so a single block must not
  // change or dispose of them. A null depth card material, as lava passes, leaves the card out and
  // `depthCard` unset.
  function boxGroup(
    type: BlockType,
    look: BoxLook,
    picture: TextureSlot,
    depthCardMaterial: Material | null,
  ): Group {
    const group = newGroup(type);
    const box = new Mesh(deps.boxGeometry, boxMaterials(look, picture));
    group.add(box);
    blockLook(group).brickMesh = box;
    if (depthCardMaterial) {
      const depthCard = new Mesh(deps.planeGeometry, depthCardMaterial);
      depthCard.position.z = DEPTH_CARD_Z;
      depthCard.renderOrder = DEPTH_CARD_RENDER_ORDER;
      blockLook(group).depthCard = depthCard;
      group.add(depthCard);
    }
    return group;
  }

  // A colour without a picture of its own falls back to the common brick picture, and if that is
  // missing too, to the plain look. The depth card gets the colour as it came, not the normalized
  // one.
  function createFixedBrickGroup({ brickColor }: BlockGroupDetails = {}): Object3D {
    const { brick, brickColors } = deps.pictures;
    return boxGroup(
      BRICK_BLOCK_TYPE,
      BRICK,
      brickColors[normalizeBrickColor(brickColor)] ?? brick,
      materials.brickDepthCardMaterialFor(brickColor),
    );
  }

  // Falls back to the common damaged picture, not to the whole brick of the same colour, so the
  // damage stays visible. The `true` asks for the damaged version of the depth card.
  function createFixedBrickDamagedGroup({ brickColor }: BlockGroupDetails = {}): Object3D {
    const { brickDamaged, brickDamagedColors } = deps.pictures;
    return boxGroup(
      types.brickDamaged,
      BRICK_DAMAGED,
      brickDamagedColors[normalizeBrickColor(brickColor)] ?? brickDamaged,
      materials.brickDepthCardMaterialFor(brickColor, true),
    );
  }

  function createFixedSteelGroup(): Object3D {
    const group = boxGroup(types.steel, STEEL, deps.pictures.steel, materials.steelDepthCardMaterial);
    // Steel hides nothing, so nobody changes its picture.
    delete blockLook(group).brickMesh;
    return group;
  }

  const createFixedLavaGroup = () => boxGroup(types.lava, LAVA, deps.pictures.lava, null);

  const createFixedWoodenCrateGroup = () =>
    boxGroup(
      types.woodenCrate,
      WOODEN_CRATE,
      deps.pictures.woodenCrate,
      materials.woodenCrateDepthCardMaterial,
    );

  const createFixedCursedStatueGroup = () =>
    boxGroup(
      types.cursedStatue,
      CURSED_STATUE,
      deps.pictures.cursedStatue,
      materials.cursedStatueDepthCardMaterial,
    );

  // A flat plane without sides or a depth card. Its `brickMesh` therefore carries one material
  // instead of a list of six, and FRONT_SIDE does not apply to it. With a picture it writes no
  // depth, so the empty corners of the plane don't hide what is drawn after it.
  function createFixedSteampunkGearGroup(): Object3D {
    const picture = deps.pictures.steampunkGear;
    const material = picture
      ? createArtworkMaterial(picture, { transparent: true, depthWrite: false })
      : createArtworkMaterial(null, { color: GEAR_COLOR });
    const group = newGroup(types.steampunkGear);
    const gear = new Mesh(deps.planeGeometry, material);
    group.add(gear);
    blockLook(group).brickMesh = gear;
    return group;
  }

  // Holds the makers that take no options. The two bricks are left out because they need the
  // colour.
  const plainMakers = new Map<BlockType, () => Object3D>([
    [types.blackHole, deps.createBlackHoleGroup],
    [types.steel, createFixedSteelGroup],
    [types.lava, createFixedLavaGroup],
    [types.woodenCrate, createFixedWoodenCrateGroup],
    [types.cursedStatue, createFixedCursedStatueGroup],
    [types.steampunkGear, createFixedSteampunkGearGroup],
  ]);

  return {
    createFixedBrickGroup,
    createFixedBrickDamagedGroup,
    createFixedSteelGroup,
    createFixedLavaGroup,
    createFixedWoodenCrateGroup,
    createFixedCursedStatueGroup,
    createFixedSteampunkGearGroup,
    // An id that is neither in the table nor the damaged brick ends up as a whole brick, and its
    // group then carries BRICK_BLOCK_TYPE instead of the id that was asked for. The options reach
    // the bricks alone.
    createFixedObstacleGroup(type, options = {}) {
      const make = plainMakers.get(type);
      if (make) return make();
      return type === types.brickDamaged
        ? createFixedBrickDamagedGroup(options)
        : createFixedBrickGroup(options);
    },
  };
}
