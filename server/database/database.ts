import { Kysely, Migrator, type SelectQueryBuilder, sql } from 'kysely';
import type { Logger } from 'pino';
import { postgresDialect, sqliteDialect } from './dialects';
import { MIGRATIONS, type Tables } from './schema';

/** The database or a transaction on it. */
export type Db = Kysely<Tables>;
export type DatabaseKind = 'sqlite' | 'postgres';

export interface Database {
  kind: DatabaseKind;
  db: Db;
  /** Commits when `work` completes. Use only `tx` inside: SQLite has one connection, and `db` would wait for ever. */
  transaction<T>(work: (tx: Db) => Promise<T>): Promise<T>;
  /** Holds the selected rows until the transaction ends. */
  forUpdate<D, T extends keyof D, Row>(query: SelectQueryBuilder<D, T, Row>): SelectQueryBuilder<D, T, Row>;
  /** Holds a name until the transaction ends, for rows that may not exist yet. */
  lock(tx: Db, name: string): Promise<void>;
  /** Empties every table. */
  clear(): Promise<void>;
  close(): Promise<void>;
}

/** For whatever the service asks of PostgreSQL. */
const PATIENCE_MS = 10_000;

/** Opens a postgres:// address or an SQLite file, and brings its tables up to date. */
export async function openDatabase(
  location: string,
  log: Logger,
  patienceMs = PATIENCE_MS,
): Promise<Database> {
  const kind: DatabaseKind = /^postgres(ql)?:\/\//.test(location) ? 'postgres' : 'sqlite';
  const db = kind === 'postgres' ? await openPostgres(location, log, patienceMs) : await openSqlite(location);
  const transaction: Database['transaction'] = (work) => db.transaction().execute(work);

  return {
    kind,
    db,
    transaction,
    forUpdate: (query) => (kind === 'postgres' ? query.forUpdate() : query),
    async lock(tx, name) {
      if (kind === 'postgres')
        await sql`select pg_advisory_xact_lock(hashtextextended(${name}, 0))`.execute(tx);
    },
    clear: () =>
      transaction(async (tx) => {
        for (const { name } of await tx.introspection.getTables()) {
          await sql`delete from ${sql.table(name)}`.execute(tx);
        }
      }),
    close: () => db.destroy(),
  };
}

async function openSqlite(file: string): Promise<Db> {
  const db: Db = new Kysely({ dialect: sqliteDialect(file) });
  try {
    // Kysely wraps migrations in a transaction only for PostgreSQL; a kill must not leave SQLite half made either.
    await sql`begin`.execute(db);
    await migrate(db, 'sqlite');
    await sql`commit`.execute(db);
    return db;
  } catch (error) {
    await db.destroy();
    throw error;
  }
}

async function openPostgres(address: string, log: Logger, patienceMs: number): Promise<Db> {
  // A migration may take its time, and wait for that of another process.
  const unhurried: Db = new Kysely({ dialect: postgresDialect(address, log) });
  await migrate(unhurried, 'postgres').finally(() => unhurried.destroy());
  return new Kysely({ dialect: postgresDialect(address, log, patienceMs) });
}

async function migrate(db: Db, kind: DatabaseKind): Promise<void> {
  const steps = Object.entries(MIGRATIONS).map(([name, step]) => [
    name,
    { up: (tx: Db) => step(tx.schema, kind) },
  ]);
  const provider = { getMigrations: async () => Object.fromEntries(steps) };
  const { error } = await new Migrator({ db, provider, allowUnorderedMigrations: true }).migrateToLatest();
  if (error) throw error;
}
