/*
 * Joins the builders for experience, jackpot, cascades, card hands, co-op and card texts into one
 * object. They share the same ports, and each result is passed to add before the next builder
 * runs.
 */
import { createGrowingPorts } from '../../app/ports/growing-ports';
import { createCardChoiceHands } from './card-choice-hands';
import { createCardTexts } from './card-texts';
import { createCascadeRewards } from './cascade-rewards';
import { createCoopRewards } from './coop-rewards';
import { createExperienceRuntime } from './experience-runtime';
import type { RewardPorts, RewardSystemParts } from './reward-ports';
import { createRunJackpot } from './run-jackpot';
import { createVersusExperience } from './versus-experience';

/** What a run earns: points, experience and the cards for it, the jackpot. */
export function createRewardRuntimeComposition(api: RewardPorts, parts: RewardSystemParts) {
  const { ports, add } = createGrowingPorts<RewardPorts>(api);
  // The entries run from top to bottom, so their order is the order of construction. If two
  // builders return the same name, the later one wins in the result.
  return {
    ...add(createExperienceRuntime(ports)),
    ...add(createVersusExperience(ports)),
    ...add(createRunJackpot(ports)),
    ...add(createCascadeRewards(ports)),
    ...add(createCardChoiceHands(ports)),
    ...add(createCoopRewards(ports, parts)),
    ...add(createCardTexts(ports)),
  };
}
