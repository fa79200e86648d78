/*
 * Chooses the sprite name and the rotation under which a cell or piece is sent. The cell is first
 * reduced to a block type. The name is then the picture of a hidden reward if a Sentinel is
 * active, else that of a special variant, else the type's id with prefixes for an invader, an
 * orientation and a lucky glow. The name and the rotation use the same test of orientation, so
 * they agree on whether a turn is shown.
 */
import type { BlockType, BoardCell, CellKind, SceneObject } from '../../../game/board/types';
import { blockLook } from '../../../game/render/block-look';
import {
  ANVIL_TYPE,
  BRICK_BLOCK_TYPE,
  BRICK_DAMAGED_BLOCK_TYPE,
  blockIndexToId,
  CURSED_STATUE_BLOCK_TYPE,
  ICE_TYPE,
  LAVA_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  STEEL_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
} from '../../../rules/block-table';
import { brickRewardContainerId, normalizeBrickColor } from '../../../rules/brick-colors';
import { SPRITE_PATTERN } from '../board-frame';
import { isFiniteNumber, isSafeInteger } from '../wire-values';

const UNKNOWN_SPRITE = 'unknown';
const AWAKENED_STATUE_SPRITE = 'cursed_statue_awakened';

/**
 * Kinds that settle the type by themselves. Bricks are absent because their resistance chooses
 * between two types; for other absent kinds, the type noted on the scene object decides.
 */
const TYPE_BY_KIND: Partial<Record<CellKind, BlockType>> = {
  steel: STEEL_BLOCK_TYPE,
  lava: LAVA_BLOCK_TYPE,
  woodencrate: WOODEN_CRATE_BLOCK_TYPE,
  cursed_statue: CURSED_STATUE_BLOCK_TYPE,
  steampunk_gear: STEAMPUNK_GEAR_BLOCK_TYPE,
  anvil: ANVIL_TYPE,
};

/** Besides the bricks. */
const CONTAINER_TYPES = [
  LAVA_BLOCK_TYPE,
  WOODEN_CRATE_BLOCK_TYPE,
  CURSED_STATUE_BLOCK_TYPE,
  STEAMPUNK_GEAR_BLOCK_TYPE,
  ICE_TYPE,
];

/** What decides the picture of a cell or of a piece. */
export type PicturedCell = Pick<
  BoardCell,
  | 'type'
  | 'kind'
  | 'obj'
  | 'fixed'
  | 'resistance'
  | 'brickColor'
  | 'hiddenRewardType'
  | '_rotation'
  | '_gearOrientationMarked'
  | '_gearRotationPending'
  | '_gearActive'
  | '_curseActive'
  | '_versusInvasionOwnerId'
  | '_blackHoleSegment'
>;

export interface CellSpritesDeps {
  isGearOrientableCell(cell: PicturedCell): boolean;
  /** The face, whose turn shows the orientation. */
  gearIndicatorFrontMesh(cell: PicturedCell): SceneObject | null | undefined;
}

export interface CellSprites {
  /** While a Sentinel card is active, a container shows the reward that it hides. */
  cellSpriteId(cell: PicturedCell | null | undefined, centinelCount?: number): string;
  /** In radians, with the cell's orientation. */
  cellRotationZ(cell: PicturedCell): number;
}

/**
 * A missing type and an id that the pattern refuses both give the unknown sprite, without the
 * lucky prefix even if the object glows.
 */
export function spriteId(type: BlockType | undefined, object?: SceneObject | null): string {
  const id = type === undefined ? '' : blockIndexToId(type);
  if (!SPRITE_PATTERN.test(id)) return UNKNOWN_SPRITE;
  return object && blockLook(object).luckyGlow ? `lucky:${id}` : id;
}

/**
 * The prefix goes in front of the lucky one: `invader:lucky:` and then the id.
 */
export const invasionPieceSprite = (type: BlockType | undefined, object: SceneObject): string =>
  `invader:${spriteId(type, object)}`;

/**
 * An explicit type wins over the kind, and the kind over the type on the scene object. Undefined
 * means that the cell has no picture of its own.
 */
