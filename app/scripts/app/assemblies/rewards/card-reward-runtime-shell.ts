/*
 * Assembles the card and reward groups in a chain, where `add` contributes each finished group to
 * the `ports` the next ones are built with. The order matters: the card effects read the duration
 * rules from `ports` during their construction, and the session composition supplies them. The
 * returned object spreads the outcome of each `add`, so a later group wins where names collide.
 */
import { createCardChoiceRuntime } from '../../../game/rewards/card-choice/card-choice-runtime';
import { createExperienceCardOffer } from '../../../game/rewards/card-choice/card-offer';
import { createCardRewardViews } from '../../../game/rewards/card-reward-views';
import { createPracticeUpgradesComposition } from '../../../game/rewards/practice/practice-upgrades-composition';
import type { RewardPorts, RewardSystemParts } from '../../../game/rewards/reward-ports';
import { createGrowingPorts } from '../../../runtime/growing-ports';
import { createCardEffectsComposition } from './card-effects-composition';
import { createCardSessionComposition } from './card-session-composition';
import { createLegendaryRuntime } from './legendary-runtime';
import { createRewardRuntimeComposition } from './reward-runtime-composition';

/** The cards of the running game, and the rewards that bring them. */
export function createCardRewardRuntimeShell(api: RewardPorts, parts: RewardSystemParts) {
  // `ports` has to answer for the caller's `api` and for what was added, since later groups read
  // both from it.
  const { ports, add } = createGrowingPorts<RewardPorts>(api);
  return {
    ...add(createCardSessionComposition(ports, parts)),
    ...add(
      createCardEffectsComposition(ports, { ...parts, createLegendaryRuntime, createExperienceCardOffer }),
    ),
    ...add(createRewardRuntimeComposition(ports, parts)),
    ...add(createCardRewardViews(ports, parts)),
    ...add(createCardChoiceRuntime(ports)),
    ...add(createPracticeUpgradesComposition(ports)),
  };
}
