import type { RewardSystemParts } from '../../game/rewards/reward-ports';
import { ABSENT_VERSUS_CARD_ATTACKS } from './versus-card-attacks';

/** Stands in for what the rewards need of games between players, until those are built. */
export const ABSENT_REWARD_PARTS: Omit<
  RewardSystemParts,
  'queuedAuthWrites' | 'collectOpponentActiveEffects'
> = {
  ...ABSENT_VERSUS_CARD_ATTACKS,
  renderCoopCardPointers() {},
};
