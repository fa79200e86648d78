import {
  EARTHQUAKE_TYPE,
  GOLDBAG_TYPE,
  HOURGLASS_BRONZE_TYPE,
  HOURGLASS_GOLD_TYPE,
  HOURGLASS_SILVER_TYPE,
  isHourglassType,
  POTION_TYPE,
} from '../../../rules/block-table';
import { LUCK_HIDDEN_REWARD_TOTAL_BONUS_PER_CARD, LUCK_MAX_STACKS } from '../../board/spawn/luck-spawn-rules';
import type { BlockType } from '../../board/types';

/** A reward and its chance for each new container. */
export type RewardChance = readonly [type: BlockType, chance: number];

const DEATHMATCH_CHANCES: readonly RewardChance[] = [[EARTHQUAKE_TYPE, 0.02]];

const ORDINARY_CHANCES: readonly RewardChance[] = [
  [GOLDBAG_TYPE, 0.05],
  [HOURGLASS_BRONZE_TYPE, 0.015],
  [HOURGLASS_SILVER_TYPE, 0.01],
  [HOURGLASS_GOLD_TYPE, 0.005],
  [POTION_TYPE, 0.01],
  [EARTHQUAKE_TYPE, 0.02],
];

/** What the state of a survival board does to the odds of its rewards. */
export interface SurvivalRewardContext {
  /** Settled cells by block id or obstacle kind. */
  counts: Readonly<Record<string, number>>;
  urgency: number;
  crowding: number;
  pressure: number;
  iceBootActive: boolean;
}

/** A calm board with ice on it: every reward that survival knows has a chance there. */
const EVERY_REWARD_CONTEXT: SurvivalRewardContext = {
  counts: { ice: 1 },
  urgency: 0,
  crowding: 0,
  pressure: 0,
  iceBootActive: false,
};

/** The survival run's care that containers pay off now and then. */
export interface ContainerEconomy {
  /** What the next container owes the player: an hourglass, any object, or nothing. */
  containerGuarantee(): string;
  canGenerateEarthquake(): boolean;
  recordContainer(container: { hasObject: boolean; clock: boolean; earthquake: boolean }): void;
}

export interface HiddenRewardRollDeps {
  isDeathmatchMode(): boolean;
  isSurvival(): boolean;
  /** Active Luck cards. */
  luckCount(): number;
  levelTimeMs(): number | null | undefined;
  isUnlimitedTimeMs(timeMs: number | null | undefined): boolean;
  isPotionAvailable?(): boolean;
  rewardContext(): SurvivalRewardContext;
  survivalHiddenRewardChances(context: SurvivalRewardContext): readonly RewardChance[];
  economy(): ContainerEconomy | null | undefined;
  /** Whether the level already holds this type, and may hold it only once. */
  isReserved(type: BlockType): boolean;
  reserve(type: BlockType): void;
}

export interface HiddenRewardRolls {
  /** What a new container hides by chance. The draw lies in [0, 1). */
  roll(draw: number): BlockType | null;
  /** A guaranteed draw always finds something, as long as the table offers anything. */
  chooseSurvivalReward(draw: number, guaranteed: boolean): BlockType | null;
  /** Whether a survival board can hold this reward at all. */
  survivalKnows(type: BlockType): boolean;
}

export function createHiddenRewardRolls(deps: HiddenRewardRollDeps): HiddenRewardRolls {
  const hasTimeLimit = () => !deps.isUnlimitedTimeMs(deps.levelTimeMs());
  const luckBonus = (): number =>
    Math.min(LUCK_MAX_STACKS, Math.max(0, deps.luckCount() || 0)) * LUCK_HIDDEN_REWARD_TOTAL_BONUS_PER_CARD;

  function found(type: BlockType): BlockType {
    deps.reserve(type);
    return type;
  }

  function chooseSurvivalReward(draw: number, guaranteed: boolean): BlockType | null {
    const economy = deps.economy();
    const timed = hasTimeLimit();
    const offered = deps.survivalHiddenRewardChances(deps.rewardContext()).filter(([type]) => {
      if (!Number.isInteger(type) || type < 0 || (isHourglassType(type) && !timed)) return false;
      return economy && type === EARTHQUAKE_TYPE ? economy.canGenerateEarthquake() : !deps.isReserved(type);
    });
    const total = offered.reduce((sum, [, chance]) => sum + chance, 0);
    if (!(total > 0)) return null;

    const clamped = Math.min(0.999999999, Math.max(0, draw));
    const luckFactor = guaranteed ? 1 : 1 + luckBonus() / total;
    let left = guaranteed ? clamped * total : clamped;
    for (const [type, chance] of offered) {
      left -= chance * luckFactor;
      if (left < 0) return found(type);
    }
    return null;
  }

  function rollSurvival(draw: number): BlockType | null {
    const economy = deps.economy();
    const guarantee = economy?.containerGuarantee() ?? '';
    const reward =
      guarantee === 'clock' && hasTimeLimit()
        ? HOURGLASS_BRONZE_TYPE
        : chooseSurvivalReward(draw, guarantee !== '');
    economy?.recordContainer({
      hasObject: reward !== null,
      clock: isHourglassType(reward),
      earthquake: reward === EARTHQUAKE_TYPE,
    });
    return reward;
  }

  return {
    roll(draw) {
      if (deps.isSurvival()) return rollSurvival(draw);
      const table = deps.isDeathmatchMode() ? DEATHMATCH_CHANCES : ORDINARY_CHANCES;
      // The share of a reward that the level can't hold is lost, not handed to the others.
      const total = table.reduce((sum, [, chance]) => sum + chance, 0);
      const luckFactor = 1 + luckBonus() / total;
      const timed = hasTimeLimit();
      const potions = deps.isPotionAvailable?.() ?? true;
      let threshold = 0;
      for (const [type, chance] of table) {
        if (type < 0 || deps.isReserved(type)) continue;
        if ((type === POTION_TYPE && !potions) || (isHourglassType(type) && !timed)) continue;
        threshold += chance * luckFactor;
        if (draw < threshold) return found(type);
      }
      return null;
    },
    chooseSurvivalReward,
    survivalKnows: (type) =>
      deps.survivalHiddenRewardChances(EVERY_REWARD_CONTEXT).some(([known]) => known === type),
  };
}
