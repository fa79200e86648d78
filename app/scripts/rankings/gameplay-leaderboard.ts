/**
 * Holds the best rows of one mode at a time and tells at which place a score would stand. Loading
 * switches the mode if needed, takes in cached rows at once and fetches unless the held rows are
 * fresh; ranking then searches the sorted rows without a request. A reset drops the rows and the
 * running request together and raises the generation, by which a late answer is recognised.
 * Whenever rows are replaced or dropped, onChange is called.
 */
export type ScoreMode = 'campaign' | 'survival';

export interface GameplayLeaderboard {
  /** False, and nothing happens, for another board than the one held. */
  applyScores(values: readonly unknown[], mode?: ScoreMode): boolean;
  markFresh(mode: ScoreMode): void;
  /**
   * Without a mode the board belongs to none, and applyScores refuses rows until reset or load
   * names one.
   */
  reset(nextMode?: ScoreMode): void;
  load(options?: { mode?: ScoreMode; force?: boolean; preferCache?: boolean }): Promise<unknown>;
  computeRank(score: number, options?: { durationSeconds?: number }): number | null;
}

export interface GameplayLeaderboardDeps {
  /** The board as it was last seen; nothing when it never was. */
  readCache(mode: ScoreMode): unknown;
  fetchTop(mode: ScoreMode, count: number): Promise<unknown>;
  onChange(): void;
  /** Milliseconds. */
  now(): number;
  ttlMs?: number;
}

interface RankedRow {
  score: number;
  durationSeconds: number;
}

const FETCHED_ROWS = 100;

/**
 * 60.9 gives 60; a negative or unreadable value gives 0.
 */
const wholeSeconds = (seconds: unknown): number => Math.max(0, Math.floor(Number(seconds)) || 0);

/**
 * Gives a list, so that flatMap drops what has no score. A bare 90 becomes a score of 90 with 0
 * seconds; null or a row without a score gives nothing.
 */
function rankedRow(value: unknown): RankedRow[] {
  const row = typeof value === 'object' ? (value as Partial<RankedRow> | null) : { score: value as number };
  const score = Number(row?.score ?? Number.NaN);
  return Number.isFinite(score) ? [{ score, durationSeconds: wholeSeconds(row?.durationSeconds) }] : [];
}

/** The best records of the mode that is being played. */
export function createGameplayLeaderboard(deps: GameplayLeaderboardDeps): GameplayLeaderboard {
  const { ttlMs = 60_000 } = deps;
  let mode: ScoreMode | null = 'campaign';
  // Null means that nothing is known, so there is no rank. An empty list is a known board, on
  // which a score gets rank 1.
  let rows: readonly RankedRow[] | null = null;
  let refreshedAt = 0;
  let loading: Promise<readonly RankedRow[] | null> | null = null;
  /** Each reset begins a new one: what was asked for before it is of no use any more. */
  let generation = 0;

  function reset(nextMode?: ScoreMode): void {
    mode = nextMode ?? null;
    rows = null;
    refreshedAt = 0;
    loading = null;
    generation++;
    deps.onChange();
  }

  function applyScores(values: readonly unknown[], scoreMode: ScoreMode = 'campaign'): boolean {
    if (scoreMode !== mode) return false;
    const isSurvival = mode === 'survival';
    rows = values
      .flatMap(rankedRow)
      .sort((a, b) => b.score - a.score || (isSurvival ? b.durationSeconds - a.durationSeconds : 0));
    deps.onChange();
    return true;
  }

  function markFresh(scoreMode: ScoreMode): void {
    if (scoreMode === mode) refreshedAt = deps.now();
  }

  async function fetchRows(wanted: ScoreMode): Promise<readonly RankedRow[] | null> {
    const started = generation;
    try {
      const values = await deps.fetchTop(wanted, FETCHED_ROWS);
      if (generation !== started) return null;
      applyScores(Array.isArray(values) ? values : [], wanted);
      markFresh(wanted);
      return rows;
    } finally {
      // After a reset, loading may already hold the next request, which mustn't be cleared here. A
      // failed request is cleared too, so the next load can try again.
      if (generation === started) loading = null;
    }
  }

  return {
    applyScores,
    markFresh,
    reset,

    async load({ mode: wanted = 'campaign', force = false, preferCache = true } = {}) {
      if (wanted !== mode) reset(wanted);
      const cached = preferCache ? deps.readCache(wanted) : null;
      // Cached rows aren't marked fresh: they give a rank while the request is still running.
      if (Array.isArray(cached)) applyScores(cached, wanted);
      if (!force && rows && refreshedAt > 0 && deps.now() - refreshedAt < ttlMs) return rows;
      loading ??= fetchRows(wanted);
      return loading;
    },

    computeRank(score, { durationSeconds = 0 } = {}) {
      const value = Number(score);
      if (!rows || !Number.isFinite(value)) return null;
      const seconds = wholeSeconds(durationSeconds);
      // Has to agree with the order in applyScores: true for the leading rows and false from there
      // on, or the halving below goes wrong. On 100, 90, 50 a score of 95 is held against 90, then
      // against 100, and gets rank 2.
      const staysAhead = (row: RankedRow) =>
        row.score > value || (row.score === value && (mode !== 'survival' || row.durationSeconds >= seconds));
      let ahead = 0;
      let end = rows.length;
      while (ahead < end) {
        const middle = (ahead + end) >> 1;
        if (staysAhead(rows[middle]!)) ahead = middle + 1;
        else end = middle;
      }
      return ahead + 1;
    },
  };
}
