/*
 * Stores challenges and their members, and creates both tables. A challenge keeps its content as
 * one JSON document; the state, revision and times stand beside it as columns, where SQL can
 * filter and sort by them. Whoever writes the document must keep those columns in step with it, as
 * the database doesn't.
 */
import type { Generated } from 'kysely';
import { type Flag, initially, type JsonText, key, type MigrationStep, required } from './columns';

export interface ChallengeTable {
  id: string;
  state: string;
  revision: number;
  /** A `ChallengeRecord`. */
  document: JsonText;
  /**
   * Null while nothing is due, so a search for times up to now passes the row by.
   */
  dueAt: number | null;
  createdAt: number;
  finishedAt: number | null;
}

export interface ChallengeMemberTable {
  challengeId: string;
  sub: string;
  role: string;
  /** Not in the player's inbox. */
  hidden: Generated<Flag>;
  /** The lease that the player must keep up. */
  awaited: 'poll' | 'beat' | null;
  /**
   * 0 until the first poll, so an untouched lease looks as old as can be.
   */
  lastPoll: Generated<number>;
  lastBeat: Generated<number>;
}

export interface MatchTables {
  challenge: ChallengeTable;
  challenge_member: ChallengeMemberTable;
}

/**
 * The pair of challenge and player is the key of a member: nobody can join the same challenge
 * twice.
 */
export const createMatchTables: MigrationStep = async (schema) => {
  await schema
    .createTable('challenge')
    .addColumn('id', 'text', key)
    .addColumn('state', 'text', required)
    .addColumn('revision', 'bigint', required)
    .addColumn('document', 'text', required)
    .addColumn('dueAt', 'bigint')
    .addColumn('createdAt', 'bigint', required)
    .addColumn('finishedAt', 'bigint')
    .execute();
  await schema.createIndex('challenge_by_deadline').on('challenge').columns(['dueAt']).execute();
  await schema.createIndex('challenge_by_end').on('challenge').columns(['finishedAt']).execute();

  await schema
    .createTable('challenge_member')
    .addColumn('challengeId', 'text', required)
    .addColumn('sub', 'text', required)
    .addColumn('role', 'text', required)
    .addColumn('hidden', 'integer', initially(0))
    .addColumn('awaited', 'text')
    .addColumn('lastPoll', 'bigint', initially(0))
    .addColumn('lastBeat', 'bigint', initially(0))
    .addPrimaryKeyConstraint('challenge_member_key', ['challengeId', 'sub'])
    .execute();
  // The primary key begins with `challengeId` and can't serve a search by player alone.
  await schema.createIndex('challenge_member_by_player').on('challenge_member').columns(['sub']).execute();
  // Finds the members with a lease to keep up without reading those whose `awaited` is null.
  await schema.createIndex('challenge_member_by_lease').on('challenge_member').columns(['awaited']).execute();
};
