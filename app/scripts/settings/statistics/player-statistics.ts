/*
 * Works out the figures of a player's statistics from the profile, the achievements, the
 * campaign's worlds and the score rows. buildPlayerStatistics brings them together and the small
 * helpers turn missing or invalid values into 0 or null, so incomplete inputs still give a full
 * result. Nothing is stored or changed here. The two asset functions at the end stand apart and
 * map a time or a rating to the path of a picture.
 */
import { ACHIEVEMENT_IDS } from '../../achievements/achievement-ids';
import type { AchievementSnapshot } from '../../achievements/achievement-service';
import type { PersonalScoreMode } from '../../auth/player-activity';
import type { ProfileState } from '../../auth/profile-state';
import { isPlayerScore, PERSONAL_SCORE_MODES, type PersonalBests } from '../../rankings/personal-bests';
import type { ScoreRow } from '../../rankings/record-types';

export type ModeScores = Partial<Record<PersonalScoreMode, readonly ScoreRow[]>>;

/** What is known of the player; anything may be missing. */
export interface PlayerStatisticsInputs {
  profile?: ProfileState | null;
  owner?: string;
  worlds?: readonly { levelCount?: number; levels?: readonly unknown[] }[];
  achievements?: Partial<AchievementSnapshot>;
  /** Played, but not confirmed by the backend yet. */
  pendingSeconds?: number;
  personalBests?: PersonalBests;
  scores?: ModeScores;
}

export interface PlayerStatistics {
  seconds: number;
  games: number;
  elo: number;
  /** Of the campaign's levels. */
  totalLevels: number;
  completed: number;
  percent: number;
  unlockedAchievements: number;
  totalAchievements: number;
  achievementPercent: number;
  /**
   * Null where no valid score is known, which is different from a best of 0.
   */
  bests: Record<PersonalScoreMode, number | null>;
  /** From 1. */
  positions: Record<PersonalScoreMode, number | null>;
}

const HOUR = 3600;
const FIRST_ELO = 300;

/**
 * Strings aren't converted: '5' gives 0, just as NaN, a missing value or -4 does.
 */
const amount = (value: unknown): number => (Number.isFinite(value) ? Math.max(0, Number(value)) : 0);

/**
 * An empty whole gives 0 instead of a division by zero, and the result never exceeds 100. 1 of 4
 * gives 25.
 */
const share = (part: number, whole: number): number => (whole > 0 ? Math.min(100, (part / whole) * 100) : 0);

function playedSeconds(profile: ProfileState | null | undefined): number {
  const hours = profile?.gameStats?.hoursPlayed as { totalSeconds?: number; total?: number } | undefined;
  // totalSeconds wins whenever it is there, even at 0. Otherwise total is taken as hours, so 2
  // becomes 7200 s.
  return hours?.totalSeconds === undefined ? amount(hours?.total) * HOUR : amount(hours.totalSeconds);
}

function completedLevels(profile: ProfileState | null | undefined, totalLevels: number): number {
  // A set, because several entries may stand for the same level.
  const completed = new Set<number>();
  for (const entry of Object.values(profile?.progress?.levels ?? {})) {
    const level = entry?.globalLevel;
    // An entry without a mode counts as one of the campaign.
    const isCampaign = entry?.type === 'campaign' && (entry.mode ?? 'campaign') === 'campaign';
    if (!isCampaign || !Number.isInteger(level) || amount(entry.timesCompleted) === 0) continue;
    // Levels outside the known worlds are left out, so the completed ones can't outnumber
    // totalLevels.
    if (level! >= 1 && level! <= totalLevels) completed.add(level!);
  }
  return completed.size;
}

function bestScore(rows: readonly ScoreRow[], owner: string, remembered?: number): number | null {
  const own = rows.filter((row) => isPlayerScore(row, owner)).map(({ score }) => score);
  // The remembered best competes with the player's own rows, including those that still wait to be
  // sent.
  const scores = [remembered, ...own].filter(
    (score): score is number => Number.isFinite(score) && Number(score) >= 0,
  );
  // Math.max() of nothing would be -Infinity, so an empty list gives null.
  return scores.length ? Math.max(...scores) : null;
}

