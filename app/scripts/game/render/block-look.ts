import type { Mesh, Object3D, Texture } from 'three';
import type { BlockType } from '../board/types';

/** What a block's scene group carries in its user data. Other views hang fields of their own beside these. */
export interface BlockLook {
  typeIdx?: BlockType;
  /** The face. A block's orientation is this mesh's turn about z. */
  blockFrontMesh?: Mesh | null;
  /** The dark plane behind the face that stands for the block's thickness. */
  depthCard?: Mesh | null;
  /** The box or plane whose pictures a fixed obstacle changes. */
  brickMesh?: Mesh | null;
  /** A reward seen through the opening of a steampunk gear. */
  hiddenRewardObjectMesh?: Mesh | null;

  luckyGlow?: boolean;
  /** The halo on a group; `true` on the halo itself, so that searches for the face pass it by. */
  luckyHalo?: Object3D | true | null;
  luckyFrontMesh?: Mesh | null;
  /** The picture to put back when the luck ends. */
  luckyOriginalMap?: Texture | null;
  /** The face shows the notch of a turned block. */
  orientationNotched?: boolean;

  boardFlipRemainingMs?: number;
  /** Redraws the clock face of a board flip block. */
  updateBoardFlipClock?: (remainingMs: number) => void;
}

/** The typed view of an object's user data; never a copy. */
export const blockLook = (object: Object3D): BlockLook => object.userData as BlockLook;
