import {
  BLOCK_DEFS,
  CARD_UPGRADE_TYPE,
  CHEST_BRONZE_TYPE,
  CHEST_GOLD_TYPE,
  CHEST_SILVER_TYPE,
  GOLDBAG_TYPE,
  isStandardType,
  SKULL_TYPE,
} from '../../rules/block-table';
import { JACKPOT_TRIGGER_LINK_SIZE } from '../../rules/board-tuning';
import type { BlockType } from '../board/types';

/** What a link of one symbol is worth, by the symbol's points. */
const REWARDS_BY_POINTS = [
  { points: 45, type: CHEST_GOLD_TYPE },
  { points: 35, type: CHEST_SILVER_TYPE },
  { points: 30, type: CHEST_BRONZE_TYPE },
];

export interface DeathmatchTripleRewardDeps {
  /** In a deathmatch, and against the boss. */
  isActive(): boolean;
  /** The list of the level under way: a type, or a card upgrade with its card. */
  pendingRewards(): unknown[];
  /** A certain card in place of the reward, or nothing. */
  rewardCardId?(blockType: BlockType, size: number): string | null;
  transformReward?(reward: BlockType, blockType: BlockType): BlockType;
}

export interface DeathmatchTripleRewards {
  /** −1 for a link that earns nothing. */
  rewardType(blockType: BlockType, size: number): BlockType;
  /** Lets the reward fall once the board has settled. Answers its type, or null. */
  queue(blockType: BlockType, size: number): BlockType | null;
}

export function createDeathmatchTripleRewards(deps: DeathmatchTripleRewardDeps): DeathmatchTripleRewards {
  function rewardType(blockType: BlockType, size: number): BlockType {
    if (!deps.isActive() || size !== JACKPOT_TRIGGER_LINK_SIZE) return -1;
    if (blockType === SKULL_TYPE) return CARD_UPGRADE_TYPE;
    if (!isStandardType(blockType)) return -1;
    const earned = BLOCK_DEFS[blockType]?.points ?? 0;
    return REWARDS_BY_POINTS.find(({ points }) => earned >= points)?.type ?? GOLDBAG_TYPE;
  }

  return {
    rewardType,
    queue(blockType, size) {
      const reward = rewardType(blockType, size);
      if (reward < 0) return null;
      const cardId = deps.rewardCardId?.(blockType, size);
      if (cardId) {
        deps.pendingRewards().push({ type: CARD_UPGRADE_TYPE, cardId });
        return CARD_UPGRADE_TYPE;
      }
      const type = deps.transformReward?.(reward, blockType) ?? reward;
      if (type < 0) return null;
      deps.pendingRewards().push(type);
      return type;
    },
  };
}
