import type { IncomingMessage, ServerResponse } from 'node:http';
import { pino } from 'pino';
import { createCallers } from './accounts/callers';
import { createChores } from './chores';
import { openDatabase } from './database/database';
import { createApi } from './http/api';
import type { MatchTimings } from './matches/rules/timings';
import { createOutside } from './outside/outside';
import type { Clock, Random, Services } from './services';
import type { Settings } from './settings';
import { registerSubjects } from './subjects';
import { createWebAnswerer } from './web/answer-web';

export interface Service {
  /** Where the API can be reached from this machine. */
  origin: string;
  services: Services;
  /** Every route of the API, as "METHOD /path". */
  routes: string[];
  /** Offers a request of the web origin; false when it is neither the sign-in page nor an upload, and still unanswered. */
  answerWeb(request: IncomingMessage, response: ServerResponse): Promise<boolean>;
  close(): Promise<void>;
}

export interface ServiceOptions {
  clock?: Clock;
  random?: Random;
  /** Deadlines of a challenge that differ from the usual ones. */
  timings?: Partial<MatchTimings>;
  /** Fills the database before the subjects start. */
  prepare?(services: Services): Promise<unknown>;
}

/** Opens the database and listens. Fails with the code EADDRINUSE when the port is taken. */
export async function startService(settings: Settings, options: ServiceOptions = {}): Promise<Service> {
  const { clock = Date.now, random = Math.random, prepare } = options;
  const log = pino({ level: settings.logLevel });
  const database = await openDatabase(settings.database, log);
  const chores = createChores(log);
  const outside = await createOutside(database.db, settings, clock);
  let port = settings.port;
  const services: Services = {
    settings,
    database,
    db: database.db,
    clock,
    random,
    log,
    outside,
    callers: createCallers(database, outside, settings, clock),
    apiOrigin: () => settings.apiOrigin || `http://localhost:${port}`,
    every: chores.every,
  };

  const api = await createApi(services);
  const routes: string[] = [];
  api.addHook('onRoute', ({ method, url }) => {
    routes.push(...[method].flat().map((name) => `${name} ${url}`));
  });

  async function close(): Promise<void> {
    await chores.stop();
    await api.close();
    await database.close();
  }

  try {
    await prepare?.(services);
    await registerSubjects(api, services, options.timings);
    const origin = await api.listen({ host: settings.host, port: settings.port });
    port = Number(new URL(origin).port) || settings.port;
    return { origin, services, routes, answerWeb: createWebAnswerer(services), close };
  } catch (error) {
    await close();
    throw error;
  }
}
