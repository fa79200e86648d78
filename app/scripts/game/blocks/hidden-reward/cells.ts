import type { AuthoredCell } from '../../../campaign/campaign-data-types';
import {
  authoredCellDetails,
  authoredHiddenReward,
  authoredMysteryTarget,
  campaignCellType,
} from '../../../rules/authored-cell';
import { EDITOR_INVENTORY_ITEM_TYPES } from '../../../rules/block-catalog';
import {
  blockIdToIndex,
  EARTHQUAKE_TYPE,
  isBrickHiddenRewardType,
  POTION_TYPE,
  RANDOM_ITEM_BLOCK_TYPE,
} from '../../../rules/block-table';
import type { RandomEditorItemType } from '../../board/random-editor-item';
import type { BlockType, BoardCell } from '../../board/types';
import { createObstacleCells, type ObstacleCells, type ObstacleExtras } from '../obstacle-cells';
import {
  hiddenRewardContainerIdForCell,
  isHiddenRewardContainerCell,
  isHiddenRewardContainerType,
} from './containers';
import { createHiddenRewardRolls, type HiddenRewardRollDeps } from './rolls';

export interface HiddenRewardCellDeps extends Omit<HiddenRewardRollDeps, 'isReserved' | 'reserve'> {
  randomEditorItemType: RandomEditorItemType;
  /** A number in [0, 1), the same for every player of a synchronized match. */
  nextGameplayRandom(domain: string): number;
  /** Shows a container's new content to those who can see through it. */
  syncBrickRewardOverlay(cell: BoardCell): void;
}

export type AuthoredCells = Readonly<Record<string, unknown>>;

/** Knows what the containers of the running level hide. */
export interface HiddenRewardCellSession extends ObstacleCells {
  /** Potion and earthquake, once the level holds them: no container gets a second one by chance. */
  readonly uniqueHiddenRewards: Set<BlockType>;
  /** No container of this level hides anything by chance. */
  automaticDisabled: boolean;
  release(): void;
  /** Items that the designer placed, openly or hidden. */
  authoredLevelObjectCount(cells: AuthoredCells | null | undefined): number;
  /** Ignores every type but those that a level holds once. */
  reserveUniqueHiddenRewardType(type: BlockType | null | undefined): void;
  /** Without authored cells: a board made by the game itself. */
  prepareForLevel(cells?: AuthoredCells | null): void;
  /** Draws what a new container hides, null for nothing. */
  chooseBrickHiddenRewardType(randomValue?: number): BlockType | null;
  /** The type that an authored reward stands for in this mode, null when it can't be had. */
  resolveForcedHiddenRewardType(rawReward: unknown): BlockType | null;
  isHiddenRewardContainerCell(cell: BoardCell | null | undefined): boolean;
  isHiddenRewardContainerType(type: BlockType | null | undefined): boolean;
  /** Settles for good what a container hides. Answers the same cell. */
  applyHiddenRewardToBlockCell(cell: BoardCell, extras?: ObstacleExtras): BoardCell;
  hiddenRewardContainerIdForCell(cell: BoardCell | null | undefined): string;
}

/** A level with this many placed items needs no more by chance. */
const MAX_AUTHORED_OBJECTS_BEFORE_RANDOM_REWARDS = 3;

const UNIQUE_TYPES: ReadonlySet<unknown> = new Set([POTION_TYPE, EARTHQUAKE_TYPE]);

const REWARD_KEYS = ['hiddenReward', 'hiddenRewardType', 'reward'] as const;

interface RewardExtras {
  hiddenReward?: string | number | null;
  hiddenRewardType?: string | number | null;
  reward?: string | number | null;
  suppressAutomaticHiddenReward?: boolean;
}

const isAuthoredObject = (type: BlockType): boolean =>
  type === RANDOM_ITEM_BLOCK_TYPE || EDITOR_INVENTORY_ITEM_TYPES.includes(type);

/** The type of an authored cell, of what it hides and of what it will turn into. */
function authoredTypes(value: unknown): BlockType[] {
  const details = authoredCellDetails(value);
  const named = details ? [authoredHiddenReward(details), authoredMysteryTarget(details)] : [];
  return [campaignCellType(value as AuthoredCell), ...named.map(blockIdToIndex)];
}

