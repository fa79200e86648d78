import { HOURGLASS_BRONZE_TYPE, isStandardType } from '../../rules/block-table';
import { JACKPOT_TRIGGER_LINK_SIZE } from '../../rules/board-tuning';
import type { RandomSource } from '../../rules/seeded-random';
import type { BlockType } from '../board/types';

/** The cards that help against the boss, whatever modes they are made for. */
export const INFERNO_DEFENSE_CARD_IDS = [
  'vs_expandzone',
  'card_dm_spiked_flail_common',
  'vs_parasite_guard',
  'vs_magic_mirror',
] as const;

const CARD_CHANCE = 0.15;
const HOURGLASS_CHANCE = 0.25;

export interface InfernoLink {
  inferno: boolean;
  blockType: BlockType;
  size: number;
  random?: RandomSource;
}

/** The defense card that a large link earns now and then. */
export function infernoTripleRewardCard({
  inferno,
  blockType,
  size,
  random = Math.random,
}: InfernoLink): string | null {
  if (!inferno || size !== JACKPOT_TRIGGER_LINK_SIZE || !isStandardType(blockType)) return null;
  if (random() >= CARD_CHANCE) return null;
  return INFERNO_DEFENSE_CARD_IDS[Math.floor(random() * INFERNO_DEFENSE_CARD_IDS.length)]!;
}

/** Against the boss time is worth more than points. */
export function infernoTripleReward(
  reward: BlockType,
  { inferno, blockType, random = Math.random }: Omit<InfernoLink, 'size'>,
): BlockType {
  return inferno && isStandardType(blockType) && random() < HOURGLASS_CHANCE ? HOURGLASS_BRONZE_TYPE : reward;
}
