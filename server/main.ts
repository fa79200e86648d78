/*
 * Carries out the service's command line: it serves the game, sets a switch, or prints a ticket
 * for a Steam id. Serving goes through startGameService, which prepares the content while the
 * service starts; then the web origin opens, and both run until a signal ends them. The other two
 * commands open the database just for their own short work. Wrong arguments are thrown as a
 * SettingsError, whose message is meant to be shown.
 */
import { pino } from 'pino';
import { type Database, openDatabase } from './database/database';
import { createLocalIdentity } from './outside/local-identity';
import { setSwitch } from './outside/switches';
import { type Service, startService } from './service';
import type { Services } from './services';
import { readSettings, type Settings, SettingsError } from './settings';
import { installFirstContent } from './worlds/first-content';

const USAGE = 'Usage: npm run service -- [--seed] [--reset] | set <switch> <answer> | ticket <Steam id>';

export interface ContentOptions {
  /** Fills an empty database with players, worlds and scores for development. */
  seed?: boolean;
  /** Empties the database first, and seeds it. */
  reset?: boolean;
}

/** Opens the web origin beside the API; whoever knows where the built page stands provides it. */
export type ServeWeb = (service: Service) => Promise<{ close(): Promise<void> }>;

/**
 * Closes the database whether the work succeeds or fails, so what the work returns must no longer
 * need it.
 */
async function withDatabase<T>(settings: Settings, work: (database: Database) => Promise<T>): Promise<T> {
  const database = await openDatabase(settings.database, pino({ level: settings.logLevel }));
  return work(database).finally(() => database.close());
}

async function seedIfEmpty(services: Services): Promise<void> {
  // A single account is enough to count as filled.
  if (await services.db.selectFrom('account').select('sub').limit(1).executeTakeFirst()) {
    console.log('The database has players already and is not seeded; --reset makes it anew.');
    return;
  }
  // Imported here so that a start without seeding does not load the seed code.
  const { seed } = await import('./seed/seed');
  await seed(services);
}

/** The service as players get it: with the official campaign and the sample worlds in it. */
export async function startGameService(
  settings: Settings,
  { seed, reset }: ContentOptions = {},
): Promise<Service> {
  // Stands before the reset, so that a refused call has emptied nothing.
  if ((seed || reset) && !settings.isLocal)
    throw new SettingsError('--seed and --reset serve on loopback only.');
  // Finished and closed before the service opens the database itself. With the accounts gone,
  // seedIfEmpty then goes on to seed.
  if (reset) await withDatabase(settings, (database) => database.clear());
  async function prepare(services: Services): Promise<void> {
    if (seed || reset) await seedIfEmpty(services);
    await installFirstContent(services);
  }
  return startService(settings, { prepare }).catch((error) => {
    // Only a taken port gets a friendlier message; other errors pass on unchanged.
    if (error?.code !== 'EADDRINUSE') throw error;
    throw new SettingsError(
      `Port ${settings.port} is taken. If Quorravel is running already, open ${settings.webOrigin}; if not, free the port or set QUORRAVEL_API_PORT.`,
    );
  });
}

async function printTicket(settings: Settings, steamId: string): Promise<void> {
  if (!settings.isLocal) throw new SettingsError('The stand-ins serve on a loopback address only.');
  if (!/^\d{17}$/.test(steamId)) throw new SettingsError('A Steam id has 17 digits.');
  // The database is closed again by the time the ticket is issued, so issueTicket has to do
  // without it.
  const identity = await withDatabase(settings, ({ db }) => createLocalIdentity(db, settings, Date.now));
  console.log(identity.issueTicket(steamId));
}

async function serve(settings: Settings, options: ContentOptions, serveWeb: ServeWeb): Promise<void> {
  const service = await startGameService(settings, options);
  // The service is already listening here, and would keep running without its web origin if it
  // were not closed.
  const web = await serveWeb(service).catch(async (error) => {
    await service.close();
    throw error;
  });
  const { host, webPort } = settings;
  const listens = (port: number | string) => `${host}:${port}`;
  // With port 0 the system picks a free one, so the number is read from the running service.
  const apiPort = settings.port || new URL(service.services.apiOrigin()).port;
  console.log(`The service answers at ${service.services.apiOrigin()} (it listens at ${listens(apiPort)}),`);
  console.log(`the game is at ${settings.webOrigin} (${listens(webPort)}).`);
  // Holds the command open until the first SIGINT or SIGTERM; what was opened last is then closed
  // first.
  await new Promise((resolve) => process.once('SIGINT', resolve).once('SIGTERM', resolve));
  await web.close();
  await service.close();
}

/** What `npm run service` does. A wrong argument or setting fails with the one line to show. */
export async function runServiceCommand(args: string[], environment: NodeJS.ProcessEnv, serveWeb: ServeWeb) {
  const settings = readSettings(environment);
  const [command, name = '', value = ''] = args;
  if (command === 'set') {
    await withDatabase(settings, ({ db }) => setSwitch(db, settings, name, value));
    console.log(`${name}: ${value}`);
  } else if (command === 'ticket') {
    await printTicket(settings, name);
  } else if (args.every((flag) => flag === '--seed' || flag === '--reset')) {
    // An empty list passes the check too, so the command without arguments serves, unseeded. A
    // mistyped flag falls through to the usage line.
    await serve(settings, { seed: args.includes('--seed'), reset: args.includes('--reset') }, serveWeb);
  } else {
    throw new SettingsError(USAGE);
  }
}
