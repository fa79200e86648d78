/*
 * Builds the progress object first and then the journey session, which takes it as a dependency.
 * Both draw on the same deps, and the pair is returned frozen.
 */
import { extendPorts } from '../runtime/extend-ports';
import {
  type CampaignJourneyDeps,
  type CampaignJourneySession,
  createCampaignJourneySession,
} from './campaign-journey-session';
import {
  type CampaignProgress,
  type CampaignProgressDeps,
  createCampaignProgress,
} from './campaign-progress';

export type CampaignRuntimeProgressDeps = Omit<CampaignProgressDeps, 'unlockAllPreview'> &
  Omit<CampaignJourneyDeps, 'progress'>;

export interface CampaignRuntimeProgressDomain {
  readonly progress: CampaignProgress;
  readonly journey: CampaignJourneySession;
}

export function createCampaignRuntimeProgressDomain(
  deps: CampaignRuntimeProgressDeps,
): CampaignRuntimeProgressDomain {
  // Passed as a function so that a check made later sees the session's current unlockAllPreview,
  // not its value at creation.
  const progress = createCampaignProgress(
    extendPorts(deps, { unlockAllPreview: () => deps.session.unlockAllPreview }),
  );
  const journey = createCampaignJourneySession(extendPorts(deps, { progress }));
  return Object.freeze({ progress, journey });
}
