/*
 * Builds the card and reward parts one after another and merges what they return into a single
 * object. Each creator receives the same ports object, and its result goes through `add` before
 * the next creator runs.
 */
import { createGrowingPorts } from '../../app/ports/growing-ports';
import { createCardEffectsComposition } from '../cards/card-effects-composition';
import { createCardSessionComposition } from '../cards/card-session-composition';
import { createLegendaryRuntime } from '../cards/legendary-runtime';
import { createCardChoiceRuntime } from './card-choice-runtime';
import { createExperienceCardOffer } from './card-offer';
import { createCardRewardViews } from './card-reward-views';
import { createPracticeUpgradesComposition } from './practice/practice-upgrades-composition';
import type { RewardPorts, RewardSystemParts } from './reward-ports';
import { createRewardRuntimeComposition } from './reward-runtime-composition';

/** The cards of the running game, and the rewards that bring them. */
export function createCardRewardRuntimeShell(api: RewardPorts, parts: RewardSystemParts) {
  // The order below matters: spreads are evaluated from top to bottom, so a creator runs only
  // after the `add` calls above it. When two parts return the same key, the later one wins in the
  // result.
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