export function cellType(cell: PicturedCell | null | undefined): BlockType | undefined {
  // A black hole is pictured once, by its core.
  if (!cell || cell._blackHoleSegment) return undefined;
  if (isSafeInteger(cell.type)) return cell.type;
  // A resistance of 1 or less means a damaged brick. A missing one parses to NaN, which fails the
  // comparison, so that brick counts as whole.
  if (cell.kind === 'brick')
    return Number.parseInt(String(cell.resistance), 10) <= 1 ? BRICK_DAMAGED_BLOCK_TYPE : BRICK_BLOCK_TYPE;
  const type = (cell.kind && TYPE_BY_KIND[cell.kind]) ?? (cell.obj && blockLook(cell.obj).typeIdx);
  return isSafeInteger(type) ? type : undefined;
}

const isBrick = (type: BlockType) => type === BRICK_BLOCK_TYPE || type === BRICK_DAMAGED_BLOCK_TYPE;
const isAwakenedStatue = (cell: PicturedCell, type: BlockType) =>
  type === CURSED_STATUE_BLOCK_TYPE && cell._curseActive;

/**
 * Null means that a cell of this type isn't shown as a container, even if it carries a reward.
 */
function containerId(cell: PicturedCell, type: BlockType): string | null {
  if (isBrick(type)) return brickRewardContainerId(cell.brickColor, type === BRICK_DAMAGED_BLOCK_TYPE);
  if (isAwakenedStatue(cell, type)) return AWAKENED_STATUE_SPRITE;
  return CONTAINER_TYPES.includes(type) ? blockIndexToId(type) : null;
}

/**
 * Null lets the caller go on to the cell's ordinary picture. The reward is tested as a number
 * because type 0 is a valid one. A wooden crate that hides a potion gives
 * `reward:woodencrate:potion`.
 */
function rewardSprite(cell: PicturedCell, type: BlockType): string | null {
  const reward = cell.hiddenRewardType;
  const container = isSafeInteger(reward) && reward >= 0 ? containerId(cell, type) : null;
  return container && `reward:${container}:${blockIndexToId(reward)}`;
}

/** Obstacles that look different from their type's picture. */
function variantSprite(cell: PicturedCell, type: BlockType): string | null {
  if (isAwakenedStatue(cell, type)) return AWAKENED_STATUE_SPRITE;
  if (type === STEAMPUNK_GEAR_BLOCK_TYPE && cell._gearActive) return 'steampunk_gear_active';
  if (!isBrick(type)) return null;
  // A brick of the default colour falls through to the plain id of its type, while a red one gets
  // `brick:red`.
  const color = normalizeBrickColor(cell.brickColor);
  return color === 'default' ? null : `${blockIndexToId(type)}:${color}`;
}

export function createCellSprites(deps: CellSpritesDeps): CellSprites {
  // A full turn counts as none: 360 % 360 is 0, so without a mark or a pending rotation the cell
  // keeps its plain sprite. A turn of 90 makes it oriented.
  const isOriented = (cell: PicturedCell) =>
    deps.isGearOrientableCell(cell) &&
    (cell._gearOrientationMarked || cell._gearRotationPending || (cell._rotation ?? 0) % 360 !== 0);

  return {
    cellSpriteId(cell, centinelCount = 0) {
      const type = cellType(cell);
      if (!cell || type === undefined) return UNKNOWN_SPRITE;
      // The reward comes first, so it also wins over an awakened statue or an active gear. A
      // special name is returned as it is, without the invader and orientation prefixes.
      const special = (centinelCount > 0 && rewardSprite(cell, type)) || variantSprite(cell, type);
      if (special) return special;
      const invader = cell._versusInvasionOwnerId ? 'invader:' : '';
      return `${invader}${isOriented(cell) ? 'oriented:' : ''}${spriteId(type, cell.obj)}`;
    },
    cellRotationZ(cell) {
      const tilt = cell.obj?.rotation.z ?? 0;
      if (!isOriented(cell)) return tilt;
      const face = deps.gearIndicatorFrontMesh(cell)?.rotation.z;
      // The face's angle is used when it is a finite number. Otherwise the stored degrees are
      // converted, so 90 adds about 1.571 to the tilt.
      return tilt + (isFiniteNumber(face) ? face : ((cell._rotation ?? 0) * Math.PI) / 180);
    },
  };
}
