/*
 * Joins progress, queue, lifecycle and completion into one domain around the same dependencies.
 * Points fill the bar, a full bar queues a hand, the lifecycle pays for the choice and drains
 * again, and completion releases a waiting level when nothing is left.
 */
import { createExperienceCompletionBridge } from './experience-completion-bridge';
import { createExperienceProgressController } from './experience-progress';
import { createExperienceRewardLifecycle } from './experience-reward-lifecycle';
import { createExperienceRewardQueue } from './experience-reward-queue';
import type { ExperienceRewardDeps, ExperienceRewardDomain } from './experience-reward-types';

/** The way from points to a choice of cards and on to whatever waited for it. */
export function createExperienceRewardDomain(deps: ExperienceRewardDeps): ExperienceRewardDomain {
  // The parts need one another in a circle, so each link looks its target up when called. Reading
  // domain while the parts are still being built would throw, so no factory may call a link right
  // away.
  const drain = () => domain.progress.drain();
  const domain: ExperienceRewardDomain = {
    progress: createExperienceProgressController({
      ...deps.actions,
      state: deps.xpState,
      queueReward: (deferredChoice) => domain.queue.queue(deferredChoice),
      resumeLevelStartIfReady: () => domain.completion.resumeLevelStartIfReady(),
    }),
    queue: createExperienceRewardQueue(deps, { drain, recover: () => domain.lifecycle.recover() }),
    lifecycle: createExperienceRewardLifecycle(deps, {
      drain,
      completion: {
        resumeLevelStartIfReady: () => domain.completion.resumeLevelStartIfReady(),
        continueLevelCompletion: () => domain.completion.continueLevelCompletion(),
      },
    }),
    completion: createExperienceCompletionBridge(deps, {
      drain,
      queue: {
        shouldDefer: () => domain.queue.shouldDefer(),
        flushDeferredIfReady: () => domain.queue.flushDeferredIfReady(),
      },
    }),
  };
  return domain;
}