const authoredCellTypes = (cells: AuthoredCells | null | undefined): BlockType[] =>
  typeof cells === 'object' && cells !== null ? Object.values(cells).flatMap(authoredTypes) : [];

const authoredObjectCount = (cells: AuthoredCells | null | undefined): number =>
  authoredCellTypes(cells).filter(isAuthoredObject).length;

export function createHiddenRewardCellSession(deps: HiddenRewardCellDeps): HiddenRewardCellSession {
  const uniqueHiddenRewards = new Set<BlockType>();
  let automaticDisabled = false;

  function reserve(type: BlockType | null | undefined): void {
    if (typeof type === 'number' && UNIQUE_TYPES.has(type)) uniqueHiddenRewards.add(type);
  }

  const rolls = createHiddenRewardRolls({
    ...deps,
    isReserved: (type) => uniqueHiddenRewards.has(type),
    reserve,
  });

  const chooseBrickHiddenRewardType = (randomValue = Math.random()): BlockType | null =>
    automaticDisabled ? null : rolls.roll(randomValue);

  function resolveForcedHiddenRewardType(rawReward: unknown): BlockType | null {
    const requested = blockIdToIndex(rawReward);
    const drawItem = () => deps.nextGameplayRandom('random-item');
    if (deps.isSurvival()) {
      if (requested === RANDOM_ITEM_BLOCK_TYPE) return rolls.chooseSurvivalReward(drawItem(), true);
      if (!rolls.survivalKnows(requested)) return null;
    }
    if (requested === POTION_TYPE && deps.isPotionAvailable?.() === false) return null;
    if (requested !== RANDOM_ITEM_BLOCK_TYPE) return requested;
    return deps.randomEditorItemType({ excludeTypes: uniqueHiddenRewards, random: drawItem });
  }

  function contentFor(extras: RewardExtras, isAssigned: boolean): BlockType | null {
    const authored = extras.hiddenReward ?? extras.hiddenRewardType ?? extras.reward;
    const forced = resolveForcedHiddenRewardType(authored);
    if (isBrickHiddenRewardType(forced)) {
      reserve(forced);
      return forced;
    }
    if (isAssigned || extras.suppressAutomaticHiddenReward === true) return null;
    return chooseBrickHiddenRewardType(deps.nextGameplayRandom('hidden-reward'));
  }

  function applyHiddenRewardToBlockCell(cell: BoardCell, extras: ObstacleExtras = {}): BoardCell {
    if (!isHiddenRewardContainerCell(cell)) return cell;
    const isAssigned = REWARD_KEYS.some((key) => Object.hasOwn(extras, key));
    if (isAssigned || !Object.hasOwn(cell, 'hiddenRewardType')) {
      cell.hiddenRewardType = contentFor(extras, isAssigned);
      const inputs: RewardExtras = cell;
      delete inputs.hiddenReward;
      delete inputs.reward;
      delete inputs.suppressAutomaticHiddenReward;
    }
    deps.syncBrickRewardOverlay(cell);
    return cell;
  }

  return {
    ...createObstacleCells({ applyHiddenRewardToBlockCell }),
    uniqueHiddenRewards,
    get automaticDisabled() {
      return automaticDisabled;
    },
    set automaticDisabled(value) {
      automaticDisabled = Boolean(value);
    },
    release() {
      uniqueHiddenRewards.clear();
      automaticDisabled = false;
    },
    authoredLevelObjectCount: authoredObjectCount,
    reserveUniqueHiddenRewardType: reserve,
    prepareForLevel(cells) {
      uniqueHiddenRewards.clear();
      automaticDisabled = authoredObjectCount(cells) >= MAX_AUTHORED_OBJECTS_BEFORE_RANDOM_REWARDS;
      authoredCellTypes(cells).forEach(reserve);
    },
    chooseBrickHiddenRewardType,
    resolveForcedHiddenRewardType,
    isHiddenRewardContainerCell,
    isHiddenRewardContainerType,
    applyHiddenRewardToBlockCell,
    hiddenRewardContainerIdForCell,
  };
}
