/*
 * Joins the campaign start and the practice start into one object over the same dependencies and
 * session, and adds the way back from a practice, which reopens the map at the place stored in the
 * session.
 */
import type { CampaignFlow, CampaignFlowDeps } from './campaign-flow-types';
import { createCampaignStart } from './campaign-start';
import { createPracticeStart } from './practice/practice-start';

/** The ways from the map into a game, and from a practice back to the map. */
export function createCampaignFlow(deps: CampaignFlowDeps): CampaignFlow {
  const { session } = deps;

  return {
    ...createCampaignStart(deps),
    ...createPracticeStart(deps),

    returnFromPractice() {
      const context = session.practiceReturnContext;
      // Without a stored context the last played world is used; a missing, zero or non-numeric id
      // becomes 1.
      const selectedWorldId = context?.selectedWorldId ?? (Number(deps.fallbackWorldId()) || 1);
      deps.resetCards();
      deps.leavePracticeMode();
      session.practiceReturnContext = null;
      deps.showStartScreen({ playMusic: false });
      deps.openCampaignWorldsScreen({
        mode: 'practice',
        selectedWorldId,
        selectedGlobalLevel: context?.globalLevel,
        selectionKind: context?.selectionKind ?? 'level',
        centerOnOpen: true,
        allowBackToMain: true,
      });
      // The start screen was told to stay silent, so the music is started here, once.
      deps.playMainMusic();
    },
  };
}
