/*
 * Describes the tables for accounts, their sessions, strikes and operations already counted, and
 * creates them in one migration step. The interfaces give Kysely the types of rows, while the step
 * gives the database its columns, defaults and indexes. The compiler doesn't compare the two, so a
 * column must be named and typed alike in both. `sub` links the tables without foreign keys:
 * deleting an account leaves its other rows behind unless they are deleted too.
 */
import type { Generated } from 'kysely';
import { initially, type JsonText, key, type MigrationStep, required } from './columns';

/** `email` is in lower case, empty unless verified, and never answered. */
export interface AccountTable {
  sub: string;
  provider: 'google' | 'steam';
  email: Generated<string>;
  /**
   * `Generated` columns have a default and may be left out of an insert. A new account needs just
   * `sub`, `provider` and `createdAt`.
   */
  name: Generated<string>;
  publicName: Generated<string>;
  searchText: Generated<string>;
  picture: Generated<string>;
  avatarJpeg: Generated<string>;
  countryCode: Generated<string>;
  /**
   * `bigint` in the database. The parser that `postgresDialect` sets for INT8 makes it a number,
   * where pg alone would answer a string.
   */
  elo: Generated<number>;
  eloUpdatedAt: Generated<number>;
  ratedMatches: Generated<number>;
  settings: Generated<JsonText>;
  progress: Generated<JsonText>;
  gameStats: Generated<JsonText>;
  ownedCards: Generated<JsonText>;
  seenHelpers: Generated<JsonText>;
  favoriteWorldIds: Generated<JsonText>;
  favoriteCampaignIds: Generated<JsonText>;
  /**
   * The one column here that may be null; it has no default text to parse, so readers must check
   * first.
   */
  editorTerms: JsonText | null;
  createdAt: number;
}

/** A write that must count once, however often it arrives. */
export interface OperationTable {
  /**
   * Together with `operationId` the primary key: inserting the same pair again conflicts, which
   * shows that the write has been counted. Two players may use the same id.
   */
  sub: string;
  operationId: string;
  at: number;
}

/** A refresh token with its access token, both hashed. Its `predecessor` stays valid until this one is used. */
export interface SessionTable {
  tokenHash: string;
  accessHash: string;
  sub: string;
  /**
   * The two tokens of a row expire separately, this one for the access token and `expiresAt` for
   * the refresh token.
   */
  accessExpiresAt: number;
  expiresAt: number;
  /**
   * The `tokenHash` of the session that this one replaces, or null if there is none.
   */
  predecessor: string | null;
  /**
   * Not unique, so one value can join a whole chain of sessions, and the index finds them
   * together.
   */
  family: string;
}

export interface StrikeTable {
  id: string;
  sub: string;
  reasonCode: string;
  at: number;
  expiresAt: number;
}

export interface AccountTables {
  account: AccountTable;
  operation: OperationTable;
  session: SessionTable;
  strike: StrikeTable;
}

/**
 * Column order and defaults take effect once, when the table is made. Editing them here changes
 * nothing in a database that has already run this step.
 */
export const createAccountTables: MigrationStep = async (schema) => {
  await schema
    .createTable('account')
    .addColumn('sub', 'text', key)
    .addColumn('provider', 'text', required)
    .addColumn('email', 'text', initially(''))
    .addColumn('name', 'text', initially(''))
    .addColumn('publicName', 'text', initially(''))
    .addColumn('searchText', 'text', initially(''))
    .addColumn('picture', 'text', initially(''))
    .addColumn('avatarJpeg', 'text', initially(''))
    .addColumn('countryCode', 'text', initially(''))
    .addColumn('elo', 'bigint', initially(300))
    .addColumn('eloUpdatedAt', 'bigint', initially(0))
    .addColumn('ratedMatches', 'bigint', initially(0))
    .addColumn('settings', 'text', initially('{}'))
    .addColumn('progress', 'text', initially('{}'))
    .addColumn('gameStats', 'text', initially('{}'))
    .addColumn('ownedCards', 'text', initially('[]'))
    .addColumn('seenHelpers', 'text', initially('{}'))
    .addColumn('favoriteWorldIds', 'text', initially('[]'))
    .addColumn('favoriteCampaignIds', 'text', initially('[]'))
    .addColumn('editorTerms', 'text')
    .addColumn('createdAt', 'bigint', required)
    .execute();
  // Not unique: unverified accounts share the empty string.
  await schema.createIndex('account_by_email').on('account').columns(['email']).execute();
  await schema.createIndex('account_by_elo').on('account').columns(['elo']).execute();

  await schema
    .createTable('operation')
    .addColumn('sub', 'text', required)
    .addColumn('operationId', 'text', required)
    .addColumn('at', 'bigint', required)
    .addPrimaryKeyConstraint('operation_key', ['sub', 'operationId'])
    .execute();
  // The primary key starts with `sub`, so finding rows by age needs an index of its own.
  await schema.createIndex('operation_by_time').on('operation').columns(['at']).execute();

  await schema
    .createTable('session')
    .addColumn('tokenHash', 'text', key)
    .addColumn('accessHash', 'text', required)
    .addColumn('sub', 'text', required)
    .addColumn('accessExpiresAt', 'bigint', required)
    .addColumn('expiresAt', 'bigint', required)
    .addColumn('predecessor', 'text')
    .addColumn('family', 'text', required)
    .execute();
  // Unique, so an access token leads to one session at most, and a second row with the same hash
  // is refused.
  await schema.createIndex('session_by_access').unique().on('session').columns(['accessHash']).execute();
  await schema.createIndex('session_by_family').on('session').columns(['family']).execute();

  await schema
    .createTable('strike')
    .addColumn('id', 'text', key)
    .addColumn('sub', 'text', required)
    .addColumn('reasonCode', 'text', required)
    .addColumn('at', 'bigint', required)
    .addColumn('expiresAt', 'bigint', required)
    .execute();
  await schema.createIndex('strike_by_player').on('strike').columns(['sub']).execute();
};
