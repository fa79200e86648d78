import type { OnlineWorldRun } from '../../stage/world-run-content';
import type { EliminationCause } from './death-causes';
import type { GameOverState, LostGameRecord, PostGameDeps } from './game-over-types';

const CAMPAIGN_BOARD = 'campaign';

/** The id of an online world; empty for one that isn't published. */
const boardOf = (world: OnlineWorldRun | null): string =>
  world ? String(world.worldId ?? '') : CAMPAIGN_BOARD;

export function lostGameRecord(
  { onlineWorld, activeLevelConfig }: Pick<GameOverState, 'onlineWorld' | 'activeLevelConfig'>,
  cause: EliminationCause,
  causeLabel: string,
  durationSeconds: number,
): LostGameRecord {
  const { world, level, globalLevel } = activeLevelConfig;
  return {
    world,
    level: onlineWorld?.isCommunityCampaign ? globalLevel : level,
    cause,
    causeLabel,
    durationSeconds,
    worldId: boardOf(onlineWorld),
  };
}

/** From the game-over image to the next screen: a record, a rating, then the rankings or the menu. */
export async function continueAfterLostGame(
  deps: PostGameDeps,
  score: number,
  gameData: LostGameRecord,
  onlineWorld: OnlineWorldRun | null,
): Promise<void> {
  const { worldId } = gameData;
  const token = deps.beginPostGameRanking();
  const isCurrent = () => deps.postGameRankingCurrent(token);

  const afterRating = (step: () => void): void => {
    if (deps.ratingPending()) deps.openRating(step);
    else step();
  };
  const showRankings = (): void => {
    if (!onlineWorld) {
      deps.openRankingsAfterRecord(worldId);
      return;
    }
    deps.showStartScreen();
    deps.openCommunityRankings(worldId, onlineWorld.name);
  };
  const ratingOrRankings = () => afterRating(showRankings);

  if (!worldId) {
    afterRating(() => deps.showStartScreen());
    return;
  }
  deps.setHighscoreAfterClose(ratingOrRankings);
  let prompted = false;
  try {
    const signal = deps.postGameRankingSignal();
    prompted = await deps.checkAndShowHighscore(score, gameData, { signal, isCurrent });
  } catch (error) {
    if (isCurrent()) deps.warn('Post-game online flow failed; continuing game flow', error);
  }
  // A newer game or the menu has taken over, or the prompt goes on by itself.
  if (!isCurrent() || prompted) return;
  deps.setHighscoreAfterClose(null);
  ratingOrRankings();
}
