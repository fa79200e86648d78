/*
 * Turns a board row into the texts that a ranking table shows. show() picks the wording by mode:
 * levelText(), durationText() and causeOf() each have their own rule for it, and Elo rows skip all
 * three. Text is escaped here, on the way out, so whoever builds the table must not escape it
 * again; the cause is already markup from deathIconHtml().
 */
import { pointsText } from '../game/effects/points-text';
import { classicEstimatedDurationSeconds } from '../rules/classic/estimated-duration';
import { type CampaignRouteWorld, communityCampaignLevel } from './community-campaign-level';
import type { EloPlayer, RankingsMode } from './hall-of-fame/hall-of-fame-types';
import type { RankingDuration, ScoreRow } from './record-types';

/** A row as it is shown; all texts are ready to stand in markup. */
export interface ShownRow {
  rank: number;
  name: string;
  /** How much room the name takes, in letters. */
  nameLength: number;
  score: string;
  isElo: boolean;
  level: string;
  cause: string;
  duration: string;
  isSurvival: boolean;
  isLastRecord: boolean;
  isPending: boolean;
}

export interface RankingRowsDeps
  extends Pick<RankingDuration, 'rankingSeconds' | 'formatMinutes' | 'formatSurvival'> {
  translate(key: string): string;
  escHtml(text: string): string;
  locale(): string;
  language(): string;
  formatElo(value: unknown, language: string): string;
  isLastSubmittedHighscore(row: ScoreRow): boolean;
  deathIconHtml(cause: unknown, completedCampaign: boolean): string;
}

/** Chinese characters and their like are as wide as two letters. */
const widthOf = (text: string): number =>
  [...text].reduce((width, letter) => width + (letter > '\u2e7f' ? 1.9 : 1), 0);

/**
 * Missing, unreadable, zero and negative levels all become 1, and 2.7 becomes 2.
 */
const wholeLevel = (level: unknown): number => Math.max(1, Math.floor(Number(level)) || 1);

export function createRankingRows(deps: RankingRowsDeps) {
  const { escHtml, translate } = deps;
  // A score that is missing or no number is written as 0.
  const count = (value: unknown) => pointsText(Number(value) || 0, deps.locale());
  // The world may be a string, so the whole text is escaped and not just the name.
  const place = (letter: string, row: Pick<ScoreRow, 'world' | 'level'>) =>
    escHtml(`${letter}${row.world ?? 1}-L${row.level ?? 1}`);

  function levelText(row: ScoreRow, mode: RankingsMode, route: readonly CampaignRouteWorld[] | null): string {
    if (mode === 'classic') return place('P', row);
    if (mode === 'scores' || mode === 'coop') return place('W', row);
    // Counts a community level within its world when the route is known: level 12 after a world of
    // 10 levels is W2-L2. Without an answer, the running level number below is used.
    const within = mode === 'community' ? communityCampaignLevel(row, route) : null;
    if (within) return place('W', within);
    return escHtml(`${translate('rankings.level')} ${count(wholeLevel(row.level))}`);
  }

  function durationText(row: ScoreRow, mode: RankingsMode): string {
    if (mode === 'survival') return deps.formatSurvival(deps.rankingSeconds(row));
    if (mode !== 'classic') return deps.formatMinutes(deps.rankingSeconds(row));
    // Classic doesn't use rankingSeconds(), whose estimate follows the campaign's levels; it has
    // one of its own for rows without a time.
    const seconds = Number(row.durationSeconds);
    return deps.formatMinutes(seconds > 0 ? seconds : classicEstimatedDurationSeconds(row.world, row.level));
  }

  function causeOf({ cause }: ScoreRow, mode: RankingsMode): string {
    // Classic rows without a known cause are shown as overflow. In other modes the cause is passed
    // on as it is, null included.
    const known = mode === 'classic' && (!cause || cause === 'unknown') ? 'overflow' : cause;
    // Only in scores may a null cause stand for a completed campaign; the flag tells
    // deathIconHtml() so.
    return deps.deathIconHtml(known, mode === 'scores');
  }

  return {
    count,
    place,
    /** The rank is the row's place in its board. */
    show(
      row: ScoreRow & EloPlayer,
      index: number,
      mode: RankingsMode,
      route: readonly CampaignRouteWorld[] | null,
    ): ShownRow {
      // An empty name is replaced as well as a missing one.
      const name = row.name || translate('community.anonymous');
      const isElo = mode === 'elo';
      // The name's length is taken before escaping, which can write one letter as several: Ann
      // gives 3, two Chinese characters 3.8. Duellists get empty texts for level, cause and
      // duration, and are never marked as the last record or as pending, even when the row would
      // say so.
      return {
        rank: index + 1,
        name: escHtml(name),
        nameLength: widthOf(name),
        score: escHtml(isElo ? deps.formatElo(row.elo, deps.language()) : count(row.score)),
        isElo,
        level: isElo ? '' : levelText(row, mode, route),
        cause: isElo ? '' : causeOf(row, mode),
        duration: isElo ? '' : escHtml(durationText(row, mode)),
        isSurvival: mode === 'survival',
        isLastRecord: !isElo && deps.isLastSubmittedHighscore(row),
        isPending: !isElo && Boolean(row.pendingSync),
      };
    },
  };
}
