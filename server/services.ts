import type { Logger } from 'pino';
import type { Callers } from './accounts/callers';
import type { Database, Db } from './database/database';
import type { Outside } from './outside/outside';
import type { Settings } from './settings';

/** Milliseconds since the epoch. */
export type Clock = () => number;
/** A draw from [0, 1), for the game's own dice; secrets come from node:crypto. */
export type Random = () => number;

/** What every subject of the service is handed. */
export interface Services {
  settings: Settings;
  database: Database;
  /** Short for `database.db`. */
  db: Db;
  clock: Clock;
  random: Random;
  log: Logger;
  callers: Callers;
  outside: Outside;
  /** The API's public address; known once the service listens. */
  apiOrigin(): string;
  /** Repeats a chore until the service closes. Runs never overlap, and a failure is logged. */
  every(intervalMs: number, chore: () => Promise<unknown>): void;
}