/** A record that still waits to be sent has no place among the others. */
function positionOf(best: number | null, rows: readonly ScoreRow[], owner: string): number | null {
  // The place is the row's index among the sent rows, so it relies on the order in which they are
  // given. With 9000 waiting and 8500 and 8000 sent, a best of 9000 finds no row and has no place.
  const index = rows
    .filter((row) => !row.pendingSync)
    .findIndex((row) => row.score === best && isPlayerScore(row, owner));
  return best === null || index < 0 ? null : index + 1;
}

export function buildPlayerStatistics(inputs: PlayerStatisticsInputs): PlayerStatistics {
  // The defaults replace undefined only. The profile may be null as well and is therefore read
  // with optional chaining.
  const { profile, owner = '', worlds = [], achievements = {}, personalBests = {}, scores = {} } = inputs;
  // A world's levelCount goes before the length of its list; a world with neither adds 0.
  const totalLevels = worlds.reduce(
    (sum, world) => sum + amount(world.levelCount ?? world.levels?.length),
    0,
  );
  const completed = completedLevels(profile, totalLevels);
  const unlocked = achievements.unlocked ?? {};
  // Counts from the list of known ids, so an unlocked id that isn't in it adds nothing and the
  // share stays within 100 percent.
  const unlockedAchievements = ACHIEVEMENT_IDS.filter((id) => Object.hasOwn(unlocked, id)).length;
  const elo = profile?.profile?.elo;

  const bests = {} as PlayerStatistics['bests'];
  const positions = {} as PlayerStatistics['positions'];
  for (const mode of PERSONAL_SCORE_MODES) {
    const rows = scores[mode] ?? [];
    bests[mode] = bestScore(rows, owner, personalBests[mode]);
    // Needs the best from the line before, since the place is that of the row with exactly this
    // score.
    positions[mode] = positionOf(bests[mode], rows, owner);
  }

  // Of the two game totals the larger one is taken, not their sum, and the finished classic games
  // are added: 40, 42 and 3 make 45. Unconfirmed seconds come on top of those in the profile.
  return {
    seconds: playedSeconds(profile) + amount(inputs.pendingSeconds),
    games:
      Math.max(amount(profile?.gameStats?.gamesPlayed?.total), amount(achievements.gamesPlayed)) +
      amount(achievements.classicGamesFinished),
    elo: Number.isFinite(elo) ? Math.round(elo as number) : FIRST_ELO,
    totalLevels,
    completed,
    percent: share(completed, totalLevels),
    unlockedAchievements,
    totalAchievements: ACHIEVEMENT_IDS.length,
    achievementPercent: share(unlockedAchievements, ACHIEVEMENT_IDS.length),
    bests,
    positions,
  };
}

/** The hourglass for a time played. */
export function statisticsClockAsset(seconds: number): string {
  let material = 'gold';
  // 28799 s are still bronze, 28800 to 86400 s are silver, and 86401 s are gold.
  if (seconds < 8 * HOUR) material = 'bronze';
  else if (seconds <= 24 * HOUR) material = 'silver';
  return `assets/blocks/special/hourglass_${material}.png`;
}

/** From the rating at which each piece begins. */
const PIECES = [
  [3000, 'king'],
  [2000, 'queen'],
  [1500, 'rook'],
  [1000, 'bishop'],
  [501, 'knight'],
] as const;

/** The chess piece for a rating. */
export function statisticsEloAsset(elo: number): string {
  // The list runs from the highest rating down, so the first match is the right piece: 1500 gives
  // the rook before the bishop is tried. Below 501 nothing matches and the pawn remains.
  const piece = PIECES.find(([from]) => elo >= from)?.[1] ?? 'pawn';
  return `assets/player_${piece}_blue.png`;
}
