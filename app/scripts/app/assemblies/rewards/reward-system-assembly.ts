/*
 * Builds the HUD awards, the card system, the next-queue view and the card reward shell over one
 * growing set of ports. Out of their combined members it returns those named in two lists, one of
 * calls and one of records, and the whole shell besides. A member in neither list can't be reached
 * directly on the result.
 */
import { createHudAwardsRuntime } from '../../../game/rewards/hud/hud-awards-runtime';
import { createNextQueueView } from '../../../game/rewards/hud/next-queue-view';
import type { RewardPorts, RewardSystemParts } from '../../../game/rewards/reward-ports';
import { createGrowingPorts } from '../../../runtime/growing-ports';
import { pickMembers } from '../../../runtime/pick-members';
import {
  type RewardSystemAssembly,
  type RewardSystemAssemblyPorts,
  rewardCallsNames,
} from '../../ports/reward-system';
import { createCardRewardRuntimeShell } from './card-reward-runtime-shell';
import { createCardSystemAssembly } from './card-system-assembly';
import { CARD_SYSTEM_PARTS } from './card-system-parts';

/**
 * `satisfies` makes a name that the assembly type lacks a compile error, and `as const` keeps the
 * exact names for the picking below.
 */
const RECORDS = [
  'CARD_DEFS',
  'CARD_STACK_LIMITS',
  'DEFAULT_XP_MAX',
  'MAX_VERSUS_XP_MAX',
  'VERSUS_WALL_CHAOS_BOMB_CHANCE',
  'VERSUS_WALL_CHAOS_SKULL_CHANCE',
  '_activeCardMode',
  '_activeEffectsRuntime',
  '_adminUpgradeFlow',
  '_cardActivationRules',
  '_cardState',
  '_cardSupportsMode',
  '_coopRewardView',
  '_hudAwards',
  '_inventoryCardModeSupports',
  '_isNativeVersusCard',
  '_jackpotRoundController',
  '_legendaryNotices',
  '_legendaryResonance',
  '_nextQueueRuntime',
  '_opponentActiveEffectsView',
  '_pauseUpgradesView',
  '_practiceUpgradeMemory',
  '_sortDeathmatchExclusiveCardsLast',
  '_versusCardExchangeModel',
  '_versusHallucinations',
  '_versusWorldShift',
  '_versusXpTheft',
  '_xpFlowSession',
  '_xpState',
] as const satisfies readonly (keyof RewardSystemAssembly)[];

/** Cards, experience and the choice that it earns, the jackpot, and the awards that fly to the HUD. */
export function createRewardSystemAssembly(
  api: RewardSystemAssemblyPorts,
  parts: RewardSystemParts,
): RewardSystemAssembly {
  const { ports, add } = createGrowingPorts<RewardPorts>(api);
  // Each part is added before the next factory runs, so the order of these four lines matters to
  // any part that reads another's members while being built.
  const awards = add(createHudAwardsRuntime(ports));
  const cards = add(createCardSystemAssembly(ports, CARD_SYSTEM_PARTS));
  const queue = add(createNextQueueView(ports));
  const shell = add(createCardRewardRuntimeShell(ports, parts));

  const built = { ...awards, ...cards, ...queue, ...shell };
  return {
    ...pickMembers(built, rewardCallsNames),
    ...pickMembers(built, RECORDS),
    _cardRewardRuntimeShell: shell,
  };
}
