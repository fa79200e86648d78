import { mkdirSync } from 'node:fs';
import { Socket } from 'node:net';
import { dirname } from 'node:path';
import {
  type Dialect,
  PostgresDialect,
  PostgresQueryCompiler,
  SqliteDialect,
  SqliteQueryCompiler,
  type SqliteStatement,
} from 'kysely';
import Sqlite from 'libsql';
import pg from 'pg';
import type { Logger } from 'pino';
import { storableText } from './text';

const KEPT_STATEMENTS = 500;

/** Every bound value passes here: a boolean would abort the whole process in libsql, a NUL fail in PostgreSQL. */
function bindable(value: unknown): unknown {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value === 'string') return storableText(value);
  if (value instanceof Uint8Array) return Buffer.from(value.buffer, value.byteOffset, value.byteLength);
  if (value === undefined || value === null) return null;
  if (typeof value === 'number' && Number.isFinite(value)) return value;
  throw new TypeError(`This ${typeof value} can't be bound to a statement`);
}

class GuardedSqliteCompiler extends SqliteQueryCompiler {
  protected override addParameter(value: unknown): void {
    super.addParameter(bindable(value));
  }
}

class GuardedPostgresCompiler extends PostgresQueryCompiler {
  protected override addParameter(value: unknown): void {
    super.addParameter(bindable(value));
  }
}

export function sqliteDialect(file: string): Dialect {
  if (file !== ':memory:') mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  const connection = new Sqlite(file);
  connection.exec('PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
  const statements = new Map<string, SqliteStatement>();

  function compile(text: string): SqliteStatement {
    // A transaction takes the write lock at once: another process may write between its read and its write.
    const statement = connection.prepare(text === 'begin' ? 'begin immediate' : text);
    return {
      reader: statement.columns().length > 0,
      all: (values) => statement.all([...values]),
      run: (values) => statement.run([...values]),
      iterate: (values) => statement.iterate([...values]),
    };
  }

  function prepare(text: string): SqliteStatement {
    const statement = statements.get(text) ?? compile(text);
    if (statements.size >= KEPT_STATEMENTS) statements.clear();
    statements.set(text, statement);
    return statement;
  }

  const dialect = new SqliteDialect({ database: { prepare, close: () => void connection.close() } });
  dialect.createQueryCompiler = () => new GuardedSqliteCompiler();
  return dialect;
}

/** Breaks off when nothing has come or gone for that long. What waits for an answer then fails at once. */
function impatientSocket(patienceMs: number): Socket {
  const socket = new Socket();
  return socket.setTimeout(patienceMs, () => socket.destroy(new Error('The database has fallen silent')));
}

/** With `patienceMs`, nobody waits longer than that for a connection, an answer or an abandoned transaction. */
export function postgresDialect(connectionString: string, log: Logger, patienceMs?: number): Dialect {
  // Times, counts and sums all fit a double.
  const types = new pg.TypeOverrides();
  types.setTypeParser(pg.types.builtins.INT8, Number);
  types.setTypeParser(pg.types.builtins.NUMERIC, Number);
  const pool = new pg.Pool({
    connectionString,
    types,
    ...(patienceMs && {
      stream: () => impatientSocket(patienceMs),
      connectionTimeoutMillis: patienceMs,
      // Silence is no fault in a connection that nobody uses.
      idleTimeoutMillis: patienceMs / 2,
      // The server may not notice that a client is gone, and would keep what his transaction holds.
      onConnect: async (client: pg.ClientBase) =>
        void (await client.query(`set idle_in_transaction_session_timeout = ${patienceMs}`)),
    }),
  });
  pool.on('error', (error) => log.warn(`An idle database connection broke: ${error.message}`));
  // One that breaks inside a transaction fails its next query; unheard, the event would end the process.
  pool.on('connect', (client) => client.on('error', () => {}));
  const dialect = new PostgresDialect({ pool });
  dialect.createQueryCompiler = () => new GuardedPostgresCompiler();
  return dialect;
}
