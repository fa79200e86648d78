import type { EndingRanking } from './ending-types';
import type { InfernoVictoryDeps } from './victory-types';

const TIME_LIMIT_MS = 3500;
/** Fewer runs say nothing about how many arrive. */
const LEAST_RUNS = 10;
const LEAST_PERCENT = 0.1;

export const NO_RANKING: EndingRanking = Object.freeze({ rank: null, completionPercent: null });

/** Which part of all started runs has come to the end. */
export function completionShare(timesPlayed: unknown, timesCompleted: unknown): number | null {
  const played = Number(timesPlayed) || 0;
  const completed = Number(timesCompleted) || 0;
  if (played < LEAST_RUNS || completed <= 0 || completed > played) return null;
  return Math.min(100, Math.max(LEAST_PERCENT, (completed / played) * 100));
}

type RankingDeps = Pick<
  InfernoVictoryDeps,
  | 'cancelTimeout'
  | 'fetch'
  | 'highscoresApi'
  | 'postTelemetry'
  | 'score'
  | 'startTimeout'
  | 'stats'
  | 'statsApi'
  | 'telemetryKey'
>;

/** Tells the backend of this run and asks how it compares. Always answers, with nothing when time runs out. */
export async function fetchEndingRanking(deps: RankingDeps): Promise<EndingRanking> {
  const { stats, telemetryKey } = deps;
  const abort = new AbortController();
  const read = async (address: string): Promise<Record<string, unknown>> => {
    const response = await deps.fetch(address, { signal: abort.signal });
    return (await response.json()) as Record<string, unknown>;
  };

  async function ask(): Promise<EndingRanking> {
    if (stats.markTelemetryStarted()) await deps.postTelemetry(telemetryKey, 'played', abort.signal);
    if (stats.markTelemetryCompleted()) await deps.postTelemetry(telemetryKey, 'completed', abort.signal);
    const score = Math.max(0, Math.trunc(deps.score()));
    const [place, runs] = await Promise.all([
      read(`${deps.highscoresApi}/check?score=${score}&worldId=campaign`),
      read(`${deps.statsApi}?levelKey=${encodeURIComponent(telemetryKey)}`),
    ]);
    const rank = Number(place?.rank ?? Number.NaN);
    return {
      rank: place?.ok === true && Number.isFinite(rank) ? rank : null,
      completionPercent: completionShare(runs?.timesPlayed, runs?.timesCompleted),
    };
  }

  let timer = null as ReturnType<RankingDeps['startTimeout']> | null;
  // The desktop's requests can't be aborted: the limit also ends the waiting itself.
  const limit = new Promise<EndingRanking>((resolve) => {
    timer = deps.startTimeout(() => {
      abort.abort();
      resolve(NO_RANKING);
    }, TIME_LIMIT_MS);
  });
  try {
    return await Promise.race([ask(), limit]);
  } catch {
    return NO_RANKING;
  } finally {
    deps.cancelTimeout(timer);
  }
}
