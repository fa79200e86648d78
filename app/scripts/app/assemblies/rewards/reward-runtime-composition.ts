/*
 * Builds the seven modules behind a run's rewards over one growing set of ports, and returns their
 * members as a single object.
 */
import { createCardChoiceHands } from '../../../game/rewards/card-choice/card-choice-hands';
import { createCardTexts } from '../../../game/rewards/card-texts';
import { createCascadeRewards } from '../../../game/rewards/cascade-rewards';
import { createCoopRewards } from '../../../game/rewards/coop/coop-rewards';
import { createExperienceRuntime } from '../../../game/rewards/experience/experience-runtime';
import type { RewardPorts, RewardSystemParts } from '../../../game/rewards/reward-ports';
import { createRunJackpot } from '../../../game/rewards/run-jackpot';
import { createVersusExperience } from '../../../game/rewards/versus/versus-experience';
import { createGrowingPorts } from '../../../runtime/growing-ports';

/** What a run earns: points, experience and the cards for it, the jackpot. */
export function createRewardRuntimeComposition(api: RewardPorts, parts: RewardSystemParts) {
  const { ports, add } = createGrowingPorts<RewardPorts>(api);
  // The spreads run from top to bottom, so each module is created and added before the next
  // factory is called. Moving a line changes what is already there for the modules below it, and
  // of two members with the same name the later one wins.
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
