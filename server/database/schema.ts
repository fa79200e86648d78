import { type AccountTables, createAccountTables } from './tables/accounts';
import type { MigrationStep } from './tables/columns';
import { createMatchTables, type MatchTables } from './tables/matches';
import { createScoreTables, type ScoreTables } from './tables/scores';
import { createServiceTables, type ServiceTables } from './tables/service';
import { createSocialTables, type SocialTables } from './tables/social';
import { createWorldTables, indexWorldChanges, type WorldTables } from './tables/worlds';

export interface Tables
  extends ServiceTables,
    AccountTables,
    ScoreTables,
    WorldTables,
    SocialTables,
    MatchTables {}

/** Each runs once on a database, in the order of the names. One that has shipped is never changed: add another. */
export const MIGRATIONS: Record<string, MigrationStep> = {
  '001-service': createServiceTables,
  '002-accounts': createAccountTables,
  '003-scores': createScoreTables,
  '004-worlds': createWorldTables,
  '005-social': createSocialTables,
  '006-matches': createMatchTables,
  '007-world-changes': indexWorldChanges,
};
