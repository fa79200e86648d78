import type { HighscorePayload, HighscoreSubmission, PostGameRankingTransition } from './record-types';

/** Where a game was lost; the flow adds how it ended. */
export type RecordPlace = Pick<HighscorePayload, 'world' | 'level'> & { worldId: string };

export interface PostGameRecordFlowDeps {
  transition: PostGameRankingTransition;
  checkHighscore: HighscoreSubmission['check'];
  /** Opens the rankings on a board; the menu follows. */
  openRankings(worldId: string): unknown;
  score(): number;
  durationSeconds(): number;
  survivalData(): RecordPlace;
  coopData(): RecordPlace;
  /** Leaves the shared match before the score is checked. */
  prepareCoop(): void;
  warn(message: string, error: unknown): void;
}

type RecordStep = (cause: string, causeLabel: string) => Promise<void>;

/** From a finished survival or co-op game to its rankings, with the question for a new record between them. */
export interface PostGameRecordFlow {
  survival: RecordStep;
  coop: RecordStep;
}

export function createPostGameRecordFlow(deps: PostGameRecordFlowDeps): PostGameRecordFlow {
  const { transition } = deps;

  async function run(
    place: RecordPlace,
    cause: string,
    causeLabel: string,
    warning: string,
    prepare?: () => void,
  ) {
    const token = transition.begin();
    const isCurrent = () => transition.isCurrent(token);
    const record = { ...place, cause, causeLabel, durationSeconds: deps.durationSeconds() };
    const openRankings = () => void deps.openRankings(place.worldId);
    prepare?.();
    transition.setAfterClose(openRankings);
    let prompted = false;
    try {
      const { signal } = transition;
      prompted = await deps.checkHighscore(deps.score(), record, { signal, isCurrent });
    } catch (error) {
      if (isCurrent()) deps.warn(warning, error);
    }
    // The prompt goes on by itself, and a newer game owes this one nothing.
    if (prompted || !isCurrent()) return;
    transition.setAfterClose(null);
    openRankings();
  }

  return {
    survival: (cause, causeLabel) =>
      run(deps.survivalData(), cause, causeLabel, 'Survival highscore flow failed; continuing'),
    coop: (cause, causeLabel) =>
      run(
        deps.coopData(),
        cause,
        causeLabel,
        'Cooperative highscore flow failed; continuing to rankings',
        deps.prepareCoop,
      ),
  };
}
