import type { DatabaseKind } from './database/database';
import { startPostgres } from './database/postgres.fixture';
import { type Service, type ServiceOptions, startService } from './service';
import { readSettings, type Settings } from './settings';

export const TEST_EPOCH = Date.UTC(2026, 8, 1);
/** QUORRAVEL_TEST_DATABASE=postgres runs the same tests on PostgreSQL. */
const USUAL_DATABASE: DatabaseKind =
  process.env.QUORRAVEL_TEST_DATABASE === 'postgres' ? 'postgres' : 'sqlite';

export interface Answer {
  status: number;
  headers: Headers;
  /** Undefined for an empty answer. */
  body: ReturnType<typeof JSON.parse>;
}

/** A text or bytes go out as they are, any other body as JSON. */
export interface TestClient {
  send(method: string, path: string, body?: unknown, headers?: Record<string, string>): Promise<Answer>;
  get(path: string): Promise<Answer>;
  post(path: string, body?: unknown): Promise<Answer>;
  put(path: string, body?: unknown): Promise<Answer>;
  delete(path: string, body?: unknown): Promise<Answer>;
}

export interface TestService extends Service {
  /** Moves the service's clock, which otherwise stands still. */
  advance(ms: number): void;
  guest: TestClient;
  /** The player whose id and name are `name`, at name@quorravel.local; "admin" is the administrator. */
  as(name: string): TestClient;
  /** The Authorization header of that player. */
  authorization(name: string, lifeSeconds?: number): Promise<string>;
}

export interface TestServiceOptions extends ServiceOptions {
  database?: DatabaseKind;
  /** With `database` among them, the service joins that one instead of getting a fresh one. */
  settings?: Partial<Settings>;
}

export function createTestClient(
  origin: string,
  authorization?: string | (() => Promise<string>),
): TestClient {
  const send: TestClient['send'] = async (method, path, body, headers) => {
    const credential = typeof authorization === 'function' ? await authorization() : authorization;
    const raw = body instanceof Uint8Array ? new Uint8Array(body) : undefined;
    const response = await fetch(origin + path, {
      method,
      headers: {
        'content-type': 'application/json',
        ...(credential && { authorization: credential }),
        ...headers,
      },
      body: raw ?? (typeof body === 'string' ? body : JSON.stringify(body)),
    });
    const text = await response.text();
    return { status: response.status, headers: response.headers, body: text ? JSON.parse(text) : undefined };
  };
  return {
    send,
    get: (path) => send('GET', path),
    post: (path, body) => send('POST', path, body),
    put: (path, body) => send('PUT', path, body),
    delete: (path, body) => send('DELETE', path, body),
  };
}

/** A service on a free port and a fresh, empty database. */
export async function startTestService(options: TestServiceOptions = {}): Promise<TestService> {
  const { database = USUAL_DATABASE, settings, ...serviceOptions } = options;
  const postgres = database === 'postgres' && !settings?.database ? await startPostgres() : undefined;
  let now = TEST_EPOCH;
  let dice = 1;
  const random = () => {
    dice = (dice * 16807) % 2147483647;
    return (dice - 1) / 2147483646;
  };
  const service = await startService(
    { ...readSettings({}), port: 0, database: postgres?.url ?? ':memory:', ...settings },
    { clock: () => now, random, ...serviceOptions },
  ).catch(async (error) => {
    await postgres?.stop();
    throw error;
  });

  async function authorization(name: string, lifeSeconds?: number): Promise<string> {
    const account = { sub: name, name, email: `${name.toLowerCase()}@quorravel.local` };
    return `Bearer ${await service.services.outside.localIdentity?.issueToken(account, lifeSeconds)}`;
  }

  return {
    ...service,
    authorization,
    advance(ms) {
      now += ms;
    },
    guest: createTestClient(service.origin),
    as: (name) => createTestClient(service.origin, () => authorization(name)),
    async close() {
      await service.close();
      await postgres?.stop();
    },
  };
}
