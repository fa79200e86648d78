/*
 * Builds the reward system in four steps and returns the part of it that the contract names. The
 * steps share one set of ports, and what each makes goes through add before the next one starts.
 * The results are then merged and filtered by two lists of names, one for calls and one for
 * records, so members used only among the parts stay inside.
 */
import { createGrowingPorts } from '../../app/ports/growing-ports';
import {
  type RewardSystemAssembly,
  type RewardSystemAssemblyPorts,
  rewardCallsNames,
} from '../../app/ports/reward-system';
import { createCardSystemAssembly } from '../cards/card-system-assembly';
import { CARD_SYSTEM_PARTS } from '../cards/card-system-parts';
import { pickMembers } from '../engine/pick-members';
import { createCardRewardRuntimeShell } from './card-reward-runtime-shell';
import { createHudAwardsRuntime } from './hud-awards-runtime';
import { createNextQueueView } from './next-queue-view';
import type { RewardPorts, RewardSystemParts } from './reward-ports';

/**
 * Members handed out besides the calls in rewardCallsNames. The satisfies clause rejects a name
 * that the contract lacks, but it does not notice a contract member that is missing from the list.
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
  // The order matters to anything read during construction: the awards come before the cards, and
  // the shell comes last, when the other three have been added.
  const awards = add(createHudAwardsRuntime(ports));
  const cards = add(createCardSystemAssembly(ports, CARD_SYSTEM_PARTS));
  const queue = add(createNextQueueView(ports));
  const shell = add(createCardRewardRuntimeShell(ports, parts));

  // On equal names the later group wins, so a member of the shell would replace one of the cards.
  const built = { ...awards, ...cards, ...queue, ...shell };
  // The shell is also handed out whole under its own name, beside those of its members that the
  // lists pick.
  return {
    ...pickMembers(built, rewardCallsNames),
    ...pickMembers(built, RECORDS),
    _cardRewardRuntimeShell: shell,
  };
}
