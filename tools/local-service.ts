// The service on the player's own machine, beside the page.
import { startGameService } from '../server/main.ts';
import type { Service } from '../server/service.ts';
import { readSettings, type Settings } from '../server/settings.ts';

/** On localhost, Google's own button works at this port only. Without a client id the page keeps away from it. */
const GOOGLE_PAGE_PORT = '8765';

export function withPagePort(environment: NodeJS.ProcessEnv): NodeJS.ProcessEnv {
  const isGooglePage = environment.QUORRAVEL_GOOGLE_CLIENT_ID && !environment.QUORRAVEL_WEB_ORIGIN;
  const usualPort = isGooglePage ? GOOGLE_PAGE_PORT : undefined;
  return { ...environment, QUORRAVEL_WEB_PORT: environment.QUORRAVEL_WEB_PORT || usualPort };
}

export const readLocalSettings = (environment = process.env): Settings =>
  readSettings(withPagePort(environment));

/** The variables with which a page is built for a service of these settings. */
export function pageSettingsFor(settings: Settings): Record<string, string> {
  const api = settings.apiOrigin || `http://localhost:${settings.port}`;
  return {
    QUORRAVEL_API_ORIGIN: api,
    QUORRAVEL_WEB_ORIGIN: settings.webOrigin,
    QUORRAVEL_COUNTRY_LOOKUP_URL: settings.countryLookupUrl || (settings.isLocal ? `${api}/country` : ''),
    QUORRAVEL_STUN_URL: settings.stunUrl,
    QUORRAVEL_CAMPAIGN_EDITOR_EMAIL: settings.administratorEmail,
  };
}

/** No other port is tried: the player's saved games belong to the address. */
export async function onPort<Listener>(
  port: number,
  variable: string,
  listening: Promise<Listener>,
): Promise<Listener> {
  try {
    return await listening;
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    // Vite says it in words only.
    if (code !== 'EADDRINUSE' && !message.includes('already in use')) throw error;
    throw new Error(
      `Port ${port} is taken. If Quorravel is running already, open http://localhost:${port}; if not, free the port or set ${variable}.`,
    );
  }
}

/** Starts the service until this process is told to end. A page that is built from now on is built for it. */
export async function startLocalService(settings = readLocalSettings()): Promise<Service> {
  const service = await startGameService(settings, {
    seed: process.argv.includes('--seed'),
    reset: process.argv.includes('--reset'),
  });
  Object.assign(process.env, pageSettingsFor(settings));
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.once(signal, () => service.close().finally(() => process.exit(0)));
  }
  return service;
}
