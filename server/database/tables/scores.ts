/*
 * Holds the scores of each world, the play counts of levels, and what each player has played and
 * voted on. The step at the end creates the three tables with the indexes for ranking and for
 * counting votes.
 */
import type { Generated } from 'kysely';
import { initially, type JsonText, key, type MigrationStep, required } from './columns';

/** `tieBreak` orders equal scores: the duration on the survival board, 0 elsewhere. */
export interface ScoreTable {
  scoreId: string;
  worldId: string;
  userSub: string;
  score: number;
  durationSeconds: number;
  tieBreak: Generated<number>;
  createdAt: number;
  details: JsonText;
  fingerprint: Generated<string>;
}

/**
 * One row for a level, summed over all players; `content_play` is the table that counts by player.
 */
export interface LevelStatTable {
  levelKey: string;
  timesPlayed: Generated<number>;
  timesCompleted: Generated<number>;
}

export interface ContentPlayTable {
  sub: string;
  contentId: string;
  playCount: Generated<number>;
  /**
   * 'none' rather than null, so a row made by playing alone needs no special case.
   */
  vote: Generated<'up' | 'down' | 'none'>;
}

export interface ScoreTables {
  score: ScoreTable;
  level_stat: LevelStatTable;
  content_play: ContentPlayTable;
}

export const createScoreTables: MigrationStep = async (schema) => {
  await schema
    .createTable('score')
    .addColumn('scoreId', 'text', key)
    .addColumn('worldId', 'text', required)
    .addColumn('userSub', 'text', required)
    .addColumn('score', 'bigint', required)
    .addColumn('durationSeconds', 'bigint', required)
    .addColumn('tieBreak', 'bigint', initially(0))
    .addColumn('createdAt', 'bigint', required)
    .addColumn('details', 'text', required)
    .addColumn('fingerprint', 'text', initially(''))
    .execute();
  // The order of a leaderboard: higher score, then higher `tieBreak`, then the earlier one, and
  // `scoreId` so that no two rows tie. Scores of 500 with tie breaks 90 and 60 come in that order.
  // A query must sort the same way to read the ranks straight from the index.
  await schema
    .createIndex('score_by_rank')
    .on('score')
    .columns(['worldId', 'score desc', 'tieBreak desc', 'createdAt', 'scoreId'])
    .execute();
  // Not unique: rows without a fingerprint share the empty string.
  await schema.createIndex('score_by_fingerprint').on('score').columns(['fingerprint']).execute();

  await schema
    .createTable('level_stat')
    .addColumn('levelKey', 'text', key)
    .addColumn('timesPlayed', 'bigint', initially(0))
    .addColumn('timesCompleted', 'bigint', initially(0))
    .execute();

  await schema
    .createTable('content_play')
    .addColumn('sub', 'text', required)
    .addColumn('contentId', 'text', required)
    .addColumn('playCount', 'bigint', initially(0))
    .addColumn('vote', 'text', initially('none'))
    .addPrimaryKeyConstraint('content_play_key', ['sub', 'contentId'])
    .execute();
  // Votes on one content can be counted from the index alone.
  await schema
    .createIndex('content_play_by_content')
    .on('content_play')
    .columns(['contentId', 'vote'])
    .execute();
};
