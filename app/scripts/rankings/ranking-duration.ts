/*
 * Counts the seconds a run is really played, and tells how long the run behind a board row took.
 * accumulate() adds the time between frames while the run is active, and reset(), restore() or an
 * inactive frame break the chain. A row without a usable time gets an estimate from its world and
 * level, built on the campaign's time limits where they apply. The cadence wraps the same counter
 * and asks for a new rank display when a survivor's whole second changes.
 */
import type { CampaignData } from '../campaign/campaign-data-types';
import type { RuntimeEnvironment } from '../runtime/runtime-environment-types';
import { boardOf, CAMPAIGN_BOARD } from './board-order';
import type { RankDisplayCadence, RankingDuration, ScoreRow } from './record-types';

export interface RankingDurationDeps extends Pick<RuntimeEnvironment, 'performance'> {
  /** The run is really being played. */
  isActive(): boolean;
  levelsPerWorld: number;
  campaignData(): CampaignData | null;
}

/** No frame counts for more, however long the machine slept. */
const LONGEST_FRAME_SECONDS = 1;
/** What a level without a time limit counts in an estimate, and how much of its time a player needs. */
const UNLIMITED_LEVEL_SECONDS = 180;
const TIME_NEEDED = 0.65;
const LEAST_ESTIMATE_SECONDS = 60;

/** Records of other games once shared the campaign's board. */
const isCampaignRow = (row: ScoreRow): boolean =>
  boardOf(row) === CAMPAIGN_BOARD && (!row.gameId || row.gameId === 'Quorravel');

type Levels = readonly { timeMs?: number | null }[];

const limitSeconds = (levels: Levels): number =>
  levels.reduce((sum, { timeMs }) => {
    // A missing limit becomes NaN or 0, and one under half a second rounds to 0; all of them count
    // as unlimited.
    const seconds = Math.round(Number(timeMs) / 1000);
    return sum + (seconds > 0 ? seconds : UNLIMITED_LEVEL_SECONDS);
  }, 0);

/** The time limits of all levels up to one. */
function campaignSeconds(data: CampaignData, world: number, level: number): number {
  const worlds = data.worlds ?? [];
  const before = worlds.slice(0, world - 1).reduce((sum, { levels = [] }) => sum + limitSeconds(levels), 0);
  const reached = (worlds[world - 1]?.levels ?? []).slice(0, level);
  // Levels past the end of the world's list count as unlimited: for level 12 in a world of 10, two
  // times 180 s are added.
  return before + limitSeconds(reached) + (level - reached.length) * UNLIMITED_LEVEL_SECONDS;
}

export function createRankingDuration(deps: RankingDurationDeps): RankingDuration {
  let elapsed = 0;
  /** Of the last frame that counted; 0 after a gap. */
  let lastFrame = 0;

  function estimatedSeconds(row: ScoreRow): number {
    const world = Math.floor(Number(row.world));
    const level = Math.floor(Number(row.level));
    // Written as a negation so that NaN fails too: a world that is no number gives 0 instead of
    // spreading NaN into the estimate.
    if (!(world >= 1 && level >= 1 && Number.isFinite(world + level))) return 0;
    // Without campaign data, or when it yields 0, every level counts 180 s: world 2, level 3 with
    // 8 levels per world is 11 × 180 = 1980 s.
    const data = isCampaignRow(row) ? deps.campaignData() : null;
    const seconds =
      (data && campaignSeconds(data, world, level)) ||
      ((world - 1) * deps.levelsPerWorld + level) * UNLIMITED_LEVEL_SECONDS;
    // A single level limited to 60 s would give 39, so it is raised to 60.
    return Math.max(LEAST_ESTIMATE_SECONDS, Math.round(seconds * TIME_NEEDED));
  }

  return {
    get elapsedSeconds() {
      return elapsed;
    },
    reset() {
      elapsed = 0;
      lastFrame = 0;
    },
    restore(seconds) {
      elapsed = Math.max(0, Number(seconds) || 0);
      // The next frame only marks a start, so the time before the restore isn't added.
      lastFrame = 0;
    },
    accumulate(frameTime) {
      if (!deps.isActive()) {
        lastFrame = 0;
        return;
      }
      // A frame time of 0 or none falls back to performance.now(), so frame times have to be on
      // that same clock.
      const now = Number(frameTime) || deps.performance.now();
      if (lastFrame > 0) {
        // A clock that steps back adds nothing, and a gap of 5 s adds 1.
        elapsed += Math.min(LONGEST_FRAME_SECONDS, Math.max(0, (now - lastFrame) / 1000));
      }
      lastFrame = now;
    },
    currentSeconds: () => Math.max(1, Math.round(elapsed)),
    estimatedSeconds,
    rankingSeconds(row) {
      const seconds = Number(row.durationSeconds);
      // Zero, negative, endless or unreadable times all lead to the estimate; 42.8 is cut to 42.
      return seconds > 0 && Number.isFinite(seconds) ? Math.floor(seconds) : estimatedSeconds(row);
    },
    // The comparison also turns NaN into an empty text. A short run never reads as 0 min: 29 s
    // give 1 min.
    formatMinutes: (seconds) => (seconds > 0 ? `${Math.max(1, Math.round(seconds / 60))} min` : ''),
    formatSurvival(seconds) {
      // Cut before it is split, so 3660.9 gives 61:00. Minutes run on past 60, as there is no
      // place for hours.
      const whole = Math.floor(Number(seconds)) || 0;
      if (whole <= 0) return '';
      return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
    },
  };
}

export interface RankDisplayCadenceDeps {
  duration: RankingDuration;
  isSurvival(): boolean;
  score(): number;
  updateRankDisplay(): void;
}

export function createRankDisplayCadence(deps: RankDisplayCadenceDeps): RankDisplayCadence {
  const { duration } = deps;
  // currentSeconds() is at least 1, so 0 makes the first frame with a score show the rank at once.
  let shownSecond = 0;
  return {
    reset() {
      // Resets the shared counter as well, so whoever resets the cadence needn't reset the
      // duration.
      duration.reset();
      shownSecond = 0;
    },
    accumulate(frameTime) {
      // Comes before the checks, because time has to count in every mode and without a score.
      duration.accumulate(frameTime);
      if (!deps.isSurvival() || !(deps.score() > 0)) return;
      const second = duration.currentSeconds();
      if (second === shownSecond) return;
      shownSecond = second;
      deps.updateRankDisplay();
    },
  };
}
