/** After the last level: the record prompt, a campaign's ending, the rating, and last the content's board. */
import type { OnlineWorldRun } from '../../game/stage/world-run-content';
import type { CommunityPostGameRankingDeps, CommunityPostGameRankingFlow } from './ending-types';

export function createCommunityPostGameRankingFlow(
  deps: CommunityPostGameRankingDeps,
): CommunityPostGameRankingFlow {
  /** All that follows the record prompt. It holds on to the run: the game forgets that on the way. */
  async function finish(run: OnlineWorldRun, isCurrent: () => boolean): Promise<void> {
    // An empty name gets the translated placeholder too.
    const name = String(run.name || deps.translate('community.unnamed'));
    const openBoard = () => {
      deps.showStartScreen();
      deps.openCommunityRankings(String(run.worldId), name);
    };
    // Whether a rating is pending is asked only once the ending is over, not when `finish` starts.
    const afterEnding = () => (deps.ratingPending() ? deps.openRatingModal(openBoard) : openBoard());
    if (!run.isCommunityCampaign) return afterEnding();
    try {
      await deps.showCampaignEndgame(run, afterEnding, isCurrent);
    } catch (error) {
      deps.warn('Community campaign ending failed', error);
      // A failed ending still leads on to the rating and the board, so the player isn't left
      // without a next screen.
      afterEnding();
    }
  }

  async function continueAfterVictory(): Promise<void> {
    const run = deps.world();
    // Without a world id there is no board to open, so no transition is begun.
    if (!run?.worldId) return deps.showStartScreen();
    const transition = deps.transition();
    const token = transition.begin();
    const isCurrent = () => transition.isCurrent(token);
    // Set before the check, so that it is in place by the time a prompt can close. When there is a
    // prompt, this callback is the only way on to `finish`.
    transition.setAfterClose(() => void finish(run, isCurrent));

    let isPrompted = false;
    try {
      const { world, level, globalLevel } = deps.level();
      const game = {
        world,
        level: run.isCommunityCampaign ? globalLevel : level,
        worldId: String(run.worldId),
        cause: 'survived',
        durationSeconds: deps.durationSeconds(),
      };
      isPrompted = await deps.checkAndShowHighscore(deps.score(), game, {
        signal: transition.signal,
        isCurrent,
      });
    } catch (error) {
      // `isPrompted` is still false here, so a failed check doesn't stop the flow. An outdated one
      // fails silently.
      if (isCurrent()) deps.warn('Community victory highscore flow failed', error);
    }
    if (isPrompted || !isCurrent()) return;
    // No prompt was shown, so `finish` is called directly. Left in place, the callback could run
    // it a second time.
    transition.setAfterClose(null);
    await finish(run, isCurrent);
  }

  return Object.freeze({ continueAfterVictory });
}
