import {
  blockIdToIndex,
  isHourglassType,
  isValidMysteryTarget,
  SECRET_GOGGLES_TYPE,
} from '../../../rules/block-table';
import type { BlockType, BoardCell, SceneObject } from '../../board/types';

export interface MysteryCellExtra {
  /** What the block will become, as a block id or a type. */
  mysteryTarget?: string | number | null;
  gravity?: boolean;
}

export interface MysteryCellFactoryDeps {
  secretGogglesAvailable(): boolean;
  randomMysteryRevealType(): BlockType;
  /** Shows what is inside to those who can see it. */
  syncBrickRewardOverlay(cell: BoardCell): void;
}

export interface MysteryCellFactory {
  /** A mystery block that hides something valid. The other fields of `extra` stay on the cell. */
  mysteryCellData(type: BlockType, obj: SceneObject, extra?: MysteryCellExtra): BoardCell;
}

export interface MysteryRevealTypeDeps {
  secretGogglesAvailable(): boolean;
  isUnlimitedTime(): boolean;
  randomRevealType(): BlockType;
}

export function createMysteryCellFactory(deps: MysteryCellFactoryDeps): MysteryCellFactory {
  function targetOf(named: MysteryCellExtra['mysteryTarget']): BlockType {
    const target = blockIdToIndex(named);
    const isRefused = target === SECRET_GOGGLES_TYPE && !deps.secretGogglesAvailable();
    return isValidMysteryTarget(target) && !isRefused ? target : deps.randomMysteryRevealType();
  }

  return {
    mysteryCellData(type, obj, { mysteryTarget, ...kept } = {}) {
      const cell: BoardCell = {
        type,
        kind: 'block',
        obj,
        mysteryTargetType: targetOf(mysteryTarget),
        ...kept,
      };
      deps.syncBrickRewardOverlay(cell);
      return cell;
    },
  };
}

/** What a mystery block turns into: what it was meant to, or something else if the level has no use for that. */
export function chooseMysteryRevealType(
  { mysteryTargetType: target }: Pick<BoardCell, 'mysteryTargetType'>,
  deps: MysteryRevealTypeDeps,
): BlockType {
  const isUseless =
    (target === SECRET_GOGGLES_TYPE && !deps.secretGogglesAvailable()) ||
    (isHourglassType(target) && deps.isUnlimitedTime());
  return target !== undefined && isValidMysteryTarget(target) && !isUseless
    ? target
    : deps.randomRevealType();
}
